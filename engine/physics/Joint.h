#pragma once
// Joints: hold a body by a point of another one, or of the fixed world.
//
//   auto& hitch = trailer.AddComponent<BallJoint>();
//   hitch.anchor = {0, 0.5f, 4};
//   hitch.connectedBody = &tractor;
//
// A joint works while it and both bodies are on. All its values may change at any time and hold from the next step on.

#include "engine/physics/Body.h"

#include <memory>

class btRigidBody;
class btTypedConstraint;

namespace engine {

class Joint : public Component {
    COMPONENT(Joint, Component)
    friend class JointList;

public:
    Joint();
    ~Joint() override;

    Ref<Body> connectedBody; // none: the fixed world
    Vector3 anchor;          // in the object's space, metres
    // In the other body's space, or in the world. Set by itself to where the anchor is when the two are connected,
    // unless that is switched off.
    Vector3 connectedAnchor;
    bool isConnectedAnchorAutomatic = true;
    bool doBodiesCollide = false;

    FIELDS(connectedBody, anchor, connectedAnchor, isConnectedAnchorAutomatic, doBodiesCollide)

protected:
    // What the two are held by, seen from their centres of mass. `rest` is how this one is turned against the other
    // when no angle is counted.
    struct Ends {
        btRigidBody& own;
        btRigidBody& other;
        Vector3 ownAnchor;
        Vector3 otherAnchor;
        Quaternion rest;
    };

    virtual std::unique_ptr<btTypedConstraint> Make(const Ends& ends) const = 0;
    virtual void Apply(btTypedConstraint& constraint, const Ends& ends) const = 0;

private:
    void WhenEnabled();
    void WhenDisabled();

    std::unique_ptr<btTypedConstraint> _constraint; // while it works
    Ref<Body> _own;                                 // the bodies that it holds, or held last
    Ref<Body> _other;
    Quaternion _rest;
    Vector3 _lastAnchor; // for which the automatic one was worked out
    bool _didBodiesCollide = false;
};

// Lets the two turn against each other in every way.
class BallJoint : public Joint {
    COMPONENT(BallJoint, Joint)

private:
    std::unique_ptr<btTypedConstraint> Make(const Ends& ends) const override;
    void Apply(btTypedConstraint& constraint, const Ends& ends) const override;
};

GAME_ENUM(JointMotion, int, Locked, Limited, Free)

struct JointLimit {
    float limit = 0.0f;           // degrees
    float bounciness = 0.0f;      // 0..1
    float contactDistance = 0.0f; // kept with a tuning; the limit acts where it is

    RECORD(JointLimit, limit, bounciness, contactDistance)
};

// Pulls back to the angles that the two had when they were connected.
struct JointDrive {
    float positionSpring = 0.0f;   // N m for each radian
    float positionDamper = 0.0f;   // N m for each radian a second
    float maximumForce = infinity; // kept with a tuning

    RECORD(JointDrive, positionSpring, positionDamper, maximumForce)
};

// Says for each axis of the object how far the two may turn against each other, and with which spring. The anchors stay
// together.
class ConfigurableJoint : public Joint {
    COMPONENT(ConfigurableJoint, Joint)

public:
    JointMotion angularXMotion = JointMotion::Free;
    JointMotion angularYMotion = JointMotion::Free;
    JointMotion angularZMotion = JointMotion::Free;

    JointLimit lowAngularXLimit; // below 0
    JointLimit highAngularXLimit;
    JointLimit angularYLimit; // to both sides
    JointLimit angularZLimit;

    JointDrive angularXDrive;
    JointDrive angularYZDrive;

    FIELDS(angularXMotion, angularYMotion, angularZMotion, lowAngularXLimit, highAngularXLimit, angularYLimit,
           angularZLimit, angularXDrive, angularYZDrive)

private:
    std::unique_ptr<btTypedConstraint> Make(const Ends& ends) const override;
    void Apply(btTypedConstraint& constraint, const Ends& ends) const override;
};

} // namespace engine
