#pragma once
// OlderMapPage: a page that has the map of the country behind it, where the others have the bus.

#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/country/MapMenu.h"
#include "game/older/screens/OlderPage.h"

namespace older {

class OlderMapPage : public OlderPage {
    COMPONENT(OlderMapPage, OlderPage)

protected:
    void ShowBehind() override;
    void OnCloseStart() override;

    static country::MapMenu& GetMap() { return *country::MapMenu::GetInstance(); }
};

using career::GetCityInfo;
using career::GetStateInfo;
// As players read it.
std::string GetCityName(world::TerrainID city);
std::vector<world::TerrainID> GetCitiesOf(world::StateID state); // Default has them all

} // namespace older
