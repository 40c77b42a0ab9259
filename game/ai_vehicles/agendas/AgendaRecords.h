#pragma once
// What agendas ask of a driver, and what the driver reports to them.

#include "engine/core/Enum.h"
#include "game/traffic/graph/WaypointIds.h"

#include <algorithm>

namespace ai_vehicles {

GAME_ENUM(AgendaEventKind, int, DestinationReached, StopCompleted, ReverseExitCompleted, RouteFailed)

struct AgendaEvent {
    AgendaEventKind Kind{};
    int WaypointId = traffic::noWaypoint; // the destination, the stop, or where it goes on after backing out
    bool TimedOut = false;                // ended by its longest time alone
};

// To stand at a waypoint until the dwell is over or somebody releases the vehicle.
struct StopRequest {
    int WaypointId = traffic::noWaypoint;
    float DwellSeconds = 0.0f; // at rest; 0 waits for the release
    float MaxHoldSeconds = 0.0f;

    static StopRequest UntilRelease(int waypointId, float maxHold) {
        return {.WaypointId = waypointId, .MaxHoldSeconds = maxHold > 0 ? maxHold : 60.0f};
    }
};

// To back out of a bay and drive on.
struct ReverseRequest {
    float Distance = 0.0f; // metres
    int ResumeWaypointId = traffic::noWaypoint;
    float MaxSeconds = 0.0f;

    static ReverseRequest Out(float distance, int resumeWaypoint, float maxSeconds) {
        return {std::max(distance, 0.5f), resumeWaypoint, maxSeconds > 0 ? maxSeconds : 15.0f};
    }
};

} // namespace ai_vehicles
