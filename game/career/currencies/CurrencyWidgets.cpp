#include "game/career/currencies/CurrencyWidgets.h"

#include "game/career/currencies/CurrencyHelper.h"

using engine::Ref;

namespace career {

COMPONENT_CODE(CurrencyImage)
COMPONENT_CODE(CurrencyItemCard)
COMPONENT_CODE(ItemBuyValueCard)

void CurrencyImage::UpdateIcon(ItemBuyValue currency) {
    if (!_iconImage) {
        _iconImage = GetComponent<engine::Image>();
    }
    if (const Ref<CurrencyItemInfo> info = currencyInfoSO->GetCurrencyItemInfo(currency)) {
        _iconImage->SetSprite(info->GetIcon());
    }
}

void CurrencyItemCard::UpdateSelf() {
    _currencyIcon->SetSprite(_currencyItem->GetIcon());
    _quantityText->SetText(std::to_string(CurrencyHelper::GetCurrency(_currencyItem->GetItemBuyValue())));
}

Ref<ui::BasicDisplayCard> ItemBuyValueCard::GetDisplayCard() {
    if (!_basicDisplayCard) {
        _basicDisplayCard = GetComponent<ui::BasicDisplayCard>();
    }
    return _basicDisplayCard;
}

} // namespace career
