/*
 * Answers rays, sweeps, overlaps and penetrations for every kind of shape by choosing a method for
 * the pair at hand. Boxes go to the separating axes, balls and capsules are solved directly for
 * rays, and other convex pairs go through ConvexForm. Meshes and tiles are asked in their own
 * axes: the other shape is carried into their frame, and normals, points and directions are turned
 * back afterwards. A tile in turn calls the free functions here for each of its boxes and for its
 * mesh, so the two files call each other. Results in `hit` or `direction` mean something only when
 * the return value reports a meeting.
 */
#include "engine/physics/ShapeQueries.h"

#include "engine/physics/ConvexDistance.h"
#include "engine/physics/StaticShapes.h"
#include "engine/physics/TriangleMesh.h"

#include <algorithm>

namespace engine {

// Only the frame changes, so sizes, mesh and tile stay those of the original. Lengths survive
// because the axes of a frame have length 1 and stand square to each other.
static Shape SeenFrom(const Frame& frame, const Shape& shape) {
    Shape local = shape;
    local.frame = frame.ToLocal(shape.frame);
    return local;
}

// --- One shape ---

Bounds Shape::GetBounds() const {
    switch (kind) {
    case ShapeKind::Box:
        return {frame.origin, frame.GetReach(half)};
    case ShapeKind::Sphere:
        return {frame.origin, half};
    case ShapeKind::Capsule:
        // The line between the cap centres is boxed first, then the radius is added on each axis.
        // Upright with radius 0.5 and half.y 1, the extents are (0.5, 1.5, 0.5).
        return {frame.origin, frame.GetReach({0.0f, half.y, 0.0f}) + Vector3::One() * half.x};
    case ShapeKind::Hull:
    case ShapeKind::Mesh:
    case ShapeKind::Tile:
        break;
    }
    // The box around the turned box of the mesh or tile: it holds everything, but can be larger
    // than needed when the frame is turned.
    const Bounds own = tile ? tile->GetBounds() : mesh->GetBounds();
    return {frame.PointToWorld(own.center), frame.GetReach(own.extents)};
}

float Shape::GetReachAlong(Vector3 direction) const {
    const Vector3 local = frame.VectorToLocal(direction);
    if (kind == ShapeKind::Sphere) {
        return half.x;
    }
    if (kind == ShapeKind::Capsule) {
        // The radius counts in full whichever way the direction points, which is right only for a
        // direction of length 1.
        return half.x + half.y * std::abs(local.y);
    }
    // Bounds of a mesh or tile need not be centred on the origin of the shape, hence the term for
    // their centre below.
    const Bounds own = kind == ShapeKind::Box ? Bounds{{}, half} : tile ? tile->GetBounds() : mesh->GetBounds();
    return Dot(own.center, local) + std::abs(local.x) * own.extents.x + std::abs(local.y) * own.extents.y +
           std::abs(local.z) * own.extents.z;
}

Vector3 Shape::GetClosestPoint(Vector3 point) const {
    const Vector3 local = frame.PointToLocal(point);
    // A point inside comes back unchanged, bit for bit, which HitCapsuleWithRay relies on when it
    // compares with zero. The same test keeps a distance of 0 out of the division. With radius 2
    // and distance 5, the way is cut to 0.4 of itself.
    const auto fromCore = [&](Vector3 core) { // the shape is all that lies within its radius of the core
        const Vector3 way = local - core;
        const float distance = way.Length();
        return distance <= half.x ? point : frame.PointToWorld(core + way * (half.x / distance));
    };
    switch (kind) {
    case ShapeKind::Box:
        return frame.PointToWorld(Min(Max(local, -half), half));
    case ShapeKind::Sphere:
        return fromCore(Vector3::Zero());
    case ShapeKind::Capsule:
        return fromCore({0.0f, Clamp(local.y, -half.y, half.y), 0.0f});
    case ShapeKind::Tile:
        return frame.PointToWorld(tile->GetClosestPoint(local));
    case ShapeKind::Hull:
    case ShapeKind::Mesh:
        break;
    }
    const auto isOutsideOf = [&](std::uint32_t triangle) {
        return Dot(local - mesh->GetTriangle(triangle)[0], mesh->GetNormal(triangle)) > 0.0f;
    };
    // A point is inside a hull when it lies outside of none of its triangles. For a mesh this
    // starts as false, so the loop is skipped and the nearest point of the surface is taken from
    // either side.
    bool isInside = kind == ShapeKind::Hull;
    for (std::uint32_t i = 0; isInside && i < mesh->GetTriangleCount(); ++i) {
        isInside = !isOutsideOf(i);
    }
    return isInside ? point : frame.PointToWorld(mesh->GetClosestPoint(local));
}

// --- Rays ---

namespace {

// Solves |from + way * share| = radius for the smaller share. As b is half the usual middle term,
// the root needs no factor of 4. For radius 1 around the origin, a ray from x = -3 with way 4
// gives a = 16, b = -12, c = 8 and root = 16, so share = (12 - 4) / 16 = 0.5 and it enters at x =
// -1.
bool HitBallWithRay(Vector3 center, float radius, Vector3 origin, Vector3 way, float reach, SweepHit& hit) {
    const Vector3 from = origin - center;
    const float a = way.SquareLength();
    const float b = Dot(from, way);
    const float c = from.SquareLength() - radius * radius;
    const float root = b * b - a * c;
    // A way of length zero has b = 0 and leaves here too, so the division by a below never meets a
    // zero.
    if (c <= 0.0f || b >= 0.0f || root < 0.0f) {
        return false; // inside, on its way off, or past it
    }
    const float share = (-b - std::sqrt(root)) / a;
    if (share <= 0.0f || share > reach) {
        return false;
    }
    // The entry lies one radius from the centre, so dividing by the radius gives a normal of
    // length 1 without a root.
    hit = {share, (from + way * share) / radius, {}};
    return true;
}

bool HitCapsuleWithRay(const Shape& capsule, Vector3 origin, Vector3 way, float reach, SweepHit& hit) {
    if ((capsule.GetClosestPoint(origin) - origin).SquareLength() == 0.0f) {
        return false;
    }
    // First the pipe, seen along its axis, where it is a circle.
    const Vector3 from = capsule.frame.PointToLocal(origin);
    const Vector3 speed = capsule.frame.VectorToLocal(way);
    const float radius = capsule.half.x;
    // With y left out, a is zero for a ray along the axis. Then b and root are zero as well, and
    // the ray goes on to the caps.
    const float a = speed.x * speed.x + speed.z * speed.z;
    const float b = from.x * speed.x + from.z * speed.z;
    const float c = from.x * from.x + from.z * from.z - radius * radius;
    const float root = b * b - a * c;
    // Both caps lie within the endless pipe, so a ray that misses the pipe misses them too.
    if (root < 0.0f) {
        return false;
    }
    // With c at or below zero the ray starts within the endless pipe but outside the capsule, so
    // it can enter only through a cap.
    if (a > 0.0f && c > 0.0f) {
        const float share = (-b - std::sqrt(root)) / a;
        const Vector3 point = from + speed * share;
        // Beyond the ends of the line the pipe is not part of the capsule, and only a cap can be
        // hit there.
        if (std::abs(point.y) <= capsule.half.y) {
            hit = {share, capsule.frame.VectorToWorld({point.x / radius, 0.0f, point.z / radius}), {}};
            return share > 0.0f && share <= reach;
        }
    }
    bool isHit = false;
    for (const float end : {-capsule.half.y, capsule.half.y}) {
        if (HitBallWithRay(capsule.frame.PointToWorld({0.0f, end, 0.0f}), radius, origin, way, reach, hit)) {
            // Shortening the reach lets the second cap replace the first only when it is not
            // farther away.
            reach = hit.share;
            isHit = true;
        }
    }
    return isHit;
}

} // namespace

bool HitWithRay(const Shape& shape, Vector3 origin, Vector3 way, float reach, SweepHit& hit) {
    switch (shape.kind) {
    case ShapeKind::Box:
        return HitBoxWithRay(shape, origin, way, reach, hit);
    case ShapeKind::Sphere:
        return HitBallWithRay(shape.frame.origin, shape.half.x, origin, way, reach, hit);
    case ShapeKind::Capsule:
        return HitCapsuleWithRay(shape, origin, way, reach, hit);
    case ShapeKind::Hull:
    case ShapeKind::Mesh:
    case ShapeKind::Tile:
        break;
    }
    // Turning and shifting leave the share of the way as it is, so only the normal has to be
    // turned back.
    const Vector3 from = shape.frame.PointToLocal(origin);
    const Vector3 speed = shape.frame.VectorToLocal(way);
    const bool isHit =
        shape.tile ? shape.tile->HitWithRay(from, speed, reach, hit) : shape.mesh->HitWithRay(from, speed, reach, hit);
    if (!isHit) {
        return false;
    }
    hit.normal = shape.frame.VectorToWorld(hit.normal);
    return true;
}

// --- Moving shapes ---

namespace {

SweepResult SweepToMesh(const Shape& moving, Vector3 way, const Shape& target, SweepHit& hit) {
    // All as seen from the mesh.
    const Shape local = SeenFrom(target.frame, moving);
    const Vector3 localWay = target.frame.VectorToLocal(way);
    const Bounds bounds = local.GetBounds();
    float reach = 1.0f;
    SweepResult result = SweepResult::Misses;
    target.mesh->GetTree().VisitAlong(
        bounds.center, localWay, bounds.extents, reach, [&](std::uint32_t index, float& limit) {
            // Once an overlap is found, nothing may replace it, even if the tree still offers
            // further triangles.
            if (result == SweepResult::OverlapsAtStart) {
                return;
            }
            const Triangle triangle = target.mesh->GetTriangle(index);
            SweepHit candidate;
            SweepResult meets;
            if (local.kind == ShapeKind::Box) {
                meets = SweepBoxToTriangle(local, localWay, triangle, candidate);
            } else {
                ConvexForm form(local);
                meets = SweepConvex(form, localWay, ConvexForm(triangle), candidate);
            }
            if (meets == SweepResult::OverlapsAtStart) {
                result = meets;
                // No share can be below this, so the rest of the way has nothing more to offer.
                limit = -1.0f;
            } else if (meets == SweepResult::Hits && (candidate.share < limit || result == SweepResult::Misses)) {
                result = meets;
                hit = candidate;
                limit = candidate.share;
            }
        });
    // This also runs after a miss or an overlap, when `hit` holds nothing to use.
    hit.normal = target.frame.VectorToWorld(hit.normal);
    hit.point = target.frame.PointToWorld(hit.point);
    return result;
}

} // namespace

// The moving shape has to be convex; its kind is not checked here. Surfaces are sorted out first
// because ConvexForm at the end stands for convex targets only.
SweepResult Sweep(const Shape& moving, Vector3 way, const Shape& target, SweepHit& hit) {
    if (target.kind == ShapeKind::Tile) {
        const SweepResult result =
            target.tile->Sweep(SeenFrom(target.frame, moving), target.frame.VectorToLocal(way), hit);
        hit.normal = target.frame.VectorToWorld(hit.normal);
        hit.point = target.frame.PointToWorld(hit.point);
        return result;
    }
    if (target.kind == ShapeKind::Mesh) {
        return SweepToMesh(moving, way, target, hit);
    }
    if (moving.kind == ShapeKind::Box && target.kind == ShapeKind::Box) {
        return SweepBoxToBox(moving, way, target, hit);
    }
    ConvexForm form(moving);
    return SweepConvex(form, way, ConvexForm(target), hit);
}

// --- Resting shapes ---

namespace {

// Calls visit(shape as seen from the mesh, triangle) for the triangles near the shape, until it returns false.
template <class Visit>
void VisitTrianglesNear(const Shape& mesh, const Shape& shape, Visit&& visit) {
    const Shape local = SeenFrom(mesh.frame, shape);
    const Bounds bounds = local.GetBounds();
    // The tree is asked with a box around the shape, so it offers candidates only; visit has to do
    // the exact test.
    mesh.mesh->GetTree().VisitBox(bounds.GetMin(), bounds.GetMax(),
                                  [&](std::uint32_t index) { return visit(local, mesh.mesh->GetTriangle(index)); });
}

bool OverlapsTriangle(const Shape& shape, const Triangle& triangle) {
    if (shape.kind == ShapeKind::Box) {
        return DoesBoxOverlapTriangle(shape, triangle);
    }
    if (shape.kind == ShapeKind::Sphere) {
        const Vector3 center = shape.frame.origin;
        // Compared as squares to save a root. A ball that just touches does not overlap.
        return (GetClosestPointOnTriangle(triangle, center) - center).SquareLength() < shape.half.x * shape.half.x;
    }
    return MeasureGap(ConvexForm(shape), ConvexForm(triangle)).distance <= 0.0f;
}

} // namespace

bool DoOverlap(const Shape& a, const Shape& b) {
    if (!a.IsConvex()) {
        // Swapped so that the convex one comes first. This happens once at most, since two
        // surfaces end here with false.
        return b.IsConvex() && DoOverlap(b, a);
    }
    if (b.kind == ShapeKind::Tile) {
        return b.tile->Overlaps(SeenFrom(b.frame, a));
    }
    if (b.kind == ShapeKind::Mesh) {
        bool isFound = false;
        VisitTrianglesNear(b, a, [&](const Shape& local, const Triangle& triangle) {
            isFound = OverlapsTriangle(local, triangle);
            // Returning false ends the visit, as one triangle is enough.
            return !isFound;
        });
        return isFound;
    }
    if (a.kind == ShapeKind::Box && b.kind == ShapeKind::Box) {
        return DoBoxesOverlap(a, b);
    }
    if (a.kind == ShapeKind::Sphere || b.kind == ShapeKind::Sphere) {
        const Shape& ball = a.kind == ShapeKind::Sphere ? a : b;
        const Shape& other = a.kind == ShapeKind::Sphere ? b : a;
        const Vector3 center = ball.frame.origin;
        // A centre inside the other shape is its own closest point, which gives about 0 and so an
        // overlap. With radius 1, a gap of 0.6 from the centre gives 0.36 < 1.
        return (other.GetClosestPoint(center) - center).SquareLength() < ball.half.x * ball.half.x;
    }
    return MeasureGap(ConvexForm(a), ConvexForm(b)).distance <= 0.0f;
}

float GetPenetration(const Shape& a, const Shape& b, Vector3& direction) {
    if (!a.IsConvex()) {
        const float depth = b.IsConvex() ? GetPenetration(b, a, direction) : 0.0f;
        // The depth is the same for both orders, but the way out of a for b is the opposite of
        // that out of b for a.
        direction = -direction;
        return depth;
    }
    if (b.kind == ShapeKind::Tile) {
        const float depth = b.tile->GetPenetration(SeenFrom(b.frame, a), direction);
        direction = b.frame.VectorToWorld(direction);
        return depth;
    }
    if (a.kind == ShapeKind::Box && b.kind == ShapeKind::Box) {
        return GetBoxPenetration(a, b, direction);
    }
    if (b.kind != ShapeKind::Mesh) {
        return GetConvexPenetration(ConvexForm(a), ConvexForm(b), direction);
    }
    // Keeps the deepest single triangle, not a sum over all, so one step along it need not clear
    // the others. If none is deeper than 0, `direction` is left as it came.
    float deepest = 0.0f;
    VisitTrianglesNear(b, a, [&](const Shape& local, const Triangle& triangle) {
        Vector3 way;
        const float depth = GetConvexPenetration(ConvexForm(local), ConvexForm(triangle), way);
        if (depth > deepest) {
            deepest = depth;
            direction = b.frame.VectorToWorld(way);
        }
        return true;
    });
    return deepest;
}

} // namespace engine
