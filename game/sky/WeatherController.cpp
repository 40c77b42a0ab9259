/*
 * Decides which weather holds and blends the sky's state towards it. Orders, schedule rolls and
 * zones lead to ApplyWeather, which sets _from and _to; Tick then moves _state between them, lets
 * wetness and snow follow at their own rates, and sends the state out when it has changed enough.
 * _globalWeather remembers what to return to after the zones are left. Initialize has to run
 * first, as Tick and EnterZone do nothing without a system.
 */
#include "game/sky/WeatherController.h"

#include "engine/core/DateTime.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherZone.h"

#include <algorithm>

namespace sky {

using engine::MoveTowards;
using engine::Ref;

void WeatherController::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    _random = randomSeed == 0 ? WeatherRandom::FromTime() : WeatherRandom(randomSeed);
    _zones.clear();
    _activeZone = nullptr;
    _state = _from = _to = _lastDispatched = WeatherState::Clear();
    _wetness = _snowCover = 0.0f;
    _current = _globalWeather = nullptr;
    _isSettled = true;
    _duration = _elapsed = 0.0f;
    _blend = 1.0f;
    _holdRemaining = _lightningCooldown = 0.0f;
    // An index out of range starts with the clear state and no current weather.
    if (startWeatherIndex >= 0 && startWeatherIndex < static_cast<int>(weatherTypes.size())) {
        SetWeatherInstant(weatherTypes[static_cast<std::size_t>(startWeatherIndex)]);
    }
    // Listeners get a first state even when no start weather was set.
    Dispatch();
    if (const Ref<WeatherSchedule> active = GetActiveSchedule()) {
        if (rollOnStart) {
            RollSchedule(*active);
        } else {
            _holdRemaining = active->RollHoldSeconds(_random);
        }
    }
}

void WeatherController::Shutdown() {
    _zones.clear();
    _activeZone = nullptr;
    _system = nullptr;
}

bool WeatherController::SetWeather(const Ref<WeatherType>& type, float overrideTransitionSeconds) {
    if (!type) {
        return false;
    }
    // Inside a zone the order changes what is seen but not what comes back on leaving.
    if (!_activeZone) {
        _globalWeather = type;
    }
    ApplyWeather(type, overrideTransitionSeconds);
    return true;
}

void WeatherController::ApplyWeather(const Ref<WeatherType>& type, float overrideSeconds) {
    // A negative override means the type's own time, or the default if that isn't above zero. An
    // override of 0 changes the weather at once.
    const float usual = type->transitionSeconds > 0.0f ? type->transitionSeconds : defaultTransitionSeconds;
    const Ref<WeatherType> previous = _current;
    _current = type;
    // Starts from what is visible now, so a change in the middle of a blend doesn't jump back to
    // either end.
    _from = _state;
    _to = type->ToState();
    _elapsed = 0.0f;
    _duration = std::max(overrideSeconds >= 0.0f ? overrideSeconds : usual, 0.0f);
    _isSettled = _duration == 0.0f;
    _blend = _isSettled ? 1.0f : 0.0f;
    if (_isSettled) {
        Settle();
    }
    if (!_activeZone && !_globalWeather) {
        _globalWeather = type;
    }
    OnWeatherChanged.Raise(previous, type);
    if (_isSettled && _current == type) { // a listener may have changed it once more
        OnTransitionCompleted.Raise(type);
        Dispatch();
    }
}

void WeatherController::Settle() {
    _isSettled = true;
    _blend = 1.0f;
    _state = _to;
    // An instant change also skips the slow wetting and drying.
    _wetness = _to.wetness;
    _snowCover = _to.snowCover;
}

void WeatherController::SnapToTarget() {
    if (!_isSettled) {
        Settle();
        OnTransitionCompleted.Raise(_current);
        Dispatch();
    }
}

void WeatherController::Dispatch() {
    // Tick measures against this, the last state sent, and not against the previous frame, so slow
    // changes add up until they are worth sending.
    _lastDispatched = _state;
    SkyWeatherEvents::NotifyWeatherState(_state);
}

void WeatherController::Tick(float deltaTime) {
    if (!_system) {
        return;
    }
    const float delta = std::max(deltaTime, 0.0f);
    // Goes first, because the active zone decides which schedule counts below.
    DropGoneZones();
    if (const Ref<WeatherSchedule> active = GetActiveSchedule()) {
        _holdRemaining -= delta;
        if (_holdRemaining <= 0.0f) {
            RollSchedule(*active);
        }
    }
    // Both calls keep their results in variables, as joining them with || would skip the second.
    // Blend has to come first: it overwrites the whole state, and ChangeSurfaces then puts the
    // real wetness and snow back in.
    const bool wasBlending = Blend(delta);
    const bool hasNewSurfaces = ChangeSurfaces(delta);
    RollLightning(delta);
    if ((wasBlending || hasNewSurfaces) && !_state.ApproximatelyEquals(_lastDispatched, 1e-4f)) {
        Dispatch();
    }
}

bool WeatherController::Blend(float deltaTime) {
    if (_isSettled) {
        return false;
    }
    _elapsed += deltaTime;
    const float progress = _duration <= 0.0f ? 1.0f : engine::Clamp01(_elapsed / _duration);
    // After 2.5 of 10 seconds progress is 0.25, and the smooth curve makes it about 0.16.
    _blend = smoothTransitions ? engine::SmoothStep(0.0f, 1.0f, progress) : progress;
    // At the end the target itself is taken, so no rounding remains.
    _state = progress >= 1.0f ? _to : WeatherState::Lerp(_from, _to, _blend);
    if (progress >= 1.0f) {
        _isSettled = true;
        OnTransitionCompleted.Raise(_current);
    }
    return true;
}

// Rain wets the ground in seconds, and it takes minutes to dry, also when the sky has long cleared up.
bool WeatherController::ChangeSurfaces(float deltaTime) {
    const auto follow = [deltaTime](float& value, float target, float rising, float falling) {
        const float before = value;
        // The rates are per second: at 0.1 a dry ground takes 10 seconds to get from 0 to 1.
        // MoveTowards stops at the target.
        value = MoveTowards(value, target, (target > value ? rising : falling) * deltaTime);
        return value != before;
    };
    // The target moves along with the blend, so the ground doesn't run ahead of the rain.
    const float share = _isSettled ? 1.0f : _blend;
    const bool isWetter = follow(_wetness, engine::Lerp(_from.wetness, _to.wetness, share), wettingRate, dryingRate);
    const bool isWhiter =
        follow(_snowCover, engine::Lerp(_from.snowCover, _to.snowCover, share), snowAccumulationRate, snowMeltRate);
    _state.wetness = _wetness;
    _state.snowCover = _snowCover;
    return isWetter || isWhiter;
}

void WeatherController::RollLightning(float deltaTime) {
    if (_lightningCooldown > 0.0f) {
        _lightningCooldown -= deltaTime;
        return;
    }
    const float rate = _state.lightningProbability * lightningRateMultiplier;
    // The rate is a chance per second: 0.2 with a frame of 0.02 seconds is 0.004 a frame, one
    // flash in about five seconds. Without a listener no random number is drawn.
    if (rate <= 0.0f || !OnLightning || _random.NextFloat() >= rate * deltaTime) {
        return;
    }
    const float intensity = 0.5f + 0.5f * _random.NextFloat();
    // Set before the event, so the pause already holds while listeners run.
    _lightningCooldown = lightningMinInterval;
    OnLightning.Raise(intensity);
}

Ref<WeatherSchedule> WeatherController::GetActiveSchedule() const {
    if (_activeZone) {
        // A zone without a schedule silences the general one too, and the hold time then stands
        // still.
        return _activeZone->HasSchedule() ? _activeZone->schedule : nullptr;
    }
    return useSchedule ? schedule : nullptr;
}

void WeatherController::RollSchedule(const WeatherSchedule& from) {
    const TimeOfDay& clock = _system->time;
    const Ref<WeatherType> picked = from.Pick(clock.month, clock.latitude < 0.0f, clock.hour, _current, _random);
    // Drawn even if nothing was picked: SetWeather then refuses the null, and the old weather
    // stays for another hold.
    _holdRemaining = from.RollHoldSeconds(_random);
    SetWeather(picked);
}

void WeatherController::EnterZone(WeatherZone& zone) {
    // A zone is listed once however often it is entered, so one exit removes it.
    if (_system && std::ranges::find(_zones, Ref(&zone)) == _zones.end()) {
        _zones.emplace_back(&zone);
        RefreshZone(nullptr);
    }
}

void WeatherController::ExitZone(WeatherZone& zone) {
    if (std::erase(_zones, Ref(&zone)) > 0) {
        RefreshZone(&zone);
    }
}

void WeatherController::DropGoneZones() {
    const std::size_t count = std::erase_if(_zones, [](const Ref<WeatherZone>& zone) {
        if (zone && !zone->IsStillValid()) {
            zone->ForgetOccupants(); // else nobody could ever wake it again
            return true;
        }
        return !zone;
    });
    if (count > 0) {
        RefreshZone(nullptr);
    }
}

void WeatherController::RefreshZone(WeatherZone* left) {
    Ref<WeatherZone> best;
    for (const Ref<WeatherZone>& zone : _zones) {
        // New zones are added at the end, so of equal priorities the last one entered wins: with
        // 1, 5, 5 it is the third.
        best = !best || zone->priority >= best->priority ? zone : best;
    }
    // Entering or leaving a zone of lower priority doesn't restart the weather of the active one.
    if (best.GetId() == _activeZone.GetId()) { // also one that is gone has its own
        return;
    }
    const Ref<WeatherZone> previous = _activeZone ? _activeZone : Ref(left);
    // Set before any weather is applied, as SetWeather and GetActiveSchedule go by it.
    _activeZone = best;
    if (!best) {
        LeaveZones(previous.Get());
    } else if (best->HasFixedWeather()) {
        // Fixed weather comes first and a schedule waits one hold before it rolls; a schedule
        // alone rolls at once. A zone with neither keeps the present weather.
        ApplyWeather(best->weather, best->transitionSeconds);
        if (best->HasSchedule()) {
            _holdRemaining = best->schedule->RollHoldSeconds(_random);
        }
    } else if (best->HasSchedule()) {
        RollSchedule(*best->schedule);
    }
}

void WeatherController::LeaveZones(const WeatherZone* left) {
    // Without a known zone the old weather is restored, over its usual time. If the zone doesn't
    // restore, or there is nothing to go back to, the present weather becomes the global one.
    const bool restores = !left || left->restoreOnExit;
    if (restores && _globalWeather && !(_globalWeather == _current)) {
        ApplyWeather(_globalWeather, left ? left->transitionSeconds : -1.0f);
    } else {
        _globalWeather = _current;
    }
    // The hold time left over belonged to the zone, so the general schedule draws its own.
    if (const Ref<WeatherSchedule> active = GetActiveSchedule()) {
        _holdRemaining = active->RollHoldSeconds(_random);
    }
}

} // namespace sky
