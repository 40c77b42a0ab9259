#pragma once
// ItemBuyValue: the game's currencies, and amounts of them: what things cost, and what rewards consist of.

#include "engine/core/Fields.h"

#include <string>

namespace career {

// The player has a balance of cash, gems, keys and skill points. Of the others he never has any.
GAME_ENUM(ItemBuyValue, int, Gems, Cash, Ads, None, BronzeNut, SilverNut, GoldenNut, Star, SkillPoint, Key)

struct ItemBuyValueData {
    std::int32_t buyingValue = 0;
    ItemBuyValue itemBuyValue = ItemBuyValue::Cash;

    static ItemBuyValueData Cash(std::int32_t amount) { return {amount, ItemBuyValue::Cash}; }
    static ItemBuyValueData Gems(std::int32_t amount) { return {amount, ItemBuyValue::Gems}; }
    static ItemBuyValueData Key(std::int32_t amount) { return {amount, ItemBuyValue::Key}; }

    bool IsValid() const { return itemBuyValue != ItemBuyValue::None && buyingValue > 0; }

    std::string ToString() const {
        return "\nCurrency Type : " + std::string(engine::ToText(itemBuyValue)) +
               "\nBuying Value : " + std::to_string(buyingValue);
    }

    bool operator==(const ItemBuyValueData&) const = default;

    RECORD(ItemBuyValueData, buyingValue, itemBuyValue)
};

} // namespace career
