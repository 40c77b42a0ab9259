/*
 * Colours a ConditionBar anew each late frame: at a low share it fades in and out, otherwise it
 * plays the pulses that FlashHit starts. Each state resets the other's clock.
 */
#include "game/vehicle/hud/BusStatsFillBar.h"

#include "engine/core/Time.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(BusStatsFillBar)

void BusStatsFillBar::UpdateFill(float amount) { GetComponent<ui::ConditionBar>()->SetShare(amount); }

void BusStatsFillBar::FlashHit() {
    if (GetComponent<ui::ConditionBar>()->GetShare() > LowAt) {
        _hitTime = 0.0f;
    }
}

// 0, up to 1 in the middle of a pulse, and 0 again.
static float GetPulse(float time, float seconds) { return 0.5f - 0.5f * std::cos(2.0f * pi * time / seconds); }

void BusStatsFillBar::EachLateFrame() {
    constexpr float blinkSeconds = 1.0f;
    // Pulses of 0.4 s peak at 0.2 s and 0.6 s.
    constexpr float pulseSeconds = hitSeconds / 2;
    const Ref<ui::ConditionBar> bar = GetComponent<ui::ConditionBar>();
    if (bar->GetShare() <= LowAt) {
        // Ends a running flash, so it doesn't resume after a refill.
        _hitTime = hitSeconds;
        _blinkTime += Time::GetDelta();
        // Opacity swings between 1 and 0.3.
        bar->SetColor(Color::White().WithAlpha(1.0f - 0.7f * GetPulse(_blinkTime, blinkSeconds)));
        return;
    }
    _blinkTime = 0.0f;
    // Held at the end, where the pulse is 0.
    _hitTime = std::min(_hitTime + Time::GetDelta(), hitSeconds);
    bar->SetColor(Color::White());
    bar->SetAlarm(GetPulse(_hitTime, pulseSeconds));
}

} // namespace vehicle
