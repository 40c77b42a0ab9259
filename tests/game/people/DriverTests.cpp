// The driver at his wheel.

#include "engine/World.h"
#include "engine/maths/Maths.h"
#include "game/people/figures/DriverSteeringIK.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"

#include <gtest/gtest.h>

using namespace engine;

namespace people {

static float GetAway(float a, float b) { return std::abs(Repeat(a - b + 180.0f, 360.0f) - 180.0f); }

TEST(Driver, HandsTurnWithTheWheelAndReachOverOneAfterTheOther) {
    World::Clear();
    SceneObject& person = SceneObject::Create("Driver");
    Figures::Add(person, Figure::Conductor);
    person.AddComponent<FigureDriver>();
    SceneObject& wheel = SceneObject::Create("Wheel");
    wheel.SetPosition({0, 0.85f, 0.45f});
    DriverSteeringIK& arms = person.AddComponent<DriverSteeringIK>();
    arms.wheelTransform = &wheel;
    arms.gripHoldTime = 0.6f;
    World::StepFor(1);
    const auto turnTo = [&wheel](float degrees) {
        wheel.SetLocalRotation(Quaternion::Euler(0, 0, -degrees));
        World::Step();
    };
    const float grips[] = {arms.GetGrip(0), arms.GetGrip(1)};
    for (float turn = 0; turn <= 95; turn += 5) {
        turnTo(turn);
        for (const int side : {0, 1}) {
            EXPECT_FALSE(arms.IsReleased(side)) << turn;
            EXPECT_EQ(arms.GetGrip(side), grips[side]) << "it slips along the rim";
        }
    }
    turnTo(105);
    EXPECT_NE(arms.IsReleased(0), arms.IsReleased(1)) << "one of them holds the wheel";
    for (int i = 0; i < 200; ++i) {
        World::Step();
        EXPECT_FALSE(arms.IsReleased(0) && arms.IsReleased(1));
    }
    const float clocks[] = {arms.leftHandClockDeg, arms.rightHandClockDeg};
    for (const int side : {0, 1}) {
        EXPECT_LT(GetAway(arms.GetGrip(side) + 105, clocks[side]), 3) << "it didn't find home";
    }
    World::Clear();
}

} // namespace people
