#pragma once
// Who wears what: the one answer for yard, ride, cards and pictures.
//
//   a model in the showroom          its factory paint, VehicleSO::livery
//   lent                             that of its company, jobs::BusSkin
//   the player's own                 GetLivery: the company's colours, pattern and names; a colour that was bought for
//   this
//                                    bus wins over the company's

#include "game/garage/record/BusLook.h"
#include "game/world/builders/BusLivery.h"

namespace garage {

// As the player designed it; a standard one until he has.
world::BusLivery GetCompanyLivery();
bool HasDesignedBrand();

world::BusLivery GetLivery(const BusLook& bus);

} // namespace garage
