/*
 * Checks that joints hold two bodies together under load, and that springs and angular limits stop
 * a body where the numbers say. Each test builds two bodies, sets the joint's fields before the
 * first step, then pushes and steps in turn, as a force is added anew for every step. Results are
 * read from poses and velocities.
 */
#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

using namespace engine;

namespace joint_tests {

Body& AddBody(std::string name, Vector3 position, Vector3 size, float mass) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.SetPosition(position);
    object.AddComponent<BoxCollider>().SetBox(Vector3::Zero(), size);
    Body& body = object.AddComponent<Body>();
    body.mass = mass;
    return body;
}

void StepPhysics(int steps) {
    for (int i = 0; i < steps; ++i) {
        World::Step(Time::physicsStep);
    }
}

// Turns an angle above 180 degrees into a negative one, so that 358 reads as -2 and can be
// compared with the lower limit.
float GetPitch(const Body& cab) {
    const float pitch = cab.GetObject().GetEulerAngles().x;
    return pitch > 180.0f ? pitch - 360.0f : pitch;
}

struct JointTest : testing::Test {
    JointTest() { World::Clear(); }
};

TEST_F(JointTest, ATrailerFollowsItsTractor) {
    Physics::SetGravity(Vector3::Zero());
    Body& tractor = AddBody("Tractor", {0, 1, 0}, {2.4f, 2, 6}, 8000.0f);
    Body& trailer = AddBody("Trailer", {0, 1, -9}, {2.4f, 2, 10}, 15000.0f);
    auto& hitch = trailer.GetObject().AddComponent<BallJoint>();
    // In the world this is z = -9 + 5.5 = -3.5, half a metre behind the tractor's rear. The test
    // never sets connectedAnchor; the joint must work out the matching point on the tractor, which
    // is checked below.
    hitch.anchor = {0, -0.5f, 5.5f};
    hitch.connectedBody = &tractor;
    const auto getGap = [&] {
        return Distance(trailer.GetObject().TransformPoint(hitch.anchor),
                        tractor.GetObject().TransformPoint(hitch.connectedAnchor));
    };
    for (int i = 0; i < 300; ++i) {
        tractor.AddForce({0, 0, 20000});
        tractor.AddTorque({0, i < 150 ? 4000.0f : -4000.0f, 0});
        StepPhysics(1);
        EXPECT_LT(getGap(), 0.02f);
    }
    EXPECT_EQ(hitch.connectedAnchor, (Vector3{0, -0.5f, -3.5f}));
    // 20000 N on 23000 kg for 6 s would give 5.2 m/s on a straight line; the bound leaves room for
    // the turns.
    EXPECT_GT(trailer.GetVelocity().Length(), 4.0f);

    tractor.GetObject().SetActive(false);
    StepPhysics(50); // alone
    tractor.GetObject().SetActive(true);
    // Both go back to their first poses so that the two anchors meet again before the joint pulls.
    tractor.Teleport({0, 1, 0}, Quaternion::Identity());
    trailer.Teleport({0, 1, -9}, Quaternion::Identity());
    trailer.SetVelocity({0, 0, -5});
    StepPhysics(100);
    EXPECT_LT(getGap(), 0.02f);
    // With the tractor at rest, the trailer's momentum spread over both gives 15000 * -5 / 23000 =
    // -3.3 m/s.
    EXPECT_LT(tractor.GetVelocity().z, -2.0f);
}

// A cab that is heavier than its chassis rocks on springs between its limits.
TEST_F(JointTest, ACabRocksWithinItsLimits) {
    Body& chassis = AddBody("Chassis", {0, 1, 0}, {2.4f, 0.5f, 10}, 4000.0f);
    // A kinematic chassis is not moved by the cab, so the cab's angles can be read against the
    // world.
    chassis.SetKinematic(true);
    Body& cab = AddBody("Cab", {0, 2.5f, 0}, {2.4f, 2, 10}, 8000.0f);
    auto& joint = cab.GetObject().AddComponent<ConfigurableJoint>();
    joint.anchor = {0, -1.2f, 0};
    joint.connectedBody = &chassis;
    joint.angularXMotion = joint.angularZMotion = JointMotion::Limited;
    joint.angularYMotion = JointMotion::Locked;
    joint.lowAngularXLimit.limit = -2.0f;
    joint.highAngularXLimit.limit = 4.0f;
    joint.angularZLimit.limit = 3.0f;
    joint.angularXDrive = joint.angularYZDrive = {.positionSpring = 1.0e6f, .positionDamper = 2.0e5f};
    StepPhysics(200);
    EXPECT_LT(Angle(cab.GetObject().GetRotation(), Quaternion::Identity()), 0.2f);

    // A torque that the spring holds at 2.9 degrees, less what the leaning weight adds.
    for (int i = 0; i < 200; ++i) {
        cab.AddTorque({5.0e4f - 8000.0f * 9.81f * 1.2f * std::sin(GetPitch(cab) * degreesToRadians), 0, 0});
        StepPhysics(1);
    }
    // The spring counts in radians: 5.0e4 / 1.0e6 = 0.05, which is 2.9 degrees and inside the
    // limit of 4.
    EXPECT_NEAR(GetPitch(cab), 5.0e4f / 1.0e6f * radiansToDegrees, 0.3f);
    for (int i = 0; i < 200; ++i) {
        // The spring alone would give way by a whole radian, 57 degrees, so it is the limit that
        // has to stop the cab.
        cab.AddTorque({1.0e6f, 0, 0});
        StepPhysics(1);
    }
    EXPECT_NEAR(GetPitch(cab), 4.0f, 0.3f);
    for (int i = 0; i < 200; ++i) {
        cab.AddTorque({-1.0e6f, 0, 0});
        StepPhysics(1);
    }
    EXPECT_NEAR(GetPitch(cab), -2.0f, 0.3f);
    // The anchor began at 2.5 - 1.2 = 1.3 m and must still be there after all the pushing.
    EXPECT_LT(Distance(cab.GetObject().TransformPoint(joint.anchor), {0, 1.3f, 0}), 0.02f);
}

} // namespace joint_tests
