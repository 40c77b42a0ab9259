#include "game/world/tiles/building/TreeShade.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector2;

static constexpr float step = 8.0f; // metres: the ground has no more corners
static constexpr int rows = static_cast<int>(tileSize / step) + 1;

TreeShade::TreeShade(const TilePlan& plan) : _shares(static_cast<std::size_t>(rows * rows)) {
    constexpr float crown = 9.0f, grove = 22.0f; // metres, with the long shadows of an afternoon
    for (const PlantSpot& plant : plan.plants) {
        const Vector2 place{plant.position.x, plant.position.z};
        switch (plant.kind) {
        case PlantKind::Grove:
            Add(place, grove, 1.1f);
            break;
        case PlantKind::Avenue:
        case PlantKind::Street:
        case PlantKind::Garden:
        case PlantKind::Park:
        case PlantKind::Wild:
        case PlantKind::Wood:
            Add(place, crown, 0.7f);
            break;
        default: // too low
            break;
        }
    }
}

void TreeShade::Add(Vector2 middle, float reach, float strength) {
    const auto first = [reach](float at) { return std::max(0, engine::CeilToInt((at - reach + tileReach) / step)); };
    const auto last = [reach](float at) {
        return std::min(rows - 1, engine::FloorToInt((at + reach + tileReach) / step));
    };
    for (int row = first(middle.y); row <= last(middle.y); ++row) {
        for (int column = first(middle.x); column <= last(middle.x); ++column) {
            const Vector2 place{static_cast<float>(column) * step - tileReach,
                                static_cast<float>(row) * step - tileReach};
            const float near = 1 - engine::SmoothStep(0, 1, (engine::Distance(place, middle) / reach - 0.3f) / 0.7f);
            // Neighbours know nothing of these trees: no shade reaches the seam.
            const float toEdge = tileReach - std::max(std::fabs(place.x), std::fabs(place.y));
            float& share = _shares[static_cast<std::size_t>(row * rows + column)];
            share += strength * near * engine::SmoothStep(0, 1, toEdge / 24) * (1 - share);
        }
    }
}

float TreeShade::At(Vector2 place) const {
    const auto find = [](float at) { return std::clamp(engine::RoundToInt((at + tileReach) / step), 0, rows - 1); };
    return engine::Clamp01(_shares[static_cast<std::size_t>(find(place.y) * rows + find(place.x))]);
}

} // namespace world
