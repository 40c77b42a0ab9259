/*
 * Keeps the enabled joints sorted by id and brings their constraints up to date before each step.
 * Refresh drops a constraint that no longer fits, waits until both ends are in the world, then
 * makes a new one if needed and applies the current values. Loosen takes away only the constraint;
 * the joint stays listed, so a later Refresh can connect it again.
 */
#include "engine/physics/JointList.h"

#include "engine/physics/BodyProxy.h"

#include <algorithm>

namespace engine {

void JointList::Add(Joint& joint) {
    _joints.insert(std::ranges::upper_bound(_joints, joint.GetId(), {}, &Joint::GetId), &joint);
}

void JointList::Remove(Joint& joint) {
    Loosen(joint);
    std::erase(_joints, &joint);
}

void JointList::Loosen(Joint& joint) {
    if (joint._constraint) {
        // Out of the world first, which would otherwise keep a pointer to a destroyed constraint.
        _bullet.RemoveJoint(*joint._constraint);
        joint._constraint = nullptr;
    }
}

void JointList::LoosenAllOf(const Body& body) {
    for (Joint* joint : _joints) {
        // _own and _other survive the loosening, so if the same bodies return, the rest angle and
        // automatic anchor are kept.
        if (joint->_own.GetId() == body.GetId() || joint->_other.GetId() == body.GetId()) {
            Loosen(*joint);
        }
    }
}

void JointList::Refresh() {
    for (Joint* joint : _joints) {
        Refresh(*joint);
    }
}

void JointList::Refresh(Joint& joint) {
    const Ref<Body> own = joint.GetComponent<Body>();
    const Ref<Body> other = joint.connectedBody;
    const bool areSameBodies = joint._own.GetId() == own.GetId() && joint._other.GetId() == other.GetId();
    // Whether the bodies collide is told to Bullet only when the joint is added, so a change needs
    // a new constraint.
    if (!areSameBodies || joint._didBodiesCollide != joint.doBodiesCollide) {
        Loosen(joint);
    }
    const BodyProxy* ownProxy = BodyProxy::Of(own);
    const BodyProxy* otherProxy = BodyProxy::Of(other);
    const bool isToTheWorld = other.GetId() == 0;
    // Leaving before _own and _other are stored keeps a new pair new, so its rest pose is taken
    // when both are there.
    if (!ownProxy || ownProxy == otherProxy || (!otherProxy && !isToTheWorld)) {
        return;
    }

    const SceneObject& object = joint.GetObject();
    const Vector3 otherPosition = otherProxy ? other->GetObject().GetPosition() : Vector3::Zero();
    const Quaternion otherRotation = otherProxy ? other->GetObject().GetRotation() : Quaternion::Identity();
    if (!areSameBodies) {
        joint._rest = otherRotation.Inverse() * object.GetRotation();
    }
    if (joint.isConnectedAnchorAutomatic && (!areSameBodies || joint._lastAnchor != joint.anchor)) {
        const Vector3 place = object.GetPosition() + object.GetRotation() * joint.anchor;
        // With the other body unturned at (10, 0, 0), this one unturned at (12, 0, 0) and anchor
        // (0, 1, 0), this gives (2, 1, 0).
        joint.connectedAnchor = otherRotation.Inverse() * (place - otherPosition);
        joint._lastAnchor = joint.anchor;
    }
    joint._own = own;
    joint._other = other;
    joint._didBodiesCollide = joint.doBodiesCollide;

    const Joint::Ends ends{ownProxy->GetRigid(),
                           otherProxy ? otherProxy->GetRigid() : btTypedConstraint::getFixedBody(),
                           joint.anchor - ownProxy->center,
                           joint.connectedAnchor - (otherProxy ? otherProxy->center : Vector3::Zero()), joint._rest};
    if (!joint._constraint) {
        joint._constraint = joint.Make(ends);
        _bullet.AddJoint(*joint._constraint, joint.doBodiesCollide);
    }
    joint.Apply(*joint._constraint, ends);
}

} // namespace engine
