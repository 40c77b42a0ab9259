#pragma once
// The HUD of a ride. What it shows and does is told by HUDController and BusHUDController, which sit on its object.
//
//   HUDController& hud = AddRideHud(scene);          // hidden
//   BeginRide(hud, bus, {.destination = "Salem"});   // when the bus has been made

#include "game/vehicle/hud/RideInfo.h"

namespace engine {
class Scene;
class SceneObject;
class Texture;
class VehicleController;
} // namespace engine

namespace vehicle {

class HUDController;

HUDController& AddRideHud(engine::Scene& scene);
void BeginRide(HUDController& hud, engine::VehicleController& bus, const RideInfo& ride);

} // namespace vehicle
