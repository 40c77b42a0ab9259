#pragma once
// An office of the company, painted from the street.

#include "game/ui/painting/Painting.h"

namespace ui {

inline constexpr engine::Vector2 officeSize{760.0f, 460.0f};
Painting PaintOffice();

} // namespace ui
