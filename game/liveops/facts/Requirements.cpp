#include "game/liveops/facts/Requirements.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/StableHash.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/AppVersion.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/segments/PlayerSegments.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/services/ads/AdController.h"

#include <algorithm>
#include <cmath>

using career::DailyRewardSaveData;
using career::PlayerData;
using company::HeadQuartersSaveData;
using engine::Device;
using engine::Log;
using engine::StoredSettings;
using engine::WallClock;
using services::AdController;

namespace liveops {

namespace {

using Kind = UserStatKind;

struct Fact {
    std::string_view name;
    bool isSignal;
    FactValue (*read)();
};

FactValue Number(std::optional<std::int64_t> value) { return value ? FactValue(*value) : FactValue(); }
FactValue NotBelowZero(int value) { return value < 0 ? FactValue() : FactValue(std::int64_t{value}); }
FactValue NotEmpty(std::string text) { return text.empty() ? FactValue() : FactValue(std::move(text)); }

template <Kind kind>
FactValue Stat() {
    return Number(PlayerStats::TryGet(kind));
}

template <Kind kind, int days>
FactValue Sum() {
    return PlayerStats::SumLastDays(kind, days);
}

template <Kind kind, int unit> // in seconds
FactValue Since() {
    const auto seconds = PlayerStats::SecondsSince(kind);
    return seconds ? FactValue(static_cast<std::int64_t>(*seconds / unit)) : FactValue();
}

constexpr int minute = 60;
constexpr int hour = 3600;
constexpr int day = 86400;

std::int64_t Get(Kind kind) { return PlayerStats::TryGet(kind).value_or(0); }

double ToDollars(std::int64_t micros) { return static_cast<double>(micros) / 1e6; }

FactValue GetShare(std::int64_t part, std::int64_t whole) { // percent
    return whole < 1 ? FactValue()
                     : FactValue(std::llrint(static_cast<double>(part) * 100.0 / static_cast<double>(whole)));
}

FactValue GetInstallBand() {
    const int days = PlayerData::GetDaysSinceInstallForAnalytics();
    return days < 0 ? FactValue()
                    : FactValue(std::string(days < 1    ? "0"
                                            : days < 7  ? "1-6"
                                            : days < 30 ? "7-29"
                                                        : "30+"));
}

FactValue GetDayOfWeek() { return engine::ToLower(engine::ToText(WallClock::GetNow().GetDayOfWeek())); }

FactValue IsReturning() {
    const int days = PlayerData::GetDaysSinceLastSession();
    return days < 0 ? FactValue() : FactValue(days > 6);
}

FactValue GetHoursSinceLastAd() {
    const auto rewarded = PlayerStats::SecondsSince(Kind::LastRewarded);
    const auto interstitial = PlayerStats::SecondsSince(Kind::LastInterstitial);
    if (!rewarded && !interstitial) {
        return {};
    }
    return static_cast<std::int64_t>(std::min(rewarded.value_or(HUGE_VAL), interstitial.value_or(HUGE_VAL)) / hour);
}

FactValue GetAdValueTier() {
    const auto micros = PlayerStats::TryGet(Kind::AdRevenueMicros);
    if (!micros) {
        return {};
    }
    const double dollars = ToDollars(*micros);
    return std::string(dollars <= 0.0   ? "none"
                       : dollars < 0.5  ? "low"
                       : dollars < 2.0  ? "mid"
                       : dollars < 10.0 ? "high"
                                        : "ad_whale");
}

FactValue GetPlacementName(std::optional<std::int64_t> placement) {
    if (!placement) {
        return {};
    }
    const std::string_view name = engine::ToText(static_cast<services::RewardGiven>(*placement));
    return name.empty() ? std::to_string(*placement) : std::string(name);
}

FactValue GetDaysToFirstRewarded() {
    const std::int64_t first = Get(Kind::FirstRewarded);
    const std::int64_t installed =
        engine::ParseNumber<std::int64_t>(StoredSettings::GetText("zel_install_date_ticks")).value_or(0);
    return first < 1 || installed < 1 || first < installed
               ? FactValue()
               : FactValue((first - installed) / engine::TimeSpan::ticksPerDay);
}

FactValue GetAverageEcpm() { // dollars for a thousand
    const std::int64_t impressions = Get(Kind::AdImpressions);
    const double dollars = ToDollars(Get(Kind::AdRevenueMicros));
    return impressions < 1 ? FactValue()
                           : FactValue(std::nearbyint(dollars / static_cast<double>(impressions) * 1e6) / 1e3);
}

// On how many of the days that he could he has played.
FactValue GetActivityPercent() {
    const auto history = PlayerStats::HistoryDays();
    if (!history) {
        return {};
    }
    const int window = std::min(28, *history + 1);
    const int sinceInstall = PlayerData::GetDaysSinceInstallForAnalytics();
    const bool isNew = sinceInstall >= 0 && window >= sinceInstall + 1;
    const int days = isNew ? sinceInstall + 1 : window;
    return days < (isNew ? 3 : 7)
               ? FactValue()
               : GetShare(std::min(PlayerStats::ActiveDaysLast(Kind::TotalLaunches, days), days), days);
}

FactValue GetUserBucket() {
    const std::string id = Device::GetUniqueId();
    return id.empty() || id == "n/a" ? FactValue() : FactValue(std::int64_t{engine::StableHash(id) % 100});
}

template <int axis>
FactValue GetSegment() {
    return NotEmpty(PlayerSegments::Targetable(PlayerSegments::axes[axis]));
}

const Fact facts[] = {
    {"days_since_install", true, [] { return NotBelowZero(PlayerData::GetDaysSinceInstallForAnalytics()); }},
    {"days_since_install_band", true, GetInstallBand},
    {"session_number", true, []() -> FactValue { return std::int64_t{PlayerData::GetSessionNumber()}; }},
    {"days_since_last_session", true, [] { return NotBelowZero(PlayerData::GetDaysSinceLastSession()); }},
    {"days_played", true, Stat<Kind::DaysPlayed>},
    {"login_streak", true, Stat<Kind::CurrentLoginStreak>},
    {"longest_login_streak", true, Stat<Kind::LongestLoginStreak>},
    {"sessions_in_version", true, []() -> FactValue { return std::int64_t{PlayerData::GetSessionsInVersion()}; }},
    {"app_version", false, []() -> FactValue { return std::string(foundation::appVersion); }},
    {"previous_version", true, [] { return NotEmpty(PlayerData::GetPreviousVersion()); }},
    {"local_hour", false, []() -> FactValue { return std::int64_t{WallClock::GetNow().GetHour()}; }},
    {"day_of_week", false, GetDayOfWeek},
    {"sessions_7d", true, Sum<Kind::TotalLaunches, 7>},
    {"sessions_28d", true, Sum<Kind::TotalLaunches, 28>},
    {"session_velocity", true, [] { return Number(PlayerStats::VelocityPercent(Kind::TotalLaunches)); }},
    {"active_days_7d", true,
     []() -> FactValue { return std::int64_t{PlayerStats::ActiveDaysLast(Kind::TotalLaunches, 7)}; }},
    {"active_days_28d", true,
     []() -> FactValue { return std::int64_t{PlayerStats::ActiveDaysLast(Kind::TotalLaunches, 28)}; }},
    {"usual_play_hour", true, [] { return Number(PlayerStats::UsualPlayHour()); }},
    {"returning_player", true, IsReturning},
    {"lapses_count", true, Stat<Kind::ReturnsAfterLapse>},

    {"master_level", true, []() -> FactValue { return std::int64_t{PlayerData::Instance()->gameLevel}; }},
    {"total_rides_completed", true, Stat<Kind::TotalRidesCompleted>},
    {"player_cash", false, []() -> FactValue { return std::int64_t{PlayerData::Instance()->cash}; }},
    {"hours_since_last_ride", false, Since<Kind::LastRideCompleted, hour>},
    {"total_rides_started", true, Stat<Kind::TotalRidesStarted>},
    {"total_ride_minutes", true, []() -> FactValue { return Get(Kind::TotalRideSeconds) / 60; }},
    {"bus_count", true,
     []() -> FactValue { return std::int64_t(garage::GarageSaveData::Instance()->truckSaveDatas.size()); }},
    {"hq_level", true, []() -> FactValue { return std::int64_t{HeadQuartersSaveData::Instance()->currentLevel}; }},
    {"cities_unlocked", true,
     []() -> FactValue { return std::int64_t{HeadQuartersSaveData::GetBoughtBranchOfficeCount()}; }},
    {"highest_bus_class", true, [] { return NotEmpty(StoredSettings::GetText("zel_highest_bus_class")); }},
    {"onboarding_complete", true, []() -> FactValue { return PlayerData::Instance()->isFirstTutorialFinished; }},
    {"player_gems", false, []() -> FactValue { return std::int64_t{PlayerData::Instance()->gems}; }},
    {"daily_reward_day", false,
     []() -> FactValue { return static_cast<std::int64_t>(DailyRewardSaveData::Instance()->dayToBeClaimed); }},
    {"daily_reward_claimable", false, []() -> FactValue { return DailyRewardSaveData::CanClaim(); }},
    {"review_asked", true, []() -> FactValue { return PlayerData::Instance()->isReviewAsked; }},
    {"rides_7d", true, Sum<Kind::TotalRidesCompleted, 7>},
    {"rides_28d", true, Sum<Kind::TotalRidesCompleted, 28>},
    {"hours_since_level_up", false, Since<Kind::LastLevelUp, hour>},

    {"mins_since_last_interstitial", false, Since<Kind::LastInterstitial, minute>},
    {"hours_since_last_rewarded", false, Since<Kind::LastRewarded, hour>},
    {"total_rewarded_ads", true, Stat<Kind::TotalRewardedAds>},
    {"total_interstitials", true, Stat<Kind::TotalInterstitials>},
    {"total_forced_rewarded_ads", true, Stat<Kind::TotalForcedRewardedAds>},
    {"hours_since_last_ad", false, GetHoursSinceLastAd},
    {"interstitial_ready", false, []() -> FactValue { return AdController::Instance()->hasAds; }},
    {"rewarded_ready", false, []() -> FactValue { return AdController::Instance()->hasAds; }},
    {"rewarded_ads_7d", false, Sum<Kind::TotalRewardedAds, 7>},
    {"interstitials_7d", false, Sum<Kind::TotalInterstitials, 7>},
    {"rewarded_completion_rate", true,
     [] {
         const std::int64_t started = Get(Kind::RewardedStarted);
         return GetShare(std::min(Get(Kind::TotalRewardedAds), started), started);
     }},
    {"rewarded_skips_7d", false, Sum<Kind::RewardedSkipped, 7>},
    {"ad_revenue_7d", true,
     []() -> FactValue { return ToDollars(PlayerStats::SumLastDays(Kind::AdRevenueMicros, 7)); }},
    {"ad_revenue_28d", true,
     []() -> FactValue { return ToDollars(PlayerStats::SumLastDays(Kind::AdRevenueMicros, 28)); }},
    {"ad_revenue_lifetime", true, []() -> FactValue { return ToDollars(Get(Kind::AdRevenueMicros)); }},
    {"ad_value_tier", true, GetAdValueTier},
    {"ad_clicks_28d", true, Sum<Kind::AdClicks, 28>},
    {"ad_no_fills_7d", true, Sum<Kind::AdNoFills, 7>},
    {"ads_this_session", false,
     []() -> FactValue {
         return std::int64_t{PlayerStats::GetSessionInterstitials() + PlayerStats::GetSessionRewarded()};
     }},
    {"interstitials_this_session", false,
     []() -> FactValue { return std::int64_t{PlayerStats::GetSessionInterstitials()}; }},
    {"rewarded_this_session", false, []() -> FactValue { return std::int64_t{PlayerStats::GetSessionRewarded()}; }},
    {"session_minutes", false, []() -> FactValue { return std::int64_t{PlayerStats::GetSessionMinutes()}; }},
    {"favorite_rewarded_placement", true, [] { return GetPlacementName(PlayerStats::FavoriteRewardedPlacement()); }},
    {"rewarded_placements_used", true,
     []() -> FactValue { return std::int64_t{PlayerStats::RewardedPlacementsUsed()}; }},
    {"last_rewarded_placement", false,
     [] { return GetPlacementName(PlayerStats::TryGet(Kind::LastRewardedPlacement)); }},
    {"days_to_first_rewarded", true, GetDaysToFirstRewarded},
    {"rewarded_today", false, Sum<Kind::TotalRewardedAds, 1>},
    {"interstitials_today", false, Sum<Kind::TotalInterstitials, 1>},
    {"avg_ad_ecpm", true, GetAverageEcpm},
    {"rewarded_revenue_share", true,
     [] { return GetShare(Get(Kind::AdRevenueRewardedMicros), Get(Kind::AdRevenueMicros)); }},

    {"lifecycle_stage", true, GetSegment<0>},
    {"engagement_tier", true, GetSegment<1>},
    {"monetization_segment", true, GetSegment<2>},
    {"risk_state", true, GetSegment<3>},
    {"segment_holdout", true, []() -> FactValue { return PlayerSegments::IsHoldout(); }},
    {"activity_pct", true, GetActivityPercent},
    {"stats_history_days", false, [] { return Number(PlayerStats::HistoryDays()); }},
    {"days_since_return", true, Since<Kind::LastReturnAfterLapse, day>},

    {"device_tier", true, [] { return NotEmpty(StoredSettings::GetText("zel_device_tier")); }},
    {"platform", false, []() -> FactValue { return std::string("other"); }}, // no phone
    {"corvane_games_installed", true, [] { return FactValue(); }},           // nobody can ask for that here
    {"device_model", true, [] { return NotEmpty(Device::Get().model); }},
    {"device_memory_mb", true,
     [] { return NotBelowZero(Device::Get().memoryMegabytes < 1 ? -1 : Device::Get().memoryMegabytes); }},
    {"android_api_level", true, []() -> FactValue { return {}; }},
    {"user_bucket", false, GetUserBucket},
    {"random_percent", false, []() -> FactValue { return std::int64_t{engine::Random::Shared().Range(0, 100)}; }},
};

} // namespace

std::optional<FactValue> Requirements::Read(const std::string& name) {
    const Fact* found = std::ranges::find(facts, std::string_view(name), &Fact::name);
    return found == std::end(facts) ? std::nullopt : std::optional(found->read());
}

std::vector<std::string> Requirements::GetNames() {
    std::vector<std::string> names;
    for (const Fact& fact : facts) {
        names.emplace_back(fact.name);
    }
    return names;
}

std::map<std::string, FactValue> Requirements::CustomSignals() {
    std::map<std::string, FactValue> signals;
    for (const Fact& fact : facts) {
        try {
            const FactValue value = fact.isSignal ? fact.read() : FactValue();
            if (std::holds_alternative<bool>(value)) {
                signals[std::string(fact.name)] = Show(value);
            } else if (!std::holds_alternative<std::monostate>(value)) {
                signals[std::string(fact.name)] = value;
            }
        } catch (...) {
            Log::Warning("[Requirements] " + std::string(fact.name) + ": " + Log::GetReason(std::current_exception()));
        }
    }
    return signals;
}

std::string Requirements::Show(const FactValue& value) {
    struct Printer {
        std::string operator()(std::monostate) const { return "unknown"; }
        std::string operator()(std::int64_t number) const { return std::to_string(number); }
        std::string operator()(double number) const { return engine::Format("{0}", number); }
        std::string operator()(const std::string& text) const { return text; }
        std::string operator()(bool flag) const { return flag ? "true" : "false"; }
    };
    return std::visit(Printer(), value);
}

void Requirements::AddConsoleCommands() {
    engine::Console::Add("facts.show", "what rules know about the player", [](const std::vector<std::string>&) {
        std::string text;
        for (const Fact& fact : facts) {
            text += std::string(fact.name) + " = " + Show(fact.read()) + "\n";
        }
        return text + "segments = " + PlayerSegments::AnalyticsCompact();
    });
}

std::optional<FactValue> RequirementFacts::TryGetValue(const std::string& name) {
    const auto known = _values.find(name);
    if (known != _values.end()) {
        return known->second;
    }
    const std::optional<FactValue> value = Requirements::Read(name);
    if (value) {
        _values[name] = *value;
    }
    return value;
}

} // namespace liveops
