#pragma once
// YardKinds: a row for each kind of yard, with all in which it differs from the others but what is built there.
//
//   GetYardKind(court.kind).building                    // 20 x 8 m
//   FitYards(ForecourtKind::FuelStation, &AddWorkshop); // at each of them, on all tiles

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/world/ids/MapItemTypes.h"
#include "game/world/tiles/TilePlan.h"

#include <array>
#include <optional>

namespace world {

struct YardKind {
    ForecourtKind kind = ForecourtKind::BusStand;
    std::optional<WaypointItemType> waypoints = {}; // of its WaypointItem; none is without one
    std::array<int, 2> building{20, 8};             // width and depth of what stands behind it, in whole metres
    std::optional<ResourceID> startsAs = {};        // the building for which rides look when they begin or end there
    bool areBaysUsed = true;                        // else vehicles halt between them, at pumps
    float roofLamps = 3.6f;                         // metres above the platform; 0 without a roof
    bool isLitBehind = false;                       // has a lamp before the building
    bool hasLorries = false;                        // some rest on the earth beside it
};

const YardKind& GetYardKind(ForecourtKind kind);

// Jobs name a stand or depot by the building that it is.
struct YardLook {
    ResourceID building = ResourceID::BusStand_01;
    ForecourtKind kind = ForecourtKind::BusStand;
    FactoryID place = FactoryID::BusStand_01; // as jobs call it
    std::uint32_t paint = 0xFFFFFF;           // of the roof over the platform, or of the board on the hall
};
// `wanted` if it is of this kind; else any that stays the same for the same `seed`.
const YardLook& ChooseYardLook(ForecourtKind kind, ResourceID wanted, std::uint32_t seed);

// Lets `fit` add what belongs to each yard of this kind, on all templates of tiles that are built from now on.
using YardFitter = void (*)(engine::SceneObject& tile, const TilePlan& plan, const PlannedForecourt& court);
engine::Token FitYards(ForecourtKind kind, YardFitter fit);

} // namespace world
