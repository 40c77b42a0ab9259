#pragma once
// CloudShadowDriver: lets clouds draw their shade over the land, as they drift. There is none at night, under a clear
// sky and below a closed cover.

#include "engine/maths/Vector.h"

namespace engine {
struct SceneLighting;
}

namespace sky {

struct WeatherState;

class CloudShadowDriver {
public:
    bool isEnabled = true;
    float strength = 0.65f; // of the sun's light that a cloud takes away

    // `drift` is how far clouds have come, as shares of the way after which all repeats.
    void Tick(const WeatherState& weather, float sunHeight, engine::Vector2 drift,
              engine::SceneLighting& lighting) const;
};

} // namespace sky
