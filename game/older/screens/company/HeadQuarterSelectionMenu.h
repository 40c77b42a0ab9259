#pragma once
// HeadQuarterSelectionMenu: the first way to found a company: a state, and then the city in it where the company is at
// home. It also tells of the states. A player who has a company only looks round.

#include "game/older/screens/company/OlderMapPage.h"

namespace older {

class HeadQuarterSelectionMenu : public OlderMapPage {
    COMPONENT(HeadQuarterSelectionMenu, OlderMapPage)

protected:
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void Act() override;

private:
    void OnStateCardSelected(world::StateID state);
    void CityClicked(world::TerrainID city);

    world::StateID currentlySelectedStateID = world::StateID::Default;
    world::TerrainID _selectedTerrainID = world::TerrainID::None;
};

} // namespace older
