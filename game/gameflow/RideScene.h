#pragma once
// The scene of a ride: the controller with its systems, the map, what loads tiles, the camera and the driver's panels.

namespace gameflow {

void RegisterRideScene();

} // namespace gameflow
