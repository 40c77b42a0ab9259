#include "game/company/offices/BranchOffices.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>

using career::CityInfo;
using world::TerrainID;
using world::TerrainType;

namespace company {

DATA_ASSET_CODE(BranchOfficeEconomyLookUpTable)

BranchOfficeEconomyLookUpTable& BranchOfficeEconomyLookUpTable::Get() {
    return *engine::Resources::Load<BranchOfficeEconomyLookUpTable>("Company/Offices");
}

const BranchOfficeLookUpData* BranchOfficeEconomyLookUpTable::Find(CityTier tier) const {
    const auto found = std::ranges::find(branchOfficeLookUpDatas, tier, &BranchOfficeLookUpData::cityTier);
    return found != branchOfficeLookUpDatas.end() ? &*found : nullptr;
}

static float GetAtLevel(float first, float last, int level, int highest) {
    return highest > 1 ? first + (last - first) * static_cast<float>(level - 1) / static_cast<float>(highest - 1)
                       : last;
}

// As all screens say it: what a city costs stands in one table only.
int BranchOfficeEconomyLookUpTable::GetCityBuyCost(CityTier tier) const {
    const std::vector<career::CityPrice>& prices = CityInfo::Get().cityPrices;
    const auto found = std::ranges::find_if(
        prices, [tier](const career::CityPrice& price) { return BranchOfficeHelper::GetCityTier(price.size) == tier; });
    return found != prices.end() ? static_cast<int>(found->price) : 0;
}

int BranchOfficeEconomyLookUpTable::GetUpgradeCost(CityTier tier, int level) const {
    const BranchOfficeLookUpData* row = Find(tier);
    return row ? static_cast<int>(
                     static_cast<float>(GetCityBuyCost(CityTier::Tier3)) *
                     GetAtLevel(row->upgradeCostMinPercent, row->upgradeCostMaxPercent, level, row->maxUpgradeLevel))
               : 0;
}

float BranchOfficeEconomyLookUpTable::GetRevenueBoosterPercent(CityTier tier, int level) const {
    const BranchOfficeLookUpData* row = Find(tier);
    return row && level > 0
               ? GetAtLevel(row->revenueBoostMinPercent, row->revenueBoostMaxPercent, level, row->maxUpgradeLevel)
               : 0.0f;
}

int BranchOfficeEconomyLookUpTable::GetHighestLevel(CityTier tier) const {
    const BranchOfficeLookUpData* row = Find(tier);
    return row ? row->maxUpgradeLevel : 1;
}

// --- Single offices ---

CityTier BranchOfficeHelper::GetCityTier(TerrainType size) {
    switch (size) {
    case TerrainType::CityLarge:
        return CityTier::Tier1;
    case TerrainType::CityMedium:
        return CityTier::Tier2;
    case TerrainType::CitySmall:
    case TerrainType::CityInHill:
        return CityTier::Tier3;
    default:
        engine::Log::Error("[BranchOfficeHelper/GetCityTier]: City tier not defined for " +
                           std::string(engine::ToText(size)));
        return CityTier::None;
    }
}

CityTier BranchOfficeHelper::GetCityTier(TerrainID city) {
    career::CityInfoData info;
    return CityInfo::Get().TryGetCityInfo(city, info) ? GetCityTier(info.terrainType) : CityTier::None;
}

int BranchOfficeHelper::GetLevel(TerrainID city) {
    BranchOfficeSaveItem office;
    return HeadQuartersSaveData::TryGetBranchOfficeSaveData(city, office) && office.isBought ? office.currentLevel : 0;
}

std::string BranchOfficeHelper::GetSaleName(TerrainID city, int level) {
    return engine::Format("office {0} {1}", engine::ToText(city), level);
}

float BranchOfficeHelper::GetRevenueBoost(TerrainID source, TerrainID destination) {
    const auto get = [](TerrainID city) {
        const int level = GetLevel(city);
        return level > 1 ? BranchOfficeEconomyLookUpTable::Get().GetRevenueBoosterPercent(GetCityTier(city), level)
                         : 0.0f;
    };
    return std::max(get(source), get(destination));
}

int BranchOfficeHelper::GetSkillPointsRewardForUpgradingCity(TerrainID city) {
    const CityTier tier = GetCityTier(city);
    const BranchOfficeEconomyLookUpTable& table = BranchOfficeEconomyLookUpTable::Get();
    return table.GetCityBuyCost(tier) / 1000 * 2 / table.GetHighestLevel(tier);
}

bool BranchOfficeHelper::IsBranchOfficeSafeToBuy(TerrainID city, world::RouteInfo& map) {
    constexpr int citiesAway = 2;
    const world::RouteInfo::Nearby nearby = map.GetNearbyCitiesInLayersFor(city, nullptr, citiesAway);
    return nearby && std::ranges::any_of(nearby->cities, [](const world::TerrainItemAndDistance& near) {
               const auto terrain = engine::FromText<TerrainID>(near.terrainItem->terrainID);
               return terrain && HeadQuartersSaveData::IsBranchOfficeBought(*terrain);
           });
}

} // namespace company
