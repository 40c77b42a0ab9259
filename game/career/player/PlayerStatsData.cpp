#include "game/career/player/PlayerStatsData.h"

#include <algorithm>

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
