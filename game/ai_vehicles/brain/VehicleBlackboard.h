#pragma once
// VehicleBlackboard: the memory that all tasks of a driver share, one record a topic.

#include "game/ai_vehicles/senses/Perception.h"
#include "game/traffic/graph/RuntimeWaypoint.h"
#include "game/vehicle/driving/VehicleCommandArbiter.h"

#include <map>
#include <string>
#include <vector>

namespace traffic {
class IntersectionCoordinator;
class UncontrolledIntersection;
} // namespace traffic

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
    engine::Vector3 Velocity = {};
    int Gear = 0;
    float BumperAhead = 0.0f; // metres from the front axle to the nose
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

// What the driver asks of his wheels. To steer elsewhere, change `Target` and `Next` after Cruise.
struct WishState {
    engine::Vector3 Target = {}; // where to steer
    engine::Vector3 Next = {};   // and then
    float DesiredSpeed = 0.0f;
    float BaseCruiseSpeed = 0.0f; // before anybody was in the way
    float SpeedLimitCapMS = engine::infinity;
    bool CutInHorn = false;  // somebody cuts in right before it
    const char* Reason = ""; // why it brakes or stands; empty when it is free

    void Reset() { *this = {.Reason = Reason}; } // still told of one that has vanished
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
    bool IsBusy = false; // with one of the longer manoeuvres

    void Reset() { *this = {.KeepsLane = KeepsLane}; }
    void DisarmLaneStep() {
        RouteLaneSide = LaneSide::Unknown;
        RouteIndicateUntil = 0.0;
    }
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
    engine::Ref<traffic::UncontrolledIntersection> Contesting = {};
    engine::Ref<traffic::IntersectionCoordinator> CurrentBox = {}; // the middle of the junction that it is in

    bool StopAhead = false;    // in the last tick
    bool StopThisTick = false; // as `Apply` has seen it
    bool BlocksPass = false;   // a light or a crossing lies where it would pass its lead,
    bool PassBlocked = false;  // or the lead waits in a queue

    // On a road with one lane for each way
    bool AsksForTurn = false;
    bool HasTurn = false;

    void Reset() { *this = {}; }
};

// Its place in or beside the lane.
struct PlaceState {
    float EaseOffset = 0.0f; // metres from the lane's middle,
    LaneSide EaseSide = LaneSide::Unknown;
    bool KeepOnlyEase = false; // and only to keep to the side
    LaneSide GiveWaySide = LaneSide::Unknown;
    bool StaticBlocking = false; // a fixed thing is in the way
    float StaticShift = 0.0f;    // metres to the right, round a fixed thing
    ColliderId OffPathColliderId = {};

    void Reset() { *this = {}; }
};

// Getting past somebody, whichever way.
struct PassState {
    double Deadline = 0.0;
    double RetryAfter = 0.0;
    double FailedUntil = 0.0;
    double PullOutUntil = 0.0;
    float TriggerLatched = 0.0f; // metres to the lead at which it was wanted
    engine::Ref<engine::Body> LastLeadBody = {};
    float LastLeadHalfWidth = 0.0f;

    void Reset() { *this = {}; }
};

// Past somebody by a change of lane.
struct GraphPassState {
    LaneSide Side = LaneSide::Unknown; // on which it passes the lead
    engine::Ref<engine::Body> LeadBody = {};
    float LeadHalfLen = 0.0f;
    float LeadHalfWidth = 0.0f;
    double CommitTime = 0.0;
    engine::Vector3 CommitPos = {};
    engine::Vector3 LanePoint = {};
    engine::Vector3 Axis = engine::Vector3::Forward();

    void Reset() { *this = {}; }
};

// Past somebody without a lane to change into.
struct FreePassState {
    bool Pending = false; // it signals
    bool Overtaking = false;
    bool Aborted = false;
    bool Squeezing = false;
    bool FromRest = false;
    LaneSide Side = LaneSide::Unknown;
    float Offset = 3.5f;        // metres from the lane's middle
    float SqueezeMargin = 0.0f; // metres that it leaves beside itself this time
    VehicleId LeadId = {};
    ColliderId LeadCollider = {};
    engine::Ref<engine::Body> LeadBody = {};
    float LeadHalfLen = 0.0f;
    float LeadHalfWidth = 0.0f;
    bool LeadStationary = false;

    void Reset() { *this = {}; }
};

// How long it has been held up.
struct HeldState {
    bool ParkedBehindLead = false;
    float StillBlockedTime = 0.0f;
    float IdleLeadTime = 0.0f; // behind one who isn't held up himself
    float SlowLeadTime = 0.0f;
    float WedgedTime = 0.0f; // behind one whom it can't steer round

    void Reset() { *this = {}; }
};

// Closed lanes.
struct ClosureState {
    int Goal = noWaypoint; // behind the closure
    double MandatoryHopHeldSince = -1.0;
    std::string PassStatus = "-";
    bool SlowActive = false;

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
    void ClearHold() {
        HoldActive = ReleaseRequested = false;
        HoldWaypoint = noWaypoint;
        HeldTime = AtRestTime = 0.0f;
    }
    void ClearReverse() {
        ReverseActive = ReverseBackingStarted = false;
        ResumeWaypoint = noWaypoint;
        ReverseDeadline = 0.0;
    }
};

class VehicleBlackboard {
public:
    // Written anew in each tick.
    float TickDelta = 0.02f; // seconds since the last one
    VehicleState Vehicle;
    PerceptionState Perception;
    SituationState Situation;
    WishState Wishes;
    vehicle::VehicleCommandArbiter Arbiter; // all wishes for a lower speed or a stop

    RouteState Route;
    PlaceState Place;
    ManeuverState Maneuver;
    PassState Pass;
    GraphPassState GraphPass;
    FreePassState FreePass;
    HeldState Held;
    ClosureState Closure;
    RecoveryState Recovery;
    TrafficControlState Control;
    AgendaState Agenda;

    // The vehicle begins another life: all but `KeepsLane` and what each tick writes.
    void ResetForSpawn();
};

} // namespace ai_vehicles
