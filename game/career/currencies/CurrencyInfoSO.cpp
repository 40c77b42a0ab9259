#include "game/career/currencies/CurrencyInfoSO.h"

#include "game/foundation/logging/GameDebug.h"

namespace career {

DATA_ASSET_CODE(CurrencyItemInfo)
DATA_ASSET_CODE(CurrencyInfoSO)

engine::Ref<CurrencyItemInfo> CurrencyInfoSO::GetCurrencyItemInfo(ItemBuyValue item) const {
    for (const engine::Ref<CurrencyItemInfo>& info : currencyItemInfos) {
        if (info && info->GetItemBuyValue() == item) {
            return info;
        }
    }
    foundation::GameDebug::LogError("No currency item found for " + std::string(engine::ToText(item)));
    return {};
}

} // namespace career
