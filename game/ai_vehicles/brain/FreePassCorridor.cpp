// The corridor beside the lane: whether it is drivable as far as a pass needs it, and the way out of a jam through it.

#include "game/ai_vehicles/brain/FreePass.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/HeldUp.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace ai_vehicles {

using engine::Physics;
using engine::Time;

namespace {

constexpr float sampleStep = 3.0f;   // metres along the route
constexpr float farthestWall = 4.0f; // metres, where nobody has measured the road
constexpr float highestKerb = 0.08f;
constexpr int routeAhead = 25; // waypoints

bool IsFixed(const engine::Hit& hit) { return !hit.body; }

bool FindGround(Vector3 place, float& height) {
    engine::Hit hit;
    // The ray starts 2 m above the place and ends 2 m below it. If something with a body is hit
    // first, the ground under it stays unknown and the search fails.
    if (!Physics::Raycast({place + Vector3::Up() * 2, Vector3::Down()}, 4, hit) || !IsFixed(hit)) {
        return false;
    }
    height = hit.point.y;
    return true;
}

} // namespace

bool FreePass::FreePassSideUsable(LaneSide side) {
    // The corridor scan stands last in the chain, so it runs only for a side that has passed the
    // other tests.
    const float offset = _room.PassOffsetFor(side);
    return offset >= _room.FindOffsetPastLead(side) && !_room.HasLaneBeside() && _room.PassSideSafe(side, offset) &&
           _room.OncomingClear(side, offset) && FreePassCorridorOk(side);
}

bool FreePass::FreePassCorridorOk(LaneSide side) {
    // The end stops one short of the last waypoint because each leg is read from index to index +
    // 1.
    const int size = static_cast<int>(_route.GetWaypoints().size()),
              end = std::min(size - 1, _route.GetIndex() + routeAhead);
    if (side == LaneSide::Unknown || !_own.HasController() || _route.GetIndex() < 0 || _route.GetIndex() >= end) {
        return false;
    }
    // Must be reset before each scan, or the narrowest place of the other side or of an earlier
    // attempt would still limit the offset.
    _corridorFitMin = std::numeric_limits<float>::max();
    CorridorScan scan{.side = side};
    for (int i = _route.GetIndex(); i < end && scan.scanned < _settings.FreePassLaneConnectionScan; ++i) {
        if (!ScanCorridor(i, scan)) {
            return false;
        }
    }
    // One sample proves too little: if only a leg of 2 m is left, there is a single sample and the
    // side is refused.
    return scan.lanePlaces > 1 || scan.samples > 1;
}

bool FreePass::ScanCorridor(int index, CorridorScan& scan) {
    // Between others and the edge of a narrow road there is room only as long as that stays wide.
    if (scan.side != _settings.OvertakeSide && _route.GetOncomingWidth(index, _settings.OvertakeSide) > 0) {
        return false;
    }
    const Vector3 from = _route.WaypointPos(index), leg = _route.WaypointPos(index + 1) - from;
    // Two waypoints almost on top of each other give no direction, so the leg is skipped without
    // failing the side.
    if (Flat(leg).Length() < 0.1f) {
        return true;
    }
    const Vector3 aside = RightOf(Flat(leg).Normalized()) * SignOf(scan.side);
    float left, right;
    const bool isMeasured = _settings.UseRoadWidth && _route.TryGetTravelHalfWidths(index, left, right);
    // Stays 0 on an unmeasured road, where it is not used.
    const float room = isMeasured ? _room.GetPassRoom(index, scan.side) : 0;
    if (isMeasured && room < _room.FindOffsetPastLead(scan.side)) {
        return false;
    }
    for (float along = 0; along < leg.Length() && scan.scanned < _settings.FreePassLaneConnectionScan;
         along += sampleStep) {
        // Whole steps are counted, so a leg of 10 m is sampled at 0, 3, 6 and 9 m and adds 12 m.
        scan.scanned += sampleStep;
        const Vector3 place = from + leg.Normalized() * along;
        if (isMeasured) {
            // The vehicle's own route may bend back to where it would pass.
            if (_route.OwnRouteNear(place + aside * std::min(room, _settings.OvertakeLaneOffset))) {
                return false;
            }
            _corridorFitMin = std::min(_corridorFitMin, room);
        } else if (!IsCorridorDrivable(index, place, place + aside * _settings.OvertakeLaneOffset, scan)) {
            return false;
        }
        ++scan.samples;
        // On a measured road the outer side of the body sets the reach: 1.8 m past the lead plus a
        // half width of 1 m looks 2.8 m aside.
        if (_room.HasWallBeside(
                place, aside, isMeasured ? _room.FindOffsetPastLead(scan.side) + _own.BodyHalfWidth() : farthestWall)) {
            return false;
        }
    }
    return true;
}

// On a road that nobody has measured: another lane, or level ground beside a road for both ways.
bool FreePass::IsCorridorDrivable(int index, Vector3 place, Vector3 beside, CorridorScan& scan) const {
    int lane;
    // The radius is little more than half the offset, so the search doesn't reach back to the
    // place in its own lane. For an offset of 3.5 m it is about 1.9 m.
    if (_route.GetQuery() && _route.GetQuery()->TryGetNearestWaypoint(beside, _settings.OvertakeLaneOffset * 0.55f,
                                                                      lane, _settings.WaypointType)) {
        Vector3 there;
        if (!_route.GetQuery()->TryGetWaypointPosition(lane, there) || std::abs(there.y - beside.y) > 1.5f ||
            DistXZ(there, beside) > 1.5f || _route.OwnRouteNear(there)) {
            // A lane waypoint that lies too far off, on another level or on its own route refuses
            // the place at once; the ground is not tried instead.
            return false;
        }
        // Adds 1 only when the waypoint differs from the one before, so samples that find 7, 7 and
        // 8 count two places.
        scan.lanePlaces += lane != scan.lastLanePlace;
        scan.lastLanePlace = lane;
        return true;
    }
    const std::vector<int>& route = _route.GetWaypoints();
    const auto here = static_cast<std::size_t>(index);
    float ground, road;
    // An edge from the next waypoint back to this one shows that the road runs both ways. Ground 5
    // cm above the road passes, 12 cm doesn't.
    return _route.IsTravelEdge(route[here + 1], route[here]) && !_route.OwnRouteNear(beside) &&
           FindGround(beside, ground) && FindGround(place, road) && std::abs(ground - road) <= highestKerb;
}

bool FreePass::SidestepStripProven(LaneSide side) const {
    const auto neighbours = _own.GetStoredNeighbours();
    // More neighbours counted than stored means that some are unknown. The list then proves the
    // strip only if its last entry is at least 39 m away.
    const bool hasMore = _own.GetNeighbourTotal() > static_cast<int>(neighbours.size());
    if (_own.GetNeighbourTotal() < 0 || _own.GetNeighbourStride() > 2 || !_own.HasController() ||
        _room.PassOffsetFor(side) < _room.FindOffsetPastLead(side)) {
        return false;
    }
    // Somebody it hasn't noted could stand there.
    if (hasMore && DistXZ(_own.GetPosition(), neighbours.back().Position) < 39) {
        return false;
    }
    const float offset = std::min(_bb.FreePass.Offset, _settings.OvertakeLaneOffset);
    return std::ranges::none_of(neighbours, [&](const foundation::NearbyEntityHit& neighbour) {
        const Vector3 way = Flat(neighbour.Position - _own.GetPosition());
        const float ahead = Dot(_own.GetBodyForward(), way), aside = Dot(_own.GetBodyRight(), way) * SignOf(side);
        // An offset of 3 m covers 1 to 5 m aside. The lower bound never drops under 1 m, so
        // somebody straight ahead in its own lane, such as the lead, doesn't count.
        return ahead >= -2 && ahead <= SidestepStripLength && aside >= std::max(offset - 2, 1.0f) &&
               aside <= offset + 2;
    });
}

bool FreePass::SidestepDesired() {
    const PerceptionHit& lead = GetLead();
    // Unlike FreePassDesired this keeps the full PullOutMinGap even at rest, and asks neither for
    // AllowFreeOvertake nor whether the lead is worth passing.
    return !_bb.FreePass.Overtaking && !_bb.FreePass.Pending && !_passes.PassingStandingLead() &&
           _heldUp.RecoveryWantedNow() && lead.Has && lead.Distance < _settings.JamBlockAheadDistance &&
           lead.Distance >= _settings.PullOutMinGap && Time::GetNow() >= _bb.Pass.RetryAfter &&
           !OvertakeTicket::IsPassing(lead.OtherVehicleId);
}

bool FreePass::BeginSidestepAttempt() {
    // Must be set first: BeginFreePassAttempt reads it to look for a side even with free
    // overtaking off, and to rule out a squeeze. After success it stays set until
    // TickFreePassAttempt takes it.
    _stuckEscape = true;
    if (!BeginFreePassAttempt()) {
        _stuckEscape = false;
        return false;
    }
    // Side and offset are known only after the attempt has begun, so the strip is checked now, and
    // a failure has to take back the indicating and the ticket.
    if (!SidestepStripProven(_bb.Maneuver.PendingSide)) {
        CancelFreePassAttempt();
        _passes.NoteLaneChange();
        return false;
    }
    return true;
}

} // namespace ai_vehicles
