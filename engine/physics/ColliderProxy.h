#pragma once
// ColliderProxy: what the physics world keeps of a collider while it is switched on.

#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"

namespace engine {

class BulletWorld;
struct BodyProxy;
struct Solid;

struct ColliderProxy {
    ColliderProxy(Collider& owner, BulletWorld& bullet);
    ~ColliderProxy();

    // Reads its form, place, layer and kind anew. False when it was put nowhere and stays as it was.
    bool Follow();
    // Its object is where it was then, as after a picture that was drawn between two steps.
    bool HasStayed() const;

    void JoinBody(Ref<Body> newBody);

    Collider* collider;
    Ref<Collider> ref;
    Ref<Body> body; // none for the fixed world
    Shape shape;    // in the world
    Bounds bounds;  // of the shape
    Shape own;      // seen from the body's object, or from its own without a body: what Bullet was given
    int layer = 0;
    bool isTrigger = false;

    // Its place in the trees.
    int group = -1;
    int leaf = -1;

private:
    void BuildSolids();
    void RemoveSolids();

    BulletWorld& _bullet;
    // Of its object, when it was followed.
    Matrix4x4 _matrix;
    Quaternion _rotation;
    // Of the fixed world: what bodies touch. A body has one for all its colliders.
    std::vector<std::unique_ptr<Solid>> _solids;
};

} // namespace engine
