#pragma once
// Ids of AI vehicles and of what they see. Types of their own, so that nobody takes one for another.

#include <cstdint>

namespace ai_vehicles {

// The instance id of the vehicle's body: the player's bus has one, too.
enum class VehicleId : std::int32_t {
    None = 0
};

// The instance id of a collider.
enum class ColliderId : std::int32_t {
    None = 0
};

// The instance id of a VehicleSensor.
enum class SensorId : std::int32_t {
    None = 0
};

} // namespace ai_vehicles
