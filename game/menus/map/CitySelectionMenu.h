#pragma once
// CitySelectionMenu: on the map of the country the player chooses a region, and then a city of it for an office. The
// first one is free: his company is at home there.
//
//   controller->UpdateScreen(screens::map, ScreenParameter::OpenExclusive());
//   ... .SetData(CityID::Salem); // brings that city into view
//   CitySelectionMenu::OnCityBuyEvent.Add(this, ...);

#include "engine/ui/Controls.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/world/ids/WorldIds.h"

#include <vector>

namespace menus {

class CitySelectionRegionCard : public engine::Component {
    COMPONENT(CitySelectionRegionCard, Component)

public:
    static constexpr engine::Vector2 size{400.0f, 244.0f}; // three fit beside the button

    static void Build(ui::CardButton& sample);
    void Initialize(world::RegionType region);

    engine::Ref<engine::Label> _regionNameTxt;
    engine::Ref<engine::Label> _statesInRegionTxt;
    engine::Ref<engine::Label> _levelRequiredTxt; // of the headquarters
    engine::Ref<engine::Label> _neighboursTxt;    // when a company that begins here can grow into another state
    engine::Ref<engine::Image> _regionImage;      // its outline, once the map is there
    FIELDS(_regionNameTxt, _statesInRegionTxt, _levelRequiredTxt, _neighboursTxt, _regionImage)

    world::RegionType cardRegionType = world::RegionType::Default; // made at run time

private:
    void ShowOutline();
};

class CitySelectionCard : public engine::Component {
    COMPONENT(CitySelectionCard, Component)

public:
    static constexpr engine::Vector2 size{294.0f, 190.0f}; // four

    static void Build(ui::CardButton& sample);
    void Initialize(world::CityID city, bool isFree);

    engine::Ref<engine::Label> cityName;
    engine::Ref<engine::Label> stateName;
    engine::Ref<engine::Label> price; // or that it is his already
    FIELDS(cityName, stateName, price)

    world::CityID cityID = world::CityID::Default; // made at run time
};

class CitySelectionMenu : public ui::CanvasScreen {
    COMPONENT(CitySelectionMenu, CanvasScreen)

public:
    enum class Tab {
        Region,
        City
    };

    static inline engine::Event<world::TerrainID> OnCityBuyEvent;

    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Label> _currentTabTitleText;
    engine::Ref<engine::Button> _chooseBtn;
    engine::Ref<ui::CardButtonsSelector> regionSelector;
    engine::Ref<ui::CardButtonsSelector> citySelector;
    FIELDS(_currentTabTitleText, _chooseBtn, regionSelector, citySelector)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnSubMenuClosed() override; // from the cities back to the regions

private:
    void OnTabSelected(Tab tab);
    void ShowRegions();
    void CreateCityCards();
    void OnRegionCardSelected(engine::Ref<ui::CardButton> card);
    void OnCityCardSelected(engine::Ref<ui::CardButton> card);
    void OfferChoice(bool isPossible);
    void Choose();
    void OnBuyListener(world::CityID city);
    void PurchaseCity(world::CityID city);
    void BringIntoView(world::CityID city);

    ui::FirstLook _choicesLook; // the cities of a region, or those that are left
    Tab _tab = Tab::Region;
    world::RegionType currentRegion = world::RegionType::SouthIndia;
    world::CityID _selectedCityID = world::CityID::Default;
};

} // namespace menus
