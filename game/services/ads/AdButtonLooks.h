#pragma once
// What buttons look like that show an advertisement first.

#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/buttons/ConstrainedButton.h"

#include <string>

namespace services {

// A button of the theme that shows an advertisement before its listeners are called.
WatchAdButtonArray& AddWatchAdButton(engine::SceneObject& parent, std::string text, RewardGiven placement);

// The same with a limit: `presses` in each span of time. Below it stands what is left of them, or the time.
WatchAdButtonArray& AddLimitedAdButton(engine::SceneObject& parent, std::string text, RewardGiven placement,
                                       std::string settingName, int presses, foundation::SerializableTimeSpan span);

} // namespace services
