/*
 * Turns a wash offer and its outcome into one analytics event each. Both give dirt as a whole
 * percentage, mark a bus that is not owned as rideOnly and number the ride from the player's
 * finished trips. No state is kept here: the player's data is read at the moment of the call.
 */
#include "game/facilities/wash/WashAnalytics.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/UpkeepEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/BusConditionAnalytics.h"

#include <cmath>

using career::PlayerData;

namespace facilities {

static int ToPercent(float dirt) { return static_cast<int>(std::nearbyint(dirt * 100.0f)); }

void WashAnalytics::LogPromptShown(float dirt, int cashCost, bool isAdOffered, bool isOwned) {
    const auto player = PlayerData::Instance();
    // Cash is short only when the price exceeds the balance, so 3000 against 3000 is enough. With
    // 4 trips finished, the ride is number 5.
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::WashPromptShownEventArgs{.dirtPct = ToPercent(dirt),
                                            .cashCost = cashCost,
                                            .cashBalance = player->cash,
                                            .cashShort = cashCost > player->cash,
                                            .adOffered = isAdOffered,
                                            .rideOnly = !isOwned,
                                            .rideNum = player->noOfTripFinishCount + 1});
}

void WashAnalytics::LogAction(const std::string& outcome, const std::string& method, int cost, float dirt,
                              bool isOwned) {
    // Two fields hang on the exact text of outcome and method, so a caller's changed spelling
    // would alter them without an error.
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::WashActionEventArgs{.outcome = outcome,
                                       .paymentMethod = method,
                                       .cost = cost,
                                       .dirtPct = ToPercent(dirt),
                                       .rideOnly = !isOwned,
                                       .rideNum = PlayerData::Instance()->noOfTripFinishCount + 1,
                                       .cashShort = outcome == "insufficient_cash",
                                       .adPlacement = method == "ad" ? "BusWash" : ""});
}

} // namespace facilities
