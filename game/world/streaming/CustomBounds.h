#pragma once
// CustomBounds: a box along the axes that goes with its object: the cell of a tile, or how far around the bus tiles are
// to be there.

#include "engine/maths/Shapes.h"
#include "engine/scene/Component.h"

namespace world {

class CustomBounds : public engine::Component {
    COMPONENT(CustomBounds, Component)

public:
    engine::Bounds bounds; // its middle is where the object was at the last UpdatePosition
    FIELDS(bounds)

    void UpdatePosition() { bounds.center = GetObject().GetPosition(); }
    // Touching counts.
    static bool CheckIntersection(const CustomBounds& a, const CustomBounds& b) {
        return a.bounds.Intersects(b.bounds);
    }
};

} // namespace world
