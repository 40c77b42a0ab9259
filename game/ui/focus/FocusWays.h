#pragma once
// FocusWays: whether arrows and cross lead everywhere on the screen that the player sees now. "focus.check" names what
// they don't reach, and "focus.ways" says where they lead from each control.

#include <string>
#include <vector>

namespace ui {

// What a finger could press and the ring never gets to, in words; none when all is well.
std::vector<std::string> FindOutOfFocus();

void AddFocusCommands();

} // namespace ui
