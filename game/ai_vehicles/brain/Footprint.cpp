/*
 * Tells whether the vehicle's body fits through a change of lane by testing boxes of its size
 * against the sensor's obstacle layers. HopClear judges a planned change between two waypoints:
 * first a straight sweep to the landing, then, if asked, single boxes along the curve on which the
 * vehicle swings in. HopPathBlocked and EarlyHopCornerHits sweep from the present position
 * instead. SettleLagAt gives the sideways offset left over from an earlier change, in the form
 * that HopClear takes as its takeoffLag. Query results land in static arrays shared by all
 * instances, so they must be read before the next query.
 */
#include "game/ai_vehicles/brain/Footprint.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr float shortestSweep = 0.5f; // metres
constexpr float settledOffset = 0.3f; // metres beside the new lane's middle
// After three decay lengths exp(-3), about 5 percent, of the offset at the landing is left.
constexpr float settleMemory = 3.0f;  // decay lengths for which a lane change is felt
constexpr float shortestGrade = 1.0f; // metres over which a slope can be told

} // namespace

Vector3 Footprint::FootprintHalfExtents() const {
    return {_own.BodyHalfWidth() + HopSweepMargin, 0.5f, _own.BodyHalfLength()};
}

float Footprint::SettleDecay() const {
    return std::max(HopSettleMinDecay, HopSettleDecayPerLength * 2 * _own.BodyHalfLength());
}

bool Footprint::IsRoadEdge(const Ref<engine::Collider>& collider) {
    // World bounds lie along the axes, so a thin wall 10 m long counts as 10 m when it runs along
    // x or z, but only as about 7 m at 45 degrees.
    const Vector3 size = collider->GetWorldBounds().GetSize();
    return std::max(size.x, size.z) > RoadEdgeLength;
}

bool Footprint::BoxHits(Vector3 center, Vector3 halfExtents, Quaternion rotation) const {
    const engine::QueryFilter filter{.layers = _own.GetSensor()->GetProfile().obstacleMask};
    const std::size_t count = engine::Physics::OverlapBox(center, halfExtents, rotation, s_sweepOverlaps, filter);
    return std::any_of(s_sweepOverlaps.begin(), s_sweepOverlaps.begin() + static_cast<std::ptrdiff_t>(count),
                       [](const Ref<engine::Collider>& collider) { return !IsRoadEdge(collider); });
}

bool Footprint::FootprintSweepHits(Vector3 from, Vector3 to, Vector3 laneForward, float early, Vector3 startLag) const {
    const Vector3 lane = Flat(laneForward).Normalized();
    // A unit vector has a square length of 1, so less than 0.5 means that laneForward had no
    // usable horizontal part. Without a sensor, a mask or a direction nothing is tested and the
    // way counts as free.
    if (!_own.HasSensor() || _own.GetSensor()->GetProfile().obstacleMask == 0 || lane.SquareLength() < 0.5f) {
        return false;
    }
    // Both ends are moved from the axle to the middle of the body. Only the start also gets the
    // early distance and the lag, so the sweep may run at a slant to the lane while the box keeps
    // the lane's heading.
    const Vector3 toCentre = Vector3::Up() * HopSweepHeight - lane * _own.AxleAheadOfCentre();
    const Vector3 start = from + toCentre - lane * early + startLag;
    const Vector3 way = to + toCentre - start;
    if (way.Length() < shortestSweep) {
        return false;
    }
    const Quaternion rotation = Quaternion::LookRotation(lane, Vector3::Up());
    if (BoxHits(start, FootprintHalfExtents(), rotation)) {
        return true;
    }
    const std::size_t count =
        engine::Physics::BoxCastAll(start, FootprintHalfExtents(), rotation, way.Normalized(), way.Length(),
                                    s_sweepHits, {.layers = _own.GetSensor()->GetProfile().obstacleMask});
    return std::any_of(s_sweepHits.begin(), s_sweepHits.begin() + static_cast<std::ptrdiff_t>(count),
                       [](const engine::Hit& hit) { return !IsRoadEdge(hit.collider); });
}

// Behind the landing the vehicle comes to the middle of its new lane bit by bit.
bool Footprint::SettleHits(Vector3 landing, Vector3 laneForward, Vector3 fromLanding) const {
    const Vector3 lane = Flat(laneForward).Normalized();
    if (!_own.HasSensor() || _own.GetSensor()->GetProfile().obstacleMask == 0 || lane.SquareLength() < 0.5f) {
        return false;
    }
    const Vector3 lateral = Flat(fromLanding - lane * Dot(fromLanding, lane));
    const float width = lateral.Length();
    if (width < shortestSweep) {
        return false;
    }
    const Vector3 aside = lateral.Normalized();
    const float back = Dot(fromLanding, lane);
    // Takeoff 10 m behind and 1 m below the landing gives -1 / -10 = 0.1, a climb of 10 cm a
    // metre. Nearly level with the landing the quotient would blow up, so the road counts as flat.
    const float grade = back < -shortestGrade ? fromLanding.y / back : 0;
    const float decay = SettleDecay();
    const float atLanding = HopSettleLeft * width;
    // Solves atLanding * exp(-reach / decay) = settledOffset. With 1.2 m left at the landing and a
    // decay of 5 m that is 5 * ln 4, about 6.9 m.
    const float reach = decay * std::log(atLanding / settledOffset);
    for (float along = -_own.BodyHalfLength(); along <= reach; along += SettleSampleStep) {
        // Before the landing, along is negative and the exponential grows, so the offset is capped
        // at the full distance between the lanes. The heading below follows the slope of this
        // curve, which is -offset / decay.
        const float offset = std::min(width, atLanding * std::exp(-along / decay));
        const Vector3 heading = lane - aside * (offset / decay);
        const Vector3 center =
            landing + lane * along + aside * offset + Vector3::Up() * (grade * along + HopSweepHeight);
        if (BoxHits(center, FootprintHalfExtents(), Quaternion::LookRotation(heading, Vector3::Up()))) {
            return true;
        }
    }
    return false;
}

Vector3 Footprint::SettleLagAt(int index, float extra) const {
    const std::vector<int>& route = _route.GetWaypoints();
    const float decay = SettleDecay();
    // Walks back along the route, adding up metres in extra, until it meets a waypoint reached by
    // a change of lane. Of several changes only the latest counts. The result points towards the
    // old lane.
    for (int i = std::min(index, static_cast<int>(route.size()) - 1); i > 0 && extra < settleMemory * decay; --i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        Vector3 landing;
        Vector3 before;
        if (!_route.GetQuery()->TryGetWaypointPosition(waypoint, landing) ||
            !_route.GetQuery()->TryGetWaypointPosition(route[static_cast<std::size_t>(i) - 1], before)) {
            return {};
        }
        if (_bb.Route.LaneSteps.contains(waypoint)) {
            const Vector3 lane = _route.WaypointForward(waypoint, (landing - before).Normalized());
            const Vector3 lateral = Flat(ProjectOnPlane(before - landing, lane));
            return lateral * (HopSettleLeft * std::exp(-extra / decay));
        }
        extra += Distance(landing, before);
    }
    return {};
}

bool Footprint::HopClear(int takeoff, int landing, Vector3 takeoffLag, bool settle) const {
    Vector3 from;
    Vector3 to;
    if (!_route.GetQuery()->TryGetWaypointPosition(takeoff, from) ||
        !_route.GetQuery()->TryGetWaypointPosition(landing, to)) {
        // A waypoint without a position makes the change not clear, unlike a missing sensor, which
        // lets it pass.
        return false;
    }
    if (FootprintSweepHits(from, to, _route.WaypointForward(takeoff, to - from), HopSweepEarly, takeoffLag)) {
        return false;
    }
    return !settle || !SettleHits(to, _route.WaypointForward(landing, to - from), from - to);
}

bool Footprint::HopPathBlocked(Vector3 lanePosition) const {
    if (!_own.HasBody() || !FootprintSweepHits(_own.GetPosition(), lanePosition, _own.GetBodyForward(), 0, {})) {
        return false;
    }
    // A negative MandatoryHopHeldSince means that no hop is being held. Once the wait is long
    // enough, the way counts as blocked only if a second sweep hits too, with the box turned along
    // the path instead of along the body.
    const bool hasWaited = _bb.Closure.MandatoryHopHeldSince >= 0 &&
                           engine::Time::GetNow() - _bb.Closure.MandatoryHopHeldSince >= HopHeldRelaxAfter;
    return !hasWaited || FootprintSweepHits(_own.GetPosition(), lanePosition, lanePosition - _own.GetPosition(), 0, {});
}

bool Footprint::EarlyHopCornerHits(Vector3 lanePosition) const {
    const int current = _route.GetCurrentWaypoint();
    return _own.HasBody() && _bb.Closure.MandatoryHopHeldSince < 0 && current >= 0 &&
           _route.AheadOf(current) > EarlyHopAhead &&
           FootprintSweepHits(_own.GetPosition(), lanePosition, lanePosition - _own.GetPosition(), 0, {});
}

} // namespace ai_vehicles
