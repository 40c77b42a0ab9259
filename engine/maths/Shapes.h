#pragma once
// Boxes, rays and planes.

#include "engine/maths/Matrix4x4.h"

#include <span>

namespace engine {

// A box along the axes.
struct Bounds {
    Vector3 center;
    Vector3 extents; // half its size

    static Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
    Vector3 GetMin() const { return center - extents; }
    Vector3 GetMax() const { return center + extents; }
    Vector3 GetSize() const { return extents * 2.0f; }

    void Encapsulate(Vector3 point);
    void Encapsulate(const Bounds& other);
    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    // The smallest box around this one after `matrix`.
    Bounds Transformed(const Matrix4x4& matrix) const;

    RECORD(Bounds, center, extents)
};

struct Ray {
    Vector3 origin;
    Vector3 direction; // of length 1

    Vector3 GetPoint(float distance) const { return origin + direction * distance; }
};

// The points with Dot(normal, p) + distance = 0; the side that the normal points to is inside.
struct Plane {
    Vector3 normal;
    float distance = 0.0f;

    static Plane Through(Vector3 point, Vector3 normal) { return {normal, -Dot(normal, point)}; }
    float GetDistanceTo(Vector3 point) const { return Dot(normal, point) + distance; }

    // False when the ray runs along or away from the plane.
    bool Raycast(const Ray& ray, float& distanceAlongRay) const;
};

// Left, right, bottom, top, near, far, with normals inwards.
std::array<Plane, 6> GetFrustumPlanes(const Matrix4x4& worldToClip);
bool IsBoxInside(std::span<const Plane> planes, const Bounds& box);

} // namespace engine
