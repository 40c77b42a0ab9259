#pragma once
// How far apart convex shapes are, and when a moving one arrives, for all pairs that have no quicker test of their own.

#include "engine/physics/SeparatingAxes.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include <variant>

namespace engine {

// A convex shape as Bullet sees it, without memory of its own. Refers to the hull of the shape that it is made of.
class ConvexForm {
public:
    explicit ConvexForm(const Shape& shape); // any kind but a mesh
    explicit ConvexForm(const Triangle& triangle);
    ConvexForm(const ConvexForm&) = delete;
    ConvexForm& operator=(const ConvexForm&) = delete;

    const btConvexShape& GetForm() const { return *_form; }
    const btTransform& GetPose() const { return _pose; }
    float GetRounding() const { return _rounding; }
    void MoveTo(Vector3 position) { _pose.setOrigin({position.x, position.y, position.z}); }

private:
    std::variant<std::monostate, btBoxShape, btSphereShape, btCapsuleShape, btTriangleShape> _own;
    btConvexShape* _form = nullptr;
    btTransform _pose;
    float _rounding = 0.0f; // how far the surface lies outside of what Bullet compares
};

// Shapes that are nearer than this count as overlapping, metres.
inline constexpr float smallestGap = 0.001f;

struct Gap {
    float distance = 0.0f; // 0 when they overlap
    Vector3 normal;        // from b towards a; nothing when they overlap
    Vector3 point;         // of b that is nearest to a
};

Gap MeasureGap(const ConvexForm& a, const ConvexForm& b);
SweepResult SweepConvex(ConvexForm& moving, Vector3 way, const ConvexForm& target, SweepHit& hit);

// The shortest way out of b for a: its length, 0 when they are apart, and its direction.
float GetConvexPenetration(const ConvexForm& a, const ConvexForm& b, Vector3& direction);

} // namespace engine
