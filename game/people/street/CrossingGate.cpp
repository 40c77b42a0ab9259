#include "game/people/street/CrossingGate.h"

#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace people {

using traffic::TrafficAgentKind;
using traffic::TrafficRuleSystem;

// 0 where none is.
static int FindControl(int waypoint) {
    const auto rules = TrafficRuleSystem::TryGetInstance();
    const auto control = rules ? rules->TryGetControl(waypoint) : nullptr;
    return control ? control->GetControlId() : 0;
}

// A new path, another crossing, or beyond the far kerb.
bool CrossingGate::HasLeftCrossing(const std::vector<int>& path, int index) const {
    const int control = FindControl(path[static_cast<std::size_t>(index)]);
    if (path.front() != _pathHead || index < _entry || (control != 0 && control != _controlId)) {
        return true;
    }
    return std::any_of(path.begin() + std::min(_entry + 1, index), path.begin() + index,
                       [this](int waypoint) { return FindControl(waypoint) == _controlId; });
}

bool CrossingGate::MustWait(const std::vector<int>& path, int index, engine::Vector3 position) {
    constexpr float kerb = 2.0f; // metres; more than that at which a waypoint counts as reached
    if (index < 0 || index >= static_cast<int>(path.size())) {
        _controlId = 0;
        return false;
    }
    if (_controlId != 0 && HasLeftCrossing(path, index)) {
        _controlId = 0;
    }
    const int waypoint = path[static_cast<std::size_t>(index)];
    const int control = FindControl(waypoint);
    engine::Vector3 entry;
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    if (control == 0 || control == _controlId || !graph ||
        !graph->GetPathQuery()->TryGetWaypointPosition(waypoint, entry) ||
        engine::Vector3{entry.x - position.x, 0, entry.z - position.z}.Length() > kerb) {
        return false;
    }
    const bool crosses =
        std::any_of(path.begin() + index + 1, path.end(), [control](int next) { return FindControl(next) == control; });
    traffic::TrafficRuleResult rule;
    TrafficRuleSystem::GetInstance()->TryEvaluate(waypoint, TrafficAgentKind::Pedestrian, rule);
    if (crosses && rule.RequiresStop()) {
        return true;
    }
    _controlId = control;
    _entry = crosses ? index : index - 1;
    _pathHead = path.front();
    return false;
}

} // namespace people
