#pragma once
// WeatherGenerator: a weather for each tile of a route, drawn from how often its area has which. On the highway between
// two towns the sky changes once. Rides plan theirs by time instead, see RideWeatherStory.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/sky/WeatherType.h"
#include "game/weather/RideEnvironment.h"
#include "game/world/routes/TerrainGenData.h"

#include <optional>
#include <span>
#include <vector>

namespace weather {

struct WeatherData {
    WeatherType weatherType = WeatherType::Clear;
    float amount = 0.0f; // how often it comes, beside the others
    RECORD(WeatherData, weatherType, amount)
};

// The data asset "Sky/Areas".
class AreaWeatherData : public engine::DataAsset {
    DATA_ASSET(AreaWeatherData, DataAsset)

public:
    struct Area {
        world::AreaTypeData area;
        std::vector<WeatherData> weatherData;
        RECORD(Area, area, weatherData)
    };

    std::vector<Area> areas;
    FIELDS(areas)

    // That of the default area for one without its own; null without any.
    const std::vector<WeatherData>* Find(const world::AreaTypeData& area) const;
};

class WeatherSelector : public engine::Component {
    COMPONENT(WeatherSelector, Component)

public:
    void Initialize(std::vector<WeatherData> weatherDatas);
    WeatherType SelectWeather() const; // Clear when there is nothing to choose
    static WeatherType GetInterPolatedWeatherType(WeatherType previous, WeatherType next);

private:
    std::vector<WeatherData> _weatherDatas;
};

struct WeatherGeneratorData {
    std::string generatedTerrainID;
    WeatherType weatherType = WeatherType::Clear;
    engine::Ref<sky::WeatherType> environmentWeatherPreset;
    RECORD(WeatherGeneratorData, generatedTerrainID, weatherType, environmentWeatherPreset)
};

class WeatherGenerator : public engine::Component {
    COMPONENT(WeatherGenerator, Component)

public:
    engine::Ref<WeatherSelector> weatherSelector;
    std::vector<WeatherGeneratorData> weatherGeneratorDatas; // of the tiles whose area has weathers
    FIELDS(weatherSelector, weatherGeneratorDatas)

    // With a plan the same job has the same weather again, it begins as the plan says, and its timeline is written.
    // `holds` keeps that weather on all tiles. The shared random numbers go on as if nothing had been drawn.
    void Initialize(std::span<const world::TerrainGenData> route, const AreaWeatherData& areas,
                    RideEnvironmentPlan* plan, bool holds);

    std::optional<WeatherType> TryGetWeatherForTerrain(std::string_view generatedTerrainID) const;
    // Goes round. None for a slot below 0, or whose weather has no sky.
    std::optional<WeatherType> TryGetWeatherForSlot(int slot) const;
    // The first other weather after that tile, going round, and its index.
    std::optional<int> TryGetNextDistinctWeather(int startIndex, WeatherType weather) const;

private:
    const WeatherGeneratorData* Find(std::string_view generatedTerrainID) const;
    void BuildEntries(std::span<const world::TerrainGenData> route, const AreaWeatherData& areas,
                      const RideEnvironmentPlan* plan, bool holds);
    void SmoothHighways(std::span<const world::TerrainGenData> route);
};

} // namespace weather
