#include "game/garage/record/BusPurchases.h"

#include "engine/core/Format.h"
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
    std::vector<ColorCustomizationTypeData> colors;
    for (const ColorCustomizationSaveItem& item : other.colorCustomizationSaveItems) {
        colors.push_back(item.colorCustomizationTypeData);
    }
    look.Paint(colors);
    if (!other.formerPaints.empty()) {
        look.formerPaints = other.formerPaints;
    }
    if (!other.HasSkin()) {
        look.RemoveSkin(); // it would cover the paint
    }
}

// --- Names of sales ---

std::string GetSaleName(const std::string& busID, std::string_view kind, std::string_view thing) {
    return engine::Format("{0} {1} {2}", busID, kind, thing);
}

std::string GetSaleName(const GarageSaveItem& bus, const GarageCustomizationsParameter& option) {
    return GetSaleName(bus.uniqueID, engine::ToText(option.customizationZoneType),
                       engine::Format("{0} {1}", engine::ToText(option.customizablePartType),
                                      engine::ToText(option.customizationType)));
}

static std::string GetNameOfPaint(const GarageSaveItem& bus, std::size_t number) {
    return GetSaleName(bus.uniqueID, engine::ToText(CustomizationZoneType::Color), std::to_string(number));
}

std::string GetNameOfNextPaint(const GarageSaveItem& bus) { return GetNameOfPaint(bus, bus.formerPaints.size()); }

static void AddNamesOfOptions(const GarageSaveItem& bus, std::vector<std::string>& names) {
    for (const CustomizationAreaSaveItem& area : bus.customizationAreaSaveItems) {
        for (const CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
            for (const CustomizationSlot& slot : zone.*GetSlots(zone.customizationZoneType)) {
                for (const auto& [type, state] : slot.customizationStates) {
                    if (IsBought(state)) {
                        names.push_back(GetSaleName(bus, {area.customizationAreaType, zone.customizationZoneType,
                                                          slot.customizablePartType, type}));
                    }
                }
            }
        }
    }
}

std::vector<std::string> GetSaleNames(const GarageSaveItem& copy) {
    std::vector<std::string> names;
    AddNamesOfOptions(copy, names);
    for (const AmenityType type : copy.GetInstalledAmenities()) {
        names.push_back(GetSaleName(copy.uniqueID, "amenity", engine::ToText(type)));
    }
    for (const std::string& sound : copy.purchasedHorns) {
        names.push_back(GetSaleName(copy.uniqueID, engine::ToText(CustomizationZoneType::Horn), sound));
    }
    for (const std::string& sound : copy.purchasedReverseSounds) {
        names.push_back(GetSaleName(copy.uniqueID, engine::ToText(CustomizationZoneType::Reverse), sound));
    }
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(copy.uniqueID);
    if (own && !own->formerPaints.empty() && copy.formerPaints.empty() && IsNewer(copy, *own)) {
        names.push_back(GetNameOfPaint(*own, own->formerPaints.size() - 1));
    }
    return names;
}

// --- Two copies of a bus ---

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
