#pragma once
// VehicleController: a vehicle that a driver drives: engine, gearbox, brakes, steering and wheels on one Body.
//
// Wheels are the VehicleWheel components below its object. A vehicle without wheels, without mass or without gears is
// refused with a sentence in the log, and stays switched off.

#include "engine/core/Event.h"
#include "engine/physics/Body.h"
#include "engine/scene/Component.h"
#include "engine/vehicle/Transmission.h"
#include "engine/vehicle/VehicleEngine.h"
#include "engine/vehicle/VehicleInput.h"
#include "engine/vehicle/VehicleWheel.h"

#include <vector>

namespace engine {

struct VehicleBrakes {
    float maxTorque = 10'500.0f;        // N m for each wheel
    float handbrakeTorque = 18'000.0f;  // also holds a vehicle that was parked: standing, with the engine off
    float offThrottleIntensity = 0.05f; // share of the torque while no pedal is pressed and a gear is in
    bool holdsAtStandstill = true;      // until the engine pulls: without pedals it doesn't roll away

    RECORD(VehicleBrakes, maxTorque, handbrakeTorque, offThrottleIntensity, holdsAtStandstill)

    bool IsBraking() const { return _isBraking; }
    Event<> OnActivated;
    Event<> OnDeactivated;

private:
    friend class VehicleController;
    bool _isBraking = false;
};

struct VehicleSteering {
    float maxAngle = 42.0f; // degrees, of the wheels
    // Share of that angle over the speed in km/h: from 20 on what pushes passengers aside with 4 m/s² at most. Holds
    // for the driver's input, not for whoever steers freely.
    Curve shareBySpeed = Curve::Smooth({{0, 1, 0, 0},
                                        {10, 0.95f, 0, 0},
                                        {20, 0.74f, 0, 0},
                                        {30, 0.44f, 0, 0},
                                        {40, 0.25f, 0, 0},
                                        {50, 0.16f, 0, 0},
                                        {60, 0.11f, 0, 0},
                                        {80, 0.065f, 0, 0},
                                        {100, 0.05f, 0, 0}});
    // Degrees a second at standstill, and less the less it may turn. Under a driver's hands it springs back twice as
    // fast: a bus that goes on turning after he has let go lands in the other lane.
    float turnSpeed = 60.0f;

    Ref<SceneObject> steeringWheel;    // turns about its z axis, from how it stands at first
    float steeringWheelAngle = 540.0f; // degrees at full lock

    RECORD(VehicleSteering, maxAngle, shareBySpeed, turnSpeed, steeringWheel, steeringWheelAngle)

    float GetAngle() const { return _angle; } // of the wheels, to the right

private:
    friend class VehicleController;
    float _angle = 0.0f;
    Ref<SceneObject> _turnedWheel;
    Quaternion _wheelAtRest;
};

class VehicleController : public Component {
    COMPONENT(VehicleController, Component)

public:
    static constexpr int executionOrder = -100;
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = ComponentList<Body>;

    VehicleEngine engine;
    Transmission transmission;
    VehicleBrakes brakes;
    VehicleSteering steering;
    VehicleInput input;
    float airDrag = 5.0f;               // N for each (m/s)²
    std::vector<GroundSurface> grounds; // made at run time: what it may get onto beside the road
    // m/s² that the engine's control lets it gather on the level; on a hill it gives what the hill takes as well.
    float maxAcceleration = 2.4f;

    // The vehicle that the player drives; none before there is one.
    static Ref<VehicleController> GetActive();
    void MakeActive();

    Ref<Body> GetBody() const { return _body; }
    const std::vector<Ref<VehicleWheel>>& GetWheels() const { return _wheels; }

    // m/s along its forward axis: without and with its sign.
    float GetSpeed() const { return std::abs(GetForwardSpeed()); }
    float GetForwardSpeed() const;
    bool IsGrounded() const; // any wheel is
    // The engine runs, a forward gear is in, and neither the handbrake nor the game holds it: if it stands with the
    // throttle pressed, it pushes against something.
    bool IsFreeToDrive() const;

    void WakeWheels();

    FIELDS(engine, transmission, brakes, steering, input, airDrag, maxAcceleration)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void EachLateFrame();
    void HandleStep(float seconds);
    void StepPhysics(float seconds);
    void NoticeSolved(float seconds);

    bool IsFitToDrive() const;
    void ObeyRequests();
    void Steer(float seconds);
    void Drive(float seconds);
    float FindMostPush(int gear, float wheelRpm) const; // m/s² in a gear, with the pedal down
    float LimitTorque(float torque, float radius) const;
    void Brake();
    float GetHold() const;
    float GetSlopeForce() const;

    Ref<Body> _body;
    std::vector<Ref<VehicleWheel>> _wheels;
    std::vector<WheelContact> _contacts;
    WheelSolver _solver;
    Vector3 _velocityBeforeSolver;
    Vector3 _pushedBySolver; // m/s that joints and contacts added in the last step
};

} // namespace engine
