#include "game/devtools/proving/ProvingScene.h"

#include "engine/core/Console.h"
#include "engine/core/Text.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/devtools/proving/DrivenBus.h"
#include "game/devtools/proving/ProvingTools.h"
#include "game/foundation/Layers.h"
#include "game/garage/GarageInfo.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideKeys.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/dressing/Rails.h"

using namespace engine;
using foundation::Layer;
using garage::GarageInfo;
using garage::VehicleSO;

namespace devtools {

namespace {

constexpr const char* sceneName = "proving";

Ref<VehicleSO> driven;

void AddBlock(Scene& scene, const char* name, Layer layer, Vector3 center, Vector3 size, Color color, float pitch = 0) {
    SceneObject& block = scene.AddObject(name);
    block.SetLayer(static_cast<int>(layer));
    block.SetPose(center, Quaternion::Euler(pitch, 0, 0));
    auto& box = block.AddComponent<BoxCollider>();
    box.SetBox({}, size);
    box.material = layer == Layer::BoundryColliders ? world::GetBarrierSpring() : nullptr;
    MeshData mesh;
    mesh.AddBox({}, size, world::Coat(layer == Layer::Road ? world::Surface::Paving : world::Surface::Plaster, color));
    world::LaySurfaces(mesh);
    block.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), name), world::GetTownMaterial());
}

void AddGround(Scene& scene) {
    AddBlock(scene, "Ground", Layer::Road, {0, -0.5f, 0}, {1000, 1, 2000}, Color::FromHex(0xB9B4A8));
    AddBlock(scene, "Wall", Layer::Environment, {12, 1.5f, 60}, {0.5f, 3, 80}, Color::FromHex(0xD8C9A8));
    AddBlock(scene, "Rail", Layer::BoundryColliders, {-12, 0.45f, 60}, {0.15f, 0.9f, 80}, Color::FromHex(0x9AA3AD));
    AddBlock(scene, "Ramp", Layer::Road, {0, 0.1f, 130}, {8, 0.3f, 14}, Color::FromHex(0xA98F6E), -8);
}

void AddViewButton(SceneObject& screen) {
    Button& view = ui::AddIconButton(screen, ui::Icon::Camera, ui::ButtonKind::Dark);
    view.GetComponent<RectTransform>()->Place({1, 1}, {-32, -32}, {ui::controlHeight, ui::controlHeight});
    view.OnClicked.Add(&view, [] { Scenes::FindFirst<cameras::SimCameraLegacyBridge>()->SetNextCameraAngle(); });
    ui::AddEdgeKeyCap(view.GetObject(), ui::RideKey::View, ui::CapSide::Below);
    ui::AnswerKeys(view, ui::RideKey::View);
}

void Build(Scene& scene) {
    driven = driven ? driven : GarageInfo::Get().truckInfo->vehicleSOs.front();
    AddGround(scene);
    AddDrivenBus(scene, *driven);
    SceneObject& screen = scene.AddObject("Proving Tools");
    screen.AddComponent<Canvas>();
    AddViewButton(screen);
    sky::AddSky(scene.AddObject("Sky"), {.hour = 15.0f});
}

std::string Drive(const std::vector<std::string>& arguments) {
    driven = GarageInfo::Get().truckInfo->GetBusSO(Join(arguments, " "));
    Scenes::Load(sceneName);
    return "";
}

} // namespace

void RegisterProvingScene() {
    driven = nullptr;
    Scenes::Register({.buildIndex = 106, .name = sceneName, .build = Build});
    Console::Add("bus.drive", "NAME: a bus of the catalogue on the proving ground, as \"bus.drive Capela\"", Drive);
    AddProvingCommands();
}

} // namespace devtools
