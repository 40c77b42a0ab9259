// The tab of drivers: those whom the company has, with what they do, and as long as there is room those whom it can
// hire. An idle one gets the contract that the player takes next.

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/CompanyEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/helpers/CommonFunctions.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/menus/YardBus.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using company::EmployeeID;
using company::EmployeeInfo;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using company::EmployeeSO;
using company::EmployeeState;
using gameflow::MainMenuController;
using jobs::ContractLocks;
using jobs::DriverTrips;
using ui::PopUpData;

namespace menus {

// Who is on a trip comes first, then who waits for one, then those who want to come.
static std::vector<EmployeeID> ListDrivers() {
    std::vector<EmployeeID> drivers;
    for (const EmployeeState state : {EmployeeState::Driving, EmployeeState::Bought}) {
        for (const EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
            if (driver.employeeState == state) {
                drivers.push_back(driver.employeeID);
            }
        }
    }
    if (EmployeeSaveData::CanBuy()) {
        for (const EmployeeSO& driver : EmployeeInfo::Get().employees) {
            if (!EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
                drivers.push_back(driver.employeeID);
            }
        }
    }
    return drivers;
}

void NewJobMenu::OpenDrivers() {
    foundation::CommonFunctions::DestroyAllChild(*_jobs);
    if (!garage::GarageSaveData::HasTrucks()) {
        return ShowNotice("No drivers yet",
                          "Drivers take contracts in buses of your own. Buy your first one, and you can "
                          "hire somebody here.");
    }
    const std::vector<EmployeeID> drivers = ListDrivers();
    for (const EmployeeID driver : drivers) {
        if (const EmployeeSO* who = EmployeeInfo::Get().TryGetEmployee(driver)) {
            DriverSampleCard& card = DriverSampleCard::Add(*_jobs, *who);
            card.GetComponent<Button>()->OnClicked.Add(this, [this, driver] { OnDriverCardSeleceted(driver); });
            card.OnArrived.Add(this, [this] { OnDriverCardSeleceted(_currentSelectedEmployee); });
        }
    }
    AddNextDriverSlot();
    _details->SetActive(!drivers.empty());
    if (!drivers.empty()) {
        OnDriverCardSeleceted(drivers.front());
    }
}

static const company::SlotData* FindNextSlot() {
    return company::CommonSlotSO::GetDriverSlots().Find(EmployeeSaveData::Instance()->NoOfEmployeesCanBuy + 1);
}

void NewJobMenu::AddNextDriverSlot() {
    const company::SlotData* slot = FindNextSlot();
    const int level = slot ? company::HeadQuatersLevelUpData::Get().GetRequiredLevelForDriverSlot(slot->slot - 1) : -1;
    if (level < 0) {
        return;
    }
    const bool isForSale = company::HeadQuartersSaveData::Instance()->currentLevel >= level;
    DriverSampleCard::AddSlot(*_jobs, *slot, level, isForSale)
        .GetComponent<Button>()
        ->OnClicked.Add(this, [this, level, isForSale] {
            if (!isForSale) {
                return AskForLargerHeadquarters(level);
            }
            ui::ShowPopUp(*GetScreenController(),
                          PopUpData::YesAndNo(
                              "Slot Locked",
                              "You've reached the required level. Unlock this driver slot to start hiring.",
                              [this] { BuyDriverSlot(); }, "Unlock Slot", "Close"));
        });
}

void NewJobMenu::BuyDriverSlot() {
    const company::SlotData* slot = FindNextSlot();
    if (!slot) {
        return;
    }
    if (!MainMenuController::GetInstance()->TrySell<EmployeeSaveData>(
            slot->itemBuyValueData, career::ResourceArg::ItemTypeAndID("Slot", Format("employee_{0}", slot->slot)),
            EmployeeSaveData::AddNumberOfEmployeeCanBuyCount)) {
        return;
    }
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::BuyDriverSlot, 1);
    OpenDrivers();
}

// What the large button does follows from what he does.
void NewJobMenu::OnDriverCardSeleceted(EmployeeID driver) {
    _currentSelectedEmployee = driver;
    for (const Ref<DriverSampleCard>& card : _jobs->GetComponentsInChildren<DriverSampleCard>()) {
        card->SetChosen(card->GetDriver() == driver);
    }
    _details->SetActive(true);
    _buyFirstBusProgress->Hide();
    _masterLevelProgress->Hide();
    ShowDriverDetails(*_jobDetails, *EmployeeInfo::Get().TryGetEmployee(driver));
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver);
    const bool isDriving = item && item->IsDriving();
    _abortTripBtn->GetObject().SetActive(isDriving);
    ShowTakeButton(!item                 ? "Hire Driver"
                   : isDriving           ? "-30 Mins"
                   : item->HasFinished() ? "Claim"
                                         : "Assign Job",
                   isDriving);
}

void NewJobMenu::TakeDriver() {
    const EmployeeSO* who = EmployeeInfo::Get().TryGetEmployee(_currentSelectedEmployee);
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(_currentSelectedEmployee);
    if (!who) {
        return;
    }
    if (!item) {
        HireDriver(*who);
    } else if (item->IsDriving()) {
        SkipTime();
    } else if (item->HasFinished()) {
        DriverTrips::Collect(who->employeeID, *MainMenuController::GetInstance());
        Scenes::FindFirst<YardBus>()->Show();
        OpenDrivers();
    } else {
        _selectedEmployee = who->employeeID;
        _tabSelector->Choose(contractsTab);
    }
}

void NewJobMenu::HireDriver(const EmployeeSO& driver) {
    if (!MainMenuController::GetInstance()->TrySell<EmployeeSaveData>(
            career::ItemBuyValueData::Cash(driver.cost),
            career::ResourceArg::ItemTypeAndID("Employee", std::string(ToText(driver.employeeID))),
            [&driver] { EmployeeSaveData::Hire(driver.employeeID); })) {
        return;
    }
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::HireDriver, 1);
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::DriverHiredEventArgs{.driverId = std::string(ToText(driver.employeeID)),
                                        .starTier = static_cast<int>(std::nearbyint(driver.rating)),
                                        .hireMethod = "cash",
                                        .cost = driver.cost});
    ui::ShowToast(driver.employeeName + " drives for you now");
    OpenDrivers();
    OnDriverCardSeleceted(driver.employeeID);
}

void NewJobMenu::SkipTime() {
    services::AdController::Instance()->ShowRewardAd(
        services::RewardGiven::DriverTimeSkip,
        [screen = Ref<NewJobMenu>(this), driver = _currentSelectedEmployee](services::RewardGiven) {
            DriverTrips::Shorten(driver);
            if (screen && screen->_tabSelector->GetChosen() == driversTab) {
                screen->OpenDrivers();
                screen->OnDriverCardSeleceted(driver);
            }
        });
}

void NewJobMenu::AbortCurrentTrip() {
    ui::ShowPopUp(*GetScreenController(), PopUpData::YesAndNo(
                                              "End this trip?", "The bus comes home at once, and nobody pays.",
                                              [this, driver = _currentSelectedEmployee] {
                                                  DriverTrips::Abort(driver);
                                                  Scenes::FindFirst<YardBus>()->Show();
                                                  OpenDrivers();
                                              },
                                              "Bring it home", "Cancel"));
}

void NewJobMenu::AskForLargerHeadquarters(int requiredLevel) {
    ui::ShowPopUp(
        *GetScreenController(),
        PopUpData::YesAndNo(
            "Alert", Format("Unlocks at Headquarters Level {0}.\n Do you want to upgrade the HQ now? ", requiredLevel),
            [this] { GetScreenController()->UpdateScreen(ui::screens::garage, ui::ScreenParameter::OpenExclusive()); },
            "Level Up", "Close"));
}

// The board gets another contract in place of this one.
void NewJobMenu::AssignEmployee(const JobLevelData& job) {
    if (!CanDrive(job)) {
        return;
    }
    facilities::BusConditionStatus bus;
    if (facilities::BusRepairService::TryGetStatus(ContractLocks::ChooseBus(job, true), bus) && !bus.canStartRide) {
        return WarnOfCondition(bus, {});
    }
    if (!DriverTrips::Begin(_selectedEmployee, job)) {
        ui::ShowPopUp(*GetScreenController(),
                      PopUpData::Ok("Bus Unavailable", "No bus for this contract is free.", {}, "Okay"));
        return;
    }
    Scenes::FindFirst<YardBus>()->Show();
    StoredSettings::SetText("FreightJobID", job.id);
    MainMenuController::GetInstance()->_removeFreightJob->RaiseEvent();
    _tabSelector->Choose(driversTab);
}

} // namespace menus
