#pragma once
// DriveCommand: what the driver of a vehicle asks of its wheels, whoever drives: where to steer, how fast, where to
// stop.

#include "engine/maths/Vector.h"

namespace vehicle {

struct VehiclePhysicsConstants {
    // Stands for no place.
    static constexpr engine::Vector3 DEFAULT_POSITION{-100000.0f, -100000.0f, -100000.0f};
};

struct DriveCommand {
    static constexpr float noSteerOverride = -1000.0f;

    engine::Vector3 TargetWaypoint = {}; // steers towards this
    engine::Vector3 NextWaypoint = {};   // and then this
    engine::Vector3 StopPosition = {};   // `DEFAULT_POSITION` for no stop
    float DistanceToStop = 0.0f;         // metres to keep short of it
    float MaxAllowedSpeed = 0.0f;        // m/s
    float TargetSpeed = 0.0f;            // m/s
    float BrakePercent = 0.0f;           // of the full brake; 0 is all of it, too
    float SteerPercent = 0.0f;           // of the full steering angle, or `noSteerOverride`
    float AccelerationPercent = 0.0f;
    int TargetGear = 0; // 1 forward, -1 reverse

    static DriveCommand ForwardTo(engine::Vector3 target, engine::Vector3 next, float maxSpeed) {
        return {.TargetWaypoint = target,
                .NextWaypoint = next,
                .StopPosition = VehiclePhysicsConstants::DEFAULT_POSITION,
                .MaxAllowedSpeed = maxSpeed,
                .TargetSpeed = maxSpeed,
                .SteerPercent = noSteerOverride,
                .AccelerationPercent = 1.0f,
                .TargetGear = 1};
    }

    bool HasStop() const { return !(StopPosition == VehiclePhysicsConstants::DEFAULT_POSITION); }
};

} // namespace vehicle
