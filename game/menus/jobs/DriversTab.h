#pragma once
// DriversTab: the company's drivers, with what they do, and as long as there is room those whom it can hire. An idle
// one gets the contract that the player takes next.

#include "game/menus/drivers/DriverDesk.h"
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
    void OnDriverCardSeleceted(company::EmployeeID driver);
    DriverDesk GetDesk();

    company::EmployeeID _currentSelectedEmployee = company::EmployeeID::None;
};

} // namespace menus
