/*
 * Keeps one saved item for each announced truck model and marks it once the player has looked.
 * Find is the shared lookup: adding uses it to skip duplicates, the other methods to treat an
 * unknown model as nothing new.
 */
#include "game/garage/record/NotificationSaveData.h"

#include <algorithm>

namespace garage {

// The pointer leads into the vector, so a later push_back can invalidate it.
static TruckNotificationSaveItem* Find(VehicleID truckID) {
    auto& items = NotificationSaveData::Instance()->truckNotificationSaveItems;
    const auto item = std::ranges::find(items, truckID, &TruckNotificationSaveItem::truckID);
    return item != items.end() ? &*item : nullptr;
}

void NotificationSaveData::AddTruckNotificationSaveItem(const std::vector<VehicleID>& truckIDs) {
    for (const VehicleID truckID : truckIDs) {
        if (!Find(truckID)) {
            Instance()->truckNotificationSaveItems.push_back({truckID, false});
        }
    }
    Save();
}

bool NotificationSaveData::IsNew(VehicleID truckID) {
    const TruckNotificationSaveItem* item = Find(truckID);
    return item && !item->isClicked;
}

void NotificationSaveData::SetClicked(VehicleID truckID) {
    if (TruckNotificationSaveItem* item = Find(truckID); item && !item->isClicked) {
        item->isClicked = true;
        Save();
    }
}

} // namespace garage
