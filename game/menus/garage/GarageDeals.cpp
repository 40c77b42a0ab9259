// What the player buys for his garage: slots, levels of the headquarters, and repairs.

#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/garage/CompanyTrucksTab.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using career::PlayerData;
using company::CompanyDeals;
using company::HeadQuartersSaveData;
using company::HeadQuatersLevelUpData;
using engine::Format;
using engine::Ref;
using gameflow::MainMenuController;
using garage::BusDeals;
using garage::GarageSaveData;
using ui::PopUpData;

namespace menus {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// --- Slots ---

void CompanyTrucksTab::AddSlot() {
    if (BusDeals::TryBuySlot(*MainMenuController::GetInstance())) {
        _freeSlotLook.Begin();
        CreateTruckCards();
    }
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

    const company::HeadQuartersLevelUpItem* next = CompanyDeals::FindNextLevel();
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
    const company::HeadQuartersLevelUpItem* next = CompanyDeals::FindNextLevel();
    if (next && static_cast<float>(PlayerData::Instance()->gameLevel) < next->requiredPlayerLevel) {
        return Refuse(Format("Reach Master Level {0} to unlock this.", static_cast<int>(next->requiredPlayerLevel)));
    }
    if (CompanyDeals::TryUpgradeHeadquarters(*MainMenuController::GetInstance())) {
        CreateTruckCards();
    }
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

} // namespace menus
