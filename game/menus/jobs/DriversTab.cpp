#include "game/menus/jobs/DriversTab.h"

#include "game/career/currencies/PriceText.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using company::EmployeeID;
using company::EmployeeInfo;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using company::EmployeeSO;
using company::EmployeeState;

namespace menus {

COMPONENT_CODE(DriversTab)

// Drivers on a trip come first, then those who wait for one, then those who want to come.
static std::vector<EmployeeID> ListDrivers() {
    std::vector<EmployeeID> drivers;
    for (const EmployeeState state : {EmployeeState::Driving, EmployeeState::Bought}) {
        for (const EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
            if (driver.employeeState == state) {
                drivers.push_back(driver.employeeID);
            }
        }
    }
    for (const EmployeeSO& driver : EmployeeInfo::Get().employees) {
        if ((driver.isAdEmployee || EmployeeSaveData::CanBuy()) &&
            !EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
            drivers.push_back(driver.employeeID);
        }
    }
    return drivers;
}

DriversTab& DriversTab::Add(SceneObject& filters) {
    return ui::AddRow(filters, 0.0f).GetObject().AddComponent<DriversTab>();
}

void DriversTab::WhenCreated() {
    GetBoard().GetPaper()._abortTripBtn->OnClicked.Add(this, [this] { GetDesk().CallBack(_currentSelectedEmployee); });
}

void DriversTab::Fill() {
    SceneObject& list = GetBoard().ClearList();
    if (!garage::GarageSaveData::HasTrucks()) {
        return GetBoard().ShowNotice("No drivers yet",
                                     "Drivers take contracts in buses of your own. Buy your first one, and you can "
                                     "hire somebody here.");
    }
    EmployeeSaveData::ReleaseDrivers();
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
    // Pay that waits stands first; else he sees whom he chose last, as a driver who has just set out.
    const bool isPayWaiting =
        std::ranges::any_of(EmployeeSaveData::Instance()->employeeSaveDatas, &EmployeeSaveItem::HasFinished);
    const bool isStillHis = EmployeeSaveData::TryGetEmployeeSaveData(_currentSelectedEmployee) != nullptr;
    OnDriverCardSeleceted(isStillHis && !isPayWaiting ? _currentSelectedEmployee : drivers.front());
}

void DriversTab::AddNextDriverSlot() {
    const company::SlotData* slot = DriverDesk::FindNextSlot();
    const int level = slot ? DriverDesk::GetRequiredLevel(*slot) : -1;
    if (level >= 0) {
        DriverSampleCard::AddSlot(*GetBoard()._jobs, *slot, level, DriverDesk::IsForSale(*slot))
            .GetComponent<Button>()
            ->OnClicked.Add(this, [this] { GetDesk().BuySlot(); });
    }
}

DriverDesk DriversTab::GetDesk() {
    return {GetScreens(), [tab = Ref<DriversTab>(this)] {
                if (tab && tab->IsOpen()) {
                    tab->Fill();
                }
            }};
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
    const EmployeeSO& who = *EmployeeInfo::Get().TryGetEmployee(driver);
    const ui::Cost price = who.isAdEmployee ? ui::Cost::Film() : GetCost(career::ItemBuyValueData::Cash(who.cost));
    paper.ShowTakeButton(!item                 ? "Hire Driver"
                         : isDriving           ? "-30 Mins"
                         : item->HasFinished() ? "Claim"
                                               : "Assign Job",
                         isDriving, item ? std::nullopt : std::optional(price));
}

void DriversTab::Take() {
    const EmployeeSO* who = EmployeeInfo::Get().TryGetEmployee(_currentSelectedEmployee);
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(_currentSelectedEmployee);
    if (!who) {
        return;
    }
    if (!item) {
        GetDesk().Hire(*who);
    } else if (item->IsDriving()) {
        GetDesk().SkipTime(who->employeeID);
    } else if (item->HasFinished()) {
        GetDesk().Collect(who->employeeID);
    } else {
        GetBoard().OfferContracts(who->employeeID);
    }
}

} // namespace menus
