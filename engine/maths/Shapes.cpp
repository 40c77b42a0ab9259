/*
 * Grows, tests and transforms boxes, meets rays with planes, and tells whether a box may be seen.
 * For culling, GetFrustumPlanes turns a matrix into six inward planes and IsBoxInside tests a box
 * against them. Boxes are kept as center and half size, so most tests compare a distance with a
 * reach.
 */
#include "engine/maths/Shapes.h"

#include <algorithm>

namespace engine {

// A box without size still counts as the point at its center, which therefore stays inside as the
// box grows.
void Bounds::Encapsulate(Vector3 point) { *this = FromMinMax(Min(GetMin(), point), Max(GetMax(), point)); }

void Bounds::Encapsulate(const Bounds& other) {
    *this = FromMinMax(Min(GetMin(), other.GetMin()), Max(GetMax(), other.GetMax()));
}

bool Bounds::Contains(Vector3 point) const {
    const Vector3 way = point - center;
    return std::abs(way.x) <= extents.x && std::abs(way.y) <= extents.y && std::abs(way.z) <= extents.z;
}

bool Bounds::Intersects(const Bounds& other) const {
    const Vector3 way = other.center - center;
    const Vector3 reach = extents + other.extents;
    // Boxes overlap when they do so on all three axes; touching counts.
    return std::abs(way.x) <= reach.x && std::abs(way.y) <= reach.y && std::abs(way.z) <= reach.z;
}

Bounds Bounds::Transformed(const Matrix4x4& matrix) const {
    // Absolute values pick the corner that reaches furthest along each world axis. A box with
    // extents of 1, turned by 45 degrees about z, reaches 0.707 + 0.707 = 1.414 in x.
    const auto reach = [&](int row) {
        return std::abs(matrix.At(row, 0)) * extents.x + std::abs(matrix.At(row, 1)) * extents.y +
               std::abs(matrix.At(row, 2)) * extents.z;
    };
    return {matrix.TransformPoint(center), {reach(0), reach(1), reach(2)}};
}

bool Plane::Raycast(const Ray& ray, float& distanceAlongRay) const {
    // The height lost per unit of way: from height 6 with an approach of 0.5 the ray hits after
    // 12.
    const float approach = -Dot(normal, ray.direction);
    const float height = GetDistanceTo(ray.origin);
    distanceAlongRay = Approximately(approach, 0.0f) ? 0.0f : height / approach;
    return distanceAlongRay > 0.0f;
}

std::array<Plane, 6> GetFrustumPlanes(const Matrix4x4& worldToClip) {
    // Inside is -w <= x, y, z <= w: each border is the last row plus or minus another.
    const auto makePlane = [&](int row, float sign) {
        const auto value = [&](int column) { return worldToClip.At(3, column) + sign * worldToClip.At(row, column); };
        const Vector3 normal{value(0), value(1), value(2)};
        // Dividing all four values by the length makes GetDistanceTo return true distances.
        const float length = std::max(normal.Length(), 1e-20f);
        return Plane{normal / length, value(3) / length};
    };
    return {makePlane(0, 1), makePlane(0, -1), makePlane(1, 1), makePlane(1, -1), makePlane(2, 1), makePlane(2, -1)};
}

bool IsBoxInside(std::span<const Plane> planes, const Bounds& box) {
    return std::ranges::all_of(planes, [&box](const Plane& plane) {
        const float reach = std::abs(plane.normal.x) * box.extents.x + std::abs(plane.normal.y) * box.extents.y +
                            std::abs(plane.normal.z) * box.extents.z;
        // A box fails only when it lies wholly behind one plane, so one outside near a corner of
        // the frustum can still pass.
        return plane.GetDistanceTo(box.center) + reach >= 0.0f;
    });
}

} // namespace engine
