#pragma once
// VehicleDriveJob: makes accelerations, steering and yaw of what a driver commands. All of one vehicle in one physics
// step, and nothing but numbers.
//
// It drives on a plane through the ground under its wheels: forward speeds are lost and gained by its power and brakes,
// and it goes where its rear wheels roll.

#include "game/ai_vehicles/physics/VehicleConfig.h"
#include "game/vehicle/driving/DriveCommand.h"

namespace ai_vehicles {

// What stays from step to step.
struct VehicleMotion {
    float TurnAngle = 0.0f;     // degrees of the front wheels, to the right
    float WheelRotation = 0.0f; // degrees that the wheels have rolled
    int CurrentGear = 1;
};

struct VehicleDriveInput {
    engine::Vector3 Position = {}; // of the front axle
    engine::Vector3 ForwardDirection = {}, RightDirection = {};
    engine::Vector3 GroundDirection = {}; // normal
    engine::Vector3 CarVelocity = {};
    float SafetyEnvelopeCap = engine::infinity; // m/s
    int GroundedWheels = 0;
    int LodStride = 1;         // steps for which the result has to last
    bool IsYawBlocked = false; // somebody stands where its hull would turn
};

struct VehicleDriveOutput {
    engine::Vector3 ForwardForce, LateralForce; // m/s², of each wheel on the ground
    float WantedRotation = 0.0f;                // degrees of yaw in a step, as it is steered
    float RotationAngle = 0.0f;                 // the same, or 0 when it can't turn
    bool NeedsWaypoint = false;                 // it has come to the target
    bool IsBraking = false;
};

class VehicleDriveJob {
public:
    VehicleDriveJob(const VehicleConfig& config, const vehicle::DriveCommand& command, const VehicleDriveInput& input)
        : _config(config), _command(command), _input(input) {}

    // Only for whoever has a wheel on the ground.
    VehicleDriveOutput Execute(VehicleMotion& motion);

    // Metres from a waypoint at which the next one is asked for.
    static float CalculateMinToChangeWaypoint(float speed);

private:
    float GetWayToStop() const; // metres; below 0 when it is past the place
    float SolveStop() const;
    float GetSpeedCap(float stopCap, const VehicleMotion& motion) const;
    float CorneringSpeedCap() const;
    engine::Vector3 SteerAimDirection(float speed, float switchDistance) const;
    float GetAimAngle(engine::Vector3 direction) const;
    float SteerCatchUpCap(float speed, float aim, float turnAngle) const;
    float GetTargetSpeed(float speed, float cap, bool& isBraking) const;
    float GetBrakes(float speed) const;
    float GetVelocity(float speed, float target) const;
    float GetDrag(float speed, float drag) const;
    float ComputeSteerAngle(float target, float aim, float speed, VehicleMotion& motion) const;
    engine::Vector3 GetSideForce(engine::Vector3 velocityChange) const;

    const VehicleConfig& _config;
    const vehicle::DriveCommand& _command;
    const VehicleDriveInput& _input;
    float _toWaypoint = 0.0f; // metres
};

} // namespace ai_vehicles
