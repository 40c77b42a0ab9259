#pragma once
// CityScreen: the company on the map of the country: its states and cities, what they cost, and the ways between them.
// A paper beside the map tells of what the player has tapped, and sells it.
//
//   controller->UpdateScreen(screens::cities, ScreenParameter::OpenExclusive());
//   ... .SetData(CityScreenParameters{.HighlightCity = CityID::Salem});
//   ... .SetData(MapWay{TerrainID::Chennai, TerrainID::Salem}); // draws the way of a job

#include "engine/ui/Controls.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/career/places/StateSO.h"
#include "game/country/MapMenu.h"
#include "game/country/RouteDrawing.h"
#include "game/ui/Icons.h"
#include "game/ui/screens/CanvasScreen.h"

#include <functional>
#include <string>

namespace menus {

struct CityScreenParameters {
    world::StateID SelectedState = world::StateID::Default;
    world::CityID HighlightCity = world::CityID::Default; // beats, until something else is chosen
};

struct MapWay {
    world::TerrainID source = world::TerrainID::None;
    world::TerrainID destination = world::TerrainID::None;
    int tab = 0;           // of the job board, to go back to
    float distance = 0.0f; // metres, as the job has it
};

class CityScreen : public ui::CanvasScreen {
    COMPONENT(CityScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> paper;
    engine::Ref<engine::SceneObject> content; // of the paper; filled anew each time
    engine::Ref<country::MinimapDrawRoute> route;
    FIELDS(paper, content, route)

    void InitializeStateCards(); // the list of all states
    void OnStateSelected(world::StateID state);
    void AddStateHead(const career::StateInfoData& state);
    void OnCitySelected(world::CityID city);

protected:
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnSubMenuClosed() override; // the way back leads to the list first, or to where he came from for one page

private:
    void ShowWay(const MapWay& way);
    engine::Button& AddStateCard(engine::SceneObject& list, world::StateID state);
    void AddCityCards(world::StateID state, world::CityID last); // the ring begins on the last one that he looked at
    void AddPermit(world::StateID state);
    void AddAllCities(world::StateID state);
    void AddWaitForBus(); // in place of a price
    void AddOffice(world::CityID city);
    void AddHeadquarters();
    void AddUpgrade(world::CityID city);
    engine::Button& AddLootBoxes();
    engine::Button& AddOffer(std::string words, ui::Icon icon, const career::ItemBuyValueData& price, std::string gain,
                             std::function<bool()> buy);
    void Offer(engine::Button& button, const std::string& words, const career::ItemBuyValueData& price,
               const std::string& gain, std::function<bool()> buy);
    void HoldBack(engine::Button& offer, int level); // until the player has it
    void PulseOffer();
    void StartPage(bool isSubMenu);
    void Refresh(); // after a purchase

    engine::Ref<engine::Button> _offer;          // of the page
    engine::Ref<ui::CanvasScreenIdSO> _cameFrom; // for one state or city, and not for the list
    world::CityID _cameFor = world::CityID::Default;
    world::StateID _currentSelectedState = world::StateID::Default;
    world::CityID _currentSelectedCity = world::CityID::Default;
};

} // namespace menus
