#pragma once
// BusSlots: what a player reads of the slots in his garage before he pays for a bus, for a driver who needs one, or for
// a slot itself.

#include <string>

namespace menus {

// For whoever is about to buy a bus: what the next slot costs, or when it opens. Empty while another one stays free.
std::string TellOfLastBusSlot();

// For whoever is about to buy a slot: when the one after it opens. Empty while that is for sale, too.
std::string TellOfSlotAfterNext();

// For whoever wants one more bus: from which level on there is a slot for it. Empty while he has one, or can buy it.
std::string TellOfMissingBusSlot();
// A skill opens it, and he has the level for that.
bool IsMissingBusSlotSkill();

// For whoever is about to pay for one more driver: that no bus is free for him, and what one more costs, with its slot.
// Empty for a player who has one for each driver and one for himself.
std::string TellOfBusForDriver();

} // namespace menus
