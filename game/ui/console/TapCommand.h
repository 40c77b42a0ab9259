#pragma once
// What a player sees, for commands and tests that use the interface as he does.

#include "engine/ui/Label.h"

#include <string_view>

namespace ui {

// The text on the screen that says just this, or else one that holds these words; none when it is hidden or faded.
engine::Ref<engine::Label> FindShownText(std::string_view words);

// Whether a finger there touches it, and not what lies over it, as a loading screen.
bool IsUncovered(const engine::RectTransform& target);

// "tap": taps a text, or a button that has only an icon, by the icon's name.
void AddTapCommand();

} // namespace ui
