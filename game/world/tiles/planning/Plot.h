#pragma once
// Plot: the ground that a building stands on, seen from above.

#include "engine/maths/Flat.h"
#include "game/world/tiles/TilePlan.h"

#include <array>
#include <cmath>

namespace world {

struct Plot {
    engine::Vector2 middle, right, forward; // half of its sides

    explicit Plot(const BuildingSlot& slot)
        : middle(FromAbove(slot.position)),
          right(FromAbove(slot.rotation * engine::Vector3::Right()) * (0.5f * static_cast<float>(slot.width))),
          forward(FromAbove(slot.rotation * engine::Vector3::Forward()) * (0.5f * static_cast<float>(slot.depth))) {}

    std::array<engine::Vector2, 4> GetCorners() const {
        return {middle + right + forward, middle + right - forward, middle - right + forward, middle - right - forward};
    }

    // Whether they overlap by more than `least` metres.
    bool IsOn(const Plot& other, float least) const {
        for (const engine::Vector2 side : {right, forward, other.right, other.forward}) {
            const engine::Vector2 axis = side.Normalized();
            const float away = std::fabs(Dot(other.middle - middle, axis));
            if (away > GetReach(axis) + other.GetReach(axis) - least) {
                return false;
            }
        }
        return true;
    }

private:
    float GetReach(engine::Vector2 axis) const { return std::fabs(Dot(right, axis)) + std::fabs(Dot(forward, axis)); }
};

} // namespace world
