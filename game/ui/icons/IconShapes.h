#pragma once
// What icons are drawn with: distances from the edge of simple shapes, below 0 inside. An icon fills about -0.45..0.45
// in both directions, with y going up. Angles are in degrees, clockwise from the top.

#include "engine/maths/Vector.h"

#include <algorithm>
#include <initializer_list>
#include <span>

namespace ui::shapes {

using engine::Vector2;

float Disc(Vector2 p, Vector2 center, float radius);
float Ring(Vector2 p, Vector2 center, float radius, float width);
float Arc(Vector2 p, Vector2 center, float radius, float width, float from, float to); // with round ends
float Block(Vector2 p, Vector2 center, Vector2 size, float radius = 0.0f);
float Frame(Vector2 p, Vector2 center, Vector2 size, float radius, float width);
float Line(Vector2 p, std::initializer_list<Vector2> points, float width); // with round ends
float Polygon(Vector2 p, std::span<const Vector2> corners, float rounding = 0.0f);
inline float Polygon(Vector2 p, std::initializer_list<Vector2> corners, float rounding = 0.0f) {
    return Polygon(p, std::span(corners.begin(), corners.size()), rounding);
}
float Star(Vector2 p, Vector2 center, int points, float outerRadius, float innerRadius, float rounding = 0.0f);

inline float Join(std::initializer_list<float> distances) { return std::min(distances); }
inline float Common(float a, float b) { return std::max(a, b); }
inline float Without(float a, float hole) { return std::max(a, -hole); }
// The hole with a gap of this width around what fills it.
inline float Inlay(float a, float inner, float gap) { return std::min(std::max(a, gap - inner), inner); }

// For shapes that are turned: where `p` lies for them.
Vector2 Turned(Vector2 p, float degrees, Vector2 about = {});
// The same shape on both sides of the middle.
inline Vector2 Mirrored(Vector2 p) { return {p.x < 0.0f ? -p.x : p.x, p.y}; }

} // namespace ui::shapes
