#include "game/menus/jobs/DriversTab.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/CompanyEvents.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/menus/YardBus.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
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
using jobs::DriverTrips;
using ui::PopUpData;

namespace menus {

COMPONENT_CODE(DriversTab)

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

DriversTab& DriversTab::Add(SceneObject& filters) {
    return ui::AddRow(filters, 0.0f).GetObject().AddComponent<DriversTab>();
}

void DriversTab::WhenCreated() {
    GetBoard().GetPaper()._abortTripBtn->OnClicked.Add(this, &DriversTab::AbortCurrentTrip);
}

void DriversTab::Fill() {
    SceneObject& list = GetBoard().ClearList();
    if (!garage::GarageSaveData::HasTrucks()) {
        return GetBoard().ShowNotice("No drivers yet",
                                     "Drivers take contracts in buses of your own. Buy your first one, and you can "
                                     "hire somebody here.");
    }
    const std::vector<EmployeeID> drivers = ListDrivers();
    for (const EmployeeID driver : drivers) {
        if (const EmployeeSO* who = EmployeeInfo::Get().TryGetEmployee(driver)) {
            DriverSampleCard& card = DriverSampleCard::Add(list, *who);
            card.GetComponent<Button>()->OnClicked.Add(this, [this, driver] { OnDriverCardSeleceted(driver); });
            card.OnArrived.Add(this, [this] { OnDriverCardSeleceted(_currentSelectedEmployee); });
        }
    }
    AddNextDriverSlot();
    if (drivers.empty()) {
        return GetBoard().GetPaper().Hide();
    }
    OnDriverCardSeleceted(drivers.front());
}

static const company::SlotData* FindNextSlot() {
    return company::CommonSlotSO::GetDriverSlots().Find(EmployeeSaveData::Instance()->NoOfEmployeesCanBuy + 1);
}

void DriversTab::AddNextDriverSlot() {
    const company::SlotData* slot = FindNextSlot();
    const int level = slot ? company::HeadQuatersLevelUpData::Get().GetRequiredLevelForDriverSlot(slot->slot - 1) : -1;
    if (level < 0) {
        return;
    }
    const bool isForSale = company::HeadQuartersSaveData::Instance()->currentLevel >= level;
    DriverSampleCard::AddSlot(*GetBoard()._jobs, *slot, level, isForSale)
        .GetComponent<Button>()
        ->OnClicked.Add(this, [this, level, isForSale] {
            if (!isForSale) {
                return AskForLargerHeadquarters(level);
            }
            ui::ShowPopUp(GetScreens(),
                          PopUpData::YesAndNo(
                              "Slot Locked",
                              "You've reached the required level. Unlock this driver slot to start hiring.",
                              [this] { BuyDriverSlot(); }, "Unlock Slot", "Close"));
        });
}

void DriversTab::BuyDriverSlot() {
    const company::SlotData* slot = FindNextSlot();
    if (!slot) {
        return;
    }
    if (!MainMenuController::GetInstance()->TrySell<EmployeeSaveData>(
            slot->itemBuyValueData, career::ResourceArg::ItemTypeAndID("Slot", Format("employee_{0}", slot->slot)),
            EmployeeSaveData::AddNumberOfEmployeeCanBuyCount, {.task = career::TaskType::BuyDriverSlot})) {
        return;
    }
    Fill();
}

// What the large button does follows from what he does.
void DriversTab::OnDriverCardSeleceted(EmployeeID driver) {
    _currentSelectedEmployee = driver;
    for (const Ref<DriverSampleCard>& card : GetBoard()._jobs->GetComponentsInChildren<DriverSampleCard>()) {
        card->SetChosen(card->GetDriver() == driver);
    }
    JobPaper& paper = GetBoard().GetPaper();
    paper.ShowDriver(*EmployeeInfo::Get().TryGetEmployee(driver));
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver);
    const bool isDriving = item && item->IsDriving();
    paper._abortTripBtn->GetObject().SetActive(isDriving);
    paper.ShowTakeButton(!item                 ? "Hire Driver"
                         : isDriving           ? "-30 Mins"
                         : item->HasFinished() ? "Claim"
                                               : "Assign Job",
                         isDriving);
}

void DriversTab::Take() {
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
        Fill();
    } else {
        GetBoard().OfferContracts(who->employeeID);
    }
}

void DriversTab::HireDriver(const EmployeeSO& driver) {
    if (!MainMenuController::GetInstance()->TrySell<EmployeeSaveData>(
            career::ItemBuyValueData::Cash(driver.cost),
            career::ResourceArg::ItemTypeAndID("Employee", std::string(ToText(driver.employeeID))),
            [&driver] { EmployeeSaveData::Hire(driver.employeeID); }, {.task = career::TaskType::HireDriver})) {
        return;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::DriverHiredEventArgs{.driverId = std::string(ToText(driver.employeeID)),
                                        .starTier = static_cast<int>(std::nearbyint(driver.rating)),
                                        .hireMethod = "cash",
                                        .cost = driver.cost});
    ui::ShowToast(driver.employeeName + " drives for you now");
    Fill();
    OnDriverCardSeleceted(driver.employeeID);
}

void DriversTab::SkipTime() {
    services::AdController::Instance()->ShowRewardAd(
        services::RewardGiven::DriverTimeSkip,
        [tab = Ref<DriversTab>(this), driver = _currentSelectedEmployee](services::RewardGiven) {
            DriverTrips::Shorten(driver);
            if (tab && tab->IsOpen()) {
                tab->Fill();
                tab->OnDriverCardSeleceted(driver);
            }
        });
}

void DriversTab::AbortCurrentTrip() {
    ui::ShowPopUp(GetScreens(), PopUpData::YesAndNo(
                                    "End this trip?", "The bus comes home at once, and nobody pays.",
                                    [this, driver = _currentSelectedEmployee] {
                                        DriverTrips::Abort(driver);
                                        Scenes::FindFirst<YardBus>()->Show();
                                        Fill();
                                    },
                                    "Bring it home", "Cancel"));
}

void DriversTab::AskForLargerHeadquarters(int requiredLevel) {
    ui::ShowPopUp(GetScreens(),
                  PopUpData::YesAndNo(
                      "Alert",
                      Format("Unlocks at Headquarters Level {0}.\n Do you want to upgrade the HQ now? ", requiredLevel),
                      [this] { GetScreens().UpdateScreen(ui::screens::company, ui::ScreenParameter::OpenExclusive()); },
                      "Level Up", "Close"));
}

} // namespace menus
