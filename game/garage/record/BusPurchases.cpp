#include "game/garage/record/BusPurchases.h"

#include "game/garage/record/GarageSaveData.h"

#include <algorithm>

namespace garage {

static bool IsBought(CustomizationItemState state) {
    return state == CustomizationItemState::Bought || state == CustomizationItemState::Equipped;
}

static void AddOptions(BusLook& look, CustomizationAreaType area, const CustomizationZoneSaveItem& zone) {
    for (const CustomizationSlot& slot : zone.*GetSlots(zone.customizationZoneType)) {
        for (const auto& [type, state] : slot.customizationStates) {
            CustomizationState* own = look.TryGetExteriorCustomizationState(
                {area, zone.customizationZoneType, slot.customizablePartType, type});
            if (own && IsBought(state) && !IsBought(own->customizationItemState)) {
                own->customizationItemState = CustomizationItemState::Bought;
            }
        }
    }
}

static void AddSounds(std::vector<std::string>& sounds, const std::vector<std::string>& others) {
    for (const std::string& sound : others) {
        if (std::ranges::count(sounds, sound) == 0) {
            sounds.push_back(sound);
        }
    }
}

// A copy without former paints may come from an older version of the game, which forgets them: there, one that this
// bus never had is the newest.
static bool IsNewer(const BusLook& other, const BusLook& look) {
    const std::string paint = other.GetPaint();
    if (other.formerPaints.empty()) {
        return std::ranges::count(look.formerPaints, paint) == 0;
    }
    // Where both were painted equally often, without knowing of each other, both get the same paint.
    return std::pair(other.formerPaints.size(), paint) > std::pair(look.formerPaints.size(), look.GetPaint());
}

static void TakeNewestPaint(BusLook& look, const BusLook& other) {
    const auto hasFewer = [](const auto& one, const auto& another) { return one.size() < another.size(); };
    if (look.GetPaint() == other.GetPaint()) {
        look.formerPaints = std::max(look.formerPaints, other.formerPaints, hasFewer);
        return;
    }
    if (!IsNewer(other, look)) {
        return;
    }
    for (const ColorCustomizationSaveItem& item : other.colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& color = item.colorCustomizationTypeData;
        look.SetColor(color.colorCustomizablePart, color.customizationType, {color.h, color.s, color.v});
    }
    if (!other.formerPaints.empty()) {
        look.formerPaints = other.formerPaints;
    }
    if (!other.HasSkin()) {
        look.RemoveSkin(); // it would cover the paint
    }
}

void AddPurchases(GarageSaveItem& bus, const GarageSaveItem& other) {
    TakeNewestPaint(bus, other);
    for (const CustomizationAreaSaveItem& area : other.customizationAreaSaveItems) {
        for (const CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
            AddOptions(bus, area.customizationAreaType, zone);
        }
    }
    for (const AmenityType type : other.GetInstalledAmenities()) {
        if (VehicleAmenitiesSaveItem* own = bus.TryGetAmenity(type)) {
            own->isBought = true;
        }
    }
    AddSounds(bus.purchasedHorns, other.purchasedHorns);
    AddSounds(bus.purchasedReverseSounds, other.purchasedReverseSounds);
}

} // namespace garage
