#pragma once
// BusStatsFillBar: what is left of the bus's fuel or condition, or of its passengers' comfort, as a bar. It blinks
// while that is little, and glows twice when the bus was hit.

#include "game/ui/ride/Amounts.h"

namespace vehicle {

GAME_ENUM(BusStatUIType, int, Fuel, Health, Comfort)

class BusStatsFillBar : public engine::Component {
    COMPONENT(BusStatsFillBar, Component)

public:
    using RequiredComponents = engine::ComponentList<ui::ConditionBar>;

    static constexpr float LowAt = ui::ConditionBar::little; // share at or below which it blinks

    BusStatUIType busStatUIType = BusStatUIType::Fuel;
    FIELDS(busStatUIType)

    void UpdateFill(float amount); // 0..1
    void FlashHit();               // while it is little, it blinks anyway
    bool IsHitFlashing() const { return _hitTime < hitSeconds; }

private:
    static constexpr float hitSeconds = 0.8f; // two pulses

    void EachLateFrame();

    float _hitTime = hitSeconds; // since the last hit
    float _blinkTime = 0.0f;
};

} // namespace vehicle
