/*
 * Tests boxes against boxes, triangles and rays. Two convex shapes are apart exactly when their
 * shadows on some axis are, and for these shapes only the face normals and the cross products of
 * their edges need a look. The sweeps turn each axis into a span of time in which the shadows
 * overlap, and intersect these spans; the latest entry is the moment of contact and its axis gives
 * the normal. The work is done in the space of one box, whose own axes are then the unit vectors
 * and whose centre is the origin.
 */
#include "engine/physics/SeparatingAxes.h"

#include "engine/physics/TouchingPoint.h"

#include <algorithm>

namespace engine {

namespace {

// The unit vectors of a box, as seen from itself.
constexpr std::array<Vector3, 3> ownAxes = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};

// Written out because std::abs can't be used in constant expressions before C++23.
constexpr Vector3 Absolute(Vector3 v) { return {v.x < 0 ? -v.x : v.x, v.y < 0 ? -v.y : v.y, v.z < 0 ? -v.z : v.z}; }

// Half the shadow of an unturned box.
constexpr float GetRadius(Vector3 half, Vector3 axis) { return Dot(half, Absolute(axis)); }

// While does the shadow of what moves overlap that of the target? Along all axes at once, that is.
class Meeting {
public:
    // `low` and `high` bound the target's shadow, seen from the centre of what moves. False when they never meet.
    bool Narrow(Vector3 axis, float radius, float low, float high, float speed) {
        // Widening the target by the box's radius leaves a single point to move. With radius 1, a
        // target from 4 to 6 and speed 10, the bounds become 3 and 7, the entry 0.3 and the exit
        // 0.7. The axis may have any length, as it scales all the values alike and cancels out in
        // the division.
        low -= radius;
        high += radius;
        // Without speed along the axis the shadows overlap all the time or never. Mere touching
        // counts as never.
        if (std::abs(speed) < 1e-9f) {
            return low < 0.0f && high > 0.0f;
        }
        const bool isForward = speed > 0.0f;
        const float entry = (isForward ? low : high) / speed;
        const float exit = (isForward ? high : low) / speed;
        // Of equal entries the first axis wins. The callers test faces before edges, so a face
        // gives the normal in a tie.
        if (entry > _entry) {
            _entry = entry;
            _normal = isForward ? -axis : axis;
        }
        _exit = std::min(_exit, exit);
        // The spans must still have a common part, which must not lie wholly in the past nor begin
        // after the end of the way.
        return _entry <= _exit && _exit > 0.0f && _entry <= 1.0f;
    }

    // Call it only after Narrow has returned true for every axis tested. An entry of exactly 0 is
    // a hit at the start, not an overlap.
    template <class Target>
    SweepResult Finish(const Shape& box, Vector3 way, const Target& target, SweepHit& hit) const {
        if (_entry < 0.0f) {
            return SweepResult::OverlapsAtStart;
        }
        hit.share = _entry;
        // The normal may come from a cross product, so its length isn't 1 yet.
        hit.normal = box.frame.VectorToWorld(_normal).Normalized();
        // The touching point is sought with the box where it stands at the moment of contact,
        // between the sides that face each other.
        Shape moved = box;
        moved.frame.origin += way * _entry;
        hit.point = FindTouchingPoint(Feature(moved, -hit.normal), Feature(target, hit.normal), hit.normal);
        return SweepResult::Hits;
    }

private:
    // Stays at minus infinity when nothing moves along any axis, which Finish takes for an overlap
    // at the start.
    float _entry = -infinity;
    float _exit = infinity;
    Vector3 _normal;
};

// Parallel edges have no direction of their own between them; the faces decide then.
constexpr float leastSquareOfCross = 1e-8f;

} // namespace

SweepResult SweepBoxToBox(const Shape& box, Vector3 way, const Shape& target, SweepHit& hit) {
    // All as seen from the moving box.
    const Frame other = box.frame.ToLocal(target.frame);
    const Vector3 speed = box.frame.VectorToLocal(way);
    // Half the size of the target's bounds along the axes of the moving box.
    const Vector3 reach = other.GetReach(target.half);
    Meeting meeting;
    for (int i = 0; i < 3; ++i) {
        const float center = other.origin[i];
        if (!meeting.Narrow(ownAxes[static_cast<std::size_t>(i)], box.half[i], center - reach[i], center + reach[i],
                            speed[i])) {
            return SweepResult::Misses;
        }
    }
    for (int j = 0; j < 3; ++j) {
        const Vector3 axis = other.GetAxis(j);
        // Along its own axis the target reaches just as far as its half extent.
        const float center = Dot(other.origin, axis);
        if (!meeting.Narrow(axis, GetRadius(box.half, axis), center - target.half[j], center + target.half[j],
                            Dot(speed, axis))) {
            return SweepResult::Misses;
        }
    }
    for (const Vector3 own : ownAxes) {
        for (int j = 0; j < 3; ++j) {
            const Vector3 axis = Cross(own, other.GetAxis(j));
            // Between unit vectors the length of the cross product is the sine of their angle, so
            // the limit of 1e-8 for its square means about 0.0001 radians. Below that its
            // direction is mostly rounding error.
            if (axis.SquareLength() < leastSquareOfCross) {
                continue;
            }
            const float center = Dot(other.origin, axis);
            // GetRadius expects an axis in the box's own space, so for the target the axis is
            // turned into that.
            const float radius = GetRadius(target.half, other.VectorToLocal(axis));
            if (!meeting.Narrow(axis, GetRadius(box.half, axis), center - radius, center + radius, Dot(speed, axis))) {
                return SweepResult::Misses;
            }
        }
    }
    return meeting.Finish(box, way, target, hit);
}

SweepResult SweepBoxToTriangle(const Shape& box, Vector3 way, const Triangle& triangle, SweepHit& hit) {
    // With the corners in the box's space, their dot products are already measured from its
    // centre.
    const Vector3 a = box.frame.PointToLocal(triangle[0]);
    const Vector3 b = box.frame.PointToLocal(triangle[1]);
    const Vector3 c = box.frame.PointToLocal(triangle[2]);
    const Vector3 speed = box.frame.VectorToLocal(way);
    Meeting meeting;
    const auto narrow = [&](Vector3 axis) {
        const float x = Dot(a, axis);
        const float y = Dot(b, axis);
        const float z = Dot(c, axis);
        return meeting.Narrow(axis, GetRadius(box.half, axis), std::min({x, y, z}), std::max({x, y, z}),
                              Dot(speed, axis));
    };
    for (const Vector3 own : ownAxes) {
        if (!narrow(own)) {
            return SweepResult::Misses;
        }
    }
    const std::array<Vector3, 3> edges = {b - a, c - b, a - c};
    // The triangle's plane. The sign of the cross product doesn't matter, as Narrow turns the
    // normal against the motion: the triangle stops a box from both sides.
    if (!narrow(Cross(edges[0], edges[1]))) {
        return SweepResult::Misses;
    }
    for (const Vector3 own : ownAxes) {
        for (const Vector3 edge : edges) {
            const Vector3 axis = Cross(own, edge);
            // Edges have any length, so the limit is scaled by it and remains a limit on the
            // angle. An edge of length 0 is left out as well.
            if (axis.SquareLength() > leastSquareOfCross * edge.SquareLength() && !narrow(axis)) {
                return SweepResult::Misses;
            }
        }
    }
    return meeting.Finish(box, way, triangle, hit);
}

bool DoBoxesOverlap(const Shape& a, const Shape& b) {
    const Frame other = a.frame.ToLocal(b.frame);
    // Covers the three axes of `a` at once. Touching counts as apart: with half extents of 1 each
    // and centres 2 apart, 2 >= 2 holds.
    const Vector3 reach = other.GetReach(b.half) + a.half;
    if (std::abs(other.origin.x) >= reach.x || std::abs(other.origin.y) >= reach.y ||
        std::abs(other.origin.z) >= reach.z) {
        return false;
    }
    for (int j = 0; j < 3; ++j) {
        const Vector3 axis = other.GetAxis(j);
        if (std::abs(Dot(other.origin, axis)) >= GetRadius(a.half, axis) + b.half[j]) {
            return false;
        }
    }
    for (const Vector3 own : ownAxes) {
        for (int j = 0; j < 3; ++j) {
            const Vector3 axis = Cross(own, other.GetAxis(j));
            const float radius = GetRadius(a.half, axis) + GetRadius(b.half, other.VectorToLocal(axis));
            // The length must be checked: for parallel edges the axis is zero, and 0 >= 0 would
            // declare the boxes apart.
            if (axis.SquareLength() > leastSquareOfCross && std::abs(Dot(other.origin, axis)) >= radius) {
                return false;
            }
        }
    }
    return true;
}

bool DoesBoxOverlapTriangle(const Shape& box, const Triangle& triangle) {
    const Vector3 a = box.frame.PointToLocal(triangle[0]);
    const Vector3 b = box.frame.PointToLocal(triangle[1]);
    const Vector3 c = box.frame.PointToLocal(triangle[2]);
    const auto isApartAlong = [&](Vector3 axis) {
        const float radius = GetRadius(box.half, axis);
        const float x = Dot(a, axis);
        const float y = Dot(b, axis);
        const float z = Dot(c, axis);
        // Here touching counts as overlapping. An axis of zero length never separates, since 0 > 0
        // is false, so parallel edges need no check of their own.
        return std::min({x, y, z}) > radius || std::max({x, y, z}) < -radius;
    };
    const std::array<Vector3, 3> edges = {b - a, c - b, a - c};
    if (std::ranges::any_of(ownAxes, isApartAlong) || isApartAlong(Cross(edges[0], edges[1]))) {
        return false;
    }
    for (const Vector3 own : ownAxes) {
        for (const Vector3 edge : edges) {
            if (isApartAlong(Cross(own, edge))) {
                return false;
            }
        }
    }
    return true;
}

// Finds the axis with the least overlap, which is the shortest way out for `a`. For two cubes with
// half extents of 1 and `b` 1.5 m to the right, that is 0.5 m to the left. Returns 0 and leaves
// `direction` alone when they are apart or just touch.
float GetBoxPenetration(const Shape& a, const Shape& b, Vector3& direction) {
    const Frame other = a.frame.ToLocal(b.frame);
    float least = infinity;
    Vector3 way;
    const auto isApartAlong = [&](Vector3 axis) {
        const float square = axis.SquareLength();
        if (square < leastSquareOfCross) {
            return false;
        }
        const float center = Dot(other.origin, axis);
        const float overlap = GetRadius(a.half, axis) + GetRadius(b.half, other.VectorToLocal(axis)) - std::abs(center);
        // Overlaps along cross products are scaled by the length of the axis and can be compared
        // only once it is divided out.
        const float depth = overlap / std::sqrt(square);
        if (depth < least - 1e-5f) { // of equal ways out the first one: faces before edges
            least = depth;
            // `a` must go away from the side on which `b` lies.
            way = center > 0.0f ? -axis : axis;
        }
        return overlap <= 0.0f;
    };
    for (int i = 0; i < 3; ++i) {
        if (isApartAlong(ownAxes[static_cast<std::size_t>(i)]) || isApartAlong(other.GetAxis(i))) {
            return 0.0f;
        }
    }
    for (const Vector3 own : ownAxes) {
        for (int j = 0; j < 3; ++j) {
            if (isApartAlong(Cross(own, other.GetAxis(j)))) {
                return 0.0f;
            }
        }
    }
    direction = a.frame.VectorToWorld(way).Normalized();
    return least;
}

// Cuts the ray by the three pairs of faces and keeps the span that lies between all of them.
// `reach` and the share count lengths of `way`, which needn't be 1.
bool HitBoxWithRay(const Shape& box, Vector3 origin, Vector3 way, float reach, SweepHit& hit) {
    const Vector3 from = box.frame.PointToLocal(origin);
    const Vector3 speed = box.frame.VectorToLocal(way);
    float entry = 0.0f;
    float exit = reach;
    int side = -1;
    for (int i = 0; i < 3; ++i) {
        // A ray parallel to a pair of faces either runs outside them and misses, or isn't limited
        // by them.
        if (std::abs(speed[i]) < 1e-12f) {
            if (std::abs(from[i]) > box.half[i]) {
                return false;
            }
            continue;
        }
        // copysign picks the face that the ray reaches first. From -5 at speed 1 towards a half
        // extent of 1 the entry is 4 and the exit 6; from 5 at speed -1 they are the same.
        const float toEntry = (-std::copysign(box.half[i], speed[i]) - from[i]) / speed[i];
        const float toExit = (std::copysign(box.half[i], speed[i]) - from[i]) / speed[i];
        if (toEntry > entry) {
            entry = toEntry;
            side = i;
        }
        exit = std::min(exit, toExit);
        // This also rejects a box behind the start, whose exit is negative while the entry is at
        // least 0.
        if (entry > exit) {
            return false;
        }
    }
    if (side < 0) { // it starts inside
        return false;
    }
    const Vector3 axis = box.frame.GetAxis(side);
    // The point stays empty; MakeRayHit works it out from the ray and the share.
    hit = {entry, speed[side] > 0.0f ? -axis : axis, {}};
    return true;
}

} // namespace engine
