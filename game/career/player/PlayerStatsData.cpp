#include "game/career/player/PlayerStatsData.h"

#include "game/services/rules/StatTable.h"
#include "game/services/rules/UserStats.h"

#include <algorithm>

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
