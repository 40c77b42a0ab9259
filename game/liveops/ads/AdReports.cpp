/*
 * Turns what the ad controller reports into player statistics and analytics events. Listen
 * subscribes Handle, which sends each report by its moment to the matching branch; most branches
 * log one event, and some also update PlayerStats. Repeated reports of missing advertisements are
 * thinned out before logging. The controller also gets a callback from here that asks
 * InterstitialGate for a reason to hold an advertisement back.
 */
#include "game/liveops/ads/AdReports.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/AdEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/liveops/rules/LiveOpsRules.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/services/ads/AdController.h"

#include <map>
#include <string>

using analytics::AnalyticsManagerWrapper;
using career::PlayerData;
using engine::StoredSettings;
using services::AdMoment;
using services::AdReport;
using services::RewardGiven;

namespace liveops {

namespace {

constexpr double noFillPause = 30.0; // seconds in which a missing advertisement is reported once for each place

std::string GetName(RewardGiven placement) { return std::string(engine::ToText(placement)); }

std::string GetContext(RewardGiven placement) {
    // Both refuelling placements share one name, so they can't be told apart by it. Placements not
    // listed fall back to their enum name in snake case, which means that renaming such an enum
    // value changes what is reported.
    static const std::map<RewardGiven, std::string> names = {
        {RewardGiven::DoubleCashEndScreen, "double_cash"},
        {RewardGiven::AdReFuel, "ads_fuel"},
        {RewardGiven::AdRefuel2, "ads_fuel"},
        {RewardGiven::EmployeeHire, "ads_hire_driver"},
        {RewardGiven::DoubleSkillPointEndScreen, "end_screen_reward"}};
    const auto name = names.find(placement);
    return name == names.end() ? foundation::CommonExtension::ToSnakeCase(GetName(placement)) : name->second;
}

template <class Event>
void Log(Event event) {
    AnalyticsManagerWrapper::GetInstance().LogEvent(event);
}

// What the player did with an offer.
template <class Event>
void LogAnswer(const AdReport& report) {
    // Any event type used here must have all these fields, declared in this order, as designated
    // initialisers require. The ride number is one above the finished trips: after 4 finished
    // rides, 5 is reported.
    Log(Event{.placement = GetName(report.placement),
              .masterLevel = PlayerData::Instance()->gameLevel,
              .rideNum = PlayerData::Instance()->noOfTripFinishCount + 1,
              .forced = false,
              .routeType = report.routeType,
              .jobId = report.jobId,
              .gameMode = report.gameMode});
}

std::string GetFormat(const AdReport& report) { return report.isInterstitial ? "interstitial" : "rewarded_video"; }

void HandleDisplayed(const AdReport& report) {
    // Only interstitials add to the stored count below. A rewarded video counts as started here
    // and as watched or skipped when its later report comes.
    if (report.isInterstitial) {
        PlayerStats::RecordInterstitialShown();
        const char* count = "zel_cumul_interstitial_count";
        StoredSettings::SetInt(count, StoredSettings::GetInt(count) + 1);
    } else {
        PlayerStats::RecordRewardedStarted();
    }
    PlayerStats::RecordAdImpression(GetFormat(report), 0.0);
    Log(analytics::AdImpressionEventArgs{.adNetwork = "house",
                                         .adFormat = GetFormat(report),
                                         .adPlacement = GetName(report.placement),
                                         .precision = "exact",
                                         .masterLevel = PlayerData::Instance()->gameLevel,
                                         .routeType = report.routeType,
                                         .jobId = report.jobId,
                                         .gameMode = report.gameMode});
}

void HandleNoFill(const AdReport& report) {
    // Static, so the times last from one report to the next while the program runs, but not beyond
    // it.
    static std::map<std::string, double> lastTimes; // real seconds, by format and place
    // Counted before the pause is checked, so the statistics include the reports that are not
    // logged.
    PlayerStats::RecordAdNoFill();
    const std::string type = report.isInterstitial ? "interstitial" : "rewarded";
    const double now = engine::Time::GetRealNow();
    // try_emplace stores the time only if the key is new; otherwise it leaves the old time and
    // returns its entry. Since the format is part of the key, an interstitial and a rewarded video
    // at the same place have separate pauses.
    const auto [last, isFirst] = lastTimes.try_emplace(type + "|" + GetName(report.placement), now);
    // For reports at 100, 120 and 131 seconds, the first is logged, the second is dropped after 20
    // seconds, and the third is logged after 31. A dropped report returns before the time is
    // updated, so a steady stream can't put off the next event forever. If the clock reads earlier
    // than the stored time, the report is logged and the pause starts anew.
    if (!isFirst && now >= last->second && now - last->second < noFillPause) {
        return;
    }
    last->second = now;
    Log(analytics::AdNoFillEventArgs{.adType = type, .adContext = GetContext(report.placement)});
}

void Handle(const AdReport& report) {
    switch (report.moment) {
    case AdMoment::Displayed:
        return HandleDisplayed(report);
    case AdMoment::Rewarded:
        // The statistics take the placement as its enum number, while the events use its name, so
        // reordering the enum would change the meaning of the numbers.
        PlayerStats::RecordRewardedWatched(false, static_cast<int>(report.placement));
        return LogAnswer<analytics::AdRewardClaimedEventArgs>(report);
    case AdMoment::Skipped:
        PlayerStats::RecordRewardedSkipped();
        return LogAnswer<analytics::AdDeclinedEventArgs>(report);
    case AdMoment::Closed:
        // An advertisement counts as completed only if the reason for closing is exactly
        // "callback"; any other reason is still passed on as the close path.
        return Log(analytics::AdClosedEventArgs{.durationSec = report.seconds,
                                                .adFormat = GetFormat(report),
                                                .adPlacement = GetName(report.placement),
                                                .completed = report.reason == "callback",
                                                .closePath = report.reason});
    case AdMoment::NoFill:
        return HandleNoFill(report);
    case AdMoment::HeldBack:
        // The reason is passed on just as it stands in the report.
        return Log(analytics::InterstitialSuppressedEventArgs{.placement = GetName(report.placement),
                                                              .reason = report.reason});
    }
}

} // namespace

void AdReports::Listen() {
    // The static token makes the subscription happen once, however often Listen is called; a
    // second listener would count and log every report twice.
    [[maybe_unused]] static const engine::Token listener = services::AdController::OnReport.Add(&Handle);
    // The gate is asked by the placement's enum name, not by the snake-case name used for missing
    // advertisements, so its rules must go by the former.
    services::AdController::askWhyHeldBack = [](RewardGiven placement) {
        return InterstitialGate::GetReasonToSuppress(GetName(placement));
    };
}

} // namespace liveops
