/*
 * Works out what one vehicle perceives at one moment and returns it as a new VehiclePerception.
 * The constructor fixes the direction and length of the look ahead from the drive state; Run then
 * sweeps boxes and fills the result, falling back on the previous perception for what isn't
 * scanned or has dropped out of sight. Sweeps go through Look, which leaves out the towed trailer
 * and lets Describe turn an engine hit into a PerceptionHit. The sensor is only read here, so the
 * caller has to store the result.
 */
#include "game/ai_vehicles/senses/SenseTick.h"

#include "game/ai_vehicles/physics/BodyMeasure.h"

#include <algorithm>
#include <array>

namespace ai_vehicles {

using engine::Clamp;
using engine::Collider;
using engine::Physics;
using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

namespace {

constexpr float thin = 0.1f;              // half of a swept box along its way, metres
constexpr float ContactProbeDepth = 1.2f; // metres
constexpr float LaneCastMinSwingDeg = 1.0f;
constexpr double MaxAge = 0.5; // seconds that sides and rear are remembered

} // namespace

// Profile and drive state are held by reference, so the sensor has to outlive this object. Unless
// it reverses, the look turns with the steering plus a limited lead towards the aim. With the
// default profile, steering 10 and aiming at 30 with the lead active gives a lead of 20, cut to
// 12, and so 22 degrees; steering 30 with a lead of 12 gives 42, cut to 35. Backwards the angle
// stays 0.
SenseTick::SenseTick(const VehicleSensor& sensor, const Wishes& wishes)
    : _sensor(sensor), _profile(sensor.profile), _drive(sensor._drive), _wishes(wishes),
      _up(sensor.GetObject().GetUp()), _velocity(sensor.GetBody()->GetVelocity()) {
    if (_drive.Gear >= 0) {
        const float most = _drive.AimLeadActive ? _profile.sensorAimLeadMaxDeg : 0.0f;
        const float lead = Clamp(_drive.AimAngleDeg - _drive.SteerAngleDeg, -most, most);
        _aimAngle = Clamp(_profile.sensorSteerFactor * (_drive.SteerAngleDeg + lead), -_profile.sensorSteerMaxDeg,
                          _profile.sensorSteerMaxDeg);
    }
    _ahead = Quaternion::AngleAxis(_aimAngle, _up) * sensor.GetObject().GetForward();
    // The driver's own minimum can lengthen the look that the speed gives, but not shorten it.
    _length = std::max(_profile.GetForwardLengthFor(_velocity.Length()), _drive.MinForwardLength);
}

VehiclePerception SenseTick::Run() const {
    // This is still the result of the last look, as it is replaced only after Run has returned.
    const VehiclePerception& before = _sensor._perception;
    VehiclePerception found;
    found.UpdateTime = _wishes.now;
    found.Forward = LookAhead(_profile.GetForwardQueryMask(), _ahead);
    if (UsesLane()) {
        const PerceptionHit inLane = LookAhead(_profile.GetForwardQueryMask(), _drive.LaneForward.SquareLength() > 0.01f
                                                                                   ? _drive.LaneForward
                                                                                   : _sensor.GetObject().GetForward());
        // The nearer of both counts; at equal distances the one along the steering stays.
        found.Forward = inLane.Distance < found.Forward.Distance ? inLane : found.Forward;
    }
    found.Forward = found.Forward.Has ? found.Forward : ProbeContact();
    // This has to come before Remember, so that a remembered hit keeps the time when it was really
    // found. Otherwise each recall would renew it and it would never run out.
    found.ForwardHitTime = found.Forward.Has ? _wishes.now : before.ForwardHitTime;
    found.Forward = found.Forward.Has ? found.Forward : Remember(before);
    // In this mode the forward mask leaves fixed things out, so they get a sweep of their own
    // along the steered way. Without it they are already part of Forward.
    if (_profile.staticsBrakeOnlyInPath && _drive.Gear >= 0) {
        found.Obstacle = LookAhead(_profile.obstacleMask, _ahead);
    }
    // This look follows the body and not the steering, and its width comes from the profile
    // instead of the vehicle.
    if (_profile.pedestrianLength > 0) {
        found.Pedestrian = Look({.origin = _sensor.GetFrontOrigin(),
                                 .half = {_profile.pedestrianHalfWidth, _profile.pedestrianHalfHeight, thin},
                                 .direction = _sensor.GetObject().GetForward(),
                                 .length = _profile.pedestrianLength,
                                 .layers = _profile.pedestrianMask});
    }
    if (_wishes.scansRear) {
        found.Rear = LookBehind();
        found.RearDataTime = _wishes.now;
    } else if (_wishes.now - before.RearDataTime <= MaxAge) {
        // The old time goes along with the old hit, so that its age counts from the real scan; a
        // new time would keep it alive from look to look.
        found.Rear = before.Rear;
        found.RearDataTime = before.RearDataTime;
    }
    if (_wishes.scansSides) {
        found.LeftDistance = MeasureSide(-1);
        found.RightDistance = MeasureSide(1);
        found.SideDataTime = _wishes.now;
    } else if (_wishes.now - before.SideDataTime <= MaxAge) {
        found.LeftDistance = before.LeftDistance;
        found.RightDistance = before.RightDistance;
        found.SideDataTime = before.SideDataTime;
    }
    return found;
}

// In bends it also looks along the lane: what it steers past may be where it is going.
bool SenseTick::UsesLane() const {
    // A missing lane counts as near, because Run then looks straight along the vehicle. A lane
    // that points farther away than the sensor may turn is left out, and so is the second sweep
    // when the aim is within 1 degree of straight ahead.
    const bool isNear = _drive.LaneForward.SquareLength() <= 0.01f ||
                        Angle(_sensor.GetObject().GetForward(), _drive.LaneForward) <= _profile.sensorSteerMaxDeg;
    return _drive.Gear >= 0 && std::fabs(_aimAngle) > LaneCastMinSwingDeg && isNear;
}

PerceptionHit SenseTick::Look(const Sweep& sweep) const {
    engine::Hit hit;
    // It begins within the vehicle, so that what touches it is found, too.
    const bool isHit = Physics::BoxCast(sweep.origin - sweep.direction * thin, sweep.half,
                                        Quaternion::LookRotation(sweep.direction, _up), sweep.direction, sweep.length,
                                        hit, {.layers = sweep.layers, .ignored = _sensor.GetBody()});
    const bool isOwn = isHit && hit.body && hit.body == _sensor.GetTrailerBody();
    return isHit && !isOwn ? Describe(*hit.collider, hit.point, hit.distance, sweep.direction) : PerceptionHit::Clear();
}

// The sweeps ahead share one size and length, so Run can compare their distances directly.
PerceptionHit SenseTick::LookAhead(engine::LayerMask layers, Vector3 direction) const {
    return Look({.origin = _sensor.GetFrontOrigin(),
                 .half = {_sensor.GetForwardHalfWidth(), _profile.forwardHalfHeight, thin},
                 .direction = direction,
                 .length = _length,
                 .layers = layers});
}

PerceptionHit SenseTick::LookBehind() const {
    const bool isReversing = _drive.Gear < 0;
    // Only when reversing does the look behind turn with the steering, without any lead towards
    // the aim; otherwise it goes straight back.
    const float angle = isReversing ? Clamp(_profile.sensorSteerFactor * _drive.SteerAngleDeg,
                                            -_profile.sensorSteerMaxDeg, _profile.sensorSteerMaxDeg)
                                    : 0.0f;
    return Look({.origin = _sensor.GetRearOrigin(),
                 .half = {_sensor.GetRearHalfWidth(), _profile.rearHalfHeight, thin},
                 .direction = Quaternion::AngleAxis(angle, _up) * -_sensor.GetObject().GetForward(),
                 .length = _profile.rearLength,
                 .layers = _profile.GetObstacleQueryMask()});
}

float SenseTick::MeasureSide(float side) const {
    // The box is turned to face sideways, so its width runs along the vehicle: that is why half
    // the vehicle's length goes in first. The sign of `side` picks the origin and flips the
    // direction.
    return Look({.origin = side < 0 ? _sensor.GetLeftOrigin() : _sensor.GetRightOrigin(),
                 .half = {_sensor.GetSideHalfLength(), _profile.sideHalfHeight, thin},
                 .direction = _sensor.GetObject().GetRight() * side,
                 .length = _profile.sideLength,
                 .layers = _profile.vehicleMask | _profile.playerMask |
                           (_profile.staticsBrakeOnlyInPath ? 0u : _profile.obstacleMask)})
        .Distance;
}

// A sweep passes through what it begins in.
PerceptionHit SenseTick::ProbeContact() const {
    const Vector3 front = _sensor.GetFrontOrigin();
    // The box's middle lies 0.6 m ahead of the front and it reaches 0.6 m both ways, so it covers
    // the first 1.2 m before the vehicle.
    constexpr float half = ContactProbeDepth * 0.5f;
    std::array<Ref<Collider>, 16> touched;
    const std::size_t count =
        Physics::OverlapBox(front + _ahead * half, {_sensor.GetForwardHalfWidth(), _profile.forwardHalfHeight, half},
                            _sensor.GetObject().GetRotation(), touched,
                            {.layers = _profile.vehicleMask | _profile.playerMask, .ignored = _sensor.GetBody()});
    for (std::size_t i = 0; i < count; ++i) {
        const Ref<engine::Body> body = touched[i]->GetBody();
        // The first one that isn't the trailer is taken, not the nearest. A collider without a
        // body can't be the trailer, so it counts.
        if (!body || !(body == _sensor.GetTrailerBody())) {
            // An overlap has no travelled distance, so a small fixed one stands for contact.
            return Describe(*touched[i], touched[i]->GetClosestPoint(front), 0.05f, _ahead);
        }
    }
    return PerceptionHit::Clear();
}

// What was ahead a moment ago and still lies there, though no sweep has met it.
PerceptionHit SenseTick::Remember(const VehiclePerception& before) const {
    if (!before.Forward.Has || _wishes.now - before.ForwardHitTime > _wishes.memory) {
        return PerceptionHit::Clear();
    }
    // The point stays where it was found in the world, so measuring from the present front takes
    // in how far the vehicle has moved since.
    const Vector3 way = before.Forward.Point - _sensor.GetFrontOrigin();
    const float along = Dot(way, _ahead);
    const float reach = std::max(_sensor.GetForwardHalfWidth(), _profile.forwardHalfHeight) + 0.5f;
    // It is dropped once the vehicle has passed it or its way leads past it. With half a width of
    // 1.2 m the reach is 1.7 m around the line ahead.
    if (along <= 0 || (way - _ahead * along).SquareLength() > reach * reach) {
        return PerceptionHit::Clear();
    }
    PerceptionHit held = before.Forward;
    held.Distance = along;
    // Nothing was measured this time, so speed and heading are cleared, and Held tells readers
    // that this is memory.
    held.ClosingSpeed = 0;
    held.Heading = Vector3::Zero();
    held.Held = true;
    return held;
}

PerceptionHit SenseTick::Describe(const Collider& collider, Vector3 point, float distance, Vector3 direction) const {
    const ObstacleClass type = _profile.Classify(collider.GetObject().GetLayer());
    if (type == ObstacleClass::None) {
        return PerceptionHit::Clear();
    }
    PerceptionHit hit{.Has = true,
                      .Class = type,
                      .Distance = distance,
                      .ClosingSpeed = Dot(direction, _velocity),
                      .ColliderId = ColliderId{collider.GetInstanceId()},
                      .Point = point};
    if (const Ref<engine::Body> body = collider.GetBody()) {
        const engine::SceneObject& object = body->GetObject();
        // Above 0 means that the gap shrinks: at 10 m/s behind somebody who drives 7 the same way
        // it is 3, and towards somebody who comes at 7 it is 17. Things without a body keep the
        // vehicle's own speed from above.
        hit.ClosingSpeed = Dot(direction, _velocity - body->GetVelocity());
        hit.Heading = object.GetForward();
        hit.OtherVehicleId = FindVehicleId(*body);
        hit.Body = body;
        // The point in the body's own frame, by rotation and position without scale, so that it
        // can be found again after the body has moved.
        hit.LocalPoint = object.GetRotation().Inverse() * (point - object.GetPosition());
    }
    return hit;
}

} // namespace ai_vehicles
