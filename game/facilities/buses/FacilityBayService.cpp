/*
 * Keeps one list for the whole game of bays held for the player, each with the traffic's berth it
 * blocks. Stops ask it before they offer a berth, both by the place itself and by where buses
 * stand.
 */
#include "game/facilities/buses/FacilityBayService.h"

#include "engine/assets/Resources.h"
#include "game/foundation/helpers/RuntimePlayerData.h"

#include <algorithm>

namespace facilities {

bool FacilityBayService::IsReserved(const Bay& place) {
    return place &&
           std::ranges::any_of(_reserved, [&](const Kept& kept) { return kept.bay == place || kept.berth == place; });
}

bool FacilityBayService::TryReserve(Bay bay, Bay aiBerth) {
    if (!bay || IsReserved(bay)) {
        return false;
    }
    _reserved.push_back({bay, IsReserved(aiBerth) ? Bay() : aiBerth});
    return true;
}

void FacilityBayService::Release(Bay bay) {
    // Listeners hear of it only if the bay was really kept, so a second release is silent.
    if (bay && std::erase_if(_reserved, [&](const Kept& kept) { return kept.bay == bay; }) > 0) {
        BayReleased.Raise(bay);
    }
}

std::vector<engine::Vector3> FacilityBayService::CollectReservedPositions() {
    // Must come before the loop, which asks each bay for its position.
    std::erase_if(_reserved, [](const Kept& kept) { return !kept.bay; }); // gone with their tile
    std::vector<engine::Vector3> places;
    for (const Kept& kept : _reserved) {
        places.push_back(kept.bay->GetPosition());
    }
    const auto player = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    if (player && player->HasPlayer()) {
        places.push_back(player->GetPlayer()->GetPosition());
    }
    return places;
}

} // namespace facilities
