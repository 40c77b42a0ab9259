#pragma once
// The company's head office, painted from the street. It grows a floor with each level.

#include "game/ui/painting/Painting.h"

namespace ui {

inline constexpr engine::Vector2 headOfficeSize{760.0f, 940.0f};
Painting PaintHeadOffice(int floors); // 1 to 6

} // namespace ui
