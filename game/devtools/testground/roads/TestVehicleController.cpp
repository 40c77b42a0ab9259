/*
 * Sets up a drivable bus with display, GPS, toll and weighing menus in a scene of its own, laid
 * over what is already loaded. The scene must be registered before Begin is called, because Begin
 * loads it by name. Begin notes the starting place in a variable that Build reads, switches off
 * the present cameras, waits for the load and may then send the bus along the way. When the
 * controller starts, it begins the ride and gives the GPS its player and its paths.
 */
#include "game/devtools/testground/roads/TestVehicleController.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/devtools/proving/DrivenBus.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/traffic/gps/Gps.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/hud/RoundMap.h"
#include "game/weather/EnvironmentDirector.h"

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(TestVehicleController)

static constexpr const char* sceneName = "test drive";
// Build is given nothing but the scene, so the place is handed over through this variable. Begin
// has to set it before the load.
static Vector3 beginning; // of the next one: the middle of its tile

static void Build(Scene& scene) {
    scene.AddObject("Environment").AddComponent<weather::EnvironmentDirector>();
    auto& drive = scene.AddObject("Test Drive").AddComponent<TestVehicleController>();
    SceneObject& bus = AddDrivenBus(scene, *garage::GarageInfo::Get().truckInfo->vehicleSOs.front());
    bus.SetPosition(beginning);
    drive.vehicleController = bus.GetComponent<VehicleController>();
    drive.hudController = &vehicle::AddRideHud(scene);
    const traffic::Gps gps = traffic::AddGps(scene.AddObject("GPS"));
    const auto map = drive.hudController->GetComponentInChildren<vehicle::RoundMap>(true);
    // The map shows the very picture that the GPS draws, and the throttle is told that the map's
    // image is its viewer.
    map->SetPicture(gps.picture);
    gps.throttle->_viewers = {map->picture};
    drive.gps = gps.controller;
    drive.tollMenu = &facilities::TollMenu::Add(scene);
    drive.weighbridges = &scene.AddObject("Weighbridges").AddComponent<facilities::WeightTollController>();
    drive.weighbridges->weightTollMenu = &facilities::WeightCheckMenu::Add(scene);
}

void TestVehicleController::RegisterScene() {
    Scenes::Register({.buildIndex = 141, .name = sceneName, .build = Build});
}

// The tile is taken by value because the coroutine uses it again after waiting, when a caller's
// string might be gone.
Task<Ref<TestVehicleController>> TestVehicleController::Begin(std::string tile, float metres) {
    const SceneObject* ground = tile.empty() ? nullptr : Scenes::FindObject(tile);
    // An empty or unknown tile puts the bus at the origin.
    beginning = ground ? ground->GetPosition() : Vector3();
    // This runs before the load, so it reaches only cameras that are already there and leaves
    // those of the new scene alone.
    for (const Ref<Camera>& other : Scenes::FindAll<Camera>()) {
        other->SetEnabled(false); // the driver looks now
    }
    // Loading additively keeps the present scenes, and with them the tile the bus is to stand on.
    const std::shared_ptr<SceneLoad> load = Scenes::Load(sceneName, SceneLoadMode::Additive);
    co_await load->Done();
    co_await NextFrame(); // its papers have closed themselves
    // Without a tile the distance is not used. With 250 metres the command reads "ride.visit Way
    // 250"; if it fails, the answer is logged and the drive is still returned.
    if (std::string answer; !tile.empty() && !Console::Run(Format("ride.visit Way {0}", metres), answer)) {
        GameDebug::LogError(answer);
    }
    co_return Scenes::FindFirst<TestVehicleController>();
}

void TestVehicleController::WhenStarted() {
    // Without a bus nothing further is begun, since all the steps below work on it.
    if (!vehicleController) {
        GameDebug::LogError("[TestVehicleController/Start]:vehicle controller not set in start!");
        return;
    }
    SceneObject& bus = vehicleController->GetObject();
    // The bus is switched on before the ride begins, so display and GPS are given an active one.
    // With turnOnVehicle unset it is left as it is.
    if (turnOnVehicle && !bus.IsActiveSelf()) {
        GameDebug::Log("vehicle is turned off, turning it on");
        bus.SetActive(true);
    }
    vehicle::BeginRide(*hudController, *vehicleController, {.source = "Here", .destination = "Test drive"});
    // The GPS learns whom to follow before it is initialised with the path query. The merge system
    // must already exist here.
    gps->_runtimePlayerData->SetPlayer(&bus);
    gps->Initialize(traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery());
}

} // namespace devtools
