#pragma once
// CurrencyInfoSO: the table of currencies, for their icons. It is the data asset "Career/Currencies".

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/currencies/ItemBuyValue.h"

#include <vector>

namespace career {

class CurrencyItemInfo : public engine::DataAsset {
    DATA_ASSET(CurrencyItemInfo, DataAsset)

public:
    engine::Ref<engine::Sprite> GetIcon() const { return _icon; }
    const std::string& GetCurrencyName() const { return _currenyName; }
    ItemBuyValue GetItemBuyValue() const { return _itemBuyValue; }
    float GetCurrencyPerCreditValue() const { return _currencyPerCreditValue; }

    FIELDS(_icon, _currenyName, _itemBuyValue, _currencyPerCreditValue)

private:
    engine::Ref<engine::Sprite> _icon;
    std::string _currenyName;
    ItemBuyValue _itemBuyValue = ItemBuyValue::Cash;
    float _currencyPerCreditValue = 1.0f;
};

class CurrencyInfoSO : public engine::DataAsset {
    DATA_ASSET(CurrencyInfoSO, DataAsset)

public:
    std::vector<engine::Ref<CurrencyItemInfo>> currencyItemInfos;

    // None when it isn't in the table, which is logged.
    engine::Ref<CurrencyItemInfo> GetCurrencyItemInfo(ItemBuyValue item) const;

    FIELDS(currencyItemInfos)
};

} // namespace career
