#include "game/facilities/fuel/RefuelReport.h"

#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/UpkeepEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>

using analytics::AnalyticsManagerWrapper;
using career::PlayerData;

namespace facilities {

static const char* GetPrompt(PetrolBunkUIMode mode) {
    return mode == PetrolBunkUIMode::AdsAndGemsRefill ? "insufficient_cash" : "bunk";
}

// Those who bought it are counted by where and with what.
static void CountPaid(const std::string& action, PetrolBunkUIMode mode) {
    if (action == "paid_cash" || action == "watched_ad") {
        AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(
            {"RefuelGame", "InGame",
             mode == PetrolBunkUIMode::AdsAndGemsRefill ? "RefuelGameOnInsufficient" : "RefuelGameOnBunk",
             action == "watched_ad" ? "Ads" : "Cash"}));
    }
}

static std::string GetTankAmount(const std::string& action, float litres) {
    if (action == "watched_ad" || action == "grace_fuel_added") {
        return engine::Format("{0}L", litres);
    }
    if (action == "dismissed") {
        return "none";
    }
    return litres >= 60.0f ? "full_tank" : litres >= 30.0f ? "half_tank" : "quarter_tank";
}

void RefuelReport::TellShown(PetrolBunkUIMode mode, bool isQuickJob, const FuelChecker& fuel) {
    const auto player = PlayerData::Instance();
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::RefuelPromptShownEventArgs{
        .promptType = GetPrompt(mode),
        .fuelLevelPct = fuel.GetNormalizedFuelRemainingPercent(),
        .cashBalance = player->cash,
        .rideNum = player->noOfTripFinishCount + 1,
        .masterLevel = player->gameLevel,
        .jobType = isQuickJob ? "quick" : "freight",
        .busesOwned = garage::GarageSaveData::Instance()->currentlyOwnedTruckCount});
}

void RefuelReport::TellAction(const std::string& action, float litres, PetrolBunkUIMode mode, int cost,
                              bool isQuickJob) {
    CountPaid(action, mode);
    const auto player = PlayerData::Instance();
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::RefuelActionEventArgs{
        .action = action,
        .tankAmount = GetTankAmount(action, litres),
        .fuelMode = mode == PetrolBunkUIMode::AdsAndGemsRefill ? "emergency" : "normal",
        .promptType = GetPrompt(mode),
        .cost = cost,
        .cashBalance = player->cash,
        .rideNum = player->noOfTripFinishCount + 1,
        .masterLevel = player->gameLevel,
        .jobType = isQuickJob ? "quick" : "freight",
        .busesOwned = garage::GarageSaveData::Instance()->currentlyOwnedTruckCount});
}

} // namespace facilities
