// Whatever is wrong with a road, or stands in it, stops only those who have no other way: they wait, the others drive
// on, and the log tells it once.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/judge/TrafficWatch.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/foundation/Layers.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/traffic/control/JunctionObstacle.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/traffic/tiles/TilePaths.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <set>
#include <utility>

namespace ai_vehicles {
namespace {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;
using engine::World;
using traffic::LocalWaypoint;

constexpr float kerbLane = -7.25f, fastLane = -3.75f; // of those who drive north

class BadRoadTest : public testing::Test {
protected:
    void SetUp() override {
        World::Clear();
        engine::Random::Shared().Seed(1);
        city = &engine::Instantiate(world::TileTemplates::Prepare("city"));
        north = &engine::Instantiate(world::TileTemplates::Prepare("toll-road"), {0, 0, world::tileSize}, {});
    }
    void TearDown() override { World::Clear(); }

    // The player's bus stands in the kerb lane.
    static SceneObject& ParkBus(float z) {
        SceneObject& bus = SceneObject::Create("Bus");
        bus.SetLayer(static_cast<int>(foundation::Layer::Player));
        bus.SetPosition({kerbLane, 0, z});
        bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.6f, 0}, {2.5f, 3, 12});
        bus.AddComponent<engine::Body>().SetKinematic(true);
        bus.AddComponent<traffic::JunctionObstacle>();
        return bus;
    }

    void AddTrafficAround(SceneObject& bus) {
        SceneObject& camera = SceneObject::Create("Camera");
        camera.SetTag("MainCamera");
        camera.SetPosition(bus.GetPosition() + Vector3{0, 5, -15});
        camera.AddComponent<engine::Camera>().farClip = 1500;
        spawner = engine::Instantiate(*engine::Resources::LoadTemplate("Traffic/Vehicle Spawner"))
                      .GetComponent<traffic::TrafficSpawnSystem>();
        spawner->SetPlayer(&bus);
        spawner->SpawnInitialBunch(true);
    }

    static VehicleContext& AddDriver(world::VehicleKind kind, Vector3 place) {
        const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
        int waypoint = traffic::noWaypoint;
        roads->TryGetNearestWaypoint(place, 20, waypoint, traffic::WaypointType::Vehicle);
        const traffic::RuntimeWaypoint& lane = *roads->TryGetWaypoint(waypoint);
        SceneObject& car = engine::Instantiate(*LoadTrafficTemplate(kind), lane.worldPosition, lane.worldRotation);
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(lane, {});
        return *brain.GetContext();
    }

    static void CloseRoad(float z) {
        for (const float lane : {kerbLane, fastLane}) {
            SceneObject& barrier = SceneObject::Create("Barrier");
            barrier.SetPosition({lane, 0, z});
            barrier.AddComponent<traffic::WaypointBlocker>();
        }
    }

    // On the way north nobody knows how fast and how wide the city's main road is, and after `end` it leads nowhere.
    void BreakLanes(float end) {
        auto& roads = engine::CreateAsset<traffic::LocalPathAsset>("broken roads");
        traffic::TilePaths::FillRoads(*world::TileTemplates::GetPlan("city"), roads);
        std::set<int> last;
        for (LocalWaypoint& waypoint : roads.waypoints) {
            const Vector3 place = waypoint.localPosition;
            if (place.x > -9 && place.x < -2) {
                waypoint.speedLimitKmh = 0;
                waypoint.halfWidthLeft = waypoint.halfWidthRight = 0;
                if (std::abs(place.z - end) < 4) {
                    last.insert(waypoint.packedLocalId);
                }
            }
        }
        std::erase_if(roads.localLinks, [&](const auto& link) { return last.contains(link.sourcePackedLocalId); });
        std::erase_if(roads.laneLinks, [&](const auto& link) { return last.contains(link.sourcePackedLocalId); });
        const auto paths = city->GetComponent<traffic::LocalPathCollection>();
        paths->UnregisterAll();
        paths->_entries[0].asset = &roads;
        paths->RegisterAll();
    }

    // How many drive there in a mean moment, and how fast in m/s.
    std::pair<float, float> WatchWaySouth() const {
        float frames = 0, vehicles = 0, speed = 0;
        World::StepFor(75, [&] { // all lights have turned green by then
            ++frames;
            for (const traffic::ActiveAgent& agent : spawner->GetActiveAgents()) {
                if (agent.obj->GetForward().z < -0.7f) {
                    ++vehicles;
                    speed += agent.obj->GetComponent<engine::Body>()->GetVelocity().Length();
                }
            }
            return false;
        });
        return {vehicles / frames, speed / vehicles};
    }

    engine::Ref<SceneObject> city, north;
    engine::Ref<traffic::TrafficSpawnSystem> spawner;
};

// Always two things at once, on the way north. The way south must stay as busy as without them.
TEST_F(BadRoadTest, WhoHasNoWayOnWaitsAndTheOthersDriveOn) {
    struct Case {
        const char* what;
        float bus;      // where it stands
        float vehicles; // on the way south, at least
        std::function<void()> breaks;
        std::vector<const char*> told;
    };
    const Case cases[] = {
        {"lanes without limit and width, and then without a link",
         250,
         7,
         [this] { BreakLanes(380); },
         {"without a width, 2 that lead nowhere"}},
        {"a closed road behind a bus in the junction",
         0,
         6,
         [] {
             CloseRoad(300); // no street turns off between here and there
             AddDriver(world::VehicleKind::Saloon, {fastLane, 0, 250});
         },
         {"stands in a junction", "nobody gets past what is closed"}},
        {"a tile that goes, and a closed road before it",
         320,
         3,
         [this] {
             CloseRoad(430);
             north->Destroy();
         },
         {"no road is left near the vehicle"}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        SetUp();
        engine::LogRecorder log;
        AddTrafficAround(ParkBus(each.bus));
        World::StepFor(10);
        each.breaks();
        World::StepFor(100); // until all who stood behind it have found another way
        const auto [vehicles, speed] = WatchWaySouth();
        EXPECT_GT(vehicles, each.vehicles); // on good roads 9 to 15, by who comes when
        EXPECT_GT(speed, 1.5f);             // on good roads 3.7 to 7.9, by the lights that they meet
        for (const char* text : each.told) {
            EXPECT_TRUE(World::StepFor(60, [&] { return log.Contains(text); })) << text;
        }
        std::set<std::string> lines;
        for (const engine::LogLine& line : log.GetLines()) {
            EXPECT_TRUE(line.level == engine::LogLevel::Info || lines.insert(line.text).second) << line.text;
        }
    }
}

TEST_F(BadRoadTest, ThePlayerMeetsAsManyVehiclesAsHeWantsTo) {
    SceneObject& bus = ParkBus(250);
    World::StepFor(1);
    const auto count = [&](int amount) {
        foundation::SettingsSaveData::Change([=](auto& settings) { settings.graphicsSaveData.AICount = amount; });
        spawner->DespawnAll();
        spawner->SpawnInitialBunch(true);
        return spawner->GetActiveAgentCount();
    };
    AddTrafficAround(bus);
    const int all = count(30);
    EXPECT_GT(all, 15);
    constexpr int full = 4; // of all, some may find no room
    EXPECT_NEAR(count(20), 2 * all / 3, full);
    EXPECT_NEAR(count(10), all / 3, full);
}

// The bus stands in all ways out of the fast lane from the west. Others wait beside those who come there.
TEST_F(BadRoadTest, WhoIsShutInAtAJunctionTurnsOffWithThoseInTheNextLane) {
    constexpr float kerb = 7.25f, fast = 3.75f; // of those who drive east
    ParkBus(0);
    World::StepFor(8);
    TrafficWatch& watch = TrafficWatch::Begin(0);
    watch.printsFigures = false;
    std::vector<VehicleContext*> drivers;
    for (const float x : {-50.0f, -66.0f, -82.0f}) {
        drivers.push_back(&AddDriver(world::VehicleKind::Saloon, {x, 0, fast}));
        drivers.push_back(&AddDriver(world::VehicleKind::Van, {x, 0, kerb}));
    }
    const auto hasTurnedOff = [](const VehicleContext* driver) { return driver->own.GetPosition().z > 25; };
    World::StepFor(240, [&] { return std::ranges::all_of(drivers, hasTurnedOff); });
    for (const VehicleContext* driver : drivers) {
        const Vector3 place = driver->own.GetPosition();
        EXPECT_TRUE(hasTurnedOff(driver)) << place.x << " " << place.z << " " << driver->GetReason();
    }
    const TrafficFigures figures = watch.GetJudge().GetFigures();
    EXPECT_EQ(figures.redLightsRun, 0);
    EXPECT_EQ(figures.collisions, 0);
}

// From where the truck stands no way leads round the bus, and those behind it leave it no room to back up.
TEST_F(BadRoadTest, WhoStandsTooCloseBehindABusAcrossTheRoadGetsRoomToSteerOut) {
    constexpr float busAt = 900;
    ParkBus(busAt).SetRotation(Quaternion::Euler(0, 35, 0));
    const auto stand = [](world::VehicleKind kind, float z) {
        VehicleContext& driver = AddDriver(kind, {fastLane, 0, z});
        SceneObject& car = driver.own.GetController()->GetObject();
        car.SetPosition({fastLane, car.GetPosition().y, z});
        return &driver;
    };
    const std::vector<VehicleContext*> drivers = {stand(world::VehicleKind::Truck, busAt - 8),
                                                  stand(world::VehicleKind::Hatchback, busAt - 17.5f),
                                                  stand(world::VehicleKind::Hatchback, busAt - 25)};
    const auto isPast = [](const VehicleContext* driver) { return driver->own.GetPosition().z > busAt + 12; };
    World::StepFor(120, [&] { return std::ranges::all_of(drivers, isPast); });
    for (const VehicleContext* driver : drivers) {
        const Vector3 place = driver->own.GetPosition();
        EXPECT_TRUE(isPast(driver)) << place.x << " " << place.z << " " << driver->GetReason();
    }
}

// Out of the bend he looks past whoever stands there, until he is before him.
TEST_F(BadRoadTest, WhoComesRoundAHairpinStopsInGoodTimeBehindWhoStandsThere) {
    World::Clear();
    engine::Instantiate(world::TileTemplates::Prepare("ghat"));
    AddDriver(world::VehicleKind::Scooter, {126.8f, 0, -284.5f})
        .own.GetController()
        ->GetComponent<BehaviourTreeVehicleBrain>()
        ->SetEnabled(false);
    const VehicleContext& bus = AddDriver(world::VehicleKind::Bus, {60, 0, -264});
    const PerceptionHit& lead = bus.GetBlackboard().Perception.Snapshot.Forward;
    World::StepFor(30, [&] { return lead.Has && bus.GetBlackboard().Vehicle.Speed < 0.1f; });
    EXPECT_TRUE(lead.Has);
    EXPECT_GT(lead.Distance, 4);
}

} // namespace
} // namespace ai_vehicles
