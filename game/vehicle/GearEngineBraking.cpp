#include "game/vehicle/GearEngineBraking.h"

#include <algorithm>
#include <cmath>

namespace vehicle {

COMPONENT_CODE(GearEngineBraking)

void GearEngineBraking::ManagedUpdate(float) {
    if (!vehicleController || vehicleController->transmission.gears->empty()) {
        return;
    }
    const engine::Transmission& transmission = vehicleController->transmission;
    const float topGear = transmission.gears->back();
    // Not a number for a gearbox without ratios, which then counts as the top gear.
    const float ratio = std::abs(transmission.GetTotalRatio()) / transmission.finalGearRatio / topGear;
    vehicleController->brakes.offThrottleIntensity = topGearIntensity * std::pow(std::max(1.0f, ratio), ratioExponent);
}

} // namespace vehicle
