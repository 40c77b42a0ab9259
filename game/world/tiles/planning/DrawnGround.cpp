#include "game/world/tiles/planning/DrawnGround.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector2;

static constexpr float step = 4.0f; // metres between the corners of the finest grid
static constexpr int rows = static_cast<int>(tileSize / step) + 1;

DrawnGround::DrawnGround(const TilePlan& plan)
    : _plan(plan), _corners(static_cast<std::size_t>(rows * rows), engine::infinity) {}

float DrawnGround::GetHeight(Vector2 place) {
    const float cell = _plan.GetGroundCell(place);
    const float near = GetHeight(place, cell);
    return _plan.roads.empty() ? near : std::min(near, GetHeight(place, 2 * cell));
}

// On the triangle of a grid with such cells, see GroundBuilder.h.
float DrawnGround::GetHeight(Vector2 place, float cell) {
    const Vector2 low{std::floor(place.x / cell) * cell, std::floor(place.y / cell) * cell};
    const Vector2 share = (place - low) / cell;
    const Vector2 third = share.y > share.x ? Vector2{0, cell} : Vector2{cell, 0};
    const auto [least, most] = std::minmax({share.x, share.y});
    return GetCorner(low) * (1 - most) + GetCorner(low + third) * (most - least) +
           GetCorner(low + Vector2{cell, cell}) * least;
}

float DrawnGround::GetCorner(Vector2 place) {
    const auto find = [](float at) { return std::clamp(engine::RoundToInt((at + tileReach) / step), 0, rows - 1); };
    float& height = _corners[static_cast<std::size_t>(find(place.y) * rows + find(place.x))];
    if (height == engine::infinity) {
        height = _plan.GetGroundHeight(place);
    }
    return height;
}

} // namespace world
