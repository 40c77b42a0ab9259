#pragma once
// CustomizationScreenControllerV2: the player changes what one of his buses looks and sounds like, outside and inside.
// What he chooses is seen or heard at once, and is his when he has paid for it. He also names the bus here.
//
//   controller->UpdateScreen(customizationScreen, ScreenParameter::OpenExclusive().SetData(bus->uniqueID));
//
// Opened with a CustomizationZoneType, as Horn, it begins with that; with nothing, as on the way back, it is as he left
// it.
//
// garage::LookShop has the rules.

#include "engine/audio/AudioSource.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "game/garage/customization/LookShop.h"
#include "game/menus/garage/BusStudio.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <map>
#include <memory>

namespace garage {
struct GarageSaveItem;
}

namespace menus {

inline constexpr ui::ScreenName customizationScreen = ui::screens::customization; // its visits are reported

// One choice on the carousel: the very bus as it would be, or a sound.
class CustomizationSampleCard : public engine::Component {
    COMPONENT(CustomizationSampleCard, Component)

public:
    static constexpr engine::Vector2 size{248.0f, 226.0f};

    // Puts its parts on the sample that all cards are copied from.
    static void Build(ui::CardButton& sample);
    void SetTitle(const std::string& name) { title->SetText(name); }
    void ShowState(const garage::LookOffer& offer);

    engine::Ref<engine::Image> icon;       // the photograph
    engine::Ref<engine::Image> _soundIcon; // on it
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> cost;
    engine::Ref<engine::SceneObject> inCart;
    FIELDS(icon, _soundIcon, title, cost, inCart)
};

class CustomizationScreenControllerV2 : public ui::CanvasScreen {
    COMPONENT(CustomizationScreenControllerV2, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    Ref<ui::NamedTabs> _areaSelector;    // outside, inside
    Ref<ui::NamedTabs> _tabSelector;     // the zones of the area
    Ref<engine::SceneObject> _secondBar; // for them on narrow screens
    Ref<ui::NamedTabs> _partSelector;    // the parts of the zone, when there are several
    Ref<ui::CardButtonsSelector> _cardSelector;
    Ref<engine::InputField> _truckNameInputField;
    Ref<engine::Label> _companyName; // with the class of the bus
    Ref<engine::SceneObject> _worn;  // a row for each part that isn't the model's own
    Ref<engine::Button> _resetBtn;
    Ref<engine::Button> _buyBtn; // or puts on what he has
    Ref<engine::AudioSource> _hornPreviewSource;
    FIELDS(_areaSelector, _tabSelector, _secondBar, _partSelector, _cardSelector, _truckNameInputField, _companyName,
           _worn, _resetBtn, _buyBtn, _hornPreviewSource)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;
    void OnCloseStart() override;

private:
    static void BuildPaper(engine::SceneObject& paper, CustomizationScreenControllerV2& screen);

    std::shared_ptr<garage::GarageSaveItem> ChooseBus();
    void FitTabs();
    void SetTruckName(const std::string& name);

    // What is open in an area, by its numbers, and what isn't paid for yet.
    struct Place {
        int tab = 0;
        int part = 0;
        std::vector<garage::LookOffer> tried = {};
    };
    void TurnTo(garage::CustomizationZoneType zone); // that the screen is to open with
    void KeepPlace();
    void OpenArea(garage::CustomizationAreaType area); // as he left it

    void OnAreaSelected(int area);
    void ShowZones();
    void OpenCustomizationScreen(int tab);
    void OnPartSelecetd(int part);
    void OnCardSelected(Ref<ui::CardButton> card);

    garage::GarageCustomizationsParameter GetPlace(garage::CustomizablePartType part) const; // in the open zone
    void ShowCards();
    void MarkCard(garage::CustomizationItemState state); // without choosing it
    void ShowStates();
    void ShowChoice(); // on the bus, and what it costs
    void ShowWorn();
    void ResetCart();
    void BuyClicked();

    void OpenAmenities();
    void OpenBranding();

    std::string _selectedTruckUniqueID;
    std::map<garage::CustomizationAreaType, Place> _left; // for the way back, as from the amenities
    garage::LookShop _shop;
    garage::CustomizationAreaType _currentSelectedArea = garage::CustomizationAreaType::Exterior;
    garage::CustomizationZoneType _currentTab = garage::CustomizationZoneType::ZoneThree; // of none
    std::vector<garage::CustomizablePartType> _parts;                                     // of the open zone
    std::vector<garage::LookOffer> _offers;                                               // by card
    bool _isChoosingItself = false;                                                       // what he wears
    ui::FirstLook _look; // the button's next words aren't for the second half of a double tap
};

} // namespace menus
