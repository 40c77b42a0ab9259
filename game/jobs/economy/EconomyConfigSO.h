#pragma once
// EconomyConfigSO: what people pay for a ticket, how many come at which price, and what the fuel costs: the data asset
// "Jobs/Economy".

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/JobTypes.h"

#include <vector>

namespace jobs {

// How the seats that are sold split into those that surely are, and those that perhaps are.
GAME_ENUM(SeatBucketStrategy, int, AmenityAttribution, UncertaintyDerived)

struct BusClassConfig {
    garage::BusType busType = garage::BusType::None;
    garage::BusSeatCategory seatCategory = garage::BusSeatCategory::Seater;
    std::int32_t minPrice = 0; // of a ticket; nearly all seats are sold
    std::int32_t maxPrice = 0; // hardly any
    RECORD(BusClassConfig, busType, seatCategory, minPrice, maxPrice)
};

struct DistanceSegmentConfig {
    DistanceType segment = DistanceType::Short;
    float minKm = 0.0f; // each reaches to where the next one begins
    float netProfitMultiplier = 1.0f;
    float demandLevel = 0.5f; // 0..1
    RECORD(DistanceSegmentConfig, segment, minKm, netProfitMultiplier, demandLevel)
};

class EconomyConfigSO : public engine::DataAsset {
    DATA_ASSET(EconomyConfigSO, DataAsset)

public:
    float fuelCostPerUnit = 50.0f;    // cash a litre
    float fuelBaselineMinutes = 7.0f; // of the engine, charged for each trip
    float minFill = 0.07f;            // shares of the seats
    float maxFill = 0.97f;
    float maxPriceCeilingBoost = 0.54f; // the most that amenities add to the highest price
    float maxFillRateBoost = 0.21f;     // and to the seats that are sold
    std::int32_t optimalPriceScanStep = 10;
    SeatBucketStrategy seatBucketStrategy = SeatBucketStrategy::AmenityAttribution;
    // For UncertaintyDerived: the share of those who perhaps come, and what lowers it.
    float baseUncertainty = 0.3f;
    float minUncertainty = 0.05f;
    float maxUncertainty = 0.5f;
    float amenityWeightCoeff = 0.015f; // for each unit of weight that the amenities have
    float lowPriceCoeff = 0.2f;        // at the lowest price
    float routeDemandCoeff = 0.1f;     // where the demand is highest
    std::vector<BusClassConfig> classConfigs;
    std::vector<DistanceSegmentConfig> distanceSegments; // by length
    FIELDS(fuelCostPerUnit, fuelBaselineMinutes, minFill, maxFill, maxPriceCeilingBoost, maxFillRateBoost,
           optimalPriceScanStep, seatBucketStrategy, baseUncertainty, minUncertainty, maxUncertainty,
           amenityWeightCoeff, lowPriceCoeff, routeDemandCoeff, classConfigs, distanceSegments)

    static const EconomyConfigSO& Get();

    // Another kind of seats of the same class will do. Null without any.
    const BusClassConfig* TryGetClassConfig(garage::BusType busType, garage::BusSeatCategory seatCategory) const;
    const DistanceSegmentConfig* TryGetSegmentForKm(float km) const; // or null
    const DistanceSegmentConfig* TryGetSegmentByType(DistanceType segment) const;
};

} // namespace jobs
