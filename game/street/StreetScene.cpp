#include "game/street/StreetScene.h"

#include "engine/core/Console.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Scene.h"
#include "game/street/StreetSite.h"
#include "game/street/StreetView.h"
#include "game/world/builders/BusAssembly.h"

#include <stdexcept>

namespace street {

using engine::Vector3;

namespace {

constexpr std::uint64_t seed = 42;
constexpr float usualHour = 16.2f;

engine::SceneObject& AddPlayerBus(engine::SceneObject& parent, const StreetSite& site) {
    const world::Bus bus = world::AddBus(parent, "Bus");
    const world::RoadPoint start = site.roads.main.curve.At(StreetRoads::start);
    bus.root->SetPose(start.Beside(-0.5f * world::laneWidth),
                      engine::Quaternion::LookRotation(start.forward, start.up));
    return *bus.root;
}

void AddCamera(engine::Scene& scene, engine::SceneObject& bus) {
    engine::SceneObject& object = scene.AddObject("Main Camera");
    object.SetTag("MainCamera");
    auto& camera = object.AddComponent<engine::Camera>();
    camera.fieldOfView = 55;
    camera.nearClip = 0.15f;
    camera.farClip = 2600;
    object.AddComponent<StreetView>().bus = &bus;
}

void Build(engine::Scene& scene) {
    engine::SceneLighting::Get() = engine::SceneLighting::ForHour(usualHour);
    StreetSite site(seed);
    engine::SceneObject& root = scene.AddObject("Street");
    site.land.Build(root.AddChild("Land"));
    BuildRoads(root.AddChild("Roads"), site);
    BuildFurniture(root.AddChild("Furniture"), site);
    BuildHouses(root.AddChild("Houses"), site);
    BuildGreen(root.AddChild("Green"), site);
    AddCamera(scene, AddPlayerBus(root, site));
}

std::string ChangeView(const std::vector<std::string>& arguments) {
    const auto view = arguments.empty() ? std::nullopt : engine::FromText<ViewPoint>(arguments.front());
    const auto camera = engine::Scenes::FindFirst<StreetView>();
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

std::string ChangeHour(const std::vector<std::string>& arguments) {
    const float hour = arguments.empty() ? usualHour : std::strtof(arguments.front().c_str(), nullptr);
    engine::SceneLighting::Get() = engine::SceneLighting::ForHour(engine::Clamp(hour, 0.0f, 24.0f));
    return "";
}

} // namespace

void RegisterScenes() {
    engine::Scenes::Register({.buildIndex = 90, .name = "street", .build = Build});
    engine::Console::Add("street.view", "NAME: looks at the street from somewhere else", ChangeView);
    engine::Console::Add("street.hour", "HOUR: changes the light to that of an hour, 0 to 24", ChangeHour);
}

} // namespace street
