#pragma once
// The screens of the player's career, for the menu's table of screens, and a scene of their own to look at them:
// ./play --scene career --console "screen.open Career Permits"

#include "game/ui/screens/ScreenTable.h"

#include <vector>

namespace career {

std::vector<ui::ScreenRow> GetCareerScreens();

// The scene "career".
void RegisterCareerScene();

} // namespace career
