#pragma once
// The values of an engine and a gearbox as the garage's catalogue keeps them, and how they reach a bus.

#include "engine/maths/Curve.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Transmission;
class VehicleEngine;
} // namespace engine

namespace vehicle {

struct EngineValues {
    float engineMaxPower = 120.0f; // kW
    float topSpeed = 150.0f;       // km/h, for the catalogue
    engine::Curve enginePowerCurve;
    float forcedInduciton = 1.1f; // power gain of the charger

    // A bonus of the player's career, as a share: 0.25 is a quarter more. Held within 0..1.
    void SetPowerIncreasePercentage(float share);

    void Apply(engine::VehicleEngine& engine) const;

    RECORD(EngineValues, _powerIncreasePercentage, engineMaxPower, topSpeed, enginePowerCurve, forcedInduciton)

private:
    float _powerIncreasePercentage = 0.0f;
};

struct TransmissionValue {
    float finalGearRatio = 0.0f;
    // Negative ones are reverse gears, the last one is the top gear. The bus shares the list.
    std::shared_ptr<std::vector<float>> gears = std::make_shared<std::vector<float>>();

    void Apply(engine::Transmission& transmission) const;
    // "6.20 - 1.00": the highest and the lowest forward ratio.
    std::string GetRatiosForDisplay() const;

    RECORD(TransmissionValue, upShiftRPM, downShiftRPm, finalGearRatio, gears)

private:
    float upShiftRPM = 2800.0f;
    float downShiftRPm = 1800.0f;
};

} // namespace vehicle
