#pragma once
// PetrolBunkUI: the screen on which the player buys fuel: at a pump as much as he wants, and on the road, where the
// tank has run dry, a part of it for twice the price or for an advertisement. It only asks: PetrolBunkController takes
// the money and fills the tank.

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/buttons/CardButton.h"
#include "game/ui/ride/NeedleGauge.h"

#include <array>
#include <functional>

namespace engine {
class AudioSource;
class Scene;
} // namespace engine

namespace facilities {

// PetrolBunkReached: at a pump. AdsAndGemsRefill: the tank is empty. None: closed.
GAME_ENUM(PetrolBunkUIMode, int, PetrolBunkReached, AdsAndGemsRefill, None)
// 30 % of a tank, half of one, and what is missing.
GAME_ENUM(FuelPreset, int, Liters30, Liters60, FullTank)

struct FuelOptionUI {
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Label> litres;
    engine::Ref<ui::CardButton> card;
    RECORD(FuelOptionUI, button, litres, card)
};

class PetrolBunkUI : public engine::Component {
    COMPONENT(PetrolBunkUI, Component)

public:
    static constexpr float LOW_FUEL_THRESHOLD = 0.3f; // share of the tank
    static constexpr float full = 0.99f;

    // For a scene that is being built.
    static PetrolBunkUI& Add(engine::Scene& scene);

    // What is in the tank as a share of it, and its size in litres. A full tank gets only a word.
    void Open(float currentFuelPercent, float capacity);
    void TellEnough(); // at a pump: he needs no more for this ride
    // Doesn't take the place of the pump's. `gift` is what the player gets who buys nothing, in litres.
    void OpenAdsPopup(float currentFuelPercent, float capacity, float gift);
    void Close();
    bool IsOpen() const { return _petrolBunkUIMode != PetrolBunkUIMode::None; }
    PetrolBunkUIMode GetPetrolBunkUIMode() const { return _petrolBunkUIMode; }

    // What is chosen: never more than fits into the tank.
    float GetCapacityFromPetrolSlider() const;
    int GetCashFromPetrolSlider() const;
    void OnFuelOptionClicked(FuelPreset preset);

    engine::Event<PetrolBunkUIMode> OnClose; // with what it was
    // The price, and what shows the tank being filled once it is paid.
    engine::Event<int, const std::function<void()>&> OnFuelRefillClicked;
    engine::Event<> OnAdsRefill; // an advertisement was seen
    engine::Event<> OnCashRefill;

    // --- What it is built of ---

    float _pricePerLitre = 50.0f;
    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _heading;
    engine::Ref<engine::Label> _message;
    engine::Ref<ui::NeedleGauge> _fuelGauge;
    engine::Ref<engine::Label> _totalFuelPercent;
    engine::Ref<engine::SceneObject> _choice; // all that a full tank doesn't need
    engine::Ref<engine::Label> _advice;       // over it
    std::array<FuelOptionUI, 3> _fuelOptions;
    engine::Ref<engine::Slider> _petrolSlider;
    engine::Ref<engine::Label> _fuelQuantityText;
    engine::Ref<engine::Label> _fullTankPriceText;
    engine::Ref<services::WatchAdButtonArray> _adsButton;
    engine::Ref<engine::Button> _fillFuelButton;
    engine::Ref<engine::Label> _cash; // what the player has
    engine::Ref<engine::AudioSource> _audioSource;
    FIELDS(_pricePerLitre, _container, _heading, _message, _fuelGauge, _totalFuelPercent, _choice, _advice,
           _fuelOptions, _petrolSlider, _fuelQuantityText, _fullTankPriceText, _adsButton, _fillFuelButton, _cash,
           _audioSource)

    // For its buttons.
    void RefuelButtonListener();

private:
    void WhenCreated();
    void Show(PetrolBunkUIMode mode, float currentFuelPercent, float capacity);
    void Offer(FuelPreset preset);
    void ShowChoice();
    void UpdateFuelText(float share);
    void PlayRefuelFill();
    void EndRefuelFill();
    void SetInteractable(bool isInteractable);
    float GetMissing() const { return (1.0f - _currentFuelPercent) * _fuelTankCapacity; } // litres
    float GetPrice() const;                                                               // of a litre
    float GetLitres(FuelPreset preset) const;

    PetrolBunkUIMode _petrolBunkUIMode = PetrolBunkUIMode::None;
    float _currentFuelPercent = 0.0f; // 0..1
    float _fuelTankCapacity = 0.0f;   // litres
    float _selectedLitres = 0.0f;
    int _shownCash = 0;
    bool _isRefueling = false;
};

} // namespace facilities
