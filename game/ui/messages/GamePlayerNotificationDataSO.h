#pragma once
// GamePlayerNotificationDataSO: what a banner tells the driver during a ride.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"

namespace ui {

class GamePlayerNotificationDataSO : public engine::DataAsset {
    DATA_ASSET(GamePlayerNotificationDataSO, DataAsset)

public:
    engine::Ref<engine::Sprite> icon;
    std::string text;
    bool canWait = false;    // it is still true later; others tell of a moment
    bool isCurrency = false; // whether it shows an amount
    int currencyAmount = 0;
    engine::Ref<engine::Sprite> currencyIcon;
    FIELDS(icon, text, canWait, isCurrency, currencyAmount, currencyIcon)
};

} // namespace ui
