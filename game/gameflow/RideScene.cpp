#include "game/gameflow/RideScene.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/cameras/RideCamera.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/care/TowServiceUI.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/foot/PlayerCharacterController.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/menu/MilestoneCompleteMessagePopUp.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/DepotOpening.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/OnFootSystem.h"
#include "game/gameflow/ride/PauseMenu.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PhotoMode.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/RoadEventManager.h"
#include "game/gameflow/ride/RoadEventSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/gameflow/score/PlayerPenaltyController.h"
#include "game/gameflow/tutorial/FirstTutorialEvent.h"
#include "game/gameflow/tutorial/RideHints.h"
#include "game/people/voices/SpokenCaption.h"
#include "game/rendering/RideQuality.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/plan/WeatherDirector.h"
#include "game/traffic/TrafficReach.h"
#include "game/ui/guide/SimpleGuide.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/RideMessages.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/weather/EnvironmentChanger.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/SunFlareWeatherGate.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/roads/RoadSetConnector.h"
#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"
#include "game/world/streaming/SurroundingLand.h"
#include "game/world/tiles/dressing/DressingModels.h"

using namespace engine;

namespace gameflow {

namespace {

void AddLand(Scene& scene, RideRoute& route) {
    SceneObject& map = Instantiate(*Resources::LoadTemplate("World/Map Places"), {}, {}, &scene.AddObject("Map"));
    route._routeInfo = map.GetComponent<world::RouteInfo>();
    route._routeInfo->Init();
    world::RouteInfo::Places cities;
    route._routeInfo->TryGetAllCitiesTerrainItem(cities);
    route._terrainRouteGenerator = &world::TerrainRouteGenerator::Add(map, cities);

    SceneObject& tiles = scene.AddObject("Tiles");
    auto& loader = tiles.AddComponent<world::RouteGenTerrainLoader>();
    loader.terrainPrefabInfo = world::TerrainPrefabInfo::Load();
    route._routeGenTerrainLoader = &loader;
    route._routeAvaialablityTracker = &tiles.AddComponent<world::RouteAvaialablityTracker>();
    route._roadSetConnector = &tiles.AddComponent<world::RoadSetConnector>();

    scene.AddObject("Land").AddComponent<world::SurroundingLand>().loader = &loader;

    auto& reach = scene.AddObject("Tile Reach").AddComponent<world::CustomBounds>();
    reach.bounds.extents = Vector3::One() * traffic::TrafficReach::tilesLoadedTo;
    route._cameraBounds = &reach;
}

void AddStops(Scene& scene, DestinationSystem& stops) {
    stops._busStandController = &scene.AddObject("Bus Stands").AddComponent<facilities::BusStandController>();
    stops._depotController = &scene.AddObject("Depots").AddComponent<facilities::DepotController>();
    SceneObject& box = scene.AddObject("Stop Point");
    stops._busStopPointMarker = &box.AddComponent<facilities::StopPoint>();
    box.AddComponent<facilities::StopPointHighlight>();
    box.SetActive(false); // until a stand has it
}

void AddStations(Scene& scene, GameManager& ride) {
    ride.stations = &scene.AddObject("Fuel Stations").AddComponent<facilities::PetrolBunkController>();
    ride.stations->_petrolBunkUI = &facilities::PetrolBunkUI::Add(scene);
    ride.detours->_reRouteUI = &facilities::ReRouteUI::Add(scene);
    ride.screen->foldedOffer = &facilities::FoldedOffer::Add(scene);
}

void AddTolls(Scene& scene, TollSystem& tolls) {
    tolls._tollMenu = &facilities::TollMenu::Add(scene);
    auto& weighbridges = scene.AddObject("Weighbridges").AddComponent<facilities::WeightTollController>();
    weighbridges.weightTollMenu = &facilities::WeightCheckMenu::Add(scene);
    tolls._weightTollController = &weighbridges;
}

void AddTraffic(Scene& scene, RideTraffic& ride) {
    SceneObject& spawners = scene.AddObject("Traffic");
    for (const char* path : {"Traffic/Vehicle Spawner", "Traffic/Pedestrian Spawner"}) {
        const SceneObject& spawner = Instantiate(*Resources::LoadTemplate(path), &spawners);
        ride._spawners.push_back(spawner.GetComponent<traffic::TrafficSpawnSystem>());
    }
    rendering::AddRideQuality(spawners, ride._spawners[0], ride._spawners[1]);
}

void Build(Scene& scene) {
    world::DressingModels::Prepare(); // other threads begin with what the first tile needs
    SceneObject& sky = scene.AddObject("Sky");
    sky::AddSky(sky);
    auto& director = sky.AddComponent<sky::WeatherDirector>();
    director.ruleSet = Resources::Load<sky::WeatherRuleSet>("Sky/Rules");
    director.planProfile = Resources::Load<sky::WeatherPlanProfile>("Sky/Plan");
    director.handOverToRunner = false;
    sky.AddComponent<weather::EnvironmentDirector>();
    sky.AddComponent<weather::EnvironmentChanger>();
    sky.AddComponent<weather::SunFlareWeatherGate>();
    GameManager& ride = GameManager::Add(scene.AddObject("Game Manager"));
    AddLand(scene, *ride.route);
    AddStops(scene, *ride.destination);
    ride.rideCamera = &cameras::BuildRideCamera(scene.AddObject("Ride Camera"));
    ride.hudController = &vehicle::AddRideHud(scene);
    PlayerPenaltyController::Add(ride.hudController->GetObject());
    ride.gps->way = &RideWay::Add(scene, ride.route->_routeGenTerrainLoader, ride.hudController);
    AddStations(scene, ride);
    ride.rest->_commissionScreenController = &facilities::CommissionScreenController::Add(scene);
    ride.driver->needs = &facilities::PlayerParameterUI::Add(ride.hudController->_hudCanvasGroup->GetObject());
    ride.driver->restMenu = &facilities::RestStopMenu::Add(scene);
    ride.foot->character = &facilities::PlayerCharacterController::Add(scene);
    ride.care->_repairAreaUI = &facilities::RepairAreaUI::Add(scene);
    ride.care->_towServiceUI = &facilities::TowServiceUI::Add(scene);
    ride.wash->_washAreaUI = &facilities::WashAreaUI::Add(scene);
    AddTolls(scene, *ride.tolls);
    ride.roadEvents->_roadEventManager = &RoadEventManager::Add(scene.AddObject("Road Events"));
    AddTraffic(scene, *ride.traffic);
    scene.AddObject("Street Lights").AddComponent<world::StreetLightManager>();
    ride.shelters->_ticketScreen = &facilities::IntermediateTicketScreen::Add(scene);
    ride.pause->menu = &PauseMenu::Add(scene);
    ride.camera->_cutSceneCanvas = &CutSceneCanvas::Add(scene);
    PhotoMode::Add(scene);
    MilestoneCompleteMessagePopUp::Add(scene);
    ride.screen->messages = ui::AddRideMessages(scene).GetComponent<ui::MessageRouter>();
    ride.screen->speech = &people::SpokenCaption::Add(scene);
    ui::SimpleGuide& guide = ui::SimpleGuide::Add(scene);
    ride.tutorial->guide = &guide;
    ride.hints->guide = &guide;
    ride.end->rewards = &RideRewards::Add(scene);
}

} // namespace

void RegisterRideScene() {
    RegisterPauseScreens();
    Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::Ride), .name = "02 - Game Scene", .build = Build});
}

} // namespace gameflow
