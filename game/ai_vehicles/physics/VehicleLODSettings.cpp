#include "game/ai_vehicles/physics/VehicleLODSettings.h"

#include <algorithm>

namespace ai_vehicles {

int VehicleLODSettings::GetBandIndex(float distance) const {
    const auto band = std::ranges::find_if(bands, [&](const Band& each) { return each.maxDistance >= distance; });
    return band == bands.end() ? VehicleLodState::CulledBand : static_cast<int>(band - bands.begin());
}

int VehicleLODSettings::GetStride(int band) const {
    return band >= 0 && band < GetBandCount() ? std::max(1, bands[static_cast<std::size_t>(band)].physicsStride) : 1;
}

bool VehicleLODSettings::GetAnimateWheels(int band) const {
    return band >= 0 && band < GetBandCount() && bands[static_cast<std::size_t>(band)].animateWheels;
}

} // namespace ai_vehicles
