#pragma once
// ItemBuyValue: what things cost, and what rewards consist of.

#include "engine/core/Fields.h"

namespace career {

GAME_ENUM(ItemBuyValue, int, Gems, Cash, Ads, None, BronzeNut, SilverNut, GoldenNut, Star, SkillPoint, Key)

struct ItemBuyValueData {
    std::int32_t buyingValue = 0;
    ItemBuyValue itemBuyValue = ItemBuyValue::Cash;

    static ItemBuyValueData Cash(std::int32_t amount) { return {amount, ItemBuyValue::Cash}; }

    RECORD(ItemBuyValueData, buyingValue, itemBuyValue)
};

} // namespace career
