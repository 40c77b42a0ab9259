/*
 * Holds the count and flag of a badge and mirrors them in the stored settings. A setter changes
 * the value, raises the update event and then stores and saves, so listeners already see the new
 * value.
 */
#include "game/ui/badges/NotificationDataSO.h"

#include "engine/core/StoredSettings.h"

using namespace engine;

namespace ui {

DATA_ASSET_CODE(NotificationDataSO)

static constexpr const char* countKey = "_count";
static constexpr const char* hasNotificationKey = "_hasNotification";

void NotificationDataSO::SetCount(int newCount) {
    count = newCount;
    RaiseUpdate();
    StoreCount();
    StoredSettings::Save();
}

void NotificationDataSO::SetHasNotification(bool newHasNotification) {
    hasNotification = newHasNotification;
    RaiseUpdate();
    StoreHasNotification();
    StoredSettings::Save();
}

// Listeners are called three times, by both setters and at the end; at the first call the count is
// 0 but the flag is still the old one.
void NotificationDataSO::ClearData() {
    SetCount(0);
    SetHasNotification(false);
    RaiseUpdate();
}

void NotificationDataSO::LoadData() {
    // An asset named DailyReward reads its count from "DailyReward_count".
    count = StoredSettings::GetInt(GetName() + countKey, defaultCount);
    hasNotification = StoredSettings::GetInt(GetName() + hasNotificationKey, defaultHasNotification) == 1;
    RaiseUpdate();
}

void NotificationDataSO::SaveData() {
    StoreCount();
    StoreHasNotification();
    StoredSettings::Save();
}

void NotificationDataSO::StoreCount() const { StoredSettings::SetInt(GetName() + countKey, count); }

void NotificationDataSO::StoreHasNotification() const {
    StoredSettings::SetInt(GetName() + hasNotificationKey, hasNotification);
}

void NotificationDataSO::RaiseUpdate() {
    if (updateAllNotificationCardEvent) {
        updateAllNotificationCardEvent->RaiseEvent();
    }
}

} // namespace ui
