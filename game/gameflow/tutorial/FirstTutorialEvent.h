#pragma once
// FirstTutorialEvent: the first ride of a new player. The bus stands at its stand, six people wait, and the guide tells
// the driver each step when he needs it; the usual messages wait until she has left. It also reports how far he has
// come.

#include "game/gameflow/RideTypes.h"
#include "game/gameflow/ride/RideSystem.h"

#include <string>

namespace ui {
class SimpleGuide;
}

namespace vehicle {
class BusController;
}

namespace gameflow {

class FirstTutorialEvent : public RideSystem {
    COMPONENT(FirstTutorialEvent, RideSystem)

public:
    engine::Ref<ui::SimpleGuide> guide;
    FIELDS(guide)

protected:
    void Bind() override;
    void Tick() override;

private:
    engine::Routine Teach();
    engine::Routine ChooseGears();
    engine::Routine TellOfSelfDriving();
    engine::Routine AwaitOpenDoor(engine::Ref<vehicle::BusController> bus);
    engine::Routine ReportLastDoor();
    engine::Routine AwaitEnd();
    engine::Routine PraisePay();
    void ReportCheckpoint(const std::string& checkpoint);

    bool _hasBegun = false;
};

} // namespace gameflow
