#pragma once
// AcceleratorInputController: lets the throttle ramp begin anew whenever the gearbox changes gear, as a driver's foot
// does.

#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/input/CustomMobileInputButton.h"

namespace vehicle {

class AcceleratorInputController : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(AcceleratorInputController, Component)

public:
    // On the same object.
    engine::Ref<CustomMobileInputButton> GetButton();

    int GetCurrentGear() const { return _currentGear; }
    void SetCurrentGear(int gear);

    engine::Ref<engine::VehicleController> GetVehicleController() const { return _vehicleController; }
    void SetVehicleController(engine::Ref<engine::VehicleController> controller) { _vehicleController = controller; }

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    void ManagedUpdate(float deltaTime) override;

private:
    void WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }
    void WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

    engine::Ref<CustomMobileInputButton> _button;
    engine::Ref<engine::VehicleController> _vehicleController;
    int _currentGear = 0;
};

} // namespace vehicle
