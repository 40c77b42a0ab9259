#include "game/garage/customization/CustomizationOptionPathInfo.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace garage {

DATA_ASSET_CODE(CustomizationOptionPathInfo)

const CustomizationOptionPathInfo& CustomizationOptionPathInfo::Get() {
    return *engine::Resources::Load<CustomizationOptionPathInfo>("Garage/PartPaths");
}

const CustomizationOptionPath* CustomizationOptionPathInfo::TryGetOptionPaths(const CustomizationOption& option) const {
    const auto path =
        std::ranges::find(customizationOptionPaths, option, &CustomizationOptionPath::customizationOption);
    return path != customizationOptionPaths.end() ? &*path : nullptr;
}

} // namespace garage
