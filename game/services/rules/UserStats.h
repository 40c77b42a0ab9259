#pragma once
// UserStats: the numbers of what is counted about a player, in the tables of StatTable.h. They are stored: none may
// ever get another meaning.

#include "engine/core/Enum.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <utility>

namespace services {

GAME_ENUM(UserStatKind, std::int32_t,
          // Counts
          TotalRidesCompleted = 1, TotalRewardedAds = 4, TotalForcedRewardedAds = 5, TotalInterstitials = 6,
          DaysPlayed = 7, CurrentLoginStreak = 8, LongestLoginStreak = 9, TotalRidesStarted = 10, TotalRideSeconds = 11,
          TotalLaunches = 12, ReturnsAfterLapse = 13, LongestLapseDays = 14, RewardedStarted = 16, RewardedSkipped = 17,
          AdImpressions = 18, AdRevenueMicros = 19, AdRevenueRewardedMicros = 20, AdRevenueInterstitialMicros = 21,
          AdClicks = 22, AdNoFills = 23,
          // Moments in ticks, and days since the year 1
          LastRideCompleted = 100, LastRewarded = 102, LastInterstitial = 103, LastPlayedDay = 104, LastLevelUp = 105,
          FirstRewarded = 107, StatsStartedDay = 108, LastReturnAfterLapse = 109,
          // The rest
          LastRewardedPlacement = 201, LaunchesAtHourBase = 300, RewardedAtPlacementBase = 600)

struct UserStats {
    static constexpr int placementCount = 100;

    // Those that are also counted by day.
    static constexpr std::array Daily = {
        UserStatKind::TotalRidesCompleted, UserStatKind::TotalRewardedAds, UserStatKind::TotalInterstitials,
        UserStatKind::TotalLaunches,       UserStatKind::RewardedSkipped,  UserStatKind::AdImpressions,
        UserStatKind::AdRevenueMicros,     UserStatKind::AdClicks,         UserStatKind::AdNoFills};
    // Of two machines, the smaller one counts.
    static constexpr std::array<std::int32_t, 2> MinMerged = {107, 108};
    // The placement comes with the time of its advertisement.
    static constexpr std::array<std::pair<std::int32_t, std::int32_t>, 1> Followers = {{{201, 102}}};

    static constexpr bool IsDaily(UserStatKind kind) { return std::ranges::find(Daily, kind) != Daily.end(); }
    static constexpr std::int32_t LaunchesAtHour(int hour) { return 300 + hour; }
    static constexpr std::int32_t RewardedAtPlacement(int placement) { return 600 + placement; }
};

} // namespace services
