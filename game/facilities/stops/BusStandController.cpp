#include "game/facilities/stops/BusStandController.h"

#include "game/facilities/stops/AIStopSlotHandler.h"
#include "game/facilities/stops/ParkedBuses.h"

#include <algorithm>

namespace facilities {

COMPONENT_CODE(BusStandController)

void BusStandController::WhenCreated() { _staticAIBuses = LoadParkedBuses(); }

void BusStandController::AddBusStand(engine::Ref<BusStandMapItem> stand) {
    if (!stand || std::ranges::count(_busStands, stand) > 0) {
        return;
    }
    _busStands.push_back(stand);
    stand->GetComponent<AIStopSlotHandler>()->SpawnBusAtStopPoints(_staticAIBuses);
    stand->OnPlayerBusParkedOrExitStop.Add(this, &BusStandController::RelayParked);
    stand->OnAllPassengersBoarded.Add(this, &BusStandController::RelayBoarded);
    stand->OnPassengersDroppedAtLastStop.Add(this, &BusStandController::RelayDropped);
}

} // namespace facilities
