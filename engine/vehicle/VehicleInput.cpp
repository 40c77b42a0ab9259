/*
 * Merges what all enabled providers ask for into one set of values and makes the pedals out of it.
 * Providers enter and leave a shared list as they are enabled and disabled. Process asks them if
 * the input is automatic, then lets listeners change the values, and only after that clamps them
 * and swaps the pedals for reverse, so listeners are bound by the limits too.
 */
#include "engine/vehicle/VehicleInput.h"

#include "engine/core/Guarded.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(VehicleInputProvider)

static std::vector<Ref<VehicleInputProvider>>& GetProviders() {
    static std::vector<Ref<VehicleInputProvider>> providers;
    return providers;
}

const std::vector<Ref<VehicleInputProvider>>& VehicleInputProvider::GetAll() { return GetProviders(); }

void VehicleInputProvider::WhenEnabled() { GetProviders().emplace_back(this); }

void VehicleInputProvider::WhenDisabled() {
    // Drops references that have become empty along the way.
    std::erase_if(GetProviders(), [this](const Ref<VehicleInputProvider>& other) { return !other || other == this; });
}

void VehicleInput::SetVertical(float vertical) {
    values.throttle = Clamp01(vertical);
    values.brake = Clamp01(-vertical);
}

void VehicleInput::SteerFreely(float steering) {
    values.steering = steering;
    // Process clears this at its start, so whoever steers freely has to call again in every frame,
    // for example from OnModify.
    _isSteeredFreely = true;
}

void VehicleInput::ResetShiftRequests() {
    values.shiftUp = false;
    values.shiftDown = false;
    values.shiftInto = VehicleInputProvider::noGear;
}

void VehicleInput::Merge(VehicleInputProvider& provider) {
    values.throttle = std::max(values.throttle, provider.GetThrottle());
    values.brake = std::max(values.brake, provider.GetBrake());
    values.handbrake = std::max(values.handbrake, provider.GetHandbrake());
    values.clutch = std::max(values.clutch, provider.GetClutch());
    const float steering = provider.GetSteering();
    // The stronger deflection wins with its sign: -0.8 beats 0.5. On a tie the earlier provider
    // keeps it.
    values.steering = std::abs(steering) > std::abs(values.steering) ? steering : values.steering;
    const int gear = provider.GetShiftInto();
    // If several providers name a gear, the last one wins.
    values.shiftInto = gear != VehicleInputProvider::noGear ? gear : values.shiftInto;
    values.engineStartStop |= provider.GetEngineStartStop();
    values.extraLights |= provider.GetExtraLights();
    values.highBeamLights |= provider.GetHighBeamLights();
    values.hazardLights |= provider.GetHazardLights();
    values.horn |= provider.GetHorn();
    values.leftBlinker |= provider.GetLeftBlinker();
    values.lowBeamLights |= provider.GetLowBeamLights();
    values.rightBlinker |= provider.GetRightBlinker();
    values.shiftDown |= provider.GetShiftDown();
    values.shiftUp |= provider.GetShiftUp();
    values.trailerAttachDetach |= provider.GetTrailerAttachDetach();
    values.flipOver |= provider.GetFlipOver();
    values.boost |= provider.GetBoost();
    values.cruiseControl |= provider.GetCruiseControl();
}

void VehicleInput::AskProviders() {
    values = {};
    // Goes through a copy, because a provider that is enabled or disabled while being asked
    // changes the list itself.
    for (const Ref<VehicleInputProvider>& provider : std::vector(GetProviders())) {
        if (provider) {
            Guarded("a source of driving input", [&] { Merge(*provider); });
        }
    }
}

void VehicleInput::Process(bool isInReverse) {
    _isSteeredFreely = false;
    if (isAutomatic) {
        AskProviders();
    }
    Guarded("a listener of the driving input", [this] { OnModify.Raise(); }); // or the last pedals would hold for ever
    values.steering = Clamp(values.steering, -1.0f, 1.0f);
    // Kept as pressed, for the gearbox, which expects the pedals before any swap.
    _rawThrottle = Clamp01(values.throttle);
    _rawBrake = Clamp01(values.brake);
    const bool isSwapped = swapsInReverse && isInReverse;
    _throttle = isSwapped ? _rawBrake : _rawThrottle;
    _brake = isSwapped ? _rawThrottle : _rawBrake;
}

} // namespace engine
