#pragma once
// What the driver has under his hands, on the lower half of the screen: speed with the switches beside it, and for
// fingers a steering wheel and pedals.

namespace engine {
class SceneObject;
}

namespace vehicle {

class BusHUDController;
class HUDController;

void AddDrivingControls(engine::SceneObject& screen, HUDController& hud, BusHUDController& way);

} // namespace vehicle
