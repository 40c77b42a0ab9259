#pragma once
// RideWeatherStory: what the sky tells on a ride: a dry morning may bring rain and clear up again, a wet one may clear.
// No ride goes on below dark clouds after 14:00. The same seed tells the same story.

#include "game/sky/WeatherRandom.h"
#include "game/sky/plan/WeatherPlanner.h"

namespace weather {

class RideWeatherStory {
public:
    struct Chances {
        float rainWhenClear = 0.25f;
        float rainWhenCloudy = 0.5f;
        float clearWhenRain = 0.4f;
        engine::Vector2 rainSpell{0.2f, 0.35f}; // shares of the ride, at least and at most
    };

    RideWeatherStory(engine::Ref<sky::WeatherRuleSet> rules, const Chances& chances)
        : _rules(std::move(rules)), _chances(chances) {}

    // In the place of `planned`, which begins in the same weather.
    sky::WeatherTimeline Tell(const sky::RideInput& ride, const sky::WeatherTimeline& planned) const;

private:
    class Walk;

    engine::Ref<sky::WeatherRuleSet> _rules;
    Chances _chances;
};

// A dark sky turns clear soon after 14:00 of each day, and doesn't come back on it.
void KeepDarkWeatherBeforeCutoff(const sky::RideInput& ride, sky::WeatherTimeline& timeline);

} // namespace weather
