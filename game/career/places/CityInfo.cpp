/*
 * Completes the city table when it is loaded, then answers questions about cities from it.
 * WhenLoaded walks the cities of the map, adds the rows that the file lacks and fills gaps in the
 * others, so the lookups can work on one list. The free functions ask the shared asset and drop
 * the found flag.
 */
#include "game/career/places/CityInfo.h"

#include "engine/assets/Resources.h"
#include "game/world/map/WorldMap.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>

using world::TerrainType;

namespace career {

DATA_ASSET_CODE(CityInfo)

CityInfo& CityInfo::Get() { return *engine::Resources::Load<CityInfo>("Career/Cities"); }

void CityInfo::WhenLoaded() {
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        auto row = std::ranges::find(cityDatas, city.city, &CityInfoData::cityID);
        if (row == cityDatas.end()) {
            // Inserting can move the whole vector, so row is taken anew from the result.
            row = cityDatas.insert(row, CityInfoData());
            row->cityID = city.city;
            // With None as the place, and no row for that place and size, the size decides:
            // CityMedium gets the tier two icon and text, CitySmall and CityInHill those of tier
            // three. Other sizes leave both empty.
            TryGetCityIcon(world::TerrainID::None, city.size, row->cityIcon, row->cityDescription);
        }
        // Place and size come from the map for listed rows too, whatever the file says.
        row->terrainID = static_cast<world::TerrainID>(city.city); // cities have the same number as places
        row->terrainType = city.size;
        if (row->cityName.empty()) {
            row->cityName = world::LocalizationManager::GetEnglishName(city.city);
        }
        const auto price = std::ranges::find(cityPrices, city.size, &CityPrice::size);
        // Zero means that the row names no price. A row with 500 keeps it, one with 0 takes the
        // price of its size, and stays at 0 if that size has none.
        if (row->buyingPrice == 0.0f && price != cityPrices.end()) {
            row->buyingPrice = price->price;
        }
    }
}

bool CityInfo::TryGetCityIcon(world::TerrainID place, TerrainType type, engine::Ref<engine::Sprite>& icon,
                              std::string& description) const {
    const auto row = std::ranges::find_if(
        cityDatas, [&](const CityInfoData& city) { return city.terrainID == place && city.terrainType == type; });
    const bool isSmall = type == TerrainType::CitySmall || type == TerrainType::CityInHill;
    // Cleared first, so that a false result never leaves old values with the caller.
    icon = nullptr;
    description.clear();
    if (row != cityDatas.end()) {
        icon = row->cityIcon;
        description = row->cityDescription;
    } else if (type == TerrainType::CityMedium) {
        icon = tierTwoIcon;
        description = tierTwoDescription;
    } else if (isSmall) {
        icon = tierThreeIcon;
        description = tierThreeDescription;
    } else {
        return false;
    }
    return true;
}

// The member pointer selects the key, so one search serves both city and place ids. The caller
// gets a copy of the row, or a default one on a miss.
template <class Id>
static bool FindCity(const std::vector<CityInfoData>& cities, Id CityInfoData::* field, Id id, CityInfoData& info) {
    const auto row = std::ranges::find(cities, id, field);
    info = row != cities.end() ? *row : CityInfoData();
    return row != cities.end();
}

bool CityInfo::TryGetCityInfo(world::CityID city, CityInfoData& info) const {
    return FindCity(cityDatas, &CityInfoData::cityID, city, info);
}

bool CityInfo::TryGetCityInfo(world::TerrainID place, CityInfoData& info) const {
    return FindCity(cityDatas, &CityInfoData::terrainID, place, info);
}

CityInfoData GetCityInfo(world::CityID city) {
    CityInfoData info;
    CityInfo::Get().TryGetCityInfo(city, info);
    return info;
}

CityInfoData GetCityInfo(world::TerrainID place) {
    CityInfoData info;
    CityInfo::Get().TryGetCityInfo(place, info);
    return info;
}

// A miss also sets the cost to 0, so go by the result and not by the cost to tell whether the tier
// is listed.
bool CityInfo::TryGetBuyingCost(CityTier tier, int& cost) const {
    const auto row = std::ranges::find(cityBuyCosts, tier, &CityBuyCost::cityTier);
    cost = row != cityBuyCosts.end() ? row->cityBuyCost : 0;
    return row != cityBuyCosts.end();
}

} // namespace career
