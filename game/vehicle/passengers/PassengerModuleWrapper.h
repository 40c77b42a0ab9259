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
    // Once while the door is open: nobody is waited for any more.
    void OnSkipButtonClicked();

    engine::Event<> OnOpenDoor;
    engine::Event<> OnCloseDoor;
    engine::Event<> OnStartEngine;
    engine::Event<> OnStopEngine;
    engine::Event<> OnSkipButtonClickedAction;

private:
    void WhenCreated();
    void HandleEngineStarted() { OnStartEngine.Raise(); }
    void HandleEngineStopped() { OnStopEngine.Raise(); }

    engine::Ref<engine::VehicleController> _vehicleController;
    bool _doorState = false; // open
    bool _isSkipped = false; // since it opened
};

} // namespace vehicle
