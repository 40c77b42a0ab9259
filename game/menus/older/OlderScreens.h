#pragma once
// OlderScreens: screens that newer ones have replaced. No button leads to them: they open in the menu by "older.show
// NAME", and work on the same records. Each has a row in its source file.

#include "game/ui/screens/ScreenTable.h"

namespace menus {

std::vector<std::string> GetOlderScreens(); // their names

// After those of the menu.
void RegisterOlderScreens();
// One of a folder that this one doesn't know, after that.
void AddOlderScreen(const ui::ScreenRow& row);

} // namespace menus
