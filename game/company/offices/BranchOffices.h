#pragma once
// What a branch office is worth: the tier of its city, what its next level costs, and by how much the tickets of rides
// from and to the city bring more with each.

#include "engine/assets/DataAsset.h"
#include "game/career/places/CityInfo.h"

#include <string>
#include <vector>

namespace world {
class RouteInfo;
}

namespace company {

using career::CityTier;

// Factors and shares run evenly from the first level to the last.
struct BranchOfficeLookUpData {
    CityTier cityTier = CityTier::None;
    float upgradeCostMinPercent = 0.0f; // times the price of a small city's office
    float upgradeCostMaxPercent = 0.0f;
    float revenueBoostMinPercent = 0.0f; // 0.1 is a tenth more
    float revenueBoostMaxPercent = 0.0f;
    int maxUpgradeLevel = 3;
    RECORD(BranchOfficeLookUpData, cityTier, upgradeCostMinPercent, upgradeCostMaxPercent, revenueBoostMinPercent,
           revenueBoostMaxPercent, maxUpgradeLevel)
};

class BranchOfficeEconomyLookUpTable : public engine::DataAsset {
    DATA_ASSET(BranchOfficeEconomyLookUpTable, DataAsset)

public:
    std::vector<BranchOfficeLookUpData> branchOfficeLookUpDatas; // one for each tier
    FIELDS(branchOfficeLookUpDatas)

    static BranchOfficeEconomyLookUpTable& Get();

    int GetCityBuyCost(CityTier tier) const;            // cash
    int GetUpgradeCost(CityTier tier, int level) const; // cash, from this level to the next
    float GetRevenueBoosterPercent(CityTier tier, int level) const;
    int GetHighestLevel(CityTier tier) const;

private:
    const BranchOfficeLookUpData* Find(CityTier tier) const;
};

class BranchOfficeHelper {
public:
    static CityTier GetCityTier(world::TerrainType size);
    static CityTier GetCityTier(world::TerrainID city);
    static int GetLevel(world::TerrainID city);                           // 0 without an office
    static std::string GetSaleName(world::TerrainID city, int level = 1); // it is sold once: see SaleNotes
    // The better end of a ride counts.
    static float GetRevenueBoost(world::TerrainID source, world::TerrainID destination);
    // The experience that the first list of offices gives for each purchase in a city, and for each level.
    static int GetSkillPointsRewardForUpgradingCity(world::TerrainID city);
    // Else no contract leads there for now: no office is near.
    static bool IsBranchOfficeSafeToBuy(world::TerrainID city, world::RouteInfo& map);
};

} // namespace company
