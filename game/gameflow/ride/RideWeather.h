#pragma once
// RideWeather: the sky over the ride. Before the bus sets out, the weather of the whole way is planned from the seed of
// its job, so that the same ride has the same sky, also when it was left and is gone on with.

#include "game/gameflow/ride/RideSystem.h"

#include "game/vehicle/passengers/Comfort.h"
#include "game/weather/Rain.h"
#include "game/weather/RideEnvironment.h"
#include "game/weather/RideWeatherStory.h"

#include <optional>
#include <string>
#include <string_view>

namespace sky {
class WeatherDirector;
}
namespace weatherfx {
class WeatherAmbientAudio;
}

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
    // Of the sky in which the ride began, at its hour or at another one.
    const GameWeatherData& GetGameWeatherData(std::optional<float> hour = {}) const;
    // At once, and from now on: what was planned is forgotten.
    void SetWeather(const engine::Ref<sky::WeatherType>& sky);
    bool HasWeatherRideStarted() const { return _weatherRideStarted; }
    // How much of the sky is left out, as a ride before this one didn't load: 0 nothing, 1 rain, 2 all but a clear sky.
    int GetSafeLevel() const { return _rideLoadSafeLevel; }
    // For reports: "none" before it is planned, "clear_forced" if a clear sky is all that is left, else as
    // "light_rain".
    const std::string& GetStartWeatherLabel() const { return _rideStartWeatherLabel; }
    std::string Describe() const; // what comes when
    // Lets it come soon, on a way that weather may take. False when there is none.
    bool AskFor(const engine::Ref<sky::WeatherType>& sky);

protected:
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void ApplySafeLevel();
    void PlanWeatherRide(const weather::RideEnvironmentPlan& plan);
    sky::RideInput DescribeRide(const weather::RideEnvironmentPlan& plan) const;
    void PublishWeather(const engine::Ref<sky::WeatherType>& sky);
    void ReportWeatherTileEntered();
    bool IsUnderWay() const;
    void ShowRain();
    void ShowTowns() const;

    engine::Ref<sky::WeatherDirector> _weatherDirector; // none when nothing is planned
    sky::RideInput _planned;
    engine::Ref<weatherfx::WeatherAmbientAudio> _ambience;
    engine::Ref<weather::Rain> _rain; // none before the first drop
    bool _weatherRideStarted = false;
    int _rideLoadSafeLevel = 0;
    std::string _rideStartWeatherLabel = "none";
    int _weatherTileIndex = 0; // the farthest tile so far
};

} // namespace gameflow
