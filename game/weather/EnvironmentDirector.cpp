/*
 * Polls the sky at intervals and condenses its answers into one static state that the rest of the
 * game reads. UpdateState works on a copy of Current, derives nightness, phase and night mode from
 * sun or clock, and publishes the copy as a whole. Weather isn't polled but comes in through
 * SetCurrentWeather. NightModeChanged is raised only when the mode flips.
 */
#include "game/weather/EnvironmentDirector.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/sky/WeatherBridge.h"

namespace weather {

using sky::WeatherBridge;

COMPONENT_CODE(EnvironmentDirector)

float EnvironmentDirectorConfig::EvaluateNightness(float hour) const {
    // Wraps the hour first, so that 25 counts as 1 at night. With the default hours 18.5 gives 0.5
    // and 5.5 gives 0.75.
    const float ofDay = engine::Repeat(hour, 24.0f);
    if (ofDay >= duskStartHour) {
        return ofDay >= nightFullHour ? 1.0f : engine::InverseLerp(duskStartHour, nightFullHour, ofDay);
    }
    return ofDay < dawnStartHour ? 1.0f : 1.0f - engine::InverseLerp(dawnStartHour, dayFullHour, ofDay);
}

float EnvironmentDirectorConfig::EvaluateNightnessFromSolar(float solarTime) const {
    // Limits that lie together or the wrong way round leave no span to divide by, so night turns
    // into day in one step.
    if (dayFullSolarTime - nightFullSolarTime <= 1e-4f) {
        return solarTime <= nightFullSolarTime ? 1.0f : 0.0f;
    }
    return 1.0f - engine::InverseLerp(nightFullSolarTime, dayFullSolarTime, solarTime);
}

// Static state and listeners outlive each director, so they have to be cleared here.
void EnvironmentDirector::ResetStatics() {
    Current = {};
    NightModeChanged.Clear();
}

bool EnvironmentDirector::IsRaining() {
    constexpr float drizzle = 0.05f; // of the heaviest rain
    return Current.Rain > drizzle;
}

bool EnvironmentDirector::NeedsHeadlamps() {
    constexpr float heavyRain = 0.4f;
    constexpr float twilight = 0.1f; // of the night, as long as the sun isn't up
    return Current.Nightness > twilight || Current.Rain > heavyRain || Current.Weather == WeatherType::Storm ||
           Current.Weather == WeatherType::Foggy;
}

void EnvironmentDirector::EachFrame() {
    _sinceUpdate += engine::Time::GetDelta();
    if (_sinceUpdate >= config.tickInterval) {
        UpdateState();
    }
}

static DayPhase GetPhase(const EnvironmentState& state) {
    if (state.Nightness <= 0.02f || state.Nightness >= 0.98f) {
        return state.Nightness <= 0.02f ? DayPhase::Day : DayPhase::Night;
    }
    // Half-dark before noon is dawn, after it dusk. Without a clock the hour is 12, so a low sun
    // then counts as dusk.
    return state.Hour < 12.0f ? DayPhase::Dawn : DayPhase::Dusk;
}

void EnvironmentDirector::UpdateState() {
    constexpr float hourWithoutSky = 12.0f;
    _sinceUpdate = 0.0f;
    // The copy carries on Weather, which nothing below sets.
    EnvironmentState state = Current;
    state.HasTimeSource = WeatherBridge::TryGetTimeOfDayHours(state.Hour);
    state.Hour = state.HasTimeSource ? state.Hour : hourWithoutSky;
    float solarTime = 0.0f;
    state.SolarDriven = WeatherBridge::TryGetSolarTime(solarTime);
    state.Nightness =
        state.SolarDriven ? config.EvaluateNightnessFromSolar(solarTime) : config.EvaluateNightness(state.Hour);
    state.Phase = GetPhase(state);
    WeatherBridge::TryGetRain(state.Rain);
    WeatherBridge::TryGetWetness(state.Wetness);
    const bool wasNight = Current.NightMode;
    // Two thresholds keep the lamps from flickering: a nightness of 0.4 stays night at dawn, but
    // isn't yet night at dusk.
    state.NightMode =
        wasNight ? state.Nightness > config.nightOffThreshold : state.Nightness >= config.nightOnThreshold;
    // Before the event, so that listeners who read Current already see the new state.
    Current = state;
    WeatherBridge::SetGlobalReflectionIntensity(
        engine::Lerp(config.reflectionIntensityDay, config.reflectionIntensityNight, state.Nightness));
    if (state.NightMode != wasNight) {
        NightModeChanged.Raise(state.NightMode);
    }
}

} // namespace weather
