/*
 * Drives a bus along a made-up route of six tiles and checks which tile scenes come and go around
 * it. SetUp registers empty scenes under the indices of the prefabs and lets the loader's events
 * write "+id" and "-id" into `events`, so that order and repeats can be compared. Start joins bus,
 * loader and position finder and begins the watch; whatever a test changes about scenes or
 * listeners has to come before it. From there World::StepFor moves the time, and the boxes of the
 * tiles tell their state. The tracker test uses the route alone.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/world/map/WorldMap.h"
#include "game/world/streaming/FindCurrentTerrain.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace world;
using Side = TerrainMergeDirection;
using LoadState = AdditiveLoadSceneState;

// Tiles without anything on them, in a route with two turns: town, road, bend, bend, road, town.
class StreamingTest : public testing::Test {
protected:
    void SetUp() override {
        WorldMap::RegisterResources();
        TerrainPrefabInfo::Register();
        const Ref<TerrainPrefabInfo> info = TerrainPrefabInfo::Load();
        // Each prefab's scene index gets a scene with just a TerrainRoot in it, so a load gives
        // the loader a root to place and nothing else.
        for (const Ref<TerrainPrefab>& prefab : info->GetTerrainPrefabs()) {
            Scenes::Register({.buildIndex = prefab->GetSceneIndex(), .name = "tile", .build = [](Scene& scene) {
                                  scene.AddObject("Tile").AddComponent<TerrainRoot>();
                              }});
        }
        MakeRoute(info->GetAllTerrainPrefabData());
        bus = &SceneObject::Create("Bus");
        target = &bus->AddComponent<CustomBounds>();
        target->bounds.extents = {300, 300, 300};
        loader = &SceneObject::Create("Loader").AddComponent<RouteGenTerrainLoader>();
        loader->terrainPrefabInfo = info;
        loader->OnTerrainLoad.Add(&*loader, [this](AssignedTerrainInfo& tile, TerrainRoot& root) {
            events.push_back("+" + tile.generatedTerrainID);
            // By the time the event comes, the root must already lie where its tile belongs,
            // turned by the tile's rotation.
            EXPECT_EQ(root.GetObject().GetPosition(), tile.GetObject().GetPosition());
            EXPECT_EQ(root.GetObject().GetRotation(), Quaternion::Euler(0, static_cast<float>(tile.rotation), 0));
        });
        loader->OnTerrainUnload.Add(&*loader, [this](AssignedTerrainInfo& tile, TerrainRoot&) {
            events.push_back("-" + tile.generatedTerrainID);
        });
    }
    void TearDown() override { World::Clear(); }

    void MakeRoute(const TerrainPrefabVariants& variants) {
        // Each tile is laid against the one before: it is entered at the side opposite to that
        // one's exit and lies one step further in that direction. Tile 2 is entered from the
        // bottom and left to the right, tile 3 is entered from the left and left at the top, which
        // makes the two bends.
        const Side exits[] = {Side::Top, Side::Top, Side::Right, Side::Top, Side::Top, Side::None};
        for (int i = 0; i < 6; ++i) {
            TerrainGenData tile;
            tile.generatedTerrainID = std::to_string(i);
            tile.terrainType = i == 0 || i == 5 ? TerrainType::CityLarge : TerrainType::Highway;
            tile.exitDirection = exits[i];
            if (i > 0) {
                tile.entryDirection = TerrainMergeDirectionsHelper::GetOppositeDirection(exits[i - 1]);
                tile.position =
                    route.back().position + TerrainMergeDirectionsHelper::GetDirectionVector2Int(exits[i - 1]);
            }
            tile.loadTerrainInitially = i == 0;
            // Asked for last, when type and sides are set. at(0) throws if the list is empty, so a
            // route with an unfit tile fails here and not somewhere in a test.
            tile.terrainPrefabData = tile.GetFitting(variants).at(0);
            route.push_back(tile);
        }
    }

    void Start() {
        // Finder and loader need each other, so the order counts: the loader gets the route, the
        // finder gets the loader, then the loader gets the finder. The watch begins when both are
        // ready.
        FindCurrentTerrain& place = bus->AddComponent<FindCurrentTerrain>();
        loader->Initialize({target, route});
        place.Initialize(loader);
        loader->InitializePlayerPosition(&place);
        loader->StartCheckingForBoundsIntersection();
    }

    AdditiveSceneBounds& GetBox(int tile) {
        return *loader->GetBoundsAndTerrainInfos()[static_cast<std::size_t>(tile)].additiveSceneBounds;
    }

    std::vector<TerrainGenData> route;
    Ref<SceneObject> bus;
    Ref<CustomBounds> target;
    Ref<RouteGenTerrainLoader> loader;
    std::vector<std::string> events;
};

TEST_F(StreamingTest, TilesComeAheadOfTheBusAndGoTenSecondsAfterIt) {
    Start();
    // Counted before a step is made, for the comparison at the end, when the loader is gone and
    // must have taken its tiles along.
    const std::size_t scenes = Scenes::GetLoaded().size();
    World::StepFor(1);
    EXPECT_EQ(events, (std::vector<std::string>{"+0"}));
    for (std::size_t i = 0; i + 1 < route.size(); ++i) {
        const Vector3 from = route[i].position.GetOrigin();
        const Vector3 to = route[i + 1].position.GetOrigin();
        for (float share = 0; share < 1; share += 0.002f) { // 16 s a tile
            bus->SetPosition(Lerp(from, to, share));
            World::StepFor(0.032);
            // 500 steps of 0.032 s make the 16 s. The next tile has the first quarter of them, 4
            // s, to come, and must stay loaded for the rest of the way.
            if (share > 0.25f) {
                EXPECT_EQ(GetBox(static_cast<int>(i) + 1).GetState(), LoadState::Loaded)
                    << "no road before tile " << i + 1;
            }
        }
    }
    // No tile comes twice, and one goes only after the next but one has come: "-0" follows "+2".
    // Tiles 4 and 5 are still there at the end.
    EXPECT_EQ(events, (std::vector<std::string>{"+0", "+1", "+2", "-0", "+3", "-1", "+4", "-2", "+5", "-3"}));

    loader->GetObject().Destroy();
    World::StepFor(1);
    EXPECT_EQ(Scenes::GetLoaded().size(), scenes) << "tiles stay behind";
}

TEST_F(StreamingTest, ATileThatIsLeftGoesOnlyWhenNobodyComesBack) {
    Start();
    World::StepFor(0.5);
    bus->SetPosition({0, 0, 400});
    World::StepFor(0.5);
    bus->SetPosition({0, 0, -100});
    // 9 s are less than the 10 s for which a tile is kept after the bus has left it.
    World::StepFor(9);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Unloading);
    bus->SetPosition({0, 0, 400});
    World::StepFor(0.5);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Loaded);
    bus->SetPosition({0, 0, -100});
    World::StepFor(9); // counted anew
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Unloading);
    // While the game's time stands still, the wait has to do so too: 9 and 5 s would be more than
    // 10, yet the tile is still waiting. It goes after 2 s of running time, at 11 s.
    Time::SetScale(0);
    World::StepFor(5);
    Time::SetScale(1);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Unloading);
    World::StepFor(2);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::NotLoaded);
    // A single "+1" shows that the waiting tile was taken back and not loaded a second time.
    EXPECT_EQ(events, (std::vector<std::string>{"+0", "+1", "-1"}));
}

TEST_F(StreamingTest, WhoTurnedBackFindsTheRoadAheadAgain) {
    Start();
    const auto driveTo = [this](float z, double seconds) {
        bus->SetPosition({0, 0, z});
        World::StepFor(seconds);
    };
    driveTo(400, 1);
    driveTo(700, 1);
    // 12 s are longer than the wait, so tile 1 is really gone and must be loaded anew when the bus
    // returns.
    driveTo(-100, 12);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::NotLoaded);
    driveTo(400, 1);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Loaded);

    // Out here the bus touches no tile of the route, and 25 s are far more than the wait. Tile 0
    // has to stay all the same, so that there is a road to return to.
    bus->SetPosition({-3000, 0, 400});
    World::StepFor(25);
    EXPECT_EQ(GetBox(0).GetState(), LoadState::Loaded) << "who drove far into the fields finds no road any more";
    driveTo(400, 1);
    EXPECT_EQ(GetBox(1).GetState(), LoadState::Loaded);
}

TEST_F(StreamingTest, WaitsUntilTheRideAllowsMore) {
    struct Gate : Object, ITerrainLoadControl {
        bool isOpen = false;
        bool AllowTerrainLoadOperations() override { return isOpen; }
    } gate;
    FindCurrentTerrain& place = bus->AddComponent<FindCurrentTerrain>();
    // The same steps as in Start, with the gate handed over as well.
    loader->Initialize({target, route}, &gate);
    place.Initialize(loader);
    loader->InitializePlayerPosition(&place);
    loader->StartCheckingForBoundsIntersection();
    World::StepFor(0.5);
    bus->SetPosition({0, 0, 400});
    World::StepFor(0.5);
    // The closed gate doesn't hold back tile 0, which is marked to be loaded at the start. Tile 1
    // has to wait, though the bus is near enough.
    EXPECT_EQ(events.size(), 1u);
    gate.isOpen = true;
    World::StepFor(0.5);
    EXPECT_EQ(events, (std::vector<std::string>{"+0", "+1"}));
}

TEST_F(StreamingTest, ATileThatCantBeLoadedDoesntHoldUpTheOthers) {
    Ref<TerrainPrefab> road;
    loader->terrainPrefabInfo->TryGetTerrainPrefab(route[2].terrainPrefabData->terrainPrefabID, road);
    // Takes the place of the empty scene under the same index, so that loading the bend of tile 2
    // throws. It has to be registered before the loader asks for it.
    Scenes::Register({.buildIndex = road->GetSceneIndex(), .name = "broken", .build = [](Scene&) {
                          throw std::runtime_error("no");
                      }});
    int completed = 0;
    loader->OnTerrainLoadingCompleted.Add([&completed] { ++completed; });
    LogRecorder log;
    Start();
    World::StepFor(0.5);
    bus->SetPosition({0, 0, 400});
    World::StepFor(1);
    bus->SetPosition({0, 0, 1424});
    World::StepFor(1);
    EXPECT_TRUE(log.Contains("can't be loaded"));
    // The two loads that worked and the one that failed each count as completed.
    EXPECT_EQ(completed, 3) << "whoever is held for the load hears that none is on its way";
    World::StepFor(11);
    // The failed tile leaves neither a "+2" nor a "-2", and tile 0 still goes when its wait is
    // over.
    EXPECT_EQ(events, (std::vector<std::string>{"+0", "+1", "-0"}));
}

TEST_F(StreamingTest, TheTrackerKnowsHowFarTheBusCanBeLed) {
    RouteAvaialablityTracker& tracker = bus->AddComponent<RouteAvaialablityTracker>();
    route.resize(5);
    route[3].hasRestStop = true;
    tracker.Initialize(route, 4);
    const TerrainGenData* end = nullptr;
    LogRecorder log;
    EXPECT_EQ(tracker.TryGetPossibleDestinationTerrainItem(end), DestinationStatus::None);
    EXPECT_TRUE(log.Contains("Possible path count is zero!"));
    EXPECT_EQ(tracker.GetRemainingTerrainLength(), 200'000.0f);

    // The cases build on each other. Tile 1 is registered ahead of tile 0, so loads needn't follow
    // the order of the route, and tile 3 counts although tile 2 is never registered. The status
    // rises with the best end in reach.
    const std::pair<const char*, DestinationStatus> cases[] = {{"1", DestinationStatus::IntermediaryDestinations},
                                                               {"0", DestinationStatus::IntermediaryDestinations},
                                                               {"3", DestinationStatus::RestStop},
                                                               {"4", DestinationStatus::RealDestination}};
    for (const auto& [tile, status] : cases) {
        tracker.RegisterRouteAsLoaded(tile);
        EXPECT_EQ(tracker.TryGetPossibleDestinationTerrainItem(end), status) << tile;
    }
    EXPECT_EQ(end->generatedTerrainID, "4");
    // Tiles 0 and 1 stay registered, which makes the remaining length 75,000 less than with none.
    tracker.UnregisterRouteAsLoaded("4");
    tracker.UnregisterRouteAsLoaded("3");
    EXPECT_EQ(tracker.GetRemainingTerrainLength(), 125'000.0f);
}
