// For how long the vehicle has been held up, and by whom. Each clock starts anew for another obstacle.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float roomToBackUp = 1.5f; // metres behind

void CountUp(float& seconds, ColliderId& counted, ColliderId obstacle, float step) {
    if (counted != obstacle) {
        counted = obstacle;
        seconds = 0;
    }
    seconds += step;
}

} // namespace

void VehicleContext::TickStillBlocked() {
    const PerceptionHit& lead = _perception.Forward;
    const float usual = StopGap * (lead.Class == ObstacleClass::Player ? PedestrianGapFactor : 1.0f);
    const bool isBlocked = lead.Has && _speed < 0.5f && _bb.Situation.BlockerSpeed < 0.5f && !BodyMoving(lead.Body) &&
                           lead.Distance < std::max(usual, FindGapBehind(lead) - _bumperAhead) + 3;
    _idleLeadTime = isBlocked && HasIdleLead() && !IsLeadHeldUp() ? _idleLeadTime + TickDelta : 0;
    if (isBlocked) {
        CountUp(_stillBlockedTime, _stillBlockedId, lead.ColliderId, TickDelta);
    } else {
        _stillBlockedTime = 0;
        _stillBlockedId = ColliderId::None;
    }
}

float VehicleContext::HeldFollowRange() const { return std::min(StopGap + 5 + 2 * _speed, PassTriggerMax); }

bool VehicleContext::MovingOpposite(const PerceptionHit& lead) const {
    return _hasController && lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, GetBodyForward()) < 0.3f &&
           _bb.Situation.BlockerSpeed > 1;
}

void VehicleContext::TickSlowLead() {
    const PerceptionHit& lead = _perception.Forward;
    const bool isSlow = lead.Has && _bb.Situation.LeadIsVehicleLike && !MovingOpposite(lead) &&
                        lead.Distance < HeldFollowRange() &&
                        _bb.Situation.LeadSpeed < _baseCruiseSpeed * HeldOvertakeSpeedRatio;
    if (isSlow) {
        CountUp(_slowLeadHeld, _slowLeadId, lead.ColliderId, TickDelta);
    } else {
        _slowLeadHeld = 0;
        _slowLeadId = ColliderId::None;
    }
}

bool VehicleContext::AtRestBehindStoppedLead() const { return _bb.Situation.LeadSpeed < 0.3f && _speed < 0.5f; }

bool VehicleContext::RearIsClear() const { return !_perception.Rear.Has || _perception.Rear.Distance > roomToBackUp; }

// Too close to steer past a lead that it has tried to pass.
bool VehicleContext::PinnedBehindStoppedLead() const {
    const PerceptionHit& lead = _perception.Forward;
    if (!lead.Has || !_bb.Situation.LeadIsVehicleLike || _bb.Situation.BlockerSpeed >= 0.5f) {
        return false;
    }
    if (lead.Distance < ContactGap) {
        return true;
    }
    if (!lead.Body || !(lead.Body == _lastPassLeadBody)) {
        return false;
    }
    const float room =
        ForwardRoomToClear(LateralGapTo(lead.Body, lead.Point), _lastPassLeadHalfWidth, TurnedFrom(lead.Body));
    return lead.Distance - PassCreepGap < room + 0.3f;
}

bool VehicleContext::LeadWedgedForPass() {
    if (ContactBackupDue()) {
        return true;
    }
    const PerceptionHit& lead = _perception.Forward;
    if (!lead.Has || GraphPassCanStart() || WaitsInNarrowQueue() || !LeadWorthPassing(lead) ||
        GraphQueuedForControl() || OvertakeTicket::IsPassing(lead.OtherVehicleId)) {
        return false;
    }
    if (AllowFreeOvertake && lead.Distance >= FreePassStartGap()) {
        return LaneConnectionAhead(LaneSide::Left) || LaneConnectionAhead(LaneSide::Right);
    }
    return true;
}

void VehicleContext::TickWedge() {
    const ColliderId lead = _perception.Forward.Has ? _perception.Forward.ColliderId : ColliderId::None;
    if (lead != _wedgedLeadId) {
        _wedgedLeadId = lead;
        _wedgedTime = 0;
        _wedgeBackupSpent = false;
    }
    const bool isWedged = AtRestBehindStoppedLead() && RearIsClear() && !WaitsInNarrowQueue() &&
                          (PinnedBehindStoppedLead() || LeadWedgedForPass());
    _wedgedTime = isWedged ? _wedgedTime + TickDelta : 0;
}

bool VehicleContext::BodyNotYetPassed(const Ref<Body>& lead, float halfLength) const {
    if (!lead || !lead->IsActiveAndEnabled() || !_hasSensor) {
        return false;
    }
    const float front = Dot(lead->GetObject().GetPosition() - _sensor->GetRearOrigin(), GetLaneForward()) + halfLength;
    return front > -PassPastClearance && front < PassLeadForgetDistance;
}

bool VehicleContext::GraphPassProgressing() const {
    if (!BodyNotYetPassed(_graphPassLeadBody, _graphPassLeadHalfLen)) {
        return _speed > PassProgressSpeed;
    }
    return _speed - Dot(BodyVelocity(_graphPassLeadBody), GetLaneForward()) > 0.5f;
}

// On its way round a standing lead into the next lane. It finishes that before it thinks of anything else.
bool VehicleContext::PassingStandingLead() const {
    return _bb.Maneuver.Overtaking && !_freeOvertaking && _graphPassLeadBody && !BodyMoving(_graphPassLeadBody) &&
           BodyNotYetPassed(_graphPassLeadBody, _graphPassLeadHalfLen);
}

void VehicleContext::TickGraphPassStall() {
    const double now = Time::GetNow();
    ManeuverState& maneuver = _bb.Maneuver;
    if (maneuver.Overtaking && maneuver.KeepsLane && !_freeOvertaking && GraphPassProgressing()) {
        _passDeadline = std::max(_passDeadline, now + PassAbortTime * 0.5f);
    }
    if (PassingStandingLead()) { // however long that takes
        _graphPassCommitTime = now;
        _graphPassCommitPos = GetPosition();
        OvertakeTicket::Claim(GetVehicleId(), 1);
        return;
    }
    const PerceptionHit& lead = _perception.Forward;
    const double since = now - _graphPassCommitTime;
    if (!maneuver.Overtaking || !_graphPassLeadBody || since < GraphPassStallTime || !lead.Has ||
        !(lead.Body == _graphPassLeadBody) || lead.Distance > StopGap + 3) {
        return;
    }
    const bool hasMoved = Distance(GetPosition(), _graphPassCommitPos) >= GraphPassStallDistance;
    if (hasMoved && since < GraphPassCreepWindow) {
        return;
    }
    _graphPassLeadBody = {};
    maneuver.Overtaking = false;
    maneuver.LaneChanged = false;
    maneuver.LastLaneChangeTime = now;
    _pullOutUntil = 0;
    _passRetryAfter = now + PassRetryDelay;
    OvertakeTicket::Release(GetVehicleId());
    if (AcquireRoute() == NodeStatus::Success && !GetRoute().empty()) {
        AimAtRoute();
    }
}

// The waypoint that it heads for, and the one after it.
void VehicleContext::AimAtRoute() {
    _target = WaypointPos(GetIndex());
    _next = WaypointPos(std::min(GetIndex() + 1, static_cast<int>(GetRoute().size()) - 1));
}

} // namespace ai_vehicles
