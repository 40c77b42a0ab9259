/*
 * Turns what is sensed ahead into stop points, speed caps and sideways shifts of the steering
 * target. Stops and caps go to the blackboard's arbiter as intents with a priority, while shifts
 * are added to the wished target and the point after it, which must have been set before. The
 * steps also share a note of the collider that stands beside the path: BrakeForStaticInPath clears
 * it, FollowLead may set it and YieldPedestrian reads it, so they have to run in that order for
 * the note to count. Leads round a bend are cast for at intervals and held in between.
 */
#include "game/ai_vehicles/brain/Following.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/control/IntersectionCoordinator.h"
#include "game/traffic/control/TrafficRuleSystem.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace ai_vehicles {

using engine::Time;

// A next cast at zero is already due, so a new life does not wait out the interval of the old one.
void Following::Reset() {
    _routeLeadBody = nullptr;
    _routeLeadNextCast = 0;
    _waitedForPlayer = 0;
}

// Slowly past what stands beside the path, and past the lead of a pass.
bool Following::CreepPastLead(const PerceptionHit& lead) {
    // False leaves the lead to the emergency and gap checks of FollowLead; true means that it is
    // dealt with and gets no stop there.
    if (OwnVehicle::BodyMoving(lead.Body)) {
        return false;
    }
    // Something that stands for long and across the route is not crept past here, even where the
    // point that was hit lies off the path.
    if (lead.Class != ObstacleClass::Pedestrian && !_passes.PassCreepLead(lead) &&
        _leads.HitOffPath(lead.Point, lead.Distance, -1) &&
        !(_leads.StandsForLong(lead) && _leads.StandsAcrossRoute(lead.Body))) {
        // PlayerStopStands compares with this, so that the player's bus, crept past here, does not
        // get a full stop from YieldPedestrian in the same round.
        _bb.Place.OffPathColliderId = lead.ColliderId;
        _bb.Arbiter.Submit(
            DrivingIntent::SpeedCap(IntentPriority::Follow, OffPathCrawlSpeed, "something beside the path"));
        return true;
    }
    if (!_passes.IsGraphPassLeadOfLaneLeft(lead)) {
        return false;
    }
    AimPastLead(lead.Distance);
    _passes.PassCreep(lead, _passes.GraphPassLateralGap(), _bb.GraphPass.LeadHalfWidth, SignOf(_bb.GraphPass.Side));
    return true;
}

// To the middle of the next lane, level with the tail of the lead that stands in this one.
void Following::AimPastLead(float distance) {
    const Vector3 way = _bb.GraphPass.LanePoint - _own.GetPosition(), right = RightOf(_bb.GraphPass.Axis);
    const float ahead = std::max(_settings.PassCloseAim, distance + _bb.Vehicle.BumperAhead);
    // Pulls the target closer along the axis but keeps its whole sideways offset, so the vehicle
    // steers out more sharply. With the lane point 20 m ahead and 3.5 m to the right, and 8 m to
    // the lead, the target comes to lie 8 m ahead and still 3.5 m to the right.
    if (Dot(_bb.GraphPass.Axis, way) > ahead) {
        _bb.Wishes.Target = _own.GetPosition() + _bb.GraphPass.Axis * ahead + right * Dot(right, way);
        _bb.Wishes.Next = _bb.Wishes.Target + _bb.GraphPass.Axis * 2;
    }
    const Vector3 aside = right * FindShiftPastLead();
    _bb.Wishes.Target += aside;
    _bb.Wishes.Next += aside;
}

// Metres to the right: a vehicle across the line between two lanes needs more room than the next lane gives.
float Following::FindShiftPastLead() const {
    if (OvertakeTicket::IsPassing(FindVehicleId(*_bb.GraphPass.LeadBody))) {
        return 0; // that one will be gone soon
    }
    const float sign = SignOf(_bb.GraphPass.Side), need = _passes.GraphPassClearNeed() + 0.1f;
    // How far the lead's middle lies from the route, counted away from the side of the pass.
    // Passing on the left with the lead 2.0 m to the right of the route gives 2.0; if 2.6 is
    // needed and there is 0.4 m of room, the result is 0.4 m to the left.
    const float gap = -_route.BesideRoute(_bb.GraphPass.LeadBody->GetObject().GetPosition()) * sign;
    float left, right;
    // Below zero the lead's middle is on the passing side of the route, where a shift to that side
    // would not lead away from it.
    if (gap >= need || gap < 0 || !_route.TryGetTravelHalfWidths(_route.GetIndex(), left, right)) {
        return 0;
    }
    const float room =
        (_bb.GraphPass.Side == LaneSide::Right ? right : left) - _own.BodyHalfWidth() - _settings.SqueezeMargin;
    return std::min(need - gap, std::max(0.0f, room)) * sign;
}

bool Following::BrakeInEmergency(const PerceptionHit& lead) {
    if (!_bb.Situation.EmergencyImminent || _passes.PassCreepLead(lead)) {
        return false;
    }
    _own.NoteControlStop();
    _bb.Recovery.EmergencyBrake = true;
    _bb.Wishes.DesiredSpeed = 0;
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::EmergencyBrake, lead.Point,
                                             _settings.StopGap * 0.5f + _bb.Vehicle.BumperAhead, "emergency"));
    return true;
}

void Following::FollowLead(const PerceptionHit& lead) {
    // The order counts: what stands beside the path gets its crawl before the emergency check can
    // stop for it. Whichever of these takes the lead also ends the parking.
    if (!lead.Has || CreepPastLead(lead) || BrakeInEmergency(lead) || _passes.DrivesBesideLead(lead)) {
        _bb.Held.ParkedBehindLead = false;
        return;
    }
    const float gap = _passes.FindGapBehind(lead);
    // A lead without a clear heading counts as going along. Otherwise the directions may differ by
    // up to about 72 degrees, so one that crosses or comes towards it is followed but not parked
    // behind.
    const bool goesAlong = lead.Heading.SquareLength() < 0.1f || Dot(_own.GetBodyForward(), lead.Heading) > 0.3f;
    const bool mayPark = IsVehicleLike(lead.Class) && goesAlong && !_passes.PullingOut();
    // Starting again takes more than stopping did, so small changes in distance do not make it
    // inch forward. Parked at 2.5 m, it stays until the lead is beyond 4.0 m or faster than 1 m/s;
    // the limit is not moved while it stays parked.
    const bool staysParked =
        _bb.Held.ParkedBehindLead && mayPark && lead.Distance <= _parkReleaseDistance && _bb.Situation.LeadSpeed <= 1;
    // The gap counts from the vehicle's own position but the lead's distance from its nose, hence
    // the bumper is taken off. A gap of 6 m with 2.5 m to the bumper parks it below 4.5 m.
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
void Following::GuardUnseenGraphPassLead(const PerceptionHit& forward) {
    // If the forward sense reports this very body, FollowLead takes care of it.
    if (!_bb.Maneuver.Overtaking || !_bb.GraphPass.LeadBody || !_own.HasBody() || !_own.HasSensor() ||
        forward.Body == _bb.GraphPass.LeadBody ||
        !_leads.BodyNotYetPassed(_bb.GraphPass.LeadBody, _bb.GraphPass.LeadHalfLen)) {
        return;
    }
    const float gap = _passes.GraphPassLateralGap();
    if (gap >= _passes.GraphPassClearNeed()) {
        return;
    }
    const engine::SceneObject& lead = _bb.GraphPass.LeadBody->GetObject();
    const Vector3 tail = lead.GetPosition() - lead.GetForward() * _bb.GraphPass.LeadHalfLen;
    // Along the lead's own axis, from the nose to its tail; negative once the nose is beyond the
    // tail.
    const float ahead = Dot(tail - _own.GetSensor()->GetFrontOrigin(), lead.GetForward());
    const bool isClear = gap - _own.BodyHalfWidth() - _bb.GraphPass.LeadHalfWidth > 0.05f,
               isMoving = OwnVehicle::BodyMoving(_bb.GraphPass.LeadBody);
    // Without 5 cm between the flanks it stops behind a moving lead, or at the edge of the creep
    // zone behind a standing one, from where it creeps on. Half widths of 1.25 and 1.0 m with a
    // lateral gap of 2.6 m leave 0.35 m, which is clear: then a standing lead gives a speed cap
    // and a moving one nothing.
    if (!isClear && (isMoving || ahead > UnseenLeadCreepZone)) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(
            IntentPriority::Follow, tail,
            _bb.Vehicle.BumperAhead + (isMoving ? _settings.StopGap : UnseenLeadCreepZone), "unseen lead"));
    } else if (!isMoving) {
        _bb.Arbiter.Submit(DrivingIntent::SpeedCap(
            IntentPriority::Follow, _passes.PassCreepSpeed(gap, _bb.GraphPass.LeadHalfWidth), "unseen lead"));
    }
    if (!isMoving) {
        // Up to 1 m beyond the tail the aim stays close; after that it moves out ahead, as the way
        // past is then along the flank.
        AimPastLead(ahead > -1 ? std::max(0.0f, ahead) : _settings.FreePassAimDistance);
    }
}

// In bends the senses look past the lead, in hairpins also when it drives slowly.
void Following::FollowRouteLead(const PerceptionHit& forward) {
    constexpr float alike = 0.8f; // cosine
    Vector3 line, way;
    // A hairpin is where the route, one braking distance ahead, points more than about 37 degrees
    // away from the nose.
    const bool isInHairpin = _bb.Vehicle.Speed > HairpinLeadMinSpeed && _route.IsOnNarrowRoad() &&
                             _route.RoutePointAhead(_own.BrakeNoticeDistance(_settings.StopGap), line, way) &&
                             Dot(way, _own.GetBodyForward()) < alike;
    const bool seesEnough =
        _bb.Vehicle.Speed < RouteLeadMinSpeed || (forward.Has && forward.Distance < RouteLeadBoxReach);
    // This call overwrites the point and direction of the hairpin test with those at distance
    // zero, which the sideways check needs. Dropping the held lead here keeps an old stop from
    // coming back later.
    if ((seesEnough && !isInHairpin) || _bb.FreePass.Overtaking || !_route.RoutePointAhead(0, line, way) ||
        std::abs(Dot(_own.GetPosition() - line, RightOf(way))) > RouteLeadOnLine) {
        _routeLeadBody = {};
        return;
    }
    const double now = Time::GetNow();
    if (now >= _routeLeadNextCast) {
        _routeLeadNextCast = now + RouteLeadInterval;
        _routeLeadBody = {};
        const float notice = _own.BrakeNoticeDistance(_settings.StopGap);
        float distance, speed;
        engine::Hit hit;
        // Looks no farther than what the forward sense has hit, as anything behind that is hidden
        // by a nearer lead.
        if (_leads.LaneLeadAlongRoute(0, forward.Has ? std::min(forward.Distance, notice) : notice, true, distance,
                                      speed, hit)) {
            const float whole = hit.body->GetVelocity().Length();
            // Keeps bodies whose speed along the route is more than half their whole speed: of 6
            // m/s, 4 along the route counts and 2 does not. Below 1 m/s the direction says too
            // little to judge by.
            if ((whole < 1 || speed > whole / 2) && !(hit.body == _bb.GraphPass.LeadBody)) {
                _routeLeadBody = hit.body;
                // Held in the body's own space, so between casts the stop point moves and turns
                // along with it.
                _routeLeadLocal = hit.body->GetObject().InverseTransformPoint(hit.point);
            }
        }
    }
    if (_routeLeadBody && _routeLeadBody->IsActiveAndEnabled()) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow,
                                                 _routeLeadBody->GetObject().TransformPoint(_routeLeadLocal),
                                                 _settings.StopGap + _bb.Vehicle.BumperAhead, "lead round the bend"));
    }
}

void Following::BrakeForStaticInPath() {
    _bb.Place.OffPathColliderId = ColliderId::None;
    _bb.Place.StaticBlocking = false;
    const PerceptionHit& obstacle = _bb.Perception.Snapshot.Obstacle;
    const float half = _own.BodyHalfWidth();
    // With nothing in the way now, an earlier shift still has to be held until that thing is
    // passed.
    if (!obstacle.Has || _leads.HitOffPath(obstacle.Point, obstacle.Distance, half + StaticClearance)) {
        StayClearOfStatic();
        return;
    }
    SteerAwayFromStatic(obstacle.Point, half);
    // The way covered before the brakes bite plus the braking distance: 10 m/s at 5 m/s² makes the
    // second part 10 m. The lower limit of 1 keeps a very weak deceleration from making it
    // endless.
    const float braking = _bb.Vehicle.Speed * StaticBrakeLatency +
                          _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * std::max(_own.BrakingDeceleration(), 1.0f));
    if (obstacle.Distance <= braking + StaticStopGap &&
        !_leads.HitOffPath(obstacle.Point, obstacle.Distance, half + StaticPathMargin)) {
        _bb.Place.StaticBlocking = true;
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::EmergencyBrake, obstacle.Point,
                                                 _bb.Vehicle.BumperAhead + StaticStopGap, "obstacle"));
    }
}

void Following::SteerAwayFromStatic(Vector3 point, float half) {
    // Two seconds of driving, so 30 m at 15 m/s, but no less than the fixed notice distance.
    if (DistXZ(point, _own.GetPosition()) > std::max(StaticNotice, 2 * _bb.Vehicle.Speed)) {
        return StayClearOfStatic();
    }
    const float beside = _route.BesideRoute(point);
    // Almost in the middle, the sign of the offset says little about the better side, so the side
    // with more room decides, and the right one if both are equal.
    const bool isDeadAhead = std::abs(beside) < StaticDeadAhead;
    const bool toLeft = isDeadAhead ? _room.SideRoom(LaneSide::Left) > _room.SideRoom(LaneSide::Right) : beside >= 0;
    const LaneSide side = toLeft ? LaneSide::Left : LaneSide::Right;
    // The smallest of what is needed, what may be steered and what fits. Half a width of 1.2 m,
    // 0.5 m of clearance and an offset of 0.4 m need 1.3 m; with 1.1 m of room and a margin of 0.3
    // m it gets at most 0.8 m.
    const float shift = std::min(
        {half + StaticClearance - std::abs(beside), StaticMaxSteer, _room.SideRoom(side) - _settings.SqueezeMargin});
    // A shift too small to matter leaves the earlier one and its point in force, so
    // StayClearOfStatic can go on with those.
    if (shift > 0.01f) {
        _staticPassed = point;
        _bb.Place.StaticShift = shift * SignOf(side);
    }
    StayClearOfStatic();
}

// What it steers round is out of sight once it is beside it.
void Following::StayClearOfStatic() {
    const float ahead = _own.HasSensor() ? Dot(_staticPassed - _own.GetSensor()->GetRearOrigin(), _own.GetBodyForward())
                                         : -StaticLength;
    // Measured from the rear, so the shift lasts until the whole vehicle is past. A point far
    // ahead belongs to another place and ends it, too.
    if (_bb.Place.StaticShift == 0 || ahead < -StaticLength || ahead > _own.OwnLength() + 2 * StaticNotice) {
        _bb.Place.StaticShift = 0;
        return;
    }
    // This adds to the wishes, so it must run once for each newly set target; a second call would
    // double the shift.
    const Vector3 aside = RightOf(_route.GetLaneForward()) * _bb.Place.StaticShift;
    _bb.Wishes.Target += aside;
    _bb.Wishes.Next += aside;
}

// The player may turn up as the person or as the lead, so both are looked at. It reports success
// even when it stops, since the stop goes through the arbiter.
NodeStatus Following::YieldPedestrian() {
    YieldAtZebra();
    const PerceptionHit &person = _bb.Perception.Snapshot.Pedestrian, &lead = GetLead();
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
void Following::YieldAtZebra() {
    constexpr float farthest = 4.0f, inTheWay = 0.6f, lookahead = 20.0f; // metres
    constexpr float zebraReach = 12.0f;                                  // of its far edge, behind the junction
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const bool comesFromJunction =
        _bb.Control.CurrentBox ||
        (rules && rules->TryGetIntersectionBoxAt(_own.GetPosition() - _own.GetBodyForward() * zebraReach));
    if (!comesFromJunction || !_own.HasSensor()) {
        return;
    }
    const VehicleSensorProfile& profile = _own.GetSensor()->GetProfile();
    Vector3 there, way;
    _route.RoutePointAhead(lookahead, there, way); // in a turn the zebra lies beside its nose
    way = Flat(there - _own.GetPosition()).Normalized();
    std::array<engine::Hit, 8> hits;
    // Covers 4 m to each side, as far as it needs to brake but at least the profile's length. No
    // more than eight hits are looked at.
    const std::size_t count =
        engine::Physics::BoxCastAll(_own.GetSensor()->GetFrontOrigin(), {farthest, profile.pedestrianHalfHeight, 0.1f},
                                    Quaternion::LookRotation(way), way,
                                    std::max(_own.BrakeNoticeDistance(_settings.StopGap), profile.pedestrianLength),
                                    hits, {.layers = profile.pedestrianMask});
    const engine::Hit* nearest = nullptr;
    for (const engine::Hit& hit : std::span(hits).first(count)) {
        const engine::SceneObject& person = hit.collider->GetObject();
        const float beside = _route.BesideRoute(person.GetPosition());
        // True when the person faces the route within 60 degrees of straight towards it. At 3 m to
        // the right, facing left gives -3, below -1.5, and counts; walking along the route gives 0
        // and does not.
        const bool comes = Dot(person.GetForward(), RightOf(way)) * beside < -0.5f * std::abs(beside);
        const bool isInWay = std::abs(beside) < _own.BodyHalfWidth() + inTheWay;
        if ((isInWay || (comes && std::abs(beside) < farthest)) && (!nearest || hit.distance < nearest->distance)) {
            nearest = &hit;
        }
    }
    if (nearest) {
        // The stop point lies on its own line at the distance of the hit, not at the person, who
        // may stand well to the side.
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::PedestrianYield,
                                                 _own.GetSensor()->GetFrontOrigin() + way * nearest->distance,
                                                 _settings.StopGap + _bb.Vehicle.BumperAhead, "people on a zebra"));
    }
}

// It keeps clear of the player's bus, unless it is just passing that.
bool Following::PlayerStopStands(const PerceptionHit& hit) const {
    if (_tightPass.IsUnderWay() || _passes.PassCreepLead(hit) ||
        (_passes.IsFreePassLead(hit) && OwnVehicle::BodyMoving(hit.Body))) {
        return false;
    }
    // Without an id there is nothing to compare: both being none would look like a match and drop
    // the stop.
    return hit.ColliderId == ColliderId::None || hit.ColliderId != _bb.Place.OffPathColliderId;
}

void Following::ConsiderSoft(const PerceptionHit& hit) {
    if (!hit.Has) {
        return;
    }
    float gap = _settings.StopGap * _settings.PedestrianGapFactor + _bb.Vehicle.BumperAhead;
    // Behind a standing bus the gap is at least that of FollowLead, so both ask for a consistent
    // halt.
    if (hit.Class == ObstacleClass::Player && hit.Body && !OwnVehicle::BodyMoving(hit.Body)) {
        gap = std::max(gap, _passes.FindGapBehind(hit));
    }
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::PedestrianYield, hit.Point, gap,
                                             hit.Class == ObstacleClass::Player ? "player" : "pedestrian"));
    // Noted slightly before the halt itself: with a gap of 5 m and a slack of 1 m, from 6 m on. In
    // the opposing half it is not noted.
    if (Distance(_own.GetPosition(), hit.Point) < gap + _settings.ControlWaitSlack && !_route.InOpposingHalf()) {
        _own.NoteControlStop();
    }
}

} // namespace ai_vehicles
