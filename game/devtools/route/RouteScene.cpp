#include "game/devtools/route/RouteScene.h"

#include "engine/assets/Resources.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Scene.h"
#include "game/cameras/BusViews.h"
#include "game/cameras/RideCamera.h"
#include "game/devtools/route/RouteRide.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/world/dressing/BuildingModifier.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/map/WorldMap.h"
#include "game/world/streaming/SurroundingLand.h"
#include "game/world/streaming/TestTerrainRouteGeneration.h"
#include "game/world/tiles/TileScene.h"

#include <stdexcept>

namespace devtools {

using engine::Ref;
using engine::SceneObject;
using world::TerrainID;

namespace {

constexpr const char* sceneName = "route";
constexpr float sight = 1100.0f; // metres around the bus in which tiles are to lie

struct Choice {
    TerrainID from = TerrainID::Chennai;
    TerrainID to = TerrainID::Bengaluru;
    int tiles = 0; // 0 is as many as the map says
    bool isStored = false;
    bool turnsAtCities = false;
    bool hasRestStop = false;
};

Choice choice;

Ref<SceneObject> AddBus(engine::Scene& scene) {
    SceneObject& parent = scene.AddObject("Vehicles");
    const world::Bus bus = world::AddBus(parent, "Bus");
    vehicle::MakePlayerBus(bus);
    bus.root->AddComponent<gameflow::RouteDriver>().topSpeed = 20.0f;
    cameras::AddBusViews(*bus.root, {.driverEyes = world::GetBusModel().driverEyes,
                                     .passengerEyes = {-0.7f, 2.3f, 2.2f},
                                     .door = {-1.25f, 0.34f, 4.9f}});
    bus.root->SetActive(false); // there is no road yet
    return bus.root;
}

void ChooseRoute(world::TestTerrainRouteGeneration& test, world::RouteInfo& map) {
    map.Init();
    world::NodePath path;
    map.TryGetPathInstant(choice.from, choice.to, path);
    for (const Ref<world::NodeItem>& node : path) {
        test.path.push_back(node->GetComponent<world::TerrainItem>());
    }
    test.noOfTerrains = choice.tiles > 0 ? choice.tiles : world::RouteInfo::GetNoOfTerrainsFromPath(path);
    world::RouteInfo::Places cities;
    map.TryGetAllCitiesTerrainItem(cities);
    test.useSaveData = choice.isStored;
    test.useConnectingHighwayLogic = choice.turnsAtCities;
    test.useRestStop = choice.hasRestStop;
    test.terrainRouteGenerator = &world::TerrainRouteGenerator::Add(test.GetObject(), cities);
    test.terrainItemInfo = map.GetTerrainItemInfo();
}

void Build(engine::Scene& scene) {
    world::BuildingModifier::VaryFuelStations = true;
    SceneObject& route = scene.AddObject("Route");
    auto& loader = route.AddComponent<world::RouteGenTerrainLoader>();
    loader.terrainPrefabInfo = world::TerrainPrefabInfo::Load();
    const RouteStage stage = BuildRouteStage(scene, &loader, choice.from, choice.to);

    auto& test = route.AddComponent<world::TestTerrainRouteGeneration>();
    test.target = stage.reach;
    test.findCurrentTerrain = &stage.reach->GetObject().AddComponent<world::FindCurrentTerrain>();
    test.routeGenTerrainLoader = &loader;
    ChooseRoute(test, *stage.map);
}

std::string StartRoute(std::vector<std::string> arguments) {
    const auto take = [&](const char* word) { return std::erase(arguments, word) > 0; };
    Choice chosen{.isStored = take("stored"), .turnsAtCities = take("turning"), .hasRestStop = take("rest")};
    if (arguments.size() < 2 || arguments.size() > 3) {
        throw std::invalid_argument("it needs two cities, as: route.start Chennai Salem 6 stored turning rest");
    }
    chosen.from = world::WorldMap::FindCity(arguments[0]);
    chosen.to = world::WorldMap::FindCity(arguments[1]);
    chosen.tiles = engine::ReadNumber<int>(arguments, 2, 0);
    choice = chosen;
    engine::Scenes::Load(sceneName);
    return "";
}

// Both places seen from the bus.
std::string Look(const std::vector<std::string>& arguments) {
    SceneObject* look = engine::Scenes::FindObject("Look");
    const Ref<gameflow::RouteDriver> bus = engine::Scenes::FindFirst<gameflow::RouteDriver>();
    if (!look || !bus || arguments.size() != 6) {
        throw std::invalid_argument("it needs the scene \"route\" and two places seen from the bus: X Y Z X Y Z");
    }
    const auto place = [&](std::size_t first) {
        const auto read = [&](std::size_t i) { return engine::ReadNumber<float>(arguments, i); };
        return bus->GetObject().TransformPoint({read(first), read(first + 1), read(first + 2)});
    };
    look->SetPose(place(0), engine::Quaternion::LookRotation(place(3) - place(0)));
    look->GetComponent<engine::VirtualCamera>()->priority = 1000;
    if (place(0).y > 60) {
        world::LookFromTheAir();
    }
    return "";
}

} // namespace

RouteStage BuildRouteStage(engine::Scene& scene, Ref<world::ITerrainLoader> loader, TerrainID from, TerrainID to) {
    const Ref<SceneObject> bus = AddBus(scene);
    cameras::BuildRideCamera(scene.AddObject("Ride Camera"), bus);
    scene.AddObject("Look").AddComponent<engine::VirtualCamera>().priority = -1;
    auto& land = scene.AddObject("Land").AddComponent<world::SurroundingLand>();
    land.loader = loader;

    auto& ride = scene.AddObject("Ride").AddComponent<RouteRide>();
    ride.loader = loader;
    ride.bus = bus;
    ride.hud = &vehicle::AddRideHud(scene);
    ride.way = &gameflow::RideWay::Add(scene, loader, ride.hud);
    ride.source = engine::ToText(from);
    ride.destination = engine::ToText(to);

    auto& reach = bus->AddChild("Position").AddComponent<world::CustomBounds>();
    reach.bounds.extents = {sight, sight, sight};
    scene.AddObject("Street Lights").AddComponent<world::StreetLightManager>();
    SceneObject& sky = scene.AddObject("Sky");
    sky::AddSky(sky, {.hour = 16.2f});
    sky.AddComponent<weather::EnvironmentDirector>(); // tells the clock of the HUD
    SceneObject& map = engine::Instantiate(*engine::Resources::LoadTemplate("World/Map Places"));
    return {&land, &reach, map.GetComponent<world::RouteInfo>()};
}

void RegisterRouteScene() {
    engine::Scenes::Register({.buildIndex = 98, .name = sceneName, .build = Build});
    engine::Console::Add("route.start",
                         "FROM TO [TILES] [stored] [turning] [rest]: lets the bus drive from one city to another, on "
                         "the way that was stored, with bends at both, with a rest stop",
                         StartRoute);
    engine::Console::Add("route.look", "X Y Z X Y Z: looks from one place beside the bus to another", Look);
}

} // namespace devtools
