#pragma once
// What the special buttons look like.

#include "game/ui/Theme.h"
#include "game/ui/buttons/ConstrainedButton.h"
#include "game/ui/buttons/TimedPopupButton.h"
#include "game/ui/buttons/WatchAdButtons.h"

#include <string>

namespace ui {

// A button of the theme that shows an advertisement before its listeners are called.
WatchAdButtonArray& AddWatchAdButton(engine::SceneObject& parent, std::string text, services::RewardGiven placement);

// The same with a limit: `presses` in each span of time. Below it stands what is left of them, or the time.
WatchAdButtonArray& AddLimitedAdButton(engine::SceneObject& parent, std::string text, services::RewardGiven placement,
                                       std::string settingName, int presses, foundation::SerializableTimeSpan span);

// A small button that opens a bubble with help above it.
TimedPopupButton& AddHelpButton(engine::SceneObject& parent, std::string help);

} // namespace ui
