#include "game/facilities/toll/TollGates.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"

#include <cmath>

using namespace engine;
using foundation::Layer;

namespace facilities {

COMPONENT_CODE(TollGates)

namespace {

constexpr float boomHeight = 1.05f;
constexpr float laneWidth = 3.5f;
const Color mayGoColor = Color::FromHex(0x20F070);
const Color mustStopColor = Color::FromHex(0xFF2A18);

// From the hinge along x, red and white, with a plate that says stop by its colour.
world::ModelAsset MakeBoom(float length) {
    const Color white = world::Coat(world::Surface::Metal, Color::FromHex(0xF4F1E8));
    const Color red = world::Coat(world::Surface::Metal, Color::FromHex(0xC92A2A));
    const Color dark = world::Coat(world::Surface::Metal, Color::FromHex(0x2B3036));
    constexpr int stripes = 9;
    const float stripe = length / stripes;
    MeshData mesh;
    mesh.AddBox({-0.35f, 0, 0}, {0.7f, 0.26f, 0.2f}, dark); // its counterweight
    for (int i = 0; i < stripes; ++i) {
        mesh.AddBox({(static_cast<float>(i) + 0.5f) * stripe, 0, 0}, {stripe, 0.12f, 0.06f}, i % 2 ? white : red);
    }
    mesh.AddBox({length * 0.5f, 0, 0}, {0.5f, 0.5f, 0.09f}, red);
    mesh.AddBox({length * 0.5f, 0, 0}, {0.36f, 0.1f, 0.11f}, white);
    return world::ModelAsset::Make("Boom", std::move(mesh), 400.0f);
}

world::ModelAsset MakeHousing() {
    const Color yellow = world::Coat(world::Surface::Metal, Color::FromHex(0xE0A61C));
    const Color dark = world::Coat(world::Surface::Metal, Color::FromHex(0x2B3036));
    MeshData mesh;
    mesh.AddBevelledBox({0, 0.6f, 0}, {0.36f, 1.2f, 0.36f}, 0.03f, yellow);
    mesh.AddBox({0, 0.08f, 0}, {0.5f, 0.16f, 0.5f}, dark);
    mesh.AddBox({0, 1.24f, 0}, {0.4f, 0.08f, 0.4f}, dark);
    return world::ModelAsset::Make("Boom Housing", std::move(mesh), 250.0f);
}

world::ModelAsset MakeLightBox() {
    MeshData mesh;
    mesh.AddBox({}, {0.5f, 0.5f, 0.1f}, world::Coat(world::Surface::Metal, Color::FromHex(0x1C2024)));
    return world::ModelAsset::Make("Lane Light", std::move(mesh), 300.0f);
}

// Under the roof's edge, for those who come, and beside the way of the view behind a bus.
SceneObject& AddLight(SceneObject& gate, float side) {
    static const world::ModelAsset box = MakeLightBox();
    constexpr float size = 1.7f; // of the lamps of signals
    const float aside = std::copysign(1.6f, side);
    SceneObject& light = box.PlaceWithoutColliders(gate, {aside, 5.62f, -7.9f}, Quaternion::Euler(0, 180, 0));
    return traffic::AddGlowingLamp(light, {0, 0, 0.06f}, Quaternion::Identity(), size, mayGoColor);
}

} // namespace

SceneObject& PlaceBoom(SceneObject& place, float length) {
    static const world::ModelAsset housing = MakeHousing();
    housing.PlaceWithoutColliders(place, {0, 0, 0.24f}, Quaternion::Identity());
    SceneObject& hinge = place.AddChild("Hinge");
    hinge.SetLocalPosition({0, boomHeight, 0});
    return MakeBoom(length).PlaceWithoutColliders(hinge, {}, Quaternion::Identity());
}

TollGates& TollGates::Add(SceneObject& place, float side) {
    const float length = std::abs(side) + laneWidth * 0.5f - 0.1f;
    auto& gate = place.AddComponent<TollGates>();
    SceneObject& post = place.AddChild("Post");
    post.SetLocalPose({side, 0, 0}, Quaternion::Euler(0, side > 0 ? 180.0f : 0.0f, 0));
    SceneObject& boom = PlaceBoom(post, length);
    boom.SetLayer(static_cast<int>(Layer::MapItem)); // those who have a pass don't brake for it
    boom.AddComponent<Body>().SetKinematic(true);
    boom.AddComponent<BoxCollider>().SetBox({length * 0.5f, 0, 0}, {length, 0.3f, 0.12f});
    boom.SetLocalRotation(Quaternion::Euler(0, 0, gate.raisedAngle));
    gate.tollGateAnimation = &boom;
    gate.laneLight = &AddLight(place, side);
    return gate;
}

void TollGates::RaiseNow() {
    _isWanted = true;
    _angle = raisedAngle;
    tollGateState = TollGateState::Opened;
}

static constexpr float before = 20.0f, behind = 2.0f; // metres of its lane in which somebody waits for it

// Between two places along its lane, in metres from the boom on.
bool TollGates::IsFree(float from, float to, Layer layer, float halfWidth) const {
    return Physics::IsBoxFree(GetObject().TransformPoint({0, 1.2f, (from + to) * 0.5f}),
                              {halfWidth, 0.7f, (to - from) * 0.5f}, GetObject().GetRotation(),
                              {.layers = foundation::MaskOf({layer})});
}

bool TollGates::IsInWayOfPlayer() const { return !IsFree(-before, behind, Layer::Player, 0.5f * laneWidth); }

// Others who come near, but not behind a bus that hasn't paid, and whoever is below it.
bool TollGates::IsSomebodyThere() const {
    constexpr float step = 2.0f; // metres
    if (_angle > 30.0f && !IsFree(-1.0f, 1.0f, Layer::Player)) {
        return true;
    }
    for (float to = behind; to > -before; to -= step) { // from the boom on
        if (!IsFree(to - step, to, Layer::AIVehicle)) {
            return true;
        }
        if (!IsFree(to - step, to, Layer::Player)) {
            return false;
        }
    }
    return false;
}

void TollGates::ShowLight(bool mayGo) {
    if (mayGo != std::exchange(_showsGo, mayGo)) {
        for (const Ref<MeshRenderer>& lamp : laneLight->GetComponents<MeshRenderer>()) {
            lamp->tint = mayGo ? mayGoColor : mustStopColor;
        }
    }
}

void TollGates::EachPhysicsStep() {
    constexpr double interval = 0.2; // seconds
    constexpr float speed = 95.0f;   // degrees a second
    if (Time::GetNow() >= _nextLook) {
        _nextLook = Time::GetNow() + interval;
        _letsOthersPass = IsSomebodyThere();
    }
    const float goal = _isWanted || _letsOthersPass ? raisedAngle : 0.0f;
    ShowLight(goal > 0.0f);
    if (_angle == goal) {
        return;
    }
    _angle = MoveTowards(_angle, goal, speed * Time::physicsStep);
    tollGateAnimation->SetLocalRotation(Quaternion::Euler(0, 0, _angle));
    if (_angle == goal) {
        tollGateState = goal > 0.0f ? TollGateState::Opened : TollGateState::Closed;
    }
}

} // namespace facilities
