#pragma once
// CustomizationScreenControllerV2: the player paints one of his buses, its body and its second colour, and gives it
// another horn and another sound for driving backwards. What he chooses is seen or heard at once, and is his when he
// has paid for it. He also names it here, and gets to its amenities.
//
//   controller->UpdateScreen(customizationScreen, ScreenParameter::OpenExclusive().SetData(bus->uniqueID));

#include "engine/audio/AudioSource.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "game/garage/customization/TruckCustomizationSO.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <functional>
#include <map>

namespace menus {

inline constexpr ui::ScreenName customizationScreen = ui::screens::customization; // its visits are reported

// A colour or a sound on the carousel.
class CustomizationSampleCard : public engine::Component {
    COMPONENT(CustomizationSampleCard, Component)

public:
    static constexpr engine::Vector2 size{220.0f, 224.0f};

    // Puts its parts on the sample that all cards are copied from.
    static void Build(ui::CardButton& sample);
    void Show(const garage::ColorCustomizationValue& color, garage::ColorCustomizablePart part, bool isEquipped);
    void Show(const garage::HornCustomizationValue& sound, garage::CustomizationItemState state);

    engine::Ref<engine::Image> _colorImg;
    engine::Ref<engine::Image> _soundIcon; // on it
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> cost;
    FIELDS(_colorImg, _soundIcon, title, cost)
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

    // Cash, of what has no price of its own.
    static constexpr int COLOR_PRICE = 2000;
    static constexpr int SOUND_PRICE = 5000;

    static void Build(engine::SceneObject& root);

    Ref<ui::NamedTabs> _partSelector;
    Ref<ui::CardButtonsSelector> _cardSelector;
    Ref<engine::InputField> _truckNameInputField;
    std::vector<ChosenColor> _chosen; // by tab
    Ref<engine::Label> _totalCostTxt;
    Ref<engine::Button> _buyBtn; // or puts on what he has
    Ref<engine::AudioSource> _soundPreviewSource;
    FIELDS(_partSelector, _cardSelector, _truckNameInputField, _chosen, _totalCostTxt, _buyBtn, _soundPreviewSource)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void SetTruckName(const std::string& name);
    void OnPartSelected(int tab);
    void OnCardSelected(Ref<ui::CardButton> card);
    void ShowChoice(); // on the bus, and what it costs
    void ShowButton(const char* words, const std::string& price, bool canPress);
    void BuyClicked();
    void BuyAll(); // all colours
    bool TryPay(const career::ItemBuyValueData& price, const std::function<void()>& purchase);
    void OpenAmenities();

    // --- Horns, and sounds for driving backwards: CustomizationSounds.cpp ---

    struct SoundKind;
    const SoundKind* GetSoundKind() const; // of the open tab, null for a colour
    const std::vector<garage::HornCustomizationValue>& GetSounds() const;
    void ShowSounds();
    void SelectSound(std::size_t place);
    void ShowSoundChoice();
    void ApplySound();
    garage::CustomizationItemState GetState(const garage::HornCustomizationValue& sound) const;

    garage::ColorCustomizablePart GetPart() const; // that of the open tab
    const std::vector<garage::ColorCustomizationValue>& GetColors(garage::ColorCustomizablePart part) const;
    // Null for a colour that the catalogue doesn't offer any more.
    const garage::ColorCustomizationValue* FindShownColor(garage::ColorCustomizablePart part) const;
    career::ItemBuyValueData GetTotalCost() const;

    std::string _selectedTruckUniqueID;
    Ref<garage::TruckCustomizationSO> _selectedTruckCustomizationSO;
    std::map<garage::ColorCustomizablePart, const garage::ColorCustomizationValue*> _cart; // not paid for yet
    const garage::HornCustomizationValue* _sound = nullptr;                                // the chosen one
};

} // namespace menus
