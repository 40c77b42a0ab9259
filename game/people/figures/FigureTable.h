#pragma once
// FigureTable: all figures that there are.

#include "game/people/figures/FigurePlan.h"
#include "game/people/figures/Figures.h"

namespace people {

inline constexpr int bodyKindCount = static_cast<int>(BodyKind::Girl) + 1;

const FigurePlan& GetPlan(Figure figure);

} // namespace people
