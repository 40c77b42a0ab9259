#pragma once
// GarageCartManager: what the player has picked for a bus and not paid for. It is never stored.

#include "game/garage/customization/TruckCustomizationSO.h"

#include <string>
#include <vector>

namespace garage {

class GarageCartManager {
public:
    using Options = std::vector<GarageCustomizationsParameter>;
    using Colors = std::vector<ColorCustomizationTypeData>;
    using Paths = std::vector<std::string>;

    void Clear() { *this = {}; }
    bool IsEmpty() const { return _options.empty() && _colors.empty() && _horns.empty() && _reverseSounds.empty(); }

    // Parts and stickers, in the order in which they were picked. False for what lies there already, or doesn't.
    bool Add(const GarageCustomizationsParameter& option);
    bool Remove(const GarageCustomizationsParameter& option);
    bool Contains(const GarageCustomizationsParameter& option) const;
    const Options& GetGarageCustomizationsParameters() const { return _options; }

    // One for each coloured part: a second one takes the place of the first.
    void SetColorCustomizationsInCart(const ColorCustomizationTypeData& color);
    void RemoveColorCustomizationInCart(ColorCustomizablePart part);
    bool ConatinsColorCustomization(ColorCustomizablePart part, CustomizationType type) const;
    const Colors& GetColorValues() const { return _colors; }

    // Paths of sounds; `zone` is Horn or Reverse.
    bool AddSound(CustomizationZoneType zone, const std::string& path);
    const Paths& GetSounds(CustomizationZoneType zone) const;

private:
    Options _options;
    Colors _colors;
    Paths _horns;
    Paths _reverseSounds;
};

} // namespace garage
