#include "game/menus/garage/LookPhoto.h"

#include "game/garage/catalogue/TruckTypeIconInfo.h"

using garage::CustomizablePartType;
using garage::CustomizationZoneType;

namespace menus {

static BusShot ChooseShot(CustomizationZoneType zone, CustomizablePartType part) {
    switch (zone) {
    case CustomizationZoneType::Wheel:
        return BusShot::Wheel;
    case CustomizationZoneType::Trims:
        return BusShot::Inside;
    case CustomizationZoneType::Props:
        return BusShot::Cabin;
    case CustomizationZoneType::Body:
        return part == CustomizablePartType::Front_Top_Carrier ? BusShot::Roof : BusShot::Front;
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
            .shot = ChooseShot(offer.option.customizationZoneType, offer.option.customizablePartType),
            .mount = std::string(engine::ToText(offer.option.customizablePartType))};
}

BusPhoto GetPartPhoto(const world::BusDesign& design, CustomizationZoneType zone,
                      const garage::CustomizationOption& part) {
    BusPhoto photo{.design = design,
                   .outfit = garage::GetCompanyLivery(),
                   .shot = ChooseShot(zone, part.customizablePartType),
                   .mount = std::string(engine::ToText(part.customizablePartType))};
    photo.outfit.parts = {part};
    return photo;
}

} // namespace menus
