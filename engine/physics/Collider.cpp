/*
 * Works out what form a collider has from its own fields and the scale of its object. A setter
 * stores the new values first and then calls NoticeShapeChanged, which has PhysicsWorld follow the
 * collider if it has a proxy. The form is built in steps: FillShape gives it in the object's own
 * space with the scale applied, GetShapeSeenFrom carries it up to an ancestor, and GetShape puts
 * it into the world.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/Body.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/StaticTile.h"
#include "engine/physics/TriangleMesh.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(Collider)
COMPONENT_CODE(BoxCollider)
COMPONENT_CODE(SphereCollider)
COMPONENT_CODE(CapsuleCollider)
COMPONENT_CODE(MeshCollider)
COMPONENT_CODE(StaticTile)

Collider::Collider() = default;
// Stands here because the header only declares ColliderProxy, and unique_ptr needs the whole type
// to delete it.
Collider::~Collider() = default;

void Collider::WhenEnabled() { PhysicsWorld::Get().Add(*this); }
void Collider::WhenDisabled() { PhysicsWorld::Get().Remove(*this); }

void Collider::NoticeShapeChanged() {
    if (_proxy) {
        PhysicsWorld::Get().Follow(*this);
    }
}

void Collider::SetTrigger(bool isTrigger) {
    _isTrigger = isTrigger;
    NoticeShapeChanged();
}

Ref<Body> Collider::GetBody() const { return _proxy ? _proxy->body : Ref<Body>(); }

Shape Collider::GetShape() const {
    const SceneObject& object = GetObject();
    Shape shape = GetShapeSeenFrom(object);
    shape.frame = Frame::At(object.GetPosition(), object.GetRotation()).ToWorld(shape.frame);
    return shape;
}

Shape Collider::GetShapeSeenFrom(const SceneObject& above) const {
    Shape shape;
    if (!FillShape(shape, GetObject().GetWorldScale())) {
        // A box without size stands for no form at all; ColliderProxy::BuildSolids makes no solid
        // of it.
        shape = Shape::Box({}, Vector3::Zero());
    }
    // Up the tree, not through the world: far from its origin that would shake by millimetres.
    Vector3 position;
    Quaternion rotation;
    // The walk ends only at above, so that has to be the object itself or one of its ancestors.
    for (const SceneObject* object = &GetObject(); object != &above; object = object->GetParent()) {
        // Scale, turn, then move, one level at a time. Without rotations, an object at (1, 0, 0)
        // whose parent has scale 2 and stands at (0, 0, 5) comes out at (2, 0, 5).
        position = object->GetLocalPosition() + object->GetLocalRotation() * (object->GetLocalScale() * position);
        rotation = object->GetLocalRotation() * rotation;
    }
    if (&above != &GetObject()) {
        // The loop stopped short of above's own scale, so it is put into the position here. Sizes
        // need nothing more: FillShape had the full world scale.
        shape.frame = Frame::At(above.GetWorldScale() * position, rotation).ToWorld(shape.frame);
    }
    return shape;
}

Bounds Collider::GetWorldBounds() const { return GetShape().GetBounds(); }
Vector3 Collider::GetClosestPoint(Vector3 point) const { return GetShape().GetClosestPoint(point); }

// --- Box ---

void BoxCollider::SetBox(Vector3 center, Vector3 size) {
    _center = center;
    _size = size;
    NoticeShapeChanged();
}

static Vector3 Absolute(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

bool BoxCollider::FillShape(Shape& shape, Vector3 scale) const {
    // A mirroring scale moves the center to the other side but must not make the size negative:
    // size 2 at scale -3 gives a half of 3.
    shape = Shape::Box({.origin = _center * scale}, Absolute(_size * scale) * 0.5f);
    return true;
}

// --- Sphere ---

void SphereCollider::SetSphere(Vector3 center, float radius) {
    _center = center;
    _radius = radius;
    NoticeShapeChanged();
}

bool SphereCollider::FillShape(Shape& shape, Vector3 scale) const {
    const Vector3 size = Absolute(scale);
    // A sphere stays round under uneven scale and takes the largest axis: radius 0.5 at scale (1,
    // -4, 2) becomes 2.
    shape = Shape::Sphere(_center * scale, _radius * std::max({size.x, size.y, size.z}));
    return true;
}

// --- Capsule ---

void CapsuleCollider::SetCapsule(Vector3 center, float radius, float height) {
    _center = center;
    _radius = radius;
    _height = height;
    NoticeShapeChanged();
}

bool CapsuleCollider::FillShape(Shape& shape, Vector3 scale) const {
    const Vector3 size = Absolute(scale);
    const float radius = _radius * std::max(size.x, size.z);
    // Half the length between the centers of the caps. Height 2 and radius 0.5 leave 0.5; a height
    // below twice the radius leaves 0, which is a sphere.
    const float core = std::max(0.0f, _height * size.y * 0.5f - radius);
    shape = {ShapeKind::Capsule, {.origin = _center * scale}, {radius, core, radius}};
    return true;
}

// --- Mesh ---

std::shared_ptr<const TriangleMesh> CookTriangles(const std::vector<Vector3>& vertices,
                                                  const std::vector<std::uint32_t>& indices) {
    return std::make_shared<TriangleMesh>(vertices, indices);
}

void MeshCollider::SetMesh(std::shared_ptr<const TriangleMesh> mesh, bool isConvex) {
    // The old ones must live until nothing uses them any more.
    const auto oldMesh = std::exchange(_mesh, std::move(mesh));
    // FillShape checks only the scale of its copy, so one of the old mesh would go on being used
    // if it weren't dropped before the notice.
    const auto oldScaledMesh = std::exchange(_scaledMesh, nullptr);
    _isConvex = isConvex;
    NoticeShapeChanged();
}

bool MeshCollider::FillShape(Shape& shape, Vector3 scale) const {
    if (!_mesh || _mesh->GetTriangleCount() == 0) {
        return false;
    }
    const TriangleMesh* mesh = _mesh.get();
    if ((scale - Vector3::One()).SquareLength() > 1e-8f) {
        if (!_scaledMesh || (scale - _scaledBy).SquareLength() > 1e-8f) {
            _scaledMesh = _mesh->MakeScaled(scale);
            _scaledBy = scale;
        }
        mesh = _scaledMesh.get();
    }
    // GetBody asks the proxy, so that must have joined its body before the form is taken. The
    // shape only borrows its pointer from the meshes held here.
    const bool isHull = _isConvex || GetBody();
    shape = {isHull ? ShapeKind::Hull : ShapeKind::Mesh, {}, {}, isHull ? mesh->GetHull().get() : mesh};
    return true;
}

// --- Tile ---

void StaticTile::SetShapes(std::shared_ptr<const StaticShapes> shapes) {
    const auto oldShapes = std::exchange(_shapes, std::move(shapes)); // lives until nothing uses it any more
    NoticeShapeChanged();
}

bool StaticTile::FillShape(Shape& shape, Vector3) const {
    shape = {ShapeKind::Tile, {}, {}, nullptr, _shapes.get()};
    return _shapes != nullptr;
}

} // namespace engine
