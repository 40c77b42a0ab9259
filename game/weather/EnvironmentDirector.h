#pragma once
// EnvironmentDirector: asks the sky a few times a second and tells everybody else what it means for the game: the hour,
// whether it is night, what falls and how wet it is.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/weather/RideEnvironment.h"

namespace weather {

GAME_ENUM(DayPhase, int, Day, Dusk, Night, Dawn)

struct EnvironmentState {
    float Hour = 0.0f;      // 0..24
    float Nightness = 0.0f; // 0 by day, 1 at night
    bool NightMode = false; // switched once at dusk and once at dawn, however long it takes
    DayPhase Phase = DayPhase::Day;
    WeatherType Weather = WeatherType::Clear;
    float Rain = 0.0f;    // 0..1
    float Wetness = 0.0f; // of the ground, 0..1
    bool HasTimeSource = false;
    bool SolarDriven = false; // by the height of the sun, else by the hour
};

// Sun heights are those of sky::WeatherBridge::TryGetSolarTime.
struct EnvironmentDirectorConfig {
    float tickInterval = 0.2f; // seconds
    float nightFullSolarTime = 0.4415f;
    float dayFullSolarTime = 0.511f;
    float duskStartHour = 17.5f; // without a sun
    float nightFullHour = 19.5f;
    float dawnStartHour = 5.0f;
    float dayFullHour = 7.0f;
    float nightOnThreshold = 0.5f;
    float nightOffThreshold = 0.35f;
    float reflectionIntensityDay = 1.0f;
    float reflectionIntensityNight = 0.35f;
    RECORD(EnvironmentDirectorConfig, tickInterval, nightFullSolarTime, dayFullSolarTime, duskStartHour, nightFullHour,
           dawnStartHour, dayFullHour, nightOnThreshold, nightOffThreshold, reflectionIntensityDay,
           reflectionIntensityNight)

    float EvaluateNightness(float hour) const;
    float EvaluateNightnessFromSolar(float solarTime) const;
};

class EnvironmentDirector : public engine::Component {
    COMPONENT(EnvironmentDirector, Component)

public:
    static constexpr int executionOrder = 900;

    static inline EnvironmentState Current;
    static inline engine::Event<bool> NightModeChanged;
    static bool IsNight() { return Current.NightMode; }
    static bool IsRaining();      // also while the next weather has already begun
    static bool NeedsHeadlamps(); // at night, and by day when it is too dark to be seen without them
    static void ResetStatics();

    EnvironmentDirectorConfig config;
    FIELDS(config)

    void SetCurrentWeather(WeatherType weather) { Current.Weather = weather; }
    void UpdateState();

private:
    void WhenEnabled() { UpdateState(); }
    void WhenDisabled() { Current = {}; }
    void EachFrame();

    float _sinceUpdate = 0.0f;
};

} // namespace weather
