#pragma once
// BusLook: how one of the player's buses looks: which options and stickers of its catalogue are bought and worn, and
// its colours. It is made when the bus is bought, and gets what its catalogue offers later when the garage is loaded.

#include "game/garage/customization/TruckCustomizationSO.h"

#include <optional>
#include <string>
#include <vector>

namespace garage {

class VehicleSO;

// A place for a part or a sticker, with its options.
struct CustomizationSlot {
    CustomizablePartType customizablePartType = CustomizablePartType::None;
    std::vector<CustomizationState> customizationStates;
    RECORD(CustomizationSlot, customizablePartType, customizationStates)

    // None is worn when it has no such option.
    void SetEquippedCustomization(CustomizationType type);
    // What is worn, or `otherwise`.
    CustomizationType GetEquipped(CustomizationType otherwise) const;
};

struct CustomizationZoneSaveItem {
    CustomizationZoneType customizationZoneType = CustomizationZoneType::Wheel;
    std::vector<CustomizationSlot> customizationGameObjectSaveDatas;
    std::vector<CustomizationSlot> stickerSaveItems;
    RECORD(CustomizationZoneSaveItem, customizationZoneType, customizationGameObjectSaveDatas, stickerSaveItems)
};

// In which of its two lists a zone keeps what it sells.
inline std::vector<CustomizationSlot> CustomizationZoneSaveItem::* GetSlots(CustomizationZoneType zone) {
    return IsOfStickers(zone) ? &CustomizationZoneSaveItem::stickerSaveItems
                              : &CustomizationZoneSaveItem::customizationGameObjectSaveDatas;
}

struct CustomizationAreaSaveItem {
    CustomizationAreaType customizationAreaType = CustomizationAreaType::Interior;
    std::vector<CustomizationZoneSaveItem> customizationZoneSaveItems;
    RECORD(CustomizationAreaSaveItem, customizationAreaType, customizationZoneSaveItems)
};

struct ColorCustomizationSaveItem {
    ColorCustomizationTypeData colorCustomizationTypeData;
    RECORD(ColorCustomizationSaveItem, colorCustomizationTypeData)
};

// As records keep a colour.
struct SavedColorValues {
    float h = 0.0f;
    float s = 0.0f;
    float v = 0.0f;
    RECORD(SavedColorValues, h, s, v)

    static SavedColorValues FromColor(const engine::Color& color);
    bool operator==(const SavedColorValues& other) const; // nearly the same
};

struct BusLook {
    std::vector<CustomizationAreaSaveItem> customizationAreaSaveItems;
    std::vector<ColorCustomizationSaveItem> colorCustomizationSaveItems;
    std::vector<std::string> formerPaints = {}; // one more each time that it was painted
    RECORD(BusLook, customizationAreaSaveItems, colorCustomizationSaveItems, formerPaints)

    static BusLook MakeNew(const VehicleSO& model, const TruckCustomizationSO& catalogue);
    // As a new bus has them; nothing is lost.
    void AddMissingOptions(const TruckCustomizationSO& catalogue);

    // Null for what the bus doesn't have. Good until it gets more.
    CustomizationSlot* TryGetSlot(const GarageCustomizationsParameter& option);
    CustomizationState* TryGetExteriorCustomizationState(const GarageCustomizationsParameter& option);
    ColorCustomizationTypeData* TryGetColor(ColorCustomizablePart part);

    // Instead of what it wears there. None takes off a part, Default gives the model's own.
    void Wear(const GarageCustomizationsParameter& option);
    void Paint(const std::vector<ColorCustomizationTypeData>& colors); // these parts, at once
    std::string GetPaint() const;                                      // all its colours, as `formerPaints` has them
    bool HasSkin() const;                                              // a sticker covers its colours
    void RemoveSkin();                                                 // of all stickers
    void RemoveColor();                                                // forgets which choices its own colours were

    TruckCustomizationPreset GetPreset() const; // without sounds
};

} // namespace garage
