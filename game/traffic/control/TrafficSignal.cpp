#include "game/traffic/control/TrafficSignal.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace traffic {

using engine::Vector3;

COMPONENT_CODE(TrafficSignal)

void TrafficSignal::WhenCreated() {
    if (!_phaseSet) {
        _phase = _initialPhase;
    }
}

Vector3 TrafficSignal::GetStopPosition() const { return (_stopLine ? *_stopLine : GetObject()).GetPosition(); }

void TrafficSignal::FindWaypoints(const IPathQueryService& roads) {
    if (_stopLineTagMask == 0) {
        BindNearest(roads, GetStopPosition(), _waypointType, _searchDistance);
    } else {
        const Vector3 line = GetStopPosition();
        std::vector<int> near;
        roads.GetWaypointsInRadius(line, _searchDistance, near, {.tagsMask = _stopLineTagMask});
        const auto nearest = std::ranges::min_element(
            near, {}, [&](int id) { return (roads.TryGetWaypoint(id)->worldPosition - line).SquareLength(); });
        if (nearest != near.end()) {
            _bound = {*nearest};
        }
    }
    // Silent once it had one: its tile is about to go.
    if (!std::exchange(_isBindingKnown, true) && _bound.empty()) {
        engine::Log::Warning(engine::Format("[TrafficRules] Signal '{0}' found NO waypoint within {1} m of its stop "
                                            "line — it controls nothing.",
                                            GetObject().GetName(), _searchDistance));
    }
}

// --- Its lights ---

SignalPhase TrafficSignal::GetPhase(TrafficAgentKind kind) const {
    return kind == TrafficAgentKind::Vehicle ? _phase : SignalPhase::Green;
}

void TrafficSignal::SetPhase(SignalPhase phase) {
    _phaseSet = true;
    if (phase != std::exchange(_phase, phase)) {
        PhaseChanged.Raise(phase);
    }
}

void TrafficSignal::SetTimer(float seconds) {
    const int whole = static_cast<int>(std::ceil(engine::Clamp(seconds, 0.0f, 1e6f)));
    if (!_hasTimer || whole != _timerSeconds) {
        _hasTimer = true;
        _timerSeconds = whole;
        TimerChanged.Raise(whole);
    }
}

void TrafficSignal::ClearTimer() {
    if (std::exchange(_hasTimer, false)) {
        _timerSeconds = 0;
        TimerChanged.Raise(-1);
    }
}

// --- Who comes ---

void TrafficSignal::ReportApproach(int agentId, float distance, bool stopped, bool isPlayer, double now) {
    Approach& approach = _approaching[agentId];
    const double waitingSince = approach.stopped ? approach.waitingSince : now;
    approach = {now, distance, stopped ? waitingSince : 0.0, stopped, isPlayer};
}

TrafficSignal::Demand TrafficSignal::CountApproaching(float range, double now) {
    constexpr double silence = 1.5; // seconds
    std::erase_if(_approaching, [now](const auto& entry) { return now - entry.second.stamp > silence; });
    Demand demand;
    for (const auto& [agent, approach] : _approaching) {
        if (approach.distance > range && !approach.player) { // he may stand at the end of a long queue
            continue;
        }
        ++demand.agents;
        demand.queued += approach.stopped;
        if (approach.player) {
            demand.player = true;
            demand.playerDistance = std::min(demand.playerDistance, approach.distance);
            const double wait = approach.stopped ? now - approach.waitingSince : 0.0;
            demand.playerWait = std::max(demand.playerWait, static_cast<float>(wait));
        }
    }
    return demand;
}

} // namespace traffic
