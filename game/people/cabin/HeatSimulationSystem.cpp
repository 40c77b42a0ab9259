/*
 * Lets the cabin temperature drift towards the outside one, lowers it by the cooling strength and
 * tells the rest of the game through bus events. Initialize sets the start of a ride. From then on
 * ManagedUpdate moves the temperature, derives the status from it and then times how long an
 * extreme status lasts; the order matters, as the later steps read what the earlier ones stored.
 * The cooling strength arrives by event and holds until the next one.
 */
#include "game/people/cabin/HeatSimulationSystem.h"

#include "engine/maths/Maths.h"
#include "game/vehicle/BusEvents.h"

#include <algorithm>
#include <cmath>

namespace people {

using vehicle::BusEvents;
using vehicle::CabinTemperatureStatus;
using vehicle::Weather;

COMPONENT_CODE(HeatSimulationSystem)

void HeatSimulationSystem::WhenEnabled() {
    foundation::ManagedUpdateHub::Register(this);
    BusEvents::OnACCoolingUpdated.Add(this, &HeatSimulationSystem::HandleCoolingUpdated);
}

void HeatSimulationSystem::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    BusEvents::OnACCoolingUpdated.Remove(this, &HeatSimulationSystem::HandleCoolingUpdated);
}

void HeatSimulationSystem::Initialize(Weather weather, float outside, float startingInsideTemperature) {
    SetWeather(weather, outside);
    // Zero counts as a given temperature. With the default of -1 and 33 outside, the cabin starts
    // at 33, which is Hot by the default thresholds.
    _insideTemperature = startingInsideTemperature >= 0.0f ? startingInsideTemperature : outside;
    _currentCoolingStrength = _hotTimer = _coldTimer = 0.0f;
    _currentStatus = EvaluateStatus(_insideTemperature);
    // Equals the value raised next, so that Simulate reports only what moves more than 0.1 away
    // from it.
    _lastBroadcastedTemperature = _insideTemperature;
    BusEvents::OnCabinTemperatureChanged.Raise(_insideTemperature);
    BusEvents::OnCabinTemperatureStatusChanged.Raise(_currentStatus);
}

void HeatSimulationSystem::SetWeather(Weather weather, float outside) {
    _currentWeather = weather;
    _outsideTemperature = outside;
    const auto found = std::ranges::find(_weatherSimulationDatas, weather, &WeatherSimulationData::weather);
    const bool isListed = found != _weatherSimulationDatas.end();
    // Weather without an entry keeps the base speeds. By default summer warms the cabin at 0.04 *
    // 1.3 = 0.052 degrees a second.
    _currentHeatRiseSpeed = _baseHeatRiseSpeed * (isListed ? found->heatRiseMultiplier : 1.0f);
    _currentNormalizeSpeed = _baseNormalizeSpeed * (isListed ? found->normalizeMultiplier : 1.0f);
    BusEvents::OnWeatherChanged.Raise(weather);
}

CabinTemperatureStatus HeatSimulationSystem::EvaluateStatus(float temperature) const {
    // The tests run from the extremes inwards, as a lower bound tested first would swallow the
    // higher ones. Bounds belong to the more extreme status: 28 is Warm and 22 is Cold, so Normal
    // lies strictly between.
    return temperature >= _tooHotThreshold    ? CabinTemperatureStatus::TooHot
           : temperature >= _hotThreshold     ? CabinTemperatureStatus::Hot
           : temperature >= _warmThreshold    ? CabinTemperatureStatus::Warm
           : temperature <= _tooColdThreshold ? CabinTemperatureStatus::TooCold
           : temperature <= _coldThreshold    ? CabinTemperatureStatus::Cold
                                              : CabinTemperatureStatus::Normal;
}

void HeatSimulationSystem::ManagedUpdate(float deltaTime) {
    Simulate(deltaTime);
    UpdateStatus();
    CheckThreshold(CabinTemperatureStatus::TooHot, _hotTimer, BusEvents::OnCabinTooHot, deltaTime);
    CheckThreshold(CabinTemperatureStatus::TooCold, _coldTimer, BusEvents::OnCabinTooCold, deltaTime);
}

void HeatSimulationSystem::Simulate(float deltaTime) {
    constexpr float noticed = 0.1f; // degrees
    const float speed = _insideTemperature < _outsideTemperature ? _currentHeatRiseSpeed : _currentNormalizeSpeed;
    const float drifted = engine::MoveTowards(_insideTemperature, _outsideTemperature, speed * deltaTime);
    // Cooling is taken off after the drift, so it can pull the cabin below the outside
    // temperature. In summer a strength of 0.2 leaves a fall of 0.2 - 0.052 = 0.148 degrees a
    // second, down to the minimum.
    _insideTemperature = std::clamp(drifted - std::max(_currentCoolingStrength, 0.0f) * deltaTime,
                                    _minPossibleTemperature, _maxPossibleTemperature);
    // Measured from the last value raised, not from the last step: a single frame moves far less
    // than 0.1, but the small changes add up.
    if (std::fabs(_insideTemperature - _lastBroadcastedTemperature) > noticed) {
        _lastBroadcastedTemperature = _insideTemperature;
        BusEvents::OnCabinTemperatureChanged.Raise(_insideTemperature);
    }
}

void HeatSimulationSystem::UpdateStatus() {
    const CabinTemperatureStatus status = EvaluateStatus(_insideTemperature);
    // The new status is stored before the event goes out, so listeners that call GetCurrentStatus
    // already get it.
    if (status != std::exchange(_currentStatus, status)) {
        BusEvents::OnCabinTemperatureStatusChanged.Raise(status);
    }
}

void HeatSimulationSystem::CheckThreshold(CabinTemperatureStatus status, float& timer,
                                          const engine::Event<float>& event, float deltaTime) {
    // Any other status starts the count anew, so short visits to an extreme don't add up. With
    // steps of 0.5 seconds and a delay of 1.5, the event comes at every third step.
    timer = _currentStatus == status ? timer + deltaTime : 0.0f;
    if (timer >= _thresholdTriggerDelay) {
        timer = 0.0f;
        event.Raise(_insideTemperature);
    }
}

} // namespace people
