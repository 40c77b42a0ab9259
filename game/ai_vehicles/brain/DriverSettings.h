#pragma once
// DriverSettings: how one driver drives. Whoever tunes the traffic looks here. The first two blocks are written over
// for each vehicle, and say where their values stand.
//
// Lengths are metres, speeds m/s unless the name says otherwise, times seconds.

#include "engine/maths/Maths.h"
#include "game/ai_vehicles/Ids.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

namespace ai_vehicles {

struct DriverSettings {
    // --- From the vehicle's template: their values stand in BehaviourTreeVehicleBrain.h ---
    traffic::WaypointType WaypointType{};
    int defaultBlockedMask{}; // tags of waypoints that are closed to this vehicle
    int allowedMask{};        // tags that a route laid down for it keeps to; 0 asks for none
    int MinPathLength{};      // waypoints of a random walk
    int MaxPathLength{};
    float NearestSearchDistance{}; // within which it looks for a road
    float CruiseSpeedKMH{};        // 0 is the vehicle's own top speed
    float ArriveDistance{};        // within which a waypoint counts as reached
    bool ObeySpeedLimits{};
    float JamResolveTime{}; // without progress before it does something
    float JamReverseTime{};
    float PlayerStalledSpeed{}; // below this the player counts as standing
    float StopGap{};            // behind a lead or anything else
    float PedestrianGapFactor{};
    int ControlLookahead{}; // waypoints that it looks at, however near
    float ControlStopGap{};
    float TurnSignalAngle{}; // degrees
    float TurnSignalDistance{};
    float HornBlockedTime{}; // held up before it hoots
    float HornDuration{};
    traffic::LaneSide OvertakeSide{};
    traffic::LaneSide KeepSide{};
    bool UseRoadWidth{};
    float LaneChangeCooldown{};
    float OvertakeLaneOffset{}; // sideways, for a pass and to give way
    float GiveWayReturnDelay{};
    float OvertakeSpeedRatio{}; // of its wish: a lead slower than that is worth it
    float OvertakeTriggerDistance{};
    float OvertakeClearDistance{};
    float PullOutTime{};
    float PullOutMinGap{};
    float PassAbortTime{};
    float PassRetryDelay{};

    // --- From the driver's profile: their values stand in content/Drivers ---
    // Profiles also have their own StopGap, OvertakeSpeedRatio, LaneChangeCooldown, JamResolveTime and HornBlockedTime.
    // Whoever has none drives by what stands here.
    float DesiredSpeedRatio = 1.0f;
    float EmergencyBrakeDistance = 2.0f;
    float MinRearTTC = 3.0f;
    bool AllowFreeOvertake = true; // where there is no lane to change into
    bool AllowFreePassWithDestination = false;

    // --- Speed ---
    float SpeedLimitScale = 1.0f;
    float SpeedLimitAverageWindow = 40.0f;
    float CruiseCapMS = engine::infinity; // set by whoever has put the vehicle on the road

    // --- Following ---
    float EmergencyTTC = 1.0f; // to the impact; below it full brakes
    float LeadStationarySpeed = 0.3f;

    // --- Stuck ---
    float JamReverseSpeedKMH = 8.0f;
    float JamBlockAheadDistance = 5.0f;
    float ReverseYieldHold = 1.5f; // stands still after backing up
    float ProgressDistance = 0.6f;
    float RefreshHold = 1.5f; // after it has chosen another target
    float HopelessRadius = 5.0f;
    float HopelessDespawnTime = 10.0f; // 0 never gives up
    float DeadlockYieldGrace = 6.0f;   // until two who face each other swap roles
    float WedgeGiveUpTime = 5.0f;      // behind a lead that it can't steer round, before it backs up

    // --- Junctions ---
    float ControlWaitSlack = 2.0f;
    float IntersectionLookahead = 12.0f;
    float GiveWayDeadlockTime = 8.0f; // unused right of way expires, to avoid deadlock
    float GiveWayArriveDistance = 7.0f;

    // --- Indicators and horn ---
    float HornCooldown = 10.0f;
    float HornMaxHold = 1.0f;

    // --- When the player hoots ---
    float HornBoostRatio = 1.25f; // faster where there is no room to give way
    float HornBoostClearAhead = 25.0f;

    // --- Place in the lane ---
    float KeepSideFraction = 0.5f;
    float MaxKeepSideOffset = 1.6f;
    float MeetingBoostDistance = 40.0f;
    float MeetingMargin = 0.4f;
    float LaneChangeEaseTime = 1.5f;
    float SideNudgeRange = 1.2f; // what is closer beside it pushes it away
    float SideNudgeMax = 1.2f;

    // --- Getting past somebody ---
    float FreePassStopClearance = 40.0f;
    VehicleId PassTargetVehicleId{}; // the vehicle that it is to overtake
    float PassTargetSpeedRatio = 1.05f;
    float PassLateralMargin = 0.4f;
    float DefaultLeadHalfWidth = 1.0f;
    float PedestrianHalfWidth = 0.45f;
    float PassCreepGap = 0.5f;
    float PassCreepBubble = 0.3f;
    float PassPastClearance = 3.0f;
    float PullOutMinGapAtRest = 0.5f;
    float LeadMovedDistance = 1.0f;
    float PassSideBiasLateral = 0.9f;
    float PassCloseAim = 2.5f;
    float PassTriggerMax = 25.0f;
    float EarlyLaneChangeDistance = 60.0f;
    float LaneAnchorLeadTime = 2.0f; // to the first waypoint of the new lane
    float PassDecisionSeconds = 4.0f;
    int OvertakePassWaypoints = 6; // searched for a lane beside
    float LaneChangeIndicateTime = 0.8f;
    int LaneStepArmLookahead = 3;
    float MergeBackClearance = 12.0f;
    float MergeBackHoldSeconds = 6.0f;
    float PassTicketTime = 5.0f;
    float RearCheckDistance = 30.0f;
    float OncomingCheckDistance = 35.0f;
    float FreePassAimDistance = 12.0f;
    float PassProgressSpeed = 3.0f;
    float FreePassLaneConnectionScan = 40.0f;
    float OncomingMaxDistance = 120.0f;
    float AssumedOncomingSpeed = 14.0f;
    float HeldOvertakeSpeedRatio = 0.85f;
    float PassHeldSeconds = 2.0f;
    float PassRefusalRetry = 0.75f;
    float SqueezeWaitTime = 1.5f;
    float SqueezeMargin = 0.3f;

    // --- Who cuts in ---
    float CutInHorizon = 1.5f;
    float CutInLateralSpeed = 0.25f;
    float CutInKeepGap = 1.0f;

    // --- Closed lanes ---
    float ClosureScanAhead = 120.0f;
    float ClosureClearance = 20.0f; // open road needed behind one
    float ClosureGiveUpTime = 30.0f;
    float ClosureRetryDelay = 5.0f;
    float ClosureSpeedKmh = 30.0f;
    float ClosureBesideSpeedKmh = 45.0f;
    float ClosureSlowDecel = 3.0f; // m/s²
    float ClosureSlowScan = 100.0f;
};

} // namespace ai_vehicles
