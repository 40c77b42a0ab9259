#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <bit>
#include <functional>

using namespace engine;

namespace body_tests {

// Does what the test says in each physics step.
class Pilot : public Component {
    COMPONENT(Pilot, Component)

public:
    std::function<void()> inStep;

private:
    void EachPhysicsStep() { inStep(); }
};
COMPONENT_CODE(Pilot)

SceneObject& AddBox(std::string name, Vector3 position, Vector3 size) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.SetPosition(position);
    object.AddComponent<BoxCollider>().SetBox(Vector3::Zero(), size);
    return object;
}

Body& AddCrate(Vector3 position, Vector3 size = Vector3::One()) {
    return AddBox("Crate", position, size).AddComponent<Body>();
}

void AddGround() { AddBox("Ground", {0, -0.5f, 0}, {200, 1, 200}); }

void StepPhysics(int steps) {
    for (int i = 0; i < steps; ++i) {
        World::Step(Time::physicsStep);
    }
}

struct BodyTest : testing::Test {
    BodyTest() { World::Clear(); }
};

TEST_F(BodyTest, MovesByThePromisedLaw) {
    Body& body = AddCrate({0, 100, 0});
    body.mass = 1000.0f;
    body.linearDamping = 0.3f;
    body.angularDamping = 0.5f;
    body.SetVelocity({10, 0, 0});
    SceneObject::Create("Pilot").AddComponent<Pilot>().inStep = [&] {
        body.AddForce({0, 0, 2000.0f});
        body.AddForce({0, 1, 0}, ForceMode::Acceleration);
        body.AddTorque({0, 100.0f, 0});
    };
    Vector3 velocity{10, 0, 0};
    float spin = 0.0f;
    const float inertia = 1000.0f / 6.0f;
    for (int i = 0; i < 500; ++i) {
        velocity = (velocity + Vector3{0, -9.81f + 1.0f, 2.0f} * 0.02f) * (1.0f - 0.3f * 0.02f);
        spin = (spin + 100.0f / inertia * 0.02f) * (1.0f - 0.5f * 0.02f);
    }
    StepPhysics(500);
    EXPECT_LT((body.GetVelocity() - velocity).Length(), 1e-3f);
    EXPECT_NEAR(body.GetAngularVelocity().y, spin, 1e-3f);
}

TEST_F(BodyTest, ComesToRestOnTheGround) {
    AddGround();
    Body& crate = AddCrate({0, 3, 0});
    crate.SetVelocity({3, 0, 0});
    StepPhysics(200);
    EXPECT_NEAR(crate.GetObject().GetPosition().y, 0.5f, 0.01f);
    EXPECT_LT(crate.GetVelocity().Length(), 0.01f);
    const Vector3 resting = crate.GetObject().GetPosition();
    StepPhysics(200);
    EXPECT_LT(Distance(crate.GetObject().GetPosition(), resting), 0.001f);
}

TEST_F(BodyTest, TurnsLikeTheAxesSay) {
    Body& body = AddCrate({0, 10, 0}, {2, 1, 6});
    body.usesGravity = false;
    body.AddForceAt({1, 0, 0}, {0, 10, 3}, ForceMode::Impulse); // a push to the right on the nose
    EXPECT_GT(body.GetAngularVelocity().y, 0.0f);
    StepPhysics(10);
    EXPECT_GT(body.GetObject().GetForward().x, 0.0f);
    EXPECT_GT(body.GetObject().GetPosition().x, 0.0f);
}

TEST_F(BodyTest, MassLiesWhereTheSolidCollidersAre) {
    Body& bus = AddCrate({5, 1, 20}, {2, 1, 10});
    bus.mass = 1200.0f;
    bus.GetObject().SetRotation(Quaternion::Euler(0, 90, 0));
    SceneObject& motor = bus.GetObject().AddChild("Motor");
    motor.SetLocalPosition({0, 0, -4});
    motor.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {2, 1, 10});
    motor.AddComponent<SphereCollider>().SetTrigger(true);
    EXPECT_LT(Distance(bus.GetCenterOfMass(), {0, 0.5f, -2}), 1e-4f);
    EXPECT_LT(Distance(bus.GetWorldCenterOfMass(), {3, 1.5f, 20}), 1e-4f);
    const Vector3 inertia = bus.GetInertia();
    EXPECT_NEAR(inertia.x, 1200.0f * ((1 + 100) / 12.0f + 0.25f + 4), 1.0f);
    EXPECT_NEAR(inertia.z, 1200.0f * ((4 + 1) / 12.0f + 0.25f), 1.0f);
    bus.SetCenterOfMass({0, -0.3f, 0});
    EXPECT_LT(Distance(bus.GetCenterOfMass(), {0, -0.3f, 0}), 1e-6f);
    bus.ResetCenterOfMass();
    StepPhysics(1);
    EXPECT_LT(Distance(bus.GetObject().GetPosition(), {5, 1, 20}), 0.01f); // the object itself stays where it is
    motor.SetActive(false);
    EXPECT_LT(Distance(bus.GetCenterOfMass(), {0, 0, 0}), 1e-4f);
}

TEST_F(BodyTest, FallsWithoutMassOrColliders) {
    SceneObject& object = SceneObject::Create("Marker");
    Body& body = object.AddComponent<Body>();
    body.mass = 0.0f;
    body.AddForceAt({0, 0, 0.001f}, {0, 0, 0});
    const LogRecorder log;
    StepPhysics(50);
    EXPECT_NEAR(body.GetVelocity().y, -9.81f, 0.01f);
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(BodyTest, CopiesOfATemplateAreSetUpAlike) {
    AddGround();
    Body& original = AddCrate({0, 0.5f, 0});
    original.mass = 700.0f;
    original.SetCenterOfMass({0, -0.4f, 0});
    original.constraints.freezeYaw = true;
    original.SetKinematic(true);
    Body& copy = Instantiate(original);
    copy.GetObject().SetPosition({5, 0.5f, 0});
    StepPhysics(5);
    EXPECT_TRUE(copy.IsKinematic());
    EXPECT_EQ(copy.GetCenterOfMass(), (Vector3{0, -0.4f, 0}));
    copy.SetKinematic(false);
    copy.AddForce({0, 700, 0}, ForceMode::Impulse);
    EXPECT_FLOAT_EQ(copy.GetVelocity().y, 1.0f);
    StepPhysics(100);
    EXPECT_TRUE(copy.constraints.freezeYaw);
    EXPECT_LT(Distance(copy.GetObject().GetPosition(), {5, 0.5f, 0}), 0.02f);
}

TEST_F(BodyTest, KinematicBodiesGoWhereTheyArePutAndPush) {
    AddGround();
    Body& gate = AddCrate({-3, 0.5f, 0});
    gate.SetKinematic(true);
    Body& crate = AddCrate({0, 0.5f, 0});
    crate.mass = 50.0f;
    SceneObject::Create("Pilot").AddComponent<Pilot>().inStep = [&] {
        SceneObject& object = gate.GetObject();
        object.SetPosition(object.GetPosition() + Vector3{0.04f, 0, 0}); // 2 m/s
    };
    StepPhysics(150);
    EXPECT_NEAR(gate.GetObject().GetPosition().x, 3.0f, 0.001f);
    EXPECT_NEAR(gate.GetVelocity().x, 2.0f, 0.001f);
    EXPECT_NEAR(crate.GetObject().GetPosition().x, 4.0f, 0.05f);
    EXPECT_NEAR(crate.GetVelocity().x, 2.0f, 0.1f);
}

TEST_F(BodyTest, IsHeldPlacedAndLetGoAtRest) {
    AddGround();
    Body& bus = AddCrate({0, 0.5f, 0});
    Body& bystander = AddCrate({51, 0.5f, 0});
    bus.SetVelocity({0, 0, 30});
    StepPhysics(5);
    bus.SetKinematic(true);
    StepPhysics(5);
    EXPECT_EQ(bus.GetVelocity(), Vector3::Zero());
    bus.GetObject().SetPose({50, 0.5f, 0}, Quaternion::Euler(0, 90, 0)); // not a ride at 2,500 m/s
    EXPECT_EQ(bus.GetSmoothPosition(), (Vector3{50, 0.5f, 0}));
    StepPhysics(5);
    bus.SetKinematic(false);
    StepPhysics(50);
    EXPECT_LT(Distance(bus.GetObject().GetPosition(), {50, 0.5f, 0}), 0.01f);
    EXPECT_LT(Distance(bystander.GetObject().GetPosition(), {51, 0.5f, 0}), 0.01f);
}

// At 144 frames a second some frames have no step and others have one: what is drawn must not show it.
TEST_F(BodyTest, IsDrawnGlidingBetweenSteps) {
    Body& car = AddCrate({0, 1, 0});
    car.usesGravity = false;
    car.SetVelocity({0, 0, 20});
    float turn = 0.0f;
    SceneObject::Create("Pilot").AddComponent<Pilot>().inStep = [&] { // as AI vehicles are steered
        turn += 1.0f;
        car.GetObject().SetRotation(Quaternion::Euler(0, turn, 0));
    };
    World::Step(0.05);
    float shortest = infinity;
    float longest = 0.0f;
    float leastTurn = infinity;
    float mostTurn = 0.0f;
    for (int i = 0; i < 144; ++i) {
        const Vector3 before = car.GetSmoothPosition();
        const Quaternion turnedBefore = car.GetSmoothRotation();
        World::Step(1.0 / 144.0);
        const float way = Distance(before, car.GetSmoothPosition());
        shortest = std::min(shortest, way);
        longest = std::max(longest, way);
        const float turned = Angle(turnedBefore, car.GetSmoothRotation());
        leastTurn = std::min(leastTurn, turned);
        mostTurn = std::max(mostTurn, turned);
    }
    EXPECT_NEAR(shortest, 20.0f / 144.0f, 0.002f);
    EXPECT_NEAR(longest, 20.0f / 144.0f, 0.002f);
    EXPECT_NEAR(leastTurn, 50.0f / 144.0f, 0.03f);
    EXPECT_NEAR(mostTurn, 50.0f / 144.0f, 0.03f);
}

TEST_F(BodyTest, IsPutBackWhenItLeavesTheWorld) {
    AddGround();
    Body& bus = AddCrate({3, 0.5f, 0});
    StepPhysics(20);
    struct Case {
        const char* what;
        std::function<void()> act;
    };
    const float nothing = std::numeric_limits<float>::quiet_NaN();
    const std::vector<Case> cases = {
        {"a velocity that is no number", [&] { bus.SetVelocity({nothing, 0, 0}); }},
        {"a force that is no number", [&] { bus.AddForce({0, nothing, 0}); }},
        {"a place that is no number", [&] { bus.GetObject().SetPosition({0, 0, nothing}); }},
        {"an endless force", [&] { bus.AddForce({0, infinity, 0}); }},
        {"flung away", [&] { bus.SetVelocity({0, 1e6f, 0}); }},
        {"fallen out", [&] { bus.GetObject().SetPosition({500, -999.9f, 0}), bus.SetVelocity({0, -50, 0}); }},
    };
    for (const Case& test : cases) {
        const LogRecorder log;
        test.act();
        StepPhysics(3);
        EXPECT_LT(Distance(bus.GetObject().GetPosition(), {3, 0.5f, 0}), 0.05f) << test.what;
        EXPECT_LT(bus.GetVelocity().Length(), 1.0f) << test.what;
        EXPECT_EQ(log.CountErrors(), 1) << test.what;
        EXPECT_TRUE(log.Contains("Crate")) << test.what;
    }
}

TEST_F(BodyTest, FrozenAxesStayFrozen) {
    AddGround();
    Body& post = AddCrate({0, 3, 0});
    post.constraints = {.freezeX = true, .freezePitch = true, .freezeYaw = true, .freezeRoll = true};
    Body& ball = AddCrate({-3, 0.9f, 0.3f});
    ball.mass = 20.0f;
    ball.SetVelocity({10, 0, 0});
    StepPhysics(100);
    EXPECT_NEAR(post.GetObject().GetPosition().x, 0.0f, 1e-4f);
    EXPECT_LT(Angle(post.GetObject().GetRotation(), Quaternion::Identity()), 0.01f);
    EXPECT_NEAR(post.GetObject().GetPosition().y, 0.5f, 0.02f);
}

TEST_F(BodyTest, FastThingsStopAtThinWalls) {
    AddBox("Wall", {0, 1, 10}, {20, 6, 0.2f});
    Body& crate = AddCrate({0, 1, 0}, Vector3::One() * 0.3f);
    crate.isFast = true;
    crate.SetVelocity({0, 0, 60});
    Body& car = AddCrate({5, 1, 0}, {2, 1.5f, 4});
    car.SetVelocity({0, 0, 40});
    StepPhysics(30);
    EXPECT_LT(crate.GetObject().GetPosition().z, 10.0f);
    EXPECT_LT(car.GetObject().GetPosition().z, 10.0f);
}

// Sums up a pile of boxes that fall on each other.
std::uint64_t PlayPile() {
    World::Clear();
    AddGround();
    std::vector<Ref<Body>> crates;
    for (int i = 0; i < 60; ++i) {
        const auto place = static_cast<float>(i);
        Body& crate = AddCrate({std::sin(place), 1 + 0.6f * place, std::cos(place * 1.7f)}, {1, 0.6f, 1.4f});
        crate.GetObject().SetRotation(Quaternion::Euler(place * 13, place * 29, 0));
        if (i % 3 == 0) {
            crate.GetObject().AddComponent<BoxCollider>().SetBox({0, 0.5f, 0}, {0.5f, 0.6f, 0.4f});
        }
        crates.emplace_back(&crate);
    }
    std::uint64_t sum = 0;
    for (int step = 0; step < 200; ++step) {
        StepPhysics(1);
        if (step == 100) {
            crates[7]->GetObject().DestroyNow();
        }
        for (const Ref<Body>& crate : crates) {
            const Vector3 place = crate ? crate->GetObject().GetPosition() : Vector3::Zero();
            for (const float value : {place.x, place.y, place.z}) {
                sum = sum * 0x100000001b3ull + std::bit_cast<std::uint32_t>(value);
            }
        }
    }
    return sum;
}

TEST_F(BodyTest, TheSameGameTakesTheSameCourse) {
    const std::uint64_t first = PlayPile();
    std::vector<std::unique_ptr<char[]>> holes; // other addresses, in another order
    for (int i = 0; i < 20000; ++i) {
        holes.push_back(std::make_unique<char[]>(static_cast<std::size_t>(i * 37 % 600)));
    }
    for (std::size_t i = 0; i < holes.size(); i += 3) {
        holes[i * 7 % holes.size()] = nullptr;
    }
    EXPECT_EQ(PlayPile(), first);
}

} // namespace body_tests
