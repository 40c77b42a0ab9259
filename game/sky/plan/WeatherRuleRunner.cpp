/*
 * Moves the weather of a sky by its rules, without a plan. BeginRide and ContinueFrom both set up
 * a WeatherSequencer through Begin and take the first hold from it; OnModuleTick counts that hold
 * down, then advances the sequencer and blends the sky to the result. The optional sequencer
 * doubles as the sign that the runner is driving, and EndRide clears it.
 */
#include "game/sky/plan/WeatherRuleRunner.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/plan/WeatherTimeline.h"

namespace sky {

using engine::Format;
using engine::Log;

COMPONENT_CODE(WeatherRuleRunner)

static std::string NameOf(const WeatherRuleRunner::Weather& weather) { return WeatherTimeline::GetNameOf(weather); }

float WeatherRuleRunner::GetHour() const { return GetSystem()->time.hour; }

void WeatherRuleRunner::Begin(std::uint32_t withSeed, float holdScale) {
    const auto milliseconds = static_cast<std::int64_t>(engine::Time::GetRealNow() * 1000.0);
    // Replaces a sequencer that is still running. Seed 0 takes the clock, cut to its low 32 bits,
    // so each run differs.
    _sequencer.emplace(ruleSet, withSeed != 0 ? withSeed : static_cast<std::uint32_t>(milliseconds));
    _holdScale = holdScale;
    isPaused = false;
}

WeatherRuleRunner::Weather WeatherRuleRunner::BeginRide(const Weather& requestedStart, std::uint32_t rideSeed) {
    if (!ruleSet || !GetSystem()) {
        return nullptr;
    }
    Begin(rideSeed, 1.0f);
    const Weather start = _sequencer->Begin(requestedStart, GetHour());
    _holdRemaining = _sequencer->GetHoldSeconds();
    if (start) {
        // A ride begins in its weather without a blend. Without a start weather the sky keeps what
        // it has.
        GetSystem()->weather.SetWeatherInstant(start);
        GetSystem()->SnapToCurrentWeather();
    }
    if (logSteps) {
        Log::Info(Format("[WeatherRuleRunner] Ride starts {0} (asked {1}), heading for {2}.", NameOf(start),
                         NameOf(requestedStart), NameOf(_sequencer->GetTarget())));
    }
    return start;
}

void WeatherRuleRunner::ContinueFrom(std::uint32_t withSeed, float holdScale) {
    constexpr float shortest = 0.05f;
    if (!ruleSet || !GetSystem() || !GetSystem()->weather.GetCurrent()) {
        return;
    }
    // With a scale of 0 each hold would be over at once and the weather would move on every tick.
    Begin(withSeed, std::max(holdScale, shortest));
    // Takes the weather the sky has and does not set it, so nothing jumps at the handover.
    _sequencer->BeginAt(GetSystem()->weather.GetCurrent(), GetHour());
    _holdRemaining = _holdScale * _sequencer->GetHoldSeconds();
    if (logSteps) {
        Log::Info(Format("[WeatherRuleRunner] Continuing from {0}, heading for {1}.", NameOf(_sequencer->GetCurrent()),
                         NameOf(_sequencer->GetTarget())));
    }
}

bool WeatherRuleRunner::RequestWeather(const Weather& target) {
    if (!_sequencer || !GetSystem()) {
        return false;
    }
    // The running hold is left as it is, so the weather sets out for the target when that hold is
    // over.
    const bool isAccepted = _sequencer->RequestTarget(target, GetHour());
    if (!isAccepted || logSteps) {
        Log::Info(Format("[WeatherRuleRunner] Request {0} {1} from {2} at {3:0.0}h.", NameOf(target),
                         isAccepted ? "accepted" : "REFUSED: no legal route", NameOf(_sequencer->GetCurrent()),
                         GetHour()));
    }
    return isAccepted;
}

void WeatherRuleRunner::OnModuleStart() {
    // A sequencer that is already running goes on where it was, and the sky is put back to its
    // weather. Only without one may a new ride begin.
    if (_sequencer && _sequencer->GetCurrent()) {
        GetSystem()->weather.SetWeatherInstant(_sequencer->GetCurrent());
    } else if (!_sequencer && beginOnStart) {
        BeginRide(GetSystem()->weather.GetCurrent(), seed);
    }
}

void WeatherRuleRunner::OnModuleTick(float deltaTime) {
    if (!_sequencer || isPaused) {
        return;
    }
    // A time scale of 2 lets a hold of 90 s pass in 45 s; 0 or less stops it.
    _holdRemaining -= std::max(holdTimeScale, 0.0f) * deltaTime;
    if (_holdRemaining > 0.0f) {
        return;
    }
    const Weather before = _sequencer->GetCurrent();
    const Weather weather = _sequencer->Advance(GetHour());
    // Set before the return below, so weather that stays gets a new hold too. Time beyond the old
    // hold is dropped: one tick makes one step at most.
    _holdRemaining = _sequencer->GetHoldSeconds() * _holdScale;
    if (!weather || weather == before) {
        return;
    }
    GetSystem()->weather.SetWeather(weather, _sequencer->TransitionSecondsInto(weather));
    if (logSteps) {
        Log::Info(Format("[WeatherRuleRunner] {0} -> {1} at {2:0.0}h, holds {3:0}s, heading for {4}.", NameOf(before),
                         NameOf(weather), GetHour(), _holdRemaining, NameOf(_sequencer->GetTarget())));
    }
    Stepped.Raise(before, weather);
}

} // namespace sky
