// How much room a vehicle needs to steer round another one, and how fast it may creep past.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Time;

namespace {

// Stands in for the player's vehicle, whose width LeadHalfWidth doesn't look up on the intent
// board.
constexpr float playerHalfWidth = 1.25f;
// Just short of a quarter turn, so that in CanSteerClear the sine keeps growing with the angle and
// the cosine stays above 0.
constexpr float farthestTurn = 1.5f; // radians
// About 5 degrees. Less than that counts as parallel, and the lead's own direction is used.
constexpr float straight = 0.996f;   // cosine between a lane and who stands straight in it
// About 45 degrees. Beyond that the lane says nothing about how to get round him.
constexpr float alongLane = 0.7f;    // and who stands askew, but not across it

} // namespace

// Metres that it has to gain on the lead, not metres of road: from the gap behind him to a
// clearance in front of him. Without a lead in sight it reckons with a gap of 5.
float VehicleContext::EstimatePassWay() const {
    const float own = OwnLength();
    const Ref<Body>& seen = _bb.Perception.Snapshot.Forward.Body;
    const float lead =
        _bb.FreePass.LeadBody ? 2 * _bb.FreePass.LeadHalfLen : 2 * HalfExtentAlong(seen, GetBodyForward(), 0.5f * own);
    const float gap = _bb.Perception.Snapshot.Forward.Has ? _bb.Perception.Snapshot.Forward.Distance : 5.0f;
    return own + gap + lead + 2 * PassPastClearance;
}

// The longer of two times: at the full difference in speed, and when it has to gain that speed
// first. For a way of 30 at 10 m/s behind one who does 4, the first is 30 / 6 = 5 s. The
// difference counts as 1 m/s at least, so a lead as fast as itself doesn't divide by zero.
float VehicleContext::EstimatePassTime() const {
    const float way = EstimatePassWay();
    const float faster = _bb.Wishes.BaseCruiseSpeed - std::min(_bb.Situation.LeadSpeed, _bb.Wishes.BaseCruiseSpeed);
    return Clamp(std::max(way / std::max(1.0f, faster), std::sqrt(2 * way / PassAccel)), 2.0f, 10.0f);
}

float VehicleContext::OncomingAssumedSpeed() const {
    return std::min(AssumedOncomingSpeed, _bb.Wishes.SpeedLimitCapMS);
}

// Looks along the lane in which it would pass, bending with the route. `offset` below 0 stands for
// the usual OvertakeLaneOffset. Without a controller, a sensor or a route it has nothing to look
// with and answers true.
bool VehicleContext::OncomingClear(LaneSide side, float offset) const {
    if (!_hasController || !_hasSensor) {
        return true;
    }
    const float shift = (offset < 0 ? OvertakeLaneOffset : offset) * SignOf(side);
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const std::vector<int>& route = GetRoute();
    const auto index = static_cast<std::size_t>(GetIndex());
    const float time = EstimatePassTime(), room = 10.0f;
    // One-way when the graph has no edge back from the next node to this one. Without `_query` it
    // counts as two-way, which makes it look farther.
    const bool isOneWay =
        _query && GetIndex() >= 0 && index + 1 < route.size() && !HasBackEdge(route[index + 1], route[index]);
    // Both vehicles eat up the road while it passes: 5 s at 8 m/s against an assumed 12 gives 5 *
    // 20 + 10 = 110 metres, before the limits. On a one-way road it needs to see only a little
    // past the lead.
    const float range =
        isOneWay ? std::min(OncomingCheckDistance, (lead.Has ? lead.Distance : 5.0f) + OvertakeClearDistance + 8.0f)
                 : Clamp(time * (_bb.Vehicle.Speed + OncomingAssumedSpeed()) + room, OncomingCheckDistance,
                         OncomingMaxDistance);
    Vector3 from = _sensor->GetFrontOrigin() + GetBodyRight() * shift;
    // A cheap way out: nobody in the circle over the whole range spares the casts. A range beyond
    // the window is always cast.
    if (range <= BroadPhaseMaxWindow && !NeighbourNear(from + GetBodyForward() * (range / 2), range / 2)) {
        return true;
    }
    Vector3 line, way;
    if (!RoutePointAhead(0, line, way)) {
        return true;
    }
    // How far the cast starts beside the route and above it. Both stay the same at each step, so
    // the casts run parallel to the route through its bends.
    const float beside = Dot(from - line, RightOf(way)), height = from.y - line.y;
    // The one that is being passed mustn't count as somebody who comes towards it.
    const Ref<Body> passed = _bb.FreePass.Overtaking ? _bb.FreePass.LeadBody : lead.Body;
    float scanned = 0;
    for (float ahead = _bb.Vehicle.BumperAhead + OncomingCastStep; scanned < range; ahead += OncomingCastStep) {
        Vector3 point, direction;
        // Where the route ends, the search ends as well, and what has been scanned so far was
        // free.
        if (!RoutePointAhead(ahead, point, direction)) {
            break;
        }
        const Vector3 to = point + RightOf(direction) * beside + Vector3{0, height, 0}, leg = to - from;
        if (leg.Length() < 0.5f) {
            break;
        }
        const float length = std::min(leg.Length(), range - scanned);
        engine::Hit hit;
        if (SweepForVehicle(from, leg.Normalized(), length, passed, hit)) {
            // Own 8 m/s against an oncoming 10 closes at 18, so for 5 s it needs more than 5 * 18
            // + 10 = 100 metres. One who drives away faster would give a negative value; it counts
            // as 0, and the 10 metres remain. The first vehicle found decides.
            const float closing = _bb.Vehicle.Speed - Dot(BodyVelocity(hit.body), leg.Normalized());
            return scanned + hit.distance > time * std::max(0.0f, closing) + room;
        }
        scanned += length;
        from = to;
    }
    return true;
}

// Finds the nearest vehicle that is neither itself nor the passed one. `hit` means something only
// when this returns true. `withPlayer` adds the player's layers.
bool VehicleContext::SweepForVehicle(Vector3 from, Vector3 direction, float length, const Ref<Body>& passed,
                                     engine::Hit& hit, bool withPlayer) const {
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    const Vector3 half{_sensor->GetRearHalfWidth(), profile.rearHalfHeight, 0.1f};
    const Quaternion rotation = Quaternion::LookRotation(direction);
    const engine::QueryFilter filter{.layers = profile.vehicleMask | (withPlayer ? profile.playerMask : 0),
                                     .ignored = _body};
    const auto counts = [&](const engine::Hit& each) {
        return each.body && !PartOf(each.body, _body) && !PartOf(each.body, passed);
    };
    // One cast is enough when it hits nothing, or somebody who counts. Only when itself or the
    // passed one comes first must it collect all hits, to see who is behind them.
    if (!engine::Physics::BoxCast(from, half, rotation, direction, length, hit, filter)) {
        return false;
    }
    if (counts(hit)) {
        return true;
    }
    const std::size_t count =
        engine::Physics::BoxCastAll(from, half, rotation, direction, length, _oncomingHits, filter);
    // The first hit didn't count, so its distance mustn't win against those that do.
    hit.distance = engine::infinity;
    for (const engine::Hit& each : std::span(_oncomingHits).first(count)) {
        if (counts(each) && each.distance < hit.distance) {
            hit = each;
        }
    }
    return hit.distance < engine::infinity;
}

// True also when the list can't be relied on: not filled, or with more neighbours than the buffer
// holds. The caller then takes the trouble to cast.
bool VehicleContext::NeighbourNear(Vector3 center, float radius) const {
    if (_neighbourTotal < 0 || _neighbourTotal > static_cast<int>(_neighbourBuf.size())) {
        return true;
    }
    const float reach = radius + NeighbourPad();
    return std::any_of(_neighbourBuf.begin(), _neighbourBuf.begin() + _neighbourTotal, [&](const auto& neighbour) {
        return Flat(neighbour.Position - center).SquareLength() <= reach * reach;
    });
}

// Radius of the circle at full lock: the distance of the axles divided by the tangent of the
// steering angle. 3.5 metres at 35 degrees give 3.5 / 0.7 = 5. The limits keep the tangent away
// from 0 and from a right angle. 0 means that there is no controller, and callers check for that.
float VehicleContext::MinTurnRadius() const {
    if (!_hasController) {
        return 0;
    }
    const VehicleConfig& config = _controller->GetConfig();
    const float angle = Clamp(config.MaxSteer, 1.0f, 80.0f) * engine::degreesToRadians;
    return (config.WheelDistance > 0.1f ? config.WheelDistance : 2.5f) / std::tan(angle);
}

// At full lock from where it looks now: `turned` radians away from the lead's line already.
bool VehicleContext::CanSteerClear(float forwardRoom, float lateralGap, float leadHalfWidth, float turned) const {
    const float radius = MinTurnRadius(), need = leadHalfWidth + PassLateralMargin;
    if (radius <= 0) {
        // Without a turning circle it can't count on steering: it has to be far enough aside
        // already.
        return lateralGap >= BodyHalfWidth() + need;
    }
    // Where on the turning circle it ends up, measured along the lead's line. Driving on from
    // `turned` adds the room to the sine part: a radius of 8, a room of 4 and a turn of 0 reach 4.
    const float reach = radius * std::sin(turned) + std::max(0.0f, forwardRoom);
    if (reach >= radius) {
        return true; // it could turn right across
    }
    const float cosine = std::sqrt(std::max(0.0f, 1 - reach * reach / (radius * radius)));
    // Sideways gain on the way there. For the example the cosine is 0.866, and 8 - 8 * 0.866 =
    // 1.07 metres. Turned the wrong way it loses some first: from -0.5 radians until it is
    // parallel, 8 * (0.878 - 1) = -0.98.
    const float aside = radius * std::cos(turned) - radius * cosine;
    // The own half width shrinks with the cosine, since a turned nose is narrower across the
    // lead's line. The lead's half width and the margin count in full.
    return lateralGap + aside >= cosine * BodyHalfWidth() + need;
}

// Searches for the least room with which CanSteerClear agrees. 0 when it gets past from here,
// infinity when the turning circle is unknown, so callers have to limit the result before they add
// it to a distance.
float VehicleContext::ForwardRoomToClear(float lateralGap, float leadHalfWidth, float turned) const {
    if (CanSteerClear(0, lateralGap, leadHalfWidth, turned)) {
        return 0;
    }
    float low = 0, high = 2 * MinTurnRadius(); // room for any turn
    if (high <= 0) {
        return engine::infinity;
    }
    // `high` always holds a room that was enough, hence it is the one returned. Ten halvings of 16
    // metres leave an error below 2 centimetres.
    for (int i = 0; i < 10; ++i) {
        const float middle = (low + high) / 2;
        (CanSteerClear(middle, lateralGap, leadHalfWidth, turned) ? high : low) = middle;
    }
    return high;
}

// The less air between the two flanks, the slower. With a centre gap of 2.8 and half widths of
// 1.25 each, 0.3 metres are left; if PassAlongsideClear were 0.55, that would be halfway between
// the two speeds.
float VehicleContext::PassCreepSpeed(float centreGap, float leadHalfWidth) const {
    const float clearance = centreGap - BodyHalfWidth() - leadHalfWidth;
    return engine::Lerp(GraphCreepSpeed, PassAlongsideSpeed, (clearance - 0.05f) / (PassAlongsideClear - 0.05f));
}

// Steers hard while it isn't clear yet, and at the same time holds the distance that it needs for
// steering. `room` shrinks as it turns and gains ground sideways, so the stop moves closer to the
// lead step by step.
void VehicleContext::PassCreep(const PerceptionHit& lead, float lateralGap, float leadHalfWidth, float side) {
    const float room = ForwardRoomToClear(lateralGap, leadHalfWidth, TurnedFrom(lead.Body)), radius = MinTurnRadius();
    if (room > 0 && radius > 0 && lead.Distance - PassCreepGap < room + CreepFullLockSlack) {
        // The point where a quarter turn at full lock ends, as far ahead as it is aside. A target
        // farther ahead would turn the wheels less.
        _bb.Wishes.Target = GetPosition() + GetBodyForward() * radius + GetBodyRight() * (radius * side);
        _bb.Wishes.Next = _bb.Wishes.Target; // else the wheels turn back towards the old one
    }
    // The gap counts from the vehicle's middle, hence BumperAhead. PassTriggerMax keeps it finite
    // when ForwardRoomToClear returns infinity.
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, lead.Point,
                                             PassCreepGap + std::min(room, PassTriggerMax) + _bb.Vehicle.BumperAhead,
                                             "creeping past"));
    _bb.Arbiter.Submit(
        DrivingIntent::SpeedCap(IntentPriority::Follow, PassCreepSpeed(lateralGap, leadHalfWidth), "creeping past"));
}

bool VehicleContext::GraphPassCanStart() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (!lead.Has) {
        return true;
    }
    if (lead.Distance < PullOutMinGap) {
        return false;
    }
    // A lead that moves makes room himself, so the turning circle is only checked for one who
    // stands or crawls.
    if (_bb.Situation.BlockerSpeed >= 1 || !_hasBody) {
        return true;
    }
    return CanSteerClear(lead.Distance - PassCreepGap, LateralGapTo(lead.Body, lead.Point), LeadHalfWidth(),
                         TurnedFrom(lead.Body));
}

float VehicleContext::GraphPassLateralGap() const {
    return _bb.GraphPass.LeadBody ? LateralGapTo(_bb.GraphPass.LeadBody, {}) : 0.0f;
}

// From the own nose to the lead's middle line. While passing it counts from the side on which it passes, so that it is
// below 0 for who still stands on the other one.
float VehicleContext::LateralGapTo(const Ref<Body>& body, Vector3 fallback) const {
    if (!_hasBody) {
        return 0;
    }
    // Measured at the nose, because that is what has to get past the lead's tail first.
    const Vector3 nose = GetPosition() + GetBodyForward() * _bb.Vehicle.BumperAhead;
    if (!body) {
        return std::abs(Dot(nose - fallback, GetBodyRight()));
    }
    const float aside = Dot(nose - body->GetObject().GetPosition(), RightOf(GetWayPast(body)));
    // Passing on the left with the nose 2 metres left of him gives 2; still 1 metre to his right
    // gives -1, so it isn't taken for room.
    return IsBesideGraphPass(body) ? aside * SignOf(_bb.GraphPass.Side) : std::abs(aside);
}

// How far it looks away from the line of the lead that it passes, in radians, towards the side of the pass.
float VehicleContext::TurnedFrom(const Ref<Body>& body) const {
    // 0 for anybody who isn't being passed, as there is no side towards which it could be turned.
    const bool isFreePass = _bb.FreePass.Overtaking && body && body == _bb.FreePass.LeadBody;
    if (!isFreePass && !IsBesideGraphPass(body)) {
        return 0;
    }
    // Comes in degrees, positive to the right. On the left side the sign flips, so -20 degrees
    // become 0.35 radians towards the pass.
    const float degrees = engine::SignedAngle(GetWayPast(body), Flat(GetBodyForward()), Vector3::Up());
    return Clamp(degrees * engine::degreesToRadians * SignOf(isFreePass ? _bb.FreePass.Side : _bb.GraphPass.Side),
                 -farthestTurn, farthestTurn);
}

// The direction in which this one gets past it: along where it looks, or along its lane when it stands askew.
Vector3 VehicleContext::GetWayPast(const Ref<Body>& lead) const {
    const engine::SceneObject& object = lead->GetObject();
    const Vector3 place = object.GetPosition();
    // Keeps the answer for a lead that stands still. Otherwise it could change with each metre
    // that this vehicle comes closer, and the gap to him would jump.
    if (!(_wayPastLead == lead) || BodyMoving(lead) || Distance(place, _wayPastPlace) > 0.1f) {
        _wayPastLead = lead;
        _wayPastPlace = place;
        _wayPast = Flat(object.GetForward()).Normalized();
        Vector3 line, lane; // the own one: beside it there may be one into a yard
        if (!BodyMoving(lead) && RoutePointAhead(DistXZ(place, GetPosition()), line, lane)) {
            // 20 degrees askew agree by 0.94 and take the lane. 3 degrees (0.999) count as
            // straight and 60 (0.5) as across: both keep the lead's own direction.
            const float agreement = std::abs(Dot(lane, _wayPast));
            _wayPast = agreement > alongLane && agreement < straight ? lane : _wayPast;
        }
    }
    // Turned to where this vehicle looks, so that right and left mean the same for both, even when
    // the lead faces it.
    return _wayPast * (Dot(_wayPast, GetBodyForward()) < 0 ? -1.0f : 1.0f);
}

// GetWayPast differs from his own direction only when it chose the lane, and that is what counts
// as askew. Needs a body. Who drives, or passes somebody himself, is only turning.
bool VehicleContext::StandsAskew(const Ref<Body>& lead) const {
    const Vector3 forward = Flat(lead->GetObject().GetForward()).Normalized();
    return !BodyMoving(lead) && !OvertakeTicket::IsPassing(FindVehicleId(*lead)) &&
           std::abs(Dot(GetWayPast(lead), forward)) < straight;
}

// Half as wide as the strip that it takes from whoever wants past it.
float VehicleContext::HalfWidthToPass(const PerceptionHit& lead) const {
    return lead.Body ? HalfExtentAlong(lead.Body, RightOf(GetWayPast(lead.Body)), LeadHalfWidth()) : LeadHalfWidth();
}

bool VehicleContext::IsBesideGraphPass(const Ref<Body>& body) const {
    return body && _bb.Maneuver.Overtaking && body == _bb.GraphPass.LeadBody && _bb.GraphPass.Side != LaneSide::Unknown;
}

float VehicleContext::GraphPassClearNeed() const {
    return BodyHalfWidth() + _bb.GraphPass.LeadHalfWidth + PassLateralMargin;
}

float VehicleContext::LeadHalfWidth() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool isOnFoot = lead.Class == ObstacleClass::Player && lead.OtherVehicleId == VehicleId::None;
    if (!lead.Has) {
        return DefaultLeadHalfWidth;
    }
    if (lead.Class == ObstacleClass::Pedestrian || isOnFoot) {
        return PedestrianHalfWidth;
    }
    if (lead.Body && StandsAskew(lead.Body)) {
        return HalfExtentAlong(lead.Body, RightOf(GetWayPast(lead.Body)), playerHalfWidth);
    }
    if (lead.Class == ObstacleClass::Player) {
        return playerHalfWidth;
    }
    // A width of next to nothing on the board counts as not given.
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) && intent.HalfWidth > 0.05f
               ? intent.HalfWidth
               : DefaultLeadHalfWidth;
}

bool VehicleContext::IsFreePassLead(const PerceptionHit& lead) const {
    if (!_bb.FreePass.Overtaking || _bb.FreePass.Aborted) {
        return false;
    }
    // The id decides when there is one. Otherwise the collider does, but not None, or else two
    // unknown ones would count as the same.
    return _bb.FreePass.LeadId != VehicleId::None
               ? lead.OtherVehicleId == _bb.FreePass.LeadId
               : _bb.FreePass.LeadCollider != ColliderId::None && lead.ColliderId == _bb.FreePass.LeadCollider;
}

// Near him it must be slow, far enough from him it needn't be. The 0.8 keeps a small overshoot in
// speed from ending the creeping.
bool VehicleContext::IsSlowOrClear(float lateralGap, float leadHalfWidth) const {
    return _bb.Vehicle.Speed <= PassCreepSpeed(lateralGap, leadHalfWidth) + 0.8f ||
           lateralGap >= BodyHalfWidth() + leadHalfWidth + PassLateralMargin;
}

// Without a body it can't measure the gap, so the slowest creeping has to do.
bool VehicleContext::FreePassPlayerClear(const PerceptionHit& lead) const {
    if (!_hasBody) {
        return _bb.Vehicle.Speed <= GraphCreepSpeed + 0.3f;
    }
    return IsSlowOrClear(LateralGapTo(_bb.FreePass.LeadBody, lead.Point), _bb.FreePass.LeadHalfWidth);
}

bool VehicleContext::IsGraphPassLeadOfLaneLeft(const PerceptionHit& lead) const {
    // Holds only for a while after the pass began. After that he is treated as an ordinary lead
    // again.
    return _bb.Maneuver.Overtaking && _bb.GraphPass.LeadBody && lead.Body == _bb.GraphPass.LeadBody &&
           Time::GetNow() - _bb.GraphPass.CommitTime < GraphPassCreepWindow &&
           IsSlowOrClear(GraphPassLateralGap(), _bb.GraphPass.LeadHalfWidth);
}

bool VehicleContext::PassCreepLead(const PerceptionHit& lead) const {
    // Creeping closer is for one who stands. The gap to a moving lead would change while it
    // steers.
    if (!lead.Has || BodyMoving(lead.Body)) {
        return false;
    }
    const bool isFreePassLead = IsFreePassLead(lead) && _bb.FreePass.LeadStationary &&
                                (lead.Class != ObstacleClass::Player || FreePassPlayerClear(lead));
    return isFreePassLead || IsGraphPassLeadOfLaneLeft(lead);
}

bool VehicleContext::LeadBlocksPassing() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    VehicleIntent intent;
    // Only a lead close ahead can hand on that he is blocked himself; farther off there may still
    // be a way round him.
    return lead.Has && IsVehicleLike(lead.Class) && lead.Distance < StopGap + 3 &&
           VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) && intent.PassBlockedUntil > Time::GetNow();
}

void VehicleContext::StampPassFailure(float seconds) {
    // A shorter wait never cuts a longer one: with 30 noted, 5 seconds at time 20 leave it at 30.
    _bb.Pass.FailedUntil = std::max(_bb.Pass.FailedUntil, Time::GetNow() + seconds);
}

bool VehicleContext::PullingOut() const { return Time::GetNow() < _bb.Pass.PullOutUntil; }

// Follows one who passes it as if he were its lead already, so that he finds his way back in.
void VehicleContext::KeepPasserSlot(const PerceptionHit& forward) {
    const bool hasVehicle = forward.Has && forward.OtherVehicleId != VehicleId::None;
    const Ref<Body> lead = hasVehicle ? forward.Body : Ref<Body>();
    if (!_slotPasserBody) {
        if (hasVehicle && IsFreePassing(forward.OtherVehicleId)) {
            HoldSlotFor(lead, forward.OtherVehicleId);
        } else if (!(_lastLeadBody == lead) && IsFreePassing(_lastLeadId)) {
            // The lead has pulled out and is gone from the forward hit, yet he passes somebody and
            // may need his place back. That is why the last lead is remembered.
            HoldSlotFor(_lastLeadBody, _lastLeadId);
        }
    }
    if (lead) {
        _lastLeadBody = lead;
        _lastLeadId = forward.OtherVehicleId;
    }
    if (!_slotPasserBody) {
        return;
    }
    const engine::SceneObject& passer = _slotPasserBody->GetObject();
    const Vector3 forwardWay = GetBodyForward();
    const float ahead = Dot(passer.GetPosition() - GetPosition(), forwardWay);
    const bool isOtherNearer =
        lead && !(lead == _slotPasserBody) && Dot(forward.Point - GetPosition(), forwardWay) < ahead;
    // Lets go when he is gone, has finished, looks more than 60 degrees away, has fallen back
    // beside it, or somebody else is nearer ahead and matters more.
    if (!_slotPasserBody->IsActiveAndEnabled() || !IsFreePassing(_slotPasserId) ||
        Dot(passer.GetForward(), forwardWay) <= 0.5f || ahead <= 0 || isOtherNearer) {
        HoldSlotFor({}, VehicleId::None);
        return;
    }
    VehicleIntent intent;
    const bool isKnown = VehicleIntentBoard::TryGetIntent(_slotPasserId, intent) && intent.HalfLength > 0.05f;
    // Stops for his tail, not his middle: 12 metres ahead with a half length of 5 puts the point 7
    // metres ahead. An unknown length counts as 5 metres in all.
    _bb.Arbiter.Submit(DrivingIntent::StopAt(
        IntentPriority::Follow, GetPosition() + forwardWay * (ahead - (isKnown ? intent.HalfLength : 2.5f)),
        StopGap + _bb.Vehicle.BumperAhead, "room for one who passes"));
}

bool VehicleContext::IsFreePassing(VehicleId vehicle) {
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(vehicle, intent) && intent.FreePassing;
}

void VehicleContext::HoldSlotFor(const Ref<Body>& passer, VehicleId passerId) {
    _slotPasserBody = passer;
    _slotPasserId = passerId;
}

Vector3 VehicleContext::BodyVelocity(const Ref<Body>& body) { return body ? body->GetVelocity() : Vector3{}; }

} // namespace ai_vehicles
