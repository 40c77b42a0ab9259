/*
 * Checks how GetLeft stretches the metres left on a short road over a much longer ride. The first
 * test gives a Journey its length, then the road and halts through SetRoad, and samples the result
 * along the road. The second covers the case without stretching.
 */
#include "game/world/routes/Journey.h"

#include <gtest/gtest.h>

using world::Journey;

// Between all places of a ride, as they lie apart on its road.
TEST(JourneyTest, KilometresRunDownEvenlyToRealMetresBeforeEachHalt) {
    struct Case {
        const char* name;
        float length, road; // metres
        std::vector<Journey::Halt> halts;
    };
    constexpr auto passed = &Journey::Halt::Passed;
    const Case cases[] = {
        {"a short job", 150'000, 2300, {}},
        {"pumps behind a rest stop", 157'000, 2543, {{1296}, passed(880)}},
        {"pumps close before a rest stop", 143'000, 2341, {passed(1448), {1060}}},
        {"a contract", 507'000, 9342, {passed(8511), passed(6974), passed(5663), {5276}, passed(2938)}},
        {"pumps at both ends", 148'000, 2400, {passed(2380), passed(60)}}};
    for (const Case& ride : cases) {
        SCOPED_TRACE(ride.name);
        Journey journey;
        journey.length = ride.length;
        journey.SetRoad(ride.road, ride.halts);
        EXPECT_NEAR(journey.GetLeft(ride.road), ride.length, 1.0f);
        constexpr float metres = 10.0f;
        const auto getStep = [&](float left) { return journey.GetLeft(left) - journey.GetLeft(left - metres); };
        // The even rate: 150,000 m of ride on 2300 m of road make about 652 m for 10 m driven.
        // Compressed stretches before halts must be made up elsewhere, hence the allowance of 2.5
        // times.
        const float usual = metres * ride.length / ride.road;
        // Starts one step below the full road, because the jump check also samples left + metres.
        for (float left = ride.road - metres; left > metres; left -= metres) {
            EXPECT_GT(getStep(left), 0.99f * metres) << left;
            EXPECT_LT(getStep(left), 2.5f * usual) << "it races at " << left;
            EXPECT_NEAR(getStep(left), getStep(left + metres), 0.6f * usual) << "it jumps at " << left;
        }
        std::vector<Journey::Halt> halts = ride.halts;
        halts.emplace_back(); // where the ride ends
        for (const Journey::Halt& halt : halts) {
            // Stays 5 m inside the stretch where a metre counts as a metre.
            const float inSight = halt.inSight - 5.0f;
            EXPECT_NEAR(journey.GetLeft(halt.left + inSight) - journey.GetLeft(halt.left), inSight, 1.0f) << halt.left;
        }
    }
}

TEST(JourneyTest, EachMetreStandsForItselfUntilTheRoadIsKnownAndWhereItHasNoRoomForMore) {
    Journey journey;
    journey.length = 4200;
    EXPECT_FLOAT_EQ(journey.GetRoad(), 4200);
    EXPECT_FLOAT_EQ(journey.GetLeft(1000), 1000);
    journey.SetRoad(60, {});
    EXPECT_FLOAT_EQ(journey.GetLeft(60), 60);
}
