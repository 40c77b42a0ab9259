#include "game/garage/catalogue/PartCatalogues.h"

#include "engine/core/Log.h"
#include "game/garage/catalogue/Rows.h"

using engine::Log;
using engine::ToText;

namespace garage {

DATA_ASSET_CODE(EngineInfo)
DATA_ASSET_CODE(GearBoxInfo)
DATA_ASSET_CODE(ChasisInfo)
DATA_ASSET_CODE(CabinInfo)
DATA_ASSET_CODE(BrandInfoSO)

template <class Id>
static bool Missing(const char* what, Id id) {
    Log::Error(what + std::string(ToText(id)));
    return false;
}

bool EngineInfo::TryGetEngineSO(EngineID id, const EngineSO*& engine) const {
    return FindRow(engineSOs, &EngineSO::engineID, id, engine) ||
           Missing("[EngineInfo/TryGetEngineSO]: No EngineSO found for ID : ", id);
}

bool GearBoxInfo::TryGetGearBoxSO(GearBoxID id, const GearBoxSO*& gearBox) const {
    return FindRow(gearBoxSOs, &GearBoxSO::gearBoxID, id, gearBox) ||
           Missing("[GearBoxInfo/TryGetGearBoxSO]: No GearBox SO found for ID : ", id);
}

bool ChasisInfo::TryGetChasis(ChasisID id, const ChasisSO*& chasis) const {
    return FindRow(chasisSOs, &ChasisSO::chasisID, id, chasis);
}

bool CabinInfo::TryGetCabin(CabinID id, const CabinSO*& cabin) const {
    return FindRow(cabinSOs, &CabinSO::cabinID, id, cabin);
}

bool BrandInfoSO::TryGetBrandSO(BrandID id, const BrandSO*& brand) const {
    return FindRow(brandSOs, &BrandSO::brandID, id, brand) ||
           Missing("[BrandInfo/TryGetBrandSO]: No brandSO found for ID : ", id);
}

bool BrandInfoSO::TryGetBrandSO(VehicleID model, const BrandSO*& brand) const {
    const auto row = std::ranges::find_if(
        brandSOs, [model](const BrandSO& one) { return std::ranges::count(one.truckIDs, model) > 0; });
    brand = row != brandSOs.end() ? &*row : nullptr;
    return brand != nullptr;
}

} // namespace garage
