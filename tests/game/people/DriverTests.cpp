// The driver at his wheel.

#include "engine/World.h"
#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/people/figures/DriverSteeringIK.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"

#include <gtest/gtest.h>

using namespace engine;

namespace people {

// Measures the shorter way round a circle between two angles, from 0 to 180, since grips and
// clocks may lie on either side of the wrap. For 350 and 10 it is 340 + 180 = 520, which wraps to
// 160, is 20 away from 180, and so gives 20.
static float GetAway(float a, float b) { return std::abs(Repeat(a - b + 180.0f, 360.0f) - 180.0f); }

struct Driver : testing::Test {
    Driver() {
        Figures::Add(person, Figure::Conductor);
        person.AddComponent<FigureDriver>();
        wheel.SetPosition({0, 0.85f, 0.45f});
        arms.wheelTransform = &wheel;
        arms.gripHoldTime = 0.6f;
        World::StepFor(1);
    }
    ~Driver() override { World::Clear(); }

    void TurnTo(float degrees) {
        wheel.SetLocalRotation(Quaternion::Euler(0, 0, -degrees));
        World::Step();
    }

    SceneObject& person = SceneObject::Create("Driver");
    SceneObject& wheel = SceneObject::Create("Wheel");
    // The three members are built in this order before the body of the constructor runs, so the
    // arms need the person above them and get their wheel only afterwards.
    DriverSteeringIK& arms = person.AddComponent<DriverSteeringIK>();
};

TEST_F(Driver, HandsTurnWithTheWheelAndReachOverOneAfterTheOther) {
    const float grips[] = {arms.GetGrip(0), arms.GetGrip(1)};
    // A grip is an angle on the rim, so it has to stay exactly the same while wheel and hand turn
    // together.
    for (float turn = 0; turn <= 95; turn += 5) {
        TurnTo(turn);
        for (const int side : {0, 1}) {
            EXPECT_FALSE(arms.IsReleased(side)) << turn;
            EXPECT_EQ(arms.GetGrip(side), grips[side]) << "it slips along the rim";
        }
    }
    TurnTo(105);
    EXPECT_NE(arms.IsReleased(0), arms.IsReleased(1)) << "one of them holds the wheel";
    for (int i = 0; i < 200; ++i) {
        World::Step();
        EXPECT_FALSE(arms.IsReleased(0) && arms.IsReleased(1));
    }
    // Clocks stand still while grips ride on the wheel. With the wheel at 105, a hand is home when
    // its grip plus 105 comes within 3 degrees of its clock.
    const float clocks[] = {arms.leftHandClockDeg, arms.rightHandClockDeg};
    for (const int side : {0, 1}) {
        EXPECT_LT(GetAway(arms.GetGrip(side) + 105, clocks[side]), 3) << "it didn't find home";
    }
}

TEST_F(Driver, NoHandStaysCrossedOverTheWheelAfterATurn) {
    for (const float lock : {-150.0f, -190.0f, 230.0f}) {
        SCOPED_TRACE(lock);
        for (int step = -50; step <= 50; ++step) { // there and back
            // The factor runs from 0 at step -50 to 1 at step 0 and back to 0, so a lock of -150
            // is reached in steps of 3 degrees. The wheel ends straight, and grips compare with
            // clocks directly.
            TurnTo(lock * (1.0f - 0.02f * static_cast<float>(std::abs(step))));
        }
        World::StepFor(2);
        EXPECT_LT(GetAway(arms.GetGrip(0), arms.leftHandClockDeg), 16);
        EXPECT_LT(GetAway(arms.GetGrip(1), arms.rightHandClockDeg), 16);
    }
}

TEST_F(Driver, HandsRestWithNothingToSteerAndOneOfThemHoldsTheWheelOfABusThatRolls) {
    const auto expectRest = [this](float left, float right, const char* when) {
        EXPECT_EQ(arms.GetRest(0), left) << when;
        EXPECT_EQ(arms.GetRest(1), right) << when;
    };
    World::StepFor(arms.restsAfter - 2);
    expectRest(0, 0, "it was steered a moment ago");
    World::StepFor(2);
    expectRest(1, 1, "it stands");
    const auto roll = [this](float seconds) {
        // False lets the run go on to its end; each call moves him 0.2 along the road.
        World::StepFor(seconds, [this] {
            person.SetPosition(person.GetPosition() + Vector3{0, 0, 0.2f});
            return false;
        });
    };
    roll(1);
    expectRest(0, 0, "it has set out");
    roll(arms.restsAfter);
    expectRest(1, 0, "it rolls along a straight road");
    TurnTo(30);
    World::StepFor(arms.restsAfter + 2);
    expectRest(0, 0, "it goes round a bend");
}

// A long frame takes a fast bus some metres on, as when it hits something.
TEST_F(Driver, FromHisOwnEyesNobodyEverSeesHisBody) {
    SceneObject& eyes = person.AddChild("Eyes");
    eyes.SetLocalPosition({0, 1.13f, -0.15f});
    const auto isBodySeen = [this](Camera& camera) {
        // The body is moved before the step and the event is raised by hand after it, so the
        // answer must hold for where he is now, not for where he was 3 metres ago.
        person.SetPosition(person.GetPosition() + Vector3{0, 0, 3});
        World::Step();
        Camera::OnBeforeAny.Raise(camera);
        return !person.GetComponent<MeshRenderer>()->isForcedOff;
    };
    auto& own = eyes.AddComponent<Camera>();
    EXPECT_FALSE(isBodySeen(own));
    eyes.SetLocalPosition({0, 1.13f, -0.45f});
    EXPECT_FALSE(isBodySeen(own)) << "the hit has shaken him";
    eyes.SetLocalPosition({0, 1.13f, 2});
    EXPECT_TRUE(isBodySeen(own));
}

} // namespace people
