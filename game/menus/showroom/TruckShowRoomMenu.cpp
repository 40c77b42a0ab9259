#include "game/menus/showroom/TruckShowRoomMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/NotificationSaveData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/showroom/BusMasterLevelGate.h"
#include "game/menus/showroom/GetYourFirstTruck.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using career::PlayerData;
using garage::BusType;
using garage::GarageSaveData;
using garage::NotificationSaveData;
using garage::VehicleSO;

namespace menus {

COMPONENT_CODE(TruckShowRoomMenu)

static const garage::VehicleInfoSO& GetCatalogue() { return *garage::GarageInfo::Get().truckInfo; }

void TruckShowRoomMenu::OnInit() {
    CanvasScreen::OnInit();
    _truckTypes->OnChosen.Add(this, &TruckShowRoomMenu::TruckTypeCardSelected);
    _truckCards->OnCardButtonSelected.Add(this, &TruckShowRoomMenu::TruckCardSelected);
    _paints->OnChosen.Add(this, [this](int) { ShowBus(); });
    _purchaseButton->OnClicked.Add(this, &TruckShowRoomMenu::PurchaseButtonClicked);
    _amenitiesButton->OnClicked.Add(this, [this] {
        GetScreenController()->UpdateScreen(amenitiesScreen, ui::ScreenParameter::OpenExclusive().SetData(
                                                                 AmenitiesScreenParameters{_selected->vehicleID, ""}));
    });
    _fullScreenButton->OnClicked.Add(this, [this] { ShowFullScreen(!_isFullScreen); });
    _lockButton->OnClicked.Add(this, &TruckShowRoomMenu::LockButtonClicked);
    _rentTruckButton->OnClicked.Add(this, &TruckShowRoomMenu::RentButtonClicked);
}

// A dot for each model that the player may buy since he was here last.
static void AddNews() {
    std::vector<garage::VehicleID> open;
    for (const Ref<VehicleSO>& model : GetCatalogue().vehicleSOs) {
        if (!BusMasterLevelGate::IsLocked(PlayerData::Instance()->gameLevel, model->GetRequiredLevel())) {
            open.push_back(model->vehicleID);
        }
    }
    NotificationSaveData::AddTruckNotificationSaveItem(open);
}

void TruckShowRoomMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Resources::Load<ui::NotificationDataSO>("Badges/NewTrucks")->SetHasNotification(false);
    ShowFullScreen(false);
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "BusShowRoom"}));
    AddNews();
    _visit = Visit{.startedAt = Time::GetRealNow(), .cashAtOpen = PlayerData::Instance()->cash};
    const auto wish = GetScreenController()->TryGetCustomScreenData<ShowRoomScreenParameters>(screenId);
    const auto& types = GetCatalogue().truckTypeAndLevelDatas;
    const auto type =
        std::ranges::find(types, wish ? wish->truckType : BusType::None, &garage::TruckTypeAndLevelData::truckType);
    const int wanted = type != types.end() ? static_cast<int>(type - types.begin()) + 1 : 0;
    if (wanted > 0) {
        _visit->entry = "class_link";
    }
    const int tab = wish ? wanted : _truckTypes->GetChosen(); // back from the slots, he finds the bus that needs one
    const garage::VehicleID last = _selected ? _selected->vehicleID : garage::VehicleID::None;
    _truckTypes->ChooseSilently(tab);
    TruckTypeCardSelected(tab);
    const garage::VehicleID model = wish ? wish->truckID : last;
    if (const Ref<ui::CardButton> card = FindCard(model)) {
        _visit->entry = wish ? "bus_link" : _visit->entry;
        _isChoosingItself = true;
        _truckCards->OnCardSelected(card);
        _isChoosingItself = false;
    }
}

void TruckShowRoomMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    if (_selected) { // he has looked at it, also when the showroom chose it
        NotificationSaveData::SetClicked(_selected->vehicleID);
    }
    EndVisit();
    YardCamera::ShowYardWithOwnBus();
}

// --- Browsing ---

void TruckShowRoomMenu::ShowFullScreen(bool isFullScreen) {
    _isFullScreen = isFullScreen;
    for (const Ref<SceneObject>& part : _menuElements) {
        part->SetActive(!isFullScreen);
    }
    if (isFullScreen) {
        YardCamera::ShowBusIn({{0.04f, 0.08f}, {0.96f, 0.85f}});
    } else {
        ShowBusInFrame(*this);
    }
}

void TruckShowRoomMenu::TruckTypeCardSelected(int tab) {
    std::vector<Ref<VehicleSO>> models = GetCatalogue().vehicleSOs;
    if (tab > 0) {
        GetCatalogue().TryGetTruckSOList(
            GetCatalogue().truckTypeAndLevelDatas[static_cast<std::size_t>(tab - 1)].truckType, models);
    }
    std::ranges::stable_sort(models, {}, [](const Ref<VehicleSO>& model) { return model->priceData.buyingValue; });
    _truckCards->Initialize<ShowRoomTruckCard>(
        static_cast<int>(models.size()),
        [&models](ShowRoomTruckCard& card, int i) { card.Show(*models[static_cast<std::size_t>(i)]); });
    if (!models.empty()) {
        _isChoosingItself = true;
        _truckCards->SetFirstCardAsSelected();
        _isChoosingItself = false;
    }
}

Ref<ui::CardButton> TruckShowRoomMenu::FindCard(garage::VehicleID model) const {
    const auto& cards = _truckCards->GetCardButtons();
    const auto card = std::ranges::find(
        cards, model, [](const Ref<ui::CardButton>& one) { return one->GetComponent<ShowRoomTruckCard>()->truckID; });
    return card != cards.end() ? *card : nullptr;
}

void TruckShowRoomMenu::TruckCardSelected(Ref<ui::CardButton> card) {
    if (!card || !GetCatalogue().TryGetTruckSO(card->GetComponent<ShowRoomTruckCard>()->truckID, _selected)) {
        return;
    }
    RecordBusSelected();
    ShowBus();
    if (!_isChoosingItself) {
        NotificationSaveData::SetClicked(_selected->vehicleID);
        card->GetComponent<ShowRoomTruckCard>()->HideDot();
    }
    UpdateTruckDisplayDetailsCard();
}

void TruckShowRoomMenu::ShowBus() {
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard || !_selected) {
        return;
    }
    const bool isAsItComes = _paints->GetChosen() == 0;
    yard->Show(_selected->GenerateBaseTruck(), isAsItComes ? garage::GetCompanyLivery() : _selected->livery);
}

void TruckShowRoomMenu::UpdateTruckDisplayDetailsCard() {
    const VehicleSO& model = *_selected;
    _truckDetailsDisplayCard->Open(model.GenerateBaseTruck());
    const bool isSoldHere = model.purchaseType == garage::TruckPurchaseType::Showroom;
    _priceText->SetText(isSoldHere ? " " : Format("Go to {0}", engine::ToText(model.purchaseType)));
    const int owned = GarageSaveData::GetNoOfTrucksOwnedFor(model.vehicleID);
    _noOfTrucksOwnedText->SetText(owned > 0 ? Format("{0} Owned", owned) : "");
    _priceText->GetObject().GetParent()->SetActive(!isSoldHere || owned > 0);
    std::string info = GetPurchaseInfo();
    if (CanRent()) {
        info += (info.empty() ? "" : "\n") + TellOfLendersShare();
    }
    _purchaseInfoText->SetText(info);
    _purchaseInfoText->GetObject().SetActive(!info.empty());

    const bool isLocked = BusMasterLevelGate::IsLocked(PlayerData::Instance()->gameLevel, model.GetRequiredLevel());
    _lockButton->GetObject().SetActive(isLocked);
    _lockButton->GetObject().GetComponentInChildren<Label>(true)->SetText(
        Format("Master Level {0}", model.GetRequiredLevel()));
    _purchaseButton->GetObject().SetActive(!isLocked && model.purchaseType != garage::TruckPurchaseType::Event);
    const char* const wayThere = !isSoldHere                                   ? "Go there"
                                 : IsMissingBusSlotSkill()                     ? "Skills"
                                 : garage::BusDeals::FindLevelForMissingSlot() ? "Level up"
                                 : NeedsSlotFirst()                            ? "More slots"
                                                                               : nullptr;
    wayThere ? ui::SetOffer(*_purchaseButton, wayThere) : SetOffer(*_purchaseButton, "Buy", model.priceData);
    _rentTruckButton->GetObject().SetActive(CanRent());
    _paints->GetObject().SetActive(!CanRent()); // there is room for one of them
}

// Money for the bus comes first, unless no slot is for sale yet.
bool TruckShowRoomMenu::NeedsSlotFirst() const {
    return !GarageSaveData::CanBuy() &&
           (garage::BusDeals::FindLevelForMissingSlot() || career::CurrencyHelper::CanBuy({_selected->priceData}));
}

bool TruckShowRoomMenu::CanRent() const {
    garage::VehicleID rented{};
    return !BusMasterLevelGate::IsLocked(PlayerData::Instance()->gameLevel, _selected->GetRequiredLevel()) &&
           _selected->canBeRented && !GarageSaveData::HasTrucks() && !GarageSaveData::TryGetRentedTruck(rented);
}

std::string TruckShowRoomMenu::GetPurchaseInfo() const {
    const int level = _selected->GetRequiredLevel();
    if (BusMasterLevelGate::IsLocked(PlayerData::Instance()->gameLevel, level)) {
        return Format("Opens at Master Level {0}", level);
    }
    if (_selected->purchaseType != garage::TruckPurchaseType::Showroom) {
        return Format("Buy This Bus From {0}", ToText(_selected->purchaseType));
    }
    if (garage::VehicleID rented{}; !GarageSaveData::HasTrucks() && GarageSaveData::TryGetRentedTruck(rented)) {
        return "You have already rented a bus";
    }
    if (const int watched = _selected->adNeedsToRent - garage::BusDeals::GetAdsToRent(*_selected);
        CanRent() && watched > 0) {
        return Format("{0}/{1}", watched, _selected->adNeedsToRent) + " ads watched";
    }
    if (std::string reason = TellOfMissingBusSlot(); !reason.empty()) {
        return reason;
    }
    const int slot = garage::BusDeals::GetPriceOfMissingSlot();
    const auto missing =
        career::CurrencyHelper::GetDeficitCommodities({_selected->priceData, career::ItemBuyValueData::Cash(slot)});
    if (!missing.empty()) {
        return "You need " + GetPriceText(missing.front()) + (slot > 0 ? " more, with its slot" : " more");
    }
    const auto garage = GarageSaveData::Instance();
    return GarageSaveData::CanBuy() ? ""
                                    : Format("Your garage is full: {0} of {1} slots taken",
                                             garage->currentlyOwnedTruckCount, GarageSaveData::GetNumberOfSlots());
}

// --- Reports ---

void TruckShowRoomMenu::RecordBusSelected() {
    if (!_visit || _isChoosingItself) {
        return;
    }
    _visit->lastBus = ToText(_selected->vehicleID);
    if (_visit->buses.insert(_visit->lastBus).second &&
        PlayerData::Instance()->gameLevel < _selected->GetRequiredLevel()) {
        ++_visit->lockedViewed;
    }
}

void TruckShowRoomMenu::EndVisit() {
    if (!_visit) {
        return;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::ShowroomVisitEventArgs{
        .entry = _visit->entry,
        .busesViewed = static_cast<int>(_visit->buses.size()),
        .lockedViewed = _visit->lockedViewed,
        .lastBus = _visit->lastBus,
        .purchasedBus = _visit->purchasedBus,
        .durationSec = RoundToInt(static_cast<float>(Time::GetRealNow() - _visit->startedAt)),
        .cashBalance = _visit->cashAtOpen});
    _visit.reset();
}

} // namespace menus
