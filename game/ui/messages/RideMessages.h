#pragma once
// RideMessages: everything that tells the driver something during a ride, on a canvas of its own: toasts, objectives
// and the banner. Game code reaches it through the event bus: see MessageSO.h.

#include "engine/scene/Scene.h"

namespace ui {

class ToastMessageSystem;

// How far below the screen's edge messages begin. Where a list may lie, they show between the title and the money, so
// that they cover no rows and buttons.
inline constexpr float belowTopBar = 164.0f;
inline constexpr float insideTopBar = 24.0f;

engine::SceneObject& AddRideMessages(engine::Scene& scene, float top = belowTopBar);

// Only the toasts.
ToastMessageSystem& AddToasts(engine::SceneObject& screen, float top);

// "message.show ID", "message.hide ID" and "message.banner NAME".
void AddMessageCommands();

} // namespace ui
