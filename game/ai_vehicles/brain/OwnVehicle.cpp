/*
 * Keeps what the vehicle knows about its own body, and turns it into distances, turning room and
 * checks on others nearby. BeginTickPose holds one pose, which the getters then return instead of
 * asking the controller. LookAround writes perception, speed and bumper distance to the
 * blackboard; JudgeSituation, the braking distances and the stop line gap read those, so it has to
 * run before them. Without a controller or sensor most size and motion questions have a fallback,
 * but SweepForVehicle needs a sensor.
 */
#include "game/ai_vehicles/brain/OwnVehicle.h"

#include "engine/vehicle/VehicleLights.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/grid/GridData.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace ai_vehicles {

using engine::Clamp;

namespace {

constexpr float thinnestBody = 0.05f; // metres; what is thinner hasn't been measured
constexpr float usualDeceleration = 6.867f;
constexpr float roomToBackUp = 1.5f; // metres behind

// Of one collider, as seen from the body's place.
float GetReachAlong(const engine::Collider& collider, Vector3 center, Vector3 direction) {
    const engine::Bounds bounds = collider.GetWorldBounds();
    Vector3 half = bounds.extents;
    Vector3 axes = {std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)};
    // A world-aligned box around a turned collider is too big, so boxes are measured along their
    // own axes. A box of 2 by 4.5 m turned by 45 degrees reaches 2.25 m along its own forward;
    // from its world bounds it would come out as 3.25.
    if (const auto* box = dynamic_cast<const engine::BoxCollider*>(&collider)) {
        const engine::SceneObject& object = collider.GetObject();
        const Quaternion rotation = object.GetRotation();
        half = box->GetSize() * object.GetWorldScale() * 0.5f;
        axes = {std::abs(Dot(direction, rotation * Vector3::Right())),
                std::abs(Dot(direction, rotation * Vector3::Up())),
                std::abs(Dot(direction, rotation * Vector3::Forward()))};
    }
    // Half the size seen along the direction, plus how far the collider sits off the body's place:
    // 2.25 m and 0.3 m off give 2.55. The direction must have length 1.
    return Dot(half, axes) + std::abs(Dot(direction, bounds.center - center));
}

} // namespace

void OwnVehicle::SetController(Ref<PhysicsVehicleController> controller) {
    _controller = controller;
    // The other methods test this flag rather than the reference, so both have to change together.
    _hasController = static_cast<bool>(controller);
}

void OwnVehicle::SetSensor(Ref<VehicleSensor> sensor) {
    _sensor = sensor;
    _hasSensor = static_cast<bool>(sensor);
}

VehicleId OwnVehicle::GetVehicleId() const { return _hasController ? _controller->GetVehicleId() : VehicleId::None; }

// --- Where it is ---

void OwnVehicle::BeginTickPose() {
    if (_hasController) {
        // The place is the front axle, not the middle of the body; distances to stop lines count
        // from there.
        HoldPose(_controller->GetFrontAxlePosition(), _controller->GetObject().GetRotation());
    }
}

void OwnVehicle::HoldPose(Vector3 position, Quaternion rotation) {
    _posCache = position;
    _rotCache = rotation;
    // Worked out once here, so that forward and right belong to the same rotation for as long as
    // the pose is held.
    _fwdCache = _rotCache * Vector3::Forward();
    _rightCache = _rotCache * Vector3::Right();
    _poseCached = true;
}

Vector3 OwnVehicle::GetPosition() const {
    if (_poseCached || !_hasController) {
        return _posCache;
    }
    return _controller->GetFrontAxlePosition();
}

Quaternion OwnVehicle::GetBodyRotation() const {
    if (_poseCached || !_hasController) {
        return _rotCache;
    }
    return _controller->GetObject().GetRotation();
}

Vector3 OwnVehicle::GetBodyForward() const { return _poseCached ? _fwdCache : GetBodyRotation() * Vector3::Forward(); }

Vector3 OwnVehicle::GetBodyRight() const { return _poseCached ? _rightCache : GetBodyRotation() * Vector3::Right(); }

// --- How big it is ---

float OwnVehicle::BodyHalfWidth() const {
    // An unmeasured width falls through to the sensor's, and without a sensor to the setting.
    if (const float half = _hasController ? _controller->GetBodyHalfWidth() : 0; half > thinnestBody) {
        return half;
    }
    return _hasSensor ? _sensor->GetRearHalfWidth() : _settings.DefaultLeadHalfWidth;
}

float OwnVehicle::BodyHalfLength() const {
    if (!_hasSensor) {
        return 2.5f;
    }
    // Half the way between the sensor's front and rear, along the body. The floor of 1 m keeps a
    // badly placed pair of origins from giving a length near or below 0.
    return std::max(1.0f, Dot(_sensor->GetFrontOrigin() - _sensor->GetRearOrigin(), GetBodyForward()) * 0.5f);
}

float OwnVehicle::OwnLength() const {
    if (!_hasSensor) {
        return 4.5f;
    }
    return std::max(2.0f, Dot(_sensor->GetFrontOrigin() - _sensor->GetRearOrigin(), GetBodyForward()));
}

float OwnVehicle::AxleAheadOfCentre() const {
    if (!_hasSensor || !_hasController) {
        return 0;
    }
    const Vector3 center = (_sensor->GetFrontOrigin() + _sensor->GetRearOrigin()) * 0.5f;
    // The centre is the midpoint of the sensor's origins. An axle behind it counts as 0.
    return std::max(0.0f, Dot(GetPosition() - center, GetBodyForward()));
}

// --- How it brakes and turns ---

float OwnVehicle::BrakingDeceleration() const { return _hasController ? _controller->GetBrakeDecelMS2() : 0.0f; }

float OwnVehicle::BrakeNoticeDistance(float gap) const {
    // BrakingDeceleration is 0 without a controller and would be divided by below.
    const float deceleration = _hasController ? BrakingDeceleration() : usualDeceleration;
    // The way driven before it reacts, the way to brake, and the gap. Were the latency 0.5 s, the
    // comfortable share 0.5 and the deceleration 8, then 10 m/s would give 5 + 100 / 8 = 17.5 m
    // plus the gap.
    return _bb.Vehicle.Speed * NoticeLatency +
           _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * ComfortableBrakes * deceleration) + gap;
}

float OwnVehicle::BrakeGap(float closingSpeed, float deceleration) const {
    // The deceleration must be above 0, which BrakingDeceleration isn't without a controller. With
    // no closing speed only the stop gap remains.
    return closingSpeed * NoticeLatency + closingSpeed * closingSpeed / (2 * deceleration) + _settings.StopGap;
}

float OwnVehicle::MinTurnRadius() const { return _hasController ? _controller->GetConfig().MinTurnRadius : 0.0f; }

bool OwnVehicle::UnreachableForward(Vector3 point) const {
    const float radius = MinTurnRadius();
    const Vector3 aside = GetBodyRight() * radius;
    // At full lock it circles round a centre one radius to either side, and what lies inside those
    // circles can't be reached forwards. With a radius of 5, a point 3 m right and 2 m ahead is
    // 2.8 m from the right centre: unreachable. A radius of 0 sets no limit.
    return radius > 0 && std::min(DistXZ(point, GetPosition() + aside), DistXZ(point, GetPosition() - aside)) < radius;
}

// At full lock from where it looks now.
bool OwnVehicle::CanSteerClear(float forwardRoom, float lateralGap, float leadHalfWidth, float turned) const {
    const float radius = MinTurnRadius(), need = leadHalfWidth + _settings.PassLateralMargin;
    // Without a known radius steering gains nothing, so the gap must already suffice.
    if (radius <= 0) {
        return lateralGap >= BodyHalfWidth() + need;
    }
    // Measured from the centre of the turning circle, so an angle already turned counts as way
    // already covered.
    const float reach = radius * std::sin(turned) + std::max(0.0f, forwardRoom);
    if (reach >= radius) {
        return true; // it could turn right across
    }
    // Cosine of the heading when the room is used up. The max keeps rounding from putting a
    // negative number under the root.
    const float cosine = std::sqrt(std::max(0.0f, 1 - reach * reach / (radius * radius)));
    // How far the arc carries it sideways. With radius 6, nothing turned and 3.6 m of room the
    // cosine is 0.8, and it moves 6 - 4.8 = 1.2 m aside.
    const float aside = radius * std::cos(turned) - radius * cosine;
    // The own half width shrinks with the cosine as the body turns. In that example, half widths
    // of 1 m each and a margin of 0.5 need 0.8 + 1.5 = 2.3 m; a gap of 1.2 plus 1.2 aside
    // suffices, while without any room 2.5 would be needed.
    return lateralGap + aside >= cosine * BodyHalfWidth() + need;
}

float OwnVehicle::ForwardRoomToClear(float lateralGap, float leadHalfWidth, float turned) const {
    if (CanSteerClear(0, lateralGap, leadHalfWidth, turned)) {
        return 0;
    }
    // Twice the radius clears whatever the angle, since the sine takes away at most one radius and
    // CanSteerClear says yes from one radius on.
    float low = 0, high = 2 * MinTurnRadius(); // room for any turn
    if (high <= 0) {
        return engine::infinity;
    }
    // Halves the range ten times: high stays a room that clears, low one that doesn't. With a
    // radius of 6 m the 12 m shrink to about 1 cm, and returning high errs on the side of more
    // room.
    for (int i = 0; i < 10; ++i) {
        const float middle = (low + high) / 2;
        (CanSteerClear(middle, lateralGap, leadHalfWidth, turned) ? high : low) = middle;
    }
    return high;
}

// With the nose before the line, which runs across the whole road: it also holds a vehicle that has left its lane to
// pass somebody.
void OwnVehicle::WaitAt(Vector3 line, const char* reason) {
    const Vector3 right = GetBodyRight();
    // Slides the stop point sideways to where the vehicle is, by at most one lane offset.
    // HeldAtStopLine measures the full distance, so 3 m beside the lane would otherwise keep a
    // vehicle that has stopped properly from counting as held.
    line += right * engine::Clamp(Dot(GetPosition() - line, right), -_settings.OvertakeLaneOffset,
                                  _settings.OvertakeLaneOffset);
    _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, line, GetStopLineGap(), reason));
    if (HeldAtStopLine(line, GetStopLineGap())) {
        NoteControlStop();
    }
}

bool OwnVehicle::HeldAtStopLine(Vector3 stopPosition, float gap) const {
    return Distance(GetPosition(), stopPosition) <= _settings.ControlWaitSlack + gap;
}

// The position is the front axle, but the nose has to stop short: with a stop gap of 1 m and a
// bumper 0.8 m ahead, the axle stays 1.8 m before the line. The bumper distance is the one from
// the last LookAround.
float OwnVehicle::GetStopLineGap() const { return _settings.ControlStopGap + _bb.Vehicle.BumperAhead; }

// --- What it senses ---

void OwnVehicle::LookAround() {
    _bb.Recovery.StopIsControl = false;
    _bb.Perception.Snapshot = _hasSensor ? _sensor->GetPerception() : VehiclePerception();
    // -1 stands for not known, which NeighbourNear takes as somebody being near; 0 would mean that
    // nobody is.
    _neighbourTotal = -1;
    if (const Ref<VehiclePerceptionManager> senses = VehiclePerceptionManager::TryGetInstance(); senses && _hasSensor) {
        _neighbourTotal = senses->GetNeighbours(_sensor->GetSensorId(), _neighbourBuf);
        senses->TryGetSenseStride(_sensor->GetSensorId(), _neighbourStride);
    }
    VehicleState& vehicle = _bb.Vehicle;
    // CurrentSpeed also writes the velocity that JudgeSituation passes on. The speed is its
    // length, so it is positive in reverse too.
    vehicle.Speed = CurrentSpeed();
    vehicle.Position = GetPosition();
    vehicle.BumperAhead = _hasSensor && _hasController
                              ? std::max(0.0f, Dot(_sensor->GetFrontOrigin() - GetPosition(), GetBodyForward()))
                              : 0.0f;
    if (_hasController) {
        vehicle.Forward = GetBodyForward();
        vehicle.Gear = _controller->GetCurrentGear();
    }
}

float OwnVehicle::CurrentSpeed() {
    if (BodyInstanceId() == 0) {
        return 0;
    }
    _bb.Vehicle.Velocity = _body->GetVelocity();
    return _bb.Vehicle.Velocity.Length();
}

int OwnVehicle::BodyInstanceId() {
    // Asks again on each call until the controller has a body, then keeps it. An id of 0 stands
    // for none.
    if (!_hasBody && _hasController) {
        _body = _controller->GetBody();
        _hasBody = static_cast<bool>(_body);
    }
    return _hasBody ? _body->GetInstanceId() : 0;
}

void OwnVehicle::JudgeSituation() {
    _situation.Evaluate(_bb, {.Speed = _bb.Vehicle.Speed,
                              .EmergencyTTC = _settings.EmergencyTTC,
                              .EmergencyDistance = _settings.EmergencyBrakeDistance,
                              .StationarySpeed = _settings.LeadStationarySpeed,
                              .Velocity = _bb.Vehicle.Velocity,
                              .Forward = GetBodyForward(),
                              .BrakeDecel = BrakingDeceleration(),
                              .Latency = EmergencyLatency});
}

bool OwnVehicle::RearIsClear() const {
    // Nothing sensed behind counts as clear.
    return !_bb.Perception.Snapshot.Rear.Has || _bb.Perception.Snapshot.Rear.Distance > roomToBackUp;
}

std::span<const foundation::NearbyEntityHit> OwnVehicle::GetStoredNeighbours() const {
    // The total is clamped because it can be -1, or larger than what the buffer holds.
    return std::span(_neighbourBuf)
        .first(static_cast<std::size_t>(Clamp(_neighbourTotal, 0, static_cast<int>(_neighbourBuf.size()))));
}

bool OwnVehicle::NeighbourNear(Vector3 center, float radius) const {
    // With no count, or more neighbours than were stored, somebody might be missing from the list,
    // so the answer is yes.
    if (_neighbourTotal < 0 || _neighbourTotal > static_cast<int>(_neighbourBuf.size())) {
        return true;
    }
    // Widens with the stride: at a stride of 4 a radius of 5 m becomes 5 + 10 + 15 = 30 m.
    const float reach = radius + static_cast<float>(_neighbourStride) * 2.5f + 15.0f;
    return std::any_of(_neighbourBuf.begin(), _neighbourBuf.begin() + _neighbourTotal, [&](const auto& neighbour) {
        return Flat(neighbour.Position - center).SquareLength() <= reach * reach;
    });
}

bool OwnVehicle::SweepForVehicle(Vector3 from, Vector3 direction, float length, const Ref<Body>& passed,
                                 engine::Hit& hit, bool withPlayer) const {
    const VehicleSensorProfile& profile = _sensor->GetProfile();
    const Vector3 half{_sensor->GetRearHalfWidth(), profile.rearHalfHeight, 0.1f};
    const Quaternion rotation = Quaternion::LookRotation(direction);
    const engine::QueryFilter filter{.layers = profile.vehicleMask | (withPlayer ? profile.playerMask : 0),
                                     .ignored = _body};
    // The filter leaves out only its own body; this also drops bodies attached to it or to the
    // vehicle being passed, and hits without a body.
    const auto counts = [&](const engine::Hit& each) {
        return each.body && !PartOf(each.body, _body) && !PartOf(each.body, passed);
    };
    if (!engine::Physics::BoxCast(from, half, rotation, direction, length, hit, filter)) {
        return false;
    }
    if (counts(hit)) {
        return true;
    }
    // The nearest hit didn't count, but it may hide one that does, so the sweep is repeated for a
    // list and the nearest valid hit is picked.
    const std::size_t count = engine::Physics::BoxCastAll(from, half, rotation, direction, length, _sweepHits, filter);
    // Marks that nothing has been found yet. When it returns false, the contents of hit mean
    // nothing.
    hit.distance = engine::infinity;
    for (const engine::Hit& each : std::span(_sweepHits).first(count)) {
        if (counts(each) && each.distance < hit.distance) {
            hit = each;
        }
    }
    return hit.distance < engine::infinity;
}

// --- Others ---

bool OwnVehicle::BodyMoving(const Ref<Body>& body) {
    return body && body->GetVelocity().SquareLength() > MovingBodySpeed * MovingBodySpeed;
}

bool OwnVehicle::Indicates(const Ref<Body>& player) {
    const Ref<engine::VehicleLights> lights = player->GetComponent<engine::VehicleLights>();
    // Hazard lights count here, while WantsOut wants the right side alone.
    return lights && (lights->BlinksLeft() || lights->BlinksRight());
}

bool OwnVehicle::WantsOut(const Ref<Body>& player) {
    const Ref<engine::VehicleLights> lights = player->GetComponent<engine::VehicleLights>();
    return lights && lights->BlinksRight() && !lights->BlinksLeft();
}

Vector3 OwnVehicle::BodyVelocity(const Ref<Body>& body) { return body ? body->GetVelocity() : Vector3{}; }

bool OwnVehicle::PartOf(const Ref<Body>& body, const Ref<Body>& vehicle) {
    if (!body || !vehicle) {
        return false;
    }
    // Works both ways, so a trailer hung below a vehicle belongs to it and the vehicle to the
    // trailer. Two bodies that merely share a parent don't.
    return body == vehicle || body->GetObject().IsChildOf(vehicle->GetObject()) ||
           vehicle->GetObject().IsChildOf(body->GetObject());
}

float OwnVehicle::HalfExtentAlong(const Ref<Body>& body, Vector3 direction, float fallback) {
    if (!body) {
        return fallback;
    }
    float reach = 0;
    for (const Ref<engine::Collider>& collider : body->GetObject().GetComponentsInChildren<engine::Collider>()) {
        // Triggers aren't solid, and colliders of another body further down the hierarchy belong
        // to that one.
        if (!collider->IsTrigger() && collider->GetBody() == body) {
            // The farthest collider decides, they aren't added up: reaches of 2.2 and 2.6 m give
            // 2.6.
            reach = std::max(reach, GetReachAlong(*collider, body->GetObject().GetPosition(), direction));
        }
    }
    return reach > thinnestBody ? reach : fallback;
}

bool OwnVehicle::TryNeighbourBody(int entityId, Ref<Body>& body) {
    const Ref<foundation::IGridEntity> entity = foundation::GridData::TryGetEntityById(entityId);
    const auto* vehicle = dynamic_cast<const PhysicsVehicleController*>(entity.Get());
    // An entity that isn't one of these vehicles is taken for the player. Its body comes from the
    // cache that CachePlayer fills, so until that has happened the answer is false.
    body = vehicle ? vehicle->GetBody() : entity ? s_playerRb : Ref<Body>();
    return static_cast<bool>(body);
}

bool OwnVehicle::TryPlayerBody(Ref<Body>& body) {
    const Ref<VehiclePerceptionManager> senses = VehiclePerceptionManager::TryGetInstance();
    CachePlayer(senses ? senses->GetPlayerTransform() : Ref<engine::SceneObject>());
    body = s_playerRb;
    return static_cast<bool>(body);
}

void OwnVehicle::CachePlayer(const Ref<engine::SceneObject>& player) {
    // Measuring goes through the player's colliders, so it is done only when the player changes.
    if (player == s_playerTf) {
        return;
    }
    s_playerTf = player;
    s_playerRb = player ? player->GetComponentInParents<Body>() : Ref<Body>();
    if (s_playerRb) {
        const engine::SceneObject& object = s_playerRb->GetObject();
        // Half width first, then half length, with 1 m and 2.5 m where the colliders give nothing.
        // Written only when there is a body, so check the body before relying on it.
        s_playerHalf = {HalfExtentAlong(s_playerRb, RightOf(object.GetForward()), 1.0f),
                        HalfExtentAlong(s_playerRb, object.GetForward(), 2.5f)};
    }
}

} // namespace ai_vehicles
