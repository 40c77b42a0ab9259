/*
 * Loads the economy asset and searches its tables. The pointers returned lead into the asset's own
 * vectors, so they hold only while those stay unchanged.
 */
#include "game/jobs/economy/EconomyConfigSO.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace jobs {

DATA_ASSET_CODE(EconomyConfigSO)

const EconomyConfigSO& EconomyConfigSO::Get() { return *engine::Resources::Load<EconomyConfigSO>("Jobs/Economy"); }

const BusClassConfig* EconomyConfigSO::TryGetClassConfig(garage::BusType busType,
                                                         garage::BusSeatCategory seatCategory) const {
    const BusClassConfig* found = nullptr;
    for (const BusClassConfig& config : classConfigs) {
        if (config.busType == busType && config.seatCategory == seatCategory) {
            return &config;
        }
        // Remembers the first entry of the class as a fallback, while the loop goes on looking for
        // an exact match.
        found = !found && config.busType == busType ? &config : found;
    }
    return found;
}

// Needs the segments in ascending order of minKm. With starts at 0, 100 and 300, 250 km finds 300
// as the next one and returns the one at 100. Below the first start, or with an empty list, it's
// null.
const DistanceSegmentConfig* EconomyConfigSO::TryGetSegmentForKm(float km) const {
    const auto next =
        std::ranges::find_if(distanceSegments, [km](const DistanceSegmentConfig& each) { return each.minKm > km; });
    return next != distanceSegments.begin() ? &*std::prev(next) : nullptr;
}

const DistanceSegmentConfig* EconomyConfigSO::TryGetSegmentByType(DistanceType segment) const {
    const auto found = std::ranges::find(distanceSegments, segment, &DistanceSegmentConfig::segment);
    return found != distanceSegments.end() ? &*found : nullptr;
}

} // namespace jobs
