#pragma once
// What the special buttons look like.

#include "game/ui/Theme.h"
#include "game/ui/buttons/TimedPopupButton.h"

#include <string>

namespace ui {

// A small button that opens a bubble with help above it.
TimedPopupButton& AddHelpButton(engine::SceneObject& parent, std::string help);

} // namespace ui
