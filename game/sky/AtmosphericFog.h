#pragma once
// AtmosphericFogController: what hangs in the air by hour and weather: mist of the morning, haze of the evening, the
// murk of rain and what is left of it, dust on dry and windy days. Weather with fog of its own brings that instead.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"

#include <optional>

namespace sky {

struct WeatherState;

struct Fog {
    float density = 0.0f;  // share of the view lost for each metre, at the ground
    float thinning = 0.0f; // 1 over the height at which there is half of it
    float startDistance = 0.0f;
    engine::Color tint = engine::Color::White(); // of the colour of the horizon
    float colorBlend = 0.0f;                     // how much it has of that
};

Fog Lerp(const Fog& a, const Fog& b, float share);

class AtmosphericFogController {
public:
    engine::Vector2 morningHours{5, 9};
    engine::Vector2 eveningHours{16, 19};
    engine::Vector2 middayDustHours{11, 15};
    float transitionSeconds = 6.0f;
    float afterRainSeconds = 90.0f; // until its mist has gone
    float dustWindThreshold = 4.0f; // metres a second

    Fog Evaluate(const WeatherState& weather, float hour, float deltaTime);
    void Reset() { *this = {}; }
    void Snap(); // the next fog is there at once, as if no other weather had been before

private:
    Fog GetTarget(const WeatherState& weather, float hour) const;

    float _residualRain = 0.0f; // 0..1
    std::optional<Fog> _shown;  // none when the next one comes at once
};

} // namespace sky
