#pragma once
// BusSlots: what a player reads of the slots in his garage before he pays for a bus, for a driver who needs one, or for
// a slot itself.

#include "game/career/currencies/ICurrencyResolver.h"

#include <string>

namespace company {
struct SlotData;
}

namespace menus {

// The next one; null while the headquarters have no room for it.
const company::SlotData* FindBusSlotForSale();

// What a player pays until he has a bus of this price: with a full garage its slot, too, if that is for sale.
career::ICurrencyResolver::Items AddPriceOfSlot(const career::ItemBuyValueData& bus);

// For whoever is about to buy a bus: what the next slot costs, or when it opens. Empty while another one stays free.
std::string TellOfLastBusSlot();

// For whoever is about to pay for one more driver: what a bus for him costs, with its slot. Empty for a player who has
// one for each driver and one for himself.
std::string TellOfBusForDriver();

} // namespace menus
