#include "game/ai_vehicles/physics/VehicleDriveJob.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::infinity;
using engine::Vector3;
using vehicle::DriveCommand;

namespace {

constexpr float step = engine::Time::physicsStep;
constexpr float comfort = 0.6f;   // of the full brakes, for what it sees coming
constexpr float firm = 0.66f;     // of them, when it is a little late
constexpr float slow = 2.0f;      // m/s; then it stops within half a metre anyway
constexpr float standing = 0.15f; // m/s; slower, wheels neither turn nor steer

// To the right, in degrees; slopes don't count.
float GetTurn(Vector3 from, Vector3 to) { return engine::SignedAngle(Flat(from), Flat(to), Vector3::Up()); }

} // namespace

float VehicleDriveJob::CalculateMinToChangeWaypoint(float speed) {
    const float kmh = speed * 3.6f;
    return kmh < 50 ? 1.5f : 4 + 0.02f * (kmh - 50);
}

VehicleDriveOutput VehicleDriveJob::Execute(VehicleMotion& motion) {
    VehicleDriveOutput output;
    const Vector3 normal = _input.GroundDirection.Normalized();
    const Vector3 forward = ProjectOnPlane(_input.ForwardDirection, normal);
    const Vector3 right = ProjectOnPlane(_input.RightDirection, normal);
    const float along = Dot(_input.CarVelocity, forward);
    const float speed = std::fabs(along);

    const float switchDistance = CalculateMinToChangeWaypoint(speed);
    const Vector3 toWaypoint = _command.TargetWaypoint - _input.Position;
    _toWaypoint = toWaypoint.Length();
    const bool isBehind = Dot(toWaypoint, _input.ForwardDirection) < 0;
    output.NeedsWaypoint = _toWaypoint < switchDistance || (isBehind && _toWaypoint < 5 * switchDistance);

    float cap = GetSpeedCap(SolveStop(), motion);
    const float aim = _command.SteerPercent != DriveCommand::noSteerOverride
                          ? _command.SteerPercent * _config.MaxSteer
                          : GetAimAngle(SteerAimDirection(speed, switchDistance));
    cap = std::min(cap, SteerCatchUpCap(speed, aim, motion.TurnAngle));
    const float target = GetTargetSpeed(speed, cap, output.IsBraking);
    if (speed < 0.0001f && target == 0) {
        motion.CurrentGear = _command.TargetGear;
    }
    if (speed > standing) {
        motion.WheelRotation += step * along / _config.WheelCircumference * 360;
    }
    output.WantedRotation = ComputeSteerAngle(target, aim, speed, motion);
    output.RotationAngle = _input.IsYawBlocked ? 0.0f : output.WantedRotation;
    output.ForwardForce = forward * GetVelocity(along, target * static_cast<float>(motion.CurrentGear));
    // The rear wheels roll straight on, so that the middle between the axles swings out a little in bends.
    const float swing = output.RotationAngle * engine::degreesToRadians / step * _config.RearAxleDistance;
    output.LateralForce = GetSideForce(right * (swing - Dot(_input.CarVelocity, right)));
    return output;
}

float VehicleDriveJob::GetWayToStop() const {
    return Distance(_command.StopPosition, _input.Position) - _command.DistanceToStop;
}

// The speed that still lets it stop at the place, on a curve that ends softly.
float VehicleDriveJob::SolveStop() const {
    if (!_command.HasStop()) {
        return infinity;
    }
    const float distance = GetWayToStop(), end = _command.TargetSpeed;
    if (distance <= 0.05f) {
        return end;
    }
    const float braking = comfort * _config.BrakeStep / step, soft = braking / 3;
    const float left = distance - 0.045f; // else the last centimetres would take for ever
    return std::max(end, std::sqrt(end * end + 2 * braking * left + soft * soft) - soft);
}

float VehicleDriveJob::GetSpeedCap(float stopCap, const VehicleMotion& motion) const {
    float cap = 0; // it stops before it changes gear
    if (motion.CurrentGear == _command.TargetGear) {
        cap = _command.MaxAllowedSpeed / (_command.TargetGear == -1 ? 10.0f : 1.0f);
    }
    cap = std::fmin(std::fmin(cap, stopCap), std::fmin(_input.SafetyEnvelopeCap, CorneringSpeedCap()));
    const float bend = std::tan(std::fabs(motion.TurnAngle) * engine::degreesToRadians);
    if (_config.HasTrailer && bend > 0.001f) {
        cap = std::min(cap, std::sqrt(_config.CorneringAccel * _config.WheelDistance / bend));
    }
    return cap;
}

// From which it can still slow down to what the bend at the target allows.
float VehicleDriveJob::CorneringSpeedCap() const {
    const Vector3 leg = _command.NextWaypoint - _command.TargetWaypoint;
    if (leg.Length() < 0.01f) {
        return infinity;
    }
    const float angle = std::fabs(GetTurn(_input.ForwardDirection, leg)) * engine::degreesToRadians;
    if (angle < 0.02f) {
        return infinity;
    }
    const float braking = comfort * _config.BrakeStep / step;
    const float distance = Flat(_command.TargetWaypoint - _input.Position).Length();
    return std::sqrt(leg.Length() / angle * _config.CorneringAccel + 2 * braking * distance);
}

// At the place on its way that lies this far ahead, or at the target when that is farther.
Vector3 VehicleDriveJob::SteerAimDirection(float speed, float switchDistance) const {
    const float ahead = std::max(0.7f * speed, 2.5f * switchDistance);
    const Vector3 leg = _command.NextWaypoint - _command.TargetWaypoint;
    const float beyond = Clamp(ahead - _toWaypoint, 0.0f, leg.Length());
    return _command.TargetWaypoint + leg.Normalized() * beyond - _input.Position;
}

// Straight at that place it would cut the bend: it keeps out by half of what the way turns until there.
float VehicleDriveJob::GetAimAngle(Vector3 direction) const {
    const Vector3 forward = _input.ForwardDirection, leg = _command.NextWaypoint - _command.TargetWaypoint;
    const float turn = leg.Length() > 0.01f ? GetTurn(forward, leg) : 0.0f;
    const float over = _config.WheelDistance + _toWaypoint + leg.Length() * 0.5f;
    const float outwards = std::fabs(turn) < 90 ? turn * direction.Length() * 0.5f / over : 0.0f;
    return GetTurn(forward, direction) - outwards;
}

// At which the front wheels are turned in time.
float VehicleDriveJob::SteerCatchUpCap(float speed, float aim, float turnAngle) const {
    const float stepsToWaypoint = _toWaypoint / (step * speed);
    if (speed < 0.01f || stepsToWaypoint <= 5) {
        return infinity;
    }
    const float stepsToSteer = std::fabs(aim - turnAngle) / std::max(_config.SteeringStep, 0.0001f);
    return stepsToSteer <= stepsToWaypoint ? infinity : _toWaypoint / (step * stepsToSteer);
}

float VehicleDriveJob::GetTargetSpeed(float speed, float cap, bool& isBraking) const {
    const auto stride = static_cast<float>(_input.LodStride);
    const float gain = _config.PowerStep * _command.AccelerationPercent * stride;
    if (std::fabs(speed - cap) < gain) {
        return cap;
    }
    if (speed <= cap) {
        return speed + gain;
    }
    isBraking = speed - cap > 1;
    return std::max(speed - _config.BrakeStep * stride * GetBrakes(speed), cap);
}

// As much of the full brakes as it takes to stop at the place, and all of them in an emergency or too fast into a bend.
float VehicleDriveJob::GetBrakes(float speed) const {
    if (_command.BrakePercent != 0) {
        return _command.BrakePercent;
    }
    if (speed > std::fmin(_input.SafetyEnvelopeCap, CorneringSpeedCap())) {
        return 1;
    }
    if (!_command.HasStop() || speed < slow) {
        return firm;
    }
    const float needed = speed * speed / (2 * std::max(GetWayToStop(), 0.01f)); // m/s²
    return Clamp(needed / (_config.BrakeStep / step) * firm / comfort, firm, 1.0f);
}

// The speed that damping will take in a step.
float VehicleDriveJob::GetDrag(float speed, float drag) const { return speed / (1 - drag * step) - speed; }

// The acceleration of each wheel that brings it to the target in one step.
float VehicleDriveJob::GetVelocity(float speed, float target) const {
    const auto stride = static_cast<float>(_input.LodStride);
    const float change = target - speed + GetDrag(target, _config.Drag) * stride;
    return change / step / static_cast<float>(_config.NrOfWheels);
}

// Returns the yaw of the step.
float VehicleDriveJob::ComputeSteerAngle(float target, float aim, float speed, VehicleMotion& motion) const {
    const auto stride = static_cast<float>(_input.LodStride);
    float& angle = motion.TurnAngle;
    const bool isManoeuvring = _command.SteerPercent != DriveCommand::noSteerOverride; // turns its wheels at rest, too
    if (speed > standing || isManoeuvring) {
        const bool turnsBack = std::fabs(aim) < std::fabs(angle);
        const float most = _config.SteeringStep * stride * (turnsBack ? _config.SteerReturnFactor : 1.0f);
        angle = Clamp(angle + Clamp(aim - angle, -most, most), -_config.MaxSteer, _config.MaxSteer);
    }
    const float bend = std::tan(angle * engine::degreesToRadians) / _config.WheelDistance; // 1 / radius
    return target * bend * step * engine::radiansToDegrees * static_cast<float>(motion.CurrentGear);
}

// Of each wheel on the ground, and no more than its tyre can hold.
Vector3 VehicleDriveJob::GetSideForce(Vector3 velocityChange) const {
    return ClampLength(velocityChange * (1 / step), _config.GetGrip() * static_cast<float>(_input.LodStride)) *
           (1 / static_cast<float>(_input.GroundedWheels));
}

} // namespace ai_vehicles
