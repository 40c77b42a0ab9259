#include "game/menus/garage/BusSale.h"

#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/YardBus.h"
#include "game/ui/popups/PopUpData.h"

#include <algorithm>

using garage::BusDeals;
using garage::GarageSaveData;
using ui::PopUpData;

namespace menus {

static void ReportSaleLock(const garage::SaleLock& lock, const garage::GarageSaveItem& bus) {
    analytics::ProgressionLockedEventArgs report;
    report.lockType = lock.lockType;
    report.context = "garage";
    report.attemptedAction = "bus_sell";
    report.itemId = engine::ToText(bus.truckID);
    report.itemType = "bus";
    if (lock.lockType == "master_level") {
        report.requiredLevel = BusDeals::sellBusEnableLevel;
        report.currentLevel = career::PlayerData::Instance()->gameLevel;
        report.levelGap = report.requiredLevel - report.currentLevel;
    } else {
        report.capacityType = "owned_bus";
        report.owned = 1;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(report);
}

// As "60,000 cash and 3 gems".
static std::string Describe(const career::ICurrencyResolver::Items& price) {
    std::string text;
    for (const career::ItemBuyValueData& amount : price) {
        text += (text.empty() ? "" : " and ") + foundation::CashFormatUtility::ToCashFormat(amount.buyingValue) + " " +
                engine::ToLower(engine::ToText(amount.itemBuyValue));
    }
    return text.empty() ? "no cash" : text;
}

void AskToSellBus(ui::CanvasScreenControllerSO& screens, const std::string& uniqueID, std::function<void()> showAnew) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus) {
        return;
    }
    if (const std::optional<garage::SaleLock> lock = BusDeals::FindSaleLock(*bus)) {
        ReportSaleLock(*lock, *bus);
        ui::ShowPopUp(screens, PopUpData::Ok("Attention", lock->message, {}, "Okay").SetWaring(true));
        return;
    }
    const gameflow::CheckPointSaveDataItem* left = gameflow::JobHandOver::TryGetLeftRide();
    const std::string message =
        "Selling this bus will remove it from your garage and you will not be able to use it again. You will receive " +
        Describe(BusDeals::GetSalePrice(*bus)) + " as a reward." +
        (left && left->busID == uniqueID ? "\n\nThe ride that you left in it ends with the sale, unpaid." : "");
    const auto sell = [uniqueID, showAnew = std::move(showAnew)] {
        BusDeals::Sell(uniqueID, *gameflow::MainMenuController::GetInstance());
        engine::Scenes::FindFirst<YardBus>()->Show();
        showAnew();
    };
    ui::ShowPopUp(screens, PopUpData::YesAndNo("SELL THIS BUS?", message, sell, "Sell Bus", "Cancel").SetWaring(true));
}

} // namespace menus
