#pragma once
// TileCurve: a course of straights and bends with easements, seen from above. Ends lie exactly where they were put and
// point exactly along their straights.

#include "engine/maths/Vector.h"
#include "game/world/tiles/TileDescription.h"

#include <span>
#include <vector>

namespace world {

struct CurvePoint {
    engine::Vector2 place;
    engine::Vector2 forward;
    engine::Vector2 right;
    float curvature = 0.0f; // 1 / radius, positive to the right

    engine::Vector2 Beside(float across) const { return place + right * across; }
};

class TileCurve {
public:
    // Throws std::invalid_argument when the bends don't fit between the corners.
    explicit TileCurve(std::span<const CoursePoint> course);

    float GetLength() const { return _length; }
    // How far along it each point of the course is passed, in the middle of the bend there.
    const std::vector<float>& GetCorners() const { return _corners; }
    CurvePoint At(float distance) const; // straight on beyond the ends

    struct Place {
        float distance = 0.0f;
        float across = 0.0f; // to the right
    };

    // The point of the curve that is nearest to a place.
    Place Find(engine::Vector2 place) const;

private:
    struct Sample {
        engine::Vector2 place;
        engine::Vector2 forward;
        float curvature = 0.0f;
    };

    std::vector<Sample> _samples;
    std::vector<float> _corners;
    float _spacing = 1.0f;
    float _length = 0.0f;
};

} // namespace world
