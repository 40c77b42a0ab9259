#pragma once
// RideMessages: everything that tells the driver something during a ride, on a canvas of its own: toasts, objectives
// and the banner. Game code reaches it through the event bus: see MessageSO.h.

#include "engine/scene/Scene.h"

namespace ui {

engine::SceneObject& AddRideMessages(engine::Scene& scene);

// "message.show ID", "message.hide ID" and "message.banner NAME".
void AddMessageCommands();

} // namespace ui
