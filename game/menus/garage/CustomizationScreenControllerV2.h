#pragma once
// CustomizationScreenControllerV2: the player paints one of his buses: its body and its second colour. What he chooses
// shows on the bus at once, and is his when he has paid for it. From here he also gets to its amenities.
//
//   controller->UpdateScreen(customizationScreen, ScreenParameter::OpenExclusive().SetData(bus->uniqueID));

#include "engine/ui/Controls.h"
#include "game/garage/customization/TruckCustomizationSO.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <map>

namespace menus {

inline constexpr ui::ScreenName customizationScreen{"Customization"};

// One colour on the carousel.
class CustomizationSampleCard : public engine::Component {
    COMPONENT(CustomizationSampleCard, Component)

public:
    static constexpr engine::Vector2 size{220.0f, 224.0f};

    // Puts its parts on the sample that all cards are copied from.
    static void Build(ui::CardButton& sample);
    void Show(const garage::ColorCustomizationValue& color, bool isEquipped);

    engine::Ref<engine::Image> _colorImg;
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> cost;
    FIELDS(_colorImg, title, cost)
};

class CustomizationScreenControllerV2 : public ui::CanvasScreen {
    COMPONENT(CustomizationScreenControllerV2, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // What the paper says of a part.
    struct ChosenColor {
        Ref<engine::Image> patch;
        Ref<engine::Label> name;
        RECORD(ChosenColor, patch, name)
    };

    static constexpr int COLOR_PRICE = 2000; // cash, of a colour without one

    static void Build(engine::SceneObject& root);

    Ref<ui::NamedTabs> _partSelector;
    Ref<ui::CardButtonsSelector> _cardSelector;
    Ref<engine::Label> _truckNameText;
    std::vector<ChosenColor> _chosen; // by tab
    Ref<engine::Label> _totalCostTxt;
    Ref<engine::Button> _buyBtn;
    FIELDS(_partSelector, _cardSelector, _truckNameText, _chosen, _totalCostTxt, _buyBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void OnPartSelected(int tab);
    void OnCardSelected(Ref<ui::CardButton> card);
    void ShowChoice(); // on the bus, and what it costs
    void BuyAll();
    void OpenAmenities();
    garage::ColorCustomizablePart GetPart() const; // that of the open tab
    const std::vector<garage::ColorCustomizationValue>& GetColors(garage::ColorCustomizablePart part) const;
    // Null for a colour that the catalogue doesn't offer any more.
    const garage::ColorCustomizationValue* FindShownColor(garage::ColorCustomizablePart part) const;
    career::ItemBuyValueData GetTotalCost() const;

    std::string _selectedTruckUniqueID;
    Ref<garage::TruckCustomizationSO> _selectedTruckCustomizationSO;
    std::map<garage::ColorCustomizablePart, const garage::ColorCustomizationValue*> _cart; // not paid for yet
};

} // namespace menus
