/*
 * Answers two questions from nested tables: how strong the demand between two cities is, and which
 * spread of bus classes suits that demand. Each lookup goes down one level at a time through Find,
 * and a missing row at any level ends it without a result. The demand is then drawn by weight,
 * while the spread is returned as a pointer into the asset, which must outlive its use.
 */
#include "game/jobs/rules/RouteDemand.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/WeightedRandom.h"

#include <algorithm>

using engine::ToText;
using foundation::GameDebug;

namespace jobs {

DATA_ASSET_CODE(RouteDemandInfo)
DATA_ASSET_CODE(BusRouteDemandRuleSetInfo)

// The first row with this value, or null; also null when there is no table.
template <class Row, class Value>
static const Row* Find(const std::vector<Row>* rows, Value Row::* field, Value value) {
    // Accepting null lets the lookups be chained: when one level finds no row, the next gets null
    // and passes it on, so only the last result needs a test.
    if (!rows) {
        return nullptr;
    }
    const auto row = std::ranges::find(*rows, value, field);
    return row != rows->end() ? &*row : nullptr;
}

bool RouteDemandInfo::TryGetRouteDemandType(CityTier startingCity, CityTier destinationCity, DistanceType distanceType,
                                            RouteDemandType& routeDemandType) const {
    // Set before the search, so the caller has a usable value even when a row is missing.
    routeDemandType = RouteDemandType::High;
    const RouteDemandItem* start = Find(&routeDemandItems, &RouteDemandItem::startingCityTier, startingCity);
    // Only the first row for the starting tier is followed. If a second row had the same tier, its
    // destinations would not be searched, even when the first lacks the one asked for.
    const RouteDemandData* way =
        Find(start ? &start->routeDemandDatas : nullptr, &RouteDemandData::destinationCityTier, destinationCity);
    const DistanceBasedDemandData* length =
        Find(way ? &way->distanceBasedDemandDatas : nullptr, &DistanceBasedDemandData::distanceType, distanceType);
    // The weights are read only if all three levels were found.
    return length && TryGetWeightedDemandType(length->demandTypePercentages, routeDemandType);
}

bool RouteDemandInfo::TryGetWeightedDemandType(const std::vector<DemandTypePercentage>& demandTypePercentages,
                                               RouteDemandType& routeDemandType) {
    DemandTypePercentage picked;
    const bool isPicked = foundation::WeightedRandom::TryPick(
        demandTypePercentages, [](const DemandTypePercentage& row) { return row.percentage; }, picked);
    // The output is written whether or not a row was drawn; picked starts as a default row, whose
    // type is High.
    routeDemandType = picked.routeDemandType;
    if (isPicked) {
        GameDebug::Log("[RouteDemandInfo] Selected Route Demand Type : " + std::string(ToText(routeDemandType)));
    }
    return isPicked;
}

const DistanceBasedBusTier* BusRouteDemandRuleSetInfo::TryGetDemandRuleSetData(RouteDemandType routeDemandType,
                                                                               DistanceType distanceType) const {
    const BusDemandRuleSetData* rules =
        Find(&busDemandRuleSetDatas, &BusDemandRuleSetData::routeDemandType, routeDemandType);
    // The distance is looked up only among the tiers of the matching demand, so the same distance
    // under another demand is no substitute.
    const DistanceBasedBusTier* tier =
        Find(rules ? &rules->distanceBasedBusTiers : nullptr, &DistanceBasedBusTier::distanceType, distanceType);
    if (tier) {
        GameDebug::Log("[BusRouteDemandRuleSetInfo] Selected Bus Demand Rule Set : " +
                       std::string(ToText(distanceType)));
    }
    return tier;
}

} // namespace jobs
