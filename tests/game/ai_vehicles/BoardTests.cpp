// What drivers know of each other.

#include "game/ai_vehicles/boards/DeadlockRegistry.h"

#include <gtest/gtest.h>

namespace ai_vehicles {
namespace {

constexpr VehicleId a{3}, b{7}, c{9};

struct Boards : testing::Test {
    // The boards keep their entries in statics, which outlive a test, so each test starts by
    // emptying them.
    Boards() {
        VehicleIntentBoard::ResetStatics();
        DeadlockRegistry::ResetStatics();
    }
};

TEST_F(Boards, IntentsStayWithTheirVehicleWhenOthersGo) {
    for (const VehicleId id : {a, b, c}) {
        VehicleIntentBoard::Publish(id, {.Speed = static_cast<float>(id)});
    }
    // A second intent replaces the first: c is found with 90 below, no longer with 9.
    VehicleIntentBoard::Publish(c, {.Speed = 90});
    VehicleIntentBoard::Publish(VehicleId::None, {.Speed = 1});
    VehicleIntentBoard::Remove(a);
    VehicleIntent intent;
    EXPECT_FALSE(VehicleIntentBoard::TryGetIntent(a, intent));
    EXPECT_FALSE(VehicleIntentBoard::TryGetIntent(VehicleId::None, intent));
    EXPECT_TRUE(VehicleIntentBoard::TryGetIntent(c, intent));
    EXPECT_EQ(intent.Speed, 90);
    VehicleIntentBoard::Remove(c);
    EXPECT_TRUE(VehicleIntentBoard::TryGetIntent(b, intent));
    EXPECT_EQ(intent.Speed, 7);
}

TEST_F(Boards, AContestIsForgottenWhenNeitherMindsIt) {
    // Given as b, a here and as a, b later, it is the same contest: the lower id, 3, becomes LowId
    // whatever the order.
    DeadlockContest& contest = DeadlockRegistry::Touch(b, a, 10);
    EXPECT_EQ(contest.LowId, a);
    contest.State = ContestState::Resolved;
    // Only a has published a place: 10 m away on the ground from the point asked about, and 50 m
    // above it. Radius 12 finds it and 9 doesn't, so height is left out.
    VehicleIntentBoard::Publish(a, {.Position = {0, 50, 0}});
    EXPECT_TRUE(DeadlockRegistry::AnyContestNear({10, 0, 0}, 12, c, 11));
    EXPECT_FALSE(DeadlockRegistry::AnyContestNear({10, 0, 0}, 9, c, 11));
    EXPECT_FALSE(DeadlockRegistry::AnyContestNear({10, 0, 0}, 12, b, 11)); // his own
    // 1.9 s after the last touch the contest is still the resolved one. The next touch comes 2.1 s
    // after this one and starts afresh.
    EXPECT_EQ(DeadlockRegistry::Touch(a, b, 11.9).State, ContestState::Resolved);
    const DeadlockContest& fresh = DeadlockRegistry::Touch(a, b, 14);
    EXPECT_EQ(fresh.State, ContestState::Forming);
    EXPECT_EQ(fresh.FormedAt, 14);
}

TEST_F(Boards, RequestsForRoomExpire) {
    HelpRequest request;
    DeadlockRegistry::PostNeedRoom(a, b, 0, 4);
    EXPECT_FALSE(DeadlockRegistry::HasHelpRequest(a, 4));
    DeadlockRegistry::PostNeedRoom(a, b, 3, 4);
    EXPECT_TRUE(DeadlockRegistry::HasHelpRequest(a, 5.9));
    // At 6 itself the request is already gone. Asking with this later time must not delete it, for
    // it is still taken at 5 below, and only once.
    EXPECT_FALSE(DeadlockRegistry::HasHelpRequest(a, 6));
    EXPECT_TRUE(DeadlockRegistry::TryConsumeHelpRequest(a, 5, request));
    EXPECT_EQ(request.FromId, b);
    EXPECT_FALSE(DeadlockRegistry::TryConsumeHelpRequest(a, 5, request));
}

TEST_F(Boards, WhoHasRoomBehindBacksUp) {
    const VehicleIntent isFree{}, isBlocked{.RearBlocked = true}, hasTrailer{.HasTrailer = true};
    EXPECT_EQ(DeadlockNegotiator::YieldFitness(isFree), 13);
    EXPECT_EQ(DeadlockNegotiator::YieldFitness({.RearBlocked = true, .HasTrailer = true, .QueueBehind = 5}), 0);
    // A blocked rear weighs more than a trailer, so b backs up. Between equals it is the lower id,
    // in whichever order they are given.
    EXPECT_EQ(DeadlockNegotiator::ResolveYielderId(a, isBlocked, b, hasTrailer), b);
    EXPECT_EQ(DeadlockNegotiator::ResolveYielderId(b, isFree, a, isFree), a);
    EXPECT_FALSE(DeadlockNegotiator::ShouldYield(true, false, true));
    EXPECT_TRUE(DeadlockNegotiator::ShouldYield(false, true, true));
}

} // namespace
} // namespace ai_vehicles
