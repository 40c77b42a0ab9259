/*
 * Turns a package's nested look into a flat list of options, and picks out the packages of one
 * model. The flat list holds parts and skins only; a package's colours stay in
 * colorCustomizationSaveItems and have to be read from there.
 */
#include "game/garage/customization/SkinPackages.h"

#include "engine/assets/Resources.h"

#include <algorithm>
#include <iterator>

namespace garage {

DATA_ASSET_CODE(GarageSkinPackageSO)
DATA_ASSET_CODE(GarageSkinPackageInfo)

std::vector<GarageCustomizationsParameter> GarageSkinPackageSO::GetGarageCustomizationsParameters() const {
    std::vector<GarageCustomizationsParameter> options;
    for (const CustomizationAreaSaveItem& area : gameObjectsCustomization) {
        for (const CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
            // Both lists hold the same kind of slot, so one loop serves them. Two part slots and
            // one sticker slot with one state each give three options, the sticker last.
            for (const auto* slots : {&zone.customizationGameObjectSaveDatas, &zone.stickerSaveItems}) {
                for (const CustomizationSlot& slot : *slots) {
                    for (const CustomizationState& state : slot.customizationStates) {
                        options.push_back({area.customizationAreaType, zone.customizationZoneType,
                                           slot.customizablePartType, state.customizationType});
                    }
                }
            }
        }
    }
    return options;
}

// Keeps the order of the asset's list, and is empty when no package names the model.
std::vector<engine::Ref<GarageSkinPackageSO>> GarageSkinPackageInfo::GetPackagesFor(VehicleID model) {
    std::vector<engine::Ref<GarageSkinPackageSO>> packages;
    std::ranges::copy_if(engine::Resources::Load<GarageSkinPackageInfo>("Garage/Packages")->garageSkinPackageSOs,
                         std::back_inserter(packages),
                         [model](const auto& package) { return package->truckID == model; });
    return packages;
}

} // namespace garage
