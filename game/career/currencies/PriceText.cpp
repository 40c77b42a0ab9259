#include "game/career/currencies/PriceText.h"

#include "game/career/currencies/ItemBuyValue.h"

namespace career {

std::string GetPriceText(const ItemBuyValueData& price) { return ui::ToTag(GetCost(price)); }

ui::Cost GetCost(const ItemBuyValueData& price) {
    const ui::Icon kind = price.itemBuyValue == ItemBuyValue::Gems  ? ui::Icon::Gem
                          : price.itemBuyValue == ItemBuyValue::Key ? ui::Icon::Key
                                                                    : ui::Icon::Cash;
    return {kind, price.buyingValue};
}

void SetOffer(const engine::Button& button, const std::string& words, const ItemBuyValueData& price) {
    const bool isAlone = words.empty() || words.back() == '\n';
    price.buyingValue > 0 ? ui::SetOffer(button, words, GetCost(price))
                          : ui::SetOffer(button, words + (isAlone ? "Free" : "  Free"));
}

} // namespace career
