#pragma once
// SenseTick: one look around of one vehicle, by boxes that are swept ahead, to both sides and behind.

#include "engine/physics/Physics.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

namespace ai_vehicles {

class SenseTick {
public:
    struct Wishes {
        double now = 0.0;
        double memory = 0.0; // seconds for which something ahead that can't be seen any more still counts
        bool scansSides = true;
        bool scansRear = true;
    };

    SenseTick(const VehicleSensor& sensor, const Wishes& wishes);

    // What isn't scanned stays as it was for half a second, and then counts as blocked.
    VehiclePerception Run() const;

private:
    struct Sweep {
        engine::Vector3 origin, half; // half sizes across, up and along
        engine::Vector3 direction;
        float length;
        engine::LayerMask layers;
    };

    PerceptionHit Look(const Sweep& sweep) const;
    PerceptionHit LookAhead(engine::LayerMask layers, engine::Vector3 direction) const;
    PerceptionHit ProbeContact() const;
    PerceptionHit Remember(const VehiclePerception& before) const;
    PerceptionHit LookBehind() const;
    float MeasureSide(float side) const;
    bool UsesLane() const;

    PerceptionHit Describe(const engine::Collider& collider, engine::Vector3 point, float distance,
                           engine::Vector3 direction) const;

    const VehicleSensor& _sensor;
    const VehicleSensorProfile& _profile;
    const VehicleSensor::DriveState& _drive;
    Wishes _wishes;
    engine::Vector3 _up, _velocity;
    engine::Vector3 _ahead; // where it is going to drive
    float _aimAngle = 0.0f; // degrees from straight ahead
    float _length = 0.0f;   // of the look ahead, metres
};

} // namespace ai_vehicles
