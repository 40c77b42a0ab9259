#include "game/people/street/Pedestrian.h"

#include "engine/core/Random.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <utility>

namespace people {

using engine::Random;
using engine::Ref;
using foundation::Layer;

COMPONENT_CODE(Pedestrian)

void Pedestrian::OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, Ref<engine::SceneObject> /*player*/) {
    _animator = GetComponent<GPUAnimator>();
    Figures::SetLook(GetObject(), _figure, Random::Shared().Range(0, Figures::looksEach));
    GetObject().SetRotation(spawnWaypoint.worldRotation);
    _idleTime = 0.0f;
    Stroll(spawnWaypoint.globalId);
}

void Pedestrian::OnDespawned() {
    EndPastime();
    ClearPath();
}

void Pedestrian::Stroll(int from) {
    constexpr int shortest = 5, longest = 20; // waypoints
    static const int platforms = traffic::WaypointSystemRegistry::Get("PedSystem")->TagBit("Platform");
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    std::vector<int> path;
    if (graph && graph->GetPathQuery()->TryFillRandomPathFromWaypoint(from, shortest, longest, path, platforms)) {
        SetPath(std::move(path));
    }
}

void Pedestrian::OnPathComplete() {
    _idleTime = static_cast<float>(Random::Shared().Range(5, 10));
    BeginPastime();
}

void Pedestrian::PreUpdate(float deltaTime) {
    if (_idleTime > 0) {
        _idleTime -= deltaTime;
        if (_idleTime <= 0) {
            EndPastime();
            Stroll(GetCurrentPath().back());
        }
    }
    // Vehicles mind only those who are on the road, or they would stop for everybody who passes by.
    const auto layer = static_cast<int>(IsOnRoad() ? Layer::Pedestrian : Layer::Passenger);
    if (GetObject().GetLayer() != layer) {
        GetObject().SetLayer(layer);
    }
    SetHold(HasActivePath() && _gate.MustWait(GetCurrentPath(), GetCurrentWaypointIndex(), GetObject().GetPosition()));
}

// Between the two kerbs of a crossing.
bool Pedestrian::IsOnRoad() const {
    static const int crossing = traffic::WaypointSystemRegistry::Get("PedSystem")->TagBit("Crossing");
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    if (!HasActivePath() || GetCurrentWaypointIndex() == 0 || !graph) {
        return false;
    }
    const auto next = GetCurrentPath().begin() + GetCurrentWaypointIndex();
    int from, to;
    const Ref<traffic::IPathQueryService> footpaths = graph->GetPathQuery();
    return footpaths->TryGetWaypointTags(*(next - 1), from) && footpaths->TryGetWaypointTags(*next, to) &&
           (from & to & crossing) != 0;
}

void Pedestrian::PostUpdate(float /*deltaTime*/) {
    _animator->SetFloat(animations::locomotion, std::min(GetVelocity().Length() / _maxSpeed, 1.0f));
}

// --- What he does while he stands ---

void Pedestrian::BeginPastime() {
    constexpr int pastimes[] = {0, 0, animations::readPhone, animations::talkOnMobile};
    _pastime = pastimes[Random::Shared().Range(0, 4)];
    if (_pastime != 0) {
        _animator->SetBool(animations::custom, true);
        _animator->SetBool(_pastime, true);
    }
}

void Pedestrian::EndPastime() {
    if (const int pastime = std::exchange(_pastime, 0); pastime != 0) {
        _animator->SetBool(animations::custom, false);
        _animator->SetBool(pastime, false);
    }
}

} // namespace people
