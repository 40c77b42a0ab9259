#include "engine/World.h"
#include "engine/core/Random.h"
#include "game/foundation/grid/EntityBase.h"
#include "game/foundation/grid/GridData.h"

#include <gmock/gmock.h>

#include <memory>

using namespace engine;
using namespace foundation;

namespace grid_tests {

class GridTest : public testing::Test {
protected:
    GridTest() { GridData::Dispose(); }

    TransformGridEntity& Add(Vector3 position, GridEntityType type = GridEntityType::Pedestrian) {
        SceneObject& object = SceneObject::Create("Thing");
        object.SetPosition(position);
        entities.push_back(std::make_unique<TransformGridEntity>(object, type));
        GridData::RegisterEntity(entities.back().get());
        return *entities.back();
    }

    static NearestEntityQueryResult FindNearest(Vector3 origin, int radius, int ignored = -1,
                                                GridEntityType types = GridEntityType::None) {
        const NearestEntityQueryRequest request{7,     origin, GridData::WorldToGridPosition(origin),
                                                types, radius, ignored};
        NearestEntityQueryResult result;
        GridData::ScheduleNearestEntityQueries({&request, 1}, {&result, 1});
        return result;
    }

    std::vector<std::unique_ptr<TransformGridEntity>> entities;
};

TEST_F(GridTest, CentresCellsOnMultiplesOfTheirSize) {
    struct Case {
        float x;
        int cell;
    };

    for (const Case& tried : {Case{10.0f, 0}, Case{10.1f, 1}, Case{30.0f, 2}, Case{-10.0f, 0}, Case{-10.1f, -1}}) {
        EXPECT_EQ(GridData::WorldToGridPosition({0, 99, tried.x}), (GridCell{0, tried.cell})) << tried.x;
    }
    EXPECT_EQ(GridMath::CellKey({1, -1}), 0x1FFFF);
}

TEST_F(GridTest, FindsTheNearest) {
    TransformGridEntity& high = Add({2, 1, 0});
    TransformGridEntity& waypoint = Add({0, 0, 1}, GridEntityType::Waypoint);
    TransformGridEntity& far = Add({0, 0, 45}, GridEntityType::Vehicle);

    EXPECT_EQ(FindNearest({}, 0).EntityId, waypoint.GetEntityId());
    const NearestEntityQueryResult found = FindNearest({}, 0, waypoint.GetEntityId());
    EXPECT_EQ(found.EntityId, high.GetEntityId());
    EXPECT_EQ(found.DistanceSq, 5.0f);
    EXPECT_EQ(found.RequestEntityId, 7);

    const GridEntityType vehicles = GridEntityType::Vehicle | GridEntityType::Player;
    EXPECT_FALSE(FindNearest({}, 1, -1, vehicles).Found);
    EXPECT_EQ(FindNearest({}, 2, -1, vehicles).EntityId, far.GetEntityId());
    EXPECT_FALSE(FindNearest({}, -1).Found);
    EXPECT_THROW(GridData::ScheduleNearestEntityQueries(std::vector<NearestEntityQueryRequest>(2),
                                                        std::span<NearestEntityQueryResult>()),
                 std::invalid_argument);
}

TEST_F(GridTest, FindsTheNearestOfManyLikeAPlainSearch) {
    Random random(3);
    for (int i = 0; i < 400; ++i) {
        Add({random.Range(-150.0f, 150.0f), random.Range(0.0f, 5.0f), random.Range(-150.0f, 150.0f)});
    }
    const auto check = [&] {
        for (int i = 0; i < 100; ++i) {
            const Vector3 origin{random.Range(-150.0f, 150.0f), 0, random.Range(-150.0f, 150.0f)};
            float nearest = infinity;
            for (const auto& entity : entities) {
                nearest = std::min(nearest, (entity->GetWorldPosition() - origin).SquareLength());
            }
            EXPECT_EQ(FindNearest(origin, 20).DistanceSq, nearest);
        }
    };
    check();
    for (int i = 0; i < 200; ++i) { // rows change places
        GridData::UnregisterEntity(entities[i * 2 % entities.size()].get());
        entities.erase(entities.begin() + static_cast<long>(i * 2 % entities.size()));
    }
    check();
}

TEST_F(GridTest, ListsThoseWithinADistance) {
    for (float x : {4.0f, 1.0f, 10.0f, 3.0f, 2.0f}) {
        Add({x, 8, 0});
    }
    Add({10.1f, 0, 0});
    const NearbyEntitiesRequest request{.MaxRadius = 1, .MaxDistance = 10.0f};
    const std::vector<NearbyEntitiesRequest> requests(40, request);
    std::vector<NearbyEntityHit> hits(80);
    std::vector<int> counts(40);
    GridData::ScheduleNearbyEntityQueries(requests, hits, counts, 2);
    EXPECT_THAT(counts, testing::Each(5));
    EXPECT_EQ(hits[78].DistanceSq, 1.0f); // height doesn't count
    EXPECT_EQ(hits[79].DistanceSq, 4.0f);
    EXPECT_THROW(GridData::ScheduleNearbyEntityQueries(requests, hits, counts, 3), std::invalid_argument);
}

TEST_F(GridTest, FollowsWhatMovesOnceAFrame) {
    SceneObject& object = SceneObject::Create("Walker");
    auto& walker = object.AddComponent<EntityBase>();
    const auto countIn = [](GridCell cell) { return GridData::TryGetGridEntitiesAtPosition(cell).size(); };
    EXPECT_EQ(countIn({0, 0}), 1u);
    EXPECT_EQ(FindNearest({}, 0).DistanceSq, 0.0f);

    object.SetPosition({40, 0, 0});
    EXPECT_EQ(FindNearest({}, 0).DistanceSq, 0.0f); // as in the first query of the frame
    World::Step();
    GridData::TickAutoUpdate();
    EXPECT_EQ(walker.GetWorldGridPosition(), (GridCell{2, 0}));
    EXPECT_EQ(countIn({0, 0}), 0u);
    EXPECT_FALSE(FindNearest({}, 1).Found);
    EXPECT_EQ(FindNearest({}, 2).DistanceSq, 1600.0f);

    object.SetPosition({80, 0, 0});
    GridData::TickAutoUpdate();
    EXPECT_EQ(countIn({2, 0}), 1u);

    EXPECT_EQ(GridData::TryGetEntityById(object.GetInstanceId()), Ref<IGridEntity>(&walker));
    object.SetActive(false);
    EXPECT_FALSE(GridData::TryGetEntityById(object.GetInstanceId()));
}

TEST_F(GridTest, GivesAnIdToWhoeverTookItLastAndForgetsTheDestroyed) {
    SceneObject& bus = SceneObject::Create("Bus");
    TransformGridEntity first(bus, GridEntityType::Vehicle);
    auto second = std::make_unique<TransformGridEntity>(bus, GridEntityType::Player);
    GridData::RegisterEntity(&first);
    GridData::RegisterEntity(second.get());
    GridData::UnregisterEntity(&first);
    EXPECT_FALSE(FindNearest({}, 0, -1, GridEntityType::Vehicle).Found);
    EXPECT_TRUE(FindNearest({}, 0, -1, GridEntityType::Player).Found);
    second.reset();
    World::Step();
    EXPECT_FALSE(FindNearest({}, 0).Found);
}

} // namespace grid_tests
