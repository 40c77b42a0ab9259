#include "game/traffic/graph/WaypointBlocker.h"

#include "engine/World.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <gtest/gtest.h>

namespace traffic {
namespace {

using engine::SceneObject;
using engine::World;

// Straight on for 80 m; after 30 m a ring leads off to the right and comes back to the beginning.
int AddRoads() {
    auto& path = engine::CreateAsset<LocalPathAsset>("roads");
    const auto add = [&path](float x, float z, std::vector<int> leadsTo) {
        const int id = static_cast<int>(path.waypoints.size());
        LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = id;
        waypoint.localPosition = {x, 0, z};
        for (const int to : leadsTo) {
            path.localLinks.push_back({id, to});
        }
    };
    for (int i = 0; i < 8; ++i) {
        add(0, 10.0f * static_cast<float>(i),
            i == 7   ? std::vector<int>{}
            : i == 3 ? std::vector{4, 8}
                     : std::vector{i + 1});
    }
    add(15, 30, {9});
    add(15, 0, {0});
    return GlobalWaypointIdUtility::Pack(LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Roads")),
                                         0);
}

TEST(WaypointBlockerTest, NobodyDrivesThroughABarrier) {
    const int first = AddRoads();
    const engine::Ref<IPathQueryService> roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto getsThrough = [&] {
        std::vector<int> walk;
        roads->TryFillRandomPathFromWaypoint(first + 4, 6, 6, walk);
        return walk.back() == first + 7;
    };
    EXPECT_TRUE(getsThrough());

    SceneObject& barrier = SceneObject::Create("Barrier");
    barrier.SetPosition({1, 0, 63});
    barrier.AddComponent<WaypointBlocker>();
    const int version = roads->GetGraphVersion();
    World::Step();
    EXPECT_GT(roads->GetGraphVersion(), version) << "whoever is on his way must look again";
    EXPECT_FALSE(getsThrough());
    EXPECT_TRUE(roads->LeadsToClosure(first + 4));
    EXPECT_FALSE(roads->LeadsToClosure(first + 3)) << "another way leads off";

    // Two hold it closed until both are gone.
    SceneObject& second = SceneObject::Create("Second");
    second.SetPosition({-1, 0, 60});
    second.AddComponent<WaypointBlocker>();
    barrier.SetActive(false);
    World::Step();
    EXPECT_FALSE(getsThrough());
    second.Destroy();
    World::Step();
    EXPECT_TRUE(getsThrough());
    World::Clear();
}

// Two lanes beside each other, with links from each waypoint to the one 20 m farther on in the other lane.
TEST(WaypointBlockerTest, BarriersAcrossBothLanesLeaveNoWayBetweenThem) {
    constexpr int length = 10;
    auto& path = engine::CreateAsset<LocalPathAsset>("lanes");
    for (int i = 0; i < 2 * length; ++i) {
        const int along = i % length, lane = i / length;
        LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = {3.5f * static_cast<float>(lane), 0, 10.0f * static_cast<float>(along)};
        if (along > 0) {
            path.localLinks.push_back({i - 1, i});
        }
        if (along + 2 < length) {
            path.laneLinks.push_back({i, (1 - lane) * length + along + 2});
        }
    }
    const int first =
        GlobalWaypointIdUtility::Pack(LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Lanes")), 0);
    const engine::Ref<IPathQueryService> roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto close = [](float x, float z) -> SceneObject& {
        SceneObject& barrier = SceneObject::Create("Barrier");
        barrier.SetPosition({x, 0, z});
        barrier.AddComponent<WaypointBlocker>();
        World::Step();
        return barrier;
    };
    const auto getsThrough = [&] {
        std::vector<RoutePathStep> route;
        return roads->TryFindPath(first, first + length - 1, route, {.includeLaneChanges = true});
    };
    close(0, 50);
    EXPECT_TRUE(getsThrough());
    EXPECT_FALSE(roads->IsDeadEnd(first + 3));
    SceneObject& second = close(3.5f, 50);
    EXPECT_FALSE(getsThrough());
    EXPECT_TRUE(roads->IsDeadEnd(first + 3));
    second.SetPosition({3.5f, 0, 80});
    roads->RuntimePathRefreshCompleted().Raise();
    World::Step();
    EXPECT_TRUE(getsThrough()) << "from one lane into the other between them";
    World::Clear();
}

} // namespace
} // namespace traffic
