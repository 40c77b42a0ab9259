#include "game/people/figures/HeldThings.h"

#include "game/people/figures/FigureTable.h"
#include "game/people/figures/Motions.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>

using engine::Color;
using engine::MeshData;
using engine::SceneObject;
using engine::Vector2;
using world::ModelAsset;

namespace people {

COMPONENT_CODE(HeldThings)

static ModelAsset MakeThing(const char* name, MeshData mesh) {
    constexpr float seenTo = 30.0f; // metres
    world::LaySurfaces(mesh);
    world::Model model;
    model.levels.push_back(std::move(mesh));
    ModelAsset thing = ModelAsset::Make(name, std::move(model), world::GetTownMaterial(), {seenTo});
    thing.castsShadow = false;
    return thing;
}

// Both as they lie in the palm.
static ModelAsset MakePhone() {
    MeshData mesh;
    mesh.AddBox({-0.036f, 0, 0}, {0.01f, 0.15f, 0.074f}, world::Coat(world::Surface::Metal, Color::FromHex(0x17191D)));
    return MakeThing("Phone", std::move(mesh));
}

static ModelAsset MakeTea() {
    static constexpr Vector2 glass[] = {{0.024f, 0}, {0.032f, 0.085f}, {0.028f, 0.085f}, {0.026f, 0.065f}, {0, 0.065f}};
    MeshData upright, mesh;
    upright.AddLathe({0, -0.04f, 0}, glass, 7, world::Coat(world::Surface::Metal, Color::FromHex(0xB4713A)));
    mesh.Append(upright, engine::Matrix4x4::Trs({-0.045f, 0, 0}, engine::Quaternion::Euler(90, 0, 0),
                                                engine::Vector3::One())); // the thumb is up
    return MakeThing("Tea", std::move(mesh));
}

SceneObject& HeldThings::PlaceTea(SceneObject& hand) {
    static const ModelAsset tea = MakeTea();
    return tea.PlaceWithoutColliders(hand, {}, engine::Quaternion::Identity());
}

void HeldThings::Give(SceneObject& person, Figure figure, bool hasTea) {
    static const ModelAsset phone = MakePhone();
    const auto name = [](Motion motion) { return std::string(engine::ToText(motion)); };
    auto& held = person.AddComponent<HeldThings>();
    if (!GetPlan(figure).hasPhone) { // others hold theirs all the time
        held.things.push_back({{name(Motion::Phone), name(Motion::ReadPhone)},
                               &phone.PlaceWithoutColliders(person, {}, engine::Quaternion::Identity())});
    }
    if (hasTea) {
        held.things.push_back({{name(Motion::Eat)}, &PlaceTea(person)});
    }
    SocketAttachment& hand = person.GetComponent<GPUAnimatorInstance>()->attachments.emplace_back();
    hand.humanBone = HumanBone::RightHand;
    for (const HeldThing& thing : held.things) {
        thing.object->SetActive(false);
        hand.attachedObjects.push_back(thing.object);
    }
}

void HeldThings::EachLateFrame() {
    const std::string& clip = _animator->GetCurrentClipName();
    for (const HeldThing& thing : things) {
        const bool isNeeded = std::ranges::find(thing.clips, clip) != thing.clips.end();
        if (isNeeded != thing.object->IsActiveSelf()) {
            thing.object->SetActive(isNeeded);
        }
    }
}

} // namespace people
