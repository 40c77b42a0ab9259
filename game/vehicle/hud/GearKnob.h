#pragma once
// GearKnob: for drivers who chose a manual gearbox: the bus drives forward or backward as the knob stands, and rolls in
// neutral when it is slow and no pedal is pressed. Automatic gearboxes choose for themselves, and the knob is hidden.

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleController.h"

namespace vehicle {

GAME_ENUM(VehicleGearMode, int, Forward, Reverse)

class GearKnob : public engine::Component {
    COMPONENT(GearKnob, Component)

public:
    void SetBus(engine::Ref<engine::VehicleController> bus);
    void SetTransmissionMode(bool isAutomatic);
    // Somebody else has the wheel, and shifts as an automatic gearbox does. After him the knob stands at forward.
    void SetDrivenByItself(bool isDrivenByItself);
    VehicleGearMode GetGearMode() const { return _vehicleGearMode; }
    // The knob's press; nothing happens while the bus rolls.
    void GearModeChange();

    engine::Ref<engine::Button> _gearChangeButton;
    engine::Ref<engine::Label> _gearText;
    FIELDS(_gearChangeButton, _gearText)

private:
    void EachFrame();
    void SetGearMode(VehicleGearMode mode);
    void ApplyMode();
    bool ShiftsByItself() const { return _isAutomaticTransmission || _isDrivenByItself; }

    engine::Ref<engine::VehicleController> _vehicleController;
    VehicleGearMode _vehicleGearMode = VehicleGearMode::Forward;
    bool _isAutomaticTransmission = true;
    bool _isDrivenByItself = false;
};

} // namespace vehicle
