#pragma once
// EnvironmentWeatherData: what each weather of the game is in the sky, and its picture on cards and panels: the data
// asset "Sky/Environment". The sky knows more kinds than jobs, cards and records do, and only here one becomes the
// other.

#include "game/sky/WeatherType.h"
#include "game/ui/Icons.h"
#include "game/weather/RideEnvironment.h"

#include <optional>
#include <string_view>

namespace weather {

struct EnvironmentData {
    WeatherType weatherType = WeatherType::Clear;
    ui::Icon weatherIcon = ui::Icon::Sun;
    std::optional<ui::Icon> nightIcon; // none is the same as by day
    engine::Ref<sky::WeatherType> environmentWeatherPreset;
    RECORD(EnvironmentData, weatherType, weatherIcon, nightIcon, environmentWeatherPreset)

    ui::Icon IconFor(bool night) const { return night ? nightIcon.value_or(weatherIcon) : weatherIcon; }
};

class EnvironmentWeatherData : public engine::DataAsset {
    DATA_ASSET(EnvironmentWeatherData, DataAsset)

public:
    std::vector<EnvironmentData> environmentDatas; // of a sky that stands for several weathers the first one counts
    FIELDS(environmentDatas)

    static const EnvironmentWeatherData& Get(); // empty when there is no such file

    // By the game's word for it, as "LightRain", or by the name of its file, as "Heavy Rain". None for others.
    static engine::Ref<sky::WeatherType> FindSky(std::string_view name);

    const EnvironmentData* TryGetEnvironmentData(WeatherType weather) const;
    // The last one for a weather without any; none in an empty table.
    const EnvironmentData* GetEnvironmentWeatherType(WeatherType weather) const;
    engine::Ref<sky::WeatherType> GetPreset(WeatherType weather) const;           // none without one
    WeatherType ToGameWeather(const engine::Ref<sky::WeatherType>& preset) const; // Clear for one that it doesn't name
    // The picture of the sky that comes with it: a clear one when its own is lost.
    ui::Icon GetIcon(WeatherType weather, bool isNight) const;
    // One of the weathers that it stands for is dark.
    bool IsDark(const engine::Ref<sky::WeatherType>& preset) const;
};

} // namespace weather
