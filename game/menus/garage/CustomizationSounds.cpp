// What the customization screen sells to be heard: horns, and sounds for driving backwards.

#include "engine/assets/Resources.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/ui/Theme.h"

#include <algorithm>

using namespace engine;
using career::ItemBuyValueData;
using garage::CustomizationItemState;
using garage::GarageSaveData;
using garage::GarageSaveItem;
using garage::HornCustomizationValue;
using garage::TruckCustomizationSO;

namespace menus {

// What a tab sells, and where a bus keeps it.
struct CustomizationScreenControllerV2::SoundKind {
    std::vector<HornCustomizationValue> TruckCustomizationSO::* offers;
    std::string GarageSaveItem::* mounted;
    std::vector<std::string> GarageSaveItem::* bought;
    void (*mount)(const std::string& uniqueID, const std::string& path);
    void (*addBought)(const std::string& uniqueID, const std::string& path);
};

const CustomizationScreenControllerV2::SoundKind* CustomizationScreenControllerV2::GetSoundKind() const {
    static constexpr SoundKind horns{&TruckCustomizationSO::hornCustomizationValues, &GarageSaveItem::hornFileLocation,
                                     &GarageSaveItem::purchasedHorns, GarageSaveData::SetHornAsEquipped,
                                     GarageSaveData::AddPurchasedHorn};
    static constexpr SoundKind reverseSounds{
        &TruckCustomizationSO::reverseSoundCustomizationValues, &GarageSaveItem::reverseSoundFileLocation,
        &GarageSaveItem::purchasedReverseSounds, GarageSaveData::SetReverseSoundAsEquipped,
        GarageSaveData::AddPurchasedReverseSound};
    const int tab = _partSelector->GetChosen();
    return tab == 2 ? &horns : tab == 3 ? &reverseSounds : nullptr;
}

static ItemBuyValueData GetPrice(const HornCustomizationValue& sound) {
    const garage::Prices& prices = sound.pricedCustomizationType.itemBuyValueDatas;
    return prices.empty() ? ItemBuyValueData::Cash(CustomizationScreenControllerV2::SOUND_PRICE) : prices.front();
}

void CustomizationSampleCard::Show(const HornCustomizationValue& sound, CustomizationItemState state) {
    _colorImg->SetColor(ui::colors::sky);
    _soundIcon->GetObject().SetActive(true);
    title->SetText(sound.name);
    cost->SetText(state == CustomizationItemState::Equipped ? "On your bus"
                  : state == CustomizationItemState::Bought ? "Yours"
                                                            : GetPriceText(GetPrice(sound)));
}

const std::vector<HornCustomizationValue>& CustomizationScreenControllerV2::GetSounds() const {
    return (*_selectedTruckCustomizationSO).*GetSoundKind()->offers;
}

// The one that came with the bus is his, too.
CustomizationItemState CustomizationScreenControllerV2::GetState(const HornCustomizationValue& sound) const {
    const GarageSaveItem& bus = *GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    if (bus.*GetSoundKind()->mounted == sound.clipLocation) {
        return CustomizationItemState::Equipped;
    }
    const bool isOwn =
        sound.pricedCustomizationType.customizationState.customizationItemState == CustomizationItemState::Equipped ||
        std::ranges::count(bus.*GetSoundKind()->bought, sound.clipLocation) > 0;
    return isOwn ? CustomizationItemState::Bought : CustomizationItemState::NotBought;
}

void CustomizationScreenControllerV2::ShowSounds() {
    const std::vector<HornCustomizationValue>& sounds = GetSounds();
    _cardSelector->Initialize<CustomizationSampleCard>(
        static_cast<int>(sounds.size()), [&](CustomizationSampleCard& card, int i) {
            const HornCustomizationValue& sound = sounds[static_cast<std::size_t>(i)];
            card.Show(sound, GetState(sound));
        });
    const auto shown = std::ranges::find_if(sounds, [this](const HornCustomizationValue& sound) {
        return _sound ? &sound == _sound : GetState(sound) == CustomizationItemState::Equipped;
    });
    _sound = shown != sounds.end() ? &*shown : nullptr;
    if (_sound) {
        _cardSelector->SetCardAsSelected(
            _cardSelector->GetCardButtons()[static_cast<std::size_t>(_sound - sounds.data())], false);
    }
    ShowSoundChoice();
}

void CustomizationScreenControllerV2::SelectSound(std::size_t place) {
    _sound = &GetSounds().at(place);
    _soundPreviewSource->Stop();
    _soundPreviewSource->PlayOneShot(Resources::Load<AudioClip>(_sound->clipLocation));
    ShowSoundChoice();
}

void CustomizationScreenControllerV2::ShowSoundChoice() {
    const CustomizationItemState state = _sound ? GetState(*_sound) : CustomizationItemState::Equipped;
    const bool isForSale = state == CustomizationItemState::NotBought;
    ShowButton(isForSale ? "Buy" : "Mount", isForSale ? GetPriceText(GetPrice(*_sound)) : " ",
               state != CustomizationItemState::Equipped);
}

void CustomizationScreenControllerV2::ApplySound() {
    if (!_sound || GetState(*_sound) == CustomizationItemState::Equipped) {
        return;
    }
    if (GetState(*_sound) == CustomizationItemState::Bought) {
        GetSoundKind()->mount(_selectedTruckUniqueID, _sound->clipLocation);
    } else if (TryPay(GetPrice(*_sound),
                      [this] { GetSoundKind()->addBought(_selectedTruckUniqueID, _sound->clipLocation); })) {
        career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::CustomizeHorn_ReverseAndTier, 1);
    }
    ShowSounds();
}

} // namespace menus
