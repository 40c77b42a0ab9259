/*
 * Tilts an object by its body's cornering and acceleration, without touching the body itself. The
 * physics step turns both into target angles and lets springs follow them; the late frame update
 * then writes the result onto the rotation the object had when created.
 */
#include "game/vehicle/springs/VisualBodyRoll.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(VisualBodyRoll)

void VisualBodyRoll::Integrate(float& value, float& velocity, float target, float stiffness, float damping,
                               float seconds) {
    // The velocity is renewed first and then moves the value, which keeps a stiff spring steadier
    // than the other order. SpringClass uses this step too.
    velocity += ((target - value) * stiffness - velocity * damping) * seconds;
    value += velocity * seconds;
}

void VisualBodyRoll::WhenCreated() {
    _baseRot = GetObject().GetLocalRotation();
    rb = rb ? rb : GetComponentInParents<Body>(true);
    if (!rb) {
        Log::Error("[VisualBodyRoll] " + GetObject().GetName() + " has no rigid body; assign that of the bus.");
        SetEnabled(false);
    }
}

void VisualBodyRoll::EachPhysicsStep() {
    constexpr float seconds = Time::physicsStep;
    if (!rb) {
        return;
    }
    const float speed = Dot(rb->GetVelocity(), GetObject().GetForward());
    const float acceleration = (speed - std::exchange(_prevFwdSpeed, speed)) / seconds;
    // Speed times turning rate is the sideways acceleration: 10 m/s at 0.3 rad/s gives 3 m/s², by
    // default 1.8 degrees of roll.
    const float cornering = speed * rb->GetAngularVelocity().y; // m/s²
    const float fastness = InverseLerp(lowSpeed, highSpeed, std::abs(speed));
    const float stiffen = Lerp(1.0f, highSpeedStiffen, fastness);
    const float damp = Lerp(1.0f, highSpeedDamp, fastness);
    const float roll = Clamp(rollPerG * (invertRoll ? cornering : -cornering), -maxRollAngle, maxRollAngle);
    Integrate(_roll, _rollVel, roll, stiffen * rollStiffness, damp * rollDamping, seconds);
    if (enablePitch) {
        const float pitch =
            Clamp(pitchPerG * (invertPitch ? -acceleration : acceleration), -maxPitchAngle, maxPitchAngle);
        Integrate(_pitch, _pitchVel, pitch, stiffen * pitchStiffness, damp * pitchDamping, seconds);
    }
}

void VisualBodyRoll::EachLateFrame() {
    // Built from the base each time, so the tilt doesn't add up over frames.
    GetObject().SetLocalRotation(_baseRot * Quaternion::Euler(_pitch, 0.0f, _roll));
}

} // namespace vehicle
