#include "game/foundation/Registration.h"
#include "engine/core/Console.h"
#include "game/country/MapMenu.h"

namespace country {

// To look at it: "map.open", "map.open Kerala", "map.open Salem".
static std::string OpenMap(const std::vector<std::string>& words) {
    const engine::Ref<MapMenu> map = MapMenu::GetInstance();
    if (!map) {
        throw std::invalid_argument("needs the menu.");
    }
    map->Open();
    if (const auto state = words.empty() ? std::nullopt : engine::FromText<world::StateID>(words[0])) {
        map->HighlightState(*state);
    } else if (const auto city = words.empty() ? std::nullopt : engine::FromText<world::CityID>(words[0])) {
        map->HighlightCity(*city);
        map->FocusCity(*city);
    }
    return "";
}

static void AddCommands() {
    engine::Console::Add("map.open", "[STATE or CITY]: shows the map behind the menu's screens", OpenMap);
}

extern const foundation::Registration registration = {.atRegistration = {STEP(AddCommands)}};

} // namespace country
