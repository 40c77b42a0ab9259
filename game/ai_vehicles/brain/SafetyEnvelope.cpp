#include "game/ai_vehicles/brain/SafetyEnvelope.h"

#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/SafetyEnvelope.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

void SafetyEnvelope::AnticipateCutIn() {
    _bb.Wishes.CutInHorn = false;
    Vector3 line, way;
    if (_bb.Vehicle.Speed < 1 || !_own.HasController() || !_own.HasBody() || !_own.HasSensor() ||
        !_route.RoutePointAhead(0, line, way)) {
        return;
    }
    const Watch watch{.front = _own.GetSensor()->GetFrontOrigin(),
                      .beside = Dot(_own.GetBody()->GetObject().GetPosition() - line, RightOf(way)),
                      .reach = std::min(_own.BrakeNoticeDistance(_settings.CutInKeepGap), CutInMaxReach)};
    float nearest = engine::infinity;
    Ref<Body> player;
    if (OwnVehicle::TryPlayerBody(player)) {
        nearest = FindCutIn(player, OwnVehicle::GetPlayerHalf(), watch);
    }
    for (const foundation::NearbyEntityHit& neighbour : _own.GetStoredNeighbours()) {
        Ref<Body> body;
        if (!OwnVehicle::TryNeighbourBody(neighbour.EntityId, body) || body == player) {
            continue;
        }
        VehicleIntent intent;
        const bool isKnown = VehicleIntentBoard::TryGetIntent(FindVehicleId(*body), intent);
        if (isKnown && intent.ControlStop) {
            continue; // a vehicle that waits at a light stays there
        }
        const float distance = FindCutIn(body,
                                         {intent.HalfWidth > 0.05f ? intent.HalfWidth : _settings.DefaultLeadHalfWidth,
                                          intent.HalfLength > 0.05f ? intent.HalfLength : CutInHalfLength},
                                         watch);
        if (distance < nearest && !OwnVehicle::PartOf(body, _own.GetBody())) {
            nearest = distance;
        }
    }
    if (nearest < engine::infinity) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, watch.front + _own.GetBodyForward() * nearest,
                                                 _bb.Vehicle.BumperAhead + _settings.CutInKeepGap, "cuts in"));
        _bb.Wishes.CutInHorn = nearest < CutInHornDistance;
    }
}

// Metres ahead at which the other one will be in the way; infinite when he won't. `half` is his half width and length.
float SafetyEnvelope::FindCutIn(const Ref<Body>& other, engine::Vector2 half, const Watch& watch) const {
    constexpr float never = engine::infinity;
    const engine::SceneObject& object = other->GetObject();
    const Vector3 forward = _own.GetBodyForward(), itsForward = object.GetForward(), itsRight = RightOf(itsForward);
    const float extent = half.y * std::abs(Dot(forward, itsForward)) + half.x * std::abs(Dot(forward, itsRight));
    const float now = Dot(forward, object.GetPosition() - watch.front);
    Vector3 line, way;
    float ahead = now;
    if (now < -extent || now > watch.reach + extent ||
        !_route.FindRouteBeside(object.GetPosition(), ahead, line, way) || !AreLevel(object.GetPosition(), line)) {
        return never;
    }
    const Vector3 velocity = OwnVehicle::BodyVelocity(other), right = RightOf(way);
    const float along = Dot(velocity, way), aside = Dot(velocity, right);
    const float lateral = Dot(object.GetPosition() - line, right) - watch.beside;
    if (along < -0.7f * velocity.Length() || lateral * aside >= 0 || std::abs(aside) < _settings.CutInLateralSpeed) {
        return never;
    }
    const float need = _own.BodyHalfWidth() + half.y * std::abs(Dot(itsForward, right)) +
                       half.x * std::abs(Dot(itsRight, right)) + CutInMargin;
    const float entry = (std::abs(lateral) - need) / std::abs(aside); // seconds
    const float horizon = std::max(
        std::min(_bb.Vehicle.Speed / (0.8f * std::max(_own.BrakingDeceleration(), 1.0f)) + 0.5f, CutInMaxHorizon),
        _settings.CutInHorizon);
    if (entry <= 0 || entry > horizon) {
        return never; // a vehicle that is in the way already is followed
    }
    const float gain = along - _bb.Vehicle.Speed, then = now + entry * gain - extent;
    if (then > watch.reach || then + 2 * extent < 0 || (gain > 1 && then > 0)) {
        return never;
    }
    if (std::abs(aside) <= std::abs(along)) {
        return std::max(then, 0.0f);
    }
    // Across the road: he may be through before this one comes.
    const float through = now + (std::abs(lateral) + need) / std::abs(aside) * gain;
    return through > extent + _settings.CutInKeepGap ? never : std::max(now - extent, 0.0f);
}

void SafetyEnvelope::PushSafetyEnvelope() {
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    if (!_own.HasController() || !physics) {
        return;
    }
    SafetyEnvelopeInput input = SafetyEnvelopeInput::Clear();
    // A tight pass looks along its own way, and comes closer to things than anything else does.
    if (_own.HasSensor() && !_tightPass.IsUnderWay()) {
        const VehiclePerception& perception = _own.GetSensor()->GetPerception();
        const Vector3 center = _own.GetController()->GetBody()->GetObject().GetPosition();
        if (!ContactGuardHit(center, perception, input)) {
            FillEnvelope(center, perception, input);
        }
    }
    physics->SetSafetyEnvelope(_own.GetController()->GetVehicleId(), input);
}

void SafetyEnvelope::FillEnvelope(Vector3 center, const VehiclePerception& perception,
                                  SafetyEnvelopeInput& input) const {
    const bool isReversing = _own.GetController()->GetCurrentGear() < 0;
    const PerceptionHit& hazard = isReversing ? perception.Rear : perception.NearestAhead();
    if (!hazard.Has || (isReversing && hazard.ColliderId == ColliderId::None) ||
        (IsVehicleLike(hazard.Class) && _leads.ComesAlongOtherLane(hazard.Body))) {
        return;
    }
    const float end =
        Distance(isReversing ? _own.GetSensor()->GetRearOrigin() : _own.GetSensor()->GetFrontOrigin(), center);
    DescribeHazard(hazard.Point, hazard.Body, input);
    input.BrakeDecel = _own.BrakingDeceleration();
    if (isReversing) {
        input.Gap = end + ReverseEnvelopeGap;
        input.EmergencyDistance = end + _settings.PassCreepBubble;
        return;
    }
    input.Gap = end + _settings.StopGap * 0.5f;
    input.EmergencyDistance = end + _settings.EmergencyBrakeDistance;
    const bool isOffPath =
        _bb.Place.OffPathColliderId != ColliderId::None && hazard.ColliderId == _bb.Place.OffPathColliderId;
    if (isOffPath || _passes.PassCreepLead(hazard)) {
        input.CreepGap = end + _settings.PassCreepGap;
        input.CreepDistance = end + _settings.PassCreepBubble;
        input.CreepSweepHalfWidth = isOffPath ? _own.BodyHalfWidth() + 0.3f : 0;
    }
}

void SafetyEnvelope::DescribeHazard(Vector3 point, const Ref<Body>& body, SafetyEnvelopeInput& input) const {
    input.HasHazard = true;
    input.HazardPoint = point;
    input.HazardBody = body;
    input.HazardLocalPoint = body ? body->GetObject().InverseTransformPoint(point) : Vector3{};
    input.EmergencyTTC = _settings.EmergencyTTC;
    input.StationarySpeed = _settings.LeadStationarySpeed;
}

// Whether its own box would run into something that the senses don't see.
bool SafetyEnvelope::ContactGuardHit(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input) {
    const Ref<Body> own = _own.GetController()->GetBody();
    const Vector3 velocity = Flat(OwnVehicle::BodyVelocity(own));
    const float speed = velocity.Length();
    if (speed < ContactGuardMinSpeed) {
        return false;
    }
    const engine::SceneObject& object = own->GetObject();
    const Vector3 way = velocity.Normalized();
    const float braking = std::max(_own.BrakingDeceleration(), 1.0f) * ContactGuardBrakeFraction;
    const float range = std::min(ContactGuardLatency * speed + speed * speed / (2 * braking) + ContactGuardMargin,
                                 ContactGuardMaxReach);
    const VehicleSensorProfile& profile = _own.GetSensor()->GetProfile();
    const engine::Bounds& box = _own.GetSensor()->GetBounds();
    engine::Hit hit;
    if (!engine::Physics::BoxCast(object.TransformPoint(box.center), box.extents, object.GetRotation(), way, range, hit,
                                  {.layers = profile.vehicleMask | profile.playerMask, .ignored = own}) ||
        OwnVehicle::PartOf(hit.body, own) ||
        (hit.body && Dot(way, velocity - OwnVehicle::BodyVelocity(hit.body)) <= 0.1f) ||
        _leads.ComesAlongOtherLane(hit.body)) {
        return false;
    }
    const PerceptionHit& seen = _own.GetController()->GetCurrentGear() < 0 ? perception.Rear : perception.Forward;
    if (seen.Has && seen.ColliderId != ColliderId::None &&
        Distance(seen.Point, center) <= Distance(hit.point, center)) {
        return false;
    }
    DescribeHazard(hit.point, hit.body, input);
    input.Gap = input.EmergencyDistance = Distance(hit.point, center + way * hit.distance) + ContactGuardGap;
    input.BrakeDecel = _own.BrakingDeceleration() * ContactGuardBrakeFraction;
    return true;
}

} // namespace ai_vehicles
