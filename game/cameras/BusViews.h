#pragma once
// Puts the places on a bus where the views of the ride camera sit.

#include "engine/scene/SceneObject.h"
#include "game/vehicle/CameraAngles.h"
#include "game/world/builders/BusBuilder.h"

namespace cameras {

// In the bus's own space, metres: the road at y = 0, the middle of its length at z = 0, and it drives along +z.
struct BusPlaces {
    float length = 12.0f;
    float width = 2.55f;
    float height = 3.15f;
    engine::Vector3 driverEyes;
    engine::Vector3 passengerEyes;
    engine::Vector3 door; // the middle of the front door's opening, at its foot
};

BusPlaces GetBusPlaces(const world::BusModel& model);

// The camera's target on the bus itself, and one child for each view. Another child, "Framing Point", is where the
// intro looks at the bus from.
void AddBusViews(engine::SceneObject& bus, const BusPlaces& places);

// Those of a bus that stands in the garage: its cabin, and one for each of its mounts. Does nothing the second time.
vehicle::CameraAngles& AddGarageViews(engine::SceneObject& bus, const world::BusModel& model);

} // namespace cameras
