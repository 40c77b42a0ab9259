/*
 * Works out the speed limit where the bus is and raises OnSpeedLimitUpdate when it changes. New
 * areas and road limits both end in Announce, which prefers the road's limit to the table's row
 * for the area. The table is checked on loading, so an area without a limit is refused there and
 * doesn't turn up as 0 during a ride.
 */
#include "game/gameflow/score/SpeedLimitController.h"

#include "engine/assets/Resources.h"

#include <algorithm>
#include <stdexcept>

using vehicle::BusEvents;
using vehicle::ZELAreaType;

namespace gameflow {

DATA_ASSET_CODE(SpeedLimitTable)
COMPONENT_CODE(SpeedLimitController)

int SpeedLimitTable::GetLimit(ZELAreaType area) const {
    const auto row = std::ranges::find(speedLimitDataArray, area, &SpeedLimitData::_areaType);
    return row != speedLimitDataArray.end() ? row->speedLimit : 0;
}

void SpeedLimitTable::WhenLoaded() {
    for (const ZELAreaType area : engine::EnumValues<ZELAreaType>()) {
        if (area != ZELAreaType::None && GetLimit(area) <= 0) {
            throw std::invalid_argument("speedLimitDataArray: no limit for " + std::string(engine::ToText(area)));
        }
    }
}

static bool IsStop(ZELAreaType area) { return area == ZELAreaType::BusStand || area == ZELAreaType::RestStop; }

void SpeedLimitController::WhenEnabled() {
    BusEvents::OnAreaChanged.Add(this, &SpeedLimitController::HandleAreaChanged);
    Announce();
}

void SpeedLimitController::WhenDisabled() {
    BusEvents::OnAreaChanged.Remove(this, &SpeedLimitController::HandleAreaChanged);
}

// None says that a stop was left.
void SpeedLimitController::HandleAreaChanged(ZELAreaType area) {
    // Stops are not remembered as previousAreaType, so leaving one brings back the area around it.
    // If none was entered before, it is still None, and the stop's limit stays in force.
    if (area == ZELAreaType::None) {
        area = previousAreaType;
    } else if (!IsStop(area)) {
        previousAreaType = area;
    }
    if (area != ZELAreaType::None) {
        currentAreaType = area;
        Announce();
    }
}

void SpeedLimitController::SetRoadLimit(int limit) {
    _roadLimit = limit;
    Announce();
}

void SpeedLimitController::Announce() {
    const int limit = _roadLimit > 0
                          ? _roadLimit
                          : engine::Resources::Load<SpeedLimitTable>("Ride/SpeedLimits")->GetLimit(currentAreaType);
    // Stores the new limit while comparing it with the old: 50 after 50 raises nothing.
    if (limit != std::exchange(_limit, limit)) {
        BusEvents::OnSpeedLimitUpdate.Raise(limit);
    }
}

} // namespace gameflow
