#pragma once
// SpeedLimitController: the speed limit where the bus is: that of its road, else that of the area. The table is the
// data asset "Ride/SpeedLimits", with a row for each kind of area.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/vehicle/BusEvents.h"

#include <vector>

namespace gameflow {

struct SpeedLimitData {
    vehicle::ZELAreaType _areaType = vehicle::ZELAreaType::None;
    int speedLimit = 50; // km/h
    RECORD(SpeedLimitData, _areaType, speedLimit)
};

class SpeedLimitTable : public engine::DataAsset {
    DATA_ASSET(SpeedLimitTable, DataAsset)

public:
    std::vector<SpeedLimitData> speedLimitDataArray;
    FIELDS(speedLimitDataArray)

    int GetLimit(vehicle::ZELAreaType area) const;

protected:
    void WhenLoaded() override; // refuses a table in which an area has no limit
};

class SpeedLimitController : public engine::Component {
    COMPONENT(SpeedLimitController, Component)

public:
    // 0 where the bus is on no road.
    void SetRoadLimit(int limit);
    int GetLimit() const { return _limit; }

private:
    void WhenEnabled();
    void WhenDisabled();
    void HandleAreaChanged(vehicle::ZELAreaType area);
    void Announce();

    vehicle::ZELAreaType currentAreaType = vehicle::ZELAreaType::BusStand;
    vehicle::ZELAreaType previousAreaType = vehicle::ZELAreaType::None; // around the stop that the bus is at
    int _roadLimit = 0;
    int _limit = 0;
};

} // namespace gameflow
