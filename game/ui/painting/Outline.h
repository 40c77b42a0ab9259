#pragma once
// Outline: closed shapes for a Painting. Lengths are pixels from the bottom left, with y going up; angles are degrees,
// clockwise.

#include "engine/maths/Vector.h"

#include <initializer_list>
#include <vector>

namespace ui {

using Outline = std::vector<engine::Vector2>;

// A closed curve through these points. Two equal ones after each other make a corner.
Outline Smooth(const Outline& points);
Outline Oval(engine::Vector2 middle, engine::Vector2 radii, float degrees = 0.0f);
Outline Box(engine::Vector2 min, engine::Vector2 max, float radius = 0.0f);
// A curve as thick as its widths, which are spread over it; the ends are round.
Outline Stroke(const Outline& points, std::initializer_list<float> widths);
// A slice of a ring or disc, in degrees clockwise from the top.
Outline Slice(engine::Vector2 middle, float innerRadius, float outerRadius, float from, float to);
Outline Moved(Outline outline, engine::Vector2 by, float scale = 1.0f);
Outline Turned(Outline outline, engine::Vector2 about, float degrees);

} // namespace ui
