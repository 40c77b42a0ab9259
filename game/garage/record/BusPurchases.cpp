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

void AddPurchases(GarageSaveItem& bus, const GarageSaveItem& other) {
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
