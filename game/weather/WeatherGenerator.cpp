/*
 * Draws a weather for each tile of a route whose area has a list, then lets highway tiles take
 * over the weather of a neighbour. Initialize starts afresh each time, runs both passes under the
 * plan's seed if there is one, and copies the result into the plan's timeline. The lookups
 * afterwards read the same entries, by terrain name or by index. Since tiles without weathers get
 * no entry, an index here needn't be the tile's place on the route.
 */
#include "game/weather/WeatherGenerator.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/SharedSeed.h"
#include "game/foundation/structures/WeightedRandom.h"
#include "game/weather/EnvironmentWeatherData.h"

#include <algorithm>
#include <utility>

using engine::Random;

namespace weather {

DATA_ASSET_CODE(AreaWeatherData)
COMPONENT_CODE(WeatherSelector)
COMPONENT_CODE(WeatherGenerator)

const std::vector<WeatherData>* AreaWeatherData::Find(const world::AreaTypeData& area) const {
    // The result points into `areas`, so it holds only until that list changes.
    auto found = std::ranges::find(areas, area, &Area::area);
    found = found != areas.end() ? found : std::ranges::find(areas, world::AreaTypeData{}, &Area::area);
    return found != areas.end() ? &found->weatherData : nullptr;
}

// --- One draw ---

void WeatherSelector::Initialize(std::vector<WeatherData> weatherDatas) {
    if (weatherDatas.empty()) {
        engine::Log::Warning("Weather data list is empty; using Clear weather.");
    }
    _weatherDatas = std::move(weatherDatas);
}

WeatherType WeatherSelector::SelectWeather() const {
    // Starts as Clear, which is what remains when nothing can be picked.
    WeatherData picked;
    foundation::WeightedRandom::TryPick(_weatherDatas, [](const WeatherData& data) { return data.amount; }, picked);
    return picked.weatherType;
}

WeatherType WeatherSelector::GetInterPolatedWeatherType(WeatherType previous, WeatherType next) {
    // Equal neighbours use up no random number; different ones have even chances.
    return previous != next && Random::Shared().Value() >= 0.5f ? next : previous;
}

// --- A route ---

void WeatherGenerator::Initialize(std::span<const world::TerrainGenData> route, const AreaWeatherData& areas,
                                  RideEnvironmentPlan* plan, bool holds) {
    weatherGeneratorDatas.clear();
    // A plan that nobody authored counts as none: it is neither followed nor written to.
    plan = plan && plan->authored ? plan : nullptr;
    {
        // Lives to the end of this block, so that the draws and the highways both fall under the
        // seed.
        std::optional<engine::SharedSeed> seed;
        if (plan) {
            seed.emplace(static_cast<std::uint64_t>(plan->weatherSeed));
        }
        BuildEntries(route, areas, plan, holds);
        SmoothHighways(route);
    }
    if (plan) {
        // Only after smoothing, because the timeline must show the final weathers. It has one item
        // for each entry.
        plan->weatherTimeline.clear();
        std::ranges::transform(weatherGeneratorDatas, std::back_inserter(plan->weatherTimeline),
                               &WeatherGeneratorData::weatherType);
    }
}

void WeatherGenerator::BuildEntries(std::span<const world::TerrainGenData> route, const AreaWeatherData& areas,
                                    const RideEnvironmentPlan* plan, bool holds) {
    for (const world::TerrainGenData& tile : route) {
        const std::vector<WeatherData>* const weathers = areas.Find(tile.areaTypeData);
        if (!weathers) {
            continue;
        }
        weatherSelector->Initialize(*weathers);
        // Compares addresses, so only the very first tile of the route is pinned unless `holds` is
        // set. If that tile has no weathers and was skipped, no other takes its place.
        const bool isPinned = plan && (holds || &tile == route.data());
        const WeatherType weather = isPinned ? plan->startWeather : weatherSelector->SelectWeather();
        weatherGeneratorDatas.push_back(
            {tile.generatedTerrainID, weather, EnvironmentWeatherData::Get().GetPreset(weather)});
    }
}

void WeatherGenerator::SmoothHighways(std::span<const world::TerrainGenData> route) {
    // The ends of the route have just one neighbour and are left alone. Written as i + 1 < size,
    // this also holds for an empty route, where size - 1 would wrap round.
    for (std::size_t i = 1; i + 1 < route.size(); ++i) {
        // Looked up by name, as entries and tiles may not line up. The tile before has been
        // smoothed already, so a chosen weather can carry on along several highway tiles.
        const WeatherGeneratorData* const previous = Find(route[i - 1].generatedTerrainID);
        const WeatherGeneratorData* const next = Find(route[i + 1].generatedTerrainID);
        if (route[i].terrainType != world::TerrainType::Highway || !previous || !next) {
            continue;
        }
        const WeatherType chosen =
            WeatherSelector::GetInterPolatedWeatherType(previous->weatherType, next->weatherType);
        // Changes entries in place and adds none, which keeps the two pointers valid. The preset
        // has to change along with the type.
        for (WeatherGeneratorData& entry : weatherGeneratorDatas) {
            if (entry.generatedTerrainID == route[i].generatedTerrainID) {
                entry.weatherType = chosen;
                entry.environmentWeatherPreset = EnvironmentWeatherData::Get().GetPreset(chosen);
            }
        }
    }
}

const WeatherGeneratorData* WeatherGenerator::Find(std::string_view generatedTerrainID) const {
    const auto found =
        std::ranges::find(weatherGeneratorDatas, generatedTerrainID, &WeatherGeneratorData::generatedTerrainID);
    return found != weatherGeneratorDatas.end() ? &*found : nullptr;
}

std::optional<WeatherType> WeatherGenerator::TryGetWeatherForTerrain(std::string_view generatedTerrainID) const {
    const WeatherGeneratorData* const found = generatedTerrainID.empty() ? nullptr : Find(generatedTerrainID);
    return found ? std::optional(found->weatherType) : std::nullopt;
}

std::optional<WeatherType> WeatherGenerator::TryGetWeatherForSlot(int slot) const {
    if (slot < 0 || weatherGeneratorDatas.empty()) {
        return std::nullopt;
    }
    // Slot 7 of 5 entries is entry 2.
    const WeatherGeneratorData& entry =
        weatherGeneratorDatas[static_cast<std::size_t>(slot) % weatherGeneratorDatas.size()];
    return entry.environmentWeatherPreset ? std::optional(entry.weatherType) : std::nullopt;
}

std::optional<int> WeatherGenerator::TryGetNextDistinctWeather(int startIndex, WeatherType weather) const {
    const int count = static_cast<int>(weatherGeneratorDatas.size());
    // Counts up to the full number, so the starting tile itself is looked at last. An empty list
    // skips the loop, and with it the division by zero.
    for (int step = 1; step <= count; ++step) {
        // The second remainder lifts negative indices: from -3 among 5 entries the first step
        // gives -2, then 3.
        const int index = ((startIndex + step) % count + count) % count;
        const WeatherGeneratorData& entry = weatherGeneratorDatas[static_cast<std::size_t>(index)];
        if (entry.environmentWeatherPreset && entry.weatherType != weather) {
            return index;
        }
    }
    return std::nullopt;
}

} // namespace weather
