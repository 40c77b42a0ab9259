#include "game/facilities/stops/DepotGateTriggerPoint.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/facilities/toll/TollGates.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/tiles/TileTemplates.h"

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

// From wherever the last turn has left them.
Routine DepotGateTriggerPoint::RotateGates(bool open) {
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

namespace {

constexpr float beyondPlatform = 7.0f; // metres
constexpr float innerPost = 12.9f;     // from the middle of the road, on the island
constexpr float outerPost = 27.2f;     // on the footpath
constexpr float boomLength = (outerPost - innerPost) * 0.5f - 0.3f;

// `end` is 1 where the way through the yard ends and -1 where it begins.
void AddGate(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court,
             const world::TileForecourt& yard, float end) {
    constexpr float before = 9.0f, beforeEntry = 25.0f; // metres; who stands at the platform doesn't open one
    const float way = court.side < 0.0f ? 1.0f : -1.0f;
    const float at = yard.middle + way * end * (yard.platform * 0.5f + beyondPlatform);
    const auto placeAt = [&](float across) { return plan.Beside(yard.road, at, yard.side * across); };
    SceneObject& gate = root.AddChild("Yard Gate");
    gate.SetPose(placeAt((innerPost + outerPost) * 0.5f), plan.LookAlong(yard.road, at, way));
    auto& trigger = gate.AddComponent<BoxCollider>();
    const float from = end > 0.0f ? -before : -beforeEntry;
    trigger.SetBox({0, 1.5f, (from + before) * 0.5f}, {outerPost - innerPost - 1.0f, 2.0f, before - from});
    trigger.SetTrigger(true);
    auto& point = gate.AddComponent<DepotGateTriggerPoint>();
    point.rotationSpeed = 0.8f;
    for (const float post : {innerPost, outerPost}) {
        SceneObject& place = gate.AddChild("Post");
        const Vector3 foot = placeAt(post) + Vector3{0, world::footpathHeight, 0};
        place.SetPose(foot, gate.GetRotation() * Quaternion::Euler(0, post == innerPost ? 180.0f : 0.0f, 0));
        point.gates.push_back({&PlaceBoom(place, boomLength), {}, {0, 0, 80}});
    }
}

void AddGates(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    const world::TilePlan& plan = *tile->plan;
    for (std::size_t i = 0; i < plan.forecourts.size(); ++i) { // planned in the order in which they are described
        if (plan.forecourts[i].kind == world::ForecourtKind::BusStand) {
            AddGate(root, plan, plan.forecourts[i], plan.description.forecourts[i], -1.0f);
            AddGate(root, plan, plan.forecourts[i], plan.description.forecourts[i], 1.0f);
        }
    }
}

} // namespace

void DepotGateTriggerPoint::FitStands() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddGates);
}

} // namespace facilities
