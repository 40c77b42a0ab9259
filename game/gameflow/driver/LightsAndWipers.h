#pragma once
// LightsAndWipers: switches the bus's indicators, headlamps and wipers. What the player has switched on stays so.

#include "engine/vehicle/VehicleLights.h"
#include "game/gameflow/driver/WhoIsBeside.h"

#include <functional>

namespace gameflow {

class LightsAndWipers {
public:
    LightsAndWipers(const OwnBus& bus, const PlaceBesideLane& place, const WhoIsBeside& beside)
        : _bus(bus), _place(place), _beside(beside) {}

    void Switch(); // each frame
    // To press the lever to that side: -1 left, 1 right.
    bool WantsToBlink(int side) const;
    void TakeOver() { _hasIndicated = true; } // or the player has, and left it on

    void BeginHandingOver() { _indicatorsThen = GetLights().GetIndicators(); }
    void LeaveToPlayer(); // but for the indicator, which goes off

private:
    // Of something that the player may have switched on already.
    struct Need {
        bool isThere = false;
        bool isMetHere = false; // and not by him
    };

    engine::VehicleLights& GetLights() const { return *_bus.GetObject().GetComponent<engine::VehicleLights>(); }
    bool LetsGoFirst() const;
    int FindSide() const;
    int FindSideOfRoad() const;
    void StopIndicating();
    static void Meet(Need& need, bool isThere, bool isMet, const std::function<void(bool)>& switchIt);
    void SwitchHeadlamps();
    void SwitchWipers();

    const OwnBus& _bus;
    const PlaceBesideLane& _place;
    const WhoIsBeside& _beside;
    int _side = 0; // to which it indicates
    bool _hasIndicated = false;
    engine::IndicatorState _indicatorsThen{}; // when the player took the wheel again
    Need _light;
    Need _wipers;
};

} // namespace gameflow
