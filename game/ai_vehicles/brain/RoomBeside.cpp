/*
 * Answers whether the vehicle can go aside: into the next lane, past its lead within the road, or
 * through a narrow gap. It draws on the route's waypoints and widths, the stored neighbours and
 * sweeps through the physics world, and it only answers, it doesn't steer. PassSideSafe joins the
 * side sensors with RearApproachSafe, which looks at the lead in the next lane, at who comes from
 * behind and at a short prediction. OncomingClear rests on the estimated pass time, PassOffsetFor
 * on the lead's place and the width of the road.
 */
#include "game/ai_vehicles/brain/RoomBeside.h"

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/LanesBeside.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Physics;

namespace {

constexpr float roadMargin = 0.3f;      // metres to the edge
// Taken for a body behind that has no PhysicsVehicleController to ask for its brakes.
constexpr float usualBrakes = 4.905f;   // m/s², of the player
// Both go together: who pulls out slowly is reckoned to enter at 3 m/s at most, and whoever comes
// from behind must then be 6 seconds away instead of MinRearTTC.
constexpr float slowPullOut = 3.0f;     // m/s
constexpr float slowPullOutTime = 6.0f; // seconds that it takes then

} // namespace

// --- Which lanes there are ---

bool RoomBeside::HasLaneLinkAhead(LaneSide side, bool committable) const {
    // Looks from the current waypoint over the next OvertakePassWaypoints for a place beside in
    // the next lane. With committable the place must also be far enough ahead to steer to and its
    // node open; without it, anything ahead counts.
    const int index = _route.GetIndex();
    if (side == LaneSide::Unknown || !_own.HasController() || !_route.GetQuery() || index < 0) {
        return false;
    }
    const std::vector<int>& route = _route.GetWaypoints();
    // At least 6 m, more when fast: with a LaneAnchorLeadTime of 1.5 seconds, 20 m/s asks for 30
    // m.
    const float least = committable ? std::max(6.0f, _bb.Vehicle.Speed * _settings.LaneAnchorLeadTime) : 0.0f;
    const int end = std::min(static_cast<int>(route.size()), index + std::max(1, _settings.OvertakePassWaypoints));
    for (int i = index; i < end; ++i) {
        const int waypoint = route[static_cast<std::size_t>(i)];
        int beside;
        // A waypoint already passed is skipped, though the index still points to it.
        if (_route.AheadOf(waypoint) <= 0 || !TryGetLaneBeside(waypoint, side, beside)) {
            continue;
        }
        // Measured anew, since the place beside may lie farther on or farther back than the
        // waypoint it belongs to.
        const float ahead = _route.AheadOf(beside);
        if (ahead > 0 && ahead >= least && !(committable && _route.NodeClosed(beside))) {
            return true;
        }
    }
    return false;
}

// Beside several lanes the shoulder is nobody's way, also before a junction, where nothing links them any more.
bool RoomBeside::HasLaneBeside() const {
    return HasLevelLaneAhead(LaneSide::Left) || HasLevelLaneAhead(LaneSide::Right);
}

// Unlike HasLaneLinkAhead it asks for no link, no distance and no open node, only for a lane level
// with one of the next waypoints.
bool RoomBeside::HasLevelLaneAhead(LaneSide side) const {
    const std::vector<int>& route = _route.GetWaypoints();
    const int first = std::max(0, _route.GetIndex());
    const int end = std::min(static_cast<int>(route.size()), first + std::max(1, _settings.OvertakePassWaypoints));
    // The query is tested first because the search dereferences it. The smaller of first and end
    // keeps the range valid when the index lies beyond the route; it is then empty and the answer
    // is no.
    return _route.GetQuery() &&
           std::any_of(route.begin() + std::min(first, end), route.begin() + end,
                       [&](int waypoint) { return FindLevelLane(*_route.GetQuery(), waypoint, side) != noWaypoint; });
}

// The place beside a waypoint in the next lane. Links between lanes lead farther on, and before junctions there are
// none: a driver who stands there behind somebody who doesn't move may change all the same.
bool RoomBeside::TryGetLaneBeside(int waypoint, LaneSide side, int& beside) const {
    // The route must have its query here; HasLaneLinkAhead makes sure of that before it calls.
    const bool isLinked = _route.GetQuery()->TryGetAdjacentLaneWaypoint(waypoint, side, beside);
    if (!isLinked && !_leads.HasIdleLead()) {
        return false;
    }
    // The level place wins over the linked one, which stays the answer only where no level one is
    // found.
    const int level = FindLevelLane(*_route.GetQuery(), waypoint, side);
    if (level != noWaypoint) {
        beside = level;
    }
    return isLinked || level != noWaypoint;
}

// A side with a lane is left to the change of lane.
bool RoomBeside::LaneConnectionAhead(LaneSide side) const {
    return !_route.HasDestination() && HasLaneLinkAhead(side, true);
}

// --- Who is in the way ---

Vector3 RoomBeside::GetWayAside(LaneSide side, float offset) const {
    // An offset of 0 is kept and means straight behind or ahead; only below 0 does the width of a
    // lane take its place.
    return _own.GetBodyRight() * ((offset < 0 ? _settings.OvertakeLaneOffset : offset) * SignOf(side));
}

// Whatever isn't Left reads the right side, Unknown too.
bool RoomBeside::SideBlocked(LaneSide side) const {
    return side == LaneSide::Left ? _bb.Perception.Snapshot.LeftBlocked() : _bb.Perception.Snapshot.RightBlocked();
}

// The snapshot is read first; the sweep and the prediction run only when the side itself is free.
bool RoomBeside::PassSideSafe(LaneSide side, float offset) const {
    return !SideBlocked(side) && RearApproachSafe(side, offset, true);
}

// Somebody behind is a hindrance when he closes in faster than 0.5 m/s and is either too few
// seconds away or too near to brake comfortably. Entering at 3 m/s with one coming at 13, closing
// is 10: at 50 m he is there in 5 seconds, less than the 6 wanted, so the answer is no.
bool RoomBeside::RearApproachSafe(LaneSide side, float offset, bool predict) const {
    if (!_own.HasController() || !_own.HasSensor()) {
        return true;
    }
    float entrySpeed;
    // This also sets the speed at which it will enter, so it has to come before the closing speed
    // is reckoned.
    if (!AdjacentLeadFollowable(side, entrySpeed)) {
        return false;
    }
    const bool isSlow = PullsOutSlowly();
    const float seconds = isSlow ? slowPullOutTime : _settings.MinRearTTC;
    entrySpeed = isSlow ? std::min(entrySpeed, slowPullOut) : entrySpeed;
    const Vector3 from = _own.GetSensor()->GetRearOrigin() + GetWayAside(side, offset), back = -_own.GetBodyForward();
    // Long enough for somebody who gains at RearMaxGain to be seen as many seconds ahead as are
    // asked for.
    const float range = std::max(_settings.RearCheckDistance, RearMaxGain * seconds);
    engine::Hit hit;
    // When it pulls out slowly, the range is too long for the stored neighbours, so their silence
    // proves nothing and the sweep is made anyway.
    const bool mayBeThere =
        isSlow || _own.NeighbourNear(from + back * (range / 2), range / 2); // it knows none so far away
    if (mayBeThere && _own.SweepForVehicle(from, back, range, {}, hit, true)) {
        const float closing = Dot(OwnVehicle::BodyVelocity(hit.body), _own.GetBodyForward()) - entrySpeed;
        const Ref<PhysicsVehicleController> other = hit.body->GetComponent<PhysicsVehicleController>();
        // His own brakes count, not this vehicle's: he is the one who has to slow down.
        const float braking = ComfortableBrakes * (other ? other->GetBrakeDecelMS2() : usualBrakes);
        if (closing > 0.5f && (hit.distance / closing < seconds || hit.distance < _own.BrakeGap(closing, braking))) {
            return false;
        }
    }
    return !predict || PredictedLaneEntryClear(side, offset);
}

// Whether it could brake behind the lead in the next lane, and how fast it would then be going. At
// 15 m/s behind one who does 10, entrySpeed is 10; somebody coming from behind at 14 then closes
// at 4, while against 15 he would seem to fall back.
bool RoomBeside::AdjacentLeadFollowable(LaneSide side, float& entrySpeed) const {
    entrySpeed = _bb.Vehicle.Speed;
    float distance, speed;
    // A lead with a speed below 0 can't be followed and counts as none here; entrySpeed stays the
    // vehicle's own.
    if (!AdjacentLaneLead(side, _own.BrakeNoticeDistance(_settings.StopGap), distance, speed) || speed < 0) {
        return true;
    }
    entrySpeed = std::min(_bb.Vehicle.Speed, speed);
    const float closing = _bb.Vehicle.Speed - speed;
    return closing <= 0 || distance > _own.BrakeGap(closing, ComfortableBrakes * _own.BrakingDeceleration());
}

// Nobody nearby will be in the strip beside the vehicle during the next seconds.
bool RoomBeside::PredictedLaneEntryClear(LaneSide side, float offset) const {
    // Without stored neighbours, or with a stride above 2, there is no prediction and the answer
    // is yes.
    if (!_own.HasController() || _own.GetNeighbourTotal() <= 0 || _own.GetNeighbourStride() > 2) {
        return true;
    }
    const Vector3 forward = _own.GetBodyForward(), aside = _own.GetBodyRight() * SignOf(side);
    const Vector3 own = _own.GetBody() ? _own.GetBody()->GetObject().GetPosition() : _own.GetPosition();
    const float strip = offset < 0 ? _settings.OvertakeLaneOffset : offset;
    // A long vehicle takes longer to get across: twice the half length of the car doubles the
    // horizon, up to PredictMaxHorizon. A shorter one keeps PredictHorizon.
    const float horizon =
        Clamp(_own.BodyHalfLength() * PredictHorizon / PredictCarHalfLength, PredictHorizon, PredictMaxHorizon);
    const float nose = _own.HasSensor() ? Dot(_own.GetSensor()->GetFrontOrigin() - own, forward) + 1 : 0;
    // The window reaches at least 1 m beyond the front, so that somebody beside a long bonnet
    // isn't left out.
    const float window = std::max(PredictAheadWindow, nose);
    for (const foundation::NearbyEntityHit& neighbour : _own.GetStoredNeighbours()) {
        Ref<Body> body;
        const Vector3 velocity =
            OwnVehicle::TryNeighbourBody(neighbour.EntityId, body) ? OwnVehicle::BodyVelocity(body) : Vector3{};
        // Within MergeBackClearance he would otherwise block the strip from the first step on,
        // though the vehicle only moves away from him. A neighbour whose body isn't found has
        // velocity 0 and is treated the same.
        if (velocity.Length() < MovingBodySpeed &&
            Dot(neighbour.Position - own, forward) < -_own.BodyHalfLength() - 3) {
            continue; // stands behind
        }
        for (float time = 0; time <= horizon; time += 0.25f) {
            // Where he is relative to this vehicle if both keep their present velocity: 30 m
            // behind and 10 m/s faster, he is 20 m behind after a second. The steps of 0.25
            // seconds leave gaps of 2.5 m at that speed.
            const Vector3 way = neighbour.Position - own + (velocity - _bb.Vehicle.Velocity) * time;
            const float ahead = Dot(forward, way);
            if (ahead >= -_settings.MergeBackClearance && ahead <= window &&
                std::abs(Dot(aside, way) - strip) <= PredictStripHalfWidth) {
                return false;
            }
        }
    }
    return true;
}

// It stands, or will have braked for somebody who does before it is in the next lane.
bool RoomBeside::PullsOutSlowly() const {
    const PerceptionHit& lead = GetLead();
    return _bb.Vehicle.Speed < slowPullOut ||
           (_leads.HasStandingLead() && lead.Distance < _own.BrakeNoticeDistance(_passes.FindGapBehind(lead)));
}

// Stricter than RearApproachSafe beside the vehicle, where anybody counts, and simpler behind it,
// where only somebody who moves does. The ignored body counts in neither place.
bool RoomBeside::LaneClearBehind(LaneSide side, float distance, float offset, const Ref<Body>& ignored) const {
    if (!_own.HasController() || !_own.HasSensor() || side == LaneSide::Unknown) {
        return true;
    }
    // A distance of 0 or less stands for MergeBackClearance.
    const float range = distance <= 0 ? _settings.MergeBackClearance : distance;
    const Vector3 from = _own.GetSensor()->GetRearOrigin() + GetWayAside(side, offset), forward = _own.GetBodyForward();
    if (!_own.NeighbourNear(from - forward * (range / 2), range / 2 + 3)) {
        return true;
    }
    const VehicleSensorProfile& profile = _own.GetSensor()->GetProfile();
    const Vector3 half{_own.GetSensor()->GetRearHalfWidth(), profile.rearHalfHeight, 1.5f};
    // The box reaches from 0.1 m behind the rear to 2.9 m before it, the stretch that the sweep
    // leaves out because it starts at the rear and goes backwards. The buffer is shared by all
    // vehicles and overwritten by each call: only the first count entries are valid, and they must
    // be read at once.
    const std::size_t count =
        engine::Physics::OverlapBox(from + forward * 1.4f, half, _own.GetBodyRotation(), _laneOverlapHits,
                                    {.layers = profile.vehicleMask | profile.playerMask, .ignored = _own.GetBody()});
    const bool isBeside =
        std::any_of(_laneOverlapHits.begin(), _laneOverlapHits.begin() + count, [&](const auto& each) {
            const Ref<Body> body = each->GetBody();
            return body && !OwnVehicle::PartOf(body, _own.GetBody()) && !OwnVehicle::PartOf(body, ignored);
        });
    engine::Hit hit;
    return !isBeside &&
           (!_own.SweepForVehicle(from, -forward, range, ignored, hit, true) || !OwnVehicle::BodyMoving(hit.body));
}

float RoomBeside::PullOutClearance() const {
    // 5 m at a standstill, halfway to MergeBackClearance at 4 m/s and all of it at 8 m/s.
    return engine::Lerp(5.0f, _settings.MergeBackClearance, _bb.Vehicle.Speed * 0.125f);
}

// Sweeps the lane beside along the route, leg by leg, so that bends are followed, and lets the
// first vehicle it meets decide. Where there is no route to follow or nothing is met, the way is
// clear.
bool RoomBeside::OncomingClear(LaneSide side, float offset) const {
    if (!_own.HasController() || !_own.HasSensor()) {
        return true;
    }
    const PerceptionHit& lead = GetLead();
    const std::vector<int>& route = _route.GetWaypoints();
    const auto index = static_cast<std::size_t>(_route.GetIndex());
    const float time = EstimatePassTime(), room = 10.0f;
    // One-way means that no travel edge leads from the next waypoint back to this one. The index
    // must be tested for below 0 first, since the cast turns -1 into a huge number that wraps to 0
    // when 1 is added.
    const bool isOneWay = _route.GetQuery() && _route.GetIndex() >= 0 && index + 1 < route.size() &&
                          !_route.IsTravelEdge(route[index + 1], route[index]);
    // On a one-way road a look past the lead is enough. Otherwise both ways during the pass count:
    // 5 seconds at 15 m/s against 15 m/s give 150 m, and 10 m to spare make 160, before the limits
    // apply.
    const float range = isOneWay ? std::min(_settings.OncomingCheckDistance,
                                            (lead.Has ? lead.Distance : 5.0f) + _settings.OvertakeClearDistance + 8.0f)
                                 : Clamp(time * (_bb.Vehicle.Speed + OncomingAssumedSpeed()) + room,
                                         _settings.OncomingCheckDistance, _settings.OncomingMaxDistance);
    Vector3 from = _own.GetSensor()->GetFrontOrigin() + GetWayAside(side, offset);
    // Only within BroadPhaseMaxWindow do the stored neighbours suffice to say that nobody is
    // there.
    if (range <= BroadPhaseMaxWindow && !_own.NeighbourNear(from + _own.GetBodyForward() * (range / 2), range / 2)) {
        return true;
    }
    Vector3 line, way;
    if (!_route.RoutePointAhead(0, line, way)) {
        return true;
    }
    // Sideways distance and height of the start over the route's line; every later point of the
    // sweep keeps both.
    const float beside = Dot(from - line, RightOf(way)), height = from.y - line.y;
    // The one being passed must not count as oncoming. During the pass that is the body noted for
    // it, since the lead may by then be another.
    const Ref<Body> passed = _bb.FreePass.Overtaking ? _bb.FreePass.LeadBody : lead.Body;
    float scanned = 0;
    for (float ahead = _bb.Vehicle.BumperAhead + OncomingCastStep; scanned < range; ahead += OncomingCastStep) {
        Vector3 point, direction;
        if (!_route.RoutePointAhead(ahead, point, direction)) {
            break;
        }
        const Vector3 to = point + RightOf(direction) * beside + Vector3{0, height, 0}, leg = to - from;
        // So short a leg gives no reliable direction. The look ends here, and what has been swept
        // so far was free.
        if (leg.Length() < 0.5f) {
            break;
        }
        const float length = std::min(leg.Length(), range - scanned);
        engine::Hit hit;
        if (_own.SweepForVehicle(from, leg.Normalized(), length, passed, hit)) {
            // Somebody coming at 15 m/s against 15 closes at 30, so a pass of 5 seconds wants him
            // more than 160 m away. One who drives the same way and is faster closes at nothing
            // and needs only 10 m.
            const float closing = _bb.Vehicle.Speed - Dot(OwnVehicle::BodyVelocity(hit.body), leg.Normalized());
            return scanned + hit.distance > time * std::max(0.0f, closing) + room;
        }
        scanned += length;
        from = to;
    }
    return true;
}

float RoomBeside::OncomingAssumedSpeed() const {
    // Nobody is assumed to come faster than the speed limit that applies to this vehicle.
    return std::min(_settings.AssumedOncomingSpeed, _bb.Wishes.SpeedLimitCapMS);
}

// Looks in the middle of the next lane, whatever offset the caller plans with. On false the
// distance and speed mean nothing.
bool RoomBeside::AdjacentLaneLead(LaneSide side, float range, float& distance, float& speed) const {
    distance = engine::infinity;
    speed = 0;
    engine::Hit hit;
    return side != LaneSide::Unknown &&
           _leads.LaneLeadAlongRoute(_settings.OvertakeLaneOffset * SignOf(side), range, true, distance, speed, hit);
}

// The lane beside is worth it: it is free, or moves faster, or will move when its light is green.
bool RoomBeside::PassLaneGains(LaneSide side) const {
    const PerceptionHit& lead = GetLead();
    if (lead.Body && _leads.StandsAskew(lead.Body) && !HasRoomPast(lead.Body, side)) {
        return false;
    }
    float distance, speed;
    engine::Hit hit;
    const float offset = _settings.OvertakeLaneOffset * SignOf(side);
    // Nobody up to a slot beyond the lead means that there is a place to go to.
    if (!lead.Has || !_leads.LaneLeadAlongRoute(offset, lead.Distance + PassLaneSlot, true, distance, speed, hit)) {
        return true;
    }
    if (_leads.StandsAskew(hit.body)) { // in both lanes
        return HasRoomPast(hit.body, side);
    }
    // Its own lead stands without waiting for a light, while the one beside does wait for one:
    // that lane will move, so standing there is no reason against it.
    const bool isQueue =
        _leads.LeadStands() && !Leads::LeadInControlQueue(lead) && Leads::WaitsForControl(FindVehicleId(*hit.body));
    return isQueue || speed > _bb.Situation.LeadSpeed + PassMinGain;
}

// The longer of two times: the way at the speed gained over the lead, and the way from rest at
// PassAccel. 40 m at 20 m/s past one who does 12 take 5 seconds by the first. A gain below 1 m/s
// counts as 1, and the result stays between 2 and 10 seconds.
float RoomBeside::EstimatePassTime() const {
    const float way = EstimatePassWay();
    const float faster = _bb.Wishes.BaseCruiseSpeed - std::min(_bb.Situation.LeadSpeed, _bb.Wishes.BaseCruiseSpeed);
    return Clamp(std::max(way / std::max(1.0f, faster), std::sqrt(2 * way / PassAccel)), 2.0f, 10.0f);
}

// The way gained on the lead: both lengths, the gap and a clearance before and behind. With 5 m
// each, a gap of 10 and a PassPastClearance of 3 that is 26 m.
float RoomBeside::EstimatePassWay() const {
    const float own = _own.OwnLength();
    const Ref<Body>& seen = GetLead().Body;
    // During a pass the length noted for it is used, as the body may no longer be the one in
    // front.
    const float lead = _bb.FreePass.LeadBody ? 2 * _bb.FreePass.LeadHalfLen
                                             : 2 * OwnVehicle::HalfExtentAlong(seen, _own.GetBodyForward(), 0.5f * own);
    const float gap = GetLead().Has ? GetLead().Distance : 5.0f;
    return own + gap + lead + 2 * _settings.PassPastClearance;
}

// --- How much room there is ---

float RoomBeside::SideRoom(LaneSide side) const {
    if (!_own.HasSensor()) {
        return 0;
    }
    // No more than the sensor's side length, as it can't vouch for anything beyond.
    return std::min(side == LaneSide::Left ? _bb.Perception.Snapshot.LeftDistance
                                           : _bb.Perception.Snapshot.RightDistance,
                    _own.GetSensor()->GetProfile().sideLength);
}

// At least the width of a lane and enough to get past the lead, but never more than the road
// allows. The limit wins, so on a narrow road the result can be too small to pass him.
float RoomBeside::PassOffsetFor(LaneSide side) const {
    float left, right;
    if (!_settings.UseRoadWidth || !_route.TryGetTravelHalfWidths(_route.GetIndex(), left, right)) {
        return _settings.OvertakeLaneOffset;
    }
    return std::min(std::max(_settings.OvertakeLaneOffset, FindOffsetPastLead(side)),
                    GetPassRoom(_route.GetIndex(), side));
}

// From the middle of its lane, wherever in it the lead stands.
float RoomBeside::FindOffsetPastLead(LaneSide side) const {
    const PerceptionHit& lead = GetLead();
    // A lead 0.5 m towards that side with a half width of 1, an own one of 0.9 and a margin of 0.5
    // ask for 2.9 m; on the other side 1.9 is enough.
    return lead.Body ? _route.BesideRoute(lead.Body->GetObject().GetPosition()) * SignOf(side) +
                           _leads.HalfWidthToPass(lead) + _own.BodyHalfWidth() + _settings.PassLateralMargin
                     : _leads.MinUsefulPassOffset();
}

// How far its middle may go aside there.
float RoomBeside::GetPassRoom(int index, LaneSide side) const {
    float left, right;
    // The widths must be known at this index; PassOffsetFor asks for them before it calls. Half a
    // road of 5.5 m leaves 4.3 to a vehicle with a half width of 0.9.
    _route.TryGetTravelHalfWidths(index, left, right);
    return (side == LaneSide::Right ? right : left) - _own.BodyHalfWidth() - roadMargin;
}

// Whether it fits between somebody who stands there and the edge of this half of the road.
bool RoomBeside::HasRoomPast(const Ref<Body>& body, LaneSide side) const {
    constexpr float leastGap = 0.3f;      // metres on each side: a driver with less plans his way through
    constexpr float ownLaneReach = 3.75f; // half of it and the shoulder: what lies beyond is the mouth of a yard
    const Vector3 place = body->GetObject().GetPosition();
    Vector3 line, way;
    float left, right;
    if (!_route.TryGetTravelHalfWidths(_route.GetIndex(), left, right) ||
        !_route.RoutePointAhead(DistXZ(place, _own.GetPosition()), line, way)) {
        return true;
    }
    // How far he reaches from the route's line towards that side, his turned body included.
    const float taken = Dot(place - line, RightOf(way)) * SignOf(side) +
                        OwnVehicle::HalfExtentAlong(body, RightOf(way), _settings.DefaultLeadHalfWidth);
    const float oncoming = _route.GetOncomingWidth(_route.GetIndex(), side);
    // With a half road of 5.5 m, 3.5 of oncoming lane and no level lane, the reach is 7.25. If he
    // takes 2, 5.25 remain, and a half width of 0.9 needs more than 2.4.
    const float reach = ownLaneReach + (HasLevelLaneAhead(side) ? _settings.OvertakeLaneOffset : oncoming);
    return std::min((side == LaneSide::Right ? right : left) + oncoming, reach) - taken >
           2 * (_own.BodyHalfWidth() + leastGap);
}

// Three tests in turn: nothing solid in the strip up to beyond the lead, then the edge of the road
// if its width is known, else level ground halfway and at the end. It needs the sensor and doesn't
// check for it.
bool RoomBeside::SqueezeClear(LaneSide side, float shift) const {
    Vector3 line, way;
    const bool hasLine = _route.RoutePointAhead(0, line, way);
    const Vector3 forward = hasLine ? way : _own.GetBodyForward();
    const Vector3 nose = _own.GetSensor()->GetFrontOrigin(), from = nose + RightOf(forward) * (shift * SignOf(side));
    const VehicleSensorProfile& profile = _own.GetSensor()->GetProfile();
    const float length = GetLead().Distance + SqueezeLookPast;
    engine::Hit hit;
    if (engine::Physics::BoxCast(from,
                                 {_own.BodyHalfWidth() + _bb.FreePass.SqueezeMargin, profile.forwardHalfHeight, 0.1f},
                                 Quaternion::LookRotation(forward), forward, length, hit,
                                 {.layers = profile.GetObstacleQueryMask(), .ignored = _own.GetBody()}) &&
        !OwnVehicle::PartOf(hit.body, _own.GetBody())) {
        return false;
    }
    float left, right;
    if (_settings.UseRoadWidth && hasLine && _route.TryGetTravelHalfWidths(_route.GetIndex(), left, right)) {
        const float beside = Dot(from - line, RightOf(way));
        // The shifted nose may lie on either side of the line, so its own sign picks the half of
        // the road, not the side asked for.
        return _own.BodyHalfWidth() + std::abs(beside) <= (beside >= 0 ? right : left) - _bb.FreePass.SqueezeMargin;
    }
    return GroundLevelWith(from + forward * (length / 2), nose) && GroundLevelWith(from + forward * length, nose);
}

// No kerb and no ditch lies between both places.
bool RoomBeside::GroundLevelWith(Vector3 probe, Vector3 reference) {
    engine::Hit there, here;
    // A ray that finds no ground, or finds a body instead, gives no height to compare, and the
    // answer is no.
    return engine::Physics::Raycast({probe + Vector3::Up() * 2, Vector3::Down()}, 4, there) && !there.body &&
           engine::Physics::Raycast({reference + Vector3::Up() * 0.2f, Vector3::Down()}, 3, here) && !here.body &&
           std::abs(there.point.y - here.point.y) <= SqueezeKerbTolerance;
}

bool RoomBeside::HasWallBeside(Vector3 place, Vector3 aside, float within) {
    // Two heights, so that a low wall and one with a gap at the bottom are both met. A hit with a
    // body is no wall, and at least 0.1 m keeps the ray from having no length.
    return std::ranges::any_of(std::array{0.25f, 0.7f}, [&](float height) {
        engine::Hit hit;
        return Physics::Raycast({place + Vector3::Up() * height, aside}, std::max(within, 0.1f), hit) && !hit.body;
    });
}

} // namespace ai_vehicles
