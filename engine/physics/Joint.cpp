/*
 * Turns the values of joints into Bullet constraints. An enabled joint enters the world's
 * JointList, which calls Make when both ends are there, then Apply at once and again at each
 * refresh. Make settles only the type and the ends; limits and springs come from Apply, which
 * casts without a check and so must get a constraint from its own class's Make.
 */
#include "engine/physics/Joint.h"

#include "engine/physics/BulletMaths.h"
#include "engine/physics/PhysicsWorld.h"

#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>
#include <BulletDynamics/ConstraintSolver/btPoint2PointConstraint.h>

#include <algorithm>

namespace engine {

COMPONENT_CODE(Joint)
COMPONENT_CODE(BallJoint)
COMPONENT_CODE(ConfigurableJoint)

Joint::Joint() = default;
// Defined here because deleting the constraint needs its full type, which the header only
// declares.
Joint::~Joint() = default;

void Joint::WhenEnabled() { PhysicsWorld::Get().GetJoints().Add(*this); }
// The list holds a bare pointer, so the joint must leave it before it is destroyed.
void Joint::WhenDisabled() { PhysicsWorld::Get().GetJoints().Remove(*this); }

// --- Ball ---

std::unique_ptr<btTypedConstraint> BallJoint::Make(const Ends& ends) const {
    return std::make_unique<btPoint2PointConstraint>(ends.own, ends.other, ToBullet(ends.ownAnchor),
                                                     ToBullet(ends.otherAnchor));
}

void BallJoint::Apply(btTypedConstraint& constraint, const Ends& ends) const {
    auto& joint = static_cast<btPoint2PointConstraint&>(constraint);
    joint.setPivotA(ToBullet(ends.ownAnchor));
    joint.setPivotB(ToBullet(ends.otherAnchor));
}

// --- Configurable ---

std::unique_ptr<btTypedConstraint> ConfigurableJoint::Make(const Ends& ends) const {
    // The other body comes first here, unlike in BallJoint, and setFrames must keep that order.
    // Turning its frame by `rest` makes both frames coincide in the starting pose: with the other
    // at 90 degrees and this one at 120 about the same axis, rest is 30 and the angle counts as 0.
    return std::make_unique<btGeneric6DofSpring2Constraint>(ends.other, ends.own, ToBullet(ends.otherAnchor, ends.rest),
                                                            ToBullet(ends.ownAnchor, Quaternion::Identity()));
}

void ConfigurableJoint::Apply(btTypedConstraint& constraint, const Ends& ends) const {
    auto& joint = static_cast<btGeneric6DofSpring2Constraint&>(constraint);
    joint.setFrames(ToBullet(ends.otherAnchor, ends.rest), ToBullet(ends.ownAnchor, Quaternion::Identity()));
    // Equal limits lock a direction, which holds the anchors together.
    joint.setLinearLowerLimit({0, 0, 0});
    joint.setLinearUpperLimit({0, 0, 0});

    const auto setAxis = [&](int axis, JointMotion motion, float low, float high, float bounciness,
                             const JointDrive& drive) {
        const int index = axis + 3; // after the three ways to move
        switch (motion) {
        case JointMotion::Locked:
            joint.setLimit(index, 0.0f, 0.0f);
            break;
        case JointMotion::Limited:
            // Bullet counts the angles of this joint the other way round.
            joint.setLimitReversed(index, std::min(low, high) * degreesToRadians,
                                   std::max(low, high) * degreesToRadians);
            break;
        case JointMotion::Free:
            joint.setLimit(index, 1.0f, -1.0f); // the wrong way round means none
            break;
        }
        joint.setBounce(index, bounciness);
        // Bullet's damper works only as part of the spring, so damping alone must switch it on
        // too.
        joint.enableSpring(index, drive.positionSpring > 0.0f || drive.positionDamper > 0.0f);
        joint.setStiffness(index, drive.positionSpring);
        joint.setDamping(index, drive.positionDamper);
        joint.setEquilibriumPoint(index, 0.0f);
    };
    setAxis(0, angularXMotion, lowAngularXLimit.limit, highAngularXLimit.limit, highAngularXLimit.bounciness,
            angularXDrive);
    setAxis(1, angularYMotion, -angularYLimit.limit, angularYLimit.limit, angularYLimit.bounciness, angularYZDrive);
    setAxis(2, angularZMotion, -angularZLimit.limit, angularZLimit.limit, angularZLimit.bounciness, angularYZDrive);
}

} // namespace engine
