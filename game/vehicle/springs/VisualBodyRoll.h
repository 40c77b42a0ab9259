#pragma once
// VisualBodyRoll: leans what one sees of a bus out of its turns, and pitches it when it brakes. Its physics know
// nothing of that. Only for buses without people: these stand on the root.

#include "engine/physics/Body.h"

namespace vehicle {

class VisualBodyRoll : public engine::Component {
    COMPONENT(VisualBodyRoll, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Ref<engine::Body> rb; // else the nearest one above
    float rollPerG = 0.6f;        // degrees for each m/s²
    float maxRollAngle = 7.0f;
    bool invertRoll = false;
    float rollStiffness = 120.0f;
    float rollDamping = 8.0f;
    bool enablePitch = true;
    float pitchPerG = 0.4f;
    float maxPitchAngle = 4.0f;
    float pitchStiffness = 120.0f;
    float pitchDamping = 9.0f;
    bool invertPitch = false;
    float lowSpeed = 5.0f; // m/s; from here on it gets stiffer
    float highSpeed = 25.0f;
    float highSpeedStiffen = 1.3f;
    float highSpeedDamp = 1.4f;
    FIELDS(rb, rollPerG, maxRollAngle, invertRoll, rollStiffness, rollDamping, enablePitch, pitchPerG, maxPitchAngle,
           pitchStiffness, pitchDamping, invertPitch, lowSpeed, highSpeed, highSpeedStiffen, highSpeedDamp)

    float GetPitch() const { return _pitch; } // degrees

    // One step of a spring that pulls `value` to `target`.
    static void Integrate(float& value, float& velocity, float target, float stiffness, float damping, float seconds);

private:
    void WhenCreated();
    void EachPhysicsStep();
    void EachLateFrame();

    float _roll = 0.0f, _rollVel = 0.0f;
    float _pitch = 0.0f, _pitchVel = 0.0f;
    float _prevFwdSpeed = 0.0f;
    engine::Quaternion _baseRot;
};

} // namespace vehicle
