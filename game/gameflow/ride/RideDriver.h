#pragma once
// RideDriver: drives the bus of a ride where its driver is to go, lane by lane, and farther as tiles come: while the
// player watches it, and for tests, pictures and measurements. It keeps to the speed limits, indicates turns, waits
// behind others and at red lights, lets in whose lane ends, looks beside itself before it changes lanes, overtakes who
// is slower, waits before hairpins until another bus is out of them, gets round what stands in its lane, with its
// indicator, and backs off from what it touches. Its headlamps shine when those of others do, and its wipers run in the
// rain.
//
//   RideDriver& driver = RideDriver::TakeWheel();
//   driver.SetResting(true);                     // until people are in
//
// The thinking is done by its parts, which stand below.

#include "game/gameflow/driver/GettingOut.h"
#include "game/gameflow/driver/GettingRound.h"
#include "game/gameflow/driver/HaltBesideLane.h"
#include "game/gameflow/driver/HandingOver.h"
#include "game/gameflow/driver/LightsAndWipers.h"
#include "game/gameflow/driver/LinesAhead.h"
#include "game/gameflow/driver/Overtaking.h"
#include "game/gameflow/driver/OwnBus.h"
#include "game/gameflow/driver/PlaceBesideLane.h"
#include "game/gameflow/driver/RoadBeside.h"
#include "game/gameflow/driver/WaySearch.h"
#include "game/gameflow/driver/WhoComesFirst.h"
#include "game/gameflow/driver/WhoIsAhead.h"
#include "game/gameflow/driver/WhoIsBeside.h"

#include <optional>
#include <string>
#include <string_view>

namespace gameflow {

class RideDriver : public RouteDriver {
    COMPONENT(RideDriver, RouteDriver)

public:
    std::string DescribeWay() const;                            // what it has before it
    std::string_view GetObstacle() const { return _clear.end; } // what it has to wait for next: "a red light"

    // Of the ride's bus; throws without one.
    static RideDriver& TakeWheel();
    // To the player, with the indicator off, as soon as he can have it: see HandingOver.
    void GiveBack();
    bool HasWheel() const { return _bus.HasWheel(); }
    // Somebody is so close before its nose that one doesn't see him from behind it.
    bool HidesLead() const { return _ahead.IsLeadHidden(); }

    // What the player himself does with wheel and pedals.
    engine::VehicleInputValues AskPlayer() const { return _handingOver.AskPlayer(); }

    static engine::SceneObject& GetBus(); // of the ride; throws without one

    // Drives somewhere else than the ride leads to; without a place it follows the ride again.
    void SetErrand(std::optional<engine::Vector3> place) { _way.SetErrand(place); }

    // Beside its lane, as at a shelter; without a place it drives on. False when it is too late to do so gently.
    bool HaltAt(std::optional<engine::Vector3> place) { return _halt.SetPlace(place); }
    bool HasHalted() const { return _halt.HasHalted(); } // there

    // Feet off the pedals.
    void SetResting(bool isResting) { _bus.SetResting(isResting); }

    float GetThrottle() override;
    float GetBrake() override;
    int GetShiftInto() override { return HasWheel() ? RouteDriver::GetShiftInto() : noGear; }
    bool GetEngineStartStop() override { return HasWheel() && RouteDriver::GetEngineStartStop(); }
    bool GetLeftBlinker() override { return HasWheel() && _lights.WantsToBlink(-1); }
    bool GetRightBlinker() override { return HasWheel() && _lights.WantsToBlink(1); }

protected:
    engine::Vector3 GetLane(float distance) const override { return _place.GetPlace(distance); }
    float GetNextHalt() const override { return std::min(RouteDriver::GetNextHalt(), _clear.until); }
    void HoldWheel() override;
    void WhenWedged() override { _gettingOut.LookForWay(); }
    bool IsFreeBehind() const override { return _gettingOut.IsFreeBehind(); }

private:
    struct ClearWay {
        float until = engine::infinity; // metres along the way
        std::string_view end = "nothing";
    };

    void EachFrame();
    void GetPastOthers();
    ClearWay FindClearWay() const;
    void KeepToSpeedLimit();
    bool IsAstray() const;

    void BeginAnew(); // the bus was put elsewhere
    void LetGo();
    void TakeGears(bool isTaken) const;
    void HandleRoadsChanged() { _way.HandleRoadsChanged(); }

    // --- Its parts: each knows only those above it ---

    OwnBus _bus{*this};                        // where the bus is, and who holds its wheel
    PlaceBesideLane _place{_bus};              // how far beside its lane it drives
    WaySearch _way{*this, _bus, _place};       // where it is led
    LinesAhead _lines{*this, _bus};            // red lights, zebras and booms
    WhoIsAhead _ahead{_bus, _place, _lines};   // before its bumper
    WhoIsBeside _beside{_bus, _place, _ahead}; // whom it would touch
    WhoComesFirst _turns{_bus, _place};        // where lanes end, and in hairpins
    RoadBeside _road{_bus, _place};            // and other lanes
    HaltBesideLane _halt{_bus, _place};        // on the way
    GettingRound _gettingRound{_bus, _place, _lines, _ahead, _beside, _road, _halt};
    Overtaking _overtaking{_bus, _place, _way, _lines, _ahead, _beside, _road, _halt};
    GettingOut _gettingOut{*this, _bus, _place, _lines, _ahead}; // away from what it touches
    LightsAndWipers _lights{_bus, _place, _beside};
    HandingOver _handingOver{*this, _bus, _place}; // to the player

    ClearWay _clear;
    double _tookWheelAt = -engine::infinity; // game time
};

} // namespace gameflow
