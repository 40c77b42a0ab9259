#include "game/facilities/buses/FacilityBayService.h"

#include "engine/assets/Resources.h"
#include "game/foundation/helpers/RuntimePlayerData.h"

#include <algorithm>

namespace facilities {

void FacilityBayService::Reserve(Bay bay) {
    if (bay && std::ranges::count(_reserved, bay) == 0) {
        _reserved.push_back(bay);
    }
}

std::vector<engine::Vector3> FacilityBayService::CollectReservedPositions() {
    std::erase(_reserved, nullptr); // gone with their tile
    std::vector<engine::Vector3> places;
    for (const Bay& bay : _reserved) {
        places.push_back(bay->GetPosition());
    }
    const auto player = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    if (player && player->HasPlayer()) {
        places.push_back(player->GetPlayer()->GetPosition());
    }
    return places;
}

} // namespace facilities
