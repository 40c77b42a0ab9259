#pragma once
// PlayerFigure: the player as others see him, at the wheel and on foot. It goes with the face that he chose.

#include "game/people/figures/Figures.h"

namespace facilities {

people::Figure GetPlayerFigure();

} // namespace facilities
