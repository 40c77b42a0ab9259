#pragma once
// PlayerStats: counts what the player does, and tells what he is like by it: how often he plays, at which hour, and
// what advertisements he watches. Each count is saved at once, in PlayerStatsData.
//
//   PlayerStats::RecordRideStarted();
//   if (PlayerStats::SumLastDays(UserStatKind::TotalLaunches, 7) > 3) ...

#include "game/services/rules/UserStats.h"

#include <optional>
#include <string>

namespace liveops {

using services::UserStatKind;

class PlayerStats {
public:
    static void ResetStatics(); // the counts of this start
    // Listens to the advertisements.
    static void Listen();

    // --- What happens ---

    static void RecordSessionStart(); // counts once a start
    static void RecordRideStarted();
    static void RecordRideCompleted(float rideSeconds);
    static void RecordLevelUp();
    static void RecordRewardedStarted();
    static void RecordRewardedWatched(bool forced, int placement);
    static void RecordRewardedSkipped();
    static void RecordInterstitialShown();
    static void RecordAdImpression(const std::string& format, double revenueUsd);
    static void RecordAdNoFill();

    // --- What follows. None where nothing is known ---

    static std::optional<std::int64_t> TryGet(UserStatKind kind);
    static std::optional<double> SecondsSince(UserStatKind kind);
    static std::int64_t SumLastDays(UserStatKind kind, int days); // today is one of them
    static int ActiveDaysLast(UserStatKind kind, int days);
    static std::optional<int> VelocityPercent(UserStatKind kind); // of the last week, against those before it
    static std::optional<int> HistoryDays();
    static std::optional<int> UsualPlayHour();
    static std::optional<int> FavoriteRewardedPlacement();
    static int RewardedPlacementsUsed();

    static int GetSessionInterstitials() { return _sessionInterstitials; }
    static int GetSessionRewarded() { return _sessionRewarded; }
    static int GetSessionMinutes();

private:
    static inline int _sessionInterstitials = 0;
    static inline int _sessionRewarded = 0;
    static inline bool _isSessionRecorded = false;
};

} // namespace liveops
