#pragma once
// StreetRoads: the two roads of the scene, and what stands where along them.

#include "game/world/builders/RoadBuilder.h"

#include <array>

namespace street {

struct StreetRoads {
    // 1.3 km from fields through the town and out again, over a gentle hill.
    world::Road main;
    // Leaves the main road to the left.
    world::Road side;

    // Metres along the main road.
    static constexpr float townStart = 400.0f; // with kerbs and pavements
    static constexpr float townEnd = 930.0f;
    static constexpr float crossing = 640.0f; // with signals
    static constexpr float junction = 690.0f; // middle of the side street
    static constexpr float busStop = 560.0f;  // on the left
    static constexpr float temple = 800.0f;   // on the right
    static constexpr float start = 250.0f;    // where the ride begins

    // 0 in the fields, 1 among the shops.
    static float GetDensity(float distance);

    static StreetRoads Make();

    // What a ride follows, and where it halts, in metres along it: at the bus stop, and at the end.
    static const world::RoadCurve& GetCourse();
    static std::array<float, 2> GetHalts();
};

} // namespace street
