// Where lanes may be changed, the changes that the route asks for, and room for the player who hoots.

#include "game/ai_vehicles/brain/LaneChange.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Footprint.h"
#include "game/ai_vehicles/brain/JunctionRules.h"
#include "game/ai_vehicles/brain/LanePlace.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/traffic/control/IntersectionCoordinator.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float trappedAfter = 8.0f; // seconds behind somebody who just stands in a junction

} // namespace

bool LaneChange::LaneChangeAllowedHere() const {
    if (_junctions.IsAtJunction()) {
        return _bb.Control.CurrentBox && _bb.Held.StillBlockedTime > trappedAfter &&
               _leads.HasIdleLead(); // it has to get out
    }
    if (_leads.HasIdleLead()) {
        return true; // else nobody would ever get round him
    }
    const std::vector<int>& route = _route.GetWaypoints();
    const int index = std::max(0, _route.GetIndex()), end = std::min(static_cast<int>(route.size()), index + 2);
    return std::none_of(route.begin() + std::min(index, end), route.begin() + end,
                        [](int waypoint) { return OwnRoute::HasControlAt(waypoint); });
}

NodeStatus LaneChange::LaneStepDue() {
    const std::vector<int>& route = _route.GetWaypoints();
    const RouteState& plan = _bb.Route;
    ManeuverState& maneuver = _bb.Maneuver;
    const int next = _route.GetIndex() + 1;
    if (_route.HasDestination() && !plan.LaneSteps.empty() && next > 0) {
        const int end = std::min(static_cast<int>(route.size()), next + std::max(1, _settings.LaneStepArmLookahead));
        for (int i = next; i < end; ++i) {
            const auto step = plan.LaneSteps.find(route[static_cast<std::size_t>(i)]);
            if (step == plan.LaneSteps.end()) {
                continue;
            }
            if (maneuver.RouteLaneSide != step->second) {
                maneuver.RouteLaneSide = step->second;
                maneuver.RouteIndicateUntil = Time::GetNow() + _settings.LaneChangeIndicateTime;
            }
            return i == next ? NodeStatus::Success : NodeStatus::Failure;
        }
    }
    maneuver.DisarmLaneStep();
    return NodeStatus::Failure;
}

NodeStatus LaneChange::CommitLaneStep() {
    RouteState& plan = _bb.Route;
    const auto index = static_cast<std::size_t>(_route.GetIndex());
    const int left = plan.Waypoints[index], landing = plan.Waypoints[index + 1];
    const LaneSide side = plan.LaneSteps.at(landing);
    const double now = Time::GetNow();
    if (now < _bb.Maneuver.RouteIndicateUntil || _bb.FreePass.Overtaking || now < _laneStepRetryAt) {
        return NodeStatus::Failure;
    }
    if (LaneChangeAllowedHere() && !_room.SideBlocked(side) && _room.RearApproachSafe(side, -1, true) &&
        _room.LaneClearBehind(side, _room.PullOutClearance(), -1, {})) {
        Vector3 place;
        if (!_own.HasController() || !_route.GetQuery() || !_route.GetQuery()->TryGetWaypointPosition(landing, place) ||
            _route.AheadOf(landing) <= 0) {
            return NodeStatus::Failure;
        }
        if (!_footprint.HopPathBlocked(place) && !_footprint.EarlyHopCornerHits(place)) {
            _route.SetIndex(_route.GetIndex() + 1);
            plan.LaneSteps.erase(landing);
            _bb.Maneuver.DisarmLaneStep();
            _bb.Maneuver.LaneChanged = true;
            _passes.NoteLaneChange();
            _planner.RaiseWaypointReached(left);
            return NodeStatus::Success;
        }
    }
    _laneStepRetryAt = now + LaneStepRetryInterval;
    return NodeStatus::Failure;
}

bool LaneChange::HornSideSafe(LaneSide side) const {
    return !_room.SideBlocked(side) && _room.HasLaneLinkAhead(side, false) && _room.RearApproachSafe(side, -1, true) &&
           _room.LaneClearBehind(side, _room.PullOutClearance(), -1, {});
}

NodeStatus LaneChange::GiveWayForPlayer() {
    if (_bb.FreePass.Overtaking || _bb.Maneuver.Overtaking) {
        _bb.Place.GiveWaySide = LaneSide::Unknown;
    } else if (_bb.Perception.Snapshot.NeedToGiveWayForPlayer && !_bb.Closure.SlowActive) { // else into the cones
        MakeWayForPlayer();
    } else if (_bb.Place.GiveWaySide != LaneSide::Unknown) {
        const bool wantsBack = _bb.Closure.SlowActive || Time::GetNow() >= _giveWayReturnAt ||
                               !LaneChangeAllowedHere() || !_room.HasLaneLinkAhead(_bb.Place.GiveWaySide, true);
        if (wantsBack && !_room.SideBlocked(Opposite(_bb.Place.GiveWaySide))) {
            _bb.Place.GiveWaySide = LaneSide::Unknown;
        }
    }
    _place.TickEasedLateralOffset();
    return NodeStatus::Success;
}

void LaneChange::MakeWayForPlayer() {
    for (const LaneSide side : {Opposite(_settings.OvertakeSide), _settings.OvertakeSide}) {
        if (_bb.Place.GiveWaySide == LaneSide::Unknown && HornSideSafe(side)) {
            _bb.Place.GiveWaySide = side;
        }
    }
    if (_bb.Place.GiveWaySide != LaneSide::Unknown) {
        _giveWayReturnAt = Time::GetNow() + _settings.GiveWayReturnDelay;
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::LaneChange, 0.7f * _bb.Wishes.DesiredSpeed, "makes way"));
        return;
    }
    const PerceptionHit& lead = GetLead();
    const float clear = std::max(_settings.HornBoostClearAhead, _own.BrakeNoticeDistance(_settings.StopGap));
    if (_own.HasController() && _settings.HornBoostRatio > 1 && (!lead.Has || lead.Distance > clear)) {
        _bb.Wishes.DesiredSpeed = std::min({_settings.HornBoostRatio * _bb.Wishes.DesiredSpeed,
                                            _own.GetController()->GetTopSpeedMS(), _bb.Wishes.SpeedLimitCapMS});
    }
}

} // namespace ai_vehicles
