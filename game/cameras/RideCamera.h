#pragma once
// Builds the camera of a ride: the real one, all its views, the sweep camera, and the bridge through which the ride
// drives them. bridge.Init(bus) puts a bus on the screen.

#include "game/cameras/SimCameraLegacyBridge.h"

namespace cameras {

// With a bus it shows that from the first frame on: for scenes without a ride that would do it.
SimCameraLegacyBridge& BuildRideCamera(engine::SceneObject& root, engine::Ref<engine::SceneObject> bus = {});

// "camera.view NAME" for developers.
void AddConsoleCommands();

} // namespace cameras
