#pragma once
// WeatherLightningSchedule: when lightning strikes on a ride: often in a storm, now and then in rain. The sky's own
// lightning rests meanwhile.

#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace weatherfx {

struct LightningWeather {
    std::string weather;          // the name of a sky
    float chancePerSecond = 0.0f; // once it has rested
    engine::Vector2 cooldown;     // seconds after a strike, at least and at most
    RECORD(LightningWeather, weather, chancePerSecond, cooldown)
};

class WeatherLightningSchedule : public engine::Component {
    COMPONENT(WeatherLightningSchedule, Component)

public:
    std::vector<LightningWeather> _weathers{{"Storm", 0.125f, {5, 10}},
                                            {"Heavy Rain", 0.125f, {9, 18}},
                                            {"Rain", 0.125f, {13, 26}},
                                            {"Cloudy 4", 0.125f, {30, 45}}};
    FIELDS(_weathers)

private:
    void WhenDisabled();
    void EachFrame();
    const LightningWeather* FindWeather() const;

    float _cooldown = 0.0f;     // seconds left
    float _packageRate = -1.0f; // of the sky's own lightning; below 0 while that isn't held
};

} // namespace weatherfx
