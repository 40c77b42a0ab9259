#pragma once
// Builds the camera of a ride: the real one, all its views, the sweep camera, and the bridge through which the ride
// drives them. Afterwards bridge.Init(bus) puts a bus on the screen.

#include "game/cameras/SimCameraLegacyBridge.h"

namespace cameras {

SimCameraLegacyBridge& BuildRideCamera(engine::SceneObject& root);

} // namespace cameras
