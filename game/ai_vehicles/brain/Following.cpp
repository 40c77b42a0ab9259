// Keeps a gap to whoever is ahead, stands behind who stands, and stops for people.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/control/TrafficRuleSystem.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float comfortableBrakes = 0.6f; // of the full ones
constexpr float usualDeceleration = 6.867f;
constexpr float longestPullOut = 25.0f; // metres
constexpr float roomToComeBack = 12.0f; // metres, for who comes past somebody in this lane
constexpr float roomToPullOut = 2.0f;   // more than the bend itself takes

} // namespace

float VehicleContext::SegDistXZ(Vector3 point, Vector3 from, Vector3 to) {
    const Vector3 leg = Flat(to - from), way = Flat(point - from);
    const float length = leg.SquareLength();
    const float share = length > 1e-6f ? engine::Clamp01(Dot(way, leg) / length) : 0.0f;
    return (way - leg * share).Length();
}

float VehicleContext::DistXZ(Vector3 a, Vector3 b) { return Flat(a - b).Length(); }

float VehicleContext::BrakeNoticeDistance(float gap) const {
    const float deceleration = _hasController ? BrakingDeceleration() : usualDeceleration;
    return _bb.Vehicle.Speed * NoticeLatency +
           _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * comfortableBrakes * deceleration) + gap;
}

bool VehicleContext::LateralManeuverActive() const {
    const ManeuverState& maneuver = _bb.Maneuver;
    return (_bb.Place.EaseOffset > 0.01f && !_bb.Place.KeepOnlyEase) || _bb.FreePass.Overtaking ||
           _bb.Place.GiveWaySide != LaneSide::Unknown || maneuver.Overtaking ||
           maneuver.PendingSide != LaneSide::Unknown || maneuver.RouteLaneSide != LaneSide::Unknown ||
           Time::GetNow() - maneuver.LastLaneChangeTime < LaneChangeEaseTime;
}

NodeStatus VehicleContext::FollowOrStop() {
    TakeTurns();
    if (IsInTightPass()) {
        FollowTightPass();
        return NodeStatus::Success;
    }
    KeepClearOfTightPasses();
    AskForRoomToPass();
    AnticipateCutIn();
    _bb.Place.OffPathColliderId = ColliderId::None;
    BrakeForStaticInPath();
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    AdoptPassLead(lead);
    GuardUnseenGraphPassLead(lead);
    KeepPasserSlot(lead);
    FollowRouteLead(lead);
    if (!lead.Has || CreepPastLead(lead) || BrakeInEmergency(lead) || DrivesBesideLead(lead)) {
        _bb.Held.ParkedBehindLead = false;
        return NodeStatus::Success;
    }
    FollowLead(lead);
    return NodeStatus::Success;
}

// What stands beside the path, or is being passed.
bool VehicleContext::CreepPastLead(const PerceptionHit& lead) {
    if (BodyMoving(lead.Body)) {
        return false;
    }
    if (lead.Class != ObstacleClass::Pedestrian && !PassCreepLead(lead) && HitOffPath(lead.Point, lead.Distance, -1)) {
        _bb.Place.OffPathColliderId = lead.ColliderId;
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::Follow, OffPathCrawlSpeed, "something beside the path"));
        return true;
    }
    if (!IsGraphPassLeadOfLaneLeft(lead)) {
        return false;
    }
    AimPastLead(lead.Distance);
    PassCreep(lead, GraphPassLateralGap(), _bb.GraphPass.LeadHalfWidth, SignOf(_bb.GraphPass.Side));
    return true;
}

// To the middle of the next lane, level with the tail of the lead that stands in this one.
void VehicleContext::AimPastLead(float distance) {
    const Vector3 way = _bb.GraphPass.LanePoint - GetPosition(), right = RightOf(_bb.GraphPass.Axis);
    const float ahead = std::max(PassCloseAim, distance + _bb.Vehicle.BumperAhead);
    if (Dot(_bb.GraphPass.Axis, way) > ahead) {
        _bb.Wishes.Target = GetPosition() + _bb.GraphPass.Axis * ahead + right * Dot(right, way);
        _bb.Wishes.Next = _bb.Wishes.Target + _bb.GraphPass.Axis * 2;
    }
    const Vector3 aside = right * FindShiftPastLead();
    _bb.Wishes.Target += aside;
    _bb.Wishes.Next += aside;
}

// Metres to the right: who stands across the line between two lanes needs more room than the next lane gives.
float VehicleContext::FindShiftPastLead() const {
    if (OvertakeTicket::IsPassing(FindVehicleId(*_bb.GraphPass.LeadBody))) {
        return 0; // that one will be gone soon
    }
    const float sign = SignOf(_bb.GraphPass.Side), need = GraphPassClearNeed() + 0.1f;
    const float gap = -BesideRoute(_bb.GraphPass.LeadBody->GetObject().GetPosition()) * sign;
    float left, right;
    if (gap >= need || gap < 0 || !TryGetTravelHalfWidths(GetIndex(), left, right)) {
        return 0;
    }
    const float room = (_bb.GraphPass.Side == LaneSide::Right ? right : left) - BodyHalfWidth() - SqueezeMargin;
    return std::min(need - gap, std::max(0.0f, room)) * sign;
}

bool VehicleContext::BrakeInEmergency(const PerceptionHit& lead) {
    if (!_bb.Situation.EmergencyImminent || PassCreepLead(lead)) {
        return false;
    }
    _bb.Recovery.StopIsControl = true;
    _bb.Recovery.EmergencyBrake = true;
    _bb.Wishes.DesiredSpeed = 0;
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::EmergencyBrake, lead.Point,
                                             StopGap * 0.5f + _bb.Vehicle.BumperAhead, "emergency"));
    return true;
}

// He pulls out into the lane that this one has chosen, too.
bool VehicleContext::TakesSameLane(const Ref<Body>& lead) const {
    const float reach = BodyHalfWidth() + HalfExtentAlong(lead, GetBodyRight(), DefaultLeadHalfWidth);
    return !_bb.FreePass.Overtaking && std::abs(BesideRoute(lead->GetObject().GetPosition())) < reach;
}

bool VehicleContext::DrivesBesideLead(const PerceptionHit& lead) {
    const bool goesAlong = lead.Heading.SquareLength() > 0.1f && Dot(GetBodyForward(), lead.Heading) > 0.5f;
    if (LateralManeuverActive() && IsVehicleLike(lead.Class) && BodyMoving(lead.Body) && goesAlong &&
        LateralGapTo(lead.Body, lead.Point) > MinUsefulPassOffset() && !TakesSameLane(lead.Body)) {
        return true;
    }
    if (!IsFreePassLead(lead) || !(IsVehicleLike(lead.Class) || _bb.FreePass.Squeezing)) {
        return false;
    }
    const float gap = LateralGapTo(_bb.FreePass.LeadBody, lead.Point);
    if (_bb.FreePass.LeadStationary && _bb.FreePass.FromRest && _hasBody &&
        gap < BodyHalfWidth() + _bb.FreePass.LeadHalfWidth + PassLateralMargin) {
        PassCreep(lead, gap, _bb.FreePass.LeadHalfWidth, SignOf(_bb.FreePass.Side));
    }
    return true; // the pass itself minds its lead
}

// Behind who stands for no reason it leaves enough room to pull out.
float VehicleContext::FindGapBehind(const PerceptionHit& lead) const {
    float gap = StopGap + _bb.Vehicle.BumperAhead;
    if (_bb.Situation.LeadIsStationary && IsVehicleLike(lead.Class)) {
        const float room = ForwardRoomToClear(LateralGapTo(lead.Body, lead.Point), LeadHalfWidth());
        gap = std::max(gap, _bb.Vehicle.BumperAhead + (LeadInControlQueue(lead)
                                                           ? std::min(room + PassCreepGap + PullOutSlack, StopGap + 2)
                                                           : std::min(room, longestPullOut) + roomToPullOut));
    }
    if (IsFreePassing(lead.OtherVehicleId) && Dot(lead.Heading, GetBodyForward()) < 0) {
        return gap + roomToComeBack;
    }
    return OvertakeTicket::IsPassing(lead.OtherVehicleId) ? gap + PullOutMinGap : gap;
}

void VehicleContext::FollowLead(const PerceptionHit& lead) {
    const float gap = FindGapBehind(lead);
    const bool goesAlong = lead.Heading.SquareLength() < 0.1f || Dot(GetBodyForward(), lead.Heading) > 0.3f;
    const bool mayPark = IsVehicleLike(lead.Class) && goesAlong && !PullingOut();
    const bool staysParked =
        _bb.Held.ParkedBehindLead && mayPark && lead.Distance <= _parkReleaseDistance && _bb.Situation.LeadSpeed <= 1;
    const bool parksNow = !staysParked && mayPark && _bb.Situation.LeadIsStationary && _bb.Vehicle.Speed < 0.6f &&
                          lead.Distance < gap - _bb.Vehicle.BumperAhead + 1;
    if (parksNow) {
        _parkReleaseDistance = lead.Distance + 1.5f;
    }
    _bb.Held.ParkedBehindLead = staysParked || parksNow;
    if (_bb.Held.ParkedBehindLead) {
        _bb.Wishes.DesiredSpeed = 0;
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, lead.Point, gap,
                                             _bb.Situation.LeadIsStationary ? "standing lead" : "lead"));
}

// While it pulls out, the lead that stands in the old lane may drop out of sight.
void VehicleContext::GuardUnseenGraphPassLead(const PerceptionHit& forward) {
    if (!_bb.Maneuver.Overtaking || !_bb.GraphPass.LeadBody || !_hasBody || !_hasSensor ||
        forward.Body == _bb.GraphPass.LeadBody ||
        !BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) {
        return;
    }
    const float gap = GraphPassLateralGap();
    if (gap >= GraphPassClearNeed()) {
        return;
    }
    const engine::SceneObject& lead = _bb.GraphPass.LeadBody->GetObject();
    const Vector3 tail = lead.GetPosition() - lead.GetForward() * _bb.GraphPass.LeadHalfLen;
    const float ahead = Dot(tail - _sensor->GetFrontOrigin(), lead.GetForward());
    const bool isClear = gap - BodyHalfWidth() - _bb.GraphPass.LeadHalfWidth > 0.05f,
               isMoving = BodyMoving(_bb.GraphPass.LeadBody);
    if (!isClear && (isMoving || ahead > UnseenLeadCreepZone)) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, tail,
                                                 _bb.Vehicle.BumperAhead + (isMoving ? StopGap : UnseenLeadCreepZone),
                                                 "unseen lead"));
    } else if (!isMoving) {
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::Follow,
                                                   PassCreepSpeed(gap, _bb.GraphPass.LeadHalfWidth), "unseen lead"));
    }
    if (!isMoving) {
        AimPastLead(ahead > -1 ? std::max(0.0f, ahead) : FreePassAimDistance);
    }
}

// In bends the senses look past the lead.
void VehicleContext::FollowRouteLead(const PerceptionHit& forward) {
    Vector3 line, way;
    if (_bb.Vehicle.Speed < RouteLeadMinSpeed || (forward.Has && forward.Distance < RouteLeadBoxReach) ||
        _bb.FreePass.Overtaking || !RoutePointAhead(0, line, way) ||
        std::abs(Dot(GetPosition() - line, RightOf(way))) > RouteLeadOnLine) {
        _routeLeadBody = {};
        return;
    }
    const double now = Time::GetNow();
    if (now >= _routeLeadNextCast) {
        _routeLeadNextCast = now + RouteLeadInterval;
        _routeLeadBody = {};
        const float notice = BrakeNoticeDistance(StopGap);
        float distance, speed;
        engine::Hit hit;
        if (LaneLeadAlongRoute(0, forward.Has ? std::min(forward.Distance, notice) : notice, true, distance, speed,
                               hit)) {
            const float whole = hit.body->GetVelocity().Length();
            if ((whole < 1 || speed > whole / 2) && !(hit.body == _bb.GraphPass.LeadBody)) {
                _routeLeadBody = hit.body;
                _routeLeadLocal = hit.body->GetObject().InverseTransformPoint(hit.point);
            }
        }
    }
    if (_routeLeadBody && _routeLeadBody->IsActiveAndEnabled()) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow,
                                                 _routeLeadBody->GetObject().TransformPoint(_routeLeadLocal),
                                                 StopGap + _bb.Vehicle.BumperAhead, "lead round the bend"));
    }
}

bool VehicleContext::LaneLeadAlongRoute(float offset, float range, bool withPlayer, float& distance, float& speed,
                                        engine::Hit& leadHit) const {
    distance = engine::infinity;
    speed = 0;
    leadHit = {};
    const int size = static_cast<int>(GetRoute().size());
    if (!_hasController || !_hasSensor || GetIndex() < 0 || GetIndex() >= size) {
        return false;
    }
    const Vector3 lane = GetLaneForward();
    Vector3 from = _sensor->GetFrontOrigin() + RightOf(lane) * offset, way = lane;
    if (!NeighbourNear(from, range)) {
        return false;
    }
    const float lift = from.y - WaypointPos(GetIndex()).y;
    float walked = 0;
    for (int i = GetIndex(); i < size && walked < range; ++i) {
        const Vector3 here = WaypointPos(i), onward = i + 1 < size ? Flat(WaypointPos(i + 1) - here) : Vector3{};
        way = onward.SquareLength() > 0.01f ? onward.Normalized() : way;
        const Vector3 to = here + RightOf(way) * offset + Vector3{0, lift, 0}, leg = to - from;
        if (leg.Length() < 0.5f || Dot(leg, lane) <= 0) {
            continue;
        }
        const float length = std::min(leg.Length(), range - walked);
        if (SweepForVehicle(from, leg.Normalized(), length, {}, leadHit, withPlayer)) {
            distance = walked + leadHit.distance;
            speed = Dot(BodyVelocity(leadHit.body), leg.Normalized());
            return true;
        }
        walked += length;
        from = to;
    }
    return false;
}

void VehicleContext::BrakeForStaticInPath() {
    _bb.Place.StaticBlocking = false;
    const PerceptionHit& obstacle = _bb.Perception.Snapshot.Obstacle;
    const float half = BodyHalfWidth();
    if (!obstacle.Has || HitOffPath(obstacle.Point, obstacle.Distance, half + StaticClearance)) {
        StayClearOfStatic();
        return;
    }
    SteerAwayFromStatic(obstacle.Point, half);
    const float braking = _bb.Vehicle.Speed * StaticBrakeLatency +
                          _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * std::max(BrakingDeceleration(), 1.0f));
    if (obstacle.Distance <= braking + StaticStopGap &&
        !HitOffPath(obstacle.Point, obstacle.Distance, half + StaticPathMargin)) {
        _bb.Place.StaticBlocking = true;
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::EmergencyBrake, obstacle.Point,
                                                 _bb.Vehicle.BumperAhead + StaticStopGap, "obstacle"));
    }
}

void VehicleContext::SteerAwayFromStatic(Vector3 point, float half) {
    if (DistXZ(point, GetPosition()) > std::max(StaticNotice, 2 * _bb.Vehicle.Speed)) {
        return StayClearOfStatic();
    }
    const float beside = BesideRoute(point);
    const bool isDeadAhead = std::abs(beside) < StaticDeadAhead;
    const bool toLeft = isDeadAhead ? SideRoom(LaneSide::Left) > SideRoom(LaneSide::Right) : beside >= 0;
    const LaneSide side = toLeft ? LaneSide::Left : LaneSide::Right;
    const float shift =
        std::min({half + StaticClearance - std::abs(beside), StaticMaxSteer, SideRoom(side) - SqueezeMargin});
    if (shift > 0.01f) {
        _staticPassed = point;
        _bb.Place.StaticShift = shift * SignOf(side);
    }
    StayClearOfStatic();
}

// What it steers round is out of sight once it is beside it.
void VehicleContext::StayClearOfStatic() {
    const float ahead = _hasSensor ? Dot(_staticPassed - _sensor->GetRearOrigin(), GetBodyForward()) : -StaticLength;
    if (_bb.Place.StaticShift == 0 || ahead < -StaticLength || ahead > OwnLength() + 2 * StaticNotice) {
        _bb.Place.StaticShift = 0;
        return;
    }
    const Vector3 aside = RightOf(GetLaneForward()) * _bb.Place.StaticShift;
    _bb.Wishes.Target += aside;
    _bb.Wishes.Next += aside;
}

bool VehicleContext::HitOffPath(Vector3 point, float hitDistance, float limit) const {
    const int size = static_cast<int>(GetRoute().size());
    if (!_hasSensor || size < 2) {
        return false;
    }
    if (limit < 0) {
        limit = std::max(BodyHalfWidth() + OffPathMargin, _sensor->GetForwardHalfWidth() + 0.2f);
    }
    const float range = std::max({BrakeNoticeDistance(StopGap * PedestrianGapFactor), 15.0f, hitDistance + 5});
    const Vector3 nose = _sensor->GetFrontOrigin();
    float nearest = SegDistXZ(point, nose, _bb.Wishes.Target), length = DistXZ(nose, _bb.Wishes.Target);
    if (range > length) {
        nearest = std::min(nearest, SegDistXZ(point, _bb.Wishes.Target, _bb.Wishes.Next));
        length += DistXZ(_bb.Wishes.Target, _bb.Wishes.Next);
    }
    // Beside its lane it doesn't follow the waypoints.
    for (int i = GetIndex() + 2; _bb.Place.EaseOffset < 0.01f && i < size && length < range && nearest > limit; ++i) {
        nearest = std::min(nearest, SegDistXZ(point, WaypointPos(i - 1), WaypointPos(i)));
        length += DistXZ(WaypointPos(i - 1), WaypointPos(i));
    }
    return limit < nearest;
}

// In a bend a vehicle looks straight at another one, but both follow their lanes.
bool VehicleContext::ComesAlongOtherLane(const Ref<Body>& body) const {
    constexpr float straight = 0.9f; // cosine between his way and the lane
    const Vector3 velocity = BodyVelocity(body);
    if (Dot(velocity, GetBodyForward()) > -MovingBodySpeed) {
        return false;
    }
    const Vector3 place = body->GetObject().GetPosition();
    float ahead = DistXZ(place, GetPosition());
    Vector3 line, way;
    if (!FindRouteBeside(place, ahead, line, way) || Dot(velocity, way) > -straight * velocity.Length()) {
        return false;
    }
    const Vector3 right = RightOf(way);
    const float own =
        _bb.Place.StaticShift + _bb.Place.EaseOffset * SignOf(_bb.Place.EaseSide); // it may just be dodging something
    return std::abs(Dot(place - line, right) - own) >
           BodyHalfWidth() + HalfExtentAlong(body, right, DefaultLeadHalfWidth) + CutInMargin;
}

NodeStatus VehicleContext::YieldPedestrian() {
    YieldAtZebra();
    const PerceptionHit &person = _bb.Perception.Snapshot.Pedestrian, &lead = _bb.Perception.Snapshot.Forward;
    if (person.Class != ObstacleClass::Player || PlayerStopStands(person)) {
        ConsiderSoft(person);
    }
    if (lead.Has && lead.Class == ObstacleClass::Player && PlayerStopStands(lead)) {
        ConsiderSoft(lead);
    }
    return NodeStatus::Success;
}

// Out of a junction it crosses the way of those who walk while the vehicles of that street have red. Whoever is on the
// road and comes towards its way will be there when it arrives.
void VehicleContext::YieldAtZebra() {
    constexpr float farthest = 4.0f, inTheWay = 0.6f, lookahead = 20.0f; // metres
    constexpr float zebraReach = 12.0f;                                  // of its far edge, behind the junction
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const bool comesFromJunction =
        _bb.Control.CurrentBox ||
        (rules && rules->TryGetIntersectionBoxAt(GetPosition() - GetBodyForward() * zebraReach));
    if (!comesFromJunction || !_hasSensor) {
        return;
    }
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    Vector3 there, way;
    RoutePointAhead(lookahead, there, way); // in a turn the zebra lies beside its nose
    way = Flat(there - GetPosition()).Normalized();
    const std::size_t count = engine::Physics::BoxCastAll(
        _sensor->GetFrontOrigin(), {farthest, profile.pedestrianHalfHeight, 0.1f}, Quaternion::LookRotation(way), way,
        std::max(BrakeNoticeDistance(StopGap), profile.pedestrianLength), _oncomingHits,
        {.layers = profile.pedestrianMask});
    const engine::Hit* nearest = nullptr;
    for (const engine::Hit& hit : std::span(_oncomingHits).first(count)) {
        const engine::SceneObject& person = hit.collider->GetObject();
        const float beside = BesideRoute(person.GetPosition());
        const bool comes = Dot(person.GetForward(), RightOf(way)) * beside < -0.5f * std::abs(beside);
        const bool isInWay = std::abs(beside) < BodyHalfWidth() + inTheWay;
        if ((isInWay || (comes && std::abs(beside) < farthest)) && (!nearest || hit.distance < nearest->distance)) {
            nearest = &hit;
        }
    }
    if (nearest) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::PedestrianYield,
                                                 _sensor->GetFrontOrigin() + way * nearest->distance,
                                                 StopGap + _bb.Vehicle.BumperAhead, "people on a zebra"));
    }
}

// The player's bus is kept clear of, unless it is just being passed.
bool VehicleContext::PlayerStopStands(const PerceptionHit& hit) const {
    if (IsInTightPass() || PassCreepLead(hit) || (IsFreePassLead(hit) && BodyMoving(hit.Body))) {
        return false;
    }
    return hit.ColliderId == ColliderId::None || hit.ColliderId != _bb.Place.OffPathColliderId;
}

void VehicleContext::ConsiderSoft(const PerceptionHit& hit) {
    if (!hit.Has) {
        return;
    }
    float gap = StopGap * PedestrianGapFactor + _bb.Vehicle.BumperAhead;
    if (hit.Class == ObstacleClass::Player && hit.Body && !BodyMoving(hit.Body)) {
        gap = std::max(gap, FindGapBehind(hit));
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::PedestrianYield, hit.Point, gap,
                                             hit.Class == ObstacleClass::Player ? "player" : "pedestrian"));
    if (Distance(GetPosition(), hit.Point) < gap + ControlWaitSlack && !InOpposingHalf()) {
        _bb.Recovery.StopIsControl = true;
    }
}

} // namespace ai_vehicles
