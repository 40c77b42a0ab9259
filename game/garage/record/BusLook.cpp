#include "game/garage/record/BusLook.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/garage/catalogue/Rows.h"
#include "game/garage/catalogue/VehicleInfoSO.h"

#include <algorithm>
#include <cmath>

using engine::Color;

namespace garage {

using Slots = std::vector<CustomizationSlot>;
using State = CustomizationItemState;

SavedColorValues SavedColorValues::FromColor(const Color& color) {
    SavedColorValues values;
    color.ToHsv(values.h, values.s, values.v);
    return values;
}

bool SavedColorValues::operator==(const SavedColorValues& other) const {
    constexpr float tolerance = 0.0001f;
    return std::fabs(h - other.h) <= tolerance && std::fabs(s - other.s) <= tolerance &&
           std::fabs(v - other.v) <= tolerance;
}

// --- A slot ---

static void TakeOff(CustomizationSlot& slot) {
    for (CustomizationState& state : slot.customizationStates) {
        if (state.customizationItemState == State::Equipped) {
            state.customizationItemState = State::Bought;
        }
    }
}

void CustomizationSlot::SetEquippedCustomization(CustomizationType type) {
    TakeOff(*this);
    if (CustomizationState* state = Find(customizationStates, &CustomizationState::customizationType, type)) {
        state->customizationItemState = State::Equipped;
    }
}

CustomizationType CustomizationSlot::GetEquipped(CustomizationType otherwise) const {
    const auto worn =
        std::ranges::find(customizationStates, State::Equipped, &CustomizationState::customizationItemState);
    return worn != customizationStates.end() ? worn->customizationType : otherwise;
}

// --- The whole look ---

// The element with this value, added when there is none.
template <class T, class Value>
static T& FindOrAdd(std::vector<T>& list, Value T::* field, Value value) {
    T* known = Find(list, field, value);
    return known ? *known : list.emplace_back(value);
}

// A place that the bus had before keeps what it wears there.
static void AddMissing(Slots& slots, const std::vector<OfferedCustomization>& offers) {
    for (const OfferedCustomization& offer : offers) {
        CustomizationSlot& slot =
            FindOrAdd(slots, &CustomizationSlot::customizablePartType, offer.customizablePartType);
        const bool isNew = slot.customizationStates.empty();
        for (const PricedCustomizationState& priced : offer.pricedCustomizationStates) {
            const CustomizationState& state = priced.customizationState;
            if (!Find(slot.customizationStates, &CustomizationState::customizationType, state.customizationType)) {
                const bool isOwn = !isNew && state.customizationItemState == State::Equipped;
                slot.customizationStates.push_back(
                    {state.customizationType, isOwn ? State::Bought : state.customizationItemState});
            }
        }
    }
}

void BusLook::AddMissingOptions(const TruckCustomizationSO& catalogue) {
    for (const CustomizationArea& area : catalogue.customizationAreas) {
        CustomizationAreaSaveItem& ownArea = FindOrAdd(
            customizationAreaSaveItems, &CustomizationAreaSaveItem::customizationAreaType, area.customizationAreaType);
        for (const CustomizationZoneData& zone : area.customizationZoneDatas) {
            CustomizationZoneSaveItem& own =
                FindOrAdd(ownArea.customizationZoneSaveItems, &CustomizationZoneSaveItem::customizationZoneType,
                          zone.customizationZoneType);
            AddMissing(own.customizationGameObjectSaveDatas, zone.selectedCustomizationOptions);
            AddMissing(own.stickerSaveItems, zone.stickerCustomizationDatas);
        }
    }
}

BusLook BusLook::MakeNew(const VehicleSO& model, const TruckCustomizationSO& catalogue) {
    BusLook look;
    for (ColorCustomizationTypeData color : catalogue.colorCustomizationTypeDatas) {
        color.customizationType = CustomizationType::Default;
        if (color.colorCustomizablePart == ColorCustomizablePart::Truck) {
            model.livery.body.ToHsv(color.h, color.s, color.v);
        } else if (color.colorCustomizablePart == ColorCustomizablePart::Cargo) {
            model.livery.wave.ToHsv(color.h, color.s, color.v);
        }
        look.colorCustomizationSaveItems.push_back({color});
    }
    look.AddMissingOptions(catalogue);
    return look;
}

CustomizationSlot* BusLook::TryGetSlot(const GarageCustomizationsParameter& option) {
    auto* area = Find(customizationAreaSaveItems, &CustomizationAreaSaveItem::customizationAreaType,
                      option.customizationAreaType);
    auto* zone = area ? Find(area->customizationZoneSaveItems, &CustomizationZoneSaveItem::customizationZoneType,
                             option.customizationZoneType)
                      : nullptr;
    return zone ? Find(zone->*GetSlots(option.customizationZoneType), &CustomizationSlot::customizablePartType,
                       option.customizablePartType)
                : nullptr;
}

CustomizationState* BusLook::TryGetExteriorCustomizationState(const GarageCustomizationsParameter& option) {
    CustomizationSlot* slot = TryGetSlot(option);
    return slot ? Find(slot->customizationStates, &CustomizationState::customizationType, option.customizationType)
                : nullptr;
}

void BusLook::Wear(const GarageCustomizationsParameter& option) {
    if (CustomizationSlot* slot = TryGetSlot(option)) {
        slot->SetEquippedCustomization(option.customizationType);
    }
}

ColorCustomizationTypeData* BusLook::TryGetColor(ColorCustomizablePart part) {
    for (ColorCustomizationSaveItem& item : colorCustomizationSaveItems) {
        if (item.colorCustomizationTypeData.colorCustomizablePart == part) {
            return &item.colorCustomizationTypeData;
        }
    }
    return nullptr;
}

void BusLook::Paint(const std::vector<ColorCustomizationTypeData>& colors) {
    const std::string before = GetPaint();
    bool isPainted = false;
    for (const ColorCustomizationTypeData& color : colors) {
        if (ColorCustomizationTypeData* own = TryGetColor(color.colorCustomizablePart)) {
            *own = color;
            isPainted = true;
        }
    }
    if (isPainted) {
        formerPaints.push_back(before);
    }
}

std::string BusLook::GetPaint() const {
    std::vector<std::string> colors;
    for (const ColorCustomizationSaveItem& item : colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& color = item.colorCustomizationTypeData;
        colors.push_back(engine::Format("{0} {1} {2}", color.h, color.s, color.v));
    }
    return engine::Join(colors, ", ");
}

template <class Visit>
static void VisitZones(std::vector<CustomizationAreaSaveItem>& areas, Visit visit) {
    for (CustomizationAreaSaveItem& area : areas) {
        std::ranges::for_each(area.customizationZoneSaveItems, visit);
    }
}

bool BusLook::HasSkin() const {
    const auto isWorn = [](const CustomizationSlot& slot) {
        return slot.GetEquipped(CustomizationType::Default) != CustomizationType::Default;
    };
    return std::ranges::any_of(customizationAreaSaveItems, [&](const CustomizationAreaSaveItem& area) {
        return std::ranges::any_of(area.customizationZoneSaveItems, [&](const CustomizationZoneSaveItem& zone) {
            return zone.customizationZoneType == CustomizationZoneType::Sticker &&
                   std::ranges::any_of(zone.stickerSaveItems, isWorn);
        });
    });
}

void BusLook::RemoveSkin() {
    VisitZones(customizationAreaSaveItems, [](CustomizationZoneSaveItem& zone) {
        if (zone.customizationZoneType == CustomizationZoneType::Sticker) {
            for (CustomizationSlot& slot : zone.stickerSaveItems) {
                slot.SetEquippedCustomization(CustomizationType::Default);
            }
        }
    });
}

void BusLook::RemoveColor() {
    for (ColorCustomizationSaveItem& item : colorCustomizationSaveItems) {
        CustomizationType& choice = item.colorCustomizationTypeData.customizationType;
        choice = choice == CustomizationType::Default ? choice : CustomizationType::None;
    }
}

TruckCustomizationPreset BusLook::GetPreset() const {
    TruckCustomizationPreset preset;
    for (const CustomizationAreaSaveItem& area : customizationAreaSaveItems) {
        for (const CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
            for (const CustomizationSlot& slot : zone.customizationGameObjectSaveDatas) {
                preset.customizationOptions.push_back(
                    {slot.customizablePartType, slot.GetEquipped(CustomizationType::None)});
            }
            for (const CustomizationSlot& slot : zone.stickerSaveItems) {
                preset.stickerCustomizations.push_back(
                    {slot.customizablePartType, slot.GetEquipped(CustomizationType::Default)});
            }
        }
    }
    for (const ColorCustomizationSaveItem& item : colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& color = item.colorCustomizationTypeData;
        preset.customizationColorDatas.push_back(
            {color.colorCustomizablePart, Color::FromHsv(color.h, color.s, color.v)});
    }
    return preset;
}

} // namespace garage
