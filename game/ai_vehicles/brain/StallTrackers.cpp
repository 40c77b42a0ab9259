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

// The step is added on the tick of a change too: with ticks of 0.02 s a new obstacle starts at
// 0.02, not at 0. The caller's `counted` remembers whose time it is.
void CountUp(float& seconds, ColliderId& counted, ColliderId obstacle, float step) {
    if (counted != obstacle) {
        counted = obstacle;
        seconds = 0;
    }
    seconds += step;
}

} // namespace

void VehicleContext::TickStillBlocked() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const float usual = StopGap * (lead.Class == ObstacleClass::Player ? PedestrianGapFactor : 1.0f);
    // Both must nearly stand. The limit on distance grows with the gap that it would keep behind
    // this lead, measured from its bumper, so one who waits properly far back still counts as
    // blocked.
    const bool isBlocked = lead.Has && _bb.Vehicle.Speed < 0.5f && _bb.Situation.BlockerSpeed < 0.5f &&
                           !BodyMoving(lead.Body) &&
                           lead.Distance < std::max(usual, FindGapBehind(lead) - _bb.Vehicle.BumperAhead) + 3;
    // One tick on which any condition fails sets this back to zero. TightPlaces compares it with
    // 0.5 s where no lane leads by, and with 25 s elsewhere.
    _bb.Held.IdleLeadTime = isBlocked && HasIdleLead() && !IsLeadHeldUp() ? _bb.Held.IdleLeadTime + _bb.TickDelta : 0;
    if (isBlocked) {
        CountUp(_bb.Held.StillBlockedTime, _stillBlockedId, lead.ColliderId, _bb.TickDelta);
    } else {
        _bb.Held.StillBlockedTime = 0;
        _stillBlockedId = ColliderId::None;
    }
}

// Grows by 2 m for each m/s: at 4 m/s it is StopGap + 13, unless PassTriggerMax is less.
float VehicleContext::HeldFollowRange() const { return std::min(StopGap + 5 + 2 * _bb.Vehicle.Speed, PassTriggerMax); }

// A heading near zero length tells nothing and doesn't count. Between unit vectors 0.3 means about
// 73 degrees, so traffic that crosses is included, but one who stands facing it is not.
bool VehicleContext::MovingOpposite(const PerceptionHit& lead) const {
    return _hasController && lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, GetBodyForward()) < 0.3f &&
           _bb.Situation.BlockerSpeed > 1;
}

void VehicleContext::TickSlowLead() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isSlow = lead.Has && _bb.Situation.LeadIsVehicleLike && !MovingOpposite(lead) &&
                        lead.Distance < HeldFollowRange() &&
                        _bb.Situation.LeadSpeed < _bb.Wishes.BaseCruiseSpeed * HeldOvertakeSpeedRatio;
    if (isSlow) {
        CountUp(_bb.Held.SlowLeadTime, _slowLeadId, lead.ColliderId, _bb.TickDelta);
    } else {
        _bb.Held.SlowLeadTime = 0;
        _slowLeadId = ColliderId::None;
    }
}

bool VehicleContext::AtRestBehindStoppedLead() const {
    return _bb.Situation.LeadSpeed < 0.3f && _bb.Vehicle.Speed < 0.5f;
}

bool VehicleContext::RearIsClear() const {
    return !_bb.Perception.Snapshot.Rear.Has || _bb.Perception.Snapshot.Rear.Distance > roomToBackUp;
}

// Too close to steer past a lead that it has tried to pass.
bool VehicleContext::PinnedBehindStoppedLead() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (!lead.Has || !_bb.Situation.LeadIsVehicleLike || _bb.Situation.BlockerSpeed >= 0.5f) {
        return false;
    }
    // This near, his width doesn't matter. Farther off the geometry below is needed, and the
    // stored half width belongs only to the body last noted for a pass, hence the comparison of
    // bodies.
    if (lead.Distance < ContactGap) {
        return true;
    }
    if (!lead.Body || !(lead.Body == _bb.Pass.LastLeadBody)) {
        return false;
    }
    const float room =
        ForwardRoomToClear(LateralGapTo(lead.Body, lead.Point), _bb.Pass.LastLeadHalfWidth, TurnedFrom(lead.Body));
    // With 2 m needed to get clear, it is pinned at less than PassCreepGap + 2.3 m.
    return lead.Distance - PassCreepGap < room + 0.3f;
}

bool VehicleContext::LeadWedgedForPass() {
    // Asked before the lead is looked at, so this is enough even when nothing is seen ahead.
    if (ContactBackupDue()) {
        return true;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (!lead.Has || GraphPassCanStart() || WaitsInNarrowQueue() || !LeadWorthPassing(lead) ||
        GraphQueuedForControl() || OvertakeTicket::IsPassing(lead.OtherVehicleId)) {
        return false;
    }
    // From this gap on, backing up is worth it only for a lane to change into ahead. Nearer than
    // that, it counts without one.
    if (AllowFreeOvertake && lead.Distance >= FreePassStartGap()) {
        return LaneConnectionAhead(LaneSide::Left) || LaneConnectionAhead(LaneSide::Right);
    }
    return true;
}

void VehicleContext::TickWedge() {
    // Losing sight of the lead counts as a change as well. The spent backup is given back only on
    // such a change, not when the clock below falls to zero, so the same lead doesn't earn
    // another.
    const ColliderId lead =
        _bb.Perception.Snapshot.Forward.Has ? _bb.Perception.Snapshot.Forward.ColliderId : ColliderId::None;
    if (lead != _wedgedLeadId) {
        _wedgedLeadId = lead;
        _bb.Held.WedgedTime = 0;
        _bb.Held.WedgeBackupSpent = false;
    }
    const bool isWedged = AtRestBehindStoppedLead() && RearIsClear() && !WaitsInNarrowQueue() &&
                          (PinnedBehindStoppedLead() || LeadWedgedForPass());
    _bb.Held.WedgedTime = isWedged ? _bb.Held.WedgedTime + _bb.TickDelta : 0;
}

bool VehicleContext::BodyNotYetPassed(const Ref<Body>& lead, float halfLength) const {
    if (!lead || !lead->IsActiveAndEnabled() || !_hasSensor) {
        return false;
    }
    // The lead's far end along the lane, seen from its own rear: a centre 4 m behind with a half
    // length of 2.5 gives -1.5, which is passed only if PassPastClearance is 1.5 or less.
    const float front = Dot(lead->GetObject().GetPosition() - _sensor->GetRearOrigin(), GetLaneForward()) + halfLength;
    return front > -PassPastClearance && front < PassLeadForgetDistance;
}

bool VehicleContext::GraphPassProgressing() const {
    if (!BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) {
        return _bb.Vehicle.Speed > PassProgressSpeed;
    }
    // Beside him only the gain on him counts: 10 m/s against his 9.6 is no progress.
    return _bb.Vehicle.Speed - Dot(BodyVelocity(_bb.GraphPass.LeadBody), GetLaneForward()) > 0.5f;
}

// On its way round a standing lead into the next lane. It finishes that before it thinks of anything else.
bool VehicleContext::PassingStandingLead() const {
    return _bb.Maneuver.Overtaking && !_bb.FreePass.Overtaking && _bb.GraphPass.LeadBody &&
           !BodyMoving(_bb.GraphPass.LeadBody) && BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen);
}

void VehicleContext::TickGraphPassStall() {
    const double now = Time::GetNow();
    ManeuverState& maneuver = _bb.Maneuver;
    if (maneuver.Overtaking && maneuver.KeepsLane && !_bb.FreePass.Overtaking && GraphPassProgressing()) {
        // Only ever moves the deadline later, never nearer.
        _bb.Pass.Deadline = std::max(_bb.Pass.Deadline, now + PassAbortTime * 0.5f);
    }
    if (PassingStandingLead()) { // however long that takes
        // Renewed on each such tick, so the stall check below measures time and distance from the
        // moment this state ends.
        _bb.GraphPass.CommitTime = now;
        _bb.GraphPass.CommitPos = GetPosition();
        OvertakeTicket::Claim(GetVehicleId(), 1);
        return;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const double since = now - _bb.GraphPass.CommitTime;
    // It has stalled only if the one right in front is still the one it set out to pass.
    if (!maneuver.Overtaking || !_bb.GraphPass.LeadBody || since < GraphPassStallTime || !lead.Has ||
        !(lead.Body == _bb.GraphPass.LeadBody) || lead.Distance > StopGap + 3) {
        return;
    }
    const bool hasMoved = Distance(GetPosition(), _bb.GraphPass.CommitPos) >= GraphPassStallDistance;
    // Having moved far enough buys time, but only until the creep window ends.
    if (hasMoved && since < GraphPassCreepWindow) {
        return;
    }
    // From here the pass is given up: state, ticket and retry time are settled before a new route
    // is asked for.
    _bb.GraphPass.LeadBody = {};
    maneuver.Overtaking = false;
    maneuver.LaneChanged = false;
    maneuver.LastLaneChangeTime = now;
    _bb.Pass.PullOutUntil = 0;
    _bb.Pass.RetryAfter = now + PassRetryDelay;
    OvertakeTicket::Release(GetVehicleId());
    // AimAtRoute needs at least one waypoint: with none, its last index would be -1.
    if (AcquireRoute() == NodeStatus::Success && !GetRoute().empty()) {
        AimAtRoute();
    }
}

// The waypoint that it heads for, and the one after it.
void VehicleContext::AimAtRoute() {
    _bb.Wishes.Target = WaypointPos(GetIndex());
    // At the last waypoint both are the same place: of 5, index 4 gives 4 again.
    _bb.Wishes.Next = WaypointPos(std::min(GetIndex() + 1, static_cast<int>(GetRoute().size()) - 1));
}

} // namespace ai_vehicles
