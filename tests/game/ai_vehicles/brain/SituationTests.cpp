/*
 * Checks what the evaluator concludes about the obstacle ahead, and what a blackboard forgets on
 * respawn. The situation tests put one perception hit into a fresh blackboard through a shared
 * helper, run the evaluator once and read the Situation it leaves behind. No state passes from one
 * check to the next. The respawn test skips the evaluator and works on the blackboard directly.
 */
#include "game/ai_vehicles/brain/VehicleSituationEvaluator.h"

#include <gtest/gtest.h>

using engine::infinity;

namespace ai_vehicles {
namespace {

// The same speed goes into Speed and, along +z, into Velocity, so both agree with Forward. The
// limits are fixed here, and the numbers in the cases below depend on them.
VehicleBlackboard Judge(const PerceptionHit& lead, float speed) {
    VehicleBlackboard blackboard;
    blackboard.Perception.Snapshot.Forward = lead;
    VehicleSituationEvaluator().Evaluate(blackboard, {.Speed = speed,
                                                      .EmergencyTTC = 1.5f,
                                                      .EmergencyDistance = 2,
                                                      .StationarySpeed = 0.3f,
                                                      .Velocity = {0, 0, speed},
                                                      .Forward = {0, 0, 1},
                                                      .BrakeDecel = 6,
                                                      .Latency = 0.2f});
    return blackboard;
}

TEST(Situation, KnowsWhenItIsAnEmergency) {
    struct Case {
        const char* name;
        float distance;
        float closing;
        float speed;
        bool isEmergency;
    };
    // With the 1.5 limit, 20 / 10 = 2 passes and 14 / 10 = 1.4 doesn't. 35 / 20 = 1.75 would pass
    // too, but stopping from 20 takes 20² / (2 * 6) = 33.3 plus 20 * 0.2 = 4 for latency, more
    // than 35. The last two are nearer than EmergencyDistance; a speed of exactly 0.3 still counts
    // as standing.
    const Case cases[] = {
        {"two seconds away", 20, 10, 12, false},        {"just too near", 14, 10, 12, true},
        {"fast: brakes take longer", 35, 20, 20, true}, {"closes in slowly", 20, 0.9f, 12, false},
        {"almost touching", 1, 0.5f, 0.5f, true},       {"almost touching, but stands", 1, 0.3f, 0.3f, false},
    };
    for (const Case& c : cases) {
        const PerceptionHit wall{
            .Has = true, .Class = ObstacleClass::Static, .Distance = c.distance, .ClosingSpeed = c.closing};
        EXPECT_EQ(Judge(wall, c.speed).Situation.EmergencyImminent, c.isEmergency) << c.name;
    }
}

TEST(Situation, KnowsHowFastTheLeadIs) {
    // Without a hit the lead speed is infinite rather than 0, so an empty road can't pass for a
    // stopped lead.
    const SituationState nobody = Judge({}, 10).Situation;
    EXPECT_EQ(nobody.LeadSpeed, infinity);
    EXPECT_FALSE(nobody.LeadIsStationary);

    // Own speed less closing speed is 10 - 11 = -1: LeadSpeed stops at 0, while BlockerSpeed keeps
    // the size, 1.
    PerceptionHit walker{.Has = true, .Class = ObstacleClass::Pedestrian, .Distance = 10, .ClosingSpeed = 11};
    EXPECT_EQ(Judge(walker, 10).Situation.LeadSpeed, 0); // he comes towards us
    EXPECT_EQ(Judge(walker, 10).Situation.BlockerSpeed, 1);
    // A held walker must not count as stationary, though his LeadSpeed is 0.
    walker.Held = true;
    EXPECT_FALSE(Judge(walker, 10).Situation.LeadIsStationary);

    const PerceptionHit car{.Has = true,
                            .Class = ObstacleClass::Vehicle,
                            .Distance = 10,
                            .ClosingSpeed = 4,
                            .OtherVehicleId = VehicleId{7}};
    EXPECT_TRUE(Judge(car, 10).Situation.LeadIsVehicleLike);
    EXPECT_EQ(Judge(car, 10).Situation.LeadSpeed, 6);
}

TEST(Situation, AnotherLifeKeepsOnlyTheLane) {
    VehicleBlackboard blackboard;
    // Each field gets a value that differs from the one expected after the reset, except
    // KeepsLane, which has to survive it.
    blackboard.Maneuver.KeepsLane = false;
    blackboard.Maneuver.Overtaking = true;
    blackboard.Route.Waypoints = {1, 2};
    blackboard.Route.Destination = 2;
    blackboard.Recovery.HopelessTime = 5;
    blackboard.ResetForSpawn();
    EXPECT_FALSE(blackboard.Maneuver.KeepsLane);
    EXPECT_FALSE(blackboard.Maneuver.Overtaking);
    EXPECT_TRUE(blackboard.Route.Waypoints.empty());
    EXPECT_EQ(blackboard.Route.Destination, noWaypoint);
    EXPECT_EQ(blackboard.Recovery.HopelessTime, 0);
}

} // namespace
} // namespace ai_vehicles
