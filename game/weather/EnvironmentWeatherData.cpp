/*
 * Translates between the game's weathers and the presets of the sky by searching the rows of one
 * table. The row order matters: the first match wins, and the last row serves as fallback for
 * pictures. Lookups that find nothing give null or Clear, so a lost table doesn't stop the game.
 */
#include "game/weather/EnvironmentWeatherData.h"

#include "engine/assets/Resources.h"
#include "game/sky/PlainSky.h"

#include <algorithm>

namespace weather {

using engine::Ref;

DATA_ASSET_CODE(EnvironmentWeatherData)

const EnvironmentWeatherData& EnvironmentWeatherData::Get() {
    // An empty table that lives on, so that callers get a valid reference even without the asset.
    static const EnvironmentWeatherData none;
    const auto table = engine::Resources::Load<EnvironmentWeatherData>("Sky/Environment");
    return table ? *table : none;
}

Ref<sky::WeatherType> EnvironmentWeatherData::FindSky(std::string_view name) {
    const std::optional<WeatherType> weather = engine::FromText<WeatherType>(name);
    // A word that the game knows is looked up in the table only: without a row it gives null, and
    // no file is tried.
    return weather ? Get().GetPreset(*weather)
                   : engine::Resources::Load<sky::WeatherType>("Sky/Weather/" + std::string(name));
}

const EnvironmentData* EnvironmentWeatherData::TryGetEnvironmentData(WeatherType weather) const {
    const auto found = std::ranges::find(environmentDatas, weather, &EnvironmentData::weatherType);
    return found != environmentDatas.end() ? &*found : nullptr;
}

const EnvironmentData* EnvironmentWeatherData::GetEnvironmentWeatherType(WeatherType weather) const {
    const EnvironmentData* found = TryGetEnvironmentData(weather);
    return found || environmentDatas.empty() ? found : &environmentDatas.back();
}

Ref<sky::WeatherType> EnvironmentWeatherData::GetPreset(WeatherType weather) const {
    const EnvironmentData* found = TryGetEnvironmentData(weather);
    return found ? found->environmentWeatherPreset : nullptr;
}

WeatherType EnvironmentWeatherData::ToGameWeather(const Ref<sky::WeatherType>& preset) const {
    // Asked before the table, where the first row that holds the plain sky would give its own
    // weather instead.
    if (preset.Get() == &sky::GetPlainWeather()) {
        return WeatherType::Clear; // whichever lost weather it stands in for
    }
    const auto found = std::ranges::find(environmentDatas, preset, &EnvironmentData::environmentWeatherPreset);
    // A row without a preset would match an empty one, so preset itself must be set, too.
    return preset && found != environmentDatas.end() ? found->weatherType : WeatherType::Clear;
}

ui::Icon EnvironmentWeatherData::GetIcon(WeatherType weather, bool isNight) const {
    // Goes to the sky and back, so that the picture matches what is seen: if two weathers share a
    // preset, both show the icon of the first row.
    const EnvironmentData* seen = GetEnvironmentWeatherType(ToGameWeather(GetPreset(weather)));
    return (seen ? *seen : EnvironmentData()).IconFor(isNight);
}

// Asks all rows with this preset, not just the first as ToGameWeather does: one dark weather among
// them is enough.
bool EnvironmentWeatherData::IsDark(const Ref<sky::WeatherType>& preset) const {
    return preset && std::ranges::any_of(environmentDatas, [&preset](const EnvironmentData& row) {
               return row.environmentWeatherPreset == preset && RideStartWeather::IsDark(row.weatherType);
           });
}

} // namespace weather
