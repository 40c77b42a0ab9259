#pragma once
// OlderScreens: screens that newer ones have replaced. No button leads to them: they open in the menu by "older.show
// NAME", and work on the same records. Each has a row in its source file.

#include "game/ui/screens/ScreenTable.h"

namespace older {

std::vector<std::string> GetOlderScreens(); // their names

void RegisterOlderScreens();

} // namespace older
