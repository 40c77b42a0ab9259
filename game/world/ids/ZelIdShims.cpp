#include "game/world/ids/ZelIdShims.h"

#include "engine/core/ReadNumber.h"

namespace world::ZelIdShims {

template <class Id>
static Id Parse(std::string_view text) {
    if (const auto id = engine::FromText<Id>(text)) {
        return *id;
    }
    return static_cast<Id>(engine::ParseNumber<int>(text).value_or(0));
}

template <class Id>
static std::string Print(Id id) {
    const std::string_view name = engine::ToText(id);
    return name.empty() ? std::to_string(static_cast<int>(id)) : std::string(name);
}

static std::vector<CityID> ToCities(const std::vector<int>& numbers) {
    std::vector<CityID> cities;
    for (const int number : numbers) {
        cities.push_back(static_cast<CityID>(number));
    }
    return cities;
}

TerrainID ToTerrainID(std::string_view id) { return Parse<TerrainID>(id); }

TerrainPrefabID ToTerrainPrefabID(std::string_view id) { return Parse<TerrainPrefabID>(id); }

std::string ToIdString(TerrainID id) { return id == TerrainID::None ? "" : Print(id); }

std::string ToIdString(TerrainPrefabID id) { return Print(id); }

bool TryGetCityID(const AreaTypeData& area, CityID& cityID) {
    int number = 0;
    const bool isCity = area.TryGetCityID(number);
    cityID = static_cast<CityID>(number);
    return isCity;
}

std::vector<CityID> GetCitiesOfTheStates(RegionSO& regions, int stateID) {
    return ToCities(regions.GetCitiesOfTheStates(stateID));
}

bool TryGetCitiesOfTheRegion(RegionSO& regions, RegionType region, std::vector<CityID>& cityIDs) {
    std::vector<int> numbers;
    const bool isListed = regions.TryGetCitiesOfTheRegion(static_cast<int>(region), numbers);
    cityIDs = ToCities(numbers);
    return isListed;
}

} // namespace world::ZelIdShims
