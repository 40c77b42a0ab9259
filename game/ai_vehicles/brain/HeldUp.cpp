/*
 * Measures how long the vehicle has stood behind an obstacle or trailed a slow one, and judges
 * whether it is stuck there. The two clocks grow by the tick's length and belong to one collider
 * each, so they must be ticked just once a tick. Their times lie in the shared state, where the
 * free passes read them to decide when waiting has lasted long enough.
 */
#include "game/ai_vehicles/brain/HeldUp.h"

#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/PassGeometry.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

// The tick that brings a new obstacle already counts, so its clock starts at one step and not at
// 0.
void CountUp(float& seconds, ColliderId& counted, ColliderId obstacle, float step) {
    if (counted != obstacle) {
        counted = obstacle;
        seconds = 0;
    }
    seconds += step;
}

} // namespace

void HeldUp::TickStillBlocked() {
    const PerceptionHit& lead = GetLead();
    const float usual =
        _settings.StopGap * (lead.Class == ObstacleClass::Player ? _settings.PedestrianGapFactor : 1.0f);
    // With a usual gap of 3, 5 m to keep behind the lead and 2.5 m to the bumper, it counts as
    // blocked nearer than 6 m.
    const bool isBlocked = lead.Has && _bb.Vehicle.Speed < 0.5f && _bb.Situation.BlockerSpeed < 0.5f &&
                           !OwnVehicle::BodyMoving(lead.Body) &&
                           lead.Distance < std::max(usual, _passes.FindGapBehind(lead) - _bb.Vehicle.BumperAhead) + 3;
    // Not tied to a collider: one tick without an idle lead sets it back to 0.
    _bb.Held.IdleLeadTime =
        isBlocked && _leads.HasIdleLead() && !_leads.IsLeadHeldUp() ? _bb.Held.IdleLeadTime + _bb.TickDelta : 0;
    if (isBlocked) {
        CountUp(_bb.Held.StillBlockedTime, _stillBlockedId, lead.ColliderId, _bb.TickDelta);
    } else {
        _bb.Held.StillBlockedTime = 0;
        _stillBlockedId = ColliderId::None;
    }
}

float HeldUp::HeldFollowRange() const {
    // With a StopGap of 3 and 4 m/s this gives 16 m, unless PassTriggerMax is lower.
    return std::min(_settings.StopGap + 5 + 2 * _bb.Vehicle.Speed, _settings.PassTriggerMax);
}

void HeldUp::TickSlowLead() {
    const PerceptionHit& lead = GetLead();
    // At a cruise speed of 10 and a ratio of 0.6, a lead below 6 m/s is slow.
    const bool isSlow = lead.Has && _bb.Situation.LeadIsVehicleLike && !_leads.MovingOpposite(lead) &&
                        lead.Distance < HeldFollowRange() &&
                        _bb.Situation.LeadSpeed < _bb.Wishes.BaseCruiseSpeed * _settings.HeldOvertakeSpeedRatio;
    if (isSlow) {
        CountUp(_bb.Held.SlowLeadTime, _slowLeadId, lead.ColliderId, _bb.TickDelta);
    } else {
        _bb.Held.SlowLeadTime = 0;
        _slowLeadId = ColliderId::None;
    }
}

bool HeldUp::AtRestBehindStoppedLead() const { return _bb.Situation.LeadSpeed < 0.3f && _bb.Vehicle.Speed < 0.5f; }

// Too close to steer past a lead that it has tried to pass.
bool HeldUp::PinnedBehindStoppedLead() const {
    const PerceptionHit& lead = GetLead();
    if (!lead.Has || !_bb.Situation.LeadIsVehicleLike || _bb.Situation.BlockerSpeed >= 0.5f) {
        return false;
    }
    constexpr float touching = 1.2f; // metres: it creeps no farther
    const bool isStuckInPass =
        _bb.Maneuver.Overtaking && lead.Distance < touching && _bb.Recovery.NoProgressTime > _settings.JamResolveTime;
    // In contact it is pinned, whether or not it has tried to pass.
    if (lead.Distance < ContactGap || isStuckInPass) {
        return true;
    }
    // Farther off, only the lead of the last pass counts.
    if (!lead.Body || !(lead.Body == _bb.Pass.LastLeadBody)) {
        return false;
    }
    const float room = _own.ForwardRoomToClear(_passes.LateralGapTo(lead.Body, lead.Point), _bb.Pass.LastLeadHalfWidth,
                                               _passes.TurnedFrom(lead.Body));
    return lead.Distance - _settings.PassCreepGap < room + 0.3f;
}

} // namespace ai_vehicles
