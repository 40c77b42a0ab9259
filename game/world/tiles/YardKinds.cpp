#include "game/world/tiles/YardKinds.h"

#include "engine/assets/Resources.h"
#include "game/world/tiles/TileTemplates.h"

namespace world {

// In the order of ForecourtKind.
static const YardKind kinds[] = {
    {.kind = ForecourtKind::BusStand, .waypoints = WaypointItemType::BusStop, .startsAs = ResourceID::BusStand_01},
    {.kind = ForecourtKind::RestStop, .waypoints = WaypointItemType::RestStop},
    {.kind = ForecourtKind::FuelStation,
     .waypoints = WaypointItemType::PetrolPump,
     .areBaysUsed = false,
     .roofLamps = 4.6f,
     .isLitBehind = true,
     .hasLorries = true},
    {.kind = ForecourtKind::Weighbridge, .hasLorries = true},
    {.kind = ForecourtKind::Depot,
     .waypoints = WaypointItemType::Depot,
     .building = {42, 14},
     .startsAs = ResourceID::Bus_Depot_1,
     .roofLamps = 0,
     .isLitBehind = true},
};
static_assert(std::size(kinds) == engine::memberCount<ForecourtKind>);

const YardKind& GetYardKind(ForecourtKind kind) { return kinds[static_cast<std::size_t>(kind)]; }

// Their colours are those of the places in content/Career/Places, paler on whole roofs.
static const YardLook looks[] = {
    {ResourceID::BusStand_01, ForecourtKind::BusStand, FactoryID::BusStand_01, 0xFFC9C6},
    {ResourceID::BusStand_02, ForecourtKind::BusStand, FactoryID::BusStand_02, 0xC2DFFF},
    {ResourceID::BusStand_03, ForecourtKind::BusStand, FactoryID::BusStand_03, 0xFFE7B8},
    {ResourceID::BusStand_04, ForecourtKind::BusStand, FactoryID::BusStand_04, 0xC4F0D6},
    {ResourceID::Bus_Depot_1, ForecourtKind::Depot, FactoryID::BusDepot_01, 0x8B5FBF},
    {ResourceID::Bus_Depot_2, ForecourtKind::Depot, FactoryID::BusDepot_02, 0xE07A1F},
    {ResourceID::Bus_Depot_3, ForecourtKind::Depot, FactoryID::BusDepot_03, 0x34406F},
};

const YardLook& ChooseYardLook(ForecourtKind kind, ResourceID wanted, std::uint32_t seed) {
    std::vector<const YardLook*> ofKind;
    for (const YardLook& look : looks) {
        if (look.kind == kind) {
            ofKind.push_back(&look);
            if (look.building == wanted) {
                return look;
            }
        }
    }
    return *ofKind.at(seed % ofKind.size());
}

engine::Token FitYards(ForecourtKind kind, YardFitter fit) {
    return engine::Resources::OnTemplateBuilt.Add([kind, fit](engine::SceneObject& root) {
        const engine::Ref<PlannedTile> tile = root.GetComponent<PlannedTile>();
        if (!tile) {
            return;
        }
        for (const PlannedForecourt& court : tile->plan->forecourts) {
            if (court.kind == kind) {
                fit(root, *tile->plan, court);
            }
        }
    });
}

} // namespace world
