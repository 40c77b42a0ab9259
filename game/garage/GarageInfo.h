#pragma once
// The catalogue of buses with their brands and chassis. Only stands in for the real one: its tables are empty, and
// whoever needs a bus puts it in.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"

#include <vector>

namespace garage {

enum class VehicleID : int;
enum class ChasisID : int;

// A model.
class VehicleSO : public engine::DataAsset {
    DATA_ASSET(VehicleSO, DataAsset)

public:
    // Made at run time.
    engine::Ref<engine::Sprite> vehicleIcon;
    VehicleID vehicleID{};
    ChasisID chasisID{};

    engine::Ref<engine::Sprite> GetVehicleIcon() const { return vehicleIcon; }
    VehicleID GetVehicleID() const { return vehicleID; }
    ChasisID GetChasisID() const { return chasisID; }
};

class BrandSO : public engine::DataAsset {
    DATA_ASSET(BrandSO, DataAsset)

public:
    // Made at run time.
    engine::Ref<engine::Sprite> icon;
    engine::Ref<engine::Sprite> brandNameIcon;
    std::vector<VehicleID> models;

    engine::Ref<engine::Sprite> GetIcon() const { return icon; }
    engine::Ref<engine::Sprite> GetBrandNameIcon() const { return brandNameIcon; }
};

class BrandInfoSO : public engine::DataAsset {
    DATA_ASSET(BrandInfoSO, DataAsset)

public:
    // Made at run time.
    std::vector<engine::Ref<BrandSO>> brands;

    bool TryGetBrandSO(VehicleID vehicleID, engine::Ref<BrandSO>& brand) const;
};

class ChasisSO : public engine::DataAsset {
    DATA_ASSET(ChasisSO, DataAsset)

public:
    // Made at run time.
    ChasisID chasisID{};
    std::int32_t price = 0;
};

class ChasisInfo : public engine::DataAsset {
    DATA_ASSET(ChasisInfo, DataAsset)

public:
    // Made at run time.
    std::vector<engine::Ref<ChasisSO>> chasis;

    bool TryGetChasis(ChasisID chasisID, engine::Ref<ChasisSO>& found) const;
};

class GarageInfo : public engine::DataAsset {
    DATA_ASSET(GarageInfo, DataAsset)

public:
    // Made at run time.
    engine::Ref<BrandInfoSO> brandInfo;
    engine::Ref<ChasisInfo> chasisInfo;

    engine::Ref<BrandInfoSO> GetBrandInfo() const { return brandInfo; }
    engine::Ref<ChasisInfo> GetChasisInfo() const { return chasisInfo; }

    static void AnnounceStandIn();
};

} // namespace garage
