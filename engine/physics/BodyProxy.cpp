#include "engine/physics/BodyProxy.h"

#include "engine/physics/BulletForms.h"

#include <BulletCollision/CollisionShapes/btEmptyShape.h>

#include <algorithm>

namespace engine {

ColliderProxy::ColliderProxy(Collider& owner) : collider(&owner), ref(&owner) {}
ColliderProxy::~ColliderProxy() = default;

BodyProxy::BodyProxy(Body& owner) : body(&owner) {
    btRigidBody::btRigidBodyConstructionInfo info(1.0f, nullptr, nullptr);
    auto rigid = std::make_unique<btRigidBody>(info);
    rigid->setDamping(0.0f, 0.0f);
    rigid->setFlags(BT_DISABLE_WORLD_GRAVITY);
    rigid->setActivationState(DISABLE_DEACTIVATION);
    solid.object = std::move(rigid);
    solid.isDynamic = true;
}

void BodyProxy::BuildForm() {
    std::vector<std::unique_ptr<btCollisionShape>> forms;
    solid.parts.clear();
    solid.layers = 0;
    float smallest = infinity; // half the thinnest part
    for (const ColliderProxy* collider : colliders) {
        if (collider->isTrigger || !collider->own.IsConvex()) {
            continue;
        }
        solid.parts.push_back(collider);
        solid.layers |= 1u << collider->layer;
        forms.push_back(MakeForm(collider->own));
        const Vector3 extents = collider->own.GetBounds().extents;
        smallest = std::min({smallest, extents.x, extents.y, extents.z});
    }
    solid.collidesWith = Layers::GetCollidingWith(solid.layers);

    std::unique_ptr<btCompoundShape> compound;
    const Frame* only = solid.parts.size() == 1 ? &solid.parts[0]->own.frame : nullptr;
    const bool isSimple =
        only && (only->origin - center).SquareLength() < 1e-10f && only->right.x > 0.99999f && only->up.y > 0.99999f;
    if (forms.empty()) {
        forms.push_back(std::make_unique<btEmptyShape>());
    } else if (!isSimple) {
        compound = std::make_unique<btCompoundShape>(true, static_cast<int>(forms.size()));
        for (std::size_t i = 0; i < forms.size(); ++i) {
            Frame frame = solid.parts[i]->own.frame;
            frame.origin -= center;
            compound->addChildShape(ToBullet(frame), forms[i].get());
        }
    }

    btRigidBody& rigid = GetRigid();
    rigid.setCollisionShape(compound ? compound.get() : forms[0].get());
    const bool isFast = body->isFast && smallest < infinity;
    rigid.setCcdMotionThreshold(isFast ? smallest : 0.0f);
    rigid.setCcdSweptSphereRadius(isFast ? smallest * 0.8f : 0.0f);
    std::swap(solid.forms, forms); // the old ones go only now
    std::swap(solid.compound, compound);
}

void BodyProxy::ApplyMass(float newMass, Vector3 newInertia, bool isNowKinematic) {
    btRigidBody& rigid = GetRigid();
    constexpr int kinds = btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT;
    const int flags = rigid.getCollisionFlags() & ~kinds;
    rigid.setCollisionFlags(flags);
    if (isNowKinematic) {
        rigid.setMassProps(0.0f, {0, 0, 0}); // also makes it static, which it isn't
        rigid.setCollisionFlags(flags | btCollisionObject::CF_KINEMATIC_OBJECT);
    } else {
        rigid.setMassProps(newMass, ToBullet(newInertia));
    }
    rigid.updateInertiaTensor();
    if (isKinematic != isNowKinematic) { // it has not come from anywhere
        rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    }
    solid.isDynamic = !isNowKinematic;
    mass = newMass;
    inertia = newInertia;
    isKinematic = isNowKinematic;
}

void BodyProxy::ApplyConstraints(const Body::Constraints& constraints) {
    const auto free = [](bool isFrozen) { return isFrozen ? 0.0f : 1.0f; };
    btRigidBody& rigid = GetRigid();
    rigid.setLinearFactor({free(constraints.freezeX), free(constraints.freezeY), free(constraints.freezeZ)});
    rigid.setAngularFactor({free(constraints.freezePitch), free(constraints.freezeYaw), free(constraints.freezeRoll)});
}

} // namespace engine
