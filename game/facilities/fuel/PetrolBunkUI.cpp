#include "game/facilities/fuel/PetrolBunkUI.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/Theme.h"
#include "game/ui/buttons/Price.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <cmath>

using namespace engine;
using foundation::CashFormatUtility;

namespace facilities {

COMPONENT_CODE(PetrolBunkUI)

static int RoundToEven(float value) { return static_cast<int>(std::nearbyint(value)); }

void PetrolBunkUI::WhenCreated() {
    for (std::size_t i = 0; i < _fuelOptions.size(); ++i) {
        _fuelOptions[i].button->OnClicked.Add(this, [this, i] { OnFuelOptionClicked(static_cast<FuelPreset>(i)); });
    }
    _petrolSlider->OnChanged.Add(this, [this](float litres) {
        _selectedLitres = litres;
        ShowChoice();
    });
    _adsButton->OnAdWatchedEvent.Add(this, [this] {
        if (_petrolBunkUIMode == PetrolBunkUIMode::AdsAndGemsRefill) { // it may have been closed meanwhile
            OnAdsRefill.Raise();
        }
    });
}

// --- Opening and closing ---

void PetrolBunkUI::Open(float currentFuelPercent, float capacity) {
    Show(PetrolBunkUIMode::PetrolBunkReached, currentFuelPercent, capacity);
    const bool isFull = currentFuelPercent >= full;
    const bool isPoor = static_cast<float>(_shownCash) < GetPrice();
    _heading->SetText("Fuel station");
    _message->SetText(isFull ? "Your tank is full. Have a good trip!"
                             : "No cash for fuel now. Your pay comes at the end of the ride.");
    _message->GetObject().SetActive(isFull || isPoor);
    _choice->SetActive(!isFull && !isPoor);
    _petrolSlider->GetObject().SetActive(true);
    _adsButton->GetObject().SetActive(false);
    Offer(GetMissing() <= 30.0f ? FuelPreset::FullTank : FuelPreset::Liters30);
}

void PetrolBunkUI::TellEnough() { _advice->SetText("Enough for the whole way."); }

void PetrolBunkUI::OpenAdsPopup(float currentFuelPercent, float capacity, float gift) {
    if (_petrolBunkUIMode == PetrolBunkUIMode::PetrolBunkReached) {
        return;
    }
    Show(PetrolBunkUIMode::AdsAndGemsRefill, currentFuelPercent, capacity);
    _heading->SetText("Out of fuel");
    _message->SetText(
        Format("Brought to you, at twice the price.\nOr close this, and get {0:0.#} L for nothing.", gift));
    _message->GetObject().SetActive(true);
    _choice->SetActive(true);
    _petrolSlider->GetObject().SetActive(false);
    _adsButton->GetObject().SetActive(true);
    SetOffer(*_adsButton->GetComponent<Button>(), Format("{0} L free", RoundToEven(GetLitres(FuelPreset::Liters30))),
             ui::Cost::Film());
    OnFuelOptionClicked(FuelPreset::Liters30);
}

void PetrolBunkUI::Show(PetrolBunkUIMode mode, float currentFuelPercent, float capacity) {
    _petrolBunkUIMode = mode;
    _currentFuelPercent = Clamp01(currentFuelPercent);
    _fuelTankCapacity = capacity;
    _shownCash = career::PlayerData::Instance()->cash;
    _cash->SetText(CashFormatUtility::ToCashFormat(_shownCash));
    constexpr float difference = 1.0f; // litres, or it would be the same as a full tank
    for (std::size_t i = 0; i < _fuelOptions.size(); ++i) {
        const auto preset = static_cast<FuelPreset>(i);
        const bool isRest = preset == FuelPreset::FullTank;
        _fuelOptions[i].litres->SetText(isRest ? "Full" : Format("{0} L", RoundToEven(GetLitres(preset))));
        _fuelOptions[i].button->GetObject().SetActive(isRest || GetLitres(preset) < GetMissing() - difference);
    }
    _advice->SetText("Choose how much, then pay.");
    _petrolSlider->SetRange(0.0f, GetMissing());
    _fullTankPriceText->SetText(Format("{0:0}/L", GetPrice()));
    UpdateFuelText(_currentFuelPercent);
    SetInteractable(true);
    _container->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
}

void PetrolBunkUI::Close() {
    if (!IsOpen() || _isRefueling) {
        return; // what was paid flows into the tank first
    }
    _container->Show(false);
    OnClose.Raise(std::exchange(_petrolBunkUIMode, PetrolBunkUIMode::None));
}

// --- How much, and for how much ---

float PetrolBunkUI::GetPrice() const {
    return _petrolBunkUIMode == PetrolBunkUIMode::AdsAndGemsRefill ? 2.0f * _pricePerLitre : _pricePerLitre;
}

float PetrolBunkUI::GetLitres(FuelPreset preset) const {
    switch (preset) {
    case FuelPreset::Liters30:
        return 0.3f * _fuelTankCapacity;
    case FuelPreset::Liters60:
        return 0.5f * _fuelTankCapacity;
    default:
        return GetMissing();
    }
}

float PetrolBunkUI::GetCapacityFromPetrolSlider() const { return std::min(_selectedLitres, GetMissing()); }

int PetrolBunkUI::GetCashFromPetrolSlider() const {
    constexpr float hair = 0.01f; // what rounding adds costs nothing
    return static_cast<int>(std::ceil(GetCapacityFromPetrolSlider() * GetPrice() - hair));
}

// As much of it as he can pay. He may choose more, and hears then what he lacks.
void PetrolBunkUI::Offer(FuelPreset preset) {
    OnFuelOptionClicked(preset);
    if (const float affordable = std::floor(static_cast<float>(_shownCash) / GetPrice());
        affordable < _selectedLitres) {
        _selectedLitres = affordable;
        _petrolSlider->SetValueSilently(affordable);
        ShowChoice();
    }
}

void PetrolBunkUI::OnFuelOptionClicked(FuelPreset preset) {
    _selectedLitres = std::min(GetLitres(preset), GetMissing());
    _petrolSlider->SetValueSilently(_selectedLitres);
    ShowChoice();
}

void PetrolBunkUI::ShowChoice() {
    const float litres = GetCapacityFromPetrolSlider();
    for (std::size_t i = 0; i < _fuelOptions.size(); ++i) {
        const float offered = std::min(GetLitres(static_cast<FuelPreset>(i)), GetMissing());
        _fuelOptions[i].card->SetSelected(std::abs(offered - litres) < 0.5f);
    }
    _fuelQuantityText->SetText(Format("{0:0.#} L", litres)); // so that litres and price give the sum
    SetOffer(*_fillFuelButton, "Fuel", ui::Cost{ui::Icon::Cash, GetCashFromPetrolSlider()});
    _fuelGauge->SetShares(_currentFuelPercent, _currentFuelPercent + litres / _fuelTankCapacity);
    _fillFuelButton->SetInteractable(GetCashFromPetrolSlider() > 0);
}

void PetrolBunkUI::UpdateFuelText(float share) {
    _totalFuelPercent->SetText(
        Format("{0} / {1} L", RoundToEven(share * _fuelTankCapacity), RoundToEven(_fuelTankCapacity)));
    _totalFuelPercent->SetColor(share <= LOW_FUEL_THRESHOLD ? ui::colors::berry : ui::colors::ink);
}

// --- Buying ---

void PetrolBunkUI::RefuelButtonListener() {
    if (_isRefueling || !IsOpen()) {
        return;
    }
    if (_petrolBunkUIMode == PetrolBunkUIMode::AdsAndGemsRefill) {
        OnCashRefill.Raise();
    } else {
        OnFuelRefillClicked.Raise(GetCashFromPetrolSlider(), [this] { PlayRefuelFill(); });
    }
}

void PetrolBunkUI::SetInteractable(bool isInteractable) {
    _isRefueling = !isInteractable;
    _fillFuelButton->SetInteractable(isInteractable);
    _petrolSlider->SetInteractable(isInteractable);
    for (const FuelOptionUI& option : _fuelOptions) {
        option.button->SetInteractable(isInteractable);
    }
}

// The needle rises, and the cash falls.
void PetrolBunkUI::PlayRefuelFill() {
    constexpr float seconds = 3.0f;
    SetInteractable(false);
    _audioSource->Play();
    const float goal = _currentFuelPercent + GetCapacityFromPetrolSlider() / _fuelTankCapacity;
    TweenValue(
        this, [this] { return _fuelGauge->GetShare(); },
        [this, goal](float share) {
            _fuelGauge->SetShares(share, goal);
            UpdateFuelText(share);
        },
        goal, seconds)
        .SetEase(Ease::Linear)
        .OnCompleted.Add(this, &PetrolBunkUI::EndRefuelFill);
    const int cash = career::PlayerData::Instance()->cash;
    Count(
        this, std::exchange(_shownCash, cash), cash,
        [this](std::int64_t shown) { _cash->SetText(CashFormatUtility::ToCashFormat(static_cast<double>(shown))); },
        seconds);
}

void PetrolBunkUI::EndRefuelFill() {
    _audioSource->Stop();
    _audioSource->PlayOneShot(Resources::Load<AudioClip>("Sounds/Fuel/Nozzle"));
    _currentFuelPercent = _fuelGauge->GetShare();
    SetInteractable(true);
    Close();
}

} // namespace facilities
