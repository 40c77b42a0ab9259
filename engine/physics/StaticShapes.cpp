/*
 * Holds the fixed boxes and the optional mesh of a tile, and answers the geometric questions about
 * them in the tile's own axes. The constructor sorts the boxes by the order of a tree and then
 * groups them into Bullet compounds, so one index serves the tree, the boxes and the forms. Each
 * question uses the tree to pick boxes, passes them to the functions for single shapes, and
 * combines the answers with that of the mesh. Nothing changes after construction, so the queries
 * can share the data.
 */
#include "engine/physics/StaticShapes.h"

#include "engine/physics/BulletForms.h"
#include "engine/physics/ShapeQueries.h"
#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>

#include <algorithm>

namespace engine {

StaticShapes::StaticShapes(std::span<const StaticBox> boxes, std::shared_ptr<const TriangleMesh> mesh)
    : _mesh(std::move(mesh)) {
    std::vector<Shape> shapes;
    std::vector<FlatTree::Box> bounds;
    shapes.reserve(boxes.size());
    bounds.reserve(boxes.size());
    for (const StaticBox& box : boxes) {
        // The rotation is normalized because a frame takes its axes for length 1; otherwise the
        // box would be stretched.
        shapes.push_back(Shape::Box(Frame::At(box.center, box.rotation.Normalized()), box.size * 0.5f));
        const Bounds around = shapes.back().GetBounds();
        bounds.push_back({around.GetMin(), around.GetMax()});
    }
    _tree = FlatTree(bounds, 2);
    _boxes.reserve(shapes.size());
    // Stored in the tree's order, so the indices it hands out lead straight into _boxes, and
    // neighbours land in the same form.
    for (const std::uint32_t original : _tree.GetOrder()) {
        _boxes.push_back(shapes[original]);
    }
    if (!_boxes.empty()) {
        _bounds = Bounds::FromMinMax(_tree.GetMin(), _tree.GetMax());
    }
    if (_mesh) {
        // Without boxes the bounds start from the mesh, so that the default bounds are not drawn
        // in.
        _bounds = _boxes.empty() ? _mesh->GetBounds() : _bounds;
        _bounds.Encapsulate(_mesh->GetBounds());
    }
    MakeForms();
}

// Defined here, where btBoxShape and btCollisionShape are complete; the header only declares them.
StaticShapes::~StaticShapes() = default;

void StaticShapes::MakeForms() {
    // If the vector grew, its shapes would move and leave the compounds with dangling pointers.
    _boxForms.reserve(_boxes.size()); // the compounds point into it
    // 150 boxes make forms of 64, 64 and 22, starting at 0, 64 and 128. Children are added in
    // order, so the number of a box is firstBox plus its index in the compound.
    for (std::size_t first = 0; first < _boxes.size(); first += boxesPerForm) {
        const std::size_t end = std::min(first + boxesPerForm, _boxes.size());
        auto compound = std::make_unique<btCompoundShape>(true, static_cast<int>(end - first));
        for (std::size_t i = first; i < end; ++i) {
            _boxForms.emplace_back(ToBullet(_boxes[i].half));
            compound->addChildShape(ToBullet(_boxes[i].frame), &_boxForms.back());
        }
        _forms.push_back({std::move(compound), static_cast<int>(first)});
    }
    if (_mesh) {
        // The -1 says that this form has no boxes to number.
        _forms.push_back({MakeMeshForm(*_mesh), -1, _mesh.get()});
    }
}

bool StaticShapes::HitWithRay(Vector3 origin, Vector3 way, float reach, SweepHit& hit) const {
    bool isHit = _mesh && _mesh->HitWithRay(origin, way, reach, hit);
    // A hit on the mesh shortens the reach, so boxes behind it cannot replace it.
    reach = isHit ? hit.share : reach;
    _tree.VisitAlong(origin, way, Vector3::Zero(), reach, [&](std::uint32_t index, float& limit) {
        if (HitBoxWithRay(_boxes[index], origin, way, limit, hit)) {
            limit = hit.share;
            isHit = true;
        }
    });
    return isHit;
}

SweepResult StaticShapes::Sweep(const Shape& moving, Vector3 way, SweepHit& hit) const {
    SweepResult result = SweepResult::Misses;
    float reach = 1.0f;
    const auto meet = [&](const Shape& target, float& limit) {
        SweepHit candidate;
        // An overlap at the start counts as no hit, so this never returns OverlapsAtStart. That
        // lets something that already sticks in one box still be stopped by another. `engine::` is
        // needed because the member of the same name hides the free function.
        if (engine::Sweep(moving, way, target, candidate) == SweepResult::Hits && candidate.share <= limit) {
            result = SweepResult::Hits;
            hit = candidate;
            limit = candidate.share;
        }
    };
    const Bounds bounds = moving.GetBounds();
    _tree.VisitAlong(bounds.center, way, bounds.extents, reach,
                     [&](std::uint32_t index, float& limit) { meet(_boxes[index], limit); });
    if (_mesh) {
        meet(Shape::Surface(*_mesh), reach);
    }
    return result;
}

bool StaticShapes::Overlaps(const Shape& shape) const {
    if (_mesh && DoOverlap(shape, Shape::Surface(*_mesh))) {
        return true;
    }
    const Bounds bounds = shape.GetBounds();
    // The visit goes on while boxes do not overlap, so being cut short means that one does.
    return !_tree.VisitBox(bounds.GetMin(), bounds.GetMax(),
                           [&](std::uint32_t index) { return !DoOverlap(shape, _boxes[index]); });
}

float StaticShapes::GetPenetration(const Shape& shape, Vector3& direction) const {
    float deepest = 0.0f;
    const auto compare = [&](const Shape& other) {
        Vector3 way;
        const float depth = engine::GetPenetration(shape, other, way);
        if (depth > deepest) {
            deepest = depth;
            direction = way;
        }
    };
    if (_mesh) {
        compare(Shape::Surface(*_mesh));
    }
    const Bounds bounds = shape.GetBounds();
    _tree.VisitBox(bounds.GetMin(), bounds.GetMax(), [&](std::uint32_t index) {
        compare(_boxes[index]);
        // Every box near the shape has to be compared, as a later one may be deeper.
        return true;
    });
    return deepest;
}

Vector3 StaticShapes::GetClosestPoint(Vector3 point) const {
    // With neither mesh nor boxes, the point itself comes back.
    Vector3 closest = _mesh ? _mesh->GetClosestPoint(point) : point;
    float squareDistance = _mesh ? (closest - point).SquareLength() : infinity;
    _tree.VisitNear(point, squareDistance, [&](std::uint32_t index, float& limit) {
        const Vector3 candidate = _boxes[index].GetClosestPoint(point);
        const float square = (candidate - point).SquareLength();
        if (square < limit) {
            // The shrinking limit, a squared distance, lets the tree leave out boxes that are
            // farther than the best so far.
            limit = square;
            closest = candidate;
        }
    });
    return closest;
}

} // namespace engine
