#pragma once
// RideWeather: the sky over the ride, and its clock. So far it is fair, and the hour stands.

#include "game/gameflow/ride/RideSystem.h"

#include "game/vehicle/passengers/Comfort.h"

#include <string>
#include <string_view>

namespace gameflow {

// What a sky means to those in the bus.
struct GameWeatherData {
    std::string_view weatherName; // a part of the names of the skies that it stands for
    float temperature;            // °C
    vehicle::Weather _weather;

    bool IsMatching(std::string_view sky) const { return sky.find(weatherName) != std::string_view::npos; }
};

class RideWeather : public RideSystem {
    COMPONENT(RideWeather, RideSystem)

public:
    void BeginWeatherRide();
    // Of the sky with which the ride began.
    const GameWeatherData& GetGameWeatherData() const;
    bool IsNight() const; // when the ride began
    bool HasWeatherRideStarted() const { return _weatherRideStarted; }
    void ReportWeatherTileLoaded(const std::string& /*generatedTerrainID*/) {}

private:
    bool _weatherRideStarted = false;
};

} // namespace gameflow
