#pragma once
// What the parts of the ride's HUD share.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/motions/Transitions.h"

namespace vehicle::hud {

inline constexpr float margin = 40.0f;    // to the sides and the foot of the screen
inline constexpr float topMargin = 24.0f; // to its top

// At a fixed place of its parent; fingers pass through it.
engine::Image& AddBox(engine::SceneObject& parent, engine::Vector2 anchor, engine::Vector2 position,
                      engine::Vector2 size, const engine::BoxStyle& box, engine::Color color);

// Lets a panel come in from that edge of the screen whenever what it lies on is shown anew.
void SlideFrom(engine::Component& panel, ui::originDirection edge);
void SlidePanelsIn(engine::SceneObject& screen);

// Takes the next view of the bus. For the screen's top.
engine::Button& AddViewButton(engine::SceneObject& parent);

} // namespace vehicle::hud
