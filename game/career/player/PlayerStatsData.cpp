#include "game/career/player/PlayerStatsData.h"

#include "engine/core/DateTime.h"
#include "game/services/rules/StatTable.h"
#include "game/services/rules/UserStats.h"

#include <algorithm>
#include <set>
#include <tuple>

using services::DailyTable;
using services::StatTable;
using services::UserStats;

namespace career {

void PlayerStatsData::UpdateTotalDistanceDriven(std::int32_t kilometres) {
    Instance()->totalDistanceDriven += kilometres;
    Save();
}

void PlayerStatsData::UpdatePassengersPicked(std::int32_t count) {
    Instance()->noOfPassengerPicked += count;
    Save();
}

void PlayerStatsData::UpdateMoneyEarned(float amount) {
    Instance()->overAllMoneyEarned += amount;
    Save();
}

// --- The log of offers ---

using OfferRows = std::set<std::tuple<std::int64_t, std::string, std::string, std::int32_t>>; // by time

static OfferRows ReadOffers(const PlayerStatsData& stats) {
    OfferRows rows;
    const std::size_t length =
        std::min({stats.offerTicks.size(), stats.offerTypes.size(), stats.offerIds.size(), stats.offerOutcomes.size()});
    for (std::size_t i = 0; i < length; ++i) {
        rows.emplace(stats.offerTicks[i], stats.offerTypes[i], stats.offerIds[i], stats.offerOutcomes[i]);
    }
    return rows;
}

static void WriteOffers(PlayerStatsData& stats, OfferRows rows) {
    constexpr std::size_t most = 200;
    while (rows.size() > most) {
        rows.erase(rows.begin());
    }
    stats.offerTicks.clear();
    stats.offerTypes.clear();
    stats.offerIds.clear();
    stats.offerOutcomes.clear();
    for (const auto& [ticks, type, id, outcome] : rows) {
        stats.offerTicks.push_back(ticks);
        stats.offerTypes.push_back(type);
        stats.offerIds.push_back(id);
        stats.offerOutcomes.push_back(outcome);
    }
}

void PlayerStatsData::LogOffer(const std::string& type, const std::string& id, OfferOutcome outcome) {
    OfferRows rows = ReadOffers(*Instance());
    rows.emplace(engine::WallClock::GetUtcNow().ticks, type, id, static_cast<std::int32_t>(outcome));
    WriteOffers(*Instance(), std::move(rows));
    Save();
}

void PlayerStatsData::ValidateOnlineData(const PlayerStatsData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    PlayerStatsData& own = *Instance();
    PlayerStatsData cloud = *cloudCopy;
    own.totalDistanceDriven = std::max(own.totalDistanceDriven, cloud.totalDistanceDriven);
    own.noOfPassengerPicked = std::max(own.noOfPassengerPicked, cloud.noOfPassengerPicked);
    own.overAllMoneyEarned = std::max(own.overAllMoneyEarned, cloud.overAllMoneyEarned);
    StatTable(own.statIds, own.statValues)
        .MergeMax(StatTable(cloud.statIds, cloud.statValues), UserStats::Followers, UserStats::MinMerged);
    DailyTable(own.dailyIds, own.dailyDays, own.dailyValues)
        .MergeMax(DailyTable(cloud.dailyIds, cloud.dailyDays, cloud.dailyValues));
    OfferRows offers = ReadOffers(own);
    offers.merge(ReadOffers(cloud));
    WriteOffers(own, std::move(offers));
    Save();
}

void DriveDistanceSaveData::AddDriveDistance() {
    Instance()->driveableDistanceInMeter += step;
    Save();
}

void DriveDistanceSaveData::ValidateOnlineData(const DriveDistanceSaveData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    const auto own = Instance();
    own->driveableDistanceInMeter = std::max(own->driveableDistanceInMeter, cloudCopy->driveableDistanceInMeter);
    Save();
}

} // namespace career
