#pragma once
// TakenGround: where something stands on a tile already, as circles.

#include "engine/maths/Vector.h"

#include <vector>

namespace world {

class TakenGround {
public:
    TakenGround();

    void Take(engine::Vector2 place, float radius);
    bool IsFree(engine::Vector2 place, float radius) const;
    // Takes it when it is free.
    bool TryTake(engine::Vector2 place, float radius);

private:
    struct Circle {
        engine::Vector2 place;
        float radius;
    };

    template <class Visit>
    static bool VisitCells(engine::Vector2 place, float radius, Visit&& visit);

    std::vector<std::vector<Circle>> _cells; // what reaches into each
};

} // namespace world
