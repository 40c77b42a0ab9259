/*
 * Checks how a tile's road data follows the tile, picks the node where a ride begins and is
 * registered while loaded. The helpers build tiles, nodes and buildings in an otherwise empty
 * world. A tile has to run InitializeReferences before it can give out nodes, and turning its
 * sides takes calls separate from the one that moves its points.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "game/world/roads/FactorySpawnPointData.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetConnector.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"
#include "game/world/streaming/TerrainRoot.h"

#include <gtest/gtest.h>

#include <array>

using namespace engine;
using namespace world;
using Side = TerrainMergeDirection;

class RoadSetTest : public testing::Test {
protected:
    // Clears before the test as well, so objects left by other tests can't be found.
    void SetUp() override { World::Clear(); }
    void TearDown() override { World::Clear(); }

    static RoadSetData& AddTile(const char* id, Vector3 place) {
        SceneObject& tile = SceneObject::Create("Tile");
        // The connector finds a tile by this id.
        tile.AddComponent<TerrainIDMarker>().generatedTerrainID = id;
        tile.SetPosition(place);
        return tile.AddComponent<RoadSetData>();
    }

    static SpawnNodeItem& AddNode(RoadSetData& tile, const char* name, Vector3 place) {
        SceneObject& object = tile.GetObject().AddChild(name);
        object.SetLocalPosition(place);
        return object.AddComponent<SpawnNodeItem>();
    }

    static BuildingIdentifier& AddBuilding(SceneObject& parent, ResourceID kind, Vector3 place) {
        SceneObject& object = parent.AddChild("Building");
        object.SetLocalPosition(place);
        auto& building = object.AddComponent<BuildingIdentifier>();
        building.typeOfBuilding = kind;
        // The building serves as its own spawn point, so a test can tell from the point which
        // building was chosen.
        building.spawnPoint = &object;
        return building;
    }
};

TEST_F(RoadSetTest, TurnsAndMovesItsRoadEndsWithTheTile) {
    RoadSetData& roads = AddTile("a", {});
    SceneObject& end = roads.GetObject().AddChild("End");
    ZelTerrainMergeItem& item = end.AddComponent<ZelTerrainMergeItem>();
    item.mergeDirection = Side::Top;
    item.outWaypointData = {{7, 0, 500}};
    roads._terrainMergeItems = {&item};
    auto& stop = roads.GetObject().AddChild("Stop").AddComponent<TerrainExitDirectionsMarker>();
    stop._entryDirections = {Side::Bottom};
    stop._exitDirections = {Side::Top, Side::Left};
    SceneObject& barrier = roads.GetObject().AddChild("Barrier");
    barrier.AddComponent<RoadBlock>()._direction = Side::Top;
    auto& blocks = roads.GetObject().AddComponent<RoadBlocksController>();

    roads.GetObject().SetPose({1024, 0, 0}, Quaternion::Euler(0, 90, 0));
    // A quarter turn takes (7, 0, 500) to (500, 0, -7), and the tile's place adds 1024 to x. The
    // second call must leave this as it is and not apply the move again.
    for (int i = 0; i < 2; ++i) { // the second time nothing has moved
        roads.UpdatePositions();
        EXPECT_LT(Distance(item.outWaypointData[0], {1524, 0, -7}), 0.01f);
    }
    // These calls turn the named sides clockwise: Top becomes Right, Left becomes Top and Bottom
    // becomes Left.
    roads.ModifyTerrainMergeItemRotation(90);
    roads.ModifyRoadBlockAndRoadDirectionBoard(90);
    Ref<ZelTerrainMergeItem> found;
    EXPECT_TRUE(roads.TryGetTerrainMergeItem(Side::Right, found));
    EXPECT_FALSE(roads.TryGetTerrainMergeItem(Side::Top, found));
    // The exit comes first, then the entry. The stop is now entered from the Left and left by
    // Right or Top, so its old entry at the Bottom fails.
    EXPECT_TRUE(stop.HasExitDirection(Side::Right, Side::Left));
    EXPECT_TRUE(stop.HasExitDirection(Side::Top, Side::Left));
    EXPECT_FALSE(stop.HasExitDirection(Side::Right, Side::Bottom));

    // The barrier now stands on the Right. It is up while that side isn't among the open ones, and
    // comes down once it is.
    blocks.BlockDirectionsOtherThan(std::array{Side::Left, Side::Top});
    EXPECT_TRUE(barrier.IsActiveSelf());
    blocks.BlockDirectionsOtherThan(std::array{Side::Left, Side::Right});
    EXPECT_FALSE(barrier.IsActiveSelf());
}

TEST_F(RoadSetTest, FindsWhereARideBegins) {
    RoadSetData& roads = AddTile("a", {});
    SpawnNodeItem& depot = AddNode(roads, "Depot", {100, 0, 0});
    SpawnNodeItem& stand = AddNode(roads, "Stand", {0, 0, 100});
    roads._defaultSpawnNodeItem = &depot;
    LogRecorder log;
    EXPECT_FALSE(roads.GetSourceNode(ResourceID::BusStand_01, false)); // not looked for yet
    roads.InitializeReferences();
    // The node list exists now, but with no such building the answer is still null, despite the
    // default node.
    EXPECT_FALSE(roads.GetSourceNode(ResourceID::BusStand_01, false));

    // A building that isn't below any node belongs to the nearest one; those below one come first.
    AddBuilding(roads.GetObject(), ResourceID::BusStand_01, {0, 0, 80});
    // The building is 20 m from the stand and about 128 m from the depot.
    EXPECT_EQ(roads.GetSourceNode(ResourceID::BusStand_01, true), Ref<SpawnNodeItem>(&stand));
    BuildingIdentifier& below = AddBuilding(depot.GetObject(), ResourceID::BusStand_01, {});
    EXPECT_EQ(roads.GetSpawnNode(ResourceID::BusStand_01, true), Ref<SpawnNodeItem>(&depot));
    // Asking for a node also sets its spawn point to that of the building found.
    EXPECT_EQ(depot._spawnPoint, below.spawnPoint);
    EXPECT_EQ(roads.GetSpawnNode(ResourceID::BusStand_02, true), Ref<SpawnNodeItem>(&depot)); // asked for before
    EXPECT_TRUE(log.Contains("Spawn Nodes are null or is empty!"));
}

TEST_F(RoadSetTest, GivesEachPlaceOfADepotOnce) {
    RoadSetData& roads = AddTile("a", {});
    SpawnNodeItem& depot = AddNode(roads, "Depot", {100, 0, 0});
    SpawnNodeItem& other = AddNode(roads, "Depot of the other side", {0, 0, 100});
    for (SpawnNodeItem* node : {&depot, &other}) {
        // Both nodes match the kind asked for, so the choice rests on the filter set below.
        node->GetObject().AddComponent<BuildingIdentifier>().typeOfBuilding = ResourceID::Bus_Depot_2;
    }
    const std::array places{&depot.GetObject().AddChild("Place"), &depot.GetObject().AddChild("Place")};
    depot.GetObject().AddComponent<FactorySpawnPointData>().factorySpawnPointDataItems = {
        {places[0]}, {}, {places[1]}}; // one was taken away
    roads.InitializeReferences();
    // Takes the other node out of the choice; it must run after the references are collected.
    roads.KeepSpawnNodes([&](const SpawnNodeItem& node) { return &node != &other; });
    std::set<const SceneObject*> given;
    // Three buses share two places, so at least one place comes up twice. Both must appear, and
    // the entry without a place must be skipped.
    for (int bus = 0; bus < 3; ++bus) {
        EXPECT_EQ(roads.GetSourceNode(ResourceID::Bus_Depot_2, true), Ref<SpawnNodeItem>(&depot));
        given.insert(&*depot._spawnPoint);
    }
    EXPECT_EQ(given, (std::set<const SceneObject*>{places[0], places[1]}));
}

TEST_F(RoadSetTest, TheConnectorKnowsTheLoadedTiles) {
    auto& connector = SceneObject::Create("Connector").AddComponent<RoadSetConnector>();
    RoadSetData& a = AddTile("a", {});
    RoadSetData& b = AddTile("b", {1024, 0, 0});
    LogRecorder log;
    // Removing from an empty connector is just logged.
    connector.RemoveRoadSet(a);
    EXPECT_TRUE(log.Contains("the count is zero"));
    for (RoadSetData* tile : {&a, &b}) {
        connector.AddRoadSet(*tile);
    }
    // A second entry for the same tile is refused; otherwise one would remain after the removal
    // below.
    connector.AddRoadSet(a);
    EXPECT_TRUE(log.Contains("already present"));
    EXPECT_EQ(connector.TryGetActiveRoadSetFor("b"), Ref<RoadSetData>(&b));
    b.GetObject().DestroyNow();
    // Tile b was destroyed without being removed. The list must still end up empty, so dead
    // entries are dropped along with a.
    connector.RemoveRoadSet(a);
    EXPECT_TRUE(connector.GetActiveRoadSetDatas().empty());
    EXPECT_FALSE(connector.TryGetActiveRoadSetFor("b"));
}
