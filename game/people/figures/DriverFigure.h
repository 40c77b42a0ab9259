#pragma once
// DriverFigure: how the player's own driver is built after the portrait that he chose.

#include "game/people/figures/FigurePlan.h"
#include "game/people/figures/Figures.h"

namespace people {

Figure GetDriver(const ui::Sitter& portrait);
FigurePlan PlanDriver(const ui::Sitter& portrait);

} // namespace people
