#pragma once
// PassengerModuleWrapper: relays what the driver presses to the passengers' side of the bus: the door button, the skip
// button, and the engine's start and stop.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class VehicleController;
}

namespace vehicle {

class PassengerModuleWrapper : public engine::Component {
    COMPONENT(PassengerModuleWrapper, Component)

public:
    // Opens the door, or closes it when it is open.
    void OnDoorBtnClicked();
    // While the door is open: the first press hurries the passengers, the second skips the boarding.
    void OnSkipButtonClicked();

    engine::Event<> OnOpenDoor;
    engine::Event<> OnCloseDoor;
    engine::Event<> OnStartEngine;
    engine::Event<> OnStopEngine;
    engine::Event<> OnHurried;                     // time is to run faster
    engine::Event<bool> OnSkipButtonClickedAction; // true: into the bus

private:
    void WhenCreated();
    void HandleEngineStarted() { OnStartEngine.Raise(); }
    void HandleEngineStopped() { OnStopEngine.Raise(); }

    engine::Ref<engine::VehicleController> _vehicleController;
    bool _doorState = false; // open
    int _skipIndex = 0;      // presses of the skip button since the door opened
};

} // namespace vehicle
