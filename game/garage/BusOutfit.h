#pragma once
// What each bus wears: the one answer for yard, ride, cards and pictures.
//
//   a model in the showroom          its factory paint, VehicleSO::livery, or GetCompanyLivery
//   lent                             that of its company, jobs::BusSkin
//   the player's own                 GetOutfit: the company's colours, pattern and names; colours that were bought for
//                                    this bus win over the company's, and a sticker over both
//
// TruckCustomizationsApplicator puts it on.

#include "game/garage/record/BusLook.h"
#include "game/world/builders/BusAssembly.h"

#include <optional>
#include <vector>

namespace garage {

struct BusOutfit {
    BusOutfit() = default;
    BusOutfit(world::BusLivery itsLivery) : livery(std::move(itsLivery)) {} // and parts as the model comes

    world::BusLivery livery;
    std::optional<world::SeatFabric> fabric;
    std::vector<CustomizationOption> parts;

    RECORD(BusOutfit, livery, fabric, parts)
    bool operator==(const BusOutfit&) const = default;
};

// As the player designed it; a standard one until he has.
world::BusLivery GetCompanyLivery();
bool HasDesignedBrand();

BusOutfit GetOutfit(const BusLook& bus);

} // namespace garage
