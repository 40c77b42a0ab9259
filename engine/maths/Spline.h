#pragma once
// Spline: a smooth line through points, asked for by the way along it.

#include "engine/maths/Vector.h"

#include <vector>

namespace engine {

// A curve from b to c whose slope at each follows the neighbours a and d: what splines consist of, also flat ones.
template <class Vector>
class CurvePiece {
public:
    constexpr CurvePiece(Vector a, Vector b, Vector c, Vector d)
        : _start(b), _linear((c - a) * 0.5f), _square(a - b * 2.5f + c * 2.0f - d * 0.5f),
          _cube((d - a) * 0.5f + (b - c) * 1.5f) {}

    // 0 is b, 1 is c.
    constexpr Vector GetPosition(float t) const { return _start + (_linear + (_square + _cube * t) * t) * t; }
    constexpr Vector GetSlope(float t) const { return _linear + (_square * 2.0f + _cube * (3.0f * t)) * t; }

private:
    Vector _start, _linear, _square, _cube;
};

struct SplineSample {
    Vector3 position;
    Vector3 direction; // of length 1
};

class Spline {
public:
    Spline() = default;
    explicit Spline(std::vector<Vector3> points, bool isClosed = false);

    const std::vector<Vector3>& GetPoints() const { return _points; }
    float GetLength() const { return _lengths.empty() ? 0.0f : _lengths.back(); } // metres

    // By metres along the line, and by the share of its length. Beyond its ends it stands still there.
    SplineSample GetAtDistance(float distance) const;
    SplineSample GetAtShare(float share) const { return GetAtDistance(share * GetLength()); }
    // The way along the line to the point of it that is nearest.
    float GetNearestDistance(Vector3 point) const;

private:
    SplineSample GetInPiece(std::size_t piece, float t) const;

    std::vector<Vector3> _points;
    bool _isClosed = false;
    std::vector<float> _lengths; // from the start to each of the evenly spaced samples of all pieces
};

} // namespace engine
