#pragma once
// LookPhoto: the photograph on the card of what a bus could wear: of the very bus with it, from where one sees it best.

#include "game/garage/customization/LookShop.h"
#include "game/menus/garage/BusPhoto.h"

namespace menus {

BusPhoto GetLookPhoto(const world::BusDesign& design, const garage::LookShop& shop, const garage::LookOffer& offer);

} // namespace menus
