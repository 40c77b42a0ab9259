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

// Whoever comes to a red light waits from when he would be at the line, though he may halt behind others and roll up:
// so what he reads of its end stays true.
void TrafficSignal::ReportApproach(int agentId, float distance, bool stopped, bool isPlayer, double now) {
    constexpr float pace = 12.0f; // m/s, of somebody who comes up to it
    const auto known = _approaching.find(agentId);
    const bool isWaiting = known != _approaching.end() && _phase != SignalPhase::Green;
    const double waitsFrom = isWaiting ? known->second.waitsFrom : now + (stopped ? 0.0f : distance / pace);
    _approaching[agentId] = {now, distance, waitsFrom, stopped, isPlayer};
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
            demand.playerWait = std::max(demand.playerWait, static_cast<float>(now - approach.waitsFrom));
        }
    }
    return demand;
}

} // namespace traffic
