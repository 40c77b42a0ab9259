/*
 * Adds two console commands that open the country map: one marks a state or city, the other draws
 * a way between two cities. Both work on the shared MapMenu and throw std::invalid_argument when
 * there is none. The registration constant carries the step that adds them.
 */
#include "game/foundation/Registration.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "game/company/offices/BranchOfficePathFinder.h"
#include "game/country/MapMenu.h"
#include "game/country/RouteDrawing.h"
#include "game/world/map/RouteInfo.h"

namespace country {

// To look at it: "map.open", "map.open Kerala", "map.open Salem".
static std::string OpenMap(const std::vector<std::string>& words) {
    const engine::Ref<MapMenu> map = MapMenu::GetInstance();
    if (!map) {
        throw std::invalid_argument("needs the menu.");
    }
    map->Open();
    // The word is tried as a state first, so a name that is both state and city marks the state. A
    // word that is neither just leaves the map open.
    if (const auto state = words.empty() ? std::nullopt : engine::FromText<world::StateID>(words[0])) {
        map->HighlightState(*state);
    } else if (const auto city = words.empty() ? std::nullopt : engine::FromText<world::CityID>(words[0])) {
        map->HighlightCity(*city);
        map->FocusCity(*city);
    }
    return "";
}

// "map.way Chennai Salem": only through cities in which the company has an office.
static std::string DrawWay(const std::vector<std::string>& words) {
    const engine::Ref<MapMenu> map = MapMenu::GetInstance();
    world::RouteInfo::Place from;
    world::RouteInfo::Place to;
    const auto find = [&](std::size_t word, world::RouteInfo::Place& place) {
        const auto city = words.size() == 2 ? engine::FromText<world::CityID>(words[word]) : std::nullopt;
        return city && map->_routeInfo->TryGetTerrainItem(*city, place);
    };
    // The test of `map` has to stay first, because `find` uses it. Any count of words other than
    // two also ends here, as `find` then yields no city.
    if (!map || !find(0, from) || !find(1, to)) {
        throw std::invalid_argument("needs the menu and two cities.");
    }
    map->Open();
    auto& finder = map->GetObject().GetOrAddComponent<company::BranchOfficePathFinder>();
    finder.pathFinder = map->_routeInfo->GetPathFinder();
    finder.Initialize();
    const world::NodePath way =
        finder.FindPath(from->GetComponent<world::NodeItem>(), to->GetComponent<world::NodeItem>());
    if (way.size() < 2) {
        return "No way leads there through cities with an office.";
    }
    // The map and the path are captured by value, so they remain valid if this runs after the
    // command has returned.
    map->WhenReady([map, way] {
        const float distance = world::RouteInfo::GetDistanceFromPath(way);
        map->GetObject().GetOrAddComponent<MinimapDrawRoute>().DrawRoute(way, distance);
    });
    return engine::Format("{0} places", way.size());
}

static void AddCommands() {
    engine::Console::Add("map.open", "[STATE or CITY]: shows the map behind the menu's screens", OpenMap);
    engine::Console::Add("map.way", "FROM TO: draws the way through cities with an office", DrawWay);
}

extern const foundation::Registration registration = {.atRegistration = {STEP(AddCommands)}};

} // namespace country
