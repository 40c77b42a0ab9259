/*
 * Bundles the separate catalogues into one data asset, so that garage code reaches models, parts,
 * amenities and condition rules through a single Get().
 */
#pragma once
// GarageInfo: all catalogues of the garage in one place: the data asset "Garage/Garage".

#include "game/garage/catalogue/PartCatalogues.h"
#include "game/garage/catalogue/VehicleEquipment.h"
#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/condition/BusConditionConfigSO.h"

namespace garage {

class GarageInfo : public engine::DataAsset {
    DATA_ASSET(GarageInfo, DataAsset)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // Pricing, console and career answers follow these references without a null test, so the
    // asset has to fill them.
    Ref<VehicleInfoSO> truckInfo;
    Ref<BrandInfoSO> brandInfo;
    Ref<ChasisInfo> chasisInfo;
    Ref<EngineInfo> engineInfo;
    Ref<GearBoxInfo> gearBoxInfo;
    Ref<CabinInfo> cabinInfo;
    Ref<VehicleSeatsInfo> vehicleSeatsInfo;
    Ref<VehicleAmenitiesInfoSO> vehicleAmenitiesInfo;
    Ref<BusConditionConfigSO> busConditionConfig;
    // Names every catalogue above; a new one belongs here too.
    FIELDS(truckInfo, brandInfo, chasisInfo, engineInfo, gearBoxInfo, cabinInfo, vehicleSeatsInfo, vehicleAmenitiesInfo,
           busConditionConfig)

    static GarageInfo& Get();
};

} // namespace garage
