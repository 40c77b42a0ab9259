#pragma once
// Controls that hold a value, without a finger: left and right turn a slider, a switch, a list of options or a colour
// wheel. Enter takes the next option of a list, and leaves slider and wheel as they are.

#include "engine/ui/Selectable.h"

namespace ui {

bool IsTurnedByArrows(const engine::Selectable& control);
// A tap into its middle would set another value.
bool IsAmount(const engine::Selectable& control);
void Turn(engine::Selectable& control, float step); // -1 or 1
// False where Enter presses it as a button.
bool TakeNextValue(engine::Selectable& control);

} // namespace ui
