/*
 * Looks up prices in the catalogue, and derives from it the look of an unchanged bus. The two
 * public price methods differ only in which list of a zone they search, parts or stickers; both go
 * down through the same helpers, which walk the nested lists in order and stop at the first match.
 * The default look is gathered from the states marked Equipped and from the first show room
 * colour.
 */
#include "game/garage/customization/TruckCustomizationSO.h"

#include <algorithm>
#include <stdexcept>

namespace garage {

DATA_ASSET_CODE(TruckCustomizationSO)

using Offers = std::vector<OfferedCustomization>;

// A part may stand in more than one offer: when the first has only other types, the search goes on
// to the next. The pointer leads into the given list and holds only while that stays unchanged.
static const PricedCustomizationState* FindState(const Offers& offers, CustomizablePartType part,
                                                 CustomizationType type) {
    for (const OfferedCustomization& offer : offers) {
        for (const PricedCustomizationState& state : offer.pricedCustomizationStates) {
            if (offer.customizablePartType == part && state.customizationState.customizationType == type) {
                return &state;
            }
        }
    }
    return nullptr;
}

// Overwrites prices in either case, so nothing of an earlier lookup is left in it. True with empty
// prices means that the type is on offer but has no price listed.
static bool TryGetPrices(const Offers& offers, CustomizablePartType part, CustomizationType type, Prices& prices) {
    const PricedCustomizationState* state = FindState(offers, part, type);
    prices = state ? state->itemBuyValueDatas : Prices();
    return state != nullptr;
}

// The first equipped state counts. When there is none, type becomes None rather than keeping its
// old value.
bool OfferedCustomization::TryGetEquippedCustomizationType(CustomizationType& type) const {
    const auto state = std::ranges::find_if(pricedCustomizationStates, [](const PricedCustomizationState& one) {
        return one.customizationState.customizationItemState == CustomizationItemState::Equipped;
    });
    const bool found = state != pricedCustomizationStates.end();
    type = found ? state->customizationState.customizationType : CustomizationType::None;
    return found;
}

bool CustomizationZoneData::TryGetPriceCustomizationForGameObjects(CustomizablePartType part, CustomizationType type,
                                                                   Prices& prices) const {
    return TryGetPrices(selectedCustomizationOptions, part, type, prices);
}

bool CustomizationZoneData::TryGetPriceCustomizationForStickers(CustomizablePartType part, CustomizationType type,
                                                                Prices& prices) const {
    return TryGetPrices(stickerCustomizationDatas, part, type, prices);
}

// GetDefaultCustomizationPreset takes the front of this list without a check of its own, so an
// empty one has to be refused here.
void TruckCustomizationSO::WhenLoaded() {
    if (showRoomColorValues.empty()) {
        throw std::invalid_argument("showRoomColorValues: a bus needs a colour");
    }
}

// The member pointer chooses the zone's list, parts or stickers. A zone that matches but lacks the
// option doesn't end the search, so an area may have the same zone type twice. An empty result can
// mean either that the option isn't on offer or that it has no prices; whoever must tell these
// apart needs the bool of the zone's own methods.
static Prices GetPrices(const std::vector<CustomizationArea>& areas, const GarageCustomizationsParameter& option,
                        Offers CustomizationZoneData::* offers) {
    for (const CustomizationArea& area : areas) {
        for (const CustomizationZoneData& zone : area.customizationZoneDatas) {
            Prices prices;
            if (area.customizationAreaType == option.customizationAreaType &&
                zone.customizationZoneType == option.customizationZoneType &&
                TryGetPrices(zone.*offers, option.customizablePartType, option.customizationType, prices)) {
                return prices;
            }
        }
    }
    return {};
}

Prices TruckCustomizationSO::GetCustomizationItemValueData(const GarageCustomizationsParameter& option) const {
    return GetPrices(customizationAreas, option, &CustomizationZoneData::selectedCustomizationOptions);
}

Prices TruckCustomizationSO::GetSkinItemBuyValueData(const GarageCustomizationsParameter& option) const {
    return GetPrices(customizationAreas, option, &CustomizationZoneData::stickerCustomizationDatas);
}

// A part with no equipped type gets no entry at all, not one with None.
static void AddEquipped(const Offers& offers, std::vector<CustomizationOption>& options) {
    for (const OfferedCustomization& offer : offers) {
        CustomizationType type{};
        if (offer.TryGetEquippedCustomizationType(type)) {
            options.push_back({offer.customizablePartType, type});
        }
    }
}

TruckCustomizationPreset TruckCustomizationSO::GetDefaultCustomizationPreset() const {
    TruckCustomizationPreset preset;
    for (const CustomizationArea& area : customizationAreas) {
        for (const CustomizationZoneData& zone : area.customizationZoneDatas) {
            AddEquipped(zone.selectedCustomizationOptions, preset.customizationOptions);
            AddEquipped(zone.stickerCustomizationDatas, preset.stickerCustomizations);
        }
    }
    // The order of the show room colours matters: whichever comes first is the paint of an
    // unchanged bus.
    const engine::Color color = showRoomColorValues.front().color;
    preset.customizationColorDatas = {{ColorCustomizablePart::Truck, color}, {ColorCustomizablePart::Cargo, color}};
    return preset;
}

} // namespace garage
