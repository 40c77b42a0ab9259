// What the player buys for his garage: slots and repairs.

#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/garage/CompanyTrucksTab.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using company::HeadQuartersSaveData;
using company::HeadQuatersLevelUpData;
using engine::Format;
using engine::Ref;
using gameflow::MainMenuController;
using garage::BusDeals;
using garage::GarageSaveData;

namespace menus {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// --- Slots ---

void CompanyTrucksTab::AddSlot() {
    if (BusDeals::TryBuySlot(*MainMenuController::GetInstance())) {
        CreateTruckCards();
    }
}

void CompanyTrucksTab::ShowLockedSlot(int number, int requiredLevel) {
    const company::HeadQuartersLevelUpItem& required = *HeadQuatersLevelUpData::Get().Find(requiredLevel);
    const int level = HeadQuartersSaveData::Instance()->currentLevel;
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "hq_level";
    report.currentLevel = level;
    report.requiredHqLevel = requiredLevel;
    report.levelGap = std::max(0, requiredLevel - level);
    report.capacityType = "bus_slot";
    report.owned = GarageSaveData::GetNumberOfSlots();
    report.totalSlots = HeadQuatersLevelUpData::Get().GetTotalVehicleSlots();
    report.redirectOffered = required.IsOpen();
    report.redirectTarget = required.IsOpen() ? "headquarters" : "";
    report.context = "garage";
    report.attemptedAction = "slot_unlock";
    report.itemId = Format("truck_slot_{0}", number);
    report.itemType = "slot";
    GetReports().LogEvent(report);

    PlayerLevelUpScreen::AskForHeadquarters(requiredLevel, "Insufficient HQ Level",
                                            Format("Reach HQ Level {0} to unlock this slot", requiredLevel), "",
                                            *GetScreenController());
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
