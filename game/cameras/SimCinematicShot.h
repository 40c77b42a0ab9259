#pragma once
// SimCinematicShot: one way to film the moving bus, and how long it holds.

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/maths/Vector.h"

#include <string>

namespace cameras {

// Stands in the world, rides along, or goes round the bus.
GAME_ENUM(SimShotKind, int, Static, Tracking, Orbit)

struct SimCinematicShot {
    std::string Name = "Shot";
    SimShotKind Kind = SimShotKind::Static;
    float LeadSeconds = 3.0f;                // ahead of the bus at its speed
    engine::Vector2 LeadRange{12, 90};       // metres; of an orbit, its radius
    engine::Vector2 LateralRange{6, 14};     // metres to either side
    engine::Vector2 HeightRange{1.5f, 4.0f}; // metres above the road
    float FieldOfView = 45.0f;               // degrees from bottom to top; 0 takes the view's own
    float MinDuration = 4.0f;                // seconds
    float MaxDuration = 8.0f;
    engine::Vector2 SpeedRange{0, 100}; // m/s of the bus
    float Weight = 1.0f;

    bool SuitsSpeed(float speed) const { return speed >= SpeedRange.x && speed <= SpeedRange.y; }
    float PickDuration() const;

    RECORD(SimCinematicShot, Name, Kind, LeadSeconds, LeadRange, LateralRange, HeightRange, FieldOfView, MinDuration,
           MaxDuration, SpeedRange, Weight)
};

} // namespace cameras
