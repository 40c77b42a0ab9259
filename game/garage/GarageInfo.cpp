#include "game/garage/GarageInfo.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace garage {

DATA_ASSET_CODE(VehicleSO)
DATA_ASSET_CODE(BrandSO)
DATA_ASSET_CODE(BrandInfoSO)
DATA_ASSET_CODE(ChasisSO)
DATA_ASSET_CODE(ChasisInfo)
DATA_ASSET_CODE(GarageInfo)

bool BrandInfoSO::TryGetBrandSO(VehicleID vehicleID, engine::Ref<BrandSO>& brand) const {
    const auto found = std::ranges::find_if(
        brands, [vehicleID](const engine::Ref<BrandSO>& b) { return std::ranges::count(b->models, vehicleID) > 0; });
    brand = found == brands.end() ? engine::Ref<BrandSO>() : *found;
    return found != brands.end();
}

bool ChasisInfo::TryGetChasis(ChasisID chasisID, engine::Ref<ChasisSO>& found) const {
    const auto place = std::ranges::find(chasis, chasisID, [](const engine::Ref<ChasisSO>& c) { return c->chasisID; });
    found = place == chasis.end() ? engine::Ref<ChasisSO>() : *place;
    return place != chasis.end();
}

void GarageInfo::AnnounceStandIn() {
    engine::Log::Info("GarageInfo is a stand-in: the catalogue of buses, brands and chassis is empty.");
}

} // namespace garage
