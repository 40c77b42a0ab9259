#pragma once
// RideWeather: the sky over the ride, and its clock, which runs with the way: an hour passes every 60 km. So far
// the weather stays as it was at the start.

#include "game/gameflow/ride/RideSystem.h"

#include "game/vehicle/passengers/Comfort.h"
#include "game/weather/Rain.h"
#include "game/weather/RideEnvironment.h"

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
    float GetHour() const; // 0..24
    void SetHour(float hour);
    void SetWeather(weather::WeatherType weather);
    // A few pictures for the loading screen, of skies that may come on the way.
    engine::Routine DrawAllSkies();
    bool IsNight() const;
    bool HasWeatherRideStarted() const { return _weatherRideStarted; }

protected:
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void ShowRain();

    engine::Ref<weather::Rain> _rain; // none before the first drop
    bool _weatherRideStarted = false;
    float _shownRain = 0.0f;
    float _hoursStood = 0.0f; // since the bus came to a halt
};

} // namespace gameflow
