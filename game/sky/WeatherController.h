#pragma once
// WeatherController: which weather it is, and how one becomes another: the sky blends, the ground gets wet and dries at
// its own pace, lightning strikes. Weather is asked for, comes with a zone that the player drives into, or follows a
// schedule.

#include "engine/core/Event.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/WeatherSchedule.h"

namespace sky {

class WeatherZone;

class WeatherController : public ISkyWeatherModule {
public:
    std::vector<engine::Ref<WeatherType>> weatherTypes;
    int startWeatherIndex = 0; // none of them when there is no such one
    float defaultTransitionSeconds = 15.0f;
    bool smoothTransitions = true;
    bool useSchedule = false;
    engine::Ref<WeatherSchedule> schedule;
    std::uint32_t randomSeed = 0; // 0 is another one each time
    bool rollOnStart = false;
    float wettingRate = 0.08f; // of the whole, a second
    float dryingRate = 0.01f;
    float snowAccumulationRate = 0.02f;
    float snowMeltRate = 0.005f;
    float lightningRateMultiplier = 1.0f;
    float lightningMinInterval = 1.5f; // seconds

    engine::Event<engine::Ref<WeatherType>, engine::Ref<WeatherType>> OnWeatherChanged; // from, to
    engine::Event<engine::Ref<WeatherType>> OnTransitionCompleted;
    engine::Event<float> OnLightning; // how strong, 0.5..1

    void Initialize(SkyWeatherSystem& system) override;
    void Tick(float deltaTime) override;
    void Shutdown() override;

    const engine::Ref<WeatherType>& GetCurrent() const { return _current; }
    const WeatherState& GetState() const { return _state; }
    float GetBlend() const { return _blend; } // 0..1, how far the current weather has come

    // False for none. Below 0 it takes as long as that weather says, 0 is at once.
    bool SetWeather(const engine::Ref<WeatherType>& type, float overrideTransitionSeconds = -1.0f);
    bool SetWeatherInstant(const engine::Ref<WeatherType>& type) { return SetWeather(type, 0.0f); }
    void SnapToTarget(); // ends a transition

    void EnterZone(WeatherZone& zone);
    void ExitZone(WeatherZone& zone);

private:
    void ApplyWeather(const engine::Ref<WeatherType>& type, float overrideSeconds);
    void Settle();
    void Dispatch();
    bool Blend(float deltaTime);          // whether a transition runs
    bool ChangeSurfaces(float deltaTime); // whether the ground has changed
    void RollLightning(float deltaTime);
    engine::Ref<WeatherSchedule> GetActiveSchedule() const;
    void RollSchedule(const WeatherSchedule& from);
    void DropGoneZones();
    void RefreshZone(WeatherZone* left);
    void LeaveZones(const WeatherZone* left);

    SkyWeatherSystem* _system = nullptr;
    WeatherState _from;
    WeatherState _to;
    WeatherState _state;
    WeatherState _lastDispatched;
    engine::Ref<WeatherType> _current;
    engine::Ref<WeatherType> _globalWeather; // outside all zones
    float _duration = 0.0f;
    float _elapsed = 0.0f;
    float _blend = 1.0f;
    bool _isSettled = true;
    float _wetness = 0.0f;
    float _snowCover = 0.0f;
    WeatherRandom _random;
    float _holdRemaining = 0.0f;
    float _lightningCooldown = 0.0f;
    std::vector<engine::Ref<WeatherZone>> _zones;
    engine::Ref<WeatherZone> _activeZone;
};

} // namespace sky
