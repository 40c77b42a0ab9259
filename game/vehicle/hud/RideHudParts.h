#pragma once
// What the parts of the ride's HUD share.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/Icons.h"
#include "game/ui/motions/Transitions.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/hud/HUDController.h"

namespace vehicle::hud {

inline constexpr float margin = 40.0f;    // to the sides and the foot of the screen
inline constexpr float topMargin = 24.0f; // to its top

// At a fixed place of its parent; fingers pass through it.
engine::Image& AddBox(engine::SceneObject& parent, engine::Vector2 anchor, engine::Vector2 position,
                      engine::Vector2 size, const engine::BoxStyle& box, engine::Color color);

// Lets a panel come in from that edge of the screen whenever what it lies on is shown anew.
void SlideFrom(engine::Component& panel, ui::originDirection edge);
void SlidePanelsIn(engine::SceneObject& screen);

struct SwitchDesign {
    ui::Icon icon;
    const char* name;
    std::optional<ui::RideKey> key; // that does the same
    engine::Color lit;
    HUDController::IsSwitchedOn isOn;
};

inline constexpr float switchSize = 92.0f;
engine::Button& AddSwitch(engine::SceneObject& parent, HUDController& hud, const SwitchDesign& design);
// On its face in the drawer, where there is room for that; elsewhere below the ring of a gamepad.
void NameSwitch(engine::Button& button, std::string name);

// Takes the next view of the bus. For the screen's top.
engine::Button& AddViewButton(engine::SceneObject& parent, HUDController& hud);
// Left of that one: the first place is right beside it.
engine::Button& AddTopButton(engine::SceneObject& screen, ui::Icon icon, int place);

} // namespace vehicle::hud
