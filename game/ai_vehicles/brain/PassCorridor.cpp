// Whether there is room beside the lane for a pass, and whether those who drive there leave it.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Physics;
using engine::Time;

namespace {

constexpr float sampleStep = 3.0f;   // metres along the route
constexpr float farthestWall = 4.0f; // metres, where nobody has measured the road
// Metres by which the ground beside may lie above or below the road and still count as level.
constexpr float highestKerb = 0.08f;
constexpr int routeAhead = 25; // waypoints

// What has no body belongs to the fixed world, so a vehicle counts neither as ground nor as wall.
bool IsFixed(const engine::Hit& hit) { return !hit.body; }

// The ray starts 2 m above the place and ends 2 m below it. If its first hit has a body, there is
// no answer, and `height` stays as it was.
bool FindGround(Vector3 place, float& height) {
    engine::Hit hit;
    if (!Physics::Raycast({place + Vector3::Up() * 2, Vector3::Down()}, 4, hit) || !IsFixed(hit)) {
        return false;
    }
    height = hit.point.y;
    return true;
}

} // namespace

bool VehicleContext::PassSideSafe(LaneSide side, float offset) const {
    return !SideBlocked(side) && RearApproachSafe(side, offset, true);
}

// The lane beside is worth it: it is free, or moves faster, or will move when its light is green.
bool VehicleContext::PassLaneGains(LaneSide side) const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    // Comes first: without room past an askew lead, a free or faster lane beside is of no use.
    if (lead.Body && StandsAskew(lead.Body) && !HasRoomPast(lead.Body, side)) {
        return false;
    }
    float distance, speed;
    engine::Hit hit;
    const float offset = OvertakeLaneOffset * SignOf(side);
    // Looks one slot beyond the lead; whoever drives farther ahead in the lane beside doesn't
    // count. Without a lead there is nothing to compare, and the answer is yes.
    if (!lead.Has || !LaneLeadAlongRoute(offset, lead.Distance + PassLaneSlot, true, distance, speed, hit)) {
        return true;
    }
    if (StandsAskew(hit.body)) { // in both lanes
        return HasRoomPast(hit.body, side);
    }
    // The lane beside may stand as well and still be the better one: its lead waits for a light or
    // the like, while the own lead doesn't.
    const bool isQueue =
        _bb.Situation.BlockerSpeed < 1 && !LeadInControlQueue(lead) && WaitsForControl(FindVehicleId(*hit.body));
    return isQueue || speed > _bb.Situation.LeadSpeed + PassMinGain;
}

// Between who stands there and the edge of this half of the road.
bool VehicleContext::HasRoomPast(const Ref<Body>& body, LaneSide side) const {
    constexpr float leastGap = 0.3f;      // metres on each side: who has less plans his way through
    constexpr float ownLaneReach = 3.75f; // half of it and the shoulder: what lies beyond is the mouth of a yard
    const Vector3 place = body->GetObject().GetPosition();
    Vector3 line, way;
    float left, right;
    // Without measured widths or a route point level with him, nothing speaks against the room, so
    // the answer is yes.
    if (!TryGetTravelHalfWidths(GetIndex(), left, right) || !RoutePointAhead(DistXZ(place, GetPosition()), line, way)) {
        return true;
    }
    // How far he reaches from the route's line towards this side. With a half width of 1 m and his
    // middle 0.5 m to the right, he takes 1.5 m on the right and 0.5 m on the left.
    const float taken =
        Dot(place - line, RightOf(way)) * SignOf(side) + HalfExtentAlong(body, RightOf(way), DefaultLeadHalfWidth);
    const float oncoming = GetOncomingWidth(GetIndex(), side);
    const float reach = ownLaneReach + (HasLevelLaneAhead(side) ? OvertakeLaneOffset : oncoming);
    // With a half width of 1 m the vehicle needs more than 2 * (1 + 0.3) = 2.6 m. If the usable
    // edge lies at 5 m and he takes 1.5 m, the 3.5 m left are enough.
    return std::min((side == LaneSide::Right ? right : left) + oncoming, reach) - taken >
           2 * (BodyHalfWidth() + leastGap);
}

// For an unknown side it returns false with an infinite distance and speed 0, so both outputs have
// a value.
bool VehicleContext::AdjacentLaneLead(LaneSide side, float range, float& distance, float& speed) const {
    distance = engine::infinity;
    speed = 0;
    engine::Hit hit;
    return side != LaneSide::Unknown &&
           LaneLeadAlongRoute(OvertakeLaneOffset * SignOf(side), range, true, distance, speed, hit);
}

// A side with a lane is left to the change of lane.
bool VehicleContext::LaneConnectionAhead(LaneSide side) const {
    return !HasDestination() && HasLaneLinkAhead(side, true);
}

// Then the shoulder is nobody's way, also before a junction, where nothing links the lanes any more.
bool VehicleContext::HasLaneBeside() { return HasLevelLaneAhead(LaneSide::Left) || HasLevelLaneAhead(LaneSide::Right); }

// From the middle of its lane, wherever in it the lead stands.
float VehicleContext::FindOffsetPastLead(LaneSide side) const {
    // With half widths of 1 m each and a margin of 0.5 m, a lead 0.5 m towards the side of the
    // pass needs 0.5 + 1 + 1 + 0.5 = 3 m; 0.5 m the other way, 2 m.
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return lead.Body ? BesideRoute(lead.Body->GetObject().GetPosition()) * SignOf(side) + HalfWidthToPass(lead) +
                           BodyHalfWidth() + PassLateralMargin
                     : MinUsefulPassOffset();
}

// The corridor comes last because it casts rays along the route. `_corridorFitMin` is therefore
// renewed only when all the other checks have passed.
bool VehicleContext::FreePassSideUsable(LaneSide side) {
    const float offset = PassOffsetFor(side);
    return offset >= FindOffsetPastLead(side) && !HasLaneBeside() && PassSideSafe(side, offset) &&
           OncomingClear(side, offset) && FreePassCorridorOk(side);
}

// Walks the route leg by leg until enough metres are scanned, or the waypoints or the route end.
// `end` is itself no start of a leg, since each leg needs the waypoint after it; an empty route
// gives -1 and so a refusal.
bool VehicleContext::FreePassCorridorOk(LaneSide side) {
    const int size = static_cast<int>(GetRoute().size()), end = std::min(size - 1, GetIndex() + routeAhead);
    if (side == LaneSide::Unknown || !_hasController || GetIndex() < 0 || GetIndex() >= end) {
        return false;
    }
    // Shrinks to the least room on the measured legs. If no leg is measured it keeps this huge
    // value, which then says nothing about the road.
    _corridorFitMin = std::numeric_limits<float>::max();
    CorridorScan scan{.side = side};
    for (int i = GetIndex(); i < end && scan.scanned < FreePassLaneConnectionScan; ++i) {
        if (!ScanCorridor(i, scan)) {
            return false;
        }
    }
    // One place alone proves no corridor. If just a single leg of 3 m or less remains, it gives
    // one sample, and the pass is refused.
    return scan.lanePlaces > 1 || scan.samples > 1;
}

// False ends the whole scan. A leg shorter than 0.1 m has no usable direction and is skipped
// without counting as a sample.
bool VehicleContext::ScanCorridor(int index, CorridorScan& scan) {
    const Vector3 from = WaypointPos(index), leg = WaypointPos(index + 1) - from;
    if (Flat(leg).Length() < 0.1f) {
        return true;
    }
    const Vector3 aside = RightOf(Flat(leg).Normalized()) * SignOf(scan.side);
    float left, right;
    const bool isMeasured = UseRoadWidth && TryGetTravelHalfWidths(index, left, right);
    const float room = isMeasured ? GetPassRoom(index, scan.side) : 0;
    if (isMeasured && room < FindOffsetPastLead(scan.side)) {
        return false;
    }
    // Each leg is sampled from its own start, and each sample counts as 3 m, whatever the leg's
    // length. A leg of 4 m is sampled at 0 and 3 m and uses up 6 m of the scan.
    for (float along = 0; along < leg.Length() && scan.scanned < FreePassLaneConnectionScan; along += sampleStep) {
        scan.scanned += sampleStep;
        const Vector3 place = from + leg.Normalized() * along;
        if (isMeasured) {
            if (OwnRouteNear(place + aside * std::min(room, OvertakeLaneOffset))) {
                return false;
            }
            _corridorFitMin = std::min(_corridorFitMin, room);
        } else if (!IsCorridorDrivable(index, place, place + aside * OvertakeLaneOffset, scan)) {
            return false;
        }
        ++scan.samples;
        // On a measured road a wall matters as far out as the vehicle's outer flank gets when it
        // is just past the lead.
        if (HasWallBeside(place, aside, isMeasured ? FindOffsetPastLead(scan.side) + BodyHalfWidth() : farthestWall)) {
            return false;
        }
    }
    return true;
}

// On a road that nobody has measured: another lane, or level ground beside a road for both ways.
bool VehicleContext::IsCorridorDrivable(int index, Vector3 place, Vector3 beside, CorridorScan& scan) const {
    int lane;
    // The radius is about half a lane offset, so on a straight road the waypoints of the own lane,
    // a whole offset away, aren't found.
    if (_query && _query->TryGetNearestWaypoint(beside, OvertakeLaneOffset * 0.55f, lane, WaypointType)) {
        Vector3 there;
        // A lane on another level or too far aside refuses the place outright; the ground isn't
        // tried instead.
        if (!_query->TryGetWaypointPosition(lane, there) || std::abs(there.y - beside.y) > 1.5f ||
            DistXZ(there, beside) > 1.5f || OwnRouteNear(there)) {
            return false;
        }
        scan.lanePlaces += lane != scan.lastLanePlace;
        scan.lastLanePlace = lane;
        return true;
    }
    const std::vector<int>& route = GetRoute();
    const auto here = static_cast<std::size_t>(index);
    float ground, road;
    // The edge back from the next waypoint shows that the road is used both ways. With the road at
    // 10.00 m, ground at 10.05 m passes and at 10.12 m doesn't.
    return HasBackEdge(route[here + 1], route[here]) && !OwnRouteNear(beside) && FindGround(beside, ground) &&
           FindGround(place, road) && std::abs(ground - road) <= highestKerb;
}

// Two rays from the middle of the lane: the lower one meets what the upper one passes over.
bool VehicleContext::HasWallBeside(Vector3 place, Vector3 aside, float within) const {
    return std::ranges::any_of(std::array{0.25f, 0.7f}, [&](float height) {
        engine::Hit hit;
        return Physics::Raycast({place + Vector3::Up() * height, aside}, std::max(within, 0.1f), hit) && IsFixed(hit);
    });
}

// The place lies on the vehicle's own way where that runs another way than now: in a bend, or coming back.
bool VehicleContext::OwnRouteNear(Vector3 point) const {
    if (!_hasController) {
        return false;
    }
    const int first = std::max(0, GetIndex() - 2);
    const int last = std::min(static_cast<int>(GetRoute().size()) - 1, GetIndex() + routeAhead);
    for (int i = first; i <= last; ++i) {
        // Within 2 m, height included, so a road that crosses well above or below doesn't count.
        if ((WaypointPos(i) - point).SquareLength() >= 4) {
            continue;
        }
        // From the waypoint before to the one after. Where it points within about 72 degrees of
        // the vehicle's heading, the point merely lies beside the present way; where both coincide
        // there is no direction, and the waypoint counts as near.
        const Vector3 way = Flat(WaypointPos(std::min(i + 1, last)) - WaypointPos(std::max(i - 1, first)));
        if (way.SquareLength() < 0.01f || Dot(way.Normalized(), GetBodyForward()) < 0.3f) {
            return true;
        }
    }
    return false;
}

// Way during the latency, braking way and standing gap. Closing at 10 m/s with 5 m/s², the middle
// part is 100 / 10 = 10 m. Needs a deceleration above 0, and a closing speed not below 0, since
// the square would hide the sign.
float VehicleContext::BrakeGap(float closingSpeed, float deceleration) const {
    return closingSpeed * NoticeLatency + closingSpeed * closingSpeed / (2 * deceleration) + StopGap;
}

bool VehicleContext::AdjacentLeadFollowable(LaneSide side, float& entrySpeed) const {
    entrySpeed = _bb.Vehicle.Speed;
    float distance, speed;
    // Nobody within braking distance, or one who comes the other way: there is nobody to follow,
    // and the own speed stays the entry speed.
    if (!AdjacentLaneLead(side, BrakeNoticeDistance(StopGap), distance, speed) || speed < 0) {
        return true;
    }
    entrySpeed = std::min(_bb.Vehicle.Speed, speed);
    const float closing = _bb.Vehicle.Speed - speed;
    // Reckons with 0.6 of the full brake, to keep a reserve. At 15 m/s behind 10 m/s, with a full
    // brake of 8 m/s², braking takes 25 / 9.6 = 2.6 m, plus latency and gap.
    return closing <= 0 || distance > BrakeGap(closing, 0.6f * BrakingDeceleration());
}

// Nobody nearby will be in the strip beside the vehicle during the next seconds.
bool VehicleContext::PredictedLaneEntryClear(LaneSide side, float offset) const {
    // Without a count, or with scans more than two frames apart, it doesn't object.
    // `SidestepStripProven` decides the other way round in the same case.
    if (!_hasController || _neighbourTotal <= 0 || _neighbourStride > 2) {
        return true;
    }
    const Vector3 forward = GetBodyForward(), aside = GetBodyRight() * SignOf(side);
    const Vector3 own = _body ? _body->GetObject().GetPosition() : GetPosition();
    const float strip = offset < 0 ? OvertakeLaneOffset : offset;
    // A longer vehicle takes longer to get over. At twice `PredictCarHalfLength` it looks twice as
    // far ahead in time, up to the maximum; a short one keeps the plain horizon.
    const float horizon =
        Clamp(BodyHalfLength() * PredictHorizon / PredictCarHalfLength, PredictHorizon, PredictMaxHorizon);
    const float nose = _hasSensor ? Dot(_sensor->GetFrontOrigin() - own, forward) + 1 : 0;
    const float window = std::max(PredictAheadWindow, nose);
    for (const foundation::NearbyEntityHit& neighbour : GetStoredNeighbours()) {
        Ref<Body> body;
        const Vector3 velocity = TryNeighbourBody(neighbour.EntityId, body) ? BodyVelocity(body) : Vector3{};
        if (velocity.Length() < MovingBodySpeed && Dot(neighbour.Position - own, forward) < -BodyHalfLength() - 3) {
            continue; // stands behind
        }
        for (float time = 0; time <= horizon; time += 0.25f) {
            // Both keep their present velocity. Somebody 10 m behind who is 4 m/s faster is 6 m
            // behind after 1 s and 2 m behind after 2 s.
            const Vector3 way = neighbour.Position - own + (velocity - _bb.Vehicle.Velocity) * time;
            const float ahead = Dot(forward, way);
            if (ahead >= -MergeBackClearance && ahead <= window &&
                std::abs(Dot(aside, way) - strip) <= PredictStripHalfWidth) {
                return false;
            }
        }
    }
    return true;
}

std::span<const foundation::NearbyEntityHit> VehicleContext::GetStoredNeighbours() const {
    // The total may be -1 or exceed the buffer: -1 gives an empty span, 11 gives the 8 stored.
    return std::span(_neighbourBuf)
        .first(static_cast<std::size_t>(Clamp(_neighbourTotal, 0, static_cast<int>(_neighbourBuf.size()))));
}

bool VehicleContext::SidestepStripProven(LaneSide side) const {
    // If more were counted than stored, the last entry shows how far the noted ones reach.
    const bool hasMore = _neighbourTotal > static_cast<int>(_neighbourBuf.size());
    if (_neighbourTotal < 0 || _neighbourStride > 2 || !_hasController ||
        PassOffsetFor(side) < FindOffsetPastLead(side)) {
        return false;
    }
    // Somebody it hasn't noted could stand there.
    if (hasMore && DistXZ(GetPosition(), _neighbourBuf.back().Position) < 39) {
        return false;
    }
    // With an offset of 3 m the strip runs from 1 to 5 m aside, with 2.5 m from 1 to 4.5 m. The
    // lower bound of 1 m keeps a lead straight ahead out of it.
    const float offset = std::min(_bb.FreePass.Offset, OvertakeLaneOffset);
    return std::ranges::none_of(GetStoredNeighbours(), [&](const foundation::NearbyEntityHit& neighbour) {
        const Vector3 way = Flat(neighbour.Position - GetPosition());
        const float ahead = Dot(GetBodyForward(), way), aside = Dot(GetBodyRight(), way) * SignOf(side);
        return ahead >= -2 && ahead <= SidestepStripLength && aside >= std::max(offset - 2, 1.0f) &&
               aside <= offset + 2;
    });
}

bool VehicleContext::SidestepDesired() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    return !_bb.FreePass.Overtaking && !_bb.FreePass.Pending && !PassingStandingLead() && RecoveryWantedNow() &&
           lead.Has && lead.Distance < JamBlockAheadDistance && lead.Distance >= PullOutMinGap &&
           Time::GetNow() >= _bb.Pass.RetryAfter && !OvertakeTicket::IsPassing(lead.OtherVehicleId);
}

bool VehicleContext::BeginSidestepAttempt() {
    _stuckEscape = true;
    if (!BeginFreePassAttempt()) {
        _stuckEscape = false;
        return false;
    }
    // The side is known only once the attempt has begun, so the strip is proven afterwards and the
    // attempt taken back if that fails.
    if (!SidestepStripProven(_bb.Maneuver.PendingSide)) {
        CancelFreePassAttempt();
        // Counts as a lane change although none took place, so that whatever waits for time since
        // the last one starts anew.
        _bb.Maneuver.LastLaneChangeTime = Time::GetNow();
        return false;
    }
    return true;
}

void VehicleContext::CancelFreePassAttempt() {
    _stuckEscape = false;
    _squeezePending = false;
    _bb.FreePass.Offset = OvertakeLaneOffset;
    // Side and ticket are given back only if an attempt was pending. A second call, or one during
    // another manoeuvre, leaves them alone.
    if (std::exchange(_bb.FreePass.Pending, false)) {
        _bb.Maneuver.PendingSide = LaneSide::Unknown;
        OvertakeTicket::Release(GetVehicleId());
    }
}

} // namespace ai_vehicles
