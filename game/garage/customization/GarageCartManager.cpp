#include "game/garage/customization/GarageCartManager.h"

#include "game/garage/catalogue/Rows.h"

namespace garage {

bool GarageCartManager::Contains(const GarageCustomizationsParameter& option) const {
    return std::ranges::count(_options, option) > 0;
}

bool GarageCartManager::Add(const GarageCustomizationsParameter& option) {
    const bool isNew = !Contains(option);
    if (isNew) {
        _options.push_back(option);
    }
    return isNew;
}

bool GarageCartManager::Remove(const GarageCustomizationsParameter& option) { return std::erase(_options, option) > 0; }

// --- Colours ---

void GarageCartManager::SetColorCustomizationsInCart(const ColorCustomizationTypeData& color) {
    ColorCustomizationTypeData* picked =
        Find(_colors, &ColorCustomizationTypeData::colorCustomizablePart, color.colorCustomizablePart);
    (picked ? *picked : _colors.emplace_back()) = color;
}

void GarageCartManager::RemoveColorCustomizationInCart(ColorCustomizablePart part) {
    std::erase_if(_colors, [part](const auto& color) { return color.colorCustomizablePart == part; });
}

bool GarageCartManager::ConatinsColorCustomization(ColorCustomizablePart part, CustomizationType type) const {
    const auto* picked = Find(_colors, &ColorCustomizationTypeData::colorCustomizablePart, part);
    return picked && picked->customizationType == type;
}

// --- Sounds ---

const GarageCartManager::Paths& GarageCartManager::GetSounds(CustomizationZoneType zone) const {
    return zone == CustomizationZoneType::Horn ? _horns : _reverseSounds;
}

bool GarageCartManager::AddSound(CustomizationZoneType zone, const std::string& path) {
    Paths& sounds = zone == CustomizationZoneType::Horn ? _horns : _reverseSounds;
    const bool isNew = !std::ranges::count(sounds, path);
    if (isNew) {
        sounds.push_back(path);
    }
    return isNew;
}

} // namespace garage
