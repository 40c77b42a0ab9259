/*
 * Works out all that a player's bus wears, in layers where the later one wins: standard livery,
 * company design, colours saved with the bus, stickers. GetOutfit gets the first three from
 * GetPaint, which builds on GetCompanyLivery, then takes the parts from the bus's preset and lets
 * the stickers change livery and fabric. PlayerData and the bus record are read anew at each call.
 */
#include "game/garage/BusOutfit.h"

#include "game/career/player/PlayerData.h"
#include "game/garage/customization/StickersHolder.h"

using engine::Color;

namespace garage {

// A company that was never designed has three times white.
bool HasDesignedBrand() {
    const career::PlayerData& player = *career::PlayerData::Instance();
    const auto isWhite = [](const career::ColorData& color) { return color.ToColor() == Color::White(); };
    // One colour other than white is enough, and then all three are used, the white ones too.
    return !isWhite(player.brandColor) || !isWhite(player.skinColor) || !isWhite(player.textColor);
}

world::BusLivery GetCompanyLivery() {
    const career::PlayerData& player = *career::PlayerData::Instance();
    world::BusLivery livery; // the standard one
    if (HasDesignedBrand()) {
        livery.body = player.brandColor.ToColor().WithAlpha(1);
        livery.SetPatternColor(player.skinColor.ToColor().WithAlpha(1));
        livery.text = player.textColor.ToColor().WithAlpha(1);
        livery.pattern = static_cast<world::BusPattern>(player.patternId);
    }
    livery.name = player.companyName;
    livery.shortName = player.companyShortName;
    livery.website = player.companyWebsiteName;
    return livery;
}

// If two saved items colour the same part, the later one wins.
static world::BusLivery GetPaint(const BusLook& bus) {
    world::BusLivery livery = GetCompanyLivery();
    for (const ColorCustomizationSaveItem& item : bus.colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& own = item.colorCustomizationTypeData;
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

BusOutfit GetOutfit(const BusLook& bus) {
    const TruckCustomizationPreset look = bus.GetPreset();
    // The livery converts into an outfit that has no fabric and no parts yet.
    BusOutfit outfit = GetPaint(bus);
    outfit.parts = look.customizationOptions;
    for (const CustomizationOption& sticker : look.stickerCustomizations) {
        if (const StickerTexture* texture = StickersHolder::Get().TryGetStickerTexture(sticker)) {
            // A sticker with a livery replaces the whole livery, names included; one without keeps
            // what is there. So a first sticker with only a livery and a second with only a fabric
            // both show.
            outfit.livery = texture->livery.value_or(outfit.livery);
            outfit.fabric = texture->fabric ? texture->fabric : outfit.fabric;
        }
    }
    return outfit;
}

} // namespace garage
