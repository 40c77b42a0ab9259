#pragma once
// RestStopMenu: what the driver can do for himself while the bus stands at a rest stop: eat, and sleep for as long as
// he pays. It takes the money and tells what it was for; how he is afterwards is the listener's business.

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "game/facilities/rest/FoodMenu.h"

namespace engine {
class Scene;
}

namespace facilities {

class PlayerParameter;

class RestStopMenu : public engine::Component {
    COMPONENT(RestStopMenu, Component)

public:
    // For a scene that is being built.
    static RestStopMenu& Add(engine::Scene& scene);

    // Opens it.
    void Initialize(PlayerParameter& playerParameter, career::ICurrencyResolver& currencyResolver);
    void Open();    // with the choice between the two
    void Close();   // the bus leaves
    void MakeWay(); // he may drive on, and has it aside
    bool IsOpen() const { return canvasGroup->interactable; }
    bool IsOnOffer() const { return _isOpen || _isFolded; } // as long as the bus stands there
    // For as long as something else has its place.
    void SetHidden(bool isHidden);

    static int GetPriceOfSleep(float share); // of a full night

    engine::Event<float> OnSleepWithoutAd; // paid: how rested he is now, 0..1
    engine::Event<float> OnSleepWithAd;
    engine::Event<> OnGetOut; // he would rather walk there

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Ref<engine::CanvasGroup> _foldedContainer; // the button that brings it back
    engine::Ref<engine::CanvasGroup> _optionContainer;
    engine::Ref<engine::Image> _overAllFillBar;
    engine::Ref<FoodMenu> _foodMenu;
    engine::Ref<engine::CanvasGroup> _sleepMenuContainer;
    engine::Ref<engine::Slider> _sleepSlider;
    engine::Ref<engine::Label> _hourText;
    engine::Ref<engine::Label> _sleepPercentage;
    engine::Ref<ui::PreviewBar> _sleepFilBar;
    engine::Ref<services::WatchAdButtonArray> _sleepWithAdButton;
    engine::Ref<engine::Button> _sleepWithoutAdButton;
    FIELDS(canvasGroup, _foldedContainer, _optionContainer, _overAllFillBar, _foodMenu, _sleepMenuContainer,
           _sleepSlider, _hourText, _sleepPercentage, _sleepFilBar, _sleepWithAdButton, _sleepWithoutAdButton)

    // For its buttons.
    void Fold(); // out of the way, for as long as the bus stands there
    void Unfold();
    void OpenFoodMenu();
    void OpenSleepMenu();
    void CloseSleepMenu();
    void Sleep();
    void SleepWithAd();

private:
    void WhenCreated();
    void ComeBack();
    float FindLongestSleep() const; // a value of the slider
    void OnSleepSliderValueChanged(float value);
    void FallAsleep(engine::Event<float>& event, float level);

    engine::Ref<PlayerParameter> _playerParameter;
    career::ICurrencyResolver* _currencyResolver = nullptr;
    float _sleepAmount = 1.0f; // before it
    bool _isOpen = false;
    bool _isFolded = false;
    bool _isAwake = true; // he can still choose how long he sleeps
};

} // namespace facilities
