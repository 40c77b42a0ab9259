/*
 * Checks what physics steps tell a component about contacts and triggers, and which layers stop
 * each other. A test builds its scene with AddBox and AddBody, adds a Witness to the objects it
 * cares about, runs fixed steps through StepPhysics and then reads what the Witness wrote down.
 * The numbers rest on a step of 0.02 s: 160 steps at 10 m/s make 32 m. World and Physics are
 * reached through static calls, so the fixture clears the world before each test builds anything.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/StaticTile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

using namespace engine;

namespace contact_tests {

// Keeps what it is told.
class Witness : public Component {
    COMPONENT(Witness, Component)

public:
    std::vector<Contact> began;
    std::vector<Contact> goingOn;
    int ended = 0;
    std::string story; // of triggers
    // Lets a test act in the middle of a callback, for example to set a velocity or destroy an
    // object.
    std::function<void(const Contact&)> whenTouched;

private:
    void WhenTouched(const Contact& contact) {
        // The record is made before the hook runs, because the hook may destroy the object that
        // owns this witness. Nothing after the hook touches a member.
        began.push_back(contact);
        if (whenTouched) {
            whenTouched(contact);
        }
    }
    void WhileTouching(const Contact& contact) { goingOn.push_back(contact); }
    void WhenTouchEnded(const Contact&) { ++ended; }
    // Tests compare the whole string, so both the order of events and repeated ones count.
    void WhenTriggerEntered(Collider& other) { story += "+" + other.GetObject().GetName(); }
    void WhenTriggerLeft(Collider& other) { story += "-" + other.GetObject().GetName(); }
};
COMPONENT_CODE(Witness)

BoxCollider& AddBox(std::string name, Vector3 position, Vector3 size, SceneObject* parent = nullptr) {
    // With a parent the position is local to it, and the box becomes one more shape of the
    // parent's body.
    SceneObject& object = parent ? parent->AddChild(std::move(name)) : SceneObject::Create(std::move(name));
    object.SetLocalPosition(position);
    auto& box = object.AddComponent<BoxCollider>();
    box.SetBox(Vector3::Zero(), size);
    return box;
}

Body& AddBody(std::string name, Vector3 position, Vector3 size, float mass) {
    Body& body = AddBox(std::move(name), position, size).GetObject().AddComponent<Body>();
    body.mass = mass;
    return body;
}

void StepPhysics(int steps) {
    for (int i = 0; i < steps; ++i) {
        World::Step(Time::physicsStep);
    }
}

struct ContactTest : testing::Test {
    ContactTest() { World::Clear(); }
};

TEST_F(ContactTest, RestingReportsItsWeightWithoutFlicker) {
    AddBox("Ground", {0, -0.5f, 0}, {50, 1, 50});
    Body& crate = AddBody("Crate", {0, 0.52f, 0}, Vector3::One(), 1200.0f);
    auto& witness = crate.GetObject().AddComponent<Witness>();
    StepPhysics(250);
    ASSERT_EQ(witness.began.size(), 1u);
    EXPECT_EQ(witness.ended, 0);
    const Contact& contact = witness.goingOn.back();
    EXPECT_EQ(contact.otherObject->GetName(), "Ground");
    EXPECT_FALSE(contact.otherBody);
    // In balance each step must cancel one step of gravity: 1200 * 9.81 * 0.02 = 235 N s upwards.
    EXPECT_NEAR(contact.impulse.y, 1200.0f * 9.81f * Time::physicsStep, 2.0f);
    ASSERT_EQ(contact.points.size(), 4u);
    EXPECT_GT(contact.points[0].normal.y, 0.999f);

    // Another form of the same body is no other contact.
    AddBox("Lid", {0, 0.5f, 0}, {0.5f, 0.1f, 0.5f}, &crate.GetObject());
    StepPhysics(5);
    EXPECT_EQ(witness.began.size(), 1u);
    EXPECT_EQ(witness.ended, 0);

    // 5 m/s for 0.1 s lifts the crate by more than 0.4 m, so both of its shapes are clear of the
    // ground and the one contact ends once.
    crate.SetVelocity({0, 5, 0});
    StepPhysics(5);
    EXPECT_EQ(witness.ended, 1);
}

TEST_F(ContactTest, ACrashIsToldToBothFromTheirSides) {
    Physics::SetGravity(Vector3::Zero());
    Body& bus = AddBody("Bus", {0, 0, -10}, {2, 2, 6}, 9000.0f);
    Body& car = AddBody("Car", {0, 0, 0}, {2, 2, 4}, 1000.0f);
    BoxCollider& bumper = AddBox("Bumper", {0, 0, 3.5f}, {2, 0.5f, 1}, &bus.GetObject());
    auto& busWitness = bus.GetObject().AddComponent<Witness>();
    auto& bumperWitness = bumper.GetObject().AddComponent<Witness>();
    auto& carWitness = car.GetObject().AddComponent<Witness>();
    bus.SetVelocity({0, 0, 10});
    // What is written now holds for the next step.
    carWitness.whenTouched = [&](const Contact&) { car.SetVelocity({0, 0, 20}); };
    // The bumper's front starts at z = -6 and the car's rear is at -2, so 4 m at 10 m/s take about
    // 20 steps. The loop stops in the step of the crash, before a later step can change the
    // velocities.
    for (int i = 0; i < 50 && carWitness.began.empty(); ++i) {
        StepPhysics(1);
    }
    ASSERT_EQ(carWitness.began.size(), 1u);
    ASSERT_EQ(busWitness.began.size(), 1u);
    ASSERT_EQ(bumperWitness.began.size(), 1u);
    const Contact& atCar = carWitness.began[0];
    const Contact& atBus = busWitness.began[0];
    // The bus's witness hears of a hit on its child, and the contact names the child's collider,
    // not the bus's own box.
    EXPECT_EQ(atBus.collider, &bumper);
    EXPECT_EQ(atBus.otherBody, &car);
    EXPECT_EQ(atCar.otherObject, &bus.GetObject());
    // The other's velocity less one's own, as it was before the crash: 10 - 0 seen from the car, 0
    // - 10 seen from the bus.
    EXPECT_EQ(atCar.relativeVelocity, (Vector3{0, 0, 10}));
    EXPECT_EQ(atBus.relativeVelocity, (Vector3{0, 0, -10}));
    EXPECT_GT(atCar.points.at(0).normal.z, 0.99f); // out of the bus
    EXPECT_LT(atBus.points.at(0).normal.z, -0.99f);
    // Shared momentum gives 9000 * 10 / 10000 = 9 m/s, and bringing the 1000 kg car to that speed
    // takes 9000 N s.
    EXPECT_NEAR(atCar.impulse.z, 9000.0f, 100.0f); // both go on with 9 m/s
    EXPECT_EQ(atCar.impulse, -atBus.impulse);
    StepPhysics(1);
    EXPECT_NEAR(car.GetVelocity().z, 20.0f, 0.01f);
}

TEST_F(ContactTest, CallbacksMayDestroyWhatTouches) {
    AddBox("Ground", {0, -0.5f, 0}, {200, 1, 200});
    std::vector<Ref<SceneObject>> crates;
    for (int i = 0; i < 30; ++i) {
        // Crates 1 m wide stand 0.9 m apart, so neighbours overlap from the start and many
        // contacts begin together.
        Body& crate = AddBody("Crate", {static_cast<float>(i) * 0.9f, 0.6f, 0}, Vector3::One(), 10.0f);
        crates.emplace_back(&crate.GetObject());
        auto& witness = crate.GetObject().AddComponent<Witness>();
        witness.whenTouched = [&crates, i](const Contact& contact) {
            // The remainder keeps the index valid for the last crate. A Ref to a destroyed object
            // tests false, so no crate is destroyed twice this way.
            const Ref<SceneObject>& next = crates[static_cast<std::size_t>(i + 1) % crates.size()];
            if (next && i % 2 == 0) {
                next->DestroyNow();
            }
            if (i % 3 == 0) {
                contact.collider->GetObject().DestroyNow();
            }
        };
    }
    const LogRecorder log;
    StepPhysics(100);
    EXPECT_EQ(log.CountErrors(), 0);
    // If every hook ran, the 15 odd crates and numbers 0, 6, 12, 18 and 24 would go and 10 would
    // stay. A crate that is gone before its turn may not run its hook, so the bound leaves room.
    EXPECT_LT(std::ranges::count_if(crates, [](const auto& crate) { return static_cast<bool>(crate); }), 20);
}

TEST_F(ContactTest, TriggersReportWhoComesAndGoes) {
    Physics::SetGravity(Vector3::Zero());
    BoxCollider& stand = AddBox("Stand", {0, 0, 10}, {4, 4, 4});
    stand.SetTrigger(true);
    auto& standWitness = stand.GetObject().AddComponent<Witness>();
    Body& bus = AddBody("Bus", {0, 0, 0}, {2, 2, 6}, 9000.0f);
    BoxCollider& sensor = AddBox("Sensor", {0, 0, 4}, {2, 2, 1}, &bus.GetObject());
    sensor.SetTrigger(true);
    auto& sensorWitness = sensor.GetObject().AddComponent<Witness>();
    auto& busWitness = bus.GetObject().AddComponent<Witness>();
    AddBox("Lamp", {0, 0, 30}, {1, 8, 1});
    bus.SetVelocity({0, 0, 10});
    StepPhysics(160); // 32 m: past the stand and the sensor into the lamp
    // The sensor reaches from 3.5 to 4.5 m and the bus from -3 to 3 m, so the sensor enters the
    // stand first and also leaves it first.
    EXPECT_EQ(standWitness.story, "+Sensor+Bus-Sensor-Bus");
    EXPECT_EQ(sensorWitness.story, "+Stand-Stand+Lamp");
    // The bus hears of its own box and of its child's sensor, so the stand comes and goes twice.
    // The lamp appears once, through the sensor; the solid hit of the bus's box is no trigger
    // event.
    EXPECT_EQ(busWitness.story, "+Stand+Stand-Stand-Stand+Lamp");

    // The bus now covers 7 to 13 m and lies in the stand, while the sensor at 13.5 m is already
    // past it. So only the bus is added to the story.
    bus.Teleport({0, 0, 10}, Quaternion::Identity());
    StepPhysics(1);
    // Switching a trigger off must report the leaving too, though nothing has moved.
    stand.SetEnabled(false);
    StepPhysics(1);
    EXPECT_EQ(standWitness.story, "+Sensor+Bus-Sensor-Bus+Bus-Bus");
}

TEST_F(ContactTest, LayersPassThroughEachOtherWhenTold) {
    constexpr int road = 14;
    constexpr int cars = 9;
    BoxCollider& ground = AddBox("Ground", {0, -0.5f, 0}, {50, 1, 50});
    ground.GetObject().SetLayer(road);
    Body& car = AddBody("Car", {0, 0.5f, 0}, Vector3::One(), 100.0f);
    StepPhysics(10);
    EXPECT_NEAR(car.GetObject().GetPosition().y, 0.5f, 0.01f);

    // The car is still on its first layer here, so this rule must not touch it until SetLayer puts
    // it on the cars layer.
    Physics::SetLayersCollide(road, cars, false);
    StepPhysics(10);
    EXPECT_NEAR(car.GetObject().GetPosition().y, 0.5f, 0.01f);
    car.GetObject().SetLayer(cars);
    StepPhysics(10);
    EXPECT_LT(car.GetObject().GetPosition().y, 0.4f);

    const auto putBack = [&car] {
        car.GetObject().SetPosition({0, 0.5f, 0});
        car.SetVelocity(Vector3::Zero());
    };
    putBack();
    StepPhysics(1); // it is near the ground already when the two layers meet again
    Physics::SetLayersCollide(road, cars, true);
    StepPhysics(10);
    EXPECT_NEAR(car.GetObject().GetPosition().y, 0.5f, 0.01f);

    Physics::SetLayersCollide(road, cars, false);
    putBack();
    // The foot's underside is level with the car's, 0.5 m below its centre. The car's own box
    // still falls through the road, so only the foot can hold it, by the layer of its own object.
    BoxCollider& foot = AddBox("Foot", {0, -0.25f, 0}, {1, 0.5f, 1}, &car.GetObject()); // on a layer of its own
    foot.GetObject().SetLayer(10);
    StepPhysics(10);
    EXPECT_NEAR(car.GetObject().GetPosition().y, 0.5f, 0.01f);
}

} // namespace contact_tests
