#include "game/menus/garage/LookPhoto.h"

#include "game/garage/catalogue/TruckTypeIconInfo.h"

using garage::CustomizablePartType;
using garage::CustomizationZoneType;

namespace menus {

static BusShot ChooseShot(const garage::GarageCustomizationsParameter& option) {
    switch (option.customizationZoneType) {
    case CustomizationZoneType::Wheel:
        return BusShot::Wheel;
    case CustomizationZoneType::Trims:
        return BusShot::Inside;
    case CustomizationZoneType::Props:
        return BusShot::Cabin;
    case CustomizationZoneType::Body:
        return option.customizablePartType == CustomizablePartType::Front_Top_Carrier ? BusShot::Roof : BusShot::Front;
    default:
        return BusShot::Whole;
    }
}

BusPhoto GetOwnPhoto(const garage::GarageSaveItem& bus, const garage::VehicleSO& model) {
    return {.design = model.design,
            .outfit = garage::GetOutfit(bus),
            .backdrop = garage::TruckTypeIconInfo::GetTruckTypeSprite(model.truckType).truckTypeColor,
            .isKept = true};
}

BusPhoto GetLookPhoto(const world::BusDesign& design, const garage::LookShop& shop, const garage::LookOffer& offer) {
    return {.design = design,
            .outfit = shop.GetOutfitWith(offer),
            .shot = ChooseShot(offer.option),
            .mount = std::string(engine::ToText(offer.option.customizablePartType))};
}

} // namespace menus
