#pragma once
// NotificationSaveData: which models of the showroom the player has been told about, and which of them he has looked at
// since. The others have a dot.

#include "game/foundation/saving/SaveRecord.h"
#include "game/garage/VehicleIds.h"

#include <vector>

namespace garage {

struct TruckNotificationSaveItem {
    VehicleID truckID = VehicleID::None;
    bool isClicked = false;
    RECORD(TruckNotificationSaveItem, truckID, isClicked)
};

struct NotificationSaveData : foundation::SaveRecord<NotificationSaveData> {
    static constexpr RecordFile file{Slot::NotificationSaveData, 2022, "no news"};

    std::vector<TruckNotificationSaveItem> truckNotificationSaveItems; // one a model, in the order of their news
    RECORD(NotificationSaveData, truckNotificationSaveItems)

    // Those that there is an item for already stay as they are.
    static void AddTruckNotificationSaveItem(const std::vector<VehicleID>& truckIDs);
    static bool IsNew(VehicleID truckID); // he was told of it and hasn't looked
    static void SetClicked(VehicleID truckID);
};

} // namespace garage
