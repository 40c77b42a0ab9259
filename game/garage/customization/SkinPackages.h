#pragma once
// Skin packages: whole looks, each for one model: its colours, parts and skins, bought and worn together. They are
// written like the look in a bus's own record. LookShop sells them.

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/garage/record/BusLook.h"

#include <vector>

namespace garage {

class GarageSkinPackageSO : public engine::DataAsset {
    DATA_ASSET(GarageSkinPackageSO, DataAsset)

public:
    VehicleID truckID = VehicleID::None;
    std::vector<CustomizationAreaSaveItem> gameObjectsCustomization;
    std::vector<ColorCustomizationSaveItem> colorCustomizationSaveItems;
    FIELDS(truckID, gameObjectsCustomization, colorCustomizationSaveItems)

    // Of each zone first the parts, then the skins.
    std::vector<GarageCustomizationsParameter> GetGarageCustomizationsParameters() const;
};

class GarageSkinPackageInfo : public engine::DataAsset {
    DATA_ASSET(GarageSkinPackageInfo, DataAsset)

public:
    std::vector<engine::Ref<GarageSkinPackageSO>> garageSkinPackageSOs;
    FIELDS(garageSkinPackageSOs)

    static std::vector<engine::Ref<GarageSkinPackageSO>> GetPackagesFor(VehicleID model);
};

} // namespace garage
