#pragma once
// An office of the company, painted from the street.

#include "game/ui/painting/Painting.h"

namespace ui {

inline constexpr engine::Vector2 officeSize{760.0f, 460.0f}; // with one floor over its shop
Painting PaintOffice(int floors = 1);

// The same by name, as PaintedImage.h shows it.
std::string GetOfficePainting(int floors = 1);

} // namespace ui
