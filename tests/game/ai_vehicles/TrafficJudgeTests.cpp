// What counts as good traffic: short scenes played before the judge.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/judge/TrafficWatch.h"
#include "game/foundation/Layers.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace ai_vehicles {
namespace {

using engine::Vector3;

constexpr float step = 0.02f;

// The velocity is built from the direction, so forward must have length 1 for the speed to be
// right.
RoadUser Car(int id, float x, float z, float speed, Vector3 forward = {0, 0, 1}) {
    return {.id = id, .position = {x, 0, z}, .forward = forward, .velocity = forward * speed};
}

// It takes id 1, so whoever shares a scene with it needs another one.
RoadUser Bus(float x, float z) {
    RoadUser bus = Car(1, x, z, 0);
    bus.halfLength = 6;
    bus.halfWidth = 1.25f;
    bus.isPlayer = true;
    return bus;
}

// What is on the road at a time.
using Scene = std::function<std::vector<RoadUser>(float)>;
using Lights = std::function<bool(float)>; // red?

// The judge comes by value: each call starts with a fresh one, or with a copy of the one that the
// test has set up, and only the figures come back.
TrafficFigures Play(float seconds, const Scene& scene, const Lights& isRed = {}, TrafficJudge judge = {}) {
    for (int i = 0; static_cast<float>(i) * step < seconds; ++i) {
        const float now = static_cast<float>(i) * step;
        std::vector<StopLine> lines;
        if (isRed) {
            // Both lines lie at the same place. The one for those who drive south is red all the
            // time, so a judge that ignored directions would also blame those who drive north on
            // green.
            lines = {{{0, 0, 100}, {0, 0, 1}, isRed(now)}, {{0, 0, 100}, {0, 0, -1}, true}};
        }
        judge.Watch(now + 1, scene(now), lines);
    }
    return judge.GetFigures();
}

TEST(TrafficJudge, CountsWhoRunsARedLight) {
    const auto drive = [](float now) { return std::vector{Car(1, 0, 10 * now, 10)}; }; // at the line after ten seconds
    EXPECT_EQ(Play(12, drive, [](float now) { return now > 5; }).redLightsRun, 1);
    // At 9.6 s the car is 4 m before the line. To stop there from 10 m/s it would have to brake
    // with 100 / (2 * 4) = 12.5 m/s².
    EXPECT_EQ(Play(12, drive, [](float now) { return now > 9.6f; }).redLightsRun, 0); // couldn't have stopped
    EXPECT_EQ(Play(12, drive, [](float) { return false; }).redLightsRun, 0);
    // 3.5 m beside the line's own lane, so its red light doesn't concern this car.
    const auto nextLane = [](float now) { return std::vector{Car(1, 3.5f, 10 * now, 10)}; };
    EXPECT_EQ(Play(12, nextLane, [](float) { return true; }).redLightsRun, 0);
    const auto truck = [](float now) { // its trailer follows it while the light turns red
        RoadUser trailer = Car(2, 0, 10 * now - 8, 10);
        trailer.isTowed = true;
        return std::vector{Car(1, 0, 10 * now, 10), trailer};
    };
    // The truck is 1 m before the line when the light turns red, and the trailer crosses only at
    // 10.8 s. What is towed neither runs a light nor counts as a vehicle.
    const TrafficFigures through = Play(12, truck, [](float now) { return now > 9.9f; });
    EXPECT_EQ(through.redLightsRun, 0);
    EXPECT_EQ(through.vehicles, 1);
}

// Three wait at a light, the fourth far behind them for no reason.
TEST(TrafficJudge, TellsTheStuckFromThoseWhoWaitAtARedLight) {
    const auto queue = [](float) {
        return std::vector{Car(2, 0, 96, 0), Car(3, 0, 89, 0), Car(4, 0, 82, 0), Car(5, 0, 20, 0)};
    };
    const TrafficFigures red = Play(200, queue, [](float) { return true; });
    EXPECT_EQ(red.stuck, 1);
    EXPECT_NEAR(red.longestStandstill, 200, 2);
    EXPECT_THAT(red.FindFaults(), testing::Contains(testing::HasSubstr("stuck for")));
    // On green nothing excuses the first three any longer, so they are stuck like the fourth.
    EXPECT_EQ(Play(200, queue, [](float) { return false; }).stuck, 4);
}

// The queue of the next lane lets nobody get round the bus, which isn't the fault of whoever stands behind it.
TEST(TrafficJudge, BlamesTheLightForWhoWaitsBesideItsQueue) {
    const float turned = 25 * engine::degreesToRadians;
    // Its front is at 62 + 5 = 67, and the bus, 6 m long to each side of 80, ends at 74.
    RoadUser truck = Car(2, -3.5f, 62, 0);
    truck.halfLength = 5;
    struct Case {
        const char* what;
        RoadUser held;
        // They stand 7 m apart from 96 backwards: six reach back to 61, four only to 75.
        int queue;
    };
    const Case cases[] = {
        {"a car", Car(2, -3.5f, 66, 0), 6},
        {"a long one before a short queue", truck, 4},
        {"half out of its lane", Car(2, -1.8f, 64.8f, 0, {std::sin(turned), 0, std::cos(turned)}), 4},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        const auto held = [&](float) {
            std::vector users{Bus(-3.5f, 80), each.held};
            for (int i = 0; i < each.queue; ++i) {
                users.push_back(Car(3 + i, 0, 96 - 7 * static_cast<float>(i), 0));
            }
            return users;
        };
        const TrafficFigures red = Play(150, held, [](float) { return true; });
        EXPECT_EQ(red.stuck, 0);
        EXPECT_EQ(red.slowPasses, 0);
        const TrafficFigures green = Play(150, held, [](float) { return false; });
        // The whole queue and the one behind the bus, so 7, 5 and 5 in the three cases. The bus
        // itself isn't counted.
        EXPECT_EQ(green.stuck, each.queue + 1);
        EXPECT_EQ(green.slowPasses, 1);
    }
}

TEST(TrafficJudge, MeasuresHowEachPassesTheStandingBus) {
    // One comes up behind it, waits, changes lane and drives on; another only ever drives beside it.
    const auto pass = [](float wait) {
        return [wait](float now) {
            const float start = 5 + wait;
            // It comes up at 10 m/s, reaches -10 after 5 s, stands there for the wait and then
            // goes on at 5 m/s.
            const float z = now < 5 ? -60 + 10 * now : now < start ? -10 : -10 + 5 * (now - start);
            // The place across the road follows from z: still in the lane at -10, and wholly in
            // the next one, 3.5 m over, at -6.5. Thus it changes lane only after the wait.
            return std::vector{Bus(0, 0), Car(2, engine::Clamp(z + 10, 0.0f, 3.5f), z, 5),
                               Car(3, 3.5f, -60 + 10 * now, 10)};
        };
    };
    const TrafficFigures quick = Play(30, pass(10), {});
    // Car 3 has been in the next lane from the start, so its way past the bus is no pass.
    EXPECT_EQ(quick.passes, 1);
    EXPECT_EQ(quick.slowPasses, 0);
    // Ten seconds of waiting, and about nine for coming up and driving by.
    EXPECT_NEAR(quick.longestPass, 19, 2);
    const TrafficFigures slow = Play(100, pass(70), {});
    EXPECT_EQ(slow.slowPasses, 1);
    const TrafficFigures never = Play(100, pass(1000), {}); // counts although it isn't over
    // Within 100 s this car never leaves -10. Its pass has to be measured while it is still going
    // on, or the worst case would be missing from the figures.
    EXPECT_EQ(never.slowPasses, 1);
    EXPECT_NEAR(never.longestPass, 99, 2);
}

TEST(TrafficJudge, CountsHardBrakesAndNearMissesOnce) {
    const auto brake = [](float deceleration) {
        return [deceleration](float now) {
            // Time stands still for the car once it has stopped; otherwise the formula would drive
            // it backwards. From 15 m/s it needs 225 / (2 * 4.5) = 25 m, or 17.3 m at 6.5 m/s².
            const float stop = 15 / deceleration, t = std::min(now, stop);
            return std::vector{Car(1, 0, 15 * t - deceleration * t * t / 2, 15 - deceleration * t), Car(2, 0, 27, 0)};
        };
    };
    const TrafficFigures calm = Play(10, brake(4.5f));
    EXPECT_EQ(calm.hardBrakes, 0);
    EXPECT_NEAR(calm.kilometres, 0.025f, 0.001f);
    const TrafficFigures hard = Play(10, brake(6.5f));
    EXPECT_EQ(hard.hardBrakes, 1);
    EXPECT_EQ(hard.nearMisses, 0);
    // Two who meet in a bend of 20 m drive past each other, although each comes straight at the other one.
    const auto meet = [](float now) {
        // The angle grows for one and shrinks for the other, and way turns forward round to match.
        // Both drive at about 8 m/s: 20 * 0.4 and 16.5 * 0.485.
        const auto at = [](int id, float radius, float angle, float way) {
            RoadUser car = Car(id, radius * std::cos(angle), radius * std::sin(angle), 0,
                               Vector3{-std::sin(angle), 0, std::cos(angle)} * way);
            car.velocity = car.forward * 8;
            return car;
        };
        return std::vector{at(1, 20, 0.4f * now, 1), at(2, 16.5f, 3 - 0.485f * now, -1)};
    };
    const TrafficFigures met = Play(7, meet);
    EXPECT_EQ(met.nearMisses, 0);
    EXPECT_EQ(met.meetings, 1);
    // The lanes are 20 - 16.5 = 3.5 m apart, and half a car's width, 0.85 m, goes off on each
    // side: 1.8 m remain.
    EXPECT_NEAR(met.closestMeeting, 3.5f - 2 * 0.85f, 0.15f);
    // It keeps its 10 m/s and is at the other's place after 6 s. Many frames in a row are too
    // close, yet they make one near miss.
    const auto late = [](float now) { return std::vector{Car(1, 0, 10 * now, 10), Car(2, 0, 60, 0)}; };
    EXPECT_EQ(Play(6.5f, late).nearMisses, 1);
}

TEST(TrafficJudge, NoticesWhoVanishesAndHowManyAreMissing) {
    TrafficJudge judge;
    judge.wantedVehicles = 4;
    const auto scene = [](float now) {
        std::vector<RoadUser> users{Car(1, 0, 10 * now, 10)};
        if (now < 20) {
            users.push_back(Car(2, 50, 0, 0));
        }
        // Its id stays, but at 20 s it jumps 500 m. That counts as vanishing, like car 2, which is
        // gone from the list, and here somebody was looking.
        users.push_back(Car(3, 99, now < 20 ? 0 : 500, 0)); // put somewhere else
        users.back().isSeen = now < 20;
        if (now < 5) {
            users.push_back(Car(4, 150, 0, 0)); // went soon
        }
        return users;
    };
    // Cars 2 and 3 vanish after standing for 20 s. Car 4 stood for only 5 s and isn't counted.
    // From 20 s on, cars 1 and 3 are left of the four wanted.
    const TrafficFigures figures = Play(40, scene, {}, judge);
    EXPECT_EQ(figures.vanishedWhileStuck, 2);
    EXPECT_EQ(figures.vanishedInSight, 1);
    EXPECT_THAT(figures.FindFaults(), testing::Contains("2 vehicles instead of 4"));
}

TEST(TrafficJudge, CountsWhoIsDrivenThroughOnceForEachPass) {
    struct Case {
        const char* what;
        Vector3 person;
        float speed;
        int hits;
    };
    const Case cases[] = {
        {"in the lane", {0.5f, 0, 50}, 10, 1},
        {"beside its corner", {1.2f, 0, 50}, 10, 0},
        {"on a bridge above", {0.5f, 6, 50}, 10, 0},
        {"leans on who stands", {0.5f, 0, 1}, 0, 0},
    };
    for (const Case& each : cases) {
        TrafficJudge judge;
        for (int i = 0; i < 1000; ++i) { // twice past him, ten seconds apart
            const float now = static_cast<float>(i) * step;
            // At 10 m/s the car runs from 0 to 100 and jumps back at 10 s, so it passes 50 at 5 s
            // and at 15 s. The frames in which it covers the person make one hit for each pass.
            judge.Watch(now + 1, std::vector{Car(1, 0, std::fmod(now, 10.0f) * each.speed, each.speed)}, {});
            judge.WatchPeople(now + 1, std::vector{Walker{.id = 2, .position = each.person}});
        }
        EXPECT_EQ(judge.GetFigures().hitPeople, 2 * each.hits) << each.what;
    }
}

// Two real bodies meet, and then one of them the standing bus.
TEST(TrafficWatch, HearsOfCollisionsFromTheBodiesThemselves) {
    const auto add = [](foundation::Layer layer, Vector3 position, Vector3 velocity) -> engine::Body& {
        engine::SceneObject& object = engine::SceneObject::Create("Vehicle");
        object.SetLayer(static_cast<int>(layer));
        // Each faces the way it drives, and the standing bus faces north, so the first two meet
        // front to front.
        object.SetPose(position, engine::Quaternion::LookRotation({0, 0, velocity.z < 0 ? -1.0f : 1.0f}));
        object.AddComponent<engine::BoxCollider>().SetBox({0, 0.7f, 0}, {1.7f, 1.4f, 4});
        auto& body = object.AddComponent<engine::Body>();
        body.mass = 1000;
        // There is no ground in this scene, and they would fall.
        body.usesGravity = false;
        body.SetVelocity(velocity);
        return body;
    };
    TrafficWatch& watch = TrafficWatch::Begin(2);
    watch.printsFigures = false;
    add(foundation::Layer::AIVehicle, {0, 0, 0}, {0, 0, 5});
    // The boxes are 4 m long, which leaves 10 m between them: at 5 m/s each they meet after about
    // a second.
    add(foundation::Layer::AIVehicle, {0, 0, 14}, {0, 0, -5});
    add(foundation::Layer::AIVehicle, {20, 0, 0}, {0, 0, 5});
    // Kinematic, so the blow doesn't push it. The car needs about two seconds for the 10 m to it,
    // well within the four that are played.
    add(foundation::Layer::Player, {20, 0, 14}, {}).SetKinematic(true);
    engine::World::StepFor(4);
    const TrafficFigures figures = watch.GetJudge().GetFigures();
    EXPECT_EQ(figures.vehicles, 3);
    // Two bodies that meet are one collision, not one for each. The blow against the bus is
    // counted apart, as hitPlayer.
    EXPECT_EQ(figures.collisions, 1);
    EXPECT_EQ(figures.headOnCollisions, 1);
    EXPECT_EQ(figures.hitPlayer, 1);
    engine::World::Clear();
}

} // namespace
} // namespace ai_vehicles
