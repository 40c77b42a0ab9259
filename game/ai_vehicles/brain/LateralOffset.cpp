// Where in or beside its lane the vehicle drives: one offset from the lane's middle, which eases in and out.

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

namespace {

// Metres: an offset up to this counts as the middle of the lane, where the side may change.
constexpr float noOffset = 0.01f;
constexpr float laneWidth = 3.5f;
constexpr float lanePlaces = 12.0f; // metres between them at most

// For each waypoint the one beside it in the next lane. Shared by all drivers, for as long as the road graph stays.
class LevelLanes {
public:
    int Find(const traffic::IPathQueryService& roads, int waypoint, LaneSide side) {
        if (_version != roads.GetGraphVersion()) {
            _version = roads.GetGraphVersion();
            _lanes.clear();
        }
        // The entry is made before the search, and a failed search leaves noWaypoint in it, so a
        // place without a neighbour is searched only once per graph version.
        const auto [lane, isNew] = _lanes.try_emplace({waypoint, side}, noWaypoint);
        if (isNew) {
            lane->second = Search(roads, waypoint, side);
        }
        return lane->second;
    }

private:
    static int Search(const traffic::IPathQueryService& roads, int waypoint, LaneSide side) {
        const traffic::RuntimeWaypoint* own = roads.TryGetWaypoint(waypoint);
        if (!own) {
            return noWaypoint;
        }
        const Vector3 forward = own->GetForward(), right = RightOf(forward);
        const Vector3 place = own->worldPosition + right * (laneWidth * SignOf(side));
        std::vector<int> near;
        roads.GetWaypointsInRadius(place, lanePlaces, near, {.typeMask = own->waypointType});
        int found = noWaypoint;
        float nearest = engine::infinity;
        for (const int each : near) {
            const traffic::RuntimeWaypoint& other = *roads.TryGetWaypoint(each);
            const Vector3 way = other.worldPosition - place;
            // The sideways limit of 1 m keeps out the lane after next, while along the road a
            // waypoint may lie much farther from the place, since the lanes needn't have theirs
            // level with each other.
            if (Dot(other.GetForward(), forward) > 0.98f && std::abs(Dot(way, right)) < 1 && way.Length() < nearest) {
                nearest = way.Length();
                found = each;
            }
        }
        return found;
    }

    int _version = -1;
    std::map<std::pair<int, LaneSide>, int> _lanes;
};

LevelLanes levelLanes;

// For each waypoint the one beside it in the other half of the road, where nothing lies between both. Shared like those
// above.
class OncomingHalves {
public:
    // The default values stand for no other half: width 0 then means that there is nothing to
    // borrow.
    struct Half {
        int waypoint = noWaypoint;
        float width = 0.0f; // metres
    };

    Half Find(const traffic::IPathQueryService& roads, int waypoint) {
        if (_version != roads.GetGraphVersion()) {
            _version = roads.GetGraphVersion();
            _halves.clear();
        }
        const auto [half, isNew] = _halves.try_emplace(waypoint);
        if (isNew) {
            half->second = Search(roads, waypoint);
        }
        return half->second;
    }

private:
    static Half Search(const traffic::IPathQueryService& roads, int waypoint) {
        constexpr float gap = 0.3f; // metres between both halves: more is a median
        const traffic::RuntimeWaypoint* own = roads.TryGetWaypoint(waypoint);
        // Without a width to the right the edge between both halves can't be placed, so nothing is
        // searched.
        if (!own || own->halfWidthRight <= 0) {
            return {};
        }
        const Vector3 forward = own->GetForward(), right = RightOf(forward);
        const Vector3 place = own->worldPosition + right * (2 * own->halfWidthRight);
        std::vector<int> near;
        roads.GetWaypointsInRadius(place, lanePlaces, near, {.typeMask = own->waypointType});
        Half half;
        float nearest = engine::infinity;
        for (const int each : near) {
            const traffic::RuntimeWaypoint& other = *roads.TryGetWaypoint(each);
            const Vector3 way = other.worldPosition - own->worldPosition;
            // What is left between the facing edges. Both are right edges, as the two lanes look
            // in opposite directions. Middles 3.2 m apart with half widths of 1.5 m leave 0.2 and
            // pass; 3.5 m apart leave 0.5 and fail. Negative values, where the halves overlap, are
            // held to the same limit.
            const float between = Dot(way, right) - own->halfWidthRight - other.halfWidthRight;
            if (Dot(other.GetForward(), forward) < -0.95f && std::abs(between) < gap && way.Length() < nearest) {
                nearest = way.Length();
                half = {each, other.halfWidthRight + other.halfWidthLeft};
            }
        }
        return half;
    }

    int _version = -1;
    std::map<int, Half> _halves;
};

OncomingHalves oncomingHalves;

} // namespace

// Whatever isn't Left is answered for the right, Unknown too, so callers have to settle the side
// first.
bool VehicleContext::SideBlocked(LaneSide side) const {
    return side == LaneSide::Left ? _bb.Perception.Snapshot.LeftBlocked() : _bb.Perception.Snapshot.RightBlocked();
}

// Metres free at that side, no more than the sensor's side length even if the snapshot says more.
// Without a sensor there is no room at all, which makes a squeeze count as full.
float VehicleContext::SideRoom(LaneSide side) const {
    if (!_hasSensor) {
        return 0;
    }
    return std::min(side == LaneSide::Left ? _bb.Perception.Snapshot.LeftDistance
                                           : _bb.Perception.Snapshot.RightDistance,
                    _sensor->GetProfile().sideLength);
}

// Moves the offset one step towards its goal and then shifts the aim by it. The offset itself has
// no sign; EaseSide says to which side it goes. An overtaking comes before giving way, and with
// neither the vehicle goes back to the middle or to its place at the keep side.
void VehicleContext::TickEasedLateralOffset() {
    const LaneSide side = _bb.FreePass.Overtaking ? _bb.FreePass.Side : _bb.Place.GiveWaySide;
    // A new side is taken over only in the middle. With 1 m to the left and a wish for the right,
    // EaseSide stays Left until the offset has shrunk to nothing; else the aim would jump by 2 m
    // across the lane.
    if ((side != LaneSide::Unknown && side == _bb.Place.EaseSide) || _bb.Place.EaseOffset <= noOffset) {
        _bb.Place.EaseSide = side;
    }
    const double now = Time::GetNow();
    // After a pause of 3 s only 0.2 s count, so the offset can't leap after a stall or on the
    // first tick.
    const float step = Clamp(static_cast<float>(now - _easeLastTick), 0.0f, 0.2f);
    _easeLastTick = now;
    const float goal = side != LaneSide::Unknown ? FindManoeuvreOffset(side) : FindWayBack();
    // At this rate a whole OvertakeLaneOffset takes LaneChangeEaseTime seconds; the lower bound of
    // 0.1 keeps a zero setting from dividing by zero.
    _bb.Place.EaseOffset =
        engine::MoveTowards(_bb.Place.EaseOffset, goal, step * OvertakeLaneOffset / std::max(0.1f, LaneChangeEaseTime));
    // Back in the middle the side is forgotten and the wished target stays as it was before this
    // call.
    if (_bb.Place.EaseOffset < noOffset) {
        _bb.Place.EaseSide = LaneSide::Unknown;
        _bb.Place.KeepOnlyEase = false;
    } else {
        ApplyLateralOffset(_bb.Place.EaseSide, _bb.Place.EaseOffset);
    }
}

// The offset to ease towards while overtaking or giving way. When the side is full it returns the
// offset already reached, so the vehicle holds its place instead of going farther out.
float VehicleContext::FindManoeuvreOffset(LaneSide side) {
    _bb.Place.KeepOnlyEase = false;
    if (side != _bb.Place.EaseSide) {
        return 0; // first back to the middle
    }
    const float goal = _bb.FreePass.Overtaking ? _bb.FreePass.Offset : OvertakeLaneOffset;
    // Squeezing compares the free room with the way still to go. With a margin of 0.3 m, 1 m of
    // room leaves 0.7: enough to get from 0.9 to a goal of 1.5, but not from 0.5. Otherwise the
    // sensor's plain blocked flag decides.
    const bool isFull = _bb.FreePass.Squeezing
                            ? SideRoom(side) - _bb.FreePass.SqueezeMargin < goal - _bb.Place.EaseOffset - 0.01f
                            : SideBlocked(side);
    if (!isFull) {
        return goal;
    }
    // Within 0.1 m of the goal the pull-out is as good as done and a full side no longer aborts
    // it. The Aborted flag also keeps RetryAfter from being pushed on with each tick.
    if (_bb.FreePass.Overtaking && !_bb.FreePass.Aborted && _bb.Place.EaseOffset < goal - 0.1f) {
        _bb.FreePass.Aborted = true;
        _bb.Pass.RetryAfter = Time::GetNow() + PassRetryDelay;
    }
    return _bb.Place.EaseOffset;
}

// The goal when no manoeuvre is on. If somebody is on the side it would return to, it stays out
// and asks for half its wished speed. KeepOnlyEase skips that look, since such a small offset lies
// within the own lane's keeping to one side.
float VehicleContext::FindWayBack() {
    if (_bb.Place.EaseOffset > noOffset && _bb.Place.EaseSide != LaneSide::Unknown && !_bb.Place.KeepOnlyEase &&
        SideBlocked(Opposite(_bb.Place.EaseSide))) {
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::LaneChange, _bb.Wishes.DesiredSpeed / 2, "no room to go back in"));
        return _bb.Place.EaseOffset;
    }
    const float goal = KeepSideGoal();
    // Nothing to keep to, or still out on the other side: the middle comes first, and only from
    // there does it move to KeepSide.
    if (goal <= noOffset || (_bb.Place.EaseSide != KeepSide && _bb.Place.EaseOffset > noOffset)) {
        return 0;
    }
    // The tick has set the side to Unknown in the middle, so it has to be named here before the
    // offset can grow again.
    _bb.Place.EaseSide = KeepSide;
    _bb.Place.KeepOnlyEase = goal <= MaxKeepSideOffset; // from farther away it looks before it comes back
    // Beside an obstacle it may come back but not go farther out: with a goal of 0.7 an offset of
    // 0.4 stays, and one of 0.9 shrinks to 0.7.
    return SideBlocked(KeepSide) ? std::min(_bb.Place.EaseOffset, goal) : goal;
}

// Turns side and offset into the two points to steer for. It writes them anew from the route, so
// the shift doesn't add up from tick to tick.
void VehicleContext::ApplyLateralOffset(LaneSide side, float offset) {
    if (side == LaneSide::Unknown) {
        return;
    }
    float range;
    Vector3 base, way, after;
    if (ShortPassAim(side, range) && RoutePointAhead(range, base, way)) {
        after = base + way * 2;
    } else {
        const int last = static_cast<int>(GetRoute().size()) - 1;
        int index = GetIndex();
        // The first waypoint from the current one on that is far enough away, or the last of the
        // route if none is.
        while (index < last && Distance(WaypointPos(index), GetPosition()) < FreePassAimDistance) {
            ++index;
        }
        base = WaypointPos(index);
        after = WaypointPos(std::min(index + 1, last));
        way = Flat(after - base);
        // On the last waypoint both points are the same and give no direction. Then the way from
        // the vehicle to it serves, and if it already stands there, the way it looks.
        if (way.Length() < 0.1f) {
            way = base - GetPosition();
        }
        way = way.Length() < 0.1f ? GetBodyForward() : way.Normalized();
    }
    // Both points get the same shift, so the line between them stays parallel to the route.
    const Vector3 aside = RightOf(way) * (offset * SignOf(side));
    _bb.Wishes.Target = base + aside;
    _bb.Wishes.Next = after + aside;
}

// Near a standing lead it aims beside it rather than far ahead.
bool VehicleContext::ShortPassAim(LaneSide side, float& aimRange) {
    aimRange = FreePassAimDistance;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (!_bb.FreePass.LeadStationary || side != _bb.FreePass.Side || !lead.Has || !IsFreePassLead(lead) ||
        lead.Distance > 2.5f * PassCloseAim) {
        _passCloseAimLatched = false;
        return false;
    }
    _passCloseAimLatched |= lead.Distance < 2 * PassCloseAim;
    if (_passCloseAimLatched) {
        // The inner minimum keeps the lower bound from exceeding the upper one, should
        // PassCloseAim be the larger setting.
        aimRange = Clamp(lead.Distance, std::min(PassCloseAim, FreePassAimDistance), FreePassAimDistance);
    }
    return _passCloseAimLatched;
}

float VehicleContext::KeepSideGoal() {
    if (!UseRoadWidth || KeepSide == LaneSide::Unknown || !_hasController) {
        return 0;
    }
    const double now = Time::GetNow();
    // The costly part runs twice a second at most; the bend is applied at each call, as the
    // current waypoint may change in between.
    if (now >= _keepNextCheck) {
        _keepNextCheck = now + 0.5;
        _keepGoalCached = ComputeKeepSideGoal();
    }
    return BendClamped(_keepGoalCached);
}

// Whoever halts somewhere does so at the edge of the asphalt, where others get past, once he is in the lane there.
float VehicleContext::ComputeHaltGoal() const {
    constexpr float begins = 45.0f, fromEdge = 0.4f, farthest = 2.2f; // metres
    float left, right;
    if (!HasDestination() || OnClosureLeg() || LaneStepAhead() || !IsRouteEndWithin(begins) ||
        !_query->TryGetHalfWidths(GetRoute().back(), left, right)) {
        return 0;
    }
    return Clamp((KeepSide == LaneSide::Left ? left : right) - BodyHalfWidth() - fromEdge, 0.0f, farthest);
}

// Else only where both ways share one road.
float VehicleContext::ComputeKeepSideGoal() const {
    if (const float halt = ComputeHaltGoal(); halt > 0) {
        return halt;
    }
    const std::vector<int>& route = GetRoute();
    const int index = GetIndex();
    float left, right;
    if (index < 0 || index + 1 >= static_cast<int>(route.size()) || !_query ||
        !TryGetTravelHalfWidths(index, left, right)) {
        return 0;
    }
    const auto here = static_cast<std::size_t>(index);
    // An edge back from the next waypoint shows that the same line is driven both ways. A lane
    // linked on either side, even a closed one, rules out keeping aside.
    if (!HasBackEdge(route[here + 1], route[here]) || HasLaneLinkAhead(KeepSide, false) ||
        HasLaneLinkAhead(Opposite(KeepSide), false)) {
        return 0;
    }
    const float half = KeepSide == LaneSide::Left ? left : right;
    if (half <= 0) {
        return 0;
    }
    const float goal = std::min(half * KeepSideFraction, MaxKeepSideOffset);
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    // Someone comes the other way: the heading has to be long enough to mean a direction, and
    // point at least slightly against its own.
    const bool isMeeting = lead.Has && IsVehicleLike(lead.Class) && lead.Distance < MeetingBoostDistance &&
                           lead.Heading.SquareLength() > 0.1f && Dot(lead.Heading, GetBodyForward()) < -0.2f;
    const float own = _hasSensor ? _sensor->GetRearHalfWidth() : 1.0f;
    // When meeting, it goes as far out as the edge allows: half 3, own 1 and a margin of 0.3 give
    // 1.7. This may exceed MaxKeepSideOffset, and the vehicle then looks before it comes back.
    return isMeeting ? std::max(goal, half - own - MeetingMargin) : goal;
}

// Shrinks the offset in proportion to the bend at the current waypoint: with a cutoff of 45
// degrees, a bend of 15 leaves two thirds and one of 45 or more leaves none. Without a waypoint
// before and after there is no bend to measure, and the goal stays.
float VehicleContext::BendClamped(float goal) const {
    const int index = GetIndex();
    if (goal <= noOffset || index < 1 || index + 1 >= static_cast<int>(GetRoute().size())) {
        return goal;
    }
    const Vector3 here = WaypointPos(index);
    const Vector3 in = Flat(here - WaypointPos(index - 1)), out = Flat(WaypointPos(index + 1) - here);
    if (in.Length() < 0.1f || out.Length() < 0.1f) {
        return goal;
    }
    return goal * engine::Clamp01(1 - engine::Angle(in, out) / KeepSideBendCutoffDeg);
}

// The graph stores its widths as seen along its own edge. Whoever drives against that edge has
// them the other way round, so they are swapped here. On false both are 0.
bool VehicleContext::TryGetTravelHalfWidths(int index, float& left, float& right) const {
    left = right = 0;
    const std::vector<int>& route = GetRoute();
    if (!_query || index < 0 || index >= static_cast<int>(route.size())) {
        return false;
    }
    const int waypoint = route[static_cast<std::size_t>(index)];
    float graphLeft, graphRight;
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(waypoint);
    if (!edges || !_query->TryGetHalfWidths(waypoint, graphLeft, graphRight)) {
        return false;
    }
    // Only an edge laid down in its own direction tells which side the graph calls left, so
    // reversed and merged ones are passed over.
    const auto edge = std::find_if(edges->begin(), edges->end(), [](const traffic::RuntimeWaypointEdge& each) {
        return !each.isSynthesizedReverse && !each.isMergedExternalEdge;
    });
    Vector3 onward;
    if (edge == edges->end() || !_query->TryGetWaypointPosition(edge->toGlobalId, onward)) {
        return false;
    }
    const Vector3 here = WaypointPos(index);
    const bool isLast = index + 1 == static_cast<int>(route.size());
    // The last waypoint has no leg onward, so the one that leads to it counts, and on a route of a
    // single waypoint the body's direction.
    const Vector3 travel = Flat(!isLast     ? WaypointPos(index + 1) - here
                                : index > 0 ? here - WaypointPos(index - 1)
                                            : GetBodyForward());
    const Vector3 graph = Flat(onward - here);
    if (travel.Length() < 0.1f || graph.Length() < 0.1f) {
        return false;
    }
    const float agreement = Dot(travel.Normalized(), graph.Normalized());
    // At more than about 72 degrees between both directions, left and right can't be told apart
    // with any certainty.
    if (std::abs(agreement) <= 0.3f) {
        return false;
    }
    left = agreement > 0 ? graphLeft : graphRight;
    right = agreement > 0 ? graphRight : graphLeft;
    return true;
}

bool VehicleContext::HasBackEdge(int from, int to) const {
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query ? _query->TryGetEdges(from) : nullptr;
    return edges && std::any_of(edges->begin(), edges->end(),
                                [&](const traffic::RuntimeWaypointEdge& edge) { return edge.toGlobalId == to; });
}

// Whether a place in the next lane lies ahead beside one of the coming waypoints. With committable
// it must also be open and as far off as a lane change needs at this speed; without it, any place
// ahead counts.
bool VehicleContext::HasLaneLinkAhead(LaneSide side, bool committable) const {
    const int index = GetIndex();
    if (side == LaneSide::Unknown || !_hasController || !_query || index < 0) {
        return false;
    }
    const std::vector<int>& route = GetRoute();
    const float least = committable ? std::max(6.0f, _bb.Vehicle.Speed * LaneAnchorLeadTime) : 0.0f;
    const int end = std::min(static_cast<int>(route.size()), index + std::max(1, OvertakePassWaypoints));
    for (int i = index; i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        int beside;
        if (AheadOf(waypoint) <= 0 || !TryGetLaneBeside(waypoint, side, beside)) {
            continue;
        }
        const float ahead = AheadOf(beside);
        if (ahead > 0 && ahead >= least && !(committable && NodeClosed(beside))) {
            return true;
        }
    }
    return false;
}

// The place beside a waypoint in the next lane. Links between lanes lead farther on, and before junctions there are
// none: who stands there behind somebody who doesn't move may change all the same.
bool VehicleContext::TryGetLaneBeside(int waypoint, LaneSide side, int& beside) const {
    const bool isLinked = _query->TryGetAdjacentLaneWaypoint(waypoint, side, beside);
    if (!isLinked && !HasIdleLead()) {
        return false;
    }
    const int level = levelLanes.Find(*_query, waypoint, side);
    if (level != noWaypoint) {
        beside = level;
    }
    return isLinked || level != noWaypoint;
}

bool VehicleContext::HasLevelLaneAhead(LaneSide side) const {
    const std::vector<int>& route = GetRoute();
    const int first = std::max(0, GetIndex());
    const int end = std::min(static_cast<int>(route.size()), first + std::max(1, OvertakePassWaypoints));
    // The range mustn't run backwards: with 5 waypoints and an index of 7, both ends become 5 and
    // the answer is false.
    return _query && std::any_of(route.begin() + std::min(first, end), route.begin() + end,
                                 [&](int waypoint) { return levelLanes.Find(*_query, waypoint, side) != noWaypoint; });
}

// Of the asphalt there that belongs to those who come the other way.
float VehicleContext::GetOncomingWidth(int index, LaneSide side) const {
    const bool isOnRoute = index >= 0 && index < static_cast<int>(GetRoute().size());
    return isOnRoute && _query && side == OvertakeSide
               ? oncomingHalves.Find(*_query, GetRoute()[static_cast<std::size_t>(index)]).width
               : 0.0f;
}

// Follows the route for the given metres from where the vehicle is beside it. On false, point is
// the vehicle's own place and direction the way it looks, so callers can tell the cases apart only
// by the result.
bool VehicleContext::RoutePointAhead(float distance, Vector3& point, Vector3& direction) const {
    point = GetPosition();
    direction = _hasController ? GetBodyForward() : Vector3::Forward();
    const int size = static_cast<int>(GetRoute().size());
    // Starts with the leg that leads to the current waypoint, since the vehicle is usually still
    // on it.
    int i = std::max(0, GetIndex() - 1);
    if (size <= 1 || GetIndex() < 0 || GetIndex() >= size || i + 1 >= size) {
        return false;
    }
    Vector3 from = WaypointPos(i), leg = Flat(WaypointPos(i + 1) - from);
    if (leg.Length() < 0.01f) {
        return false;
    }
    direction = leg.Normalized();
    // A route that begins in the next lane begins some way ahead.
    const float begun = Clamp(Dot(point - from, direction), GetIndex() == 0 ? -engine::infinity : 0.0f, leg.Length());
    float left = distance + begun;
    while (left > leg.Length()) {
        left -= leg.Length();
        from = WaypointPos(++i);
        // Behind the last waypoint the leg is empty, so a longer distance ends on that waypoint
        // and still counts as found.
        leg = i + 1 < size ? Flat(WaypointPos(i + 1) - from) : Vector3{};
        if (leg.Length() < 0.01f) {
            point = from;
            return true;
        }
        direction = leg.Normalized();
    }
    point = from + direction * left;
    return true;
}

// Metres to the right of the way that it is going to drive, however that bends.
float VehicleContext::BesideRoute(Vector3 point) const {
    Vector3 line, way;
    return RoutePointAhead(DistXZ(point, GetPosition()), line, way) ? Dot(point - line, RightOf(way)) : 0.0f;
}

} // namespace ai_vehicles
