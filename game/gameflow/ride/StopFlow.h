#pragma once
// StopFlow: what happens when the bus stands at a stop: people board at the first stand and leave at the last one. A
// destination without a stand is reached where the bus halts.

#include "game/gameflow/ride/RideSystem.h"

#include <string>
#include <vector>

namespace facilities {
class BusStandController;
class DepotController;
class StopPoint;
} // namespace facilities

namespace gameflow {

GAME_ENUM(RouteLeg, int, None, ToSourceStand, ToRestStop, ToDestination, Completed)

class StopFlow : public RideSystem {
    COMPONENT(StopFlow, RideSystem)

public:
    engine::Ref<facilities::BusStandController> _busStandController;
    engine::Ref<facilities::StopPoint> _busStopPointMarker; // the ride's one parking box
    engine::Ref<facilities::DepotController> _depotController;
    FIELDS(_busStandController, _busStopPointMarker, _depotController)

    // Tells the driver where to go now.
    void Lead(const std::string& messageId);

    // None up to the first stand.
    RouteLeg GetCurrentLeg() const { return _currentLeg; }
    // All who waited at the first stand are in, or there was none.
    bool IsSourceBoardingDone() const { return _currentLeg != RouteLeg::None; }
    // What the ride has come through, as it is reported.
    const std::vector<std::string>& GetCheckpoints() const { return _checkpoints; }
    int GetSecondsIntoRide() const;
    engine::Event<const std::string&> OnCheckpoint;

    // The ride is on the screen.
    void LeaveDepot();
    // The driver has started the engine for the first time.
    void OnInitialEngineStart();
    // All who got out on the way are back, or nobody will get out any more.
    void LeaveRestStop();
    void LogRideCheckpoint(const std::string& type);
    // From now on the box notices the bus.
    void OpenStops();
    // Opens and closes the barriers at the ends of the loaded tiles: only the route's own way is open, not before all
    // are in, and no way back to a tile that has gone.
    void RefreshRouteGates();

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void WatchGates(const world::RoadSetData& roads) const;
    void StartTimer();
    void OnBusParkedOrExit(bool isParked);
    void OnAllPassengersBoardedFromBusStop();
    void SetOut();
    void OnPassengersDroppedAtLastStop();
    engine::Routine EndRide();
    void AdvanceToLeg(RouteLeg leg);
    void HaltAtMarker();

    RouteLeg _currentLeg = RouteLeg::None;
    bool _isParkedForBoarding = false;
    std::string _currentTargetDestination; // the message that led the driver last
    std::vector<std::string> _checkpoints;
    float _secondsBefore = 0.0f; // that the ride had taken when it was left
};

} // namespace gameflow
