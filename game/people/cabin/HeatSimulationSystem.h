#pragma once
// HeatSimulationSystem: how warm it is in the bus. It gets as warm as it is outside, and colder while the air
// conditioning runs, however cold that is: the driver has to switch it off again. Temperatures are in °C.

#include "engine/scene/Component.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/vehicle/passengers/Comfort.h"

#include <vector>

namespace people {

struct WeatherSimulationData {
    vehicle::Weather weather = vehicle::Weather::None;
    float heatRiseMultiplier = 1.0f;
    float normalizeMultiplier = 1.0f;
    RECORD(WeatherSimulationData, weather, heatRiseMultiplier, normalizeMultiplier)
};

class HeatSimulationSystem : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(HeatSimulationSystem, Component)

public:
    // Degrees a second. A cabin takes minutes, so that the driver needn't think of it all the time.
    float _baseHeatRiseSpeed = 0.04f;
    float _baseNormalizeSpeed = 0.03f;
    float _tooHotThreshold = 36.0f;
    float _hotThreshold = 32.0f;
    float _warmThreshold = 28.0f;
    float _coldThreshold = 22.0f;
    float _tooColdThreshold = 18.0f;
    float _thresholdTriggerDelay = 1.5f; // seconds
    float _minPossibleTemperature = 5.0f;
    float _maxPossibleTemperature = 55.0f;
    std::vector<WeatherSimulationData> _weatherSimulationDatas{{vehicle::Weather::Summer, 1.3f, 0.8f},
                                                               {vehicle::Weather::Winter, 0.6f, 1.5f},
                                                               {vehicle::Weather::Rainy, 0.8f, 1.3f}};
    FIELDS(_baseHeatRiseSpeed, _baseNormalizeSpeed, _tooHotThreshold, _hotThreshold, _warmThreshold, _coldThreshold,
           _tooColdThreshold, _thresholdTriggerDelay, _minPossibleTemperature, _maxPossibleTemperature,
           _weatherSimulationDatas)

    // Once a ride. A negative inside temperature is that of outside.
    void Initialize(vehicle::Weather weather, float outside, float startingInsideTemperature = -1.0f);
    void SetWeather(vehicle::Weather weather, float outside);
    void SetOutsideTemperature(float temperature) { _outsideTemperature = temperature; }

    float GetInsideTemperature() const { return _insideTemperature; }
    float GetOutsideTemperature() const { return _outsideTemperature; }
    vehicle::Weather GetCurrentWeather() const { return _currentWeather; }
    vehicle::CabinTemperatureStatus GetCurrentStatus() const { return _currentStatus; }
    vehicle::CabinTemperatureStatus EvaluateStatus(float temperature) const;

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::Update; }
    int GetUpdateOrder() const override { return 0; }
    void ManagedUpdate(float deltaTime) override;

private:
    void WhenEnabled();
    void WhenDisabled();
    void HandleCoolingUpdated(float cooling) { _currentCoolingStrength = cooling; }
    void Simulate(float deltaTime);
    void UpdateStatus();
    // Raises the event each time that the status has lasted so long again.
    void CheckThreshold(vehicle::CabinTemperatureStatus status, float& timer, const engine::Event<float>& event,
                        float deltaTime);

    float _outsideTemperature = 30.0f;
    float _insideTemperature = 30.0f;
    float _currentHeatRiseSpeed = 0.0f; // nothing changes before the ride
    float _currentNormalizeSpeed = 0.0f;
    float _currentCoolingStrength = 0.0f;
    vehicle::Weather _currentWeather = vehicle::Weather::None;
    vehicle::CabinTemperatureStatus _currentStatus = vehicle::CabinTemperatureStatus::None;
    float _hotTimer = 0.0f;
    float _coldTimer = 0.0f;
    float _lastBroadcastedTemperature = -999.0f;
};

} // namespace people
