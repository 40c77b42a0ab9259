#pragma once
// What makes one vehicle drive unlike another: its wheels, and how its class accelerates, brakes and bends.

#include "engine/core/Enum.h"
#include "engine/maths/Vector.h"

namespace ai_vehicles {

GAME_ENUM(WheelPosition, int, Front, Back, Other)

struct WheelData {
    engine::Vector3 mount; // its middle at rest, in the space of the vehicle or trailer that it carries
    WheelPosition wheelPosition = WheelPosition::Front;
    float wheelRadius = 0.3f;   // metres
    float maxSuspension = 0.0f; // metres that it moves up and down in all; half the radius when there is no number
    RECORD(WheelData, mount, wheelPosition, wheelRadius, maxSuspension)

    bool CanSteer() const { return wheelPosition == WheelPosition::Front; }
    float GetTravel() const { return maxSuspension > 0 ? maxSuspension : wheelRadius * 0.5f; }
    float GetRaycastLength() const { return GetTravel() + wheelRadius; }
    float GetCircumference() const { return 2 * engine::pi * wheelRadius; }
};

// Shared by all vehicles of a class.
struct VehiclePerformanceProfile {
    float maxSteer = 30.0f;       // degrees
    float springStiffness = 5.0f; // of springs that are almost through
    int minPossibleSpeed = 40;    // km/h; the top speed of each vehicle lies between these
    int maxPossibleSpeed = 90;
    float accelerationTime = 10.0f; // seconds to the top speed
    float brakingG = 0.7f;
    float steeringTime = 1.5f;         // seconds from straight to the full angle
    float corneringG = 0.45f;          // sideways at most
    float steerReturnFactor = 2.5f;    // so much faster do the wheels turn back
    float comHeightOffset = 0.2f;      // metres that the centre of mass lies below the wheels' middles
    float synthTrackHalfWidth = 0.35f; // metres; holds up whoever has but one track
    float rollStiffness = 3.0f;
    float rollDamping = 0.5f;
    RECORD(VehiclePerformanceProfile, maxSteer, springStiffness, minPossibleSpeed, maxPossibleSpeed, accelerationTime,
           brakingG, steeringTime, corneringG, steerReturnFactor, comHeightOffset, synthTrackHalfWidth, rollStiffness,
           rollDamping)
};

// The same for the physics: speeds by the step, and what follows from wheels and bodies.
struct VehicleConfig {
    float MaxSteer = 30.0f;      // degrees
    float PowerStep = 0.0f;      // m/s that it gains in a physics step
    float BrakeStep = 0.0f;      // m/s that it loses with full brakes
    float SteeringStep = 0.0f;   // degrees
    float CorneringAccel = 0.0f; // m/s²
    float SteerReturnFactor = 1.0f;
    float Drag = 0.0f;             // a second
    float WheelDistance = 2.5f;    // metres between the axles
    float MinTurnRadius = 0.0f;    // metres
    float RearAxleDistance = 0.0f; // metres from the rear axle to the centre of mass
    float WheelCircumference = 1.0f;
    float SpringStiffness = 0.0f;
    int NrOfWheels = 4;               // without the trailer's
    float SynthTrackHalfWidth = 0.0f; // 0 for whoever stands on two tracks
    float RollStiffness = 0.0f;
    float RollDamping = 0.0f;
    bool HasTrailer = false;

    // m/s² sideways that its tyres can hold: what hits it harder pushes it away.
    float GetGrip() const { return CorneringAccel * 1.2f; }
};

// What a step has made of a vehicle.
struct VehicleDriveState {
    float TurnAngle = 0.0f; // degrees that its front wheels are steered to the right
    bool IsBraking = false;
    int Gear = 1;
    float SpeedMS = 0.0f;
};

} // namespace ai_vehicles
