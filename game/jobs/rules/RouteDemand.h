#pragma once
// How many people want to travel between two cities, by their sizes and the way's length, and how they spread over the
// classes of buses: the data assets "Jobs/RouteDemand" and "Jobs/BusDemand".

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/JobTypes.h"

#include <vector>

namespace jobs {

GAME_ENUM(RouteDemandType, int, VeryHigh, High, Medium)
// Tier1 is a large city.
GAME_ENUM(CityTier, int, None, Tier1, Tier2, Tier3)

struct DemandTypePercentage {
    RouteDemandType routeDemandType = RouteDemandType::High;
    float percentage = 0.0f; // a weight
    RECORD(DemandTypePercentage, routeDemandType, percentage)
};

struct DistanceBasedDemandData {
    DistanceType distanceType = DistanceType::Short;
    std::vector<DemandTypePercentage> demandTypePercentages;
    RECORD(DistanceBasedDemandData, distanceType, demandTypePercentages)
};

struct RouteDemandData {
    CityTier destinationCityTier = CityTier::None;
    std::vector<DistanceBasedDemandData> distanceBasedDemandDatas;
    RECORD(RouteDemandData, destinationCityTier, distanceBasedDemandDatas)
};

struct RouteDemandItem {
    CityTier startingCityTier = CityTier::None;
    std::vector<RouteDemandData> routeDemandDatas;
    RECORD(RouteDemandItem, startingCityTier, routeDemandDatas)
};

class RouteDemandInfo : public engine::DataAsset {
    DATA_ASSET(RouteDemandInfo, DataAsset)

public:
    std::vector<RouteDemandItem> routeDemandItems;
    FIELDS(routeDemandItems)

    // Drawn by weight. High and false where the table says nothing.
    bool TryGetRouteDemandType(CityTier startingCity, CityTier destinationCity, DistanceType distanceType,
                               RouteDemandType& routeDemandType) const;
    static bool TryGetWeightedDemandType(const std::vector<DemandTypePercentage>& demandTypePercentages,
                                         RouteDemandType& routeDemandType);
};

struct BusTierPercentage {
    garage::BusType busType = garage::BusType::None;
    float percentage = 0.0f;
    RECORD(BusTierPercentage, busType, percentage)
};

struct DistanceBasedBusTier {
    DistanceType distanceType = DistanceType::Short;
    std::vector<BusTierPercentage> busTierPercentages;
    RECORD(DistanceBasedBusTier, distanceType, busTierPercentages)
};

struct BusDemandRuleSetData {
    RouteDemandType routeDemandType = RouteDemandType::High;
    std::vector<DistanceBasedBusTier> distanceBasedBusTiers;
    RECORD(BusDemandRuleSetData, routeDemandType, distanceBasedBusTiers)
};

class BusRouteDemandRuleSetInfo : public engine::DataAsset {
    DATA_ASSET(BusRouteDemandRuleSetInfo, DataAsset)

public:
    std::vector<BusDemandRuleSetData> busDemandRuleSetDatas;
    FIELDS(busDemandRuleSetDatas)

    // Null where the table says nothing.
    const DistanceBasedBusTier* TryGetDemandRuleSetData(RouteDemandType routeDemandType,
                                                        DistanceType distanceType) const;
};

} // namespace jobs
