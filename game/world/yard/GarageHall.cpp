/*
 * Runs an indoor hall that takes the place of the `outside` objects while it is open. Its meshes
 * and materials are made once, by whichever of WhenEnabled, SetCompany, ShowSign or SetPaint comes
 * first. Each late frame works out the power of the lamps, finds the bus below busPlace and passes
 * it to the floor mirror, the cabin light and the gleam. Being open changes the scene's lighting
 * and the bus's materials, so WhenDisabled has to undo its share of that.
 */
#include "game/world/yard/GarageHall.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/render/LitRoom.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/yard/HallLight.h"
#include "game/world/yard/HallRoom.h"

using namespace engine;

namespace world {

COMPONENT_CODE(GarageHall)

using Hall = HallMeasures;

static void AddMesh(SceneObject& parent, const char* name, const std::shared_ptr<Mesh>& mesh,
                    const std::shared_ptr<Material>& material, Vector3 place = {}) {
    SceneObject& object = parent.AddChild(name);
    object.SetLocalPosition(place);
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(mesh, material);
    renderer.shadowCasting = ShadowCasting::Off;
}

static std::shared_ptr<Material> MakePaint(const char* shader, const char* name, int queue) {
    auto material = Material::Create(shader, name);
    material->castsShadow = false;
    material->renderQueue = queue;
    return material;
}

GarageHall& GarageHall::Add(Scene& scene, SceneObject& busPlace, std::vector<Ref<SceneObject>> outside) {
    SceneObject& object = scene.AddObject("Hall");
    // Switched off before the component is added, so that the hall doesn't take over the lighting
    // until Open.
    object.SetActive(false);
    object.SetPosition(Flat(busPlace.GetPosition()));
    auto& hall = object.AddComponent<GarageHall>();
    hall.busPlace = &busPlace;
    hall.outside = std::move(outside);
    return hall;
}

Ref<GarageHall> GarageHall::Find() { return Scenes::FindFirst<GarageHall>(true); }

void GarageHall::Open() {
    for (const Ref<SceneObject>& object : outside) {
        object->SetActive(false);
    }
    GetObject().SetActive(true);
}

void GarageHall::Close() {
    // The reverse of Open, so that the hall and what is outside are never on together.
    GetObject().SetActive(false);
    for (const Ref<SceneObject>& object : outside) {
        object->SetActive(true);
    }
}

// --- How it is built, when it is first needed ---

void GarageHall::Build() {
    // The first thing made below, so it tells whether the rest has been built.
    if (_room) {
        return;
    }
    SceneObject& root = GetObject();
    _room = MakePaint("hall", "Hall", RenderQueue::opaque);
    // Queues set the order: walls, mirrored panes at 5 past the last opaque, the sign at 10, and
    // the floor at 20, so that it is laid over the images beneath it.
    _sign = MakePaint("hall", "Hall Sign", RenderQueue::lastOpaque + 10); // over the wall, below the floor
    _floor = MakePaint("polished", "Hall Floor", RenderQueue::lastOpaque + 20);
    _floor->values.SetVector("_Stage", Vector4{root.GetPosition().x, 0, root.GetPosition().z, Hall::stageRadius});

    const auto room = Mesh::Create(BuildHallRoom(), "Hall");
    const auto things = Mesh::Create(BuildHallThings(), "Hall Things");
    const auto plant = Mesh::Create(BuildTree({TreeKind::Bush, 1.5f, 7, false}).levels.front(), "Hall Plant");
    SceneObject& below = root.AddChild("Below");
    // The hall stands still, so its image is just the same meshes placed again, turned over. The
    // bus changes and needs FloorMirror.
    below.SetLocalScale({1, -1, 1});
    for (SceneObject* side : {&root, &below}) { // the floor mirrors all of it
        AddMesh(*side, "Room", room, _room);
        AddMesh(*side, "Things", things, GetTownMaterial());
        for (const Vector3& pot : hallPots) {
            AddMesh(*side, "Plant", plant, GetFoliageMaterial(), pot + Vector3{0, 0.5f, 0});
        }
    }
    AddMesh(root, "Sign", Mesh::Create(BuildHallSign(), "Hall Sign"), _sign);
    _signBoard = root.FindChild("Sign");
    MeshData floor;
    floor.AddQuad({-Hall::halfWidth, 0, Hall::frontWall}, {-Hall::halfWidth, 0, Hall::backWall},
                  {Hall::halfWidth, 0, Hall::backWall}, {Hall::halfWidth, 0, Hall::frontWall});
    AddMesh(root, "Floor", Mesh::Create(std::move(floor), "Hall Floor"), _floor);
    _mirror = &FloorMirror::Add(root);
}

void GarageHall::SetCompany(const std::string& name) {
    Build();
    // Painting the sign anew is left out while the name stays the same.
    if (name != _company) {
        _company = name;
        _sign->values.SetTexture("_MainTex", PaintLightSign(ToUpper(name)));
    }
}

void GarageHall::ShowSign(bool isShown) {
    Build();
    _signBoard->SetActive(isShown);
}

// The tiles wear it, deep enough for a bus in the same paint to stand out.
void GarageHall::SetPaint(Color paint) {
    Build();
    float h = 0, s = 0, v = 0;
    paint.ToHsv(h, s, v);
    // Only the hue is kept as it is. A saturation of 1 comes down to 0.72 and a grey's 0 goes up
    // to 0.35, while the brightness is 0.44 for every paint.
    _room->values.SetColor("_Accent", Color::FromHsv(h, Clamp(s, 0.35f, 0.72f), 0.44f));
}

// --- Light ---

void GarageHall::WhenEnabled() {
    Build();
    ShaderGlobals::Get().SetFloat("_Night", 0.0f);
    // Has to be read before SetPower, which replaces the whole of SceneLighting, this distance
    // included.
    _shadowDistance = SceneLighting::Get().shadowDistance;
    constexpr double moment = 0.1; // seconds: from one screen to the next its lamps stay on
    if (Time::GetNow() - _closedAt > moment) {
        // After a longer break the clock starts again, and the tubes flicker once more.
        _litAt = Time::GetNow();
    }
    SetPower(_power);
}

void GarageHall::SetPower(float power) {
    _power = power;
    for (const auto& material : {_room, _sign, _floor}) {
        material->values.SetFloat("_Power", power);
    }
    SceneLighting::Get() = GetHallLight(power);
}

void GarageHall::Gleam() { _gleamsFrom = Time::GetNow(); }

void GarageHall::EachLateFrame() {
    // Tubes flicker before they burn.
    const auto since = static_cast<float>(Time::GetNow() - _litAt);
    const float flicker = since < 0.5f ? 0.35f * std::fabs(std::sin(since * 31.0f)) : 1.0f;
    // Dark for 0.1 seconds, then rising until 1 second: at 0.55 the power is 0.5, while at 0.35
    // the flicker cuts 0.19 to about 0.07. Once it has settled at 1, the test below spares the
    // call of SetPower.
    const float power = SmoothStep(0, 1, (since - 0.1f) / 0.9f) * flicker;
    if (power != _power) {
        SetPower(power);
    }
    Ref<SceneObject> bus;
    for (SceneObject* child : busPlace->GetChildren()) {
        // The last active child wins; with none, the bus stays empty and the mirror shows nothing.
        bus = child->IsActive() ? Ref(child) : bus;
    }
    if (bus != _bus) {
        // The former bus may be gone by now. If it isn't, its materials would stay lit without
        // this.
        if (_bus) {
            LightBus(*_bus, false);
        }
        _bus = bus;
        if (bus) {
            LightBus(*bus, true);
        }
    }
    _mirror->Show(bus);
    if (bus) {
        LitRoom::Get() = GetCabinLight(*bus, _power);
        ShowGleam(*bus);
    } else {
        LitRoom::Get() = {};
    }
}

void GarageHall::WhenDisabled() {
    SceneLighting::Get().shadowDistance = _shadowDistance; // the rest follows from the sky
    _closedAt = Time::GetNow();
    if (_bus) {
        LightBus(*_bus, false);
    }
    // Forgotten, so that the next late frame takes even the same bus for a new one and lights it
    // again.
    _bus = nullptr;
    LitRoom::Get() = {};
}

void GarageHall::LightBus(SceneObject& bus, bool isOn) {
    // The bus needs a child called Body with a MeshRenderer. Materials are found by name, so one
    // that is renamed is passed over without a word.
    for (const auto& material : bus.FindChild("Body")->GetComponent<MeshRenderer>()->materials) {
        if (material->name == "Head Lamp" || material->name == "Cabin Lamp") {
            material->SetKeyword("_EMISSION", isOn);
        } else if (material->name == "Livery") {
            material->values.SetFloat("_Roundness", isOn ? 0.15f : 0.0f);
        }
    }
}

void GarageHall::ShowGleam(SceneObject& bus) {
    constexpr float seconds = 0.75f;
    constexpr float reach = 9.0f; // metres from the middle of the bus
    const float way = static_cast<float>(Time::GetNow() - _gleamsFrom) / seconds;
    for (const auto& material : bus.FindChild("Body")->GetComponent<MeshRenderer>()->materials) {
        if (material->name == "Livery") {
            // Runs from -9 to 9 and passes the middle of the bus after 0.375 seconds. Once the
            // time is up, 99 keeps it far beyond the bus until Gleam sets the clock again.
            material->values.SetFloat("_Gleam", way < 1 ? SmoothStep(-reach, reach, way) : 99.0f);
        }
    }
}

} // namespace world
