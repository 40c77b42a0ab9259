/*
 * Turns the vehicle's state into one set of lamp bits each frame and gives it to the appearance,
 * while the light beam follows the head bit. Indicators are worked out first and brake lamps
 * through timers kept from frame to frame, so OnTick has to run steadily for the delays to hold.
 */
#include "game/ai_vehicles/modules/VehicleLampModule.h"

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include <cmath>

namespace ai_vehicles {

namespace Lamps = world::VehicleLamps;

COMPONENT_CODE(VehicleModuleBase)
COMPONENT_CODE(VehicleLampModule)

void VehicleLampModule::OnInitialize() {
    _appearance = GetVehicle().GetAppearance();
    _beam = GetComponent<world::LightBeam>();
}

void VehicleLampModule::OnTick(const VehicleModuleState& state, float deltaTime) {
    std::uint32_t lamps = GetSignals(state);
    // Only the indicator bits are in lamps so far; headlamps added earlier would count as
    // blinking.
    const bool blinks = lamps != 0;
    if (blinks && !_blinkedBefore && tick && tick->IsActiveAndEnabled()) {
        tick->Play();
    }
    _blinkedBefore = blinks;
    lamps |= state.Headlights ? Lamps::head | Lamps::tail : 0u;
    lamps |= state.HighBeam || state.PassFlash ? Lamps::head | Lamps::highBeam : 0u;
    lamps |= BrakeLampsOn(state, deltaTime) ? Lamps::brake : 0u;
    lamps |= state.IsReversing ? Lamps::reverse : 0u;
    if (_appearance) {
        _appearance->SetLamps(lamps);
    }
    if (_beam) {
        _beam->SetEnabled((lamps & Lamps::head) != 0);
    }
}

std::uint32_t VehicleLampModule::GetSignals(const VehicleModuleState& state) const {
    BlinkerState blinker = state.Blinker;
    if (blinker == BlinkerState::Off && autoSignalFromSteer && std::fabs(state.TurnAngle) > autoSignalAngle) {
        blinker = state.TurnAngle > 0 ? BlinkerState::Right : BlinkerState::Left;
    }
    // Taken from the shared clock: with 0.4, time 1.9 leaves 0.3 and is lit, 2.1 leaves 0.5 and is
    // dark.
    if (blinker == BlinkerState::Off ||
        (blinkInterval > 0 && std::fmod(state.Time, 2.0 * blinkInterval) >= blinkInterval)) {
        return 0;
    }
    // Hazard is neither left nor right, so both sides light.
    return (blinker != BlinkerState::Right ? Lamps::left : 0u) | (blinker != BlinkerState::Left ? Lamps::right : 0u);
}

bool VehicleLampModule::BrakeLampsOn(const VehicleModuleState& state, float deltaTime) {
    if (deltaTime > 0) {
        const float decel = (_lastSpeed - state.SpeedMS) / deltaTime;
        // Smoothed, so that one uneven frame doesn't pass for hard braking.
        _decelSmoothed += engine::Clamp01(5 * deltaTime) * (decel - _decelSmoothed);
        _lastSpeed = state.SpeedMS;
    }
    _flagHeldFor = state.IsBraking ? _flagHeldFor + deltaTime : 0.0f;
    const bool brakes = state.IsBraking && (_flagHeldFor >= brakeOnDelay || _decelSmoothed >= brakeDecel);
    if (brakes || state.SpeedMS < 0.2f) { // at standstill the driver has his foot on the brake
        // Pushed ahead in each frame that brakes, so the lamps outlast the last one by
        // brakeOffHold.
        _litUntil = state.Time + brakeOffHold;
    }
    return state.Time < _litUntil;
}

} // namespace ai_vehicles
