#pragma once
// What the pages about the menu's screens share.

#include "game/ui/screens/ScreenData.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/world/ids/WorldIds.h"

#include <optional>
#include <string>

namespace devtools {

// In place of all others, with what it is handed.
void OpenMenuScreen(ui::ScreenName screen, ui::ScreenData data = {});

// The player gets a new bus, and a slot for it if he has none. Returns its id in the garage.
std::string GiveBus(const std::string& model = "Capela");

// The player gets the permit of a state and offices in all of its cities, or everywhere.
void OpenCities(std::optional<world::StateID> state = {});

} // namespace devtools
