#include "game/people/street/PedestrianCrossingGate.h"

#include "engine/maths/Flat.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace people {

using engine::Vector3;
using traffic::TrafficRuleSystem;

COMPONENT_CODE(PedestrianCrossingGate)

// 0 where none is.
static int ControlOf(int waypoint) {
    const auto rules = TrafficRuleSystem::TryGetInstance();
    const auto control = rules ? rules->TryGetControl(waypoint) : nullptr;
    return control ? control->GetControlId() : 0;
}

void PedestrianCrossingGate::WhenCreated() { _ped = GetComponent<UtilityPedestrian>(); }

void PedestrianCrossingGate::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void PedestrianCrossingGate::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    Release();
}

void PedestrianCrossingGate::Release() {
    _commit = {};
    if (std::exchange(_waiting, false) && _ped) {
        _ped->SetHold(false);
    }
}

void PedestrianCrossingGate::ManagedUpdate(float /*deltaTime*/) {
    if (!_ped || !TrafficRuleSystem::TryGetInstance() || !traffic::RuntimePathMergeSystem::TryGetInstance()) {
        return;
    }
    const std::vector<int>& path = _ped->GetCurrentPath();
    const int index = _ped->GetCurrentWaypointIndex();
    if (!_ped->HasActivePath() || index < 0 || index >= static_cast<int>(path.size())) {
        Release();
        return;
    }
    _waiting = MustWait(path, IsStillAtKerb(path, index) ? index - 1 : index);
    _ped->SetHold(_waiting && !_ped->StandsOnCarriageway());
}

// A path that begins at the kerb leads to the other side from its first step on.
bool PedestrianCrossingGate::IsStillAtKerb(const std::vector<int>& path, int index) const {
    if (index == 0 || _commit.ControlId != 0) {
        return false;
    }
    const int before = path[static_cast<std::size_t>(index) - 1];
    const int control = ControlOf(before);
    return control != 0 && control == ControlOf(path[static_cast<std::size_t>(index)]) && IsAtKerb(before);
}

bool PedestrianCrossingGate::IsAtKerb(int waypoint) const {
    Vector3 kerb;
    if (!traffic::RuntimePathMergeSystem::TryGetInstance()->GetPathQuery()->TryGetWaypointPosition(waypoint, kerb)) {
        return true;
    }
    return Flat(kerb - _ped->GetCurrentPosition()).Length() <= std::max(_kerbDistance, 1.0f);
}

// A new path, another crossing, or beyond the far kerb.
bool PedestrianCrossingGate::HasLeftCrossing(const std::vector<int>& path, int index) const {
    const int control = ControlOf(path[static_cast<std::size_t>(index)]);
    if (path.front() != _commit.PathHead || index < _commit.Index || (control != 0 && control != _commit.ControlId)) {
        return true;
    }
    return std::any_of(path.begin() + std::min(_commit.Index + 1, index), path.begin() + index,
                       [this](int waypoint) { return ControlOf(waypoint) == _commit.ControlId; });
}

bool PedestrianCrossingGate::MustWait(const std::vector<int>& path, int index) {
    const int waypoint = path[static_cast<std::size_t>(index)];
    const int control = ControlOf(waypoint);
    if (_commit.ControlId != 0 && HasLeftCrossing(path, index)) {
        _commit = {};
    }
    if (control == 0 || control == _commit.ControlId || !IsAtKerb(waypoint)) {
        return false;
    }
    const bool crosses =
        std::any_of(path.begin() + index + 1, path.end(), [control](int next) { return ControlOf(next) == control; });
    traffic::TrafficRuleResult rule;
    TrafficRuleSystem::GetInstance()->TryEvaluate(waypoint, traffic::TrafficAgentKind::Pedestrian, rule);
    if (crosses && rule.RequiresStop()) {
        TrafficRuleSystem::GetInstance()->TryGetControl(waypoint)->CallForWalk();
        return true;
    }
    _commit = {control, crosses ? index : index - 1, path.front()};
    return false;
}

} // namespace people
