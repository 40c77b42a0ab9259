// While it passes somebody through the next lane.

#include "game/ai_vehicles/brain/LaneChange.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

static constexpr float inLane = 1.0f; // metres from the middle of a lane: a vehicle there has taken it

// Behind somebody who stands, it asks those in the next lane to let it in, until its nose is there.
void LaneChange::AskForRoomToPass() {
    if (_passes.PassingStandingLead()) {
        if (_passes.GraphPassLateralGap() < _settings.OvertakeLaneOffset - 0.5f) {
            _closures.RepeatMergeRequest();
        }
        return;
    }
    if (IsShutInAtJunction()) {
        for (const LaneSide side : {_settings.OvertakeSide, Opposite(_settings.OvertakeSide)}) {
            if (const int exit = FindOpenExit(side); exit != noWaypoint) {
                _closures.PostMergeRequest(exit);
                return;
            }
        }
        return;
    }
    const PerceptionHit& lead = GetLead();
    if (_bb.Vehicle.Speed > 0.5f || !lead.Has || _bb.Situation.BlockerSpeed > 0.5f || !MayLeaveRoute() ||
        !GraphLeadSlowEnoughToPass() || Leads::LeadInControlQueue(lead) ||
        OvertakeTicket::IsPassing(lead.OtherVehicleId) || !_passes.GraphPassCanStart() || !LaneChangeAllowedHere()) {
        return;
    }
    for (const LaneSide side : {_settings.OvertakeSide, Opposite(_settings.OvertakeSide)}) {
        bool sawBlocked;
        const int landing = FindLaneAnchor(side, sawBlocked, false, -engine::infinity);
        if (landing != noWaypoint && _room.PassLaneGains(side)) {
            _closures.PostMergeRequest(landing);
            return;
        }
    }
}

// On its way out of a lane it may meet another one who stands there, or come by one in the next lane.
void LaneChange::AdoptPassLead(const PerceptionHit& lead) {
    if (IsPassSpoilt(lead) || HasPassLeadPulledOut()) {
        RememberPass(false, LaneSide::Unknown);
        OvertakeTicket::Release(_own.GetVehicleId());
        return;
    }
    if (_bb.FreePass.Overtaking || !_leads.HasStandingLead() || !lead.Body || _passes.IsBesideGraphPass(lead.Body) ||
        lead.Distance > _settings.PassTriggerMax ||
        Dot(lead.Heading, _own.GetBodyForward()) < 0.7f) { // a crossing vehicle stands in no lane
        return;
    }
    const LaneSide itsSide = _leads.LeadStandsInLane(LaneSide::Left)    ? LaneSide::Left
                             : _leads.LeadStandsInLane(LaneSide::Right) ? LaneSide::Right
                                                                        : LaneSide::Unknown;
    Vector3 lane, way;
    if (itsSide == LaneSide::Unknown ||
        !_route.RoutePointAhead(lead.Distance + _bb.Vehicle.BumperAhead + 10, lane, way)) {
        return;
    }
    // He may only be on his way there, with his tail still in this lane, and something else may stand beside that.
    const float itsHalfWidth = _leads.HalfWidthToPass(lead);
    const float missing = _own.BodyHalfWidth() + itsHalfWidth + _settings.PassLateralMargin -
                          std::abs(_route.BesideRoute(lead.Body->GetObject().GetPosition()));
    const bool leavesRoom = _leads.StandsAskew(lead.Body)
                                ? _room.HasRoomPast(lead.Body, Opposite(itsSide))
                                : missing <= 0 || (_bb.Held.StillBlockedTime >= _settings.SqueezeWaitTime &&
                                                   !OvertakeTicket::IsPassing(lead.OtherVehicleId) &&
                                                   _room.SqueezeClear(Opposite(itsSide), missing));
    if (!leavesRoom || (missing > 0 && !_room.RearApproachSafe(Opposite(itsSide), -1, false))) {
        return;
    }
    RememberPass(true, Opposite(itsSide));
    _bb.GraphPass.LanePoint = lane;
    _bb.GraphPass.Axis = way;
    _isDrivingBy = true;
}

// Driving by somebody beside its lane, it came upon somebody else who stands in it and has to be passed first.
bool LaneChange::IsPassSpoilt(const PerceptionHit& lead) const {
    return _isDrivingBy && lead.Body && !(lead.Body == _bb.GraphPass.LeadBody) && _leads.HasIdleLead() &&
           !_leads.LeadStandsInLane(LaneSide::Left) && !_leads.LeadStandsInLane(LaneSide::Right);
}

// The lead has come into the lane that it took to pass him: he is somebody to follow now.
bool LaneChange::HasPassLeadPulledOut() const {
    return _bb.Maneuver.Overtaking && !_bb.FreePass.Overtaking && _bb.GraphPass.Side != LaneSide::Unknown &&
           _leads.BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen) &&
           std::abs(_route.BesideRoute(_bb.GraphPass.LeadBody->GetObject().GetPosition())) < inLane;
}

// What the rest of the way past the lead needs to know of its beginning.
void LaneChange::RememberPass(bool isPass, LaneSide side) {
    const double now = Time::GetNow();
    const PerceptionHit& lead = GetLead();
    _passes.SetOvertaking(isPass);
    _isDrivingBy = _hasGivenUpTurning = false;
    _bb.GraphPass.CommitTime = now;
    _bb.GraphPass.CommitPos = _own.GetPosition();
    _bb.GraphPass.LanePoint = _bb.Wishes.Target;
    _bb.GraphPass.Axis = _route.GetLaneForward();
    _bb.GraphPass.Side = isPass ? side : LaneSide::Unknown;
    _bb.GraphPass.LeadBody = isPass ? lead.Body : Ref<Body>();
    _bb.GraphPass.LeadHalfLen = isPass ? _leads.RearToCentre(lead) : 0;
    _bb.GraphPass.LeadHalfWidth = isPass ? _leads.HalfWidthToPass(lead) : 0;
    if (isPass) {
        BeginPassTimes(_bb.GraphPass.LeadHalfWidth);
    }
}

void LaneChange::BeginPassTimes(float leadHalfWidth) {
    _passes.BeginPass(GetLead().Body, leadHalfWidth);
    OvertakeTicket::Claim(_own.GetVehicleId(), _settings.PassTicketTime);
    if (_own.HasController()) {
        _own.GetController()->FlashPass(0.25f);
    }
}

// Beside him its route leads round his nose, before its tail is past that.
bool LaneChange::TurnsOffBeforePassLead() const {
    const Vector3 lead = _bb.GraphPass.LeadBody->GetObject().GetPosition(), axis = _bb.GraphPass.Axis;
    const float toNose = Dot(lead - _own.GetPosition(), axis) + _bb.GraphPass.LeadHalfLen;
    Vector3 place, way;
    return toNose < 2 * _bb.GraphPass.LeadHalfLen && _route.RoutePointAhead(toNose + _own.OwnLength(), place, way) &&
           Dot(place - lead, RightOf(axis)) * SignOf(_bb.GraphPass.Side) < _bb.GraphPass.LeadHalfWidth;
}

void LaneChange::TickGraphPassStall() {
    const double now = Time::GetNow();
    const ManeuverState& maneuver = _bb.Maneuver;
    if (maneuver.Overtaking && maneuver.KeepsLane && !_bb.FreePass.Overtaking && _passes.GraphPassProgressing()) {
        _passes.ExtendDeadline();
    }
    if (_passes.PassingStandingLead()) { // however long that takes
        _bb.GraphPass.CommitTime = now;
        _bb.GraphPass.CommitPos = _own.GetPosition();
        OvertakeTicket::Claim(_own.GetVehicleId(), 1);
        if (!_hasGivenUpTurning && TurnsOffBeforePassLead()) {
            _hasGivenUpTurning = true;
            _planner.GiveUpTurning();
        }
        return;
    }
    const PerceptionHit& lead = GetLead();
    const double since = now - _bb.GraphPass.CommitTime;
    if (!maneuver.Overtaking || !_bb.GraphPass.LeadBody || since < GraphPassStallTime || !lead.Has ||
        !(lead.Body == _bb.GraphPass.LeadBody) || lead.Distance > _settings.StopGap + 3) {
        return;
    }
    const bool hasMoved = Distance(_own.GetPosition(), _bb.GraphPass.CommitPos) >= GraphPassStallDistance;
    if (hasMoved && since < GraphPassCreepWindow) {
        return;
    }
    _bb.GraphPass.LeadBody = {};
    _bb.Maneuver.LaneChanged = false;
    _passes.GiveUpPass();
    OvertakeTicket::Release(_own.GetVehicleId());
    if (_planner.AcquireRoute() == NodeStatus::Success && !_route.GetWaypoints().empty()) {
        _route.AimAtRoute();
    }
}

} // namespace ai_vehicles
