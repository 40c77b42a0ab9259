#pragma once
// DriversTab: the company's drivers, with what they do, and as long as there is room those whom it can hire. An idle
// one gets the contract that the player takes next.

#include "game/company/drivers/EmployeeInfo.h"
#include "game/menus/jobs/JobTab.h"

namespace menus {

class DriversTab : public JobTab {
    COMPONENT(DriversTab, JobTab)

public:
    static DriversTab& Add(engine::SceneObject& filters);

    void Take() override;

private:
    void WhenCreated();
    void Fill() override;
    void AddNextDriverSlot();
    void BuyDriverSlot();
    void OnDriverCardSeleceted(company::EmployeeID driver);
    void HireDriver(const company::EmployeeSO& driver);
    void SkipTime();
    void AbortCurrentTrip();
    void AskForLargerHeadquarters(int requiredLevel);

    company::EmployeeID _currentSelectedEmployee = company::EmployeeID::None;
};

} // namespace menus
