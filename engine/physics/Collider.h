#pragma once
// Colliders: the shape of a scene object for contacts and queries. They belong to the nearest Body at or above their
// object; without one they are part of the fixed world.

#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace engine {

class Body;
class TriangleMesh;
struct ColliderProxy;
struct Shape;

GAME_ENUM(FrictionCombine, int, Average, Multiply, Minimum, Maximum)

struct PhysicsMaterial {
    float staticFriction = 0.6f;
    float dynamicFriction = 0.6f;
    float bounciness = 0.0f; // 0..1
    FrictionCombine frictionCombine = FrictionCombine::Average;
    FrictionCombine bounceCombine = FrictionCombine::Average;

    RECORD(PhysicsMaterial, staticFriction, dynamicFriction, bounciness, frictionCombine, bounceCombine)
};

class Collider : public Component {
    COMPONENT(Collider, Component)
    friend class PhysicsWorld;

public:
    Collider();
    ~Collider() override;

    // A trigger only reports who is inside, on whatever layer.
    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);

    // Several colliders may share one, and it may change at any time; none means the usual one.
    std::shared_ptr<PhysicsMaterial> material;

    // None for the fixed world, and while the collider is off.
    Ref<Body> GetBody() const;
    Bounds GetWorldBounds() const;
    Vector3 GetClosestPoint(Vector3 point) const; // the point itself when it is inside

    // Its form where the object is now.
    Shape GetShape() const;
    // The same as seen from an object at or above its own.
    Shape GetShapeSeenFrom(const SceneObject& above) const;

    FIELDS(_isTrigger, material)

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();

    // The form as seen from the object, in metres. False when there is none yet, as without a mesh.
    virtual bool FillShape(Shape& shape, Vector3 scale) const = 0;
    void NoticeShapeChanged();

    bool _isTrigger = false;

private:
    std::unique_ptr<ColliderProxy> _proxy; // while it is on
};

class BoxCollider : public Collider {
    COMPONENT(BoxCollider, Collider)

public:
    Vector3 GetCenter() const { return _center; }

    Vector3 GetSize() const { return _size; }

    void SetBox(Vector3 center, Vector3 size);

    FIELDS(_center, _size)

private:
    bool FillShape(Shape& shape, Vector3 scale) const override;

    Vector3 _center;
    Vector3 _size = Vector3::One();
};

class SphereCollider : public Collider {
    COMPONENT(SphereCollider, Collider)

public:
    Vector3 GetCenter() const { return _center; }

    float GetRadius() const { return _radius; }
    void SetSphere(Vector3 center, float radius);

    FIELDS(_center, _radius)

private:
    bool FillShape(Shape& shape, Vector3 scale) const override;

    Vector3 _center;
    float _radius = 0.5f;
};

// Upright along the object's y axis.
class CapsuleCollider : public Collider {
    COMPONENT(CapsuleCollider, Collider)

public:
    Vector3 GetCenter() const { return _center; }

    float GetRadius() const { return _radius; }

    float GetHeight() const { return _height; } // with both caps

    void SetCapsule(Vector3 center, float radius, float height);

    FIELDS(_center, _radius, _height)

private:
    bool FillShape(Shape& shape, Vector3 scale) const override;

    Vector3 _center;
    float _radius = 0.5f;
    float _height = 2.0f;
};

// Triangles, clockwise from outside. Cooked once, on any thread, and shared by all colliders that use them.
std::shared_ptr<const TriangleMesh> CookTriangles(const std::vector<Vector3>& vertices,
                                                  const std::vector<std::uint32_t>& indices);

// Any surface for the fixed world; moving bodies get the smallest convex form around it, as all convex colliders do.
class MeshCollider : public Collider {
    COMPONENT(MeshCollider, Collider)

public:
    const std::shared_ptr<const TriangleMesh>& GetMesh() const { return _mesh; }
    bool IsConvex() const { return _isConvex; }
    void SetMesh(std::shared_ptr<const TriangleMesh> mesh, bool isConvex = false);

    FIELDS(_mesh, _isConvex)

private:
    bool FillShape(Shape& shape, Vector3 scale) const override;

    std::shared_ptr<const TriangleMesh> _mesh;
    bool _isConvex = false;
    // A copy in the object's scale, when that isn't 1.
    mutable std::shared_ptr<const TriangleMesh> _scaledMesh;
    mutable Vector3 _scaledBy = Vector3::One();
};

} // namespace engine
