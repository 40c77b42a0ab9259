#pragma once
// GearEngineBraking: lets the engine brake harder in low gears than in the top gear.

#include "engine/vehicle/VehicleController.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

namespace vehicle {

class GearEngineBraking : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(GearEngineBraking, Component)

public:
    // Set by the template; nothing happens without it.
    engine::Ref<engine::VehicleController> vehicleController;

    void ManagedUpdate(float deltaTime) override;

    FIELDS(vehicleController, topGearIntensity, ratioExponent)

private:
    void WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }
    void WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

    float topGearIntensity = 0.03f; // of the brakes, in the top gear
    float ratioExponent = 0.6f;     // how much it grows with the ratio
};

} // namespace vehicle
