/*
 * Finds where a box touches a triangle mesh and fills two of Bullet's manifolds with it.
 * processCollision brings the box into the mesh's space, asks the tree for triangles nearby and
 * lets a BoxOverTriangle collect points from each into one of two lists, for flat and for steep
 * triangles. VisitBest then thins each list to four points at most, as many as a manifold holds.
 * The lists belong to the Maker and are shared by all its pairs, so two of these must not be
 * processed at the same time.
 */
#include "engine/physics/BoxMeshContacts.h"

#include "engine/physics/BulletForms.h"
#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>

#include <algorithm>

namespace engine {

namespace {

using Point = BoxMeshContacts::Point;

// Visits the four points that hold best: the deepest one, the one farthest from it, and those that reach farthest to
// both sides of the line between.
template <class Visit>
void VisitBest(const std::vector<Point>& points, Visit&& visit) {
    constexpr float tooNear = 0.01f; // metres
    if (points.empty()) {
        return;
    }
    // Heights are negative in the ground, so the smallest is the deepest.
    const Point& deepest = *std::ranges::min_element(points, {}, &Point::height);
    visit(deepest);
    const auto awayFromDeepest = [&](const Point& point) { return (point.place - deepest.place).SquareLength(); };
    const Point& farthest = *std::ranges::max_element(points, {}, awayFromDeepest);
    const Vector3 line = farthest.place - deepest.place;
    // All points lie within a centimetre of the deepest, so one is enough, and so short a line
    // gives no sure direction for `side`.
    if (line.SquareLength() < tooNear * tooNear) {
        return;
    }
    visit(farthest);
    // Lies in the face, square to the line, so the two points visited already measure 0 along it.
    // With the normal along y and the line along x it is -z, and a point at z = -0.5 measures 0.5.
    const Vector3 side = Cross(deepest.normal, line).Normalized();
    const auto toTheSide = [&](const Point& point) { return Dot(point.place - deepest.place, side); };
    const auto [left, right] = std::ranges::minmax_element(points, {}, toTheSide);
    // The least distance keeps points on the line, among them the two visited already, from being
    // taken again.
    if (toTheSide(*left) < -tooNear) {
        visit(*left);
    }
    if (toTheSide(*right) > tooNear) {
        visit(*right);
    }
}

// Compares only bounds, so a slanting triangle may pass though it misses the box; Collect sorts
// that out.
bool IsBeside(const Triangle& triangle, Vector3 min, Vector3 max) {
    const Vector3 low = Min(triangle[0], Min(triangle[1], triangle[2]));
    const Vector3 high = Max(triangle[0], Max(triangle[1], triangle[2]));
    return low.x > max.x || low.y > max.y || low.z > max.z || high.x < min.x || high.y < min.y || high.z < min.z;
}

// One box against one triangle, both in the mesh's space. It holds references to the frame and the
// triangle, so it must not outlive them.
class BoxOverTriangle {
public:
    BoxOverTriangle(const Frame& box, Vector3 half, const Triangle& triangle, Vector3 normal, int index)
        : _box(box), _half(half), _triangle(triangle), _normal(normal), _index(index) {
        _height = Dot(box.origin - triangle[0], normal);
        _up = box.VectorToLocal(normal);
        // How far the box extends from its centre along the normal. For halves of 1, 0.5 and 2 it
        // is 0.5 when the box lies flat, and about 0.71 + 0.35 = 1.06 when it is tilted by 45
        // degrees about z.
        _reach = std::abs(_up.x) * half.x + std::abs(_up.y) * half.y + std::abs(_up.z) * half.z;
        for (std::size_t i = 0; i < 3; ++i) {
            _corners[i] = box.PointToLocal(triangle[i]);
        }
    }

    void Collect(std::vector<Point>& points, float margin) const {
        // What has sunk in too far came from behind.
        if (_height > _reach + margin || _height < -0.7f * _reach || IsOnlyGrazed()) {
            return;
        }
        AddCorners(points, margin);
        AddOutline(points);
    }

private:
    // Whether the box is sooner free by moving along the triangle than out of it: as on top of a wall, whose sides
    // must not push.
    bool IsOnlyGrazed() const {
        constexpr float slack = 0.01f; // metres
        const float depth = _reach - _height;
        for (int axis = 0; axis < 3; ++axis) {
            const float low = std::min({_corners[0][axis], _corners[1][axis], _corners[2][axis]});
            const float high = std::max({_corners[0][axis], _corners[1][axis], _corners[2][axis]});
            // The shorter way along this axis until the box is clear of the triangle. With a half
            // of 1 and a triangle from 0.9 to 3 it is min(0.1, 4) = 0.1, so a box 0.3 deep is only
            // grazed.
            const float wayAside = std::min(_half[axis] - low, high + _half[axis]);
            // Axes close to the normal are left out, since moving along them is the way out and
            // not aside.
            if (std::abs(_up[axis]) < 0.7f && depth > wayAside + slack) {
                return true;
            }
        }
        return false;
    }

    // Corners of the box that are in the ground, or nearly.
    void AddCorners(std::vector<Point>& points, float margin) const {
        for (int i = 0; i < 8; ++i) {
            // Each bit of i picks the sign of one axis: 5 is +x, -y, +z.
            const Vector3 corner{i & 1 ? _half.x : -_half.x, i & 2 ? _half.y : -_half.y, i & 4 ? _half.z : -_half.z};
            const float height = _height + Dot(_up, corner);
            if (height > margin) {
                continue;
            }
            // Dropped along the normal onto the triangle's plane, as a point is given on the face
            // and its height apart from it.
            const Vector3 place = _box.PointToWorld(corner) - _normal * height;
            if (IsOnTriangle(place)) {
                points.push_back({place, _normal, height, _index});
            }
        }
    }

    bool IsOnTriangle(Vector3 place) const {
        constexpr float slack = -1e-4f; // square metres: neighbours overlap by a hair
        for (std::size_t i = 0; i < 3; ++i) {
            const Vector3 edge = _triangle[(i + 1) % 3] - _triangle[i];
            // The product is twice the area between edge and point, positive on the inner side.
            // Along an edge of 2 m the slack lets a point lie 0.05 mm outside, so a corner over a
            // seam isn't lost between two triangles.
            if (Dot(Cross(edge, place - _triangle[i]), _normal) < slack) {
                return false;
            }
        }
        return true;
    }

    // The outline of what the triangle and the box share: ridges and kerbs have no corner of the box on them.
    void AddOutline(std::vector<Point>& points) const {
        // Cutting a convex outline with a plane adds one corner at most, so a triangle cut by six
        // sides has no more than 3 + 6 = 9.
        std::array<Vector3, 10> outline; // seen from the box
        std::array<Vector3, 10> uncut;
        std::ranges::copy(_corners, outline.begin());
        std::size_t count = _corners.size();
        for (int side = 0; side < 6 && count > 0; ++side) {
            const int axis = side / 2;
            const float sign = side % 2 == 0 ? 1.0f : -1.0f;
            std::array<float, 10> depths; // of the corners behind this side
            bool isCut = false;
            for (std::size_t i = 0; i < count; ++i) {
                // Negative outside this side of the box: with a half of 1, a corner at 1.5 has
                // -0.5 on the positive side and 2.5 on the negative one.
                depths[i] = _half[axis] - sign * outline[i][axis];
                isCut |= depths[i] < 0.0f;
            }
            if (!isCut) {
                continue;
            }
            // The outline so far becomes the source, and the cut one is written from the start of
            // the other array.
            std::swap(outline, uncut);
            const std::size_t uncutCount = std::exchange(count, 0);
            for (std::size_t i = 0; i < uncutCount; ++i) {
                const std::size_t next = i + 1 == uncutCount ? 0 : i + 1;
                if (depths[i] >= 0.0f) {
                    outline[count++] = uncut[i];
                }
                if ((depths[i] < 0.0f) != (depths[next] < 0.0f)) {
                    // Where the edge crosses the side. Depths of 0.5 and -1.5 give 0.5 / 2 = 0.25
                    // of the way. The signs differ here, so the divisor can't be 0.
                    const float share = depths[i] / (depths[i] - depths[next]);
                    outline[count++] = uncut[i] + (uncut[next] - uncut[i]) * share;
                }
            }
        }
        for (std::size_t i = 0; i < count; ++i) {
            points.push_back({_box.PointToWorld(outline[i]), _normal, -GetDepthBelow(outline[i]), _index});
        }
    }

    // How far the box goes on below a point in it.
    float GetDepthBelow(Vector3 point) const {
        // No line along the normal stays in the box for longer than this.
        float depth = 2.0f * _reach;
        for (int axis = 0; axis < 3; ++axis) {
            if (std::abs(_up[axis]) > 1e-6f) {
                // The way down along the normal until this pair of sides is reached; the shortest
                // of the three counts. With a half of 0.5, the normal along the axis and the point
                // at 0.2 it is 0.7, which ends at -0.5.
                depth = std::min(depth, (std::copysign(_half[axis], _up[axis]) + point[axis]) / _up[axis]);
            }
        }
        return std::max(depth, 0.0f);
    }

    const Frame& _box;
    Vector3 _half;
    const Triangle& _triangle;
    Vector3 _normal;
    int _index;
    float _height; // of the box's centre over the triangle's plane
    Vector3 _up;   // the normal, seen from the box
    float _reach;
    Triangle _corners; // seen from the box
};

} // namespace

btCollisionAlgorithm* BoxMeshContacts::Maker::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                                       const btCollisionObjectWrapper* a,
                                                                       const btCollisionObjectWrapper* b) {
    // The memory comes from the dispatcher because Bullet hands it back there when the pair parts.
    void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(BoxMeshContacts));
    return new (memory) BoxMeshContacts(info, *a, *b, *this);
}

BoxMeshContacts::BoxMeshContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper& a,
                                 const btCollisionObjectWrapper& b, Maker& maker)
    : btCollisionAlgorithm(info), _maker(maker) {
    for (btPersistentManifold*& manifold : _manifolds) {
        // Both are held as long as the pair exists, so contacts last from step to step, and are
        // released in the destructor.
        manifold = m_dispatcher->getNewManifold(a.getCollisionObject(), b.getCollisionObject());
    }
}

BoxMeshContacts::~BoxMeshContacts() {
    for (btPersistentManifold* manifold : _manifolds) {
        m_dispatcher->releaseManifold(manifold);
    }
}

void BoxMeshContacts::getAllContactManifolds(btManifoldArray& manifolds) {
    for (btPersistentManifold* manifold : _manifolds) {
        manifolds.push_back(manifold);
    }
}

void BoxMeshContacts::processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                                       const btDispatcherInfo&, btManifoldResult* result) {
    const btCollisionObjectWrapper& boxObject = _maker.m_swapped ? *b : *a;
    const btCollisionObjectWrapper& meshObject = _maker.m_swapped ? *a : *b;
    const TriangleMesh& mesh = GetMeshOf(*meshObject.getCollisionShape());
    const Frame meshFrame = FromBullet(meshObject.getWorldTransform());
    // Moving the one box into the mesh's space spares moving each triangle into the world.
    const Frame box = meshFrame.ToLocal(FromBullet(boxObject.getWorldTransform()));
    // The casts here and in GetMeshOf aren't checked, so a Maker may be registered only for a box
    // with a form from MakeMeshForm.
    const Vector3 half =
        FromBullet(static_cast<const btBoxShape*>(boxObject.getCollisionShape())->getHalfExtentsWithMargin());

    // Points up to this far above a face are taken as well, so a contact is there just before the
    // box touches.
    const float margin = _manifolds[0]->getContactBreakingThreshold();
    const Vector3 reach = box.GetReach(half) + Vector3::One() * margin;
    const Vector3 min = box.origin - reach;
    const Vector3 max = box.origin + reach;
    std::array<std::vector<Point>, 2>& found = _maker.found;
    found[0].clear();
    found[1].clear();
    mesh.GetTree().VisitBox(min, max, [&](std::uint32_t index) {
        const Triangle triangle = mesh.GetTriangle(index);
        if (IsBeside(triangle, min, max)) { // the tree gives a few at a time
            return true;
        }
        const Vector3 normal = mesh.GetNormal(index);
        // Judged in the world, since the mesh may be turned: flat is what leans by less than about
        // 45 degrees, ceilings included.
        const bool isFlat = std::abs(meshFrame.VectorToWorld(normal).y) > 0.7f;
        BoxOverTriangle(box, half, triangle, normal, static_cast<int>(index)).Collect(found[isFlat ? 0 : 1], margin);
        return true;
    });

    for (std::size_t i = 0; i < found.size(); ++i) {
        // The result writes to the manifold set last, so this has to come before any point is
        // added.
        result->setPersistentManifold(_manifolds[i]);
        VisitBest(found[i], [&](const Point& point) {
            if (result->getBody0Internal() == meshObject.getCollisionObject()) { // its order needn't be ours
                result->setShapeIdentifiersA(0, point.triangle);
            } else {
                result->setShapeIdentifiersB(0, point.triangle);
            }
            // Points are given on the second of the manifold, normals out of it.
            const Vector3 normal = meshFrame.VectorToWorld(point.normal);
            const Vector3 onMesh = meshFrame.PointToWorld(point.place);
            if (_maker.m_swapped) {
                // The box is the second one here, so the point has to lie on it and the normal has
                // to point from it into the mesh. At a height of -0.02 that is 2 cm below the
                // face.
                result->addContactPoint(ToBullet(-normal), ToBullet(onMesh + normal * point.height), point.height);
            } else {
                result->addContactPoint(ToBullet(normal), ToBullet(onMesh), point.height);
            }
        });
        // Drops old points that have come apart. It also runs when nothing was found, or contacts
        // would linger after the box has left.
        result->refreshContactPoints();
    }
}

} // namespace engine
