#pragma once
// VehicleLampModule: the lamps of an AI vehicle: headlamps, indicators, and what shines behind when it brakes or backs.

#include "engine/audio/AudioSource.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/ai_vehicles/modules/VehicleModuleBase.h"
#include "game/world/lamps/LightBeam.h"

namespace ai_vehicles {

class VehicleLampModule : public VehicleModuleBase {
    COMPONENT(VehicleLampModule, VehicleModuleBase)

public:
    engine::Ref<engine::AudioSource> tick; // heard once each time that an indicator comes on
    float blinkInterval = 0.4f;            // seconds on, and as many off; all vehicles blink at once. 0 stays lit
    bool autoSignalFromSteer = false;      // for drivers who never touch the indicators
    float autoSignalAngle = 8.0f;          // degrees
    // Speeds are trimmed all the time: only whoever brakes for so many seconds, or hard (m/s²), shows it, and a little
    // longer.
    float brakeOnDelay = 0.6f;
    float brakeDecel = 2.0f;
    float brakeOffHold = 0.5f;
    FIELDS(tick, blinkInterval, autoSignalFromSteer, autoSignalAngle, brakeOnDelay, brakeDecel, brakeOffHold)

private:
    void OnInitialize() override;
    void OnTick(const VehicleModuleState& state, float deltaTime) override;
    std::uint32_t GetSignals(const VehicleModuleState& state) const;
    bool BrakeLampsOn(const VehicleModuleState& state, float deltaTime);

    engine::Ref<VehicleAppearance> _appearance;
    engine::Ref<world::LightBeam> _beam; // of its headlamps; none for those without
    float _flagHeldFor = 0.0f;
    bool _blinkedBefore = false;
    double _litUntil = 0.0;
    float _lastSpeed = 0.0f;
    float _decelSmoothed = 0.0f;
};

} // namespace ai_vehicles
