/*
 * Keeps the player's lifetime and daily counts in the saved record and answers questions from
 * them. The Record methods go through Write, which opens the Tables, applies the change and saves;
 * the questions open Tables of their own and read. Whichever comes first seeds the tables from the
 * older counters. The counts of the current session live in static fields instead and start again
 * with ResetStatics.
 */
#include "game/liveops/stats/PlayerStats.h"

#include "engine/core/DateTime.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/services/rules/StatTable.h"

#include <algorithm>
#include <cmath>

using career::PlayerData;
using career::PlayerStatsData;
using engine::StoredSettings;
using engine::TimeSpan;
using engine::WallClock;
using services::DailyTable;
using services::StatTable;
using services::UserStats;

namespace liveops {

namespace {

// Measured between day numbers: whoever played on day 100 and comes back on day 107 has lapsed, on
// day 106 he hasn't.
constexpr int daysOfALapse = 7;

// Whole days in UTC, so a new day begins at midnight UTC, wherever the player is.
std::int32_t GetToday() { return static_cast<std::int32_t>(WallClock::GetUtcNow().ticks / TimeSpan::ticksPerDay); }

std::int32_t ToId(UserStatKind kind) { return static_cast<std::int32_t>(kind); }

// The player's record with both tables, seeded by what older versions have counted.
struct Tables {
    Tables() : record(*PlayerStatsData::Instance()) {
        // The start day doubles as the mark that seeding is done; Seed sets it.
        if (!stats.TryGet(ToId(UserStatKind::StatsStartedDay))) {
            Seed();
        }
    }

    void Count(UserStatKind kind, std::int64_t by = 1) {
        stats.Add(ToId(kind), by);
        // Kinds that aren't daily get no entry per day here, so SumLastDays and ActiveDaysLast are
        // of use for daily kinds alone.
        if (UserStats::IsDaily(kind)) {
            days.Add(ToId(kind), GetToday(), by);
        }
    }

    void StampNow(UserStatKind kind) { stats.Set(ToId(kind), WallClock::GetUtcNow().ticks); }

    // Must stay declared before the two tables: members are initialized in this order, and both
    // tables are built from the record.
    PlayerStatsData& record;
    StatTable stats{record.statIds, record.statValues};
    DailyTable days{record.dailyIds, record.dailyDays, record.dailyValues};

private:
    void Seed() {
        const auto player = PlayerData::Instance();
        // Negative old counts become 0, and SetMax never lowers a count that is already there.
        // Rides started and completed both begin with the number of finished trips, so that the
        // completed ones don't outnumber the started ones from the outset.
        const auto set = [this](UserStatKind kind, int value) { stats.SetMax(ToId(kind), std::max(value, 0)); };
        set(UserStatKind::TotalRidesCompleted, player->noOfTripFinishCount);
        set(UserStatKind::TotalRidesStarted, player->noOfTripFinishCount);
        set(UserStatKind::TotalRewardedAds, player->lifeTimeAdWatched);
        set(UserStatKind::RewardedStarted, player->lifeTimeAdWatched);
        set(UserStatKind::TotalForcedRewardedAds, StoredSettings::GetInt("zel_cumul_forced_rewarded_count"));
        set(UserStatKind::TotalInterstitials, StoredSettings::GetInt("zel_cumul_interstitial_count"));
        stats.Set(ToId(UserStatKind::StatsStartedDay), GetToday());
        // Saves by itself, because a mere question can be what opens the tables first, and that
        // doesn't go through Write.
        PlayerStatsData::Save();
    }
};

// Saves once for each change, however many counters it touches. What belongs together should
// therefore go into one call.
template <class Change>
void Write(const Change& change) {
    Tables tables;
    change(tables);
    PlayerStatsData::Save();
}

void CountDayPlayed(Tables& tables) {
    StatTable& stats = tables.stats;
    const std::int32_t today = GetToday();
    const std::int64_t last = stats.Get(ToId(UserStatKind::LastPlayedDay));
    // Further starts on the same day change neither the days played nor the streak.
    if (last == today) {
        return;
    }
    std::int64_t streak = 1;
    if (last > 0 && today > last) { // else it is the first day, or the clock was set back
        // Playing on two days in a row gives 1, not 0. With a streak of 4 and a last day of 100,
        // day 101 makes the streak 5; day 108 gives a pause of 8, counts as a return and starts
        // the streak at 1.
        const std::int64_t pause = today - last;
        stats.SetMax(ToId(UserStatKind::LongestLapseDays), pause);
        if (pause >= daysOfALapse) {
            stats.Add(ToId(UserStatKind::ReturnsAfterLapse), 1);
            tables.StampNow(UserStatKind::LastReturnAfterLapse);
        }
        streak = pause == 1 ? stats.Get(ToId(UserStatKind::CurrentLoginStreak)) + 1 : 1;
    }
    stats.Add(ToId(UserStatKind::DaysPlayed), 1);
    stats.Set(ToId(UserStatKind::CurrentLoginStreak), streak);
    stats.SetMax(ToId(UserStatKind::LongestLoginStreak), streak);
    // Set even when the clock went back: after day 100, day 98 counts as a day played and becomes
    // the last one, with a streak of 1.
    stats.Set(ToId(UserStatKind::LastPlayedDay), today);
}

// Of `count` counters in a row, the first one that is highest; none when all are empty.
template <class GetId>
std::optional<int> FindHighest(int count, GetId getId) {
    const Tables tables;
    std::optional<int> best;
    std::int64_t highest = 0;
    for (int i = 0; i < count; ++i) {
        // Starting from 0 and asking for more than the highest leaves out empty counters and lets
        // the earlier one win a tie: 0, 3, 5, 5 gives 2.
        if (const std::int64_t value = tables.stats.Get(getId(i)); value > highest) {
            highest = value;
            best = i;
        }
    }
    return best;
}

} // namespace

// Forgets the session and leaves the saved counts alone. Without clearing the flag,
// RecordSessionStart would count nothing in the next session.
void PlayerStats::ResetStatics() {
    _sessionInterstitials = 0;
    _sessionRewarded = 0;
    _isSessionRecorded = false;
}

void PlayerStats::RecordSessionStart() {
    if (std::exchange(_isSessionRecorded, true)) {
        return;
    }
    Write([](Tables& tables) {
        tables.Count(UserStatKind::TotalLaunches);
        // The hour comes from GetNow and not from the UTC clock that the day numbers use.
        // UsualPlayHour looks for the highest of these 24 counters.
        tables.stats.Add(UserStats::LaunchesAtHour(WallClock::GetNow().GetHour()), 1);
        CountDayPlayed(tables);
    });
}

void PlayerStats::RecordRideStarted() {
    Write([](Tables& tables) { tables.Count(UserStatKind::TotalRidesStarted); });
}

void PlayerStats::RecordRideCompleted(float rideSeconds) {
    Write([rideSeconds](Tables& tables) {
        tables.Count(UserStatKind::TotalRidesCompleted);
        // Also false for NaN. The ride itself has been counted by then, so a missing duration
        // costs just the seconds. The cap keeps an infinite or huge value within what the cast can
        // hold; 59.9 seconds count as 59.
        if (rideSeconds > 0.0f) {
            tables.Count(UserStatKind::TotalRideSeconds, static_cast<std::int64_t>(std::min(rideSeconds, 1e6f)));
        }
        tables.StampNow(UserStatKind::LastRideCompleted);
    });
}

void PlayerStats::RecordLevelUp() {
    Write([](Tables& tables) { tables.StampNow(UserStatKind::LastLevelUp); });
}

void PlayerStats::RecordRewardedStarted() {
    Write([](Tables& tables) { tables.Count(UserStatKind::RewardedStarted); });
}

void PlayerStats::RecordRewardedWatched(bool forced, int placement) {
    ++_sessionRewarded;
    Write([=](Tables& tables) {
        tables.Count(UserStatKind::TotalRewardedAds);
        if (forced) {
            tables.Count(UserStatKind::TotalForcedRewardedAds);
        }
        // An advertisement with an unknown placement still counts in the totals, but touches none
        // of the counters per placement.
        if (placement >= 0 && placement < UserStats::placementCount) {
            tables.stats.Add(UserStats::RewardedAtPlacement(placement), 1);
            tables.stats.Set(ToId(UserStatKind::LastRewardedPlacement), placement);
        }
        // Stamped at the first advertisement and then kept, unlike LastRewarded below.
        if (tables.stats.Get(ToId(UserStatKind::FirstRewarded)) < 1) {
            tables.StampNow(UserStatKind::FirstRewarded);
        }
        tables.StampNow(UserStatKind::LastRewarded);
    });
}

void PlayerStats::RecordRewardedSkipped() {
    Write([](Tables& tables) { tables.Count(UserStatKind::RewardedSkipped); });
}

void PlayerStats::RecordInterstitialShown() {
    ++_sessionInterstitials;
    Write([](Tables& tables) {
        tables.Count(UserStatKind::TotalInterstitials);
        tables.StampNow(UserStatKind::LastInterstitial);
    });
}

void PlayerStats::RecordAdImpression(const std::string& format, double revenueUsd) {
    const bool isPaid = std::isfinite(revenueUsd) && revenueUsd > 0.0;
    // Revenue is added up in whole millionths of a dollar, so that many tiny amounts don't gather
    // rounding errors: 0.0123456 becomes 12346. What is negative, infinite or NaN becomes 0, and
    // the cap of a million dollars keeps the product far inside 64 bits.
    const auto micros = static_cast<std::int64_t>(isPaid ? std::nearbyint(std::min(revenueUsd, 1e6) * 1e6) : 0.0);
    Write([&](Tables& tables) {
        tables.Count(UserStatKind::AdImpressions);
        // The impression counts even when it paid nothing or less than rounds to one millionth.
        if (micros <= 0) {
            return;
        }
        tables.Count(UserStatKind::AdRevenueMicros, micros);
        // Other formats go into the total alone, so the total can exceed the sum of the two.
        if (format == "interstitial") {
            tables.Count(UserStatKind::AdRevenueInterstitialMicros, micros);
        } else if (format == "rewarded_video" || format == "rewarded_interstitial") {
            tables.Count(UserStatKind::AdRevenueRewardedMicros, micros);
        }
    });
}

void PlayerStats::RecordAdNoFill() {
    Write([](Tables& tables) { tables.Count(UserStatKind::AdNoFills); });
}

std::optional<std::int64_t> PlayerStats::TryGet(UserStatKind kind) { return Tables().stats.TryGet(ToId(kind)); }

// None when the stamp is missing, and also when it lies in the future because the clock was set
// back.
std::optional<double> PlayerStats::SecondsSince(UserStatKind kind) {
    const std::int64_t ticks = TryGet(kind).value_or(0);
    const std::int64_t passed = WallClock::GetUtcNow().ticks - ticks;
    return ticks < 1 || passed < 0 ? std::nullopt : std::optional(TimeSpan{passed}.GetTotalSeconds());
}

std::int64_t PlayerStats::SumLastDays(UserStatKind kind, int days) {
    // Both ends belong to the range: 7 days on day 100 are days 94 to 100.
    return Tables().days.Sum(ToId(kind), GetToday() - days + 1, GetToday());
}

int PlayerStats::ActiveDaysLast(UserStatKind kind, int days) {
    return Tables().days.CountActiveDays(ToId(kind), GetToday() - days + 1, GetToday());
}

std::optional<int> PlayerStats::VelocityPercent(UserStatKind kind) {
    const Tables tables;
    const std::int64_t firstDay = tables.stats.Get(ToId(UserStatKind::StatsStartedDay));
    // The first day goes along because Seed fills the lifetime counters but no daily ones: the
    // history by days begins there, not with the player's first ride.
    return tables.days.GetVelocityPercent(ToId(kind), GetToday(), static_cast<std::int32_t>(firstDay));
}

std::optional<int> PlayerStats::HistoryDays() {
    const std::int64_t firstDay = TryGet(UserStatKind::StatsStartedDay).value_or(0);
    // On the first day this is 0, not none. A clock set back before that day gives 0 as well.
    return firstDay > 0 ? std::optional(std::max(0, GetToday() - static_cast<std::int32_t>(firstDay))) : std::nullopt;
}

std::optional<int> PlayerStats::UsualPlayHour() { return FindHighest(24, &UserStats::LaunchesAtHour); }

std::optional<int> PlayerStats::FavoriteRewardedPlacement() {
    return FindHighest(UserStats::placementCount, &UserStats::RewardedAtPlacement);
}

int PlayerStats::RewardedPlacementsUsed() {
    const Tables tables;
    int count = 0;
    for (int i = 0; i < UserStats::placementCount; ++i) {
        count += tables.stats.Get(UserStats::RewardedAtPlacement(i)) > 0;
    }
    return count;
}

// Whole minutes, rounded down: 119 seconds are 1. This follows the engine's clock, so ResetStatics
// doesn't restart it.
int PlayerStats::GetSessionMinutes() { return static_cast<int>(engine::Time::GetRealNow() / 60.0); }

} // namespace liveops
