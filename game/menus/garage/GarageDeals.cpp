// What the player buys and sells in his garage: slots, levels of the headquarters, repairs, and his buses.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/CompanyEvents.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/GarageInfo.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/CompanyTrucksTab.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using career::CurrencyHelper;
using career::ICurrencyResolver;
using career::ItemBuyValueData;
using career::PlayerData;
using career::ResourceArg;
using company::HeadQuartersSaveData;
using company::HeadQuatersLevelUpData;
using engine::Format;
using engine::Ref;
using engine::ToText;
using gameflow::MainMenuController;
using garage::GarageSaveData;
using ui::PopUpData;

namespace menus {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// False when the player can't pay; he is told then what he lacks.
static bool CanPay(const ItemBuyValueData& price, const char* context) {
    if (CurrencyHelper::CanBuy({price})) {
        return true;
    }
    ICurrencyResolver::Items deficit;
    MainMenuController::GetInstance()->ResolveDeficitCommodities({price}, deficit);
    const auto player = PlayerData::Instance();
    GetReports().LogEvent(analytics::InsufficientFundsEventArgs{
        .context = context,
        .currencyType = price.itemBuyValue == career::ItemBuyValue::Gems ? "gems" : "cash",
        .cashBalance = player->cash,
        .shortfall = deficit.empty() ? 0 : deficit.front().buyingValue,
        .masterLevel = player->gameLevel});
    return false;
}

// --- Slots ---

void CompanyTrucksTab::AddSlot() {
    const company::SlotData* slot =
        company::CommonSlotSO::GetBusSlots().Find(GarageSaveData::Instance()->noOfTruckCanBuy2 + 1);
    if (!slot || !garage::GarageInfo::Get().truckInfo->CanBuyTruckSlot() ||
        !CanPay(slot->itemBuyValueData, "slot_purchase")) {
        return;
    }
    PlayerData::InOneWriteWith<GarageSaveData>([&] {
        MainMenuController::GetInstance()->Buy({slot->itemBuyValueData},
                                               ResourceArg::ItemTypeAndID("Slot", Format("truck{0}", slot->slot)));
        GarageSaveData::AddNumberOfTruckCanBuyCount();
    });
    _freeSlotLook.Begin();
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::BuyTruckSlot, 1);
    GetReports().LogEvent(analytics::SlotPurchasedEventArgs{
        .cost = slot->itemBuyValueData.buyingValue,
        .currencyType = slot->itemBuyValueData.itemBuyValue == career::ItemBuyValue::Gems ? "gems" : "cash",
        .slotIndex = slot->slot,
        .totalSlots = GarageSaveData::Instance()->noOfTruckCanBuy2});
    CreateTruckCards();
}

void CompanyTrucksTab::ShowLockedSlot(int slot, int requiredLevel) {
    const int level = HeadQuartersSaveData::Instance()->currentLevel;
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "hq_level";
    report.requiredHqLevel = requiredLevel;
    report.levelGap = std::max(0, requiredLevel - level);
    report.capacityType = "bus_slot";
    report.owned = GarageSaveData::Instance()->noOfTruckCanBuy2;
    report.totalSlots = HeadQuatersLevelUpData::Get().GetTotalVehicleSlots();
    report.context = "garage";
    report.attemptedAction = "slot_unlock";
    report.itemId = Format("truck_slot_{0}", slot);
    report.itemType = "slot";
    GetReports().LogEvent(report);

    const company::HeadQuartersLevelUpItem* next = HeadQuatersLevelUpData::Get().Find(level + 1);
    const std::string price =
        next ? Format("\n\nLevel {0}, the {1}, costs {2} and needs master level {3}.", next->level, next->hqName,
                      foundation::CashFormatUtility::ToCashFormat(static_cast<int>(next->levelUpPrice)),
                      static_cast<int>(next->requiredPlayerLevel))
             : "";
    ui::ShowPopUp(*GetScreenController(),
                  PopUpData::YesAndNo(
                      "InSufficient HQ Level", Format("Reach HQ Level {0} to unlock this slot", requiredLevel) + price,
                      [this] { UpgradeHeadquarters(); }, "Level Up", "Close"));
}

void CompanyTrucksTab::UpgradeHeadquarters() {
    const company::HeadQuartersLevelUpItem* next =
        HeadQuatersLevelUpData::Get().Find(HeadQuartersSaveData::Instance()->currentLevel + 1);
    if (!next) {
        return;
    }
    if (static_cast<float>(PlayerData::Instance()->gameLevel) < next->requiredPlayerLevel) {
        return Refuse(Format("Reach Master Level {0} to unlock this.", static_cast<int>(next->requiredPlayerLevel)));
    }
    const ItemBuyValueData price = ItemBuyValueData::Cash(static_cast<int>(next->levelUpPrice));
    if (!CanPay(price, "hq_upgrade")) {
        return;
    }
    PlayerData::InOneWriteWith<HeadQuartersSaveData>([&] {
        MainMenuController::GetInstance()->Buy(
            {price}, ResourceArg::ItemTypeAndID("HqUgrade", Format("HqUpgrade_{0}", next->level)));
        HeadQuartersSaveData::UpdateHQLevel();
    });
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::GarageLevel, next->level);
    GetReports().LogEvent(analytics::HqUnlockedEventArgs{next->level, price.buyingValue});
    CreateTruckCards();
}

void CompanyTrucksTab::Refuse(const std::string& message) {
    ui::ShowPopUp(*GetScreenController(), PopUpData::Ok("Attention", message, {}, "Okay").SetWaring(true));
}

// --- Repairs ---

void CompanyTrucksTab::AskToRepair(const std::string& uniqueID) {
    const auto showAnew = [tab = Ref<CompanyTrucksTab>(this)] {
        if (tab) {
            tab->CreateTruckCards();
        }
    };
    facilities::BusRepairPopup::Open(uniqueID, *GetScreenController(), *MainMenuController::GetInstance(), showAnew,
                                     "garage");
}

// --- Selling ---

static bool IsValid(const garage::GarageSaveItem& bus) {
    const garage::ChasisSO* chasis = nullptr;
    return garage::GarageInfo::Get().chasisInfo->TryGetChasis(bus.truckBuildSaveData.chasisSaveData.chasisID, chasis);
}

static int GetSalePrice(const garage::GarageSaveItem& bus) {
    Ref<garage::VehicleSO> model;
    return garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus.truckID, model)
               ? garage::GarageHelper::GetTotalPriceOfTheTruck(*model, bus.GetCurrentCustomization(),
                                                               bus.truckBuildSaveData,
                                                               bus.partsSaveCollection.GetOverAllHealth())
               : 0;
}

void CompanyTrucksTab::AskToSell(const std::string& uniqueID) {
    const Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus) {
        return;
    }
    const int level = PlayerData::Instance()->gameLevel;
    const auto valid =
        std::ranges::count_if(GarageSaveData::Instance()->truckSaveDatas, [](const Bus& one) { return IsValid(*one); });
    analytics::ProgressionLockedEventArgs report;
    report.context = "garage";
    report.attemptedAction = "bus_sell";
    report.itemId = ToText(bus->truckID);
    report.itemType = "bus";
    if (level < sellBusEnableLevel) {
        report.lockType = "master_level";
        report.requiredLevel = sellBusEnableLevel;
        report.currentLevel = level;
        report.levelGap = sellBusEnableLevel - level;
        GetReports().LogEvent(report);
        return Refuse(Format("You need to reach Master Level {0} to sell buses.", sellBusEnableLevel));
    }
    if (valid <= 1 && IsValid(*bus)) {
        report.lockType = "bus_required";
        report.capacityType = "owned_bus";
        report.owned = static_cast<int>(valid);
        GetReports().LogEvent(report);
        return Refuse("You cannot sell your last remaining bus!");
    }
    const gameflow::CheckPointSaveDataItem* left = gameflow::JobHandOver::TryGetLeftRide();
    const std::string message =
        "Selling this bus will remove it from your garage and you will not be able to use it again. You will receive " +
        foundation::CashFormatUtility::ToCashFormat(GetSalePrice(*bus)) + " cash as a reward." +
        (left && left->busID == uniqueID ? "\n\nThe ride that you left in it ends with the sale, unpaid." : "");
    ui::ShowPopUp(*GetScreenController(), PopUpData::YesAndNo(
                                              "SELL THIS BUS?", message,
                                              [this, uniqueID] { OnSellButtonClicked(uniqueID); }, "Sell Bus", "Cancel")
                                              .SetWaring(true));
}

void CompanyTrucksTab::OnSellButtonClicked(const std::string& uniqueID) {
    const Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus) {
        return; // a second tap
    }
    const auto getBest = [] {
        const auto types = garage::GarageInfo::Get().truckInfo->GetTruckTypesOwnedByPlayer();
        return types.empty() ? garage::BusType::None : std::ranges::max(types);
    };
    const garage::BusType best = getBest();
    PlayerData::InOneWriteWith<GarageSaveData>([&] {
        ICurrencyResolver& wallet = *MainMenuController::GetInstance();
        wallet.Add(ItemBuyValueData::Cash(GetSalePrice(*bus)), ResourceArg::ItemTypeAndID("Bus", "BusSell"));
        GarageSaveData::DeleteTruckSaveData(uniqueID);
    });
    if (getBest() != best) {
        engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent();
    }
    engine::Scenes::FindFirst<YardBus>()->Show();
    CreateTruckCards();
}

} // namespace menus
