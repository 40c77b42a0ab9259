#pragma once
// GetPriceText: a price as labels write it, with the picture of its currency: "<sprite name=Cash> 1,25,400". Buttons
// that bear it take something (game/ui/focus/Costs.h).

#include <string>

namespace career {

struct ItemBuyValueData;

std::string GetPriceText(const ItemBuyValueData& price);

} // namespace career
