#pragma once
// DriverSampleCard: a driver on the job board, as a ticket: who he is, and where he is now or what he asks for. On the
// road it counts down.

#include "game/company/drivers/EmployeeInfo.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/ui/ride/Ticket.h"

namespace menus {

class DriverSampleCard : public engine::Component {
    COMPONENT(DriverSampleCard, Component)

public:
    static DriverSampleCard& Add(engine::SceneObject& list, const company::EmployeeSO& driver);
    // Room for one more, which is for sale, or else needs larger headquarters first.
    static ui::Ticket& AddSlot(engine::SceneObject& list, const company::SlotData& slot, int requiredLevel,
                               bool isForSale);

    company::EmployeeID GetDriver() const { return _driver; }
    void SetChosen(bool isChosen) { GetComponent<ui::Ticket>()->SetChosen(isChosen); }

    engine::Event<> OnArrived; // while one looks at it

private:
    void EachFrame();

    company::EmployeeID _driver = company::EmployeeID::None;
    bool _isOnTheRoad = false;
};

// The paper beside the cards, with all about him. Takes the place of what stood there before.
void ShowDriverDetails(engine::SceneObject& column, const company::EmployeeSO& driver);

} // namespace menus
