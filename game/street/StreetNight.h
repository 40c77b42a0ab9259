#pragma once
// StreetNight: lights the street for an hour of the day: the sun, and after sunset lamps, shops, windows and the bus.

#include "engine/vehicle/VehicleLights.h"

namespace street {

// `hour` is 0..24. The scene has to stand.
void LightStreet(engine::SceneObject& street, engine::VehicleLights& bus, float hour);

} // namespace street
