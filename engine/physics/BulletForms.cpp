/*
 * Makes Bullet's collision shapes from the engine's own. Each form is built around its own origin
 * and leaves out the shape's frame, so whoever uses it has to place it. A mesh isn't copied:
 * MeshForm passes Bullet's questions on to the TriangleMesh and its tree, so the mesh must outlive
 * the form.
 */
#include "engine/physics/BulletForms.h"

#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConcaveShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

#include <stdexcept>

namespace engine {

namespace {

// Our own tree cooks three times as fast as Bullet's and is there already for the queries.
class MeshForm final : public btConcaveShape {
public:
    explicit MeshForm(const TriangleMesh& mesh) : _mesh(mesh) {
        m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE; // the type meant for shapes from outside gets no contacts
    }

    void processAllTriangles(btTriangleCallback* callback, const btVector3& min, const btVector3& max) const override {
        _mesh.GetTree().VisitBox(FromBullet(min), FromBullet(max), [&](std::uint32_t index) {
            const Triangle triangle = _mesh.GetTriangle(index);
            btVector3 corners[3] = {ToBullet(triangle[0]), ToBullet(triangle[1]), ToBullet(triangle[2])};
            // The index goes along so that a contact can be traced back to its triangle.
            callback->processTriangle(corners, 0, static_cast<int>(index));
            return true;
        });
    }

    void getAabb(const btTransform& pose, btVector3& min, btVector3& max) const override {
        const Bounds own = _mesh.GetBounds();
        const btVector3 half = ToBullet(own.extents) + btVector3(getMargin(), getMargin(), getMargin());
        // With absolute values in the matrix, this is the smallest upright box around the turned
        // one: halves of 2, 0 and 1 turned by 90 degrees about y give 1, 0 and 2.
        const btVector3 reach = pose.getBasis().absolute() * half;
        const btVector3 center = pose(ToBullet(own.center));
        min = center - reach;
        max = center + reach;
    }

    // A mesh is meant for what stands fixed, and Bullet takes zero inertia as not to be turned.
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override { return _scaling; }
    const char* getName() const override { return "TriangleMesh"; }

    const TriangleMesh& GetMesh() const { return _mesh; }

private:
    const TriangleMesh& _mesh;
    btVector3 _scaling{1, 1, 1};
};

} // namespace

std::unique_ptr<btCollisionShape> MakeMeshForm(const TriangleMesh& mesh) {
    auto form = std::make_unique<MeshForm>(mesh);
    // Concave shapes start with a margin of their own; without it the surface is exactly where the
    // triangles are.
    form->setMargin(0.0f);
    return form;
}

// The cast isn't checked: only forms from MakeMeshForm may come here.
const TriangleMesh& GetMeshOf(const btCollisionShape& form) { return static_cast<const MeshForm&>(form).GetMesh(); }

std::unique_ptr<btCollisionShape> MakeForm(const Shape& shape) {
    switch (shape.kind) {
    case ShapeKind::Box:
        return std::make_unique<btBoxShape>(ToBullet(shape.half));
    case ShapeKind::Sphere:
        return std::make_unique<btSphereShape>(shape.half.x);
    case ShapeKind::Capsule:
        // Bullet wants the distance between the centres of the two caps. A radius of 0.3 and a
        // half of 0.5 give 1.0, and 1.6 from end to end.
        return std::make_unique<btCapsuleShape>(shape.half.x, shape.half.y * 2.0f);
    case ShapeKind::Hull:
        // A copy, so that each form can be owned and destroyed by itself.
        return std::make_unique<btConvexHullShape>(*shape.mesh->GetHullForm());
    case ShapeKind::Mesh:
        return MakeMeshForm(*shape.mesh);
    case ShapeKind::Tile:
        break;
    }
    throw std::logic_error("a tile has several forms");
}

} // namespace engine
