#pragma once
// RoadCurve: the centre line of a road. Everything that belongs to a road is made from it: its surface, its colliders,
// the course that vehicles follow and the ground beside it.

#include "engine/maths/Vector.h"

#include <span>
#include <vector>

namespace world {

struct RoadKnot {
    engine::Vector3 position;
    float width = 9.4f; // metres of asphalt
};

struct RoadPoint {
    engine::Vector3 position;
    engine::Vector3 forward;
    engine::Vector3 right; // level
    engine::Vector3 up;
    float width = 0.0f;

    // `across` metres to the right of the centre line.
    engine::Vector3 Beside(float across) const { return position + right * across; }
};

class RoadCurve {
public:
    // A smooth curve through these knots, at least two.
    explicit RoadCurve(std::span<const RoadKnot> knots);

    float GetLength() const { return static_cast<float>(_samples.size() - 1) * _spacing; } // metres

    // Beyond its ends the road runs straight on.
    RoadPoint At(float distance) const;

    struct Place {
        float distance = 0.0f; // along the road
        float across = 0.0f;   // to the right of it
    };

    // The nearest point of the road as seen from above.
    Place Find(engine::Vector3 position) const;

private:
    struct Sample {
        engine::Vector3 position;
        engine::Vector3 forward;
        float width = 0.0f;
    };

    std::vector<Sample> _samples;
    float _spacing = 1.0f; // metres between two samples
};

} // namespace world
