// Whether a change of lane is safe, the changes that the route asks for, and room for the player who hoots.

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float usualBrakes = 4.905f;   // m/s², of who is no AI vehicle
constexpr float trappedAfter = 8.0f;    // seconds behind somebody who just stands in a junction
constexpr float slowPullOut = 3.0f;     // m/s
constexpr float slowPullOutTime = 6.0f; // seconds that it takes then

} // namespace

bool VehicleContext::LaneChangeAllowedHere() const {
    if (IsAtJunction()) {
        return _bb.Control.CurrentBox && _bb.Held.StillBlockedTime > trappedAfter && HasIdleLead(); // it has to get out
    }
    if (HasIdleLead()) {
        return true; // else nobody would ever get round him
    }
    const std::vector<int>& route = GetRoute();
    const int index = std::max(0, GetIndex()), end = std::min(static_cast<int>(route.size()), index + 2);
    // Looks at the present waypoint and the next one. The inner min keeps the range valid when the
    // index is past the end of the route: it is then empty, and the change is allowed.
    return std::none_of(route.begin() + std::min(index, end), route.begin() + end,
                        [](int waypoint) { return HasControlAt(waypoint); });
}

// The slower it is, the less space it asks for behind: 5 m when it stands, MergeBackClearance at 8
// m/s.
float VehicleContext::PullOutClearance() const {
    return engine::Lerp(5.0f, MergeBackClearance, _bb.Vehicle.Speed * 0.125f);
}

// It stands, or will have braked for somebody who does before it is in the next lane.
bool VehicleContext::PullsOutSlowly() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return _bb.Vehicle.Speed < slowPullOut ||
           (HasStandingLead() && lead.Distance < BrakeNoticeDistance(FindGapBehind(lead)));
}

bool VehicleContext::RearApproachSafe(LaneSide side, float offset, bool predict) const {
    if (!_hasController || !_hasSensor) {
        return true;
    }
    float entrySpeed;
    // Looks ahead first: the one in front in the next lane must be fit to follow, and the speed
    // for that is what those behind are measured against.
    if (!AdjacentLeadFollowable(side, entrySpeed)) {
        return false;
    }
    const bool isSlow = PullsOutSlowly();
    const float seconds = isSlow ? slowPullOutTime : MinRearTTC;
    // From a standstill it is in the other lane for long at low speed, so those behind are judged
    // against 3 m/s at most and over 6 seconds.
    entrySpeed = isSlow ? std::min(entrySpeed, slowPullOut) : entrySpeed;
    const float shift = (offset < 0 ? OvertakeLaneOffset : offset) * SignOf(side);
    const Vector3 from = _sensor->GetRearOrigin() + GetBodyRight() * shift, back = -GetBodyForward();
    // Far enough to see somebody who comes up 20 m/s faster for the whole time: 120 m when it
    // pulls out slowly.
    const float range = std::max(RearCheckDistance, 20 * seconds);
    engine::Hit hit;
    const bool mayBeThere = isSlow || NeighbourNear(from + back * (range / 2), range / 2); // it knows none so far away
    if (mayBeThere && SweepForVehicle(from, back, range, {}, hit, true)) {
        const float closing = Dot(BodyVelocity(hit.body), GetBodyForward()) - entrySpeed;
        const Ref<PhysicsVehicleController> other = hit.body->GetComponent<PhysicsVehicleController>();
        const float braking = 0.6f * (other ? other->GetBrakeDecelMS2() : usualBrakes);
        // Somebody at 13 m/s closes at 10 on a slow entry: 50 m behind he is there in 5 s, less
        // than 6, so it waits. Even with enough time he needs the distance to brake, at 0.6 of
        // what his brakes can do. Who closes at 0.5 m/s or less doesn't count, which also keeps
        // the division away from zero.
        if (closing > 0.5f && (hit.distance / closing < seconds || hit.distance < BrakeGap(closing, braking))) {
            return false;
        }
    }
    return !predict || PredictedLaneEntryClear(side, offset);
}

// Complements RearApproachSafe, which weighs closing speeds: here the space beside the vehicle
// must be empty and nobody may be moving within the distance behind it. A negative offset means
// OvertakeLaneOffset, and a distance of 0 or less means MergeBackClearance.
bool VehicleContext::LaneClearBehind(LaneSide side, float distance, float offset, const Ref<Body>& ignored) const {
    if (!_hasController || !_hasSensor || side == LaneSide::Unknown) {
        return true;
    }
    const float range = distance <= 0 ? MergeBackClearance : distance;
    const float shift = (offset < 0 ? OvertakeLaneOffset : offset) * SignOf(side);
    const Vector3 from = _sensor->GetRearOrigin() + GetBodyRight() * shift, forward = GetBodyForward();
    // The 3 m more are for the box below, which reaches 1.4 + 1.5 = 2.9 m ahead of the rear;
    // without them somebody right beside could be missed.
    if (!NeighbourNear(from - forward * (range / 2), range / 2 + 3)) {
        return true;
    }
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    const Vector3 half{_sensor->GetRearHalfWidth(), profile.rearHalfHeight, 1.5f};
    const std::size_t count =
        engine::Physics::OverlapBox(from + forward * 1.4f, half, GetBodyRotation(), _laneOverlapHits,
                                    {.layers = profile.vehicleMask | profile.playerMask, .ignored = _body});
    // The hit buffer is reused between calls, so just its first count entries belong to this one.
    const bool isBeside =
        std::any_of(_laneOverlapHits.begin(), _laneOverlapHits.begin() + count, [&](const auto& each) {
            const Ref<Body> body = each->GetBody();
            return body && !PartOf(body, _body) && !PartOf(body, ignored);
        });
    engine::Hit hit;
    // Somebody who stands behind in that lane is no hindrance, since he doesn't come closer.
    return !isBeside && (!SweepForVehicle(from, -forward, range, ignored, hit, true) || !BodyMoving(hit.body));
}

// LaneSteps is keyed by the waypoint on which a change lands. With the index at 10 and a lookahead
// of 4 it searches 11 to 14; a step at 13 starts the indicating but gives Failure until the index
// is 12.
NodeStatus VehicleContext::LaneStepDue() {
    const std::vector<int>& route = GetRoute();
    const RouteState& plan = _bb.Route;
    ManeuverState& maneuver = _bb.Maneuver;
    const int next = GetIndex() + 1;
    if (HasDestination() && !plan.LaneSteps.empty() && next > 0) {
        const int end = std::min(static_cast<int>(route.size()), next + std::max(1, LaneStepArmLookahead));
        for (int i = next; i < end; ++i) {
            const auto step = plan.LaneSteps.find(route[static_cast<std::size_t>(i)]);
            if (step == plan.LaneSteps.end()) {
                continue;
            }
            // Sets the time once for a step; if it were set on each tick, the indicating would
            // never be over.
            if (maneuver.RouteLaneSide != step->second) {
                maneuver.RouteLaneSide = step->second;
                maneuver.RouteIndicateUntil = Time::GetNow() + LaneChangeIndicateTime;
            }
            return i == next ? NodeStatus::Success : NodeStatus::Failure;
        }
    }
    DisarmLaneStep();
    return NodeStatus::Failure;
}

void VehicleContext::DisarmLaneStep() {
    _bb.Maneuver.RouteLaneSide = LaneSide::Unknown;
    _bb.Maneuver.RouteIndicateUntil = 0;
}

// Needs a Success from LaneStepDue for the present index: the next waypoint must exist and have an
// entry, or at() throws.
NodeStatus VehicleContext::CommitLaneStep() {
    RouteState& plan = _bb.Route;
    const auto index = static_cast<std::size_t>(GetIndex());
    const int left = plan.Waypoints[index], landing = plan.Waypoints[index + 1];
    const LaneSide side = plan.LaneSteps.at(landing);
    const double now = Time::GetNow();
    if (now < _bb.Maneuver.RouteIndicateUntil || _bb.FreePass.Overtaking || now < _laneStepRetryAt) {
        return NodeStatus::Failure;
    }
    if (LaneChangeAllowedHere() && !SideBlocked(side) && RearApproachSafe(side, -1, true) &&
        LaneClearBehind(side, PullOutClearance(), -1, {})) {
        Vector3 place;
        if (!_hasController || !_query || !_query->TryGetWaypointPosition(landing, place) || AheadOf(landing) <= 0) {
            return NodeStatus::Failure;
        }
        if (!HopPathBlocked(place) && !EarlyHopCornerHits(place)) {
            // The step is erased and disarmed together with the move, so that the next one, even
            // to the same side, gets its own indicating time. The event comes last, when the state
            // is complete, and names the waypoint that was left.
            SetIndex(GetIndex() + 1);
            plan.LaneSteps.erase(landing);
            DisarmLaneStep();
            _bb.Maneuver.LaneChanged = true;
            _bb.Maneuver.LastLaneChangeTime = now;
            RaiseWaypointReached(left);
            return NodeStatus::Success;
        }
    }
    // After a refusal it pauses, so that the sweeps and overlap tests don't run on every tick.
    _laneStepRetryAt = now + LaneStepRetryInterval;
    return NodeStatus::Failure;
}

bool VehicleContext::HornSideSafe(LaneSide side) const {
    return !SideBlocked(side) && HasLaneLinkAhead(side, false) && RearApproachSafe(side, -1, true) &&
           LaneClearBehind(side, PullOutClearance(), -1, {});
}

NodeStatus VehicleContext::GiveWayForPlayer() {
    if (_bb.FreePass.Overtaking || _bb.Maneuver.Overtaking) {
        _bb.Place.GiveWaySide = LaneSide::Unknown;
    } else if (_bb.Perception.Snapshot.NeedToGiveWayForPlayer && !_bb.Closure.SlowActive) { // else into the cones
        MakeWayForPlayer();
    } else if (_bb.Place.GiveWaySide != LaneSide::Unknown) {
        // It goes back when the time is up, or sooner at cones, near a junction or where the lane
        // beside ends, but not while its old place is taken.
        const bool wantsBack = _bb.Closure.SlowActive || Time::GetNow() >= _giveWayReturnAt ||
                               !LaneChangeAllowedHere() || !HasLaneLinkAhead(_bb.Place.GiveWaySide, true);
        if (wantsBack && !SideBlocked(Opposite(_bb.Place.GiveWaySide))) {
            _bb.Place.GiveWaySide = LaneSide::Unknown;
        }
    }
    // Comes after the choice of side, so that the new side counts in this same tick.
    TickEasedLateralOffset();
    return NodeStatus::Success;
}

void VehicleContext::MakeWayForPlayer() {
    for (const LaneSide side : {Opposite(OvertakeSide), OvertakeSide}) {
        // The first side that passes is kept, and it is not tested again while he goes on hooting.
        if (_bb.Place.GiveWaySide == LaneSide::Unknown && HornSideSafe(side)) {
            _bb.Place.GiveWaySide = side;
        }
    }
    if (_bb.Place.GiveWaySide != LaneSide::Unknown) {
        // Pushed on with each call, so the delay runs from the last time that he wanted to pass.
        _giveWayReturnAt = Time::GetNow() + GiveWayReturnDelay;
        if (_hasController) {
            _controller->SetBlinker(_bb.Place.GiveWaySide == LaneSide::Left ? BlinkerState::Left : BlinkerState::Right);
        }
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::LaneChange, 0.7f * _bb.Wishes.DesiredSpeed, "makes way"));
        return;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const float clear = std::max(HornBoostClearAhead, BrakeNoticeDistance(StopGap));
    // With no side to go to, it drives faster instead, if the road ahead is clear. At a ratio of
    // 1.2 a wish of 10 m/s becomes 12, or 11 if that is the speed limit cap.
    if (_hasController && HornBoostRatio > 1 && (!lead.Has || lead.Distance > clear)) {
        _bb.Wishes.DesiredSpeed = std::min(
            {HornBoostRatio * _bb.Wishes.DesiredSpeed, _controller->GetTopSpeedMS(), _bb.Wishes.SpeedLimitCapMS});
    }
}

} // namespace ai_vehicles
