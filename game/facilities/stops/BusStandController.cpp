#include "game/facilities/stops/BusStandController.h"

#include <algorithm>

namespace facilities {

COMPONENT_CODE(BusStandController)

void BusStandController::AddBusStand(engine::Ref<BusStandMapItem> stand) {
    if (!stand || std::ranges::count(_busStands, stand) > 0) {
        return;
    }
    _busStands.push_back(stand);
    stand->OnPlayerBusParkedOrExitStop.Add(this, &BusStandController::RelayParked);
    stand->OnAllPassengersBoarded.Add(this, &BusStandController::RelayBoarded);
    stand->OnPassengersDroppedAtLastStop.Add(this, &BusStandController::RelayDropped);
}

} // namespace facilities
