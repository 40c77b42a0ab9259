#pragma once
// GetPriceText: a price as labels write it, with the picture of its currency: "<sprite name=Cash> 1,25,400". Buttons
// are given its cost, and write it themselves:
//
//   SetOffer(buy, "Buy", model.priceData);                   // "Buy  <cash> 1,25,400", or "Buy  Free"

#include "game/ui/buttons/Price.h"

#include <string>

namespace career {

struct ItemBuyValueData;

std::string GetPriceText(const ItemBuyValueData& price);
ui::Cost GetCost(const ItemBuyValueData& price);
void SetOffer(const engine::Button& button, const std::string& words, const ItemBuyValueData& price);

} // namespace career
