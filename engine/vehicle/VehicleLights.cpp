/*
 * Turns the driver's light requests and the vehicle's state into brightness on lamps. Each frame
 * VehicleLights takes the requests out of the vehicle's input values and switches its groups, and
 * a group pushes one level to its lamps. A lamp remembers the last level from each group and shows
 * the highest, so groups may share a lamp without darkening each other.
 */
#include "engine/vehicle/VehicleLights.h"

#include "engine/core/Time.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"

#include "engine/vehicle/VehicleController.h"

#include <algorithm>
#include <utility>

namespace engine {

COMPONENT_CODE(VehicleLamp)
COMPONENT_CODE(VehicleLights)

void VehicleLamp::SetLevel(const void* group, float level) {
    // The group's address is only compared, never followed: it tells whose level is being
    // replaced.
    const auto known = std::ranges::find(_levels, group, &std::pair<const void*, float>::first);
    if (known == _levels.end()) {
        _levels.emplace_back(group, level);
    } else if (known->second == level) {
        return;
    } else {
        known->second = level;
    }
    Show();
}

float VehicleLamp::GetLevel() const {
    float brightest = 0.0f;
    // With a tail light at 0.35 and a brake light at 1 the lamp shows 1, and falls back to 0.35
    // afterwards.
    for (const auto& [group, level] : _levels) {
        brightest = std::max(brightest, level);
    }
    return brightest;
}

void VehicleLamp::Show() {
    const float level = GetLevel();
    if (glass) {
        glass->SetKeyword("_EMISSION", level > 0.0f);
        glass->values.SetFloat("_Level", level);
    }
    for (const Ref<Light>& beam : beams) {
        // A weak idle glow lights the glass but casts no beam on the road.
        beam->SetEnabled(level > 0.5f);
    }
    for (const Ref<MeshRenderer>& halo : halos) {
        halo->isForcedOff = level <= 0.0f;
        // The alpha is a size, so it is put back after the scaling: a dimmed halo keeps its width.
        halo->tint = (haloLight * level).WithAlpha(haloLight.a);
    }
}

void LightGroup::SetOn(bool on) {
    _isOn = on;
    Update();
}

void LightGroup::SetPowered(bool powered) {
    _isPowered = powered;
    Update();
}

void LightGroup::SetIdleLevel(float level) {
    if (_idleLevel == level) {
        return;
    }
    _idleLevel = level;
    Update();
}

void LightGroup::Update() {
    // Without power even a group that is switched on goes dark, idle glow included.
    const float level = IsLit() ? 1.0f : _isPowered ? _idleLevel : 0.0f;
    for (const Ref<VehicleLamp>& lamp : lamps) {
        if (lamp) {
            lamp->SetLevel(this, level);
        }
    }
}

static constexpr float tailLightLevel = 0.35f;

void VehicleLights::WhenStarted() { _vehicle = GetObject().GetComponentInParents<VehicleController>(true); }

void VehicleLights::EachFrame() {
    if (!_vehicle) {
        return;
    }
    VehicleInputValues& asked = _vehicle->input.values;
    // Taking the request out makes it count once, even when automatic input is off and nobody else
    // resets the values.
    if (std::exchange(asked.lowBeamLights, false)) {
        SwitchHeadLights();
    }
    if (std::exchange(asked.highBeamLights, false)) {
        highBeams.Toggle();
    }
    const auto press = [this](bool& button, IndicatorState state) {
        if (std::exchange(button, false)) {
            SetIndicators(_indicators == state ? IndicatorState::None : state);
        }
    };
    press(asked.hazardLights, IndicatorState::Hazard);
    press(asked.leftBlinker, IndicatorState::Left);
    press(asked.rightBlinker, IndicatorState::Right);
    if (brakeLights.IsOn() != _vehicle->brakes.IsBraking()) {
        brakeLights.Toggle();
    }
    // Comes after the switching above, so that the tail lights follow the head lights in the same
    // frame.
    brakeLights.SetIdleLevel(lowBeams.IsLit() || highBeams.IsLit() ? tailLightLevel : idleLevel);
    lowBeams.SetIdleLevel(idleLevel);
    if (const bool isReversing = _vehicle->transmission.GetGear() < 0; reverseLights.IsOn() != isReversing) {
        reverseLights.SetOn(isReversing);
    }
    Blink();
}

void VehicleLights::SwitchHeadLights() {
    // Both states are read before either group changes, else the second step would see the first
    // one's result. If both are on, both go off.
    const bool wasDark = !lowBeams.IsOn() && !highBeams.IsOn();
    const bool wasLow = lowBeams.IsOn() && !highBeams.IsOn();
    lowBeams.SetOn(wasDark);
    highBeams.SetOn(wasLow);
}

void VehicleLights::SetIndicators(IndicatorState state) {
    if (state != _indicators) {
        _indicators = state;
        // A new state starts with its lit half at once; setting the same state again doesn't
        // disturb the rhythm.
        _blinkTime = 0.0f;
    }
}

void VehicleLights::StopBlinking() {
    if (!AreHazardLightsOn()) {
        SetIndicators(IndicatorState::None);
    }
}

void VehicleLights::Blink() {
    constexpr float period = 1.0f; // seconds, half of them lit
    const bool isLit = _indicators != IndicatorState::None && _blinkTime < period / 2;
    _blinkTime = Repeat(_blinkTime + Time::GetDelta(), period);
    for (auto [group, side] :
         {std::pair(&leftBlinkers, IndicatorState::Left), std::pair(&rightBlinkers, IndicatorState::Right)}) {
        if (const bool on = isLit && (_indicators == side || AreHazardLightsOn()); group->IsOn() != on) {
            group->SetOn(on);
        }
    }
}

} // namespace engine
