#pragma once
// BrandColorDataSo: what the brand designer offers, the data asset "Garage/BrandColors".

#include "engine/assets/DataAsset.h"
#include "engine/maths/Color.h"

#include <string>
#include <vector>

namespace menus {

class BrandColorDataSo : public engine::DataAsset {
    DATA_ASSET(BrandColorDataSo, DataAsset)

public:
    std::vector<engine::Color> brandColors; // of the body
    std::vector<engine::Color> patternColors;
    std::vector<engine::Color> textColors;
    std::vector<std::string> patterns; // their names, in the order of world::BusPattern
    FIELDS(brandColors, patternColors, textColors, patterns)

    static const BrandColorDataSo& Get();
};

} // namespace menus
