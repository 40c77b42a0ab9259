#pragma once
// What a player sees and taps, for commands, robot players and tests that use the interface as he does.

#include "engine/scene/Routine.h"
#include "engine/ui/Label.h"

#include <string>
#include <string_view>

namespace ui {

// The text on the screen that says just this, or else one that holds these words; none when it is hidden or faded.
engine::Ref<engine::Label> FindShownText(std::string_view words);

engine::Vector2 GetMiddle(const engine::Component& part);

// Whether a finger there touches it, and not what lies over it, as a loading screen.
bool IsUncovered(const engine::RectTransform& target);

// Taps what says this, or the button with the icon of this name, once it shows; throws unless that is soon. Goes on
// when what it has begun has come to rest.
engine::Routine TapWords(std::string words);
engine::Routine TapOn(engine::Ref<engine::Component> part);

// For console commands that use the interface: several may be given at once, and each waits for those before it. What
// one throws is logged as an error, and so is one that still waits when the game ends.
engine::Task<> RunInTurn(std::string command, engine::Routine steps);

// "tap", "see", "key" and others like them.
void AddTapCommand();

} // namespace ui
