// Begins rides, as a player does who starts the engine and drives off.

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/StartUp.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/TerrainGate.h"
#include "game/gameflow/tutorial/RideHints.h"
#include "game/garage/GarageInfo.h"
#include "game/people/cabin/HeatSimulationSystem.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/ui/guide/SimpleGuide.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

using namespace engine;
using world::TerrainID;

namespace gameflow {
namespace {

// Adds nothing to what it inherits: it has to be a component that the bridge of the bus takes as a
// passenger, so that a test can put somebody in.
class SweatingRider : public Component, public vehicle::IPassenger {
    COMPONENT(SweatingRider, Component)
};

COMPONENT_CODE(SweatingRider)

class RideTest : public testing::Test {
protected:
    // Start-up runs first, then the menu is registered and a ride described; every test thus
    // begins with a ride that it can begin as it is or change beforehand.
    void SetUp() override {
        StartUp::Run(StartUpWave::BeforeFirstScene);
        // Tests leave a ride by loading this scene. It builds nothing, so what is found after that
        // is what the ride itself has left behind.
        Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::Menu), .name = "menu", .build = [](Scene&) {}});
        DescribeRide();
    }
    // It also runs when an ASSERT has ended the test early, so no ride reaches into the next test.
    void TearDown() override { World::Clear(); }

    // BeginRide has to come first, as it drops the cities that were set before: the curated level
    // below gets its own cities after BeginRide alone, and these two after the whole of this
    // method. Tests call it again to get back to this route.
    void DescribeRide() {
        description->BeginRide();
        description->playableRouteData.source = TerrainID::Chennai;
        description->playableRouteData.destination = TerrainID::Vellore;
        // Both cities count: 4 tiles are Chennai, two on the way, and Vellore.
        description->playableRouteData.noOfTerrains = 4;
        description->playableRouteData.needToVisitRestStop = false;
    }

    // Until the driver may start the engine, or it has failed.
    GameManager& BeginRide(BootPhase pressEngineKeyIn = BootPhase::None) {
        // Handed over before the load, so whatever a test wants to change in the description must
        // be set before it calls this method.
        description->HandOver();
        Scenes::Load(static_cast<int>(SceneIndex::Ride));
        // The manager belongs to the scene that was just loaded, so it is asked for after a short
        // step and not at once.
        World::StepFor(0.1);
        Ref<GameManager> ride = GameManager::GetInstance();
        // None presses no key. Otherwise the key is pressed as soon as that phase is reached, or
        // after 20 s even if it isn't, while the boot is still going on. Phases are compared by
        // their order, so a new one must be put in where it happens.
        if (pressEngineKeyIn != BootPhase::None) {
            World::StepFor(20, [&] { return ride->GetPhase() >= pressEngineKeyIn; });
            PressEngineKey();
        }
        // It gives up after 40 s without a failure of its own; a test that needs the ride to be
        // ready has to check the phase itself.
        for (int second = 0; second < 40 && ride->GetPhase() < BootPhase::AwaitingIgnition; ++second) {
            World::StepFor(1);
        }
        // Good until another scene is loaded: the manager goes with its scene.
        return *ride;
    }

    // The key stays down for a tenth of a second so that some steps see it pressed. Its release is
    // seen with the next step, which is left to the caller.
    static void PressEngineKey() {
        Input::InjectKey(Key::E, true);
        World::StepFor(0.1);
        Input::InjectKey(Key::E, false);
    }
    // Waits 4 s for the engine without looking whether it runs; tests that depend on it ask
    // IsReady.
    static void StartEngine() {
        PressEngineKey();
        World::StepFor(4);
    }

    // Fetched when the fixture is constructed, so before SetUp runs the start-up. Each test has a
    // fixture of its own and fetches it again.
    GameData* const description = &*GameData::Load();
};

// Each of these would leave the player in an empty world.
TEST_F(RideTest, ThatCannotBeHadAsDescribedTakesAnotherRouteOrSaysSo) {
    // The change to the ride is a plain function pointer, so the lambdas in the table can't
    // capture anything and get the description handed in.
    struct Case {
        const char* what;
        void (*describe)(GameData&);
        BootPhase end;
        const char* reason; // part of what is logged
    };
    const Case cases[] = {
        {"no cities", [](GameData& ride) { ride.playableRouteData.source = TerrainID::None; },
         BootPhase::AwaitingIgnition, "Default terrain route substituted"},
        {"a curated route of the wrong length",
         [](GameData& ride) {
             RouteLoadTypeData& load = ride.playableRouteData.routeLoadTypeData;
             load.loadType = RouteLoadType::UseCustomTerrainGenRouteFromGameData;
             // Two entries against the four tiles of DescribeRide: only their number matters here,
             // and it gives the "2 != noOfTerrains 4" that is looked for in the log.
             load.terrainGenData = std::make_shared<const std::vector<world::TerrainGenData>>(2);
         },
         BootPhase::AwaitingIgnition, "Curated route length 2 != noOfTerrains 4."},
        {"a checkpoint that was never saved",
         [](GameData& ride) { ride.vehicleSpawnData.spawnFrom = SpawnFrom::GameDataAndCheckPointSaveData; },
         BootPhase::AwaitingIgnition, "No checkpoint save data on this device"},
        {"a checkpoint on a tile that lies elsewhere now",
         [](GameData& ride) {
             ride.vehicleSpawnData.spawnFrom = SpawnFrom::GameDataAndCheckPointSaveData;
             const auto left = std::make_shared<CheckPointSaveDataItem>();
             // Both flags are set so that this isn't the case of a missing save again: the save is
             // found, and then given up because its tile isn't where it was.
             left->isSaveDataAvailable = left->hasCheckPointPose = true;
             left->currentGeneratedTerrainID = "Chennai,Vellore,1";
             left->checkPointPosX = 9000.0f;
             CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
         },
         BootPhase::AwaitingIgnition, "'Chennai,Vellore,1' is not in the resolved route as it was"},
        {"a ride with others", [](GameData& ride) { ride.gameMode = GameMode::Online; }, BootPhase::Failed,
         "GameMode.Online has no terrain boot path."},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // The case before has changed the description, so the route is set anew before this one
        // changes it.
        DescribeRide();
        each.describe(*description);
        // It must listen before the ride begins, as the reasons are logged during the boot. Each
        // case has its own, so a message from an earlier one can't pass for this one's.
        const LogRecorder log;
        GameManager& ride = BeginRide();
        EXPECT_EQ(ride.GetPhase(), each.end) << "last step: " << ride.GetStep();
        EXPECT_TRUE(log.Contains(each.reason));
        // Even the ride that fails has its route resolved. What it lacks is the node to start
        // from, which the next line expects exactly where the boot got as far as the ignition.
        EXPECT_EQ(ride.route->IsRouteResolved(), true);
        EXPECT_EQ(bool(ride.destination->StartSpawnNodeItem), each.end == BootPhase::AwaitingIgnition);
        // The ride is left before the data is removed, so anything that it writes on leaving goes,
        // too. Then the text file is reset, as the next case must not find a route or checkpoint
        // of this one.
        Scenes::Load(static_cast<int>(SceneIndex::Menu));
        World::StepFor(0.5);
        std::filesystem::remove_all(Files::GetDataFolder());
        foundation::saving::SaveTextFile::Reset();
    }
}

// Else it would wait for an engine that runs already.
// The roads of a town may have been rebuilt since a ride was left there.
TEST_F(RideTest, GoesOnFromTheNearestLaneWhereThereIsNoneAnyMore) {
    const SceneObject& town = Instantiate(world::TileTemplates::Prepare("town"));
    World::Step();
    const world::TilePlan& plan = *town.GetComponent<world::PlannedTile>()->plan;
    constexpr float along = 420.0f, kerbLane = 7.25f; // metres
    // The middle of the kerb lane is 7.25 m from the middle of the road. 8.5 m is 1.25 m beside it
    // and still counts as on the lane; 22 m is nearly 15 m away, so the bus is pulled over.
    for (const auto& [across, kept] : {std::pair(8.5f, true), {22.0f, false}}) {
        const Vector3 left = plan.Beside(0, along, -across);
        Vector3 place = left;
        // Faces across the road, with nothing of its forward direction along z. More than 0.9
        // along z afterwards means that it was turned to within about 26 degrees of the lane.
        Quaternion rotation = Quaternion::Euler(0, 90, 0);
        PullOntoLane(place, rotation);
        // Compared exactly: a place on a lane must come back untouched and not moved to the lane's
        // middle.
        EXPECT_EQ(place == left, kept);
        if (!kept) {
            // Beside was given the distance with a minus, so the lane lies at x = -7.25.
            EXPECT_NEAR(place.x, -kerbLane, 0.5f);
            EXPECT_GT((rotation * Vector3::Forward()).z, 0.9f);
        }
    }
}

// On mountain roads the other lane leads back: what lies ahead isn't passed for that.
TEST_F(RideTest, LeadsOnWhoeverOvertakes) {
    const SceneObject& mountain = Instantiate(world::TileTemplates::Prepare("ghat"));
    World::Step();
    const world::TilePlan& plan = *mountain.GetComponent<world::PlannedTile>()->plan;
    constexpr float lane = 2.0f, at = 1200.0f, ahead = 150.0f; // metres
    // The bus drives on the side with the minus, as the goal below does, so +2 m is the lane of
    // those who come towards it.
    const Vector3 overtaking = plan.Beside(0, at, lane);
    // Taken from two points 1 m apart on the same line beside the road, so it fits the road at
    // this very place, also in a bend.
    const Vector3 forward = (plan.Beside(0, at + 1, lane) - overtaking).Normalized();
    const int goal = FindLane(plan.Beside(0, at + ahead, -lane));
    // Without a direction the lane under the bus is found. It leads away from the goal, and as
    // there is no way round, the length is infinite.
    EXPECT_EQ(BusWay::Find(FindLane(overtaking), goal).length, infinity);
    // With its direction given, the bus is put on the lane that goes its way. 150 m ahead may then
    // measure 135 to 165 m, as lanes are longer or shorter than the road's middle in bends.
    EXPECT_NEAR(BusWay::Find(FindLane(overtaking, forward), goal).length, ahead, 15.0f);
    // Who really drives the other way must not profit from that: the goal stays out of reach.
    EXPECT_EQ(BusWay::Find(FindLane(overtaking, -forward), goal).length, infinity);
}

// BeginRide presses the key once the bus is spawned, before the ride asks for it. That press must
// leave no trace: the ride still waits for the ignition, and the next press starts the engine as
// if it were the first.
TEST_F(RideTest, ObeysNoKeysBehindTheLoadingScreen) {
    GameManager& ride = BeginRide(BootPhase::PlayerSpawned);
    ASSERT_EQ(ride.GetPhase(), BootPhase::AwaitingIgnition);
    StartEngine();
    EXPECT_TRUE(ride.IsReady());
}

// The tiles of a level, between its own cities or those of the job.
TEST_F(RideTest, LeadsOverTheTilesOfACuratedLevel) {
    // Begins a ride over the description as it stands, puts the place of each tile into places and
    // returns their layouts. Names are copied because the ride is left before anybody compares
    // them.
    const auto getTiles = [this](std::vector<std::string>& places) {
        places.clear();
        std::vector<std::string> tiles;
        for (const world::TerrainGenData& tile : BeginRide().route->GetFullRoute()) {
            places.push_back(tile.terrainID);
            tiles.push_back(tile.terrainPrefabData->terrainPrefabID);
        }
        Scenes::Load(static_cast<int>(SceneIndex::Menu));
        World::StepFor(0.5);
        return tiles;
    };
    const std::vector<std::string> expected{"Plus1", "BottomLeftCornor", "TopLeftCornor", "Vertical3"};
    std::vector<std::string> places;
    // Drops the cities that SetUp has described, so the level has to bring its own: Madurai and
    // Kodaikanal, with their road between them.
    description->BeginRide();
    ASSERT_TRUE(JobHandOver::TrySetCuratedRoute(1, *description));
    EXPECT_EQ(getTiles(places), expected);
    EXPECT_EQ(places, (std::vector<std::string>{"Madurai", "NH_10", "NH_10", "Kodaikanal"}));

    // Now the cities are there before the level is set, and they stay. The tiles are the same as
    // before; only the names of the places change with the cities.
    DescribeRide();
    ASSERT_TRUE(JobHandOver::TrySetCuratedRoute(1, *description));
    EXPECT_EQ(getTiles(places), expected);
    EXPECT_EQ(places, (std::vector<std::string>{"Chennai", "NH_1", "NH_1", "Vellore"}));
    // A level that doesn't exist is refused by the return value.
    EXPECT_FALSE(JobHandOver::TrySetCuratedRoute(99, *description));
}

// A player who leaves on the way goes on over the same tiles.
TEST_F(RideTest, ReplacesAStoredRouteThatDoesNotFitTheJobForGood) {
    // What a stored route has to fit if it is to be used again.
    struct Job {
        int tiles;
        bool hasRestStop;
    };
    // Begins a ride that may use the stored route, and returns the layouts of its tiles. It waits
    // for the route alone and not for the whole boot, then leaves, so that the next call finds
    // what this one has stored.
    const auto findTiles = [this](Job job) {
        DescribeRide();
        PlayableRouteData& way = description->playableRouteData;
        way.routeLoadTypeData.useSaveData = true;
        way.noOfTerrains = job.tiles;
        way.needToVisitRestStop = job.hasRestStop;
        description->HandOver();
        Scenes::Load(static_cast<int>(SceneIndex::Ride));
        World::StepFor(0.1);
        const Ref<RideRoute> route = GameManager::GetInstance()->route;
        World::StepFor(20, [&] { return route->IsRouteResolved(); });
        // A route from the store must leave the description's own cities as they are; way refers
        // into the description and so would show a change.
        EXPECT_EQ(way.source, TerrainID::Chennai);
        std::vector<std::string> tiles;
        for (const world::TerrainGenData& tile : route->GetFullRoute()) {
            tiles.push_back(tile.GetLayout());
        }
        Scenes::Load(static_cast<int>(SceneIndex::Menu));
        World::StepFor(0.5);
        return tiles;
    };
    std::vector<std::string> last;
    // Each job differs from the one before in a single thing: first the rest stop is added, then a
    // tile. Either is enough for the stored route not to fit.
    for (const Job job : {Job{6, false}, Job{6, true}, Job{7, true}}) {
        const std::vector<std::string> tiles = findTiles(job);
        EXPECT_EQ(tiles.size(), static_cast<std::size_t>(job.tiles));
        // For the first job this compares with an empty list and says nothing; it counts from the
        // second on.
        EXPECT_NE(tiles, last);
        // The same job again gets the same tiles, so the new route has taken the old one's place
        // in the store and isn't made up afresh each time.
        EXPECT_EQ(findTiles(job), tiles);
        last = tiles;
    }
}

TEST_F(RideTest, GoesWithTheBusOfItsDescription) {
    Ref<garage::VehicleSO> model;
    // An ASSERT, as the model is used right below and in each comparison.
    ASSERT_TRUE(garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Valda_9400XL, model));
    description->vehicleSpawnData.SetBus(model->GenerateBaseTruck());
    // The bus is set before this, since BeginRide hands the description over. Mass, gears and tank
    // are then read from the bus that was built, which shows that its body, its transmission and
    // its parts all follow the model.
    const GameManager& ride = BeginRide();
    const VehicleController& bus = *ride.bus->GetVehicleController();
    EXPECT_EQ(bus.GetBody()->mass, model->design.mass);
    EXPECT_EQ(bus.transmission.GetForwardGearCount(), 8);
    EXPECT_EQ(bus.GetComponent<FuelTank>()->capacity, model->fuel.tankCapacity);
}

// A gate that nobody opens, and a ride that waits for tiles.
TEST_F(RideTest, NothingHoldsTheTilesOrTheTimeForEver) {
    GameManager& ride = BeginRide();
    const LogRecorder log;
    TerrainGate& gate = *ride.gate;
    // Closed for a tile whose end of assembly is never reported. The gate must open by itself
    // after 15 s, so it is looked at after 14 s and again after 16 s.
    gate.CloseTerrainLoadGate("lost");
    World::StepFor(14);
    EXPECT_FALSE(gate.AllowTerrainLoadOperations());
    World::StepFor(2);
    EXPECT_TRUE(gate.AllowTerrainLoadOperations());
    EXPECT_TRUE(log.Contains("Terrain streaming gate closed for 15s on 'lost'"));

    // A merge and the assembly of a tile close the gate independently. When "a" is complete the
    // merge still holds it, and it opens with the end of the merge.
    gate.NotifyMergeStarted();
    gate.CloseTerrainLoadGate("a");
    gate.NotifyTerrainAssemblyComplete("a");
    EXPECT_FALSE(gate.AllowTerrainLoadOperations());
    gate.NotifyMergeComplete();
    EXPECT_TRUE(gate.AllowTerrainLoadOperations());

    // Several reasons hold the time; it goes on with the last one.
    ride.time->Hold(TimeHold::Distraction);
    ride.time->Hold(TimeHold::LoadingTile);
    ride.time->Release(TimeHold::LoadingTile);
    EXPECT_EQ(Time::GetScale(), 0);
    ride.time->Release(TimeHold::Distraction);
    EXPECT_EQ(Time::GetScale(), 1);
}

// Faster than any driver: the ride waits at the end of each tile until the next one is there.
TEST_F(RideTest, HoldsTheBusAtTheEndOfTheRoadUntilItGoesOn) {
    GameManager& ride = BeginRide();
    StartEngine();
    const LogRecorder log;
    // In the order of the ride, so tile i + 1 is the one that the bus waits for at the end of tile
    // i.
    const std::vector<world::BoundsAndTerrainInfo>& tiles =
        ride.route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos();
    const Ref<Body> bus = ride.bus->TruckTransform->GetComponent<Body>();
    ASSERT_EQ(tiles.size(), 4u);
    // The last tile is left out, as nothing follows it.
    for (std::size_t i = 0; i + 1 < tiles.size(); ++i) {
        const world::AssignedTerrainInfo& tile = *tiles[i].assignedTerrainInfo;
        const Vector3 wayOut = world::TerrainMergeDirectionsHelper::GetDirectionVector(tile.exitDirection);
        // Put 460 m from the tile's middle towards its way out, looking that way and 1 m up so
        // that it drops onto the road and doesn't start inside it.
        bus->Teleport(tile.GetObject().GetPosition() + wayOut * 460.0f + Vector3::Up(),
                      Quaternion::LookRotation(wayOut));
        // Looks each tenth of a second, for at most 30 s, whether the next tile is assembled.
        for (int tenth = 0;
             tenth < 300 && !ride.assets->IsAssembled(tiles[i + 1].assignedTerrainInfo->generatedTerrainID); ++tenth) {
            World::StepFor(0.1);
        }
        // Leaves the ride a moment to let the time go on; a hold that outlives its tile shows in
        // the scale below.
        World::StepFor(0.5);
        EXPECT_TRUE(ride.assets->IsAssembled(tiles[i + 1].assignedTerrainInfo->generatedTerrainID)) << "tile " << i + 1;
        EXPECT_EQ(Time::GetScale(), 1) << "tile " << i;
    }
    // Shows that the bus was really held on the way. Without this the test would also pass if
    // every tile had been there in time.
    EXPECT_TRUE(log.Contains("Holding the ride"));
    EXPECT_EQ(log.CountErrors(), 0);

    // The bus is at the end of tile 2 by now. Once tile 1 is unloaded, the road behind it ends at
    // the side where tile 2 was entered, and a barrier must stand there.
    World::StepFor(20, [&] { return !tiles[1].assignedTerrainInfo->loadedScene; });
    const world::AssignedTerrainInfo& tile = *tiles[2].assignedTerrainInfo;
    const auto barriers = tile.sceneRootTransform->GetComponentsInChildren<world::RoadBlock>();
    EXPECT_TRUE(std::ranges::any_of(barriers, [&](const auto& barrier) {
        return barrier->_direction == tile.entryDirection;
    })) << "who turns round drives off the end of the road";
}

// What an object refers to is named once in the scene's own function; whoever forgets it finds it here.
TEST_F(RideTest, NothingInItsSceneIsLeftUnwired) {
    // Compared as a whole with what is found, so it fails both for a new empty reference and for
    // an entry here that is no longer empty. Entries name a type and a field, not an object: one
    // listed here goes unnoticed on every object of that type.
    const std::set<std::string> mayBeEmpty = {
        "AudioSource.clip",               // each thing that a passenger says brings its own
        "Canvas.camera",                  // it lies on the screen
        "FocusArea.first",                // most begin on the button for Enter
        "FocusArea.named",                // few pages are there for a name
        "SimCameraDirector._bindOnStart", // the ride binds the bus
        "SkyWeatherSystem.targetCamera",  // the main one
        "TimerController._timerUI",       // rides have no countdown
        "TopBarMenu._backButton",         // it only shows the pay at the end
        "TopBarMenu._barCashCounter",
        "VehicleBuilder.pointToBuildTruck" // the bus goes where its ride begins
    };
    std::set<std::string> empty;
    BeginRide();
    for (SceneObject* root : Scenes::GetActive().GetRootObjects()) {
        for (const Ref<Component>& part : root->GetComponents<Component>()) {
            const TypeInfo& type = part->GetType();
            if (type.name == "CustomMobileVehicleInputProvider") {
                continue; // not every vehicle has all of its buttons
            }
            // Looks at fields that are references themselves; an id of 0 means that nothing is
            // referred to. Lists and other kinds of fields are passed over.
            type.fields.VisitFields(static_cast<Object*>(part.Get()), [&](const Field& field, const void* value) {
                if (field.type->kind == ValueKind::Reference && field.type->getId(value) == 0) {
                    empty.insert(std::string(type.name) + "." + std::string(field.name));
                }
            });
        }
    }
    EXPECT_EQ(empty, mayBeEmpty);
}

TEST_F(RideTest, ExplainsNeedsAndTimeOnceEachAndNotBesideAPaper) {
    career::PlayerData::Instance()->isFirstTime = false;
    // Set before BeginRide, which hands the description over.
    description->rideDuration = 600.0f;
    GameManager& ride = BeginRide();
    StartEngine();
    const Ref<Label> words = ride.hints->guide->_guidetext;
    // Asks for both, as the label may still hold the last words when the guide has fallen silent.
    const auto isSaying = [&](std::string_view text) {
        return ride.hints->guide->IsSpeaking() && words->GetText().find(text) != std::string::npos;
    };
    // Lets the ride go on until the words are said, for at most 30 s. Where they are expected not
    // to come, the whole 30 s pass, so that much time of the ride lies behind each such line.
    const auto says = [&](std::string_view text) { return World::StepFor(30, [&] { return isSaying(text); }); };
    EXPECT_TRUE(says("clock")) << "it runs before anybody is in";
    description->vehicleSpawnData.uniqueID = "his own";
    // Hot enough for the hint, but the bus is empty; with the rider added below, the same heat
    // brings it.
    ride.cabin->climate->Initialize(vehicle::Weather::Summer, 45.0f);
    EXPECT_FALSE(says("melting")) << "nobody is in";
    const auto passengers = ride.bus->TruckTransform->GetComponent<vehicle::BusController>()->busPassengerBridge;
    passengers->AddPassenger(&SceneObject::Create("Rider").AddComponent<SweatingRider>());
    EXPECT_TRUE(says("melting"));
    facilities::PlayerParameter& needs = *ride.driver->needs;
    // Both needs are equally low. Sleep is spoken of; hunger is held back for the rest of the
    // test, as this ride has no rest stop.
    needs.SetAmount(facilities::PlayerParameterType::Hungry, 0.45f);
    needs.SetAmount(facilities::PlayerParameterType::Sleep, 0.45f);
    ASSERT_TRUE(says("sleepy"));
    // Taken as soon as she begins, so the hint was on show for about a tenth of a second. That
    // doesn't count as read, and it comes again after the release.
    ride.attention->Take(Distraction::Tickets);
    World::StepFor(0.1);
    EXPECT_FALSE(ride.hints->guide->IsSpeaking());
    ride.attention->Release(Distraction::Tickets);
    EXPECT_TRUE(says("sleepy")) << "nobody has read it yet";
    VehicleLights& lights = *ride.bus->TruckTransform->GetComponent<VehicleLights>();
    lights.SetIndicators(IndicatorState::Left); // as at a stop, where she needn't name the mirrors
    EXPECT_FALSE(says("hungry")) << "she offers a rest stop that isn't there";
    // By now it has stood there undisturbed during the 30 s of the line above, so it is done with.
    EXPECT_FALSE(isSaying("sleepy"));
    lights.SetIndicators(IndicatorState::Right);
    EXPECT_TRUE(says("mirrors")) << "he pulls out";
    // Long enough to count as read. The same interruption as with "sleepy" follows, but this time
    // the hint doesn't come back.
    World::StepFor(3.5);
    ride.attention->Take(Distraction::Tickets);
    World::StepFor(0.1);
    ride.attention->Release(Distraction::Tickets);
    EXPECT_FALSE(says("mirrors")) << "he has read it";
}

// The whole way of a player: boot, ignition, driving off, a change of settings, and back to the
// menu. The recorder lives through all of it, so the count of errors at the end covers the boot
// and the leaving, too.
TEST_F(RideTest, LeadsFromItsSceneToTheRoadAndBackToTheMenu) {
    const LogRecorder log;
    GameManager& ride = BeginRide();
    ASSERT_EQ(ride.GetPhase(), BootPhase::AwaitingIgnition) << "last step: " << ride.GetStep();
    // The first reason is read only if the check fails, thus when there is one.
    EXPECT_TRUE(ride.GetDegradeReasons().empty()) << ride.GetDegradeReasons().front();
    EXPECT_EQ(ride.GetState(), GameState::EngineStartWait);

    StartEngine();
    EXPECT_TRUE(ride.IsReady());
    const Ref<SceneObject> bus = ride.bus->TruckTransform;
    const Vector3 start = bus->GetPosition();
    const world::SpawnNodeItem& node = *ride.destination->StartSpawnNodeItem;
    // A node may name a separate point to start from; otherwise its own place counts. The bus must
    // stand within half a metre of it.
    const SceneObject& place = node._spawnPoint ? *node._spawnPoint : node.GetObject();
    EXPECT_LT(Distance(start, place.GetPosition()), 0.5);
    Input::InjectKey(Key::W, true);
    World::StepFor(8);
    Input::InjectKey(Key::W, false);
    EXPECT_GT(Distance(bus->GetPosition(), start), 20);

    using foundation::SettingsSaveData;
    SettingsSaveData::Change(
        [](SettingsSaveData& settings) { settings.graphicsSaveData.Preset = foundation::QualityPreset::High; });
    // Set after the preset, as a change of settings may set the sky's quality itself. The sky is
    // then at its lowest tier while the preset is High, and the roads have to follow the preset.
    sky::SkyWeatherSystem::Active->quality.SetTier(0);
    World::StepFor(1);
    EXPECT_GT(ShaderGlobals::Get().GetFloat("_WFX_TerrainWeather"), 0.0f) << "roads get wet below a cheap sky, too";

    Scenes::Load(static_cast<int>(SceneIndex::Menu));
    World::StepFor(0.5);
    EXPECT_FALSE(GameManager::GetInstance());
    // The time is shared by all scenes: a hold that stayed behind would stop the menu.
    EXPECT_EQ(Time::GetScale(), 1);
    EXPECT_FALSE(CheckPointSaveData::Instance()->checkPointSaveDataItem) << "nobody had got in";
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace gameflow
