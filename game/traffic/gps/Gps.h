#pragma once
// The GPS of a ride as a whole: route, arrows on the road, and the round map's picture.
//
//   const Gps gps = AddGps(scene.AddObject("GPS"));
//   roundMap.SetPicture(gps.picture);
//   gps.player->SetPlayer(bus);                  // anyone may, once there is one
//   gps.controller->SetDestination(stand);

#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/traffic/gps/GPSController.h"

namespace traffic {

struct Gps {
    engine::Ref<foundation::RuntimePlayerData> player;
    engine::Ref<GPSController> controller;
    engine::Ref<engine::SceneObject> arrows; // to hide them
    engine::Ref<GPSCameraRenderThrottle> throttle;
    std::shared_ptr<engine::Texture> picture; // square, the bus's way up
};

// On an object at the world's origin.
Gps AddGps(engine::SceneObject& parent);

} // namespace traffic
