#include "game/gameflow/ride/CheckPointSaveData.h"

#include "game/world/tiles/TileDescription.h"

#include <cmath>

namespace gameflow {

bool CheckPointSaveDataItem::IsOnTile(engine::Vector3 place, engine::Vector3 middle) {
    constexpr float highestHill = 100.0f; // metres
    constexpr float reach = world::tileReach + 1.0f;
    return std::abs(place.x - middle.x) <= reach && std::abs(place.y - middle.y) <= highestHill &&
           std::abs(place.z - middle.z) <= reach;
}

// Records from before there were poses know only a waypoint: a ride goes on from its beginning with them.
void CheckPointSaveData::Check(foundation::RecordCheck& check) {
    constexpr int vehicleWaypoint = 1 << 24;
    constexpr int most = 10'000'000; // cash and seconds that no ride comes near to
    constexpr int mostPassengers = 100;
    if (checkPointSaveDataItem) {
        check.Member("gameType", checkPointSaveDataItem->gameType, GameType::Job);
        check.Range("levelEndReward", checkPointSaveDataItem->levelEndReward, 0.0f, static_cast<float>(most));
        check.Range("passengerCount", checkPointSaveDataItem->passengerCount, 0, mostPassengers);
        check.Range("extraIncome", checkPointSaveDataItem->extraIncome, 0.0f, static_cast<float>(most));
        check.Range("moneySpentedInToll", checkPointSaveDataItem->moneySpentedInToll, 0, most);
        check.Range("moneySpentedInWeightCheck", checkPointSaveDataItem->moneySpentedInWeightCheck, 0, most);
        RideSoFar& soFar = checkPointSaveDataItem->soFar;
        check.Range("penalty", soFar.penalty, 0, most);
        check.Member("detour", soFar.detour, DetourType::None);
        check.Range("collisions", soFar.collisions, 0, most);
        check.Range("seconds", soFar.seconds, 0.0f, static_cast<float>(most));
        check.Range("comfort", soFar.comfort, 0.0f, 100.0f);
        check.Range("food", soFar.food, 0.0f, 1.0f);
        check.Range("sleep", soFar.sleep, 0.0f, 1.0f);
        check.Range("hour", soFar.hour, -1.0f, 24.0f);
        check.Range("satisfaction", soFar.opinion.satisfaction, 0.0f, 100.0f);
        check.Range("temperature", soFar.cabin.temperature, -1.0f, 55.0f);
        check.Range("hunger", soFar.cabin.needs.hunger, 0.0f, 1.0f);
        check.Range("restroom", soFar.cabin.needs.restroom, 0.0f, 1.0f);
        for (ShelterSoFar& shelter : soFar.nextShelters) {
            check.Range("waiting", shelter.waiting, 0, mostPassengers);
        }
    }
    if (!checkPointSaveDataItem || checkPointSaveDataItem->saveVersion >= CheckPointSaveDataItem::currentVersion) {
        return;
    }
    CheckPointSaveDataItem& item = *checkPointSaveDataItem;
    const int oldIndex = item.currentLaneCheckPointIndex;
    if (oldIndex >= 0) {
        item.checkPointWaypointLocalId = vehicleWaypoint | (oldIndex & 0xFFFFFF);
    }
    item.hasCheckPointPose = false;
    item.saveVersion = CheckPointSaveDataItem::currentVersion;
    check.Report("checkPointWaypointLocalId", std::to_string(oldIndex), std::to_string(item.checkPointWaypointLocalId));
}

} // namespace gameflow
