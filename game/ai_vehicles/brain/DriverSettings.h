#pragma once
// DriverSettings: how one driver drives. The brain fills them from the vehicle's template and the driver's temperament;
// whoever tunes the traffic looks here.
//
// Lengths are metres, speeds m/s unless the name says otherwise, times seconds.

#include "engine/maths/Maths.h"
#include "game/ai_vehicles/Ids.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

namespace ai_vehicles {

struct DriverSettings {
    // --- The way ---
    traffic::WaypointType WaypointType = traffic::WaypointType::Vehicle;
    int defaultBlockedMask = 0; // tags of waypoints that are closed to this vehicle
    int allowedMask = 0;        // tags that a route laid down for it keeps to; 0 asks for none
    int MinPathLength = 8;      // waypoints of a random walk
    int MaxPathLength = 40;
    float NearestSearchDistance = 60.0f; // within which it looks for a road
    float ArriveDistance = 3.0f;         // within which a waypoint counts as reached

    // --- Speed ---
    float CruiseSpeedKMH = 0.0f; // 0 is the vehicle's own top speed
    float DesiredSpeedRatio = 1.0f;
    bool ObeySpeedLimits = true;
    float SpeedLimitScale = 1.0f;
    float SpeedLimitAverageWindow = 40.0f;
    float CruiseCapMS = engine::infinity; // set by whoever has put the vehicle on the road

    // --- Following ---
    float StopGap = 3.5f; // behind a lead or anything else
    float PedestrianGapFactor = 1.7f;
    float EmergencyTTC = 1.0f; // to the impact; below it full brakes
    float EmergencyBrakeDistance = 2.0f;
    float LeadStationarySpeed = 0.3f;

    // --- Stuck ---
    float JamResolveTime = 4.0f;     // without progress before it does something
    float PlayerStalledSpeed = 0.5f; // below this the player counts as standing
    float JamReverseTime = 1.2f;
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
    int ControlLookahead = 4; // waypoints that it looks at, however near
    float ControlStopGap = 1.0f;
    float ControlWaitSlack = 2.0f;
    float IntersectionLookahead = 12.0f;
    float GiveWayDeadlockTime = 8.0f; // unused right of way expires, to avoid deadlock
    float GiveWayArriveDistance = 7.0f;

    // --- Indicators and horn ---
    float TurnSignalAngle = 20.0f; // degrees
    float TurnSignalDistance = 15.0f;
    float HornBlockedTime = 3.0f; // held up before it hoots
    float HornDuration = 0.6f;
    float HornCooldown = 10.0f;
    float HornMaxHold = 1.0f;

    // --- When the player hoots ---
    float HornBoostRatio = 1.25f; // faster where there is no room to give way
    float HornBoostClearAhead = 25.0f;
    float GiveWayReturnDelay = 5.0f;

    // --- Place in the lane ---
    float OvertakeLaneOffset = 3.5f; // sideways, for a pass and to give way
    bool UseRoadWidth = true;
    traffic::LaneSide KeepSide = traffic::LaneSide::Left;
    float KeepSideFraction = 0.5f;
    float MaxKeepSideOffset = 1.6f;
    float MeetingBoostDistance = 40.0f;
    float MeetingMargin = 0.4f;
    float LaneChangeEaseTime = 1.5f;
    float SideNudgeRange = 1.2f; // what is closer beside it pushes it away
    float SideNudgeMax = 1.2f;

    // --- Getting past somebody ---
    traffic::LaneSide OvertakeSide = traffic::LaneSide::Right;
    bool AllowFreeOvertake = true; // where there is no lane to change into
    bool AllowFreePassWithDestination = false;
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
    float OvertakeSpeedRatio = 0.6f; // of its wish: a lead slower than that is worth it
    float OvertakeTriggerDistance = 8.0f;
    float PassDecisionSeconds = 4.0f;
    float OvertakeClearDistance = 6.0f;
    float LaneChangeCooldown = 2.5f;
    int OvertakePassWaypoints = 6; // searched for a lane beside
    float LaneChangeIndicateTime = 0.8f;
    int LaneStepArmLookahead = 3;
    float MergeBackClearance = 12.0f;
    float MergeBackHoldSeconds = 6.0f;
    float PassTicketTime = 5.0f;
    float PullOutTime = 4.0f;
    float PullOutMinGap = 2.0f;
    float PassAbortTime = 6.0f;
    float PassRetryDelay = 5.0f;
    float MinRearTTC = 3.0f;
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
