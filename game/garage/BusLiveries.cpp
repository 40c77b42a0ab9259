/*
 * Works out the paint of a player's bus in layers: the standard livery, the company's design over
 * it, the colours saved with the bus on top. GetLivery starts from GetCompanyLivery, which leaves
 * the standard colours alone while HasDesignedBrand says no. Nothing is kept between calls, so a
 * changed brand shows at the next one.
 */
#include "game/garage/BusLiveries.h"

#include "game/career/player/PlayerData.h"

using engine::Color;

namespace garage {

// A company that was never designed has three times white.
bool HasDesignedBrand() {
    const career::PlayerData& player = *career::PlayerData::Instance();
    const auto isWhite = [](const career::ColorData& color) { return color.ToColor() == Color::White(); };
    return !isWhite(player.brandColor) || !isWhite(player.skinColor) || !isWhite(player.textColor);
}

world::BusLivery GetCompanyLivery() {
    const career::PlayerData& player = *career::PlayerData::Instance();
    world::BusLivery livery; // the standard one
    if (HasDesignedBrand()) {
        // The stored alpha is replaced by 1, so a colour saved as transparent still paints opaque.
        livery.body = player.brandColor.ToColor().WithAlpha(1);
        livery.SetPatternColor(player.skinColor.ToColor().WithAlpha(1));
        livery.text = player.textColor.ToColor().WithAlpha(1);
        livery.pattern = static_cast<world::BusPattern>(player.patternId);
    }
    // Names do not wait for a design: an undesigned company still has its own on the standard
    // paint.
    livery.name = player.companyName;
    livery.shortName = player.companyShortName;
    livery.website = player.companyWebsiteName;
    return livery;
}

world::BusLivery GetLivery(const BusLook& bus) {
    world::BusLivery livery = GetCompanyLivery();
    for (const ColorCustomizationSaveItem& item : bus.colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& own = item.colorCustomizationTypeData;
        // Default leaves the company's colour in place, whatever h, s and v hold.
        if (own.customizationType == CustomizationType::Default) {
            continue;
        }
        const Color color = Color::FromHsv(own.h, own.s, own.v);
        if (own.colorCustomizablePart == ColorCustomizablePart::Truck) {
            livery.body = color;
        } else if (own.colorCustomizablePart == ColorCustomizablePart::Cargo) {
            livery.SetPatternColor(color);
        }
    }
    return livery;
}

} // namespace garage
