#pragma once
// RideMessages: everything that tells the driver something during a ride, on a canvas of its own: toasts, objectives
// and the banner. Game code reaches it through the event bus: see MessageSO.h.

#include "engine/scene/Scene.h"

namespace ui {

class ToastMessageSystem;

engine::SceneObject& AddRideMessages(engine::Scene& scene);

// Only the toasts, below the top bar.
ToastMessageSystem& AddToasts(engine::SceneObject& screen);

// "message.show ID", "message.hide ID" and "message.banner NAME".
void AddMessageCommands();

} // namespace ui
