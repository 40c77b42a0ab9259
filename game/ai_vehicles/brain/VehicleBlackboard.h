#pragma once
// VehicleBlackboard: the memory that all tasks of a driver share, one record a topic.

#include "game/ai_vehicles/senses/Perception.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

#include <map>
#include <vector>

namespace ai_vehicles {

using traffic::LaneSide;
using traffic::noWaypoint;

// Why a vehicle doesn't get on.
GAME_ENUM(StuckCause, int, None, ForwardBlocked, ClearButStuck, OffRoute, Deadlock, StaticObstacle)
// What it does about it.
GAME_ENUM(RecoveryStage, int, None, RefreshTarget, Reverse)

// Times are seconds on the game's clock.

struct VehicleState {
    engine::Vector3 Position = {}; // of the front axle
    engine::Vector3 Forward = {};
    float Speed = 0.0f; // m/s
    int Gear = 0;
};

struct PerceptionState {
    VehiclePerception Snapshot;
};

// What the lead ahead means for the driver.
struct SituationState {
    bool LeadIsVehicleLike = false;
    float LeadSpeed = 0.0f;    // m/s along the own way; infinite without a lead
    float BlockerSpeed = 0.0f; // m/s whichever way
    bool LeadIsStationary = false;
    float FrontTimeToCollision = 0.0f; // seconds
    bool EmergencyImminent = false;
};

struct RouteState {
    std::vector<int> Waypoints;
    int Index = 0; // of the waypoint that it heads for
    bool Complete = false;
    int Destination = noWaypoint;
    bool ArrivalAnnounced = false;
    std::map<int, LaneSide> LaneSteps; // waypoints that are reached by a lane change, and to which side
    bool AllowLaneChanges = false;

    void Reset() { *this = {}; }
};

struct ManeuverState {
    static constexpr double never = -999.0;

    bool Overtaking = false; // has changed lane to get past somebody
    bool LaneChanged = false;
    double LastLaneChangeTime = never;
    bool KeepsLane = true; // drawn for each spawn: such a driver stays in the kerb lane
    LaneSide PendingSide = LaneSide::Unknown;
    double IndicateUntil = 0.0;
    LaneSide RouteLaneSide = LaneSide::Unknown; // of the route's next lane step
    double RouteIndicateUntil = 0.0;

    void Reset() { *this = {.KeepsLane = KeepsLane}; }
};

struct RecoveryState {
    bool Reversing = false;
    double ReverseUntil = 0.0;
    bool ReverseRequested = false; // in this tick
    bool StopIsControl = false;    // stands because it has to, not because it is stuck
    bool EmergencyBrake = false;
    float BlockedTimer = 0.0f; // seconds
    bool WantsMove = false;
    engine::Vector3 LastProgressPos = {};
    float NoProgressTime = 0.0f; // seconds
    StuckCause Cause = StuckCause::None;
    RecoveryStage Stage = RecoveryStage::None;
    double RefreshUntil = 0.0;
    double YieldHoldUntil = 0.0;
    engine::Vector3 HopelessAnchor = {};
    bool HopelessAnchorSet = false;
    float HopelessTime = 0.0f; // seconds

    void Reset() { *this = {}; }
};

struct TrafficControlState {
    int GiveWayHoldWaypoint = noWaypoint; // where it waits for others
    double ArrivalTime = 0.0;
    bool ArrivedAtEntry = false;
    engine::Vector3 MovementEntry = {}; // of its way through the junction
    engine::Vector3 MovementExit = {};
    bool HasMovementEntry = false;

    void Reset() { *this = {}; }
};

// Stops and exits in reverse that somebody else has asked for.
struct AgendaState {
    bool HoldActive = false;
    int HoldWaypoint = noWaypoint;
    engine::Vector3 HoldPos = {};
    float DwellSeconds = 0.0f;
    float MaxHoldSeconds = 0.0f;
    float HeldTime = 0.0f;
    float AtRestTime = 0.0f;
    bool ReleaseRequested = false;
    double PullsOutUntil = 0.0; // from the edge of the road, after a stop
    bool DespawnRequested = false;
    bool ReverseActive = false;
    bool ReverseBackingStarted = false;
    engine::Vector3 ReverseStartPos = {};
    float ReverseDistance = 0.0f; // metres
    int ResumeWaypoint = noWaypoint;
    double ReverseDeadline = 0.0;

    void Reset() { *this = {}; }
};

class VehicleBlackboard {
public:
    // Written anew in each tick.
    VehicleState Vehicle;
    PerceptionState Perception;
    SituationState Situation;

    RouteState Route;
    ManeuverState Maneuver;
    RecoveryState Recovery;
    TrafficControlState Control;
    AgendaState Agenda;

    // The vehicle begins another life: all but `KeepsLane` and what each tick writes.
    void ResetForSpawn();
};

} // namespace ai_vehicles
