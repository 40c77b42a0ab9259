#pragma once
// VehicleAppearance: what one sees of an AI vehicle besides its place: paint, lit lamps, and wheels that roll, steer
// and spring. All of it is numbers in the instance, so that thousands of such changes cost no draw.

#include "engine/scene/SceneObject.h"
#include "game/world/vehicles/RoadVehicles.h"

#include <span>

namespace ai_vehicles {

class VehicleAppearance : public engine::Component {
    COMPONENT(VehicleAppearance, Component)

public:
    world::VehicleKind kind = world::VehicleKind::Scooter;
    engine::Ref<VehicleAppearance> trailer; // looks alike, and shows the same lamps
    FIELDS(kind, trailer)

    // The same seed always gives the same paint.
    void Paint(std::uint32_t seed);

    // Bits of world::VehicleLamps.
    void SetLamps(std::uint32_t lamps);
    std::uint32_t GetLamps() const { return _look.lamps; }

    void SetDoor(float opening); // 0 closed, 1 open

    // Degrees, and metres that each wheel is up: front left, front right, rear left, rear right.
    void PoseWheels(float turnAngle, float rotation, const std::array<float, 4>& springs);

    // Once a frame, after all changes.
    void Show();

private:
    void WhenCreated();

    world::VehicleLook _look;
    bool _hasChanged = true;
};

} // namespace ai_vehicles
