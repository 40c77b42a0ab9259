#pragma once
// BusSale: selling one of the player's buses, wherever he sees it.

#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <functional>
#include <string>

namespace menus {

inline constexpr const char* onlyForSale = "An older model, only for sale"; // it has left the catalogue

// Says why it can't be sold now, or asks him first. `showAnew` is called when it is gone.
void AskToSellBus(ui::CanvasScreenControllerSO& screens, const std::string& uniqueID, std::function<void()> showAnew);

} // namespace menus
