#include "game/menus/drivers/DriverDesk.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/CompanyEvents.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/foundation/time/TimerManager.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/YardBus.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

using company::EmployeeSaveData;
using company::EmployeeSO;
using engine::Format;
using engine::ToText;
using engine::Trim;
using gameflow::MainMenuController;
using jobs::DriverTrips;
using ui::PopUpData;

namespace menus {

static void ShowYardBus() {
    if (const engine::Ref<YardBus> yard = engine::Scenes::FindFirst<YardBus>()) {
        yard->Show();
    }
}

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

static void ReportLock(analytics::ProgressionLockedEventArgs report) {
    report.currentLevel = company::HeadQuartersSaveData::Instance()->currentLevel;
    report.capacityType = "driver_slot";
    report.context = "office";
    GetReports().LogEvent(report);
}

// --- Hiring ---

static std::string GetQuestion(const EmployeeSO& driver) { return "Hire " + driver.employeeName + "?"; }

static std::string TellOfTrips(const EmployeeSO& driver) {
    return Format("A trip takes {0}, whether you play or not. It pays the usual fares, less what is spent on the way.",
                  GetTripTime(driver));
}

void DriverDesk::Hire(const EmployeeSO& driver) const {
    if (EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
        return; // a second tap
    }
    if (driver.isAdEmployee) {
        return HireForAd(driver);
    }
    if (!EmployeeSaveData::CanBuy()) {
        ReportLock({.lockType = "slot_full",
                    .owned = EmployeeSaveData::GetNoOfEmployeesBought(),
                    .totalSlots = EmployeeSaveData::GetNumberOfSlots(),
                    .attemptedAction = "driver_hire",
                    .itemId = std::string(ToText(driver.employeeID)),
                    .itemType = "driver"});
        return TellOfLimit(driver);
    }
    const auto hire = [desk = *this, &driver] {
        if (company::CompanyDeals::TryHire(driver, *MainMenuController::GetInstance())) {
            desk.CelebrateHire(driver, "cash", driver.cost);
        }
    };
    AskToBuy(_screens,
             {.question = GetQuestion(driver),
              .gain = "A driver of your own",
              .price = career::ItemBuyValueData::Cash(driver.cost),
              .yes = "Hire",
              .terms = std::string(Trim(TellOfTrips(driver) + "\n" + TellOfBusForDriver()))},
             hire);
}

static std::string TellWhoNeedsNoSlot() {
    const bool isOffered = std::ranges::any_of(company::EmployeeInfo::Get().employees, [](const EmployeeSO& driver) {
        return driver.isAdEmployee && !EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID);
    });
    return isOffered ? "A driver who comes for an ad needs no slot.\n" : "";
}

// For whoever is about to pay for a slot: all that he needs besides until somebody drives for him.
static std::string TellOfTheRest(const career::ItemBuyValueData& slot, const career::ItemBuyValueData& driver) {
    using career::CurrencyHelper;
    const int cash = CurrencyHelper::GetCurrency(career::ItemBuyValue::Cash);
    const int left = slot.itemBuyValue == career::ItemBuyValue::Cash ? cash - slot.buyingValue : cash;
    std::string rest = TellOfBusForDriver();
    if (left < driver.buyingValue) {
        rest += Format("{0}You would have {1} left, too little for a driver.", rest.empty() ? "" : "\n",
                       GetPriceText(career::ItemBuyValueData::Cash(std::max(left, 0))));
    }
    return rest.empty() ? rest : "\n" + rest;
}

// A slot that is for sale is offered in the same question, and then the driver.
void DriverDesk::TellOfLimit(const EmployeeSO& driver) const {
    const bool isFirst = EmployeeSaveData::GetNumberOfSlots() == 0;
    const char* title = isFirst ? "No Place for a Driver Yet" : "Driver Limit is Exceeded";
    const std::string message = "You Can't Hire Another Driver";
    const company::SlotData* slot = FindNextSlot();
    if (!slot) {
        ui::ShowPopUp(_screens, PopUpData::Ok(title, message, {}, "Okay"));
    } else if (!IsForSale(*slot)) {
        AskForLargerHeadquarters(GetRequiredLevel(*slot), title, message + ".\nThe next slot unlocks");
    } else {
        const auto buy = [desk = *this, slot, &driver] {
            desk.PayFor(*slot);
            if (EmployeeSaveData::CanBuy()) {
                desk.Hire(driver);
            }
        };
        const std::string price = GetPriceText(slot->itemBuyValueData);
        const auto cost = career::ItemBuyValueData::Cash(driver.cost);
        const std::string terms = TellWhoNeedsNoSlot() +
                                  Format("{0} costs {1} more, and drives a bus of yours.\n{2}", driver.employeeName,
                                         GetPriceText(cost), TellOfTrips(driver)) +
                                  TellOfTheRest(slot->itemBuyValueData, cost);
        ui::ShowPopUp(_screens, PopUpData::YesAndNo(
                                    title,
                                    isFirst ? Format("Unlock the first one for {0}?\n{1}", price, terms)
                                            : Format("{0}.\nUnlock the next slot for {1}?\n{2}", message, price, terms),
                                    buy, "Unlock Slot", "No")
                                    .SetPrice(GetCost(slot->itemBuyValueData)));
    }
}

void DriverDesk::HireForAd(const EmployeeSO& driver) const {
    const auto whenSeen = [desk = *this, &driver](services::RewardGiven) {
        EmployeeSaveData::HireForAd(driver.employeeID);
        career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::HireDriver, 1);
        desk.CelebrateHire(driver, "ad", 0);
    };
    ui::ShowPopUp(
        _screens,
        PopUpData::YesAndNo(
            GetQuestion(driver),
            "After an ad he works for you for 30 minutes, and then finishes the trip he is on.\n" + TellOfTrips(driver),
            [whenSeen] {
                services::AdController::Instance()->ShowRewardAd(services::RewardGiven::EmployeeHire, whenSeen);
            },
            "Hire", "No"));
}

void DriverDesk::CelebrateHire(const EmployeeSO& driver, const char* method, int cost) const {
    GetReports().LogEvent(analytics::DriverHiredEventArgs{.driverId = std::string(ToText(driver.employeeID)),
                                                          .starTier = static_cast<int>(std::nearbyint(driver.rating)),
                                                          .hireMethod = method,
                                                          .cost = cost});
    career::ShowReward(_screens, {{.rewardHeader = "Driver Hired",
                                   .rewardType = ui::RewardType::Driver,
                                   .rewardName = "Driver: " + driver.employeeName,
                                   .rewardIcon = GetPortrait(driver),
                                   .isCollectionScreen = true}});
    _onChanged();
}

void DriverDesk::Fire(const EmployeeSO& driver) const {
    ui::ShowPopUp(_screens, PopUpData::YesAndNo(
                                "Let " + driver.employeeName + " go?",
                                "The price isn't paid back. The slot is free for another one.",
                                [desk = *this, id = driver.employeeID] {
                                    EmployeeSaveData::Fire(id);
                                    desk._onChanged();
                                },
                                "Say goodbye", "Cancel")
                                .SetWaring(true));
}

// --- Slots ---

const company::SlotData* DriverDesk::FindNextSlot() {
    return company::CommonSlotSO::GetDriverSlots().Find(EmployeeSaveData::GetSlotsInHeadquarters() + 1);
}

int DriverDesk::GetRequiredLevel(const company::SlotData& slot) {
    return company::HeadQuatersLevelUpData::Get().GetRequiredLevelForDriverSlot(slot.slot - 1);
}

bool DriverDesk::IsForSale(const company::SlotData& slot) {
    return company::HeadQuartersSaveData::Instance()->currentLevel >= GetRequiredLevel(slot);
}

// Of those who wait to be hired.
static career::ItemBuyValueData FindLowestPrice() {
    int least = std::numeric_limits<int>::max();
    for (const EmployeeSO& driver : company::EmployeeInfo::Get().employees) {
        if (!driver.isAdEmployee && !EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
            least = std::min(least, static_cast<int>(driver.cost));
        }
    }
    return career::ItemBuyValueData::Cash(least);
}

// He wanted the slot, and not only a driver.
static void ReportLockedSlot(int requiredLevel) {
    const bool isOpen = company::HeadQuatersLevelUpData::Get().Find(requiredLevel)->IsOpen();
    const int slot = EmployeeSaveData::GetNumberOfSlots();
    ReportLock({.lockType = "hq_level",
                .requiredHqLevel = requiredLevel,
                .levelGap = requiredLevel - company::HeadQuartersSaveData::Instance()->currentLevel,
                .owned = slot,
                .totalSlots = company::HeadQuatersLevelUpData::Get().GetTotalDriversSlots(),
                .redirectOffered = isOpen,
                .redirectTarget = isOpen ? "headquarters" : "",
                .attemptedAction = "slot_unlock",
                .itemId = Format("driver_slot_{0}", slot + 1),
                .itemType = "slot"});
}

void DriverDesk::BuySlot() const {
    const company::SlotData* slot = FindNextSlot();
    if (!slot) {
        return;
    }
    if (!IsForSale(*slot)) {
        ReportLockedSlot(GetRequiredLevel(*slot));
        return AskForLargerHeadquarters(GetRequiredLevel(*slot), "Alert", "Unlocks");
    }
    const career::ItemBuyValueData driver = FindLowestPrice();
    AskToBuy(_screens,
             {.question = "Another slot?",
              .gain = "Room for one more driver",
              .price = slot->itemBuyValueData,
              .yes = "Unlock Slot",
              .terms = TellWhoNeedsNoSlot() +
                       Format("Drivers cost {0} or more, and drive buses of yours.", GetPriceText(driver)) +
                       TellOfTheRest(slot->itemBuyValueData, driver)},
             [desk = *this, slot] { desk.PayFor(*slot); });
}

void DriverDesk::PayFor(const company::SlotData& slot) const {
    if (MainMenuController::GetInstance()->TrySell<EmployeeSaveData>(
            slot.itemBuyValueData, career::ResourceArg::ItemTypeAndID("Slot", Format("employee_{0}", slot.slot)),
            EmployeeSaveData::AddNumberOfEmployeeCanBuyCount, {.task = career::TaskType::BuyDriverSlot})) {
        _onChanged();
    }
}

void DriverDesk::AskForLargerHeadquarters(int requiredLevel, const char* title, const std::string& unlocks) const {
    PlayerLevelUpScreen::AskForHeadquarters(requiredLevel, title,
                                            Format("{0} at Headquarters Level {1}", unlocks, requiredLevel),
                                            ".\n Do you want to upgrade the HQ now? ", _screens);
}

// --- Trips ---

void DriverDesk::SkipTime(EmployeeID driver) const {
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::DriverTimeSkip,
                                                     [desk = *this, driver](services::RewardGiven) {
                                                         DriverTrips::Shorten(driver);
                                                         desk._onChanged();
                                                     });
}

void DriverDesk::Collect(EmployeeID driver) const {
    DriverTrips::Collect(driver, *MainMenuController::GetInstance());
    EmployeeSaveData::ReleaseDrivers();
    ShowYardBus();
    _onChanged();
}

void DriverDesk::CallBack(EmployeeID driver) const {
    ui::ShowPopUp(_screens, PopUpData::YesAndNo(
                                "End this trip?", "The bus comes home at once, and nobody pays.",
                                [desk = *this, driver] {
                                    DriverTrips::Abort(driver);
                                    EmployeeSaveData::ReleaseDrivers();
                                    ShowYardBus();
                                    desk._onChanged();
                                },
                                "Bring it home", "Cancel")
                                .SetWaring(true));
}

std::string GetTripTime(const EmployeeSO& driver) {
    return Format("{0:0.#}h", driver.drivingDurationInSeconds / 3600.0f);
}

std::string GetTripTimes() {
    const auto [least, most] = std::ranges::minmax(company::EmployeeInfo::Get().employees |
                                                   std::views::transform(&EmployeeSO::drivingDurationInSeconds));
    return Format("{0:0} to {1:0} hours", least / 3600.0f, most / 3600.0f);
}

std::string GetDriverStatus(const company::EmployeeSaveItem& driver) {
    if (driver.employeeState != company::EmployeeState::Driving) {
        return "Available";
    }
    return foundation::TimeClass::TimeFormat(
        foundation::TimerManager::GetInstance()->GetSecondsLeft(driver.GetTimerID()), "Finished");
}

} // namespace menus
