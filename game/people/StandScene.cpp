#include "game/people/StandScene.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/WalkArea.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/people/StandBus.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"

namespace people {

using namespace engine;
using vehicle::BusState;

namespace {

constexpr float pavement = 0.165f; // metres above the road
constexpr float kerb = -1.55f;     // along x; the bus stands at x = 0
constexpr int usualCount = 20;

// Lets them in, and out again when all sit.
class StandShow : public Component {
    COMPONENT(StandShow, Component)

public:
    Ref<PassengerSpawnSystem> stand;
    Ref<StandBus> bus;
    int count = usualCount;
    FIELDS(stand, bus, count)

private:
    Routine WhenStarted() {
        stand->SpawnPassengers(bus, count);
        co_await Seconds(1.5);
        bus->SetDoorOpen(true);
        bus->AddBusState(BusState::AtStopPoint | BusState::AtDeparturePoint);
        co_await Until([this] { return stand->GetSpawnedPassengers().empty(); });
        bus->SetDoorOpen(false);
        co_await Seconds(16);
        bus->RemoveBusState(BusState::AtDeparturePoint);
        bus->AddBusState(BusState::AtTerminusPoint);
        bus->SetDoorOpen(true);
    }
};

COMPONENT_CODE(StandShow)

void AddGround(Scene& scene) {
    SceneObject& ground = scene.AddObject("Ground");
    MeshData mesh;
    mesh.AddBox({30 + kerb, -0.5f, 0}, {60, 1, 120}, world::Coat(world::Surface::Asphalt, Color::FromHex(0x8A8884)));
    mesh.AddBox({kerb - 30, -0.5f + pavement, 0}, {60, 1, 120},
                world::Coat(world::Surface::Paving, Color::FromHex(0xD8C9AE)));
    world::LaySurfaces(mesh);
    ground.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Stand"), world::GetTownMaterial());
    auto& area = ground.AddComponent<WalkArea>();
    area.AddRectangle({kerb - 0.2f - 5.0f, pavement, 0}, {10, 50});
    world::ModelAsset::Make("Shelter", world::BuildBusShelter(3), world::GetTownMaterial(), {60, 120, 400})
        .Place(ground, {kerb - 8.5f, pavement, -3}, Quaternion::Euler(0, 90, 0));
}

PassengerSpawnSystem& AddStand(Scene& scene) {
    SceneObject& object = scene.AddObject("Bus Stand");
    PassengerSpawnSystem& stand = AddPassengers(object);
    for (float z : {-6.0f, -1.0f, 4.0f, 9.0f}) {
        SceneObject& point = object.AddChild("Spawn Point");
        point.SetPosition({kerb - 5.5f, pavement, z});
        stand._spawnpoints.emplace_back(&point);
    }
    return stand;
}

void Build(Scene& scene) {
    Figures::Finish();
    AddGround(scene);
    const world::Bus bus = world::AddBus(scene.AddObject("Road"), "Bus");
    AddBusInterior(*bus.root, world::GetBusModel());
    auto& show = scene.AddObject("Show").AddComponent<StandShow>();
    show.stand = &AddStand(scene);
    show.bus = &bus.root->AddComponent<StandBus>();
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 46.0f;
    camera.SetPosition({-8.5f, 2.4f, 10.5f});
    camera.LookAt({-1.6f, 1.2f, 3.6f});
    sky::AddSky(scene.AddObject("Sky"), {.hour = 9.4f});
}

std::string SetCount(const std::vector<std::string>& words) {
    const Ref<StandShow> show = Scenes::FindFirst<StandShow>();
    if (!show || words.empty()) {
        return "only in the scene stand, with a number";
    }
    const int more = ReadNumber<int>(words, 0);
    show->stand->SpawnPassengers(show->bus, more);
    return std::to_string(more) + " more passengers";
}

} // namespace

void RegisterStandScene() {
    Scenes::Register({.buildIndex = 99, .name = "stand", .build = Build});
    Console::Add("people.wait", "COUNT: so many more wait in the scene stand", SetCount);
}

} // namespace people
