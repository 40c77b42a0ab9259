/*
 * Checks how the arbiter folds a round of driving intents into one DriveCommand: the lowest speed
 * and the nearest stop win whatever their priority, while target, gear and steering go by
 * priority. The fixture runs a round from Begin through the submits to Resolve, always seen from
 * the origin, and keeps the returned flag apart from the command. The last test skips that helper,
 * because it looks at the arbiter between two submits.
 */
#include "game/vehicle/driving/VehicleCommandArbiter.h"

#include <gtest/gtest.h>

using engine::Vector3;

namespace vehicle {
namespace {

class VehicleCommandArbiterTest : public testing::Test {
protected:
    DriveCommand Resolve(std::initializer_list<DrivingIntent> intents) {
        // Drops the previous round, so one test can resolve several times with the same arbiter.
        arbiter.Begin();
        for (const DrivingIntent& intent : intents) {
            arbiter.Submit(intent);
        }
        DriveCommand command;
        hasCommand = arbiter.Resolve(Vector3::Zero(), command);
        return command;
    }

    static DrivingIntent Go(float speed) { return DrivingIntent::CruiseTo({0, 0, 50}, {0, 0, 60}, speed); }

    VehicleCommandArbiter arbiter;
    bool hasCommand = false;
};

TEST_F(VehicleCommandArbiterTest, LowestSpeedWinsWhoeverAsks) {
    const DriveCommand command = Resolve({Go(12), DrivingIntent::SpeedCap(IntentPriority::Follow, 5, "lead"),
                                          DrivingIntent::SpeedCap(IntentPriority::EmergencyBrake, 8)});
    EXPECT_EQ(command.MaxAllowedSpeed, 5);
    EXPECT_EQ(command.TargetSpeed, 5);
    EXPECT_FALSE(command.HasStop());
    EXPECT_STREQ(arbiter.GetSpeedReason(), "lead");

    EXPECT_EQ(Resolve({Go(-3)}).MaxAllowedSpeed, 0);
    // Near zero the two speeds part: the cap becomes 0, yet the target keeps its 0.005.
    const DriveCommand crawl = Resolve({Go(0.005f)});
    EXPECT_EQ(crawl.MaxAllowedSpeed, 0);
    EXPECT_EQ(crawl.TargetSpeed, 0.005f);
}

TEST_F(VehicleCommandArbiterTest, NearestStopWinsAfterItsGap) {
    // From the origin the stops lie at 30 - 3.5 = 26.5 and 20 - 1 = 19, so the second wins despite
    // its lower priority. DistanceToStop carries the winner's gap of 1, not the 19.
    const DriveCommand command = Resolve({DrivingIntent::StopAt(IntentPriority::EmergencyBrake, {0, 0, 30}, 3.5f),
                                          DrivingIntent::StopAt(IntentPriority::Cruise, {0, 0, 20}, 1), Go(10)});
    EXPECT_EQ(command.StopPosition, Vector3(0, 0, 20));
    EXPECT_EQ(command.DistanceToStop, 1);
    EXPECT_EQ(command.TargetSpeed, 0);
    EXPECT_EQ(command.MaxAllowedSpeed, 10);
}

TEST_F(VehicleCommandArbiterTest, PriorityDecidesTargetGearAndSteering) {
    DrivingIntent aside = Go(10);
    aside.Target = {3, 0, 20};
    const DriveCommand forward = Resolve({Go(10), aside});
    EXPECT_EQ(forward.TargetWaypoint, Vector3(3, 0, 20)); // the later of two equals
    EXPECT_EQ(forward.TargetGear, 1);
    EXPECT_EQ(forward.SteerPercent, DriveCommand::noSteerOverride);

    // The Recovery intents come first, so a rule of "last one wins" would fail here. Steering 0
    // has to count as a real override, distinct from noSteerOverride.
    const DriveCommand back =
        Resolve({DrivingIntent::GearOverride(IntentPriority::Recovery, -1),
                 DrivingIntent::Steer(IntentPriority::Recovery, 0), DrivingIntent::Steer(IntentPriority::Follow, 0.5f),
                 DrivingIntent::GearOverride(IntentPriority::Cruise, 1), Go(10)});
    EXPECT_EQ(back.TargetGear, -1);
    EXPECT_EQ(back.SteerPercent, 0);
}

TEST_F(VehicleCommandArbiterTest, WithoutTargetNobodyDrives) {
    const DriveCommand command = Resolve(
        {DrivingIntent::SpeedCap(IntentPriority::Follow, 5), DrivingIntent::StopAt(IntentPriority::Follow, {}, 1)});
    EXPECT_FALSE(hasCommand);
    EXPECT_EQ(command.StopPosition, Vector3::Zero());
    EXPECT_EQ(command.AccelerationPercent, 0);
}

TEST_F(VehicleCommandArbiterTest, KnowsStopsOfTrafficControl) {
    // Submit alone must raise the flag; no Resolve is needed.
    arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, {}, 1));
    EXPECT_FALSE(arbiter.HasControlStop);
    arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, {}, 1));
    EXPECT_TRUE(arbiter.HasControlStop);
    arbiter.Begin();
    EXPECT_FALSE(arbiter.HasControlStop);
}

} // namespace
} // namespace vehicle
