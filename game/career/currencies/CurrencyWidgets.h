#pragma once
// Small parts of screens that show a currency.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/career/currencies/CurrencyInfoSO.h"
#include "game/ui/buttons/CardHolders.h"

namespace career {

// Shows the picture of a currency.
class CurrencyImage : public engine::Component {
    COMPONENT(CurrencyImage, Component)

public:
    engine::Ref<CurrencyInfoSO> currencyInfoSO;
    engine::Ref<engine::Image> _iconImage; // that of its own object, unless it has another one
    FIELDS(currencyInfoSO, _iconImage)

    void UpdateIcon(ItemBuyValue currency); // one that isn't in the table leaves the picture as it is
};

// Shows how much the player has of one.
class CurrencyItemCard : public engine::Component {
    COMPONENT(CurrencyItemCard, Component)

public:
    engine::Ref<CurrencyItemInfo> _currencyItem;
    engine::Ref<engine::Image> _currencyIcon;
    engine::Ref<engine::Label> _quantityText;
    FIELDS(_currencyItem, _currencyIcon, _quantityText)

    void UpdateSelf();
};

// A price whose currency is always the same.
class ItemBuyValueCard : public engine::Component {
    COMPONENT(ItemBuyValueCard, Component)

public:
    engine::Ref<ui::BasicDisplayCard> _basicDisplayCard; // that of its own object, unless it has another one
    ItemBuyValue itemBuyValue = ItemBuyValue::Cash;
    FIELDS(_basicDisplayCard, itemBuyValue)

    engine::Ref<ui::BasicDisplayCard> GetDisplayCard();
};

} // namespace career
