#pragma once
// NotificationDataSO: what one kind of badge has to say: that something new waits for the player, and how much of it.
//
//   Resources::Load<NotificationDataSO>("Badges/DailyReward")->SetHasNotification(true);
//
// It outlives restarts by stored settings that are named like the asset: that name must stay as it is.

#include "game/foundation/events/GameEventSO.h"

namespace ui {

class NotificationDataSO : public engine::DataAsset {
    DATA_ASSET(NotificationDataSO, DataAsset)

public:
    int count = 0; // the number on the badge; none for 0 or less
    bool hasNotification = false;
    engine::Ref<foundation::GameEventSO> updateAllNotificationCardEvent; // raised after every change
    // As long as nothing is stored.
    int defaultCount = 0;
    bool defaultHasNotification = false;

    void SetCount(int newCount);
    void SetHasNotification(bool newHasNotification);
    void ClearData();

    void LoadData();
    void SaveData();

    FIELDS(count, hasNotification, updateAllNotificationCardEvent, defaultCount, defaultHasNotification)

private:
    void StoreCount() const;
    void StoreHasNotification() const;
    void RaiseUpdate();
};

} // namespace ui
