#include "game/ai_vehicles/brain/Orders.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr float atRest = 0.5f;         // m/s
constexpr float backsFrom = 0.3f;      // m/s: first it stands
constexpr float leastBackedOut = 2.0f; // metres; a bus that hasn't moved so far never left the bay

} // namespace

bool Orders::SeedRoute(int startWaypoint) {
    if (!_route.EnsureQuery()) {
        return false;
    }
    RouteState& route = _bb.Route;
    route.Complete = false;
    if (!_route.GetQuery()->TryFillRandomPathFromWaypoint(startWaypoint, _settings.MinPathLength,
                                                          _settings.MaxPathLength, route.Waypoints,
                                                          _settings.defaultBlockedMask)) {
        route.Waypoints = {startWaypoint};
    }
    route.Index = 0;
    _route.AimAtRoute();
    _route.NoteNewRoute();
    return true;
}

bool Orders::SetRoute(const std::vector<int>& waypoints) {
    if (waypoints.size() < 2 || !_route.EnsureQuery()) {
        return false;
    }
    _bb.Closure.Goal = noWaypoint;
    for (std::size_t i = 1; i < waypoints.size(); ++i) {
        if (!_route.IsTravelEdge(waypoints[i - 1], waypoints[i])) {
            engine::Log::Error(
                engine::Format("[VehicleContext] SetRoute rejected: waypoints {0} -> {1} (step {2}) are not "
                               "connected by a travel edge. An authored route must be a drivable chain.",
                               waypoints[i - 1], waypoints[i], i));
            return false;
        }
    }
    RouteState& route = _bb.Route;
    route.Waypoints = waypoints;
    route.LaneSteps.clear();
    route.AllowLaneChanges = route.Complete = route.ArrivalAnnounced = false;
    route.Destination = waypoints.back();
    route.Index = _planner.FirstIndexAhead();
    _route.NoteNewRoute();
    _planner.SupersedeManoeuvresForNewRoute();
    return true;
}

bool Orders::SetDestination(int waypoint, bool allowLaneChanges) {
    _bb.Closure.Goal = noWaypoint;
    return _planner.PlanTo(waypoint, allowLaneChanges);
}

// --- Stops ---

bool Orders::StopAndHold(const StopRequest& request) {
    AgendaState& agenda = _bb.Agenda;
    Vector3 place;
    if (agenda.ReverseActive || !_route.EnsureQuery() ||
        !_route.GetQuery()->TryGetWaypointPosition(request.WaypointId, place)) {
        return false;
    }
    if (!_route.RemainingRouteContains(request.WaypointId) && Distance(place, _own.GetPosition()) > HoldAcceptRadius) {
        return false;
    }
    const float longest = request.MaxHoldSeconds > 0 ? request.MaxHoldSeconds
                          : request.DwellSeconds > 0 ? request.DwellSeconds + 120
                                                     : 60.0f;
    agenda.ClearHold();
    agenda.HoldActive = true;
    agenda.HoldWaypoint = request.WaypointId;
    agenda.HoldPos = place;
    agenda.DwellSeconds = request.DwellSeconds;
    agenda.MaxHoldSeconds = longest;
    return true;
}

void Orders::ReleaseHold() { _bb.Agenda.ReleaseRequested |= _bb.Agenda.HoldActive; }

void Orders::TickAgendaHold(AgendaState& agenda) {
    agenda.HeldTime += _bb.TickDelta;
    const bool isLast = !_route.GetWaypoints().empty() && _route.GetWaypoints().back() == agenda.HoldWaypoint;
    const float restRadius =
        isLast ? std::max(_settings.ArriveDistance, _settings.ControlWaitSlack) : _settings.ControlWaitSlack;
    const bool isThere = Distance(_own.GetPosition(), agenda.HoldPos) <= restRadius;
    if (isThere && _bb.Vehicle.Speed < atRest) {
        agenda.AtRestTime += _bb.TickDelta;
    }
    const bool isServed = agenda.DwellSeconds > 0 && agenda.AtRestTime >= agenda.DwellSeconds;
    const bool isOver = agenda.MaxHoldSeconds > 0 && agenda.HeldTime >= agenda.MaxHoldSeconds;
    if (isServed || isOver || agenda.ReleaseRequested) {
        const AgendaEvent event{AgendaEventKind::StopCompleted, agenda.HoldWaypoint,
                                !isServed && !agenda.ReleaseRequested};
        agenda.ClearHold();
        AnnounceDeparture();
        RestartProgress();
        _planner.RaiseAgendaEvent(event);
        return;
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, agenda.HoldPos, 0, "stops there"));
    if (isThere) {
        _own.NoteControlStop();
    }
}

void Orders::AnnounceDeparture() {
    constexpr float pullingOut = 5.0f; // seconds
    _bb.Agenda.PullsOutUntil = engine::Time::GetNow() + pullingOut;
}

// Whoever halts signals to the edge of the road, and whoever sets out, back into his lane.
LaneSide Orders::GetHaltSide() const {
    constexpr float noticed = 35.0f; // metres
    if (engine::Time::GetNow() < _bb.Agenda.PullsOutUntil) {
        return Opposite(_settings.KeepSide);
    }
    const bool halts = _bb.Agenda.HoldActive || (_route.HasDestination() && _route.IsRouteEndWithin(noticed));
    return halts ? _settings.KeepSide : LaneSide::Unknown;
}

// --- Out of a bay ---

bool Orders::ReverseExit(const ReverseRequest& request) {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.HoldActive || agenda.ReverseActive || !_own.HasController()) {
        return false;
    }
    agenda.ReverseActive = true;
    agenda.ReverseBackingStarted = false;
    agenda.ReverseStartPos = _own.GetPosition();
    agenda.ReverseDistance = request.Distance;
    agenda.ResumeWaypoint = request.ResumeWaypointId;
    agenda.ReverseDeadline = engine::Time::GetNow() + request.MaxSeconds;
    _own.GetController()->SetBlinker(BlinkerState::Hazard);
    return true;
}

void Orders::TickAgendaReverse(AgendaState& agenda) {
    const auto stopHere = [this] {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, _own.GetPosition(), 0, "backs out"));
    };
    if (!agenda.ReverseBackingStarted) {
        if (_bb.Vehicle.Speed < backsFrom) {
            agenda.ReverseBackingStarted = true;
            agenda.ReverseStartPos = _own.GetPosition();
        } else {
            stopHere();
        }
    }
    const float backed = agenda.ReverseBackingStarted ? Distance(_own.GetPosition(), agenda.ReverseStartPos) : 0;
    const bool isOut = agenda.ReverseBackingStarted && backed >= agenda.ReverseDistance;
    if (isOut || engine::Time::GetNow() >= agenda.ReverseDeadline) {
        EndReverseExit(agenda, isOut, backed >= leastBackedOut);
        return;
    }
    if (agenda.ReverseBackingStarted) {
        if (_bb.Perception.Snapshot.Rear.Has) {
            stopHere();
        } else {
            _bb.Recovery.ReverseRequested = true;
        }
    }
    _own.NoteControlStop();
}

void Orders::EndReverseExit(AgendaState& agenda, bool isOut, bool hasMoved) {
    const int resume = agenda.ResumeWaypoint;
    agenda.ClearReverse();
    RestartProgress();
    if (_own.HasController()) {
        _own.GetController()->SetBlinker(BlinkerState::Off);
    }
    _bb.Closure.Goal = noWaypoint;
    if (!isOut && !hasMoved) {
        _planner.ClearDestination();
        RequestDespawn();
    } else if (resume < 0 || !_planner.PlanTo(resume, true)) {
        _planner.ClearDestination();
    }
    _planner.RefreshRouteTarget();
    _planner.RaiseAgendaEvent({AgendaEventKind::ReverseExitCompleted, resume, !isOut});
}

// --- Both ---

void Orders::RestartProgress() {
    _bb.Recovery.NoProgressTime = 0;
    _bb.Recovery.LastProgressPos = _own.GetPosition();
}

NodeStatus Orders::AgendaConstraints() {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.ReverseActive) {
        TickAgendaReverse(agenda);
    } else if (agenda.HoldActive) {
        TickAgendaHold(agenda);
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
