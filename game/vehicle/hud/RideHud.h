#pragma once
// The HUD of a ride. What it shows and does is told by HUDController and BusHUDController, which sit on its object.
//
//   HUDController& hud = AddRideHud(scene);          // hidden
//   BeginRide(hud, bus, {.destination = "Salem"});   // when the bus has been made
//
// Other folders add what they have to show when it is built. They listen once, however often the game registers:
//
//   static const Token listener = OnRideHudMade.Add([](const HudPlaces& places) { AddRadioBar(places.screen); });

#include "engine/core/Event.h"
#include "game/vehicle/hud/RideInfo.h"

namespace engine {
class Scene;
class SceneObject;
class Texture;
class VehicleController;
} // namespace engine

namespace vehicle {

class HUDController;

struct HudPlaces {
    HUDController& hud;
    engine::SceneObject& screen; // what is there while one drives
    engine::SceneObject& drawer; // with switches that are rarely used: see AddSwitch in RideHudParts.h
};

inline engine::Event<const HudPlaces&> OnRideHudMade;

HUDController& AddRideHud(engine::Scene& scene);
void BeginRide(HUDController& hud, engine::VehicleController& bus, const RideInfo& ride);

} // namespace vehicle
