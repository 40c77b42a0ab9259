#pragma once
// LookPhoto: photographs on cards.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/garage/BusPhoto.h"

namespace menus {

// One of the player's own buses, as the hall shows it.
BusPhoto GetOwnPhoto(const garage::GarageSaveItem& bus, const garage::VehicleSO& model);
// Of what a bus could wear: the very bus with it, from where one sees it best.
BusPhoto GetLookPhoto(const world::BusDesign& design, const garage::LookShop& shop, const garage::LookOffer& offer);
// The same on any bus that wears nothing else.
BusPhoto GetPartPhoto(const world::BusDesign& design, garage::CustomizationZoneType zone,
                      const garage::CustomizationOption& part);

} // namespace menus
