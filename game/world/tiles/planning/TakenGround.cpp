#include "game/world/tiles/planning/TakenGround.h"

#include "engine/maths/Maths.h"
#include "game/world/tiles/TileDescription.h"

#include <algorithm>

namespace world {

using engine::Vector2;

static constexpr float cellSize = 16.0f;
static constexpr int cellsAcross = static_cast<int>(tileSize / cellSize);

TakenGround::TakenGround() : _cells(cellsAcross * cellsAcross) {}

// Until `visit` returns false.
template <class Visit>
bool TakenGround::VisitCells(Vector2 place, float radius, Visit&& visit) {
    const auto cell = [](float at) {
        return std::clamp(engine::FloorToInt((at + tileReach) / cellSize), 0, cellsAcross - 1);
    };
    for (int row = cell(place.y - radius); row <= cell(place.y + radius); ++row) {
        for (int column = cell(place.x - radius); column <= cell(place.x + radius); ++column) {
            if (!visit(static_cast<std::size_t>(row * cellsAcross + column))) {
                return false;
            }
        }
    }
    return true;
}

void TakenGround::Take(Vector2 place, float radius) {
    VisitCells(place, radius, [&](std::size_t cell) {
        _cells[cell].push_back({place, radius});
        return true;
    });
}

bool TakenGround::IsFree(Vector2 place, float radius) const {
    return VisitCells(place, radius, [&](std::size_t cell) {
        return std::none_of(_cells[cell].begin(), _cells[cell].end(), [&](const Circle& circle) {
            const float reach = circle.radius + radius;
            return (circle.place - place).SquareLength() < reach * reach;
        });
    });
}

bool TakenGround::TryTake(Vector2 place, float radius) {
    const bool isFree = IsFree(place, radius);
    if (isFree) {
        Take(place, radius);
    }
    return isFree;
}

} // namespace world
