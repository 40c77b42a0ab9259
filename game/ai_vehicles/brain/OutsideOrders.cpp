// Where others send the vehicle: a route, a destination, a stop at a stand, the way out of a bay in reverse.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr float atRest = 0.5f;         // m/s
constexpr float backsFrom = 0.3f;      // m/s: first it stands
constexpr float leastBackedOut = 2.0f; // metres; who hasn't moved so far never left the bay

} // namespace

// --- Routes ---

void VehicleContext::NoteNewRoute() {
    _routeGraphVersion = _query->GetGraphVersion();
    ++_routeInstallSerial;
}

bool VehicleContext::SeedRoute(int startWaypoint) {
    if (!EnsureQuery()) {
        return false;
    }
    RouteState& route = _bb.Route;
    route.Complete = false;
    if (!_query->TryFillRandomPathFromWaypoint(startWaypoint, MinPathLength, MaxPathLength, route.Waypoints,
                                               defaultBlockedMask)) {
        route.Waypoints = {startWaypoint};
    }
    route.Index = 0;
    _bb.Wishes.Target = WaypointPos(0);
    _bb.Wishes.Next = WaypointPos(std::min(1, static_cast<int>(route.Waypoints.size()) - 1));
    NoteNewRoute();
    return true;
}

bool VehicleContext::SetRoute(const std::vector<int>& waypoints) {
    if (waypoints.size() < 2 || !EnsureQuery()) {
        return false;
    }
    _bb.Closure.Goal = noWaypoint;
    for (std::size_t i = 1; i < waypoints.size(); ++i) {
        if (!IsTravelEdge(waypoints[i - 1], waypoints[i])) {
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
    route.Index = FirstIndexAhead();
    NoteNewRoute();
    SupersedeManoeuvresForNewRoute();
    return true;
}

bool VehicleContext::SetDestination(int waypoint, bool allowLaneChanges) {
    _bb.Closure.Goal = noWaypoint;
    return PlanTo(waypoint, allowLaneChanges);
}

bool VehicleContext::RemainingRouteContains(int waypoint) const {
    const std::vector<int>& route = GetRoute();
    const auto begin = route.begin() + std::clamp<std::ptrdiff_t>(GetIndex(), 0, std::ssize(route));
    return std::find(begin, route.end(), waypoint) != route.end();
}

// --- Stops ---

bool VehicleContext::StopAndHold(const StopRequest& request) {
    AgendaState& agenda = _bb.Agenda;
    Vector3 place;
    if (agenda.ReverseActive || !EnsureQuery() || !_query->TryGetWaypointPosition(request.WaypointId, place)) {
        return false;
    }
    if (!RemainingRouteContains(request.WaypointId) && Distance(place, GetPosition()) > HoldAcceptRadius) {
        return false;
    }
    const float longest = request.MaxHoldSeconds > 0 ? request.MaxHoldSeconds
                          : request.DwellSeconds > 0 ? request.DwellSeconds + 120
                                                     : 60.0f;
    ClearHold(agenda);
    agenda.HoldActive = true;
    agenda.HoldWaypoint = request.WaypointId;
    agenda.HoldPos = place;
    agenda.DwellSeconds = request.DwellSeconds;
    agenda.MaxHoldSeconds = longest;
    return true;
}

void VehicleContext::ReleaseHold() { _bb.Agenda.ReleaseRequested |= _bb.Agenda.HoldActive; }

void VehicleContext::ClearHold(AgendaState& agenda) {
    agenda.HoldActive = agenda.ReleaseRequested = false;
    agenda.HoldWaypoint = noWaypoint;
    agenda.HeldTime = agenda.AtRestTime = 0;
}

void VehicleContext::TickAgendaHold(AgendaState& agenda) {
    agenda.HeldTime += _bb.TickDelta;
    const bool isLast = !GetRoute().empty() && GetRoute().back() == agenda.HoldWaypoint;
    const float restRadius = isLast ? std::max(ArriveDistance, ControlWaitSlack) : ControlWaitSlack;
    const bool isThere = Distance(GetPosition(), agenda.HoldPos) <= restRadius;
    if (isThere && _bb.Vehicle.Speed < atRest) {
        agenda.AtRestTime += _bb.TickDelta;
    }
    const bool isServed = agenda.DwellSeconds > 0 && agenda.AtRestTime >= agenda.DwellSeconds;
    const bool isOver = agenda.MaxHoldSeconds > 0 && agenda.HeldTime >= agenda.MaxHoldSeconds;
    if (isServed || isOver || agenda.ReleaseRequested) {
        const AgendaEvent event{AgendaEventKind::StopCompleted, agenda.HoldWaypoint,
                                !isServed && !agenda.ReleaseRequested};
        ClearHold(agenda);
        AnnounceDeparture();
        RestartProgress();
        RaiseAgendaEvent(event);
        return;
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, agenda.HoldPos, 0, "stops there"));
    _bb.Recovery.StopIsControl |= isThere;
}

void VehicleContext::AnnounceDeparture() {
    constexpr float pullingOut = 5.0f; // seconds
    _bb.Agenda.PullsOutUntil = engine::Time::GetNow() + pullingOut;
}

// It signals to the edge of the road, and back into its lane.
LaneSide VehicleContext::GetHaltSide() const {
    constexpr float noticed = 35.0f; // metres
    if (engine::Time::GetNow() < _bb.Agenda.PullsOutUntil) {
        return Opposite(KeepSide);
    }
    const bool halts = _bb.Agenda.HoldActive || (HasDestination() && IsRouteEndWithin(noticed));
    return halts ? KeepSide : LaneSide::Unknown;
}

// --- Out of a bay ---

bool VehicleContext::ReverseExit(const ReverseRequest& request) {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.HoldActive || agenda.ReverseActive || !_hasController) {
        return false;
    }
    agenda.ReverseActive = true;
    agenda.ReverseBackingStarted = false;
    agenda.ReverseStartPos = GetPosition();
    agenda.ReverseDistance = request.Distance;
    agenda.ResumeWaypoint = request.ResumeWaypointId;
    agenda.ReverseDeadline = engine::Time::GetNow() + request.MaxSeconds;
    _controller->SetBlinker(BlinkerState::Hazard);
    return true;
}

void VehicleContext::ClearReverse(AgendaState& agenda) {
    agenda.ReverseActive = agenda.ReverseBackingStarted = false;
    agenda.ResumeWaypoint = noWaypoint;
    agenda.ReverseDeadline = 0;
}

void VehicleContext::TickAgendaReverse(AgendaState& agenda) {
    const auto stopHere = [this] {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, GetPosition(), 0, "backs out"));
    };
    if (!agenda.ReverseBackingStarted) {
        if (_bb.Vehicle.Speed < backsFrom) {
            agenda.ReverseBackingStarted = true;
            agenda.ReverseStartPos = GetPosition();
        } else {
            stopHere();
        }
    }
    const float backed = agenda.ReverseBackingStarted ? Distance(GetPosition(), agenda.ReverseStartPos) : 0;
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
    _bb.Recovery.StopIsControl = true;
}

void VehicleContext::EndReverseExit(AgendaState& agenda, bool isOut, bool hasMoved) {
    const int resume = agenda.ResumeWaypoint;
    ClearReverse(agenda);
    RestartProgress();
    if (_hasController) {
        _controller->SetBlinker(BlinkerState::Off);
    }
    _bb.Closure.Goal = noWaypoint;
    if (!isOut && !hasMoved) {
        ClearDestination();
        RequestDespawn();
    } else if (resume < 0 || !PlanTo(resume, true)) {
        ClearDestination();
    }
    RefreshRouteTarget();
    RaiseAgendaEvent({AgendaEventKind::ReverseExitCompleted, resume, !isOut});
}

// --- Both ---

void VehicleContext::RestartProgress() {
    _bb.Recovery.NoProgressTime = 0;
    _bb.Recovery.LastProgressPos = GetPosition();
}

void VehicleContext::CancelAgendaManoeuvres() {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.ReverseActive) {
        ClearReverse(agenda);
        if (_hasController) {
            _controller->SetBlinker(BlinkerState::Off);
        }
    }
    if (agenda.HoldActive) {
        ClearHold(agenda);
    }
}

NodeStatus VehicleContext::AgendaConstraints() {
    AgendaState& agenda = _bb.Agenda;
    if (agenda.ReverseActive) {
        TickAgendaReverse(agenda);
    } else if (agenda.HoldActive) {
        TickAgendaHold(agenda);
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
