#pragma once
// RideInfo: what the HUD tells of a ride, and doesn't see by itself. Whoever begins the ride fills it in.

#include "game/ui/Icons.h"

#include <string>
#include <vector>

namespace vehicle {

// Another company that waits for passengers at the same stand.
struct RivalInfo {
    std::string company;
    float rating = 0.0f; // stars
};

struct RideInfo {
    std::string source; // cities, as they are read
    std::string destination;
    float distance = 0.0f;                // metres, of the whole way
    std::vector<float> stops{0.0f, 1.0f}; // shares of it at which the bus halts
    float duration = 0.0f;                // seconds that the job allows; 0 is no limit
    int passengerCount = 0;               // at the first stand
    bool sellsSeats = true;               // on the way, too: else nobody needs to know which are free
    ui::Icon weather = ui::Icon::Sun;
    int temperature = 30; // °C
    std::vector<RivalInfo> rivals = {};
    int cash = 0; // that the player has
};

} // namespace vehicle
