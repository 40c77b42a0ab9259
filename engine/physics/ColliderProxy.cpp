/*
 * Keeps the physics side of one collider in step with its scene object. Follow takes the form
 * twice, as seen from the body in own and in the world in shape, and compares own with the last
 * one to tell a new form from a mere move. With a body, a new form only marks the BodyProxy as
 * stale; in the fixed world the proxy builds and moves solids of its own. HasStayed compares the
 * object with what Follow last stored.
 */
#include "engine/physics/ColliderProxy.h"

#include "engine/core/Log.h"
#include "engine/physics/BodyProxy.h"
#include "engine/physics/BulletForms.h"
#include "engine/physics/BulletWorld.h"
#include "engine/physics/StaticShapes.h"

#include <cstring>

namespace engine {

// Scales come out of matrices and shake a little.
static bool AreAlike(const Shape& a, const Shape& b) {
    return a.kind == b.kind && a.mesh == b.mesh && a.tile == b.tile && AreNearlyEqual(a.half, b.half) &&
           AreNearlyEqual(a.frame.origin, b.frame.origin) && AreNearlyEqual(a.frame.right, b.frame.right) &&
           AreNearlyEqual(a.frame.up, b.frame.up);
}

ColliderProxy::ColliderProxy(Collider& owner, BulletWorld& bullet)
    : collider(&owner), ref(&owner), layer(-1), _bullet(bullet) {}

ColliderProxy::~ColliderProxy() { RemoveSolids(); }

void ColliderProxy::JoinBody(Ref<Body> newBody) {
    if (body.GetId() == newBody.GetId()) {
        return;
    }
    // The old proxy is found through body, so it has to let go before body is overwritten.
    if (BodyProxy* oldProxy = BodyProxy::Of(body)) {
        oldProxy->Remove(*this);
    }
    body = newBody;
    if (BodyProxy* newProxy = BodyProxy::Of(body)) {
        newProxy->Add(*this);
    }
    RemoveSolids();
    layer = -1; // whatever it is now counts as a change
}

bool ColliderProxy::HasStayed() const {
    const SceneObject& object = collider->GetObject();
    const bool isOwn = !body || &body->GetObject() == &object; // else that may have moved below it
    const Quaternion rotation = object.GetRotation();
    return isOwn && layer == object.GetLayer() &&
           std::memcmp(&_matrix, &object.GetLocalToWorld(), sizeof _matrix) == 0 &&
           std::memcmp(&_rotation, &rotation, sizeof rotation) == 0;
}

bool ColliderProxy::Follow() {
    const SceneObject& object = collider->GetObject();
    // Stored even if the place turns out not to be finite: HasStayed compares bytes, so it finds
    // the same bad place unchanged.
    _matrix = object.GetLocalToWorld();
    _rotation = object.GetRotation();
    const SceneObject& base = body ? body->GetObject() : object;
    const Shape newOwn = collider->GetShapeSeenFrom(base);
    Shape newShape = newOwn;
    newShape.frame = Frame::At(base.GetPosition(), base.GetRotation()).ToWorld(newOwn.frame);
    const Bounds newBounds = newShape.GetBounds();
    if (!IsFinite(newBounds.center) || !IsFinite(newBounds.extents)) {
        if (!body) { // bodies are put back whole
            Log::Error(collider->Describe() + " was put nowhere and stays where it was for physics");
        }
        return false;
    }
    // A body that moves or turns leaves own as it was, so its form isn't built again for that.
    const bool isFormChanged =
        !AreAlike(newOwn, own) || layer != object.GetLayer() || isTrigger != collider->IsTrigger();
    own = newOwn;
    shape = newShape;
    bounds = newBounds;
    layer = object.GetLayer();
    isTrigger = collider->IsTrigger();

    if (BodyProxy* proxy = BodyProxy::Of(body)) {
        // Added to the mark, not assigned: an unchanged collider must not wipe out what another
        // one of the same body has set.
        proxy->isFormStale |= isFormChanged;
    } else if (isFormChanged) {
        BuildSolids();
    } else {
        for (const auto& solid : _solids) {
            solid->object->setWorldTransform(ToBullet(shape.frame));
            _bullet.NoticeMoved(*solid);
        }
    }
    return true;
}

void ColliderProxy::RemoveSolids() {
    for (const auto& solid : _solids) {
        // Bullet keeps plain pointers to the objects, so they leave its world before they are
        // freed.
        _bullet.Remove(*solid);
    }
    _solids.clear();
}

void ColliderProxy::BuildSolids() {
    RemoveSolids();
    const bool isNothing = shape.kind == ShapeKind::Box && shape.half.SquareLength() == 0.0f;
    if (isTrigger || isNothing) {
        return;
    }
    const auto add = [this](btCollisionShape& form, const TriangleMesh* mesh, int firstBox) {
        // BulletWorld::Add stores the solid's address in the Bullet object, so each is allocated
        // by itself and stays put when the vector grows.
        Solid& solid = *_solids.emplace_back(std::make_unique<Solid>());
        solid.object = std::make_unique<btCollisionObject>();
        solid.object->setCollisionShape(&form);
        solid.object->setWorldTransform(ToBullet(shape.frame));
        solid.parts = {this};
        solid.mesh = mesh;
        solid.firstBox = firstBox;
        // One bit for each layer, so layer 3 gives 8.
        solid.layers = 1u << layer;
        _bullet.Add(solid);
    };
    if (shape.kind == ShapeKind::Tile) {
        for (const StaticShapes::Form& form : shape.tile->GetForms()) {
            // The forms still belong to the tile's StaticShapes, which must outlive these solids.
            add(*form.shape, form.mesh, form.firstBox);
        }
        return;
    }
    std::unique_ptr<btCollisionShape> form = MakeForm(shape);
    add(*form, shape.kind == ShapeKind::Mesh ? shape.mesh : nullptr, -1);
    _solids.back()->forms.push_back(std::move(form));
}

} // namespace engine
