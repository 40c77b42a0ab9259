/*
 * Finds one point to stand for the contact of two boxes or triangles. A Feature gathers the
 * corners lying farthest along a direction: a corner, an edge or a face. FindTouchingPoint then
 * takes the corner itself, the place where two edges cross, or the middle of what remains when one
 * feature is cut along the sides of the other's face.
 */
#include "engine/physics/TouchingPoint.h"

#include <algorithm>

namespace engine {

// Sides that lean less than this against each other touch with all of it.
static constexpr float parallel = 1e-3f;

Feature::Feature(const Shape& box, Vector3 direction) {
    const Vector3 local = box.frame.VectorToLocal(direction);
    Vector3 corner;
    std::array<int, 3> freeAxes{};
    std::size_t freeCount = 0;
    for (int i = 0; i < 3; ++i) {
        // The signs of the direction pick the farthest corner. An axis nearly square to the
        // direction is free, as both its ends reach equally far. For straight up, x and z are free
        // and the four corners of the top face are added.
        corner[i] = std::copysign(box.half[i], local[i]);
        if (std::abs(local[i]) < parallel) {
            freeAxes[freeCount++] = i;
        }
    }
    const int corners = freeCount == 0 ? 1 : freeCount == 1 ? 2 : 4;
    for (int i = 0; i < corners; ++i) {
        if (freeCount > 0) {
            // The signs run (-,-), (+,-), (+,+), (-,+), which goes round the face.
            // FindTouchingPoint needs this, as it takes neighbouring corners for sides.
            corner[freeAxes[0]] = box.half[freeAxes[0]] * (i == 1 || i == 2 ? 1.0f : -1.0f);
        }
        if (freeCount > 1) {
            corner[freeAxes[1]] = box.half[freeAxes[1]] * (i >= 2 ? 1.0f : -1.0f);
        }
        Add(box.frame.PointToWorld(corner));
    }
}

Feature::Feature(const Triangle& triangle, Vector3 direction) {
    const auto reachOf = [&](Vector3 corner) { return Dot(corner - triangle[0], direction); };
    const float farthest = std::max({reachOf(triangle[0]), reachOf(triangle[1]), reachOf(triangle[2])});
    const float size = std::max(Distance(triangle[0], triangle[1]), Distance(triangle[0], triangle[2]));
    for (const Vector3 corner : triangle) {
        // The tolerance grows with the triangle because reaches are lengths: with a size of 2,
        // corners within 0.002 of the farthest count.
        if (reachOf(corner) >= farthest - size * parallel) {
            Add(corner);
        }
    }
}

Vector3 Feature::GetMiddle() const {
    Vector3 sum;
    for (std::size_t i = 0; i < _count; ++i) {
        sum += _corners[i];
    }
    // Needs at least one corner.
    return sum / static_cast<float>(_count);
}

static Vector3 CrossEdges(const Feature& a, const Feature& b) {
    const Vector3 alongA = a[1] - a[0];
    const Vector3 alongB = b[1] - b[0];
    const Vector3 between = b[0] - a[0];
    const float aa = alongA.SquareLength();
    const float ab = Dot(alongA, alongB);
    const float bb = alongB.SquareLength();
    const float determinant = aa * bb - ab * ab;
    // The determinant is aa * bb times the squared sine of the angle, so this catches angles below
    // about 0.001, where the division would be unreliable.
    if (determinant < 1e-6f * aa * bb) { // side by side: the middle of what they share
        // Both ends of b are projected onto a and clamped to it. With a from 0 to 4 and b from 3
        // to 9 on one line, this gives 0.75 and 1, so the middle is at 3.5.
        const float from = Clamp01(Dot(between, alongA) / aa);
        const float to = Clamp01(Dot(b[1] - a[0], alongA) / aa);
        return a[0] + alongA * ((from + to) * 0.5f);
    }
    // The point of a nearest to the line of b, held within the ends of a.
    return a[0] + alongA * Clamp01((Dot(between, alongA) * bb - Dot(between, alongB) * ab) / determinant);
}

Vector3 FindTouchingPoint(const Feature& moving, const Feature& target, Vector3 normal) {
    if (moving.GetCount() == 1 || target.GetCount() == 1) {
        return moving.GetCount() == 1 ? moving[0] : target[0];
    }
    if (moving.GetCount() == 2 && target.GetCount() == 2) {
        return CrossEdges(moving, target);
    }
    // Cut one along the sides of the other, which has to be a face.
    const bool isTargetFace = target.GetCount() > 2;
    const Feature& face = isTargetFace ? target : moving;
    Feature shared = isTargetFace ? moving : target;
    const Vector3 middle = face.GetMiddle();
    for (std::size_t side = 0; side < face.GetCount(); ++side) {
        const Vector3 start = face[side];
        const Vector3 edge = face[(side + 1) % face.GetCount()] - start;
        Vector3 inward = Cross(normal, edge);
        // Which way the cross product points depends on the order of the corners, so it is turned
        // towards the middle of the face.
        inward = Dot(inward, middle - start) < 0.0f ? -inward : inward;
        const Feature uncut = shared;
        shared.Clear();
        for (std::size_t i = 0; i < uncut.GetCount(); ++i) {
            const Vector3 corner = uncut[i];
            const Vector3 next = uncut[(i + 1) % uncut.GetCount()];
            const float depth = Dot(corner - start, inward);
            const float nextDepth = Dot(next - start, inward);
            if (depth >= 0.0f) {
                shared.Add(corner);
            }
            // The side is crossed between these two corners. Depths of 3 and -1 put the cut at 3 /
            // 4 of the way; as only one of them is negative, the divisor is not zero.
            if ((depth < 0.0f) != (nextDepth < 0.0f)) {
                shared.Add(corner + (next - corner) * (depth / (depth - nextDepth)));
            }
        }
        // Nothing is left within this side, so the middle of what remained before this cut is
        // used.
        if (shared.GetCount() == 0) { // they only touch at the rim
            return uncut.GetMiddle();
        }
    }
    return shared.GetMiddle();
}

} // namespace engine
