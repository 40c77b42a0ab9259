#pragma once
// Controls that hold a value, without a finger: left and right turn a slider, a switch, a list of options or a colour
// wheel, and Enter takes the next one of the last two.

#include "engine/ui/Selectable.h"

namespace ui {

bool IsTurnedByArrows(const engine::Selectable& control);
void Turn(engine::Selectable& control, float step); // -1 or 1
// False where Enter presses it as a button.
bool TakeNextValue(engine::Selectable& control);

} // namespace ui
