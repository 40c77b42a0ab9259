#pragma once
// CustomizationOptionPathInfo: where the templates of parts lie: for each option one for each place on the bus that it
// takes, as the left mirror and the right one.

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleBuild.h"

namespace garage {

GAME_ENUM(CustomizationVariantID, int, Variant1, Variant2, Variant3, Variant4, None)

struct CustomizaitonVariantPathData {
    CustomizationVariantID variantID = CustomizationVariantID::Variant1;
    std::string path;
    RECORD(CustomizaitonVariantPathData, variantID, path)
};

struct CustomizationOptionPath {
    CustomizationOption customizationOption;
    std::vector<CustomizaitonVariantPathData> customizaitonVariantPathDatas;
    RECORD(CustomizationOptionPath, customizationOption, customizaitonVariantPathDatas)
};

class CustomizationOptionPathInfo : public engine::DataAsset {
    DATA_ASSET(CustomizationOptionPathInfo, DataAsset)

public:
    std::vector<CustomizationOptionPath> customizationOptionPaths;
    FIELDS(customizationOptionPaths)

    static const CustomizationOptionPathInfo& Get();

    // Null for parts that a model brings itself.
    const CustomizationOptionPath* TryGetOptionPaths(const CustomizationOption& option) const;
};

} // namespace garage
