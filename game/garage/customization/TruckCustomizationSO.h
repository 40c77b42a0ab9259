#pragma once
// TruckCustomizationSO: what can be changed on a bus, and at what price. A catalogue of areas (inside, outside) with
// zones (wheels, body, props, stickers ...) with the parts on offer; beside them the colours and the sounds.
//
// It only says what there is. What a player's bus has and wears stands in the bus's own record, which is made from this
// when the bus is bought. An option is addressed by area, zone, part and type, everywhere.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleBuild.h"

#include <string>
#include <vector>

namespace garage {

GAME_ENUM(CustomizationAreaType, int, Interior, Exterior)
GAME_ENUM(CustomizationZoneType, int, Wheel, Body, Cargo, Color, Props, Sticker, Trims, ZoneThree, Horn, Reverse)
GAME_ENUM(CustomizationItemState, int, NotBought, Bought, Equipped, AddedToCart, Locked)

// Stickers are looks of a part, not things that hang there: the livery of the body, the fabric of the seats.
inline bool IsOfStickers(CustomizationZoneType zone) {
    return zone == CustomizationZoneType::Sticker || zone == CustomizationZoneType::Trims;
}

struct GarageCustomizationsParameter {
    CustomizationAreaType customizationAreaType = CustomizationAreaType::Interior;
    CustomizationZoneType customizationZoneType = CustomizationZoneType::Wheel;
    CustomizablePartType customizablePartType = CustomizablePartType::None;
    CustomizationType customizationType = CustomizationType::Default;

    bool operator==(const GarageCustomizationsParameter&) const = default;
};

struct CustomizationState {
    CustomizationType customizationType = CustomizationType::Default;
    CustomizationItemState customizationItemState = CustomizationItemState::NotBought;
    RECORD(CustomizationState, customizationType, customizationItemState)
};

using Prices = std::vector<career::ItemBuyValueData>;

struct PricedCustomizationState {
    CustomizationState customizationState; // how a new bus begins
    Prices itemBuyValueDatas;
    RECORD(PricedCustomizationState, customizationState, itemBuyValueDatas)
};

// A part, or the sticker on a part, with the types on offer.
struct OfferedCustomization {
    CustomizablePartType customizablePartType = CustomizablePartType::None;
    std::vector<PricedCustomizationState> pricedCustomizationStates; // each type once, at most one equipped
    RECORD(OfferedCustomization, customizablePartType, pricedCustomizationStates)

    bool TryGetEquippedCustomizationType(CustomizationType& type) const;
};

struct CustomizationZoneData {
    CustomizationZoneType customizationZoneType = CustomizationZoneType::Wheel;
    engine::Ref<engine::Sprite> icon;
    std::vector<OfferedCustomization> selectedCustomizationOptions; // parts
    std::vector<OfferedCustomization> stickerCustomizationDatas;
    RECORD(CustomizationZoneData, customizationZoneType, icon, selectedCustomizationOptions, stickerCustomizationDatas)

    bool TryGetPriceCustomizationForGameObjects(CustomizablePartType part, CustomizationType type,
                                                Prices& prices) const;
    bool TryGetPriceCustomizationForStickers(CustomizablePartType part, CustomizationType type, Prices& prices) const;
};

struct CustomizationArea {
    CustomizationAreaType customizationAreaType = CustomizationAreaType::Interior;
    std::vector<CustomizationZoneData> customizationZoneDatas;
    RECORD(CustomizationArea, customizationAreaType, customizationZoneDatas)
};

struct ColorCustomizationValue {
    PricedCustomizationState pricedCustomizationType;
    std::string colorName;
    engine::Color color = engine::Color::White();
    engine::Color cargoColor = engine::Color::White(); // goes with it
    RECORD(ColorCustomizationValue, pricedCustomizationType, colorName, color, cargoColor)
};

struct CustomizationColorAndIndex {
    ColorCustomizablePart colorCustomizablePart = ColorCustomizablePart::Truck;
    std::vector<ColorCustomizationValue> colors;
    RECORD(CustomizationColorAndIndex, colorCustomizablePart, colors)
};

// A stored colour.
struct ColorCustomizationTypeData {
    float h = 0.0f;
    float s = 0.0f;
    float v = 0.0f;
    CustomizationType customizationType = CustomizationType::Default;
    ColorCustomizablePart colorCustomizablePart = ColorCustomizablePart::Truck;
    RECORD(ColorCustomizationTypeData, h, s, v, customizationType, colorCustomizablePart)
};

struct HornCustomizationValue {
    std::string name;
    PricedCustomizationState pricedCustomizationType;
    std::string clipLocation; // of the sound, which is known by it
    RECORD(HornCustomizationValue, name, pricedCustomizationType, clipLocation)
};

class TruckCustomizationSO : public engine::DataAsset {
    DATA_ASSET(TruckCustomizationSO, DataAsset)

public:
    std::vector<ColorCustomizationTypeData> colorCustomizationTypeDatas; // of a new bus, one a part
    std::vector<CustomizationColorAndIndex> customizationColorAndIndices;
    std::vector<CustomizationArea> customizationAreas;
    std::vector<ColorCustomizationValue> showRoomColorValues; // at least one
    std::vector<HornCustomizationValue> hornCustomizationValues;
    std::vector<HornCustomizationValue> reverseSoundCustomizationValues;
    FIELDS(colorCustomizationTypeDatas, customizationColorAndIndices, customizationAreas, showRoomColorValues,
           hornCustomizationValues, reverseSoundCustomizationValues)

    // Empty for what isn't on offer.
    Prices GetCustomizationItemValueData(const GarageCustomizationsParameter& option) const;
    Prices GetSkinItemBuyValueData(const GarageCustomizationsParameter& option) const;

    // How the model looks as long as nobody has changed anything.
    TruckCustomizationPreset GetDefaultCustomizationPreset() const;

protected:
    void WhenLoaded() override;
};

} // namespace garage
