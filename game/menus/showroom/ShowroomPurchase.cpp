// Buying and renting the model that the showroom shows.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using career::CurrencyHelper;
using career::ICurrencyResolver;
using career::ItemBuyValue;
using career::PlayerData;
using engine::Format;
using engine::Resources;
using engine::StoredSettings;
using engine::ToText;
using gameflow::MainMenuController;
using garage::GarageSaveData;
using ui::PopUpData;
using ui::ScreenParameter;

namespace menus {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

static std::string GetWords(garage::VehicleID model) { return jobs::GetPlainName(ToText(model)); }

static std::string GetCurrency(const career::ItemBuyValueData& price) {
    return price.itemBuyValue == ItemBuyValue::Gems ? "gems" : "cash";
}

void TruckShowRoomMenu::PurchaseButtonClicked() {
    if (!_nextBusLook.IsOver()) {
        return;
    }
    const career::ItemBuyValueData price = _selected->priceData;
    if (!CurrencyHelper::CanBuy({price})) {
        return ExplainMissingMoney();
    }
    if (!GarageSaveData::CanBuy()) {
        return ExplainFullGarage();
    }
    std::string uniqueID;
    PlayerData::InOneWriteWith<GarageSaveData>([&] {
        if (GarageSaveData::CreateTruckSaveData(_selected->GenerateBaseTruck(), uniqueID)) {
            MainMenuController::GetInstance()->Buy(
                {price}, career::ResourceArg::ItemTypeAndID("Bus", GetWords(_selected->vehicleID)));
            GarageSaveData::Instance()->lastEquippedTruckUniqueId = uniqueID; // the yard shows it
        }
    });
    if (!uniqueID.empty()) {
        _nextBusLook.Begin();
        ShowNewBus();
    }
}

static void ReportPurchase(const garage::VehicleSO& model) {
    constexpr const char* everBought = "FirstTruckBought";
    if (!StoredSettings::HasKey(everBought)) {
        StoredSettings::SetInt(everBought, 1);
        StoredSettings::SetInt("zel_first_bus_purchase_session", PlayerData::GetSessionNumber());
        StoredSettings::Save();
        GetReports().LogEvent(analytics::ConversionEventArgs::Log("first_bus_bought"));
    }
    const std::string id(ToText(model.vehicleID));
    GetReports().LogEvent(
        analytics::CustomEventArgs::Log({"Bus", "BoughtBus", std::string(ToText(model.truckType)), id,
                                         "Master_" + std::to_string(PlayerData::Instance()->gameLevel)}));
    GetReports().LogEvent(analytics::BusPurchasedEventArgs{
        .busId = id,
        .busType = engine::ToLower(ToText(model.truckType)),
        .price = model.priceData.buyingValue,
        .currencyType = GetCurrency(model.priceData),
        .source = "showroom",
        .totalBusesOwned = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size())});
}

void TruckShowRoomMenu::ShowNewBus() {
    ReportPurchase(*_selected);
    _visit->purchasedBus = ToText(_selected->vehicleID);
    UpdateTruckDisplayDetailsCard();
    Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent(); // work for it
    GetScreenController()->UpdateScreen(
        ui::screens::rewards, ScreenParameter::OpenAndFocus().SetData(
                                  std::vector<ui::RewardData>{{.rewardType = ui::RewardType::Bus,
                                                               .rewardName = _selected->vehicleName,
                                                               .rewardDescription = "New Bus Added to Garage",
                                                               .rewardIcon = _selected->vehicleIcon,
                                                               .animationSound = ui::SoundType::TruckPurchase}}));
}

// --- Why it isn't possible ---

void TruckShowRoomMenu::ExplainMissingMoney() {
    const auto player = PlayerData::Instance();
    const career::ItemBuyValueData& price = _selected->priceData;
    const bool isHint = player->onBoardingStep == career::OnBoardingStep::ShowroomIntro ||
                        player->onBoardingStep == career::OnBoardingStep::MilestonesIntro;
    if (isHint && price.itemBuyValue == ItemBuyValue::Cash) {
        ui::ShowPopUp(*GetScreenController(),
                      PopUpData::YesAndNo(
                          "Insufficient Cash",
                          "Tap <color=#D35400>Quick Jobs</color> to <color=#D35400>drive buses for "
                          "hire</color> and earn cash. Return once you've saved enough to buy your "
                          "own bus.",
                          [this] { OpenQuickJobs(); }, "Quick Job", "Close"));
    } else {
        ICurrencyResolver::Items deficit;
        MainMenuController::GetInstance()->ResolveDeficitCommodities({price}, deficit);
    }
    const int missing = std::max(0, price.buyingValue - CurrencyHelper::GetCurrency(price.itemBuyValue));
    GetReports().LogEvent(
        analytics::BusPurchaseFailEventArgs{.busName = GetWords(_selected->vehicleID),
                                            .busType = engine::ToLower(ToText(_selected->truckType)),
                                            .reason = "insufficient_currency",
                                            .segmentGrind = player->noOfTripFinishCount > 14 ? "strong" : "weak",
                                            .earlyRides = player->noOfTripFinishCount,
                                            .earlyAdWatched = player->lifeTimeAdWatched,
                                            .shortfallCash = price.itemBuyValue == ItemBuyValue::Gems ? 0 : missing,
                                            .deviceTier = StoredSettings::GetText("zel_device_tier")});
    GetReports().LogEvent(analytics::InsufficientFundsEventArgs{.context = "bus_purchase",
                                                                .currencyType = GetCurrency(price),
                                                                .cashBalance = player->cash,
                                                                .shortfall = missing,
                                                                .masterLevel = player->gameLevel});
}

void TruckShowRoomMenu::ExplainFullGarage() {
    const auto garage = GarageSaveData::Instance();
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "slot_full";
    report.capacityType = "bus_slot";
    report.owned = static_cast<int>(garage->truckSaveDatas.size());
    report.totalSlots = garage->noOfTruckCanBuy2;
    report.context = "showroom";
    report.attemptedAction = "bus_purchase";
    report.itemId = ToText(_selected->vehicleID);
    report.itemType = "bus";
    GetReports().LogEvent(report);
    const auto openGarage = [this] {
        GetScreenController()->UpdateScreen(ui::screens::garage, ScreenParameter::OpenExclusive());
    };
    ui::ShowPopUp(*GetScreenController(),
                  ui::PopUpDataWithImage::Ok("Alert", "Your garage is full of buses, unlock more slots.", "TruckSlot",
                                             openGarage, "Ok"));
}

void TruckShowRoomMenu::LockButtonClicked() {
    const int level = PlayerData::Instance()->gameLevel;
    const int required = _selected->GetRequiredLevel();
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "master_level";
    report.requiredLevel = required;
    report.currentLevel = level;
    report.levelGap = std::max(0, required - level);
    report.context = "showroom";
    report.attemptedAction = "bus_preview";
    report.itemId = ToText(_selected->vehicleID);
    report.itemType = "bus";
    GetReports().LogEvent(report);
    ui::ShowPopUp(*GetScreenController(),
                  PopUpData::Ok("InSufficient Master Level",
                                Format("Reach Master Level {0} to unlock this bus. Each contract that you drive brings "
                                       "you nearer.",
                                       required),
                                {}, "Ok"));
}

// --- Renting ---

void TruckShowRoomMenu::RentButtonClicked() {
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::RentTruck,
                                                     [screen = Ref<TruckShowRoomMenu>(this)](services::RewardGiven) {
                                                         if (screen) {
                                                             screen->RentCurrentSelectedTruck();
                                                         }
                                                     });
}

// Some models take several advertisements; a setting remembers how many are left.
void TruckShowRoomMenu::RentCurrentSelectedTruck() {
    const std::string key = std::string(ToText(_selected->vehicleID)) + "_rent";
    const int left = StoredSettings::GetInt(key, _selected->adNeedsToRent) - 1;
    StoredSettings::SetInt(key, left > 0 ? left : _selected->adNeedsToRent);
    StoredSettings::Save();
    if (left > 0) {
        _purchaseInfoText->SetText(Format("{0}/{1}", _selected->adNeedsToRent - left, _selected->adNeedsToRent));
        _purchaseInfoText->GetObject().SetActive(true);
        return;
    }
    GarageSaveData::RentTruck(_selected->vehicleID);
    UpdateTruckDisplayDetailsCard();
    GetScreenController()->UpdateScreen(ui::screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab));
}

void TruckShowRoomMenu::OpenQuickJobs() {
    GetScreenController()->UpdateScreen(ui::screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab));
}

} // namespace menus
