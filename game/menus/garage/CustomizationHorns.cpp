// The horns of the customization screen.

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
using garage::HornCustomizationValue;

namespace menus {

static ItemBuyValueData GetPrice(const HornCustomizationValue& horn) {
    const garage::Prices& prices = horn.pricedCustomizationType.itemBuyValueDatas;
    return prices.empty() ? ItemBuyValueData::Cash(CustomizationScreenControllerV2::HORN_PRICE) : prices.front();
}

void CustomizationSampleCard::Show(const HornCustomizationValue& horn, CustomizationItemState state) {
    _colorImg->SetColor(ui::colors::sky);
    _hornIcon->GetObject().SetActive(true);
    title->SetText(horn.name);
    cost->SetText(state == CustomizationItemState::Equipped ? "On your bus"
                  : state == CustomizationItemState::Bought ? "Yours"
                                                            : GetPriceText(GetPrice(horn)));
}

bool CustomizationScreenControllerV2::IsHornOpen() const {
    constexpr int hornTab = 2;
    return _partSelector->GetChosen() == hornTab;
}

// The one that came with the bus is his, too.
CustomizationItemState CustomizationScreenControllerV2::GetState(const HornCustomizationValue& horn) const {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    if (bus->hornFileLocation == horn.clipLocation) {
        return CustomizationItemState::Equipped;
    }
    const bool isOwn =
        horn.pricedCustomizationType.customizationState.customizationItemState == CustomizationItemState::Equipped ||
        std::ranges::count(bus->purchasedHorns, horn.clipLocation) > 0;
    return isOwn ? CustomizationItemState::Bought : CustomizationItemState::NotBought;
}

void CustomizationScreenControllerV2::ShowHorns() {
    const std::vector<HornCustomizationValue>& horns = _selectedTruckCustomizationSO->hornCustomizationValues;
    _cardSelector->Initialize<CustomizationSampleCard>(
        static_cast<int>(horns.size()), [&](CustomizationSampleCard& card, int i) {
            const HornCustomizationValue& horn = horns[static_cast<std::size_t>(i)];
            card.Show(horn, GetState(horn));
        });
    const auto shown = std::ranges::find_if(horns, [this](const HornCustomizationValue& horn) {
        return _horn ? &horn == _horn : GetState(horn) == CustomizationItemState::Equipped;
    });
    _horn = shown != horns.end() ? &*shown : nullptr;
    if (_horn) {
        _cardSelector->SetCardAsSelected(
            _cardSelector->GetCardButtons()[static_cast<std::size_t>(_horn - horns.data())], false);
    }
    ShowHornChoice();
}

void CustomizationScreenControllerV2::SelectHorn(std::size_t place) {
    _horn = &_selectedTruckCustomizationSO->hornCustomizationValues.at(place);
    _hornPreviewSource->Stop();
    _hornPreviewSource->PlayOneShot(Resources::Load<AudioClip>(_horn->clipLocation));
    ShowHornChoice();
}

void CustomizationScreenControllerV2::ShowHornChoice() {
    const CustomizationItemState state = _horn ? GetState(*_horn) : CustomizationItemState::Equipped;
    const bool isForSale = state == CustomizationItemState::NotBought;
    ShowButton(isForSale ? "Buy" : "Mount", isForSale ? GetPriceText(GetPrice(*_horn)) : " ",
               state != CustomizationItemState::Equipped);
}

void CustomizationScreenControllerV2::ApplyHorn() {
    if (!_horn || GetState(*_horn) == CustomizationItemState::Equipped) {
        return;
    }
    if (GetState(*_horn) == CustomizationItemState::Bought) {
        GarageSaveData::SetHornAsEquipped(_selectedTruckUniqueID, _horn->clipLocation);
    } else if (TryPay(GetPrice(*_horn),
                      [this] { GarageSaveData::AddPurchasedHorn(_selectedTruckUniqueID, _horn->clipLocation); })) {
        career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::CustomizeHorn_ReverseAndTier, 1);
    }
    ShowHorns();
}

} // namespace menus
