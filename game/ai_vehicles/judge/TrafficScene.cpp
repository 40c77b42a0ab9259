/*
 * Builds two test scenes of three map tiles each and offers console commands that put the player's
 * bus and AI vehicles into them. RegisterTrafficScene only hands builders and commands to the
 * engine; they run when a scene is opened or a command is typed. The commands share the resource
 * "Ride/Player": ParkBus stores the bus there and FillAsOnRide takes it out again, so traffic.bus
 * has to come before traffic.ride. ParkBus also moves the camera that Build has set up.
 */
#include "game/ai_vehicles/judge/TrafficScene.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/brain/TrafficCommands.h"
#include "game/ai_vehicles/judge/TestTraffic.h"
#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/traffic/control/JunctionObstacle.h"
#include "game/traffic/control/PlayerTrafficParticipant.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/vehicle/PlayerBus.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/world/tiles/TileTemplates.h"

#include <array>
#include <stdexcept>

namespace ai_vehicles {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

namespace {

using Arguments = std::vector<std::string>;

// From south to north.
constexpr std::array wideRoads{"highway", "city", "toll-road"};
constexpr std::array narrowRoads{"ghat", "village", "ghat"};

// Lays the tiles along z at -tileSize, 0 and +tileSize, so the second one lies at the origin,
// which the camera looks towards. An object is added for each tile and named after it, so the
// narrow scene holds two called "ghat".
void Build(engine::Scene& scene, const std::array<const char*, 3>& tiles) {
    float place = -world::tileSize;
    for (const char* tile : tiles) {
        engine::Instantiate(world::TileTemplates::Prepare(tile), {0, 0, place}, {}, &scene.AddObject(tile));
        place += world::tileSize;
    }
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<engine::Camera>().farClip = 1500;
    camera.SetPosition({-2, 12, -62}); // above the median, before the junction
    camera.LookAt({2, 0, 0});
    SceneObject& sky = scene.AddObject("Sky");
    sky::AddSky(sky, {.hour = 16.2f});
    sky.AddComponent<weather::EnvironmentDirector>();
}

// Missing arguments fall back to their defaults: X -7.25, Z -300, no turn, no shift. The place is
// looked up at height 0; the pose then comes from the lane's waypoint, not from the place typed.
std::string ParkBus(const Arguments& arguments) {
    const traffic::RuntimeWaypoint waypoint =
        FindLane({engine::ReadNumber<float>(arguments, 0, -7.25f), 0, engine::ReadNumber<float>(arguments, 1, -300)});
    const world::Bus bus = world::AddBus(SceneObject::Create("Player"), "Bus");
    // METRES run across the lane, since the shift is rotated by the lane and not by DEGREES. With
    // 10 and 3 the bus stands 3 m to the lane's right and is turned 10 degrees further than the
    // lane.
    bus.root->SetPose(
        waypoint.worldPosition + waypoint.worldRotation * Vector3{engine::ReadNumber<float>(arguments, 3, 0), 0, 0},
        engine::Quaternion::Euler(0, engine::ReadNumber<float>(arguments, 2, 0), 0) * waypoint.worldRotation);
    vehicle::MakePlayerBus(bus);
    bus.root->AddComponent<traffic::PlayerTrafficParticipant>();
    bus.root->AddComponent<traffic::JunctionObstacle>();
    engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(bus.root);
    // Set once from the bus's own axes, 15 m behind its origin and 5.5 m up; the camera doesn't
    // follow if the bus moves later. It needs a main camera in the scene.
    SceneObject& camera = engine::Camera::GetMain()->GetObject(); // as on a ride
    camera.SetPosition(bus.root->TransformPoint({0, 5.5f, -15}));
    camera.LookAt(bus.root->TransformPoint({0, 1.5f, 6}));
    return "";
}

std::string FillAsOnRide(const Arguments&) {
    const Ref<SceneObject> bus = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->GetPlayer();
    if (!bus) {
        throw std::logic_error("it needs the player's bus: traffic.bus parks it");
    }
    const SceneObject& spawner = engine::Instantiate(*engine::Resources::LoadTemplate("Traffic/Vehicle Spawner"));
    const auto traffic = spawner.GetComponent<traffic::TrafficSpawnSystem>();
    traffic->SetPlayer(bus);
    traffic->SpawnInitialBunch(true);
    // Comes after spawning, because it is the vehicles just placed that may stand where the bus
    // is.
    traffic->MakeRoomForPlayer(bus->GetPosition()); // as where a ride begins
    return "";
}

// Without arguments there are 60 vehicles and no queue, and the kinds stay as TestTraffic has
// them.
std::string FillRoads(const Arguments& arguments) {
    auto& traffic = SceneObject::Create("Test Traffic").AddComponent<TestTraffic>();
    traffic.vehicles = engine::ReadNumber<int>(arguments, 0, 60);
    traffic.queue = engine::ReadNumber<int>(arguments, 1, 0);
    if (arguments.size() > 2) {
        // Kinds that are named replace the list instead of adding to it. One named twice goes in
        // twice, and an unknown name throws.
        traffic.kinds.clear();
        for (std::size_t i = 2; i < arguments.size(); ++i) {
            const auto kind = engine::FromText<world::VehicleKind>(arguments[i]);
            if (!kind) {
                throw std::invalid_argument("there is no kind of vehicle called " + arguments[i]);
            }
            traffic.kinds.push_back(*kind);
        }
    }
    return "";
}

std::string ServeStops(const Arguments&) {
    SceneObject::Create("Bus Companies").AddComponent<InHouseBusBridgeBootstrap>();
    return "";
}

} // namespace

void RegisterTrafficScene() {
    // Both scenes share Build and differ only in tiles, name and index.
    engine::Scenes::Register(
        {.buildIndex = 87, .name = "traffic", .build = [](engine::Scene& scene) { Build(scene, wideRoads); }});
    engine::Scenes::Register(
        {.buildIndex = 86, .name = "hairpins", .build = [](engine::Scene& scene) { Build(scene, narrowRoads); }});
    engine::Console::Add("traffic.bus",
                         "[X Z [DEGREES [METRES]]]: parks the player's bus in the lane nearest to a place, turned to "
                         "the right, or beside it",
                         ParkBus);
    engine::Console::Add("traffic.serve", "AI vehicles halt at bus stands, shelters and pumps from now on", ServeStops);
    engine::Console::Add("traffic.fill",
                         "[VEHICLES] [QUEUE] [KIND...]: AI vehicles on all roads, some behind the player's bus",
                         FillRoads);
    engine::Console::Add("traffic.ride", "the traffic that a ride has, around the parked bus", FillAsOnRide);
}

} // namespace ai_vehicles
