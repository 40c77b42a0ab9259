#pragma once
// TriangleMesh: triangles that can be asked for rays, neighbours and nearest points fast. Cooked once, on any thread,
// and shared by all colliders that use them. Triangles are clockwise from outside; only that side can be hit.

#include "engine/physics/FlatTree.h"
#include "engine/physics/SeparatingAxes.h"

#include <memory>
#include <mutex>

class btConvexHullShape;

namespace engine {

class TriangleMesh {
public:
    // Leaves out triangles without a surface. Throws std::invalid_argument for indices that name no vertex.
    TriangleMesh(std::span<const Vector3> vertices, std::span<const std::uint32_t> indices);
    ~TriangleMesh();

    std::size_t GetTriangleCount() const { return _triangles.size(); }
    Bounds GetBounds() const;

    // Triangles are numbered by place, not as they came.
    Triangle GetTriangle(std::uint32_t index) const;
    Vector3 GetNormal(std::uint32_t index) const;

    // The nearest front that a ray meets before `reach`, a share of `way`.
    bool HitWithRay(Vector3 origin, Vector3 way, float reach, SweepHit& hit) const;
    Vector3 GetClosestPoint(Vector3 point) const; // on the surface

    const FlatTree& GetTree() const { return _tree; }

    // The smallest convex mesh around this one, made when it is first asked for.
    const std::shared_ptr<const TriangleMesh>& GetHull() const;
    // Only hulls have one.
    btConvexHullShape* GetHullForm() const { return _hullForm.get(); }

    std::shared_ptr<const TriangleMesh> MakeScaled(Vector3 scale) const;

private:
    struct Corner { // of a triangle, with the two edges that leave it
        Vector3 origin;
        Vector3 toSecond;
        Vector3 toThird;
    };

    std::shared_ptr<const TriangleMesh> MakeHull() const;

    std::vector<Corner> _triangles;
    FlatTree _tree;
    std::unique_ptr<btConvexHullShape> _hullForm;
    mutable std::once_flag _hullOnce;
    mutable std::shared_ptr<const TriangleMesh> _hull;
};

Vector3 GetClosestPointOnTriangle(const Triangle& triangle, Vector3 point);

} // namespace engine
