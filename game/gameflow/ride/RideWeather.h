#pragma once
// RideWeather: the sky over the ride, and its clock. So far it is fair, and the hour stands.

#include "game/gameflow/ride/RideSystem.h"

#include <string>

namespace gameflow {

class RideWeather : public RideSystem {
    COMPONENT(RideWeather, RideSystem)

public:
    void BeginWeatherRide();
    bool HasWeatherRideStarted() const { return _weatherRideStarted; }
    void ReportWeatherTileLoaded(const std::string& /*generatedTerrainID*/) {}

private:
    bool _weatherRideStarted = false;
};

} // namespace gameflow
