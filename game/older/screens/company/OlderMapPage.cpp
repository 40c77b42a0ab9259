/*
 * Opens the country's map behind a page and closes it with the page, and gives its pages the names
 * and lists of cities.
 */
#include "game/older/screens/company/OlderMapPage.h"

#include "game/world/map/WorldMap.h"
#include "game/world/names/LocalizationManager.h"

using menus::GetFreeRoom;
using world::StateID;
using world::TerrainID;

namespace older {

COMPONENT_CODE(OlderMapPage)

void OlderMapPage::ShowBehind() {
    GetObject().FindChild("Preview")->SetActive(false); // fingers move the map
    // The map is told which part of the screen the page leaves free before it opens.
    GetMap().SetRoom(GetFreeRoom(*this));
    GetMap().Open();
}

void OlderMapPage::OnCloseStart() {
    OlderPage::OnCloseStart();
    GetMap().Close();
}

std::string GetCityName(TerrainID city) { return world::LocalizationManager::GetEnglishName(GetCityInfo(city).cityID); }

std::vector<TerrainID> GetCitiesOf(StateID state) {
    std::vector<TerrainID> cities;
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        // Cities without a career record are skipped. The order is the world map's, so callers
        // sort.
        career::CityInfoData info;
        if ((state == StateID::Default || city.state == state) &&
            career::CityInfo::Get().TryGetCityInfo(city.city, info)) {
            cities.push_back(info.terrainID);
        }
    }
    return cities;
}

} // namespace older
