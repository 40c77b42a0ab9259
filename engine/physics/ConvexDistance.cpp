/*
 * Measures gaps, sweeps and overlaps of convex shapes with Bullet's GJK and EPA. ConvexForm wraps
 * a shape or triangle with its pose and the radius that GJK leaves out. MeasureGap gives the
 * distance between two forms, SweepConvex repeats it while moving one of them forward, and
 * GetConvexPenetration handles forms that already overlap. A sweep changes the pose of its moving
 * form and doesn't put it back.
 */
#include "engine/physics/ConvexDistance.h"

#include "engine/physics/BulletMaths.h"
#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include <algorithm>
#include <stdexcept>

namespace engine {

ConvexForm::ConvexForm(const Shape& shape) : _pose(ToBullet(shape.frame)) {
    switch (shape.kind) {
    case ShapeKind::Box:
        _form = &_own.emplace<btBoxShape>(ToBullet(shape.half));
        // Without a margin the corners stay sharp and distances count from the real faces.
        _form->setMargin(0.0f);
        break;
    case ShapeKind::Sphere:
        _form = &_own.emplace<btSphereShape>(shape.half.x);
        // GJK compares only the centre of a sphere or the middle line of a capsule, so the radius
        // is handed over apart.
        _rounding = shape.half.x;
        break;
    case ShapeKind::Capsule:
        // Bullet wants the whole length between the centres of the round ends, not half of it.
        _form = &_own.emplace<btCapsuleShape>(shape.half.x, shape.half.y * 2.0f);
        _rounding = shape.half.x;
        break;
    case ShapeKind::Hull:
        // Points at the mesh's own form, so the mesh must outlive this object.
        _form = shape.mesh->GetHullForm();
        break;
    case ShapeKind::Mesh:
    case ShapeKind::Tile:
        throw std::logic_error("a surface is not convex: ask its triangles");
    }
}

ConvexForm::ConvexForm(const Triangle& triangle) : _pose(btTransform::getIdentity()) {
    _form = &_own.emplace<btTriangleShape>(ToBullet(triangle[0]), ToBullet(triangle[1]), ToBullet(triangle[2]));
    _form->setMargin(0.0f);
}

Gap MeasureGap(const ConvexForm& a, const ConvexForm& b) {
    btVoronoiSimplexSolver simplex;
    btGjkPairDetector detector(&a.GetForm(), &b.GetForm(), a.GetForm().getShapeType(), b.GetForm().getShapeType(),
                               a.GetRounding(), b.GetRounding(), &simplex, nullptr);
    btGjkPairDetector::ClosestPointInput input;
    input.m_transformA = a.GetPose();
    input.m_transformB = b.GetPose();
    btPointCollector found;
    detector.getClosestPointsNonVirtual(input, found, nullptr);
    if (!found.m_hasResult || found.m_distance < smallestGap) {
        return {};
    }
    return {found.m_distance, FromBullet(found.m_normalOnBInWorld), FromBullet(found.m_pointInWorld)};
}

SweepResult SweepConvex(ConvexForm& moving, Vector3 way, const ConvexForm& target, SweepHit& hit) {
    // Go as far as nothing can be hit, look again, and so on: the gap closes quickly. The last of it is only reckoned,
    // as the nearest points of touching shapes are not to be trusted.
    constexpr int mostSteps = 32;
    constexpr float nearlyTouching = 5.0f * smallestGap;
    constexpr float leftOpen = 3.0f * smallestGap;
    constexpr float farthestReckoned = 0.01f; // metres
    const Vector3 start = FromBullet(moving.GetPose().getOrigin());
    float share = 0.0f;
    for (int step = 0; step < mostSteps; ++step) {
        const Gap gap = MeasureGap(moving, target);
        // After the first step, normal and point stay those of the step before, since an overlap
        // gives none.
        if (gap.distance <= 0.0f) {
            hit.share = share;
            return step == 0 ? SweepResult::OverlapsAtStart : SweepResult::Hits;
        }
        // Metres by which the gap closes over the whole way; zero or less when moving along the
        // target or away. The check below also keeps zero out of the divisions, as with a way of
        // no length.
        const float approach = -Dot(way, gap.normal);
        if (approach <= 1e-9f) {
            return SweepResult::Misses;
        }
        // Where it only brushes past, the last gap would reckon too far ahead.
        const float rest = std::min(gap.distance / approach, farthestReckoned / way.Length());
        hit = {share + (gap.distance < nearlyTouching ? rest : 0.0f), gap.normal, gap.point};
        if (gap.distance < nearlyTouching) {
            break;
        }
        // With a way of 10 m straight at a target 2 m off, share becomes (2 - 0.003) / 10 =
        // 0.1997. The next gap is 0.003 m, near enough to reckon the last 0.0003, which gives a
        // hit at 0.2.
        share += (gap.distance - leftOpen) / approach;
        if (share > 1.0f) {
            return SweepResult::Misses;
        }
        moving.MoveTo(start + way * share);
    }
    // The reckoned rest may lead past the end of the way, which is a miss. Running out of steps
    // counts as a hit at the last place measured.
    return hit.share > 1.0f ? SweepResult::Misses : SweepResult::Hits;
}

float GetConvexPenetration(const ConvexForm& a, const ConvexForm& b, Vector3& direction) {
    btGjkEpaSolver2::sResults results;
    const btVector3 guess = b.GetPose().getOrigin() - a.GetPose().getOrigin();
    // `direction` stays untouched when no overlap is found.
    if (!btGjkEpaSolver2::Penetration(&a.GetForm(), a.GetPose(), &b.GetForm(), b.GetPose(), guess, results)) {
        return 0.0f;
    }
    const Vector3 way = FromBullet(results.witnesses[1] - results.witnesses[0]);
    direction = way.Normalized();
    return way.Length();
}

} // namespace engine
