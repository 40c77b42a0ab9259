#include "game/facilities/stops/DepotGateTriggerPoint.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/facilities/toll/TollGates.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/markers/TileMarkers.h"

#include <algorithm>

using namespace engine;
using foundation::GameDebug;
using foundation::Layer;

namespace facilities {

COMPONENT_CODE(DepotGateTriggerPoint)

void DepotGateTriggerPoint::WhenCreated() {
    std::ranges::copy_if(gates, std::back_inserter(activeGates),
                         [](const GateItem& gate) { return bool(gate.factoryGate); });
    if (activeGates.empty()) {
        GameDebug::LogWarning(
            "[DepotGateTriggerPoint] '" + GetObject().GetName() + "' has no gate assigned - disabling.", this);
        SetEnabled(false);
    }
    startRotations.resize(activeGates.size());
}

static bool IsVehicle(const Collider& other) {
    const auto layer = static_cast<Layer>(other.GetObject().GetLayer());
    return layer == Layer::AIVehicle || layer == Layer::Player;
}

void DepotGateTriggerPoint::WhenTriggerEntered(Collider& other) {
    if (IsVehicle(other) && std::ranges::find(colliders, Ref<Collider>(&other)) == colliders.end()) {
        colliders.emplace_back(&other);
        StartGateRoutine(true);
        OnEntered.Raise(other);
    }
}

void DepotGateTriggerPoint::WhenTriggerLeft(Collider& other) {
    const std::size_t left =
        std::erase_if(colliders, [&](const Ref<Collider>& each) { return !each || each == Ref<Collider>(&other); });
    if (left > 0 && colliders.empty()) {
        StartGateRoutine(false);
    }
}

void DepotGateTriggerPoint::StartGateRoutine(bool open) {
    StopRoutine(gateRoutine);
    gateRoutine = StartRoutine(RotateGates(open));
}

// Before a stand's gate, or at the platform there.
bool DepotGateTriggerPoint::IsPlayerNext() const {
    constexpr float before = 25.0f; // metres
    return !Physics::IsBoxFree(GetObject().TransformPoint({0, 1.5f, -0.5f * before}), {2.0f, 1.0f, 0.5f * before},
                               GetObject().GetRotation(), {.layers = foundation::MaskOf({Layer::Player})});
}

// From wherever the last turn has left them. They don't come down before a player who drives up.
Routine DepotGateTriggerPoint::RotateGates(bool open) {
    if (!open && closesAfter > 0.0f) {
        do {
            co_await Seconds(closesAfter);
        } while (IsPlayerNext());
    }
    std::ranges::transform(activeGates, startRotations.begin(),
                           [](const GateItem& gate) { return gate.factoryGate->GetLocalRotation(); });
    for (float t = 0.0f; t < 1.0f;) {
        t = std::min(t + Time::GetDelta() * rotationSpeed, 1.0f);
        for (std::size_t i = 0; i < activeGates.size(); ++i) {
            const GateItem& gate = activeGates[i];
            const Quaternion target = Quaternion::Euler(open ? gate.openedRotation : gate.closedRotation);
            gate.factoryGate->SetLocalRotation(Slerp(startRotations[i], target, t));
        }
        co_await NextFrame();
    }
}

// --- At bus stands ---

static constexpr float boomLength = world::yard::gateLeaf;

// `end` is 1 where the way through the yard ends and -1 where it begins.
static void AddGate(SceneObject& stand, const world::TilePlan& plan, const world::PlannedForecourt& court, float end) {
    constexpr float before = 9.0f, beforeEntry = 25.0f; // metres; a bus at the platform doesn't open one
    const auto [inner, outer] = world::yard::gatePosts;
    const float along = end * (court.platform * 0.5f + world::yard::gate);
    SceneObject& gate = stand.AddChild("Yard Gate");
    gate.SetPose(plan.InYard(court, along, (inner + outer) * 0.5f), plan.LookThrough(court, along));
    auto& trigger = gate.AddComponent<BoxCollider>();
    const float from = end > 0.0f ? -before : -beforeEntry;
    trigger.SetBox({0, 1.5f, (from + before) * 0.5f}, {outer - inner - 1.0f, 2.0f, before - from});
    trigger.SetTrigger(true);
    auto& point = gate.AddComponent<DepotGateTriggerPoint>();
    point.rotationSpeed = 0.8f;
    point.closesAfter = 7.0f;
    for (const float post : {inner, outer}) {
        SceneObject& place = gate.AddChild("Post");
        const Vector3 foot = plan.InYard(court, along, post) + Vector3{0, world::footpathHeight, 0};
        place.SetPose(foot, gate.GetRotation() * Quaternion::Euler(0, post == inner ? 180.0f : 0.0f, 0));
        point.gates.push_back({&PlaceBoom(place, boomLength), {}, {0, 0, 80}});
    }
}

static void AddGates(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& stand = world::GetStart(root, plan, court).GetObject();
    AddGate(stand, plan, court, -1.0f);
    AddGate(stand, plan, court, 1.0f);
}

void DepotGateTriggerPoint::FitStands() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::BusStand, &AddGates);
}

} // namespace facilities
