/*
 * Picks the sideways offset that the vehicle wants, moves the present one a bounded step towards
 * it and shifts the steering target and the point after it by the result. A side for overtaking or
 * giving way sets the goal; without one it is the middle or a resting place near the kept side.
 * The offset has no sign, so EaseSide and EaseOffset belong together, and the side changes only
 * when the offset is about zero. As the shift overwrites Wishes.Target and Wishes.Next, a later
 * write to them would undo it.
 */
#include "game/ai_vehicles/brain/LanePlace.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

namespace {

constexpr float noOffset = 0.01f;

} // namespace

void LanePlace::Reset() {
    // With the check time at 0 the next KeepSideGoal computes afresh. _easeLastTick may stay old,
    // since a tick counts at most 0.2 s.
    _keepGoalCached = 0;
    _keepNextCheck = 0;
}

void LanePlace::TickEasedLateralOffset() {
    const LaneSide side = _bb.FreePass.Overtaking ? _bb.FreePass.Side : _bb.Place.GiveWaySide;
    if ((side != LaneSide::Unknown && side == _bb.Place.EaseSide) || _bb.Place.EaseOffset <= noOffset) {
        _bb.Place.EaseSide = side;
    }
    const double now = Time::GetNow();
    const float step = Clamp(static_cast<float>(now - _easeLastTick), 0.0f, 0.2f);
    _easeLastTick = now;
    const float goal = side != LaneSide::Unknown ? FindManoeuvreOffset(side) : FindWayBack();
    // A full lane offset takes LaneChangeEaseTime: with 3 m and 2 s it moves at 1.5 m/s, so even
    // after a long pause one call shifts it by 0.3 m at most.
    _bb.Place.EaseOffset = engine::MoveTowards(
        _bb.Place.EaseOffset, goal, step * _settings.OvertakeLaneOffset / std::max(0.1f, _settings.LaneChangeEaseTime));
    if (_bb.Place.EaseOffset < noOffset) {
        _bb.Place.EaseSide = LaneSide::Unknown;
        _bb.Place.KeepOnlyEase = false;
    } else {
        ApplyLateralOffset(_bb.Place.EaseSide, _bb.Place.EaseOffset);
    }
}

float LanePlace::FindManoeuvreOffset(LaneSide side) {
    _bb.Place.KeepOnlyEase = false;
    if (side != _bb.Place.EaseSide) {
        return 0; // first back to the middle
    }
    const float goal = _bb.FreePass.Overtaking ? _bb.FreePass.Offset : _settings.OvertakeLaneOffset;
    // A squeeze needs room just for the rest of the shift: with a goal of 1.2 and 0.7 reached, 0.8
    // m of room less a margin of 0.2 is enough for the 0.5 left.
    const bool isFull = _bb.FreePass.Squeezing
                            ? _room.SideRoom(side) - _bb.FreePass.SqueezeMargin < goal - _bb.Place.EaseOffset - 0.01f
                            : _room.SideBlocked(side);
    if (!isFull) {
        return goal;
    }
    // When the side fills up it holds the offset it has. A pass still more than 0.1 short of its
    // goal is given up once and left for a later try; one that is nearly out goes on.
    if (_bb.FreePass.Overtaking && !_bb.FreePass.Aborted && _bb.Place.EaseOffset < goal - 0.1f) {
        _bb.FreePass.Aborted = true;
        _passes.RetryLater();
    }
    return _bb.Place.EaseOffset;
}

float LanePlace::FindWayBack() {
    // The way back is a lane change too: while the other side is taken it stays out at half speed.
    // A mere keep-side offset skips this check.
    if (_bb.Place.EaseOffset > noOffset && _bb.Place.EaseSide != LaneSide::Unknown && !_bb.Place.KeepOnlyEase &&
        _room.SideBlocked(Opposite(_bb.Place.EaseSide))) {
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::LaneChange, _bb.Wishes.DesiredSpeed / 2, "no room to go back in"));
        return _bb.Place.EaseOffset;
    }
    const float goal = KeepSideGoal();
    if (goal <= noOffset || (_bb.Place.EaseSide != _settings.KeepSide && _bb.Place.EaseOffset > noOffset)) {
        return 0;
    }
    _bb.Place.EaseSide = _settings.KeepSide;
    _bb.Place.KeepOnlyEase = goal <= _settings.MaxKeepSideOffset; // from farther away it looks before it comes back
    // With the kept side blocked it may come nearer to the middle, but it goes no farther out.
    return _room.SideBlocked(_settings.KeepSide) ? std::min(_bb.Place.EaseOffset, goal) : goal;
}

void LanePlace::ApplyLateralOffset(LaneSide side, float offset) {
    if (side == LaneSide::Unknown) {
        return;
    }
    float range;
    Vector3 base, way, after;
    if (ShortPassAim(side, range) && _route.RoutePointAhead(range, base, way)) {
        after = base + way * 2;
    } else {
        const int last = static_cast<int>(_route.GetWaypoints().size()) - 1;
        int index = _route.GetIndex();
        while (index < last &&
               Distance(_route.WaypointPos(index), _own.GetPosition()) < _settings.FreePassAimDistance) {
            ++index;
        }
        base = _route.WaypointPos(index);
        after = _route.WaypointPos(std::min(index + 1, last));
        way = Flat(after - base);
        // At the last waypoint both points are the same, so the direction is that from the vehicle
        // to it or, if it is already there, its own heading. Otherwise a zero vector would be
        // normalized.
        if (way.Length() < 0.1f) {
            way = base - _own.GetPosition();
        }
        way = way.Length() < 0.1f ? _own.GetBodyForward() : way.Normalized();
    }
    const Vector3 aside = RightOf(way) * (offset * SignOf(side));
    _bb.Wishes.Target = base + aside;
    _bb.Wishes.Next = after + aside;
}

// Near a standing lead it aims beside it rather than far ahead.
bool LanePlace::ShortPassAim(LaneSide side, float& aimRange) {
    aimRange = _settings.FreePassAimDistance;
    const PerceptionHit& lead = GetLead();
    // Two limits keep the aim from flickering: with PassCloseAim at 6 it latches under 12 m and
    // lets go beyond 15 m; in between it stays as it was.
    if (!_bb.FreePass.LeadStationary || side != _bb.FreePass.Side || !lead.Has || !_passes.IsFreePassLead(lead) ||
        lead.Distance > 2.5f * _settings.PassCloseAim) {
        _passCloseAimLatched = false;
        return false;
    }
    _passCloseAimLatched |= lead.Distance < 2 * _settings.PassCloseAim;
    if (_passCloseAimLatched) {
        aimRange = Clamp(lead.Distance, std::min(_settings.PassCloseAim, _settings.FreePassAimDistance),
                         _settings.FreePassAimDistance);
    }
    return _passCloseAimLatched;
}

float LanePlace::KeepSideGoal() {
    if (!_settings.UseRoadWidth || _settings.KeepSide == LaneSide::Unknown || !_own.HasController()) {
        return 0;
    }
    const double now = Time::GetNow();
    if (now >= _keepNextCheck) {
        _keepNextCheck = now + 0.5;
        _keepGoalCached = ComputeKeepSideGoal();
    }
    // The goal is cached for half a second, but the bend counts on every call, because the route
    // index can move on in between.
    return BendClamped(_keepGoalCached);
}

// It halts at the edge of the asphalt, where others get past, but first it changes into the lane there.
float LanePlace::ComputeHaltGoal() const {
    constexpr float begins = 45.0f, fromEdge = 0.4f, farthest = 2.2f; // metres
    float left, right;
    if (!_route.HasDestination() || _route.OnClosureLeg() || _route.LaneStepAhead() ||
        !_route.IsRouteEndWithin(begins) ||
        !_route.GetQuery()->TryGetHalfWidths(_route.GetWaypoints().back(), left, right)) {
        return 0;
    }
    // With 3.5 m to the edge and a body half width of 1 m the goal is 2.1 m. A narrow road gives
    // 0, and the caller then falls back to its usual goal.
    return Clamp((_settings.KeepSide == LaneSide::Left ? left : right) - _own.BodyHalfWidth() - fromEdge, 0.0f,
                 farthest);
}

// Without a halt ahead it keeps to the side only where those who come the other way share the road.
float LanePlace::ComputeKeepSideGoal() const {
    if (const float halt = ComputeHaltGoal(); halt > 0) {
        return halt;
    }
    const std::vector<int>& route = _route.GetWaypoints();
    const int index = _route.GetIndex();
    float left, right;
    if (index < 0 || index + 1 >= static_cast<int>(route.size()) || !_route.GetQuery() ||
        !_route.TryGetTravelHalfWidths(index, left, right)) {
        return 0;
    }
    const auto here = static_cast<std::size_t>(index);
    // The two waypoints stand in reverse order, to ask whether the road is also driven the other
    // way.
    if (!_route.IsTravelEdge(route[here + 1], route[here]) || _room.HasLaneLinkAhead(_settings.KeepSide, false) ||
        _room.HasLaneLinkAhead(Opposite(_settings.KeepSide), false)) {
        return 0;
    }
    const float half = _settings.KeepSide == LaneSide::Left ? left : right;
    if (half <= 0) {
        return 0;
    }
    const float goal = std::min(half * _settings.KeepSideFraction, _settings.MaxKeepSideOffset);
    const PerceptionHit& lead = GetLead();
    const bool isMeeting = lead.Has && IsVehicleLike(lead.Class) && lead.Distance < _settings.MeetingBoostDistance &&
                           lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, _own.GetBodyForward()) < -0.2f;
    const float own = _own.HasSensor() ? _own.GetSensor()->GetRearHalfWidth() : 1.0f;
    // For oncoming traffic it may go beyond MaxKeepSideOffset: a half width of 3, its own of 1 and
    // a margin of 0.3 give 1.7.
    return isMeeting ? std::max(goal, half - own - _settings.MeetingMargin) : goal;
}

float LanePlace::BendClamped(float goal) const {
    const int index = _route.GetIndex();
    if (goal <= noOffset || index < 1 || index + 1 >= static_cast<int>(_route.GetWaypoints().size())) {
        return goal;
    }
    const Vector3 here = _route.WaypointPos(index);
    const Vector3 in = Flat(here - _route.WaypointPos(index - 1)), out = Flat(_route.WaypointPos(index + 1) - here);
    if (in.Length() < 0.1f || out.Length() < 0.1f) {
        return goal;
    }
    // A bend takes its share away: with a cutoff of 40 degrees, a bend of 10 leaves three
    // quarters, and one of 40 or more leaves nothing.
    return goal * engine::Clamp01(1 - engine::Angle(in, out) / KeepSideBendCutoffDeg);
}

} // namespace ai_vehicles
