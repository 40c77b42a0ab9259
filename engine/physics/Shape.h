#pragma once
// Shape: the form of a collider at its place in the world, as plain data for the geometric questions.

#include "engine/maths/Shapes.h"

#include <cstdint>

namespace engine {

// Within what single precision leaves of the same value that was worked out in another way.
inline bool AreNearlyEqual(Vector3 a, Vector3 b) {
    const float tolerance = 1e-5f * (1.0f + a.Length());
    return (a - b).SquareLength() < tolerance * tolerance;
}

class StaticShapes;
class TriangleMesh;

// A place and its axes: a rotation that is cheap to use often.
struct Frame {
    Vector3 origin;
    Vector3 right = Vector3::Right();
    Vector3 up = Vector3::Up();
    Vector3 forward = Vector3::Forward();

    static Frame At(Vector3 position, Quaternion rotation) {
        return {position, rotation * Vector3::Right(), rotation * Vector3::Up(), rotation * Vector3::Forward()};
    }

    Vector3 GetAxis(int axis) const { return axis == 0 ? right : axis == 1 ? up : forward; }

    Vector3 VectorToWorld(Vector3 v) const { return right * v.x + up * v.y + forward * v.z; }
    Vector3 VectorToLocal(Vector3 v) const { return {Dot(right, v), Dot(up, v), Dot(forward, v)}; }
    Vector3 PointToWorld(Vector3 p) const { return origin + VectorToWorld(p); }
    Vector3 PointToLocal(Vector3 p) const { return VectorToLocal(p - origin); }

    Frame ToWorld(const Frame& local) const {
        return {PointToWorld(local.origin), VectorToWorld(local.right), VectorToWorld(local.up),
                VectorToWorld(local.forward)};
    }
    Frame ToLocal(const Frame& world) const {
        return {PointToLocal(world.origin), VectorToLocal(world.right), VectorToLocal(world.up),
                VectorToLocal(world.forward)};
    }

    // How far a box with these half sizes reaches from its centre along the axes of the world.
    Vector3 GetReach(Vector3 half) const {
        return {std::abs(right.x) * half.x + std::abs(up.x) * half.y + std::abs(forward.x) * half.z,
                std::abs(right.y) * half.x + std::abs(up.y) * half.y + std::abs(forward.y) * half.z,
                std::abs(right.z) * half.x + std::abs(up.z) * half.y + std::abs(forward.z) * half.z};
    }
};

enum class ShapeKind : std::uint8_t {
    Box,
    Sphere,
    Capsule, // along its up axis
    Hull,    // the space within a closed convex mesh
    Mesh,    // the surface of a mesh, seen from outside
    Tile     // many fixed boxes and triangles
};

struct Shape {
    ShapeKind kind = ShapeKind::Box;
    Frame frame;
    // Box: half its size. Sphere: x is the radius. Capsule: x is the radius, y half the line between the centres of its
    // caps.
    Vector3 half;
    const TriangleMesh* mesh = nullptr; // of hulls and meshes
    const StaticShapes* tile = nullptr; // of tiles

    static Shape Box(const Frame& frame, Vector3 half) { return {ShapeKind::Box, frame, half}; }
    static Shape Sphere(Vector3 center, float radius) {
        return {ShapeKind::Sphere, {.origin = center}, {radius, radius, radius}};
    }

    static Shape Surface(const TriangleMesh& mesh) { return {ShapeKind::Mesh, {}, {}, &mesh}; }

    bool IsConvex() const { return kind != ShapeKind::Mesh && kind != ShapeKind::Tile; }
    Bounds GetBounds() const;
    // From its origin, along a direction of length 1. For hulls that of the box around it.
    float GetReachAlong(Vector3 direction) const;
    // Itself for a point inside.
    Vector3 GetClosestPoint(Vector3 point) const;
};

} // namespace engine
