#pragma once
// WaySearch: where the bus is to go, and the way there over the roads, lane by lane, and farther as tiles come.

#include "game/gameflow/driver/PlaceBesideLane.h"

#include <optional>

namespace gameflow {

class WaySearch {
public:
    WaySearch(RouteDriver& driver, const OwnBus& bus, PlaceBesideLane& place)
        : _driver(driver), _bus(bus), _place(place) {}

    // Somewhere else than the ride leads to; without a place it follows the ride again.
    void SetErrand(std::optional<engine::Vector3> place) { _errand = place; }

    // Each frame. True when the bus is led elsewhere from now on, and not only farther.
    bool Look();
    void KeepLane(); // the one in which the bus drives: its way begins anew there
    void Forget();   // the bus was put elsewhere
    void HandleRoadsChanged();

private:
    enum class Found {
        Nothing,
        GoesOn, // from where the way ended so far
        TurnsOff,
    };

    bool LeadTo(engine::Vector3 destination);
    Found FindWay(engine::Vector3 destination);

    RouteDriver& _driver;
    const OwnBus& _bus;
    PlaceBesideLane& _place;
    std::optional<engine::Vector3> _errand;
    engine::Vector3 _destination; // of the way that was found
    int _lastWaypoint = -1;       // the same; none when the next one begins at the bus
    bool _isWayClosed = false;
    double _nextSearch = 0.0; // game time
};

} // namespace gameflow
