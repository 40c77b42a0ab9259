#pragma once
// FigureTable: all figures that there are.

#include "game/people/figures/FigurePlan.h"
#include "game/people/figures/Figures.h"

namespace people {

inline constexpr int bodyKindCount = engine::memberCount<BodyKind>;

const FigurePlan& GetPlan(Figure figure);

} // namespace people
