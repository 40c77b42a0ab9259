#include "game/traffic/control/Crosswalk.h"

namespace traffic {

COMPONENT_CODE(Crosswalk)

void Crosswalk::WhenEnabled() {
    _walking = _isCalled = false;
    _timer = 0.0f;
    TrafficControl::WhenEnabled();
}

void Crosswalk::FindWaypoints(const IPathQueryService& roads) {
    for (const auto& entry : {_pedEntryA, _pedEntryB}) {
        if (entry) {
            BindNearest(roads, entry->GetPosition(), WaypointType::Pedestrian, _searchDistance);
        }
    }
    for (const auto& line : _vehicleStopLines) {
        if (line) {
            BindNearest(roads, line->GetPosition(), WaypointType::Vehicle, _searchDistance);
        }
    }
}

bool Crosswalk::MayWalk() const { return _roadSignal ? _roadSignal->GetPhase() == SignalPhase::Red : _walking; }

SignalPhase Crosswalk::GetPhase(TrafficAgentKind kind) const {
    return MayWalk() == (kind == TrafficAgentKind::Pedestrian) ? SignalPhase::Green : SignalPhase::Red;
}

void Crosswalk::TickControl(float deltaTime) {
    if (_roadSignal) {
        return;
    }
    _timer += deltaTime;
    const bool isNobodyWaiting = !_walking && _walksOnCall && !_isCalled;
    if (_timer < (_walking ? _walkTime : _dontWalkTime) || isNobodyWaiting) {
        return;
    }
    _timer = 0.0f;
    _walking = !_walking;
    _isCalled = false;
}

} // namespace traffic
