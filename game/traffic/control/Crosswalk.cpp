/*
 * Decides who may go at a place where people cross. With a _roadSignal, the answer is worked out
 * from that signal each time GetPhase is asked, and TickControl leaves at once. Without one,
 * TickControl runs _timer and flips _walking when a turn is over, and GetPhase makes a light for
 * each kind of agent out of _walking and _warnedFor.
 */
#include "game/traffic/control/Crosswalk.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

namespace traffic {

COMPONENT_CODE(Crosswalk)

void Crosswalk::WhenEnabled() {
    _walking = _isCalled = false;
    _timer = _warnedFor = 0.0f;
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

// Seconds in which whoever is too close to halt gets past.
static constexpr float warning = 3.0f;

bool Crosswalk::MayWalk() const { return _roadSignal ? _roadSignal->GetPhase() == SignalPhase::Red : _walking; }

// Whoever begins to cross is on the other side before the road gets green. The player's turn comes early: nobody sets
// out before him any more.
bool Crosswalk::HasTimeToWalk() const {
    constexpr float slowest = 1.0f; // m/s
    constexpr float sight = 40.0f;  // metres
    if (!_roadSignal || !_roadSignal->HasTimer() || !_pedEntryA || !_pedEntryB) {
        return true;
    }
    // At 1 m/s a way of 12 m takes 12 s: with 11 s left on the signal's timer, people get red.
    const float way = Distance(_pedEntryA->GetPosition(), _pedEntryB->GetPosition());
    return static_cast<float>(_roadSignal->GetTimerSeconds()) * slowest >= way &&
           _roadSignal->CountApproaching(sight, engine::Time::GetNow()).playerDistance > sight;
}

SignalPhase Crosswalk::GetPhase(TrafficAgentKind kind) const {
    if (kind == TrafficAgentKind::Pedestrian && !HasTimeToWalk()) {
        return SignalPhase::Red;
    }
    // _warnedFor grows only where people have to call. They still see red meanwhile, as _walking
    // stays false until the warning is over.
    if (_warnedFor > 0.0f && kind == TrafficAgentKind::Vehicle) {
        return SignalPhase::Yellow;
    }
    return MayWalk() == (kind == TrafficAgentKind::Pedestrian) ? SignalPhase::Green : SignalPhase::Red;
}

// By the player's bus: people would walk against it, and nobody got past them.
bool Crosswalk::IsObstructed() const {
    using engine::Vector3;
    if (!_pedEntryA || !_pedEntryB) {
        return false;
    }
    const Vector3 from = _pedEntryA->GetPosition(), way = _pedEntryB->GetPosition() - from;
    return !engine::Physics::IsBoxFree(from + way * 0.5f + Vector3{0, 1.2f, 0}, {1.0f, 0.5f, way.Length() * 0.5f},
                                       engine::Quaternion::LookRotation(way),
                                       {.layers = foundation::MaskOf({foundation::Layer::Player})});
}

void Crosswalk::TickControl(float deltaTime) {
    if (_roadSignal) {
        return;
    }
    // _timer is held, not reset, so the turn can change soon after the bus has gone. The warning
    // starts anew: vehicles get their full 3 s of yellow again.
    if (!_walking && (_isCalled || !_walksOnCall) && IsObstructed()) {
        _warnedFor = 0.0f;
        return;
    }
    _timer += deltaTime;
    const bool needsWarning = !_walking && _walksOnCall;
    // With 10 s for vehicles, a call made early brings yellow from 7 s to 10 s. One made at 20 s
    // brings it at once, and people walk at about 23 s. Without a call _warnedFor stays 0, which
    // keeps the turn from changing below.
    if (needsWarning && _isCalled && _timer >= _dontWalkTime - warning) {
        _warnedFor += deltaTime;
    }
    if (_timer < (_walking ? _walkTime : _dontWalkTime) || (needsWarning && _warnedFor < warning)) {
        return;
    }
    _timer = _warnedFor = 0.0f;
    _walking = !_walking;
    _isCalled = false;
}

} // namespace traffic
