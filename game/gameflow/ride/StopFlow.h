#pragma once
// StopFlow: what happens when the bus stands at a stop: people board at the first stand and leave at the last one. A
// destination without a stand is reached where the bus halts.

#include "game/gameflow/ride/RideSystem.h"

#include <string>
#include <vector>

namespace vehicle {
class TimerController;
}

namespace gameflow {

GAME_ENUM(RouteLeg, int, None, ToSourceStand, ToRestStop, ToDestination, Completed)

class StopFlow : public RideSystem {
    COMPONENT(StopFlow, RideSystem)

public:
    // None up to the first stand.
    RouteLeg GetCurrentLeg() const { return _currentLeg; }
    // What the ride has come through, as it is reported.
    const std::vector<std::string>& GetCheckpoints() const { return _checkpoints; }
    // On the HUD; none without one.
    engine::Ref<vehicle::TimerController> GetTimer() const;
    int GetSecondsIntoRide() const;
    engine::Event<const std::string&> OnCheckpoint;
    engine::Event<> OnBoarded; // all who waited at the first stand are in
    engine::Event<> OnArrived; // and the first of them are seen on their way out

    // The ride is on the screen.
    void LeaveDepot();
    // All who got out on the way are back, or nobody will get out any more.
    void LeaveRestStop();
    void ReturnToRestStop(); // it was passed, and the driver goes there after all
    void LogRideCheckpoint(const std::string& type, int stopIndex = 0);
    // From now on the box notices the bus.
    void OpenStops();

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
    void OnInitialEngineStart();
    void OnBusParkedOrExit(bool isParked);
    void OnAllPassengersBoardedFromBusStop();
    void SetOut();
    void OnPassengersDroppedAtLastStop();
    void HandlePraised() { _isPraised = true; }
    engine::Routine EndRide();
    void AdvanceToLeg(RouteLeg leg);
    void KeepFromNowOn();
    void HaltAtMarker();

    RouteLeg _currentLeg = RouteLeg::None;
    bool _isParkedForBoarding = false;
    bool _isPraised = false; // at the last stand
    std::vector<std::string> _checkpoints;
    float _secondsBefore = 0.0f; // that the ride had taken when it was left
};

} // namespace gameflow
