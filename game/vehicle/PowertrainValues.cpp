/*
 * Copies the catalogue's values into a running engine and gearbox, and words the gear ratios for
 * display.
 */
#include "game/vehicle/PowertrainValues.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/Transmission.h"
#include "engine/vehicle/VehicleEngine.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

void EngineValues::SetPowerIncreasePercentage(float share) { _powerIncreasePercentage = Clamp01(share); }

void EngineValues::Apply(VehicleEngine& engine) const {
    engine.powerCurve = enginePowerCurve;
    // 120 kW with a share of 0.25 gives 120 * 1.25 = 150 kW. The charger's gain isn't part of
    // this; it goes to the engine separately.
    engine.maxPower = engineMaxPower * (1.0f + _powerIncreasePercentage);
    engine.powerGainMultiplier = forcedInduciton;
}

void TransmissionValue::Apply(Transmission& transmission) const {
    transmission.finalGearRatio = finalGearRatio;
    transmission.gears = gears;
    transmission.SetUpshiftRpm(upShiftRPM);
    transmission.SetDownshiftRpm(downShiftRPm);
}

std::string TransmissionValue::GetRatiosForDisplay() const {
    float highest = 0.0f;
    float lowest = infinity;
    // Reverse gears are skipped: -5, 6.2 and 1 give "6.20 - 1.00". Without a forward gear, lowest
    // stays infinite and the text is "-".
    for (const float ratio : *gears) {
        if (ratio >= 0.0f) {
            highest = std::max(highest, ratio);
            lowest = std::min(lowest, ratio);
        }
    }
    return lowest == infinity ? "-" : Format("{0:F2} - {1:F2}", highest, lowest);
}

} // namespace vehicle
