#pragma once
// VehicleSensorProfile: how far a vehicle's driver looks, and what he takes for what.

#include "game/ai_vehicles/senses/Perception.h"
#include "game/foundation/Layers.h"

namespace ai_vehicles {

struct VehicleSensorProfile {
    engine::LayerMask obstacleMask =
        foundation::MaskOf({foundation::Layer::Environment, foundation::Layer::Obstacle,
                            foundation::Layer::BoundryColliders, foundation::Layer::Facility});
    engine::LayerMask vehicleMask = foundation::MaskOf({foundation::Layer::AIVehicle});
    engine::LayerMask pedestrianMask = foundation::MaskOf({foundation::Layer::Pedestrian});
    engine::LayerMask playerMask = foundation::MaskOf({foundation::Layer::Player});
    // Fixed things ahead are found by themselves, as they only matter to whoever drives into them; else they count like
    // vehicles.
    bool staticsBrakeOnlyInPath = true;

    // Metres, and half sizes of what is swept along. Widths are those of the vehicle.
    float forwardMinLength = 12.0f; // at rest: it has to see past the gap that it keeps
    float forwardMaxLength = 30.0f;
    float forwardMaxAtSpeed = 25.0f; // m/s
    float forwardHalfHeight = 0.5f;
    float pedestrianLength = 8.0f; // 0 for whoever doesn't look for people
    float pedestrianHalfWidth = 1.8f;
    float pedestrianHalfHeight = 0.7f;
    float sideLength = 2.5f; // from its sides
    float sideHalfHeight = 0.5f;
    float sideEndOverhang = 1.0f; // before and behind it
    float rearLength = 4.0f;
    float rearHalfHeight = 0.5f;
    float bodyWidthMargin = 0.1f;
    float originHeight = 0.9f;

    // Forwards it looks where it steers, and a little to where it wants to go.
    float sensorSteerFactor = 1.0f;
    float sensorSteerMaxDeg = 35.0f;
    float sensorAimLeadMaxDeg = 12.0f;

    RECORD(VehicleSensorProfile, obstacleMask, vehicleMask, pedestrianMask, playerMask, staticsBrakeOnlyInPath,
           forwardMinLength, forwardMaxLength, forwardMaxAtSpeed, forwardHalfHeight, pedestrianLength,
           pedestrianHalfWidth, pedestrianHalfHeight, sideLength, sideHalfHeight, sideEndOverhang, rearLength,
           rearHalfHeight, bodyWidthMargin, originHeight, sensorSteerFactor, sensorSteerMaxDeg, sensorAimLeadMaxDeg)

    ObstacleClass Classify(int layer) const;
    engine::LayerMask GetObstacleQueryMask() const { return obstacleMask | vehicleMask | playerMask | pedestrianMask; }
    engine::LayerMask GetForwardQueryMask() const {
        return staticsBrakeOnlyInPath ? vehicleMask | playerMask | pedestrianMask : GetObstacleQueryMask();
    }
    float GetForwardLengthFor(float speed) const;
};

} // namespace ai_vehicles
