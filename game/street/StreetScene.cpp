/*
 * Registers the scene "street" and the console commands that act on it. Build lays the land, then
 * lets roads, furniture, houses and green take their ground from one shared StreetSite; bus,
 * cameras, messages, HUD, sky and light follow. The street and the bus stay in globals, through
 * which two of the commands reach them, while the view command searches the scenes for a
 * StreetView.
 */
#include "game/street/StreetScene.h"

#include "engine/core/Console.h"
#include "engine/scene/Scene.h"
#include "game/cameras/BusViews.h"
#include "game/cameras/RideCamera.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/street/StreetDriver.h"
#include "game/street/StreetNight.h"
#include "game/street/StreetRide.h"
#include "game/street/StreetSite.h"
#include "game/street/StreetView.h"
#include "game/ui/messages/RideMessages.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"

#include <stdexcept>

namespace street {

using engine::Vector3;

namespace {

// Feeds the one random generator that the builders share, so a builder that draws more or fewer
// numbers also changes what those after it get.
constexpr std::uint64_t seed = 42;
constexpr float usualHour = 16.2f;

// What the console commands change; none before the scene was loaded.
engine::Ref<engine::SceneObject> street;
world::Bus bus;

void PlaceBus(const StreetSite& site) {
    bus = world::AddBus(*street, "Bus");
    const world::RoadPoint start = site.roads.main.curve.At(StreetRoads::start);
    // Half a lane to the left of the middle line, which is the middle of the left lane, facing
    // along the road.
    bus.root->SetPose(start.Beside(-0.5f * world::laneWidth),
                      engine::Quaternion::LookRotation(start.forward, start.up));
    vehicle::MakePlayerBus(bus);
}

void AddCameras(engine::Scene& scene) {
    cameras::AddBusViews(*bus.root, {.driverEyes = world::GetBusModel().driverEyes,
                                     .passengerEyes = {-0.7f, 2.3f, 2.2f},
                                     .door = {-1.25f, 0.34f, 4.9f}});
    bus.root->AddComponent<cameras::DrivetrainSignals>();
    engine::SceneObject& rideCamera = scene.AddObject("Ride Camera");
    cameras::BuildRideCamera(rideCamera, bus.root);
    auto& view = scene.AddObject("Street View").AddComponent<StreetView>();
    view.bus = bus.root;
    view.director = rideCamera.GetComponent<cameras::SimCameraDirector>();
}

void Build(engine::Scene& scene) {
    // Lives only as long as Build runs, so nothing that stays in the scene may keep a reference to
    // its roads or its land.
    StreetSite site(seed);
    engine::SceneObject& root = scene.AddObject("Street");
    // Has to be set before PlaceBus, which adds the bus to it.
    street = &root;
    site.land.Build(root.AddChild("Land"));
    BuildRoads(root.AddChild("Roads"), site);
    BuildFurniture(root.AddChild("Furniture"), site);
    BuildHouses(root.AddChild("Houses"), site);
    BuildGreen(root.AddChild("Green"), site);
    PlaceBus(site);
    AddCameras(scene);
    ui::AddRideMessages(scene);
    // StreetRide uses `hud` as soon as it starts, so it must be set here, along with the
    // component.
    bus.root->AddComponent<StreetRide>().hud = &vehicle::AddRideHud(scene);
    sky::AddSky(scene.AddObject("Sky"), {.hour = usualHour});
    // Comes after the furniture and the bus, since it looks up the child "Furniture" by name and
    // needs the lights of the bus.
    LightStreet(root, *bus.root->GetComponent<engine::VehicleLights>(), usualHour);
}

std::string ChangeView(const std::vector<std::string>& arguments) {
    const auto view = arguments.empty() ? std::nullopt : engine::FromText<ViewPoint>(arguments.front());
    const auto camera = engine::Scenes::FindFirst<StreetView>();
    // A missing name, an unknown name and a scene without a StreetView all end in the same
    // message. Its list is read from the enum, so a new view shows up in it by itself.
    if (!view || !camera) {
        std::string names;
        for (ViewPoint known : engine::EnumValues<ViewPoint>()) {
            names += " " + std::string(engine::ToText(known));
        }
        throw std::invalid_argument("street.view needs the scene \"street\" and one of:" + names);
    }
    camera->Show(*view);
    return "";
}

std::string LetDrive(const std::vector<std::string>&) {
    if (!street) {
        throw std::invalid_argument("street.drive needs the scene \"street\".");
    }
    // Giving the command twice leaves one driver on the bus, not two.
    bus.root->GetOrAddComponent<StreetDriver>();
    return "";
}

std::string ChangeHour(const std::vector<std::string>& arguments) {
    if (!street) {
        throw std::invalid_argument("street.hour needs the scene \"street\".");
    }
    // Without an argument the light goes back to the usual hour. Text that isn't a number reads as
    // 0, which is midnight, and 30 is cut to 24.
    const float hour = arguments.empty() ? usualHour : std::strtof(arguments.front().c_str(), nullptr);
    LightStreet(*street, *bus.root->GetComponent<engine::VehicleLights>(), engine::Clamp(hour, 0.0f, 24.0f));
    return "";
}

} // namespace

void RegisterScenes() {
    // Only describes the scene; the commands exist from here on, even before it is loaded, so each
    // of them checks for what it needs.
    engine::Scenes::Register({.buildIndex = 90, .name = "street", .build = Build});
    engine::Console::Add("street.view", "NAME: looks at the street from somewhere else", ChangeView);
    engine::Console::Add("street.drive", "lets the bus drive to the other end by itself", LetDrive);
    engine::Console::Add("street.hour", "HOUR: changes the light to that of an hour, 0 to 24", ChangeHour);
}

} // namespace street
