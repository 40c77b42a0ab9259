#include "game/career/places/CityInfo.h"

#include <algorithm>

using world::TerrainType;

namespace career {

DATA_ASSET_CODE(CityInfo)

bool CityInfo::TryGetCityIcon(world::TerrainID place, TerrainType type, engine::Ref<engine::Sprite>& icon,
                              std::string& description) const {
    const auto row = std::ranges::find_if(
        cityDatas, [&](const CityInfoData& city) { return city.terrainID == place && city.terrainType == type; });
    const bool isSmall = type == TerrainType::CitySmall || type == TerrainType::CityInHill;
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

bool CityInfo::TryGetBuyingCost(CityTier tier, int& cost) const {
    const auto row = std::ranges::find(cityBuyCosts, tier, &CityBuyCost::cityTier);
    cost = row != cityBuyCosts.end() ? row->cityBuyCost : 0;
    return row != cityBuyCosts.end();
}

} // namespace career
