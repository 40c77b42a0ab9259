#pragma once
// Where two things with flat sides touch: the middle of the corner, edge or face that they have in common.

#include "engine/physics/SeparatingAxes.h"

namespace engine {

// A corner, the two ends of an edge, or the corners of a face in their order.
class Feature {
public:
    // What of the box or triangle reaches farthest along `direction`.
    Feature(const Shape& box, Vector3 direction);
    Feature(const Triangle& triangle, Vector3 direction);

    void Add(Vector3 corner) { _corners[_count++] = corner; }
    void Clear() { _count = 0; }
    std::size_t GetCount() const { return _count; }
    Vector3 operator[](std::size_t index) const { return _corners[index]; }
    Vector3 GetMiddle() const;

private:
    std::array<Vector3, 8> _corners; // of two faces that are cut to what they share
    std::size_t _count = 0;
};

// `normal` points from the target's feature to the other.
Vector3 FindTouchingPoint(const Feature& moving, const Feature& target, Vector3 normal);

} // namespace engine
