#pragma once
// What the driver has under his hands, on the lower half of the screen: speed with the switches beside it, and for
// fingers a steering wheel and pedals. Returns the drawer with switches that are rarely used.

namespace engine {
class SceneObject;
}

namespace vehicle {

class BusHUDController;
class HUDController;

engine::SceneObject& AddDrivingControls(engine::SceneObject& screen, HUDController& hud, BusHUDController& way);

} // namespace vehicle
