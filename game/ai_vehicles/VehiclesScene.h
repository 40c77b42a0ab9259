#pragma once

namespace ai_vehicles {

// The scene "vehicles", for developers: all kinds of road vehicles in a row, with drivers in front and parked behind.
void RegisterVehiclesScene();

} // namespace ai_vehicles
