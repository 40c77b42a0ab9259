/*
 * Ties a control to the rule system and to the road graph. When enabled it registers, subscribes
 * to the graph's refreshes and binds its waypoints; without a graph yet, it leaves a callback that
 * tries again. Each refresh runs Bind anew, which has the derived class fill _bound and then the
 * rule system rebuild its own table.
 */
#include "game/traffic/control/TrafficControl.h"

#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace traffic {

using engine::Ref;

COMPONENT_CODE(TrafficControl)

void TrafficControl::WhenEnabled() {
    TrafficRuleSystem::RegisterControl(this);
    if (Subscribe()) {
        Bind();
        return;
    }
    TrafficRuleSystem::RequestLateBind([self = Ref(this)] {
        // True ends the waiting: a control that is gone or disabled needs no binding, and enabling
        // it asks again.
        if (!self || !self->IsActiveAndEnabled()) {
            return true;
        }
        const bool isDone = self->Subscribe();
        if (isDone) {
            self->Bind();
        }
        return isDone;
    });
}

void TrafficControl::WhenDisabled() {
    if (_query) {
        _query->RuntimePathRefreshCompleted().Remove(this, &TrafficControl::Bind);
        _query = nullptr;
    }
    TrafficRuleSystem::UnregisterControl(this);
}

bool TrafficControl::Subscribe() {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    // _query also tells whether the handler was added, so a second call doesn't add it twice.
    if (!_query && graph) {
        _query = graph->GetPathQuery();
        _query->RuntimePathRefreshCompleted().Add(this, &TrafficControl::Bind);
    }
    return static_cast<bool>(_query);
}

void TrafficControl::Bind() {
    // FindWaypoints only adds, so ids of the former graph have to go first.
    _bound.clear();
    FindWaypoints(*_query);
    if (const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance()) {
        rules->RebuildBindings();
    }
}

void TrafficControl::BindNearest(const IPathQueryService& roads, engine::Vector3 place, WaypointType type,
                                 float within) {
    int id;
    // id has no value until the search succeeds, so the order of the two checks matters. Two
    // places near one waypoint bind it once.
    if (roads.TryGetNearestWaypoint(place, within, id, type) && std::ranges::find(_bound, id) == _bound.end()) {
        _bound.push_back(id);
    }
}

} // namespace traffic
