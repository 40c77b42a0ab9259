#include "game/vehicle/GearEngineBraking.h"

#include <algorithm>
#include <cmath>

namespace vehicle {

COMPONENT_CODE(GearEngineBraking)

void GearEngineBraking::ManagedUpdate(float) {
    if (!vehicleController) {
        return;
    }
    const engine::Transmission& transmission = vehicleController->transmission;
    const float topGear = transmission.gears->back();
    const float ratio = std::abs(transmission.GetTotalRatio()) / transmission.finalGearRatio / topGear;
    vehicleController->brakes.offThrottleIntensity = topGearIntensity * std::pow(std::max(ratio, 1.0f), ratioExponent);
}

} // namespace vehicle
