#include "game/ai_vehicles/VehiclesScene.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/VehicleParade.h"
#include "game/foundation/Layers.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/vehicles/RoadVehicles.h"

namespace ai_vehicles {

using namespace engine;
using world::VehicleKind;
using world::VehicleLook;

namespace {

constexpr const char* rowName = "Vehicles";
constexpr float between = 3.4f; // metres

void AddGround(Scene& scene) {
    SceneObject& ground = scene.AddObject("Ground");
    MeshData mesh;
    mesh.AddBox({0, -0.5f, 0}, {400, 1, 400}, world::Coat(world::Surface::Asphalt));
    world::LaySurfaces(mesh);
    ground.SetLayer(static_cast<int>(foundation::Layer::Road));
    ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {400, 1, 400});
    ground.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Ground"), world::GetTownMaterial());
}

VehicleLook GetLook(VehicleKind kind, std::uint32_t lamps, float door = 0) {
    VehicleLook look = VehicleLook::Roll(kind, static_cast<std::uint32_t>(kind) + 3);
    look.steering = 0.5f;
    look.lamps = lamps;
    look.door = door;
    return look;
}

void Build(Scene& scene) {
    AddGround(scene);
    SceneObject& row = scene.AddObject(rowName);
    const Quaternion turn = Quaternion::Euler(0, 215, 0);
    float x = -10;
    for (VehicleKind kind : EnumValues<VehicleKind>()) {
        world::PlaceVehicle(row, kind, {x, 0, 0}, turn, GetLook(kind, 0));
        world::ParkVehicle(scene.AddObject("Parked"), kind, {x, 0, 16}, Quaternion::Euler(0, 35, 0), 8);
        x += between + (kind >= VehicleKind::Van ? 1.6f : 0);
    }
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 29.0f;
    camera.SetPosition({2, 9, -32});
    camera.LookAt({2, 0, 3});
    SceneObject& sky = scene.AddObject("Sky");
    sky::AddSky(sky, {.hour = 15.0f});
    sky.AddComponent<weather::EnvironmentDirector>();
}

std::string Light(const std::vector<std::string>& words) {
    SceneObject* row = Scenes::FindObject(rowName);
    if (!row || words.empty()) {
        return "only in the scene vehicles, with an hour";
    }
    const auto hour = engine::ReadNumber<float>(words, 0);
    const auto lamps = engine::ReadNumber<std::uint32_t>(words, 1, 0);
    const auto door = engine::ReadNumber<float>(words, 2, 0.0f);
    sky::WeatherBridge::SetTimeOfDay(hour);
    for (VehicleKind kind : EnumValues<VehicleKind>()) {
        world::ShowLook(row->GetChild(static_cast<int>(kind)), GetLook(kind, lamps, door));
    }
    return "";
}

} // namespace

void RegisterVehiclesScene() {
    Console::Add("vehicles.drive", "one of each kind drives round and round in the scene vehicles",
                 [](const std::vector<std::string>&) {
                     VehicleParade::Begin();
                     return std::string();
                 });
    Scenes::Register({.buildIndex = 105, .name = "vehicles", .build = Build});
    Console::Add(
        "vehicles.light",
        "HOUR [LAMPS] [DOOR]: the scene vehicles at another time; 1 head, 2 tail, 4 brake, 8 left, 16 right; 0 to 1 "
        "opens the bus's door",
        Light);
}

} // namespace ai_vehicles
