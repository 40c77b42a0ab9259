#pragma once
// WeatherRuleRunner: lets the weather move by its rules for as long as nobody has planned it, as in scenes without a
// ride. WeatherDirector stops it and may hand the sky back.

#include "engine/core/Event.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/plan/WeatherSequencer.h"

#include <optional>

namespace sky {

class WeatherRuleRunner : public SkyWeatherModule {
    COMPONENT(WeatherRuleRunner, SkyWeatherModule)

public:
    using Weather = engine::Ref<WeatherType>;

    engine::Ref<WeatherRuleSet> ruleSet;
    bool beginOnStart = false;
    std::uint32_t seed = 0; // 0 is another one each time
    float holdTimeScale = 1.0f;
    bool logSteps = false;
    FIELDS(ruleSet, beginOnStart, seed, holdTimeScale, logSteps)

    bool isPaused = false;                   // made at run time
    engine::Event<Weather, Weather> Stepped; // from, to

    // Returns the weather in which it begins, at once; none without rules or a sky.
    Weather BeginRide(const Weather& requestedStart, std::uint32_t rideSeed);
    // Goes on from the sky as it is. All holds are `holdScale` times as long.
    void ContinueFrom(std::uint32_t withSeed, float holdScale);
    // False when no way leads there now.
    bool RequestWeather(const Weather& target);
    void EndRide() { _sequencer.reset(); }

    bool IsDriving() const { return _sequencer.has_value(); }
    float GetHoldRemaining() const { return _holdRemaining; }

private:
    void OnModuleStart() override;
    void OnModuleTick(float deltaTime) override;
    void Begin(std::uint32_t withSeed, float holdScale);
    float GetHour() const;

    std::optional<WeatherSequencer> _sequencer;
    float _holdRemaining = 0.0f; // seconds
    float _holdScale = 1.0f;
};

} // namespace sky
