#include "game/career/currencies/PriceText.h"

#include "game/career/currencies/ItemBuyValue.h"
#include "game/foundation/helpers/CashFormatUtility.h"

namespace career {

std::string GetPriceText(const ItemBuyValueData& price) {
    const char* picture = price.itemBuyValue == ItemBuyValue::Gems  ? "<sprite name=Gem> "
                          : price.itemBuyValue == ItemBuyValue::Key ? "<sprite name=Key> "
                                                                    : "<sprite name=Cash> ";
    return picture + foundation::CashFormatUtility::ToCashFormat(price.buyingValue);
}

} // namespace career
