#include "game/people/figures/HeldThings.h"

#include "game/people/figures/CharacterPropsRandomizer.h"
#include "game/people/figures/FigureTable.h"
#include "game/people/figures/Motions.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <array>
#include <span>

using engine::Color;
using engine::MeshData;
using engine::SceneObject;
using engine::Vector2;
using world::ModelAsset;

namespace people {

COMPONENT_CODE(HeldThings)

static ModelAsset MakeThing(const char* name, MeshData mesh, float seenTo = 30.0f) {
    ModelAsset thing = ModelAsset::Make(name, std::move(mesh), seenTo);
    thing.castsShadow = false;
    return thing;
}

// All as they lie in the palm.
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

// Between two fingers, with a glowing end.
static ModelAsset MakeCigarette() {
    MeshData mesh;
    mesh.AddBox({-0.03f, -0.07f, 0.03f}, {0.009f, 0.009f, 0.075f},
                world::Coat(world::Surface::Plaster, Color::FromHex(0xF4F0E4)));
    mesh.AddBox({-0.03f, -0.07f, 0.07f}, {0.010f, 0.010f, 0.010f},
                world::Coat(world::Surface::Plaster, Color::FromHex(0xE0521C)));
    return MakeThing("Cigarette", std::move(mesh), 15.0f);
}

// Of brass, held by its rim.
static ModelAsset MakePot() {
    static constexpr Vector2 pot[] = {{0.045f, -0.15f}, {0.088f, -0.10f}, {0.088f, -0.05f}, {0.05f, 0.0f},
                                      {0.065f, 0.025f}, {0.05f, 0.0f},    {0, -0.02f}};
    MeshData upright, mesh;
    upright.AddLathe({}, pot, 9, world::Coat(world::Surface::Metal, Color::FromHex(0xD8A23C)));
    mesh.Append(upright,
                engine::Matrix4x4::Trs({-0.045f, 0, 0}, engine::Quaternion::Euler(90, 0, 0), engine::Vector3::One()));
    return MakeThing("Pot", std::move(mesh));
}

static ModelAsset MakeCloth() {
    MeshData mesh;
    mesh.AddBevelledBox({-0.04f, -0.16f, 0.05f}, {0.07f, 0.42f, 0.16f}, 0.03f,
                        world::Coat(world::Surface::Plaster, Color::FromHex(0xE86A4A)));
    return MakeThing("Cloth", std::move(mesh));
}

// What hangs from the left hand.
static ModelAsset MakeBag(std::uint32_t paint) {
    const Color cloth = world::Coat(world::Surface::Plaster, Color::FromHex(paint));
    MeshData mesh;
    mesh.AddBevelledBox({0, -0.34f, 0}, {0.09f, 0.30f, 0.28f}, 0.025f, cloth);
    for (const float side : {-0.025f, 0.025f}) {
        mesh.AddBox({side, -0.10f, -0.07f}, {0.008f, 0.20f, 0.014f}, cloth);
        mesh.AddBox({side, -0.10f, 0.07f}, {0.008f, 0.20f, 0.014f}, cloth);
        mesh.AddBox({side, -0.005f, 0}, {0.008f, 0.014f, 0.15f}, cloth);
    }
    return MakeThing("Bag", std::move(mesh), 45.0f);
}

static ModelAsset MakeBriefcase() {
    const Color leather = world::Coat(world::Surface::Plaster, Color::FromHex(0x5E3A24));
    MeshData mesh;
    mesh.AddBevelledBox({0, -0.28f, 0}, {0.085f, 0.27f, 0.38f}, 0.015f, leather);
    for (const float end : {-0.05f, 0.05f}) {
        mesh.AddBox({0, -0.08f, end}, {0.018f, 0.14f, 0.016f}, leather);
    }
    mesh.AddBox({0, -0.005f, 0}, {0.022f, 0.018f, 0.116f}, leather);
    return MakeThing("Briefcase", std::move(mesh), 45.0f);
}

static ModelAsset MakeMilkCan() {
    static constexpr Vector2 can[] = {{0.0f, -0.32f},  {0.075f, -0.32f}, {0.075f, -0.15f},
                                      {0.05f, -0.11f}, {0.055f, -0.08f}, {0.0f, -0.075f}};
    const Color steel = world::Coat(world::Surface::Metal, Color::FromHex(0xD4D8DA));
    MeshData mesh;
    mesh.AddLathe({}, can, 9, steel);
    for (const float end : {-0.055f, 0.055f}) {
        mesh.AddBox({0, -0.05f, end}, {0.006f, 0.09f, 0.006f}, steel);
    }
    mesh.AddBox({0, -0.005f, 0}, {0.008f, 0.008f, 0.115f}, steel);
    return MakeThing("Milk Can", std::move(mesh), 45.0f);
}

static ModelAsset MakeUmbrella() {
    static constexpr Vector2 folded[] = {{0.0f, -0.62f},   {0.012f, -0.60f}, {0.034f, -0.16f},
                                         {0.010f, -0.08f}, {0.010f, 0.03f},  {0.0f, 0.03f}};
    MeshData mesh;
    mesh.AddLathe({}, folded, 7, world::Coat(world::Surface::Plaster, Color::FromHex(0x23262C)));
    return MakeThing("Umbrella", std::move(mesh), 45.0f);
}

void HeldThings::AddShopping(SceneObject& person, Figure figure) {
    if (GetBody(GetPlan(figure).body).hasStick) {
        return;
    }
    static const std::array shopping{MakeBag(0xC8A468), MakeBag(0x2F7A5A), MakeBag(0xB23A4A), MakeMilkCan(),
                                     MakeUmbrella()};
    static const ModelAsset briefcase = MakeBriefcase();
    const std::span<const ModelAsset> things = figure == Figure::Clerk ? std::span(&briefcase, 1) : std::span(shopping);
    SocketAttachment& hand = person.GetComponent<GPUAnimatorInstance>()->attachments.emplace_back();
    hand.humanBone = HumanBone::LeftHand;
    for (const ModelAsset& thing : things) {
        hand.attachedObjects.emplace_back(&thing.PlaceWithoutColliders(person, {}, engine::Quaternion::Identity()));
    }
    auto& chance = person.AddComponent<CharacterPropsRandomizer>();
    chance._props = hand.attachedObjects;
    chance._percentage = 0.35f;
    person.GetComponent<HeldThings>()->hanging = chance._props;
}

// With leaves up to its rim.
static ModelAsset MakeBasket() {
    static constexpr Vector2 basket[] = {{0.0f, -0.28f}, {0.12f, -0.28f}, {0.21f, 0.20f}, {0.19f, 0.20f}};
    static constexpr Vector2 leaves[] = {{0.19f, 0.15f}, {0.12f, 0.24f}, {0.0f, 0.27f}};
    MeshData mesh;
    mesh.AddLathe({0, 0, -0.17f}, basket, 9, world::Coat(world::Surface::Wood, Color::FromHex(0xE0B070)));
    mesh.AddLathe({0, 0, -0.17f}, leaves, 7, world::Coat(world::Surface::Leaves, Color::FromHex(0x6FA03A)));
    return MakeThing("Basket", std::move(mesh), 120.0f);
}

void HeldThings::AddBasket(SceneObject& person) {
    static const ModelAsset basket = MakeBasket();
    SocketAttachment& back = person.GetComponent<GPUAnimatorInstance>()->attachments.emplace_back();
    back.humanBone = HumanBone::Chest;
    back.attachedObjects = {&basket.PlaceWithoutColliders(person, {}, engine::Quaternion::Identity())};
}

SceneObject& HeldThings::PlaceTea(SceneObject& hand) {
    static const ModelAsset tea = MakeTea();
    return tea.PlaceWithoutColliders(hand, {}, engine::Quaternion::Identity());
}

void HeldThings::Give(SceneObject& person, Figure figure, const std::vector<int>& pastimes) {
    static const ModelAsset phone = MakePhone(), pot = MakePot(), cloth = MakeCloth(), cigarette = MakeCigarette();
    auto& held = person.AddComponent<HeldThings>();
    const auto add = [&](std::initializer_list<Motion> clips, SceneObject& thing) {
        HeldThing& added = held.things.emplace_back();
        added.object = &thing;
        for (const Motion clip : clips) {
            added.clips.emplace_back(engine::ToText(clip));
        }
    };
    const auto place = [&](const ModelAsset& thing) -> SceneObject& {
        return thing.PlaceWithoutColliders(person, {}, engine::Quaternion::Identity());
    };
    const auto needs = [&](int pastime) { return std::ranges::count(pastimes, pastime) > 0; };
    if (!GetPlan(figure).hasPhone) { // others hold theirs all the time
        add({Motion::Phone, Motion::ReadPhone}, place(phone));
    }
    if (needs(animations::eating)) {
        add({Motion::Eat}, PlaceTea(person));
    }
    if (needs(animations::smoke)) {
        add({Motion::Smoke}, place(cigarette));
    }
    if (needs(animations::bathe)) {
        add({Motion::Bathe}, place(pot));
    }
    if (needs(animations::wash)) {
        add({Motion::Wash}, place(cloth));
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
            GetComponent<GPUAnimatorInstance>()->PlaceCarried();
        }
    }
    for (const engine::Ref<SceneObject>& thing : hanging) {
        if (thing->IsActiveSelf()) {
            thing->SetRotation(GetObject().GetRotation());
        }
    }
}

} // namespace people
