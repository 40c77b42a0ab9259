/*
 * Tests finding neighbours by the squares they lie in, first on the grid alone and then through
 * the manager, which refreshes clients as time passes. Clients are put on one row at z = 50, so
 * with squares of 100 only x decides who meets whom.
 */
#include "engine/World.h"
#include "game/foundation/grid/SpatialGridManager.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace foundation;
using testing::ElementsAre;
using testing::IsEmpty;

namespace spatial_grid_tests {

class SpatialGridTest : public testing::Test {
protected:
    SpatialGridTest() { World::Clear(); }

    static GridClient& Add(float x, float extent = -1.0f) {
        SceneObject& object = SceneObject::Create("Client");
        object.SetPosition({x, 0, 50});
        auto& client = object.AddComponent<GridClient>();
        client.extents = {extent, extent, extent};
        client.UpdateClient();
        return client;
    }
};

TEST_F(SpatialGridTest, FindsWhoSharesASquare) {
    SpatialHashGrid grid(100);
    // Cells are rounded down, not towards zero, so -0.1 falls in -1; height plays no part.
    EXPECT_EQ(grid.Hash({-0.1f, 5, 99.9f}), (GridCell{-1, 0}));

    GridClient& asking = Add(5);
    GridClient& sameSquare = Add(95);
    // From 98 to 104 it touches two squares, yet the search returns it once.
    GridClient& onBorder = Add(101, 3);
    GridClient& next = Add(110);
    for (GridClient* client : {&asking, &sameSquare, &onBorder, &next}) {
        grid.InsertItem(*client);
    }
    const auto find = [&](float to) { return grid.FindNearByObjects(asking, {5, 0, 50}, {to, 0, 50}); };
    const Ref<GridClient> a(&sameSquare);
    const Ref<GridClient> b(&onBorder);
    EXPECT_THAT(find(99), ElementsAre(a, b));
    EXPECT_THAT(find(100), ElementsAre(a, b, Ref<GridClient>(&next)));

    onBorder.GetObject().SetPosition({500, 0, 50});
    grid.UpdateItem(onBorder);
    next.GetObject().DestroyNow();
    EXPECT_THAT(find(100), ElementsAre(a));
}

TEST_F(SpatialGridTest, TellsNeighboursFourTimesASecond) {
    auto& manager = SceneObject::Create("Grid").AddComponent<SpatialGridManager>();
    GridClient& bus = Add(500);
    GridClient& lamp = Add(50);
    lamp.searchMax = {100, 0, 0};
    lamp.shouldUpdateNearbyClients = true;
    lamp.shouldUpdateSelf = false;
    manager.Initialize({&bus});
    manager.AddClient(lamp);
    World::StepFor(0.3);
    EXPECT_THAT(lamp.nearByClients, IsEmpty());

    bus.GetObject().SetPosition({140, 0, 50});
    // 0.4 seconds have passed: the update at 0.25 still saw the bus at 500, and the next is due at
    // 0.5. The lamp looks 100 further along x, up to 150, so 140 is then within reach.
    World::StepFor(0.1);
    EXPECT_THAT(lamp.nearByClients, IsEmpty());
    World::StepFor(0.2);
    EXPECT_THAT(lamp.nearByClients, ElementsAre(Ref<GridClient>(&bus)));

    bus.GetObject().DestroyNow();
    World::StepFor(0.3);
    EXPECT_THAT(lamp.nearByClients, IsEmpty());
}

} // namespace spatial_grid_tests
