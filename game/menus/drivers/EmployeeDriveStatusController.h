#pragma once
// EmployeeDriveStatusController: hired drivers on the map of the country. As long as it is open, the bus of each one
// who is on a trip crawls along his way, with his face over it; a tap on that tells where he goes and when he arrives.

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "game/company/drivers/EmployeeInfo.h"

#include <vector>

namespace country {
class DrawReducingLineOverTime;
class MapMenu;
} // namespace country

namespace menus {

// The face, and the card that it opens.
class EmployeeDriveStatusButton : public engine::Component {
    COMPONENT(EmployeeDriveStatusButton, Component)

public:
    // `mark` follows the bus.
    static EmployeeDriveStatusButton& Add(engine::SceneObject& mark, const company::EmployeeSO& driver);

    company::EmployeeID employeeID = company::EmployeeID::None;
    engine::Ref<engine::SceneObject> _statusContainer;
    engine::Ref<engine::Label> _time;
    FIELDS(employeeID, _statusContainer, _time)

    void OpenEmployeeDetails(bool isOpen) { _statusContainer->SetActive(isOpen); }

private:
    void EachFrame();

    double _nextTimeUpdate = 0.0;
};

class EmployeeDriveStatusController : public engine::Component {
    COMPONENT(EmployeeDriveStatusController, Component)

public:
    static EmployeeDriveStatusController& Add(engine::SceneObject& menu);

    engine::Event<company::EmployeeID> OnDriveComplete; // while the map shows it

    // Shows the trips of now. It does so by itself when the map opens.
    void Initialize();
    void Close();
    // Looks at his way, and opens his card.
    void Focus(company::EmployeeID driver);

private:
    struct Drive {
        company::EmployeeID driver = company::EmployeeID::None;
        engine::Ref<country::DrawReducingLineOverTime> line;
        engine::Ref<EmployeeDriveStatusButton> button;
    };

    void EachFrame();
    void CreateEmployeeDriveStatus(country::MapMenu& map, const company::EmployeeSO& driver,
                                   const company::EmployeeSaveItem& trip);

    std::vector<Drive> _employeeDriveStatuses;
    bool _isShown = false;
};

} // namespace menus
