// Two guards beside ordinary following: who is about to cut in, and what the wheels must not run into whatever the
// driver thinks.

#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/grid/GridData.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;

void VehicleContext::CachePlayer(const Ref<engine::SceneObject>& player) {
    if (player == s_playerTf) {
        return;
    }
    s_playerTf = player;
    s_playerRb = player ? player->GetComponentInParents<Body>() : Ref<Body>();
    if (s_playerRb) {
        const engine::SceneObject& object = s_playerRb->GetObject();
        s_playerHalf = {HalfExtentAlong(s_playerRb, RightOf(object.GetForward()), 1.0f),
                        HalfExtentAlong(s_playerRb, object.GetForward(), 2.5f)};
    }
}

bool VehicleContext::TryPlayerBody(Ref<Body>& body) {
    const Ref<VehiclePerceptionManager> senses = VehiclePerceptionManager::TryGetInstance();
    CachePlayer(senses ? senses->GetPlayerTransform() : Ref<engine::SceneObject>());
    body = s_playerRb;
    return static_cast<bool>(body);
}

bool VehicleContext::TryNeighbourBody(int entityId, Ref<Body>& body) {
    const Ref<foundation::IGridEntity> entity = foundation::GridData::TryGetEntityById(entityId);
    const auto* vehicle = dynamic_cast<const PhysicsVehicleController*>(entity.Get());
    body = vehicle ? vehicle->GetBody() : entity ? s_playerRb : Ref<Body>();
    return static_cast<bool>(body);
}

void VehicleContext::AnticipateCutIn() {
    _bb.Wishes.CutInHorn = false;
    Vector3 line, way;
    if (_bb.Vehicle.Speed < 1 || !_hasController || !_hasBody || !_hasSensor || !RoutePointAhead(0, line, way)) {
        return;
    }
    const float beside = Dot(_body->GetObject().GetPosition() - line, RightOf(way));
    float nearest = engine::infinity;
    Ref<Body> player;
    if (TryPlayerBody(player)) {
        nearest = FindCutIn(player, s_playerHalf, beside);
    }
    for (const foundation::NearbyEntityHit& neighbour : GetStoredNeighbours()) {
        Ref<Body> body;
        if (!TryNeighbourBody(neighbour.EntityId, body) || body == player || PartOf(body, _body)) {
            continue;
        }
        VehicleIntent intent;
        const bool isKnown = VehicleIntentBoard::TryGetIntent(FindVehicleId(*body), intent);
        if (!isKnown || !intent.ControlStop) { // who waits at a light stays there
            nearest = std::min(nearest, FindCutIn(body,
                                                  {intent.HalfWidth > 0.05f ? intent.HalfWidth : DefaultLeadHalfWidth,
                                                   intent.HalfLength > 0.05f ? intent.HalfLength : CutInHalfLength},
                                                  beside));
        }
    }
    if (nearest < engine::infinity) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow,
                                                 _sensor->GetFrontOrigin() + GetBodyForward() * nearest,
                                                 _bb.Vehicle.BumperAhead + CutInKeepGap, "cuts in"));
        _bb.Wishes.CutInHorn = nearest < CutInHornDistance;
    }
}

// Where its route comes past a place that is about so far ahead: in a bend that is farther along it. `ahead` becomes
// the way there, below 0 behind it.
bool VehicleContext::FindRouteBeside(Vector3 place, float& ahead, Vector3& line, Vector3& way) const {
    constexpr int steps = 3;
    for (int i = 0; i < steps; ++i) {
        ahead = std::max(ahead, 0.0f);
        if (!RoutePointAhead(ahead, line, way)) {
            return false;
        }
        ahead += Dot(place - line, way);
    }
    return true;
}

// Metres ahead at which the other one will be in the way; infinite when he won't. `half` is his half width and length,
// `ownBeside` how far this vehicle drives beside its route.
float VehicleContext::FindCutIn(const Ref<Body>& other, engine::Vector2 half, float ownBeside) const {
    const float never = engine::infinity, reach = std::min(BrakeNoticeDistance(CutInKeepGap), CutInMaxReach);
    const engine::SceneObject& object = other->GetObject();
    const Vector3 forward = GetBodyForward(), itsForward = object.GetForward(), itsRight = RightOf(itsForward);
    const float extent = half.y * std::abs(Dot(forward, itsForward)) + half.x * std::abs(Dot(forward, itsRight));
    const float now = Dot(forward, object.GetPosition() - _sensor->GetFrontOrigin());
    Vector3 line, way;
    float ahead = now;
    if (now < -extent || now > reach + extent || !FindRouteBeside(object.GetPosition(), ahead, line, way) ||
        !AreLevel(object.GetPosition(), line)) {
        return never;
    }
    const Vector3 velocity = BodyVelocity(other), right = RightOf(way);
    const float along = Dot(velocity, way), aside = Dot(velocity, right);
    const float lateral = Dot(object.GetPosition() - line, right) - ownBeside;
    if (along < -0.7f * velocity.Length() || lateral * aside >= 0 || std::abs(aside) < CutInLateralSpeed) {
        return never;
    }
    const float need = BodyHalfWidth() + half.y * std::abs(Dot(itsForward, right)) +
                       half.x * std::abs(Dot(itsRight, right)) + CutInMargin;
    const float entry = (std::abs(lateral) - need) / std::abs(aside); // seconds
    const float horizon =
        std::max(std::min(_bb.Vehicle.Speed / (0.8f * std::max(BrakingDeceleration(), 1.0f)) + 0.5f, CutInMaxHorizon),
                 CutInHorizon);
    if (entry <= 0 || entry > horizon) {
        return never; // who is in the way already is followed
    }
    const float gain = along - _bb.Vehicle.Speed, then = now + entry * gain - extent;
    if (then > reach || then + 2 * extent < 0 || (gain > 1 && then > 0)) {
        return never;
    }
    if (std::abs(aside) <= std::abs(along)) {
        return std::max(then, 0.0f);
    }
    // Across the road: he may be through before this one comes.
    const float through = now + (std::abs(lateral) + need) / std::abs(aside) * gain;
    return through > extent + CutInKeepGap ? never : std::max(now - extent, 0.0f);
}

void VehicleContext::PushSafetyEnvelope() {
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    if (!_hasController || !physics) {
        return;
    }
    SafetyEnvelopeInput input = SafetyEnvelopeInput::Clear();
    if (_hasSensor && !IsInTightPass()) { // that looks along its own way, and comes closer to things than any other
        const VehiclePerception& perception = _sensor->GetPerception();
        const Vector3 center = _controller->GetBody()->GetObject().GetPosition();
        if (!ContactGuardHit(center, perception, input)) {
            FillEnvelope(center, perception, input);
        }
    }
    physics->SetSafetyEnvelope(_controller->GetVehicleId(), input);
}

void VehicleContext::FillEnvelope(Vector3 center, const VehiclePerception& perception,
                                  SafetyEnvelopeInput& input) const {
    const bool isReversing = _controller->GetCurrentGear() < 0;
    const PerceptionHit& hazard = isReversing ? perception.Rear : perception.NearestAhead();
    if (!hazard.Has || (isReversing && hazard.ColliderId == ColliderId::None) ||
        (IsVehicleLike(hazard.Class) && ComesAlongOtherLane(hazard.Body))) {
        return;
    }
    const float end = Distance(isReversing ? _sensor->GetRearOrigin() : _sensor->GetFrontOrigin(), center);
    DescribeHazard(hazard.Point, hazard.Body, input);
    input.BrakeDecel = BrakingDeceleration();
    if (isReversing) {
        input.Gap = end + ReverseEnvelopeGap;
        input.EmergencyDistance = end + PassCreepBubble;
        return;
    }
    input.Gap = end + StopGap * 0.5f;
    input.EmergencyDistance = end + EmergencyBrakeDistance;
    const bool isOffPath =
        _bb.Place.OffPathColliderId != ColliderId::None && hazard.ColliderId == _bb.Place.OffPathColliderId;
    if (isOffPath || PassCreepLead(hazard)) {
        input.CreepGap = end + PassCreepGap;
        input.CreepDistance = end + PassCreepBubble;
        input.CreepSweepHalfWidth = isOffPath ? BodyHalfWidth() + 0.3f : 0;
    }
}

void VehicleContext::DescribeHazard(Vector3 point, const Ref<Body>& body, SafetyEnvelopeInput& input) const {
    input.HasHazard = true;
    input.HazardPoint = point;
    input.HazardBody = body;
    input.HazardLocalPoint = body ? body->GetObject().InverseTransformPoint(point) : Vector3{};
    input.EmergencyTTC = EmergencyTTC;
    input.StationarySpeed = LeadStationarySpeed;
}

// What its own box would run into, when the senses don't see it.
bool VehicleContext::ContactGuardHit(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input) {
    const Ref<Body> own = _controller->GetBody();
    const Vector3 velocity = Flat(BodyVelocity(own));
    const float speed = velocity.Length();
    if (speed < ContactGuardMinSpeed || !ResolveGuardBox()) {
        return false;
    }
    const engine::SceneObject& object = own->GetObject();
    const Vector3 way = velocity.Normalized();
    const float braking = std::max(BrakingDeceleration(), 1.0f) * ContactGuardBrakeFraction;
    const float range = std::min(ContactGuardLatency * speed + speed * speed / (2 * braking) + ContactGuardMargin,
                                 ContactGuardMaxReach);
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    engine::Hit hit;
    if (!engine::Physics::BoxCast(object.TransformPoint(_guardCentre), _guardHalf, object.GetRotation(), way, range,
                                  hit, {.layers = profile.vehicleMask | profile.playerMask, .ignored = own}) ||
        PartOf(hit.body, own) || (hit.body && Dot(way, velocity - BodyVelocity(hit.body)) <= 0.1f) ||
        ComesAlongOtherLane(hit.body)) {
        return false;
    }
    const PerceptionHit& seen = _controller->GetCurrentGear() < 0 ? perception.Rear : perception.Forward;
    if (seen.Has && seen.ColliderId != ColliderId::None &&
        Distance(seen.Point, center) <= Distance(hit.point, center)) {
        return false;
    }
    DescribeHazard(hit.point, hit.body, input);
    input.Gap = input.EmergencyDistance = Distance(hit.point, center + way * hit.distance) + ContactGuardGap;
    input.BrakeDecel = BrakingDeceleration() * ContactGuardBrakeFraction;
    return true;
}

// All solid boxes of the vehicle together, found once.
bool VehicleContext::ResolveGuardBox() {
    if (_guardBoxState != 0) {
        return _guardBoxState > 0;
    }
    const Ref<Body> own = _controller->GetBody();
    const engine::SceneObject& object = own->GetObject();
    Vector3 low = Vector3::One() * engine::infinity, high = -low;
    for (const Ref<engine::BoxCollider>& box : object.GetComponentsInChildren<engine::BoxCollider>()) {
        if (box->IsTrigger() || !(box->GetBody() == own)) {
            continue;
        }
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side{corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f};
            const Vector3 place =
                object.InverseTransformPoint(box->GetObject().TransformPoint(box->GetCenter() + box->GetSize() * side));
            low = Min(low, place);
            high = Max(high, place);
        }
    }
    _guardBoxState = high.x >= low.x ? 1 : -1;
    _guardCentre = (low + high) * 0.5f;
    _guardHalf = (high - low) * 0.5f;
    return _guardBoxState > 0;
}

} // namespace ai_vehicles
