#pragma once
// RideClock: the hour of the ride. It runs with the way: an hour passes every 60 km, also while the bus stands, though
// slowly. A hold lets it run on for some time at most:
//
//   GetRide().clock->BeginClockHold(ClockHold::Pump, 0.0f);
//   ...
//   GetRide().clock->EndClockHold(ClockHold::Pump);
//
// Whatever holds it costs the driver none of the time that his job allows, and makes him neither hungry nor tired, nor
// does standing where he may open his door: only driving does.

#include "game/gameflow/ride/RideSystem.h"

#include <map>

namespace engine {
class VehicleController;
}

namespace gameflow {

GAME_ENUM(ClockHold, int, Engine, Stop, Pump, Wash, Repair, Toll, Queue, Rest)

class RideClock : public RideSystem {
    COMPONENT(RideClock, RideSystem)

public:
    float _jobKmPerGameHour = 60.0f;
    float _idleClockSpeedKmh = 8.0f;            // at which the clock runs for a bus that stands
    static constexpr float longestStand = 1.0f; // hours, at a stop and before the first start
    FIELDS(_jobKmPerGameHour, _idleClockSpeedKmh)

    // The route is known. From now on the way drives the clock, and not the time; it stands until the engine runs.
    void Begin();

    // Another one for the same reason changes nothing.
    void BeginClockHold(ClockHold reason, float hours);
    void EndClockHold(ClockHold reason) { _clockHolds.erase(reason); }
    bool IsHeld() const { return !_clockHolds.empty(); }
    bool CostsNothing() const; // held, or the bus stands where its door may open

    float GetHour() const; // 0..24
    float GetHoursPerMetre() const;

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void HandleParked(bool isParked);
    void Advance(const engine::VehicleController& bus);
    void FollowHolders();
    void FollowQueue();

    std::map<ClockHold, double> _clockHolds; // how far `_hoursPassed` may come
    double _hoursPassed = 0.0;               // since the ride began
    bool _hasBegun = false;
};

} // namespace gameflow
