#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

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

} // namespace body_tests
