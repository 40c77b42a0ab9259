/*
 * Places virtual cameras around a target, steps the world and checks where the eye ends up, mostly
 * as seen from the target. The brain chooses among the virtual cameras by priority and puts its
 * own object where the chosen one wants it, so the tests read the brain and not the virtual
 * camera. The target is moved by Drive, by physics or within the callback of StepFor. Obstacles
 * are plain boxes, whose faces give the expected numbers.
 */
#include "engine/World.h"
#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "engine/cameras/CameraShake.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class VirtualCameraTest : public testing::Test {
protected:
    void SetUp() override {
        brain = &SceneObject::Create("Eye").AddComponent<CameraBrain>();
        target = &SceneObject::Create("Target");
    }

    void TearDown() override { World::Clear(); }

    // Body stands for the camera's positioning component here and hides the physics class of that
    // name. The result is that component; the VirtualCamera is reached from it by GetComponent.
    template <class Body>
    Body& AddCamera(int priority) {
        SceneObject& object = SceneObject::Create("Camera");
        auto& camera = object.AddComponent<VirtualCamera>();
        camera.priority = priority;
        camera.trackingTarget = target;
        return object.AddComponent<Body>();
    }

    // One frame in which the target drives on.
    void Drive(float metresPerSecond, double seconds) const {
        const auto way = static_cast<float>(seconds) * metresPerSecond;
        // Moved before the step, so the camera has to catch up within the same frame.
        target->SetPosition(target->GetPosition() + Vector3{0, 0, way});
        World::Step(seconds);
    }

    // Seen from the target.
    Vector3 GetEye() const { return target->InverseTransformPoint(brain->GetObject().GetPosition()); }

    Ref<CameraBrain> brain;
    Ref<SceneObject> target;
};

} // namespace

TEST_F(VirtualCameraTest, ACopyIsTurnedAsFarAsItsOriginal) {
    OrbitBody& orbit = AddCamera<OrbitBody>(0);
    orbit.vertical.SetRange(5, 30);
    EXPECT_EQ(Instantiate(orbit).vertical.highest, 30);
}

TEST_F(VirtualCameraTest, ShowsTheHighestPriorityAndKeepsTheLiveOneAgainstEquals) {
    // Without a blend the picture changes over in a single step.
    brain->defaultBlend.seconds = 0;
    VirtualCamera& first = *AddCamera<HardLockBody>(0).GetComponent<VirtualCamera>();
    VirtualCamera& second = *AddCamera<HardLockBody>(0).GetComponent<VirtualCamera>();
    World::Step();
    EXPECT_EQ(brain->GetLiveCamera().Get(), &first);
    second.priority = 20;
    World::Step();
    EXPECT_EQ(brain->GetLiveCamera().Get(), &second);
    second.priority = 0; // stepped aside, and nobody wants its place
    World::Step();
    EXPECT_EQ(brain->GetLiveCamera().Get(), &second);
    second.GetObject().SetActive(false);
    World::Step();
    EXPECT_EQ(brain->GetLiveCamera().Get(), &first);
}

TEST_F(VirtualCameraTest, BlendsKeepUpWithAVehicleAndCanBeInterrupted) {
    AddCamera<FollowBody>(10).offset = {0, 0, -10};
    VirtualCamera& ahead = *AddCamera<FollowBody>(0).GetComponent<VirtualCamera>();
    ahead.GetComponent<FollowBody>()->offset = {0, 0, 10};
    // Five seconds at speed, so that the camera's lag is constant before it is measured.
    for (int i = 0; i < 300; ++i) {
        Drive(20, 1.0 / 60);
    }
    const float behind = GetEye().z;
    float last = behind;
    const auto watch = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            Drive(20, 1.0 / 60);
            // Measured from the target, which itself drives a third of a metre each frame. A blend
            // that starts from a place left behind in the world, or from the wrong end when
            // interrupted, would exceed this.
            EXPECT_LT(std::abs(GetEye().z - last), 0.5f); // no jump at any time
            last = GetEye().z;
        }
    };
    ahead.priority = 20;
    watch(40);
    EXPECT_TRUE(brain->IsBlending());
    ahead.priority = 0; // back again, half way
    watch(100);
    EXPECT_FALSE(brain->IsBlending());
    EXPECT_NEAR(GetEye().z, behind, 0.01f);
}

TEST_F(VirtualCameraTest, KeepsItsDistanceHoweverUnevenTheFramesAre) {
    AddCamera<FollowBody>(10);
    for (int i = 0; i < 200; ++i) {
        Drive(25, 1.0 / 60);
    }
    const float distance = GetEye().z;
    EXPECT_LT(distance, -12); // a fast vehicle gets ahead a little
    for (const double frame : {0.016, 0.05, 0.008, 0.033, 0.1, 0.016}) {
        Drive(25, frame);
        // The lag has to come out the same for a frame of 0.008 s as for one of 0.1 s, in which
        // the target drives 2.5 m. Smoothing by a fixed share for each frame would fail here.
        EXPECT_NEAR(GetEye().z, distance, 0.01f);
    }
}

// Physics makes 50 steps a second, the screen 60 pictures.
TEST_F(VirtualCameraTest, ABodyGlidesInThePictureAndStandsWherePhysicsLeftItAfterwards) {
    Body& body = target->AddComponent<Body>();
    body.usesGravity = false;
    body.SetVelocity({0, 0, 20});
    SceneObject& seat = target->AddChild("Seat");
    seat.SetLocalPosition({0, 2, 1});
    AddCamera<HardLockBody>(10).GetComponent<VirtualCamera>()->trackingTarget = &seat;
    World::StepFor(0.5);
    for (int i = 0; i < 20; ++i) {
        const float before = brain->GetObject().GetPosition().z;
        World::Step();
        // At 20 m/s a physics step is 0.4 m and a picture 0.333 m. The eye has to move by the
        // latter each time, while afterwards the body stands at a multiple of 0.4 m again, and its
        // child with it.
        EXPECT_NEAR(brain->GetObject().GetPosition().z - before, 20.0f / 60, 0.001f);
        const float steps = target->GetPosition().z / 0.4f;
        EXPECT_NEAR(steps, std::round(steps), 0.001f);
        EXPECT_NEAR(seat.GetPosition().z, target->GetPosition().z + 1, 0.001f);
    }
    EXPECT_NEAR(body.GetVelocity().z, 20, 0.001f);
}

// Puts a body somewhere else while a picture is made.
class Mover : public CameraBody {
    COMPONENT(Mover, CameraBody)

public:
    Ref<SceneObject> moved;

    void Apply(const VirtualCamera&, CameraPose&, float) override {
        if (moved) {
            // The Ref is emptied as it is used, so the move happens in one picture only and all
            // later ones have to leave the body there.
            std::exchange(moved, nullptr)->SetPosition({5, 0, 0});
        }
    }
};
COMPONENT_CODE(Mover)

TEST_F(VirtualCameraTest, ABodyThatIsMovedDuringAPictureStaysThere) {
    Body& driving = target->AddComponent<Body>();
    driving.usesGravity = false;
    driving.SetVelocity({0, 0, 20});
    SceneObject& parked = SceneObject::Create("Parked");
    parked.AddComponent<Body>().usesGravity = false;
    World::StepFor(0.1);
    AddCamera<Mover>(10).GetComponent<Mover>()->moved = &parked;
    World::StepFor(0.1);
    // Putting bodies back after a picture must not undo a move that was made during it.
    EXPECT_EQ(parked.GetPosition(), Vector3(5, 0, 0));
}

TEST_F(VirtualCameraTest, AnAxisGathersSpeedCoastsAndFindsBackTheShorterWay) {
    CameraAxis axis;
    axis.center = 170;
    axis.accelerationTime = 0.1f;
    axis.decelerationTime = 0.3f;
    axis.SetRange(-180, 180, true);
    const auto drive = [&axis](float rate, int frames) {
        for (int i = 0; i < frames; ++i) {
            // Drive sets the speed wanted and Update follows, once each per frame of 0.02 s.
            axis.Drive(rate, 0.02f);
            axis.Update(0.02f);
        }
    };
    drive(-100, 1);
    // One frame is a fifth of the acceleration time, so the full 100 can't be there yet.
    EXPECT_LT(std::abs(axis.speed), 70);
    drive(-100, 49);
    EXPECT_NEAR(axis.speed, -100, 0.1f);
    const float letGoAt = axis.value;
    drive(0, 50);
    EXPECT_EQ(axis.speed, 0);
    EXPECT_NEAR(axis.value, letGoAt - 6, 1);

    axis.recenters = true; // -104 to 170: over -180
    axis.TriggerRecentering();
    drive(0, 25);
    // Straight on it would be 274 degrees, by way of -180 only 86, so the value has to fall first
    // before it comes in again from the top.
    EXPECT_LT(axis.value, -110);
    drive(0, 150);
    EXPECT_NEAR(axis.value, 170, 0.01f);
}

TEST_F(VirtualCameraTest, FliesAlongALineWithItsEyesOnTheTarget) {
    auto& dolly = AddCamera<DollyBody>(10);
    dolly.GetObject().AddComponent<ComposerAim>().targetOffset = {0, 2, 0};
    dolly.path = std::make_shared<const Spline>(std::vector<Vector3>{{-10, 2, -10}, {0, 2, -10}, {30, 2, -10}});
    // The line is 40 m long, so a quarter of it is 10 m, right at the middle point and behind the
    // target. Counted in points it would be x = -5.
    dolly.position = 0.25f; // of the length, not of the points
    World::Step();
    EXPECT_NEAR(GetEye().x, 0, 0.3f);
    EXPECT_GT(Dot(brain->GetObject().GetForward(), Vector3::Forward()), 0.999f);
    dolly.facesForward = true;
    dolly.GetComponent<ComposerAim>()->SetEnabled(false);
    World::Step();
    EXPECT_GT(Dot(brain->GetObject().GetForward(), Vector3::Right()), 0.99f);
}

TEST_F(VirtualCameraTest, LooksOverTheShoulderAndComesNearerBeforeAWall) {
    auto& shoulder = AddCamera<ShoulderBody>(10);
    shoulder.cameraSide = 1;
    World::StepFor(0.1);
    EXPECT_NEAR(GetEye().z, -4, 0.01f);
    EXPECT_NEAR(GetEye().x, 1, 0.01f);
    SceneObject& post = SceneObject::Create("Post");
    // Right on the line from the shoulder to the camera, yet thin enough to see past, so the
    // camera keeps its distance.
    post.AddComponent<BoxCollider>().SetBox({1, 0, -2.5f}, {0.4f, 10, 0.4f});
    World::StepFor(0.1);
    EXPECT_NEAR(GetEye().z, -4, 0.01f) << "it jumps to him for each post";
    for (const Vector3 place : {Vector3{1, 0, -4}, Vector3{0.2f, 0, -1.5f}, Vector3{0.5f, 0, -2.5f}}) {
        SCOPED_TRACE(place.z);
        post.GetComponent<BoxCollider>()->SetBox(place, {0.4f, 10, 0.4f});
        World::StepFor(0.8);
        // The post's corners are 0.28 m from its middle, so 0.4 m is clear of it. The camera has
        // to get there by moving aside, as the distance behind him is checked as well.
        EXPECT_GT(Distance(GetEye(), place), 0.4f) << "in the post";
        EXPECT_FALSE(Physics::IsLineBlocked(GetEye(), target->GetPosition())) << "behind the post";
        EXPECT_NEAR(GetEye().z, -4, 0.1f);
    }
    SceneObject& wall = SceneObject::Create("Wall");
    wall.AddComponent<BoxCollider>().SetBox({0, 0, -2.5f}, {10, 10, 1});
    const float before = GetEye().z;
    World::Step();
    // The wall cuts the distance by more than half, and the camera has to cover that over several
    // frames.
    EXPECT_LT(GetEye().z - before, 0.7f) << "it jumps";
    World::StepFor(0.8);
    // The wall's near face is at -2.5 + 0.5 = -2, so 0.2 m are left for the camera.
    EXPECT_NEAR(GetEye().z, -1.8f, 0.02f); // its own radius before the wall
}

TEST_F(VirtualCameraTest, KeepsHimInThePictureWhoBacksAgainstAWall) {
    ShoulderBody& body = AddCamera<ShoulderBody>(10);
    body.shoulderOffset = {0.45f, 0.1f, 0};
    body.cameraSide = 1;
    body.leastDistance = 1.8f;
    const auto getAngleToHim = [this] {
        const SceneObject& eye = brain->GetObject();
        return Angle(eye.GetForward(), target->GetPosition() - eye.GetPosition());
    };
    SceneObject& wall = SceneObject::Create("Wall");
    // The near face is at -0.35, so the 1.8 m of least distance don't fit behind him. The camera
    // has to find its room in another direction and turn to keep him in view.
    wall.AddComponent<BoxCollider>().SetBox({0, 0, -0.85f}, {10, 10, 1});
    World::StepFor(1.0);
    EXPECT_GT(GetEye().Length(), 1.4f);
    EXPECT_GT(GetEye().z, -0.35f) << "in the wall";
    EXPECT_LT(getAngleToHim(), 25.0f);
    SceneObject& roof = SceneObject::Create("Roof");
    // Its lower face is at y = 1, which closes the way up too.
    roof.AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {10, 1, 10});
    World::StepFor(1.0);
    EXPECT_LT(GetEye().y, 1.0f) << "in the roof";
}

TEST_F(VirtualCameraTest, StaysBehindHimWhoWalksPastTheEndOfABus) {
    ShoulderBody& body = AddCamera<ShoulderBody>(10);
    body.shoulderOffset = {0.45f, 0.1f, 0};
    body.cameraSide = 1;
    body.leastDistance = 1.4f;
    // Its side is at x = 1.6 - 1.2 = 0.4, so the shoulder at 0.45 is just inside that line, and
    // the camera is held aside until he is past the end.
    SceneObject::Create("Bus").AddComponent<BoxCollider>().SetBox({1.6f, 0, -5}, {2.4f, 3, 12}); // ends at 1 m
    World::StepFor(0.5);
    float least = infinity, mostAside = 0, before = GetEye().x;
    World::StepFor(6.0, [&] {
        target->SetPosition(target->GetPosition() + Vector3{0, 0, 1.5f * Time::GetDelta()});
        least = std::min(least, target->GetPosition().z - GetEye().z);
        // The exchange keeps this frame's place for the next one, so the largest sideways step of
        // any single frame is found, not the whole way.
        mostAside = std::max(mostAside, std::fabs(GetEye().x - std::exchange(before, GetEye().x)));
        return false;
    });
    EXPECT_GT(least, 2.5f) << "it jumps to his neck";
    EXPECT_LT(mostAside, 0.05f) << "it jumps aside";
    EXPECT_NEAR(GetEye().x, 0.45f, 0.01f);
}

// He has stood beside it, and turns his back to it.
TEST_F(VirtualCameraTest, NeverStandsInABusHoweverQuicklyHeTurns) {
    constexpr float turn = 300.0f; // degrees a second
    ShoulderBody& body = AddCamera<ShoulderBody>(10);
    body.shoulderOffset = {0.45f, 0.1f, 0};
    body.cameraSide = 1;
    body.leastDistance = 1.4f;
    // Reaches from x = 1 to 3.4. With his back to it after the turn of 0.3 s, the camera's usual
    // place behind him is swept right through it.
    SceneObject::Create("Bus").AddComponent<BoxCollider>().SetBox({2.2f, 0, 0}, {2.4f, 3, 12});
    World::StepFor(2.0);
    float yaw = 0.0f;
    // StepFor ends as soon as the callback returns true and passes that on, so yaw still holds the
    // angle at which the eye was inside. Room for one collider is enough, as any hit counts.
    const bool isInBus = World::StepFor(2.0, [&] {
        yaw = std::max(yaw - turn * Time::GetDelta(), -90.0f);
        target->SetRotation(Quaternion::Euler(0, yaw, 0));
        Ref<Collider> found;
        return Physics::OverlapSphere(brain->GetObject().GetPosition(), 0.05f, {&found, 1}) > 0;
    });
    EXPECT_FALSE(isInBus) << "when he looks to " << yaw;
}

TEST_F(VirtualCameraTest, TremblesAfterAnImpulseNearBy) {
    AddCamera<HardLockBody>(10).GetObject().AddComponent<CameraNoise>();
    const auto measureShake = [this] {
        float shake = 0;
        World::StepFor(0.5, [&] {
            // The eye is locked to the target, so its distance from it is the shaking alone.
            shake = std::max(shake, GetEye().Length());
            return false;
        });
        return shake;
    };
    CameraShake::AddImpulseAt({0, 0, 5}, {0, 4, 0}, 10);
    const float near = measureShake();
    EXPECT_GT(near, 0.02f);
    // The first measuring took 0.5 s, by which time nothing may be left, or it would add to the
    // next impulse.
    EXPECT_EQ(measureShake(), 0); // it has died away
    CameraShake::AddImpulseAt({0, 0, 9}, {0, 4, 0}, 10);
    EXPECT_LT(measureShake(), near / 2);
}
