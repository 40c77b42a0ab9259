#pragma once
// TextFaults: what a player can't read on the screen that he sees now: texts that are cut, stick out of their place or
// of the screen, or lie over each other. "texts.check" lists them.

#include <string>
#include <vector>

namespace ui {

// In words; none when all is well.
std::vector<std::string> FindTextFaults();

void AddTextsCommand();

} // namespace ui
