#pragma once
// VehicleContext: the mind of one AI vehicle. Its brain ticks a behaviour tree whose tasks are methods of this class:
//
//   Perceive            what is around, and what it means
//   the route           a new one, or the next lane step, or the next waypoint: one of them a tick
//   ClosurePass         another way round a closed lane
//   Cruise              where to steer and how fast; empties the wishes of the last tick
//   ClosureSpeed ... RecoveryWatchdog     each adds wishes: slower, stop there, ...
//   TurnSignal, Headlights, HornControl
//   Apply               makes one command of all wishes and hands it to the wheels
//
// To slow down or stop, submit a wish to the arbiter with its reason; the lowest speed and the nearest stop win. To
// steer elsewhere, change `_target` and `_next` after Cruise. A task that answers `Failure` ends the tick before Apply,
// and the vehicle goes on as it was told last.
//
// The class is spread over many source files; their names stand above their methods. Main thread only.

#include "engine/core/Event.h"
#include "engine/physics/Physics.h"
#include "game/ai_vehicles/agendas/AgendaRecords.h"
#include "game/ai_vehicles/brain/DriverConstants.h"
#include "game/ai_vehicles/brain/DriverSettings.h"
#include "game/ai_vehicles/brain/VehicleBlackboard.h"
#include "game/ai_vehicles/brain/VehicleSituationEvaluator.h"
#include "game/foundation/ai/BehaviourTree.h"
#include "game/foundation/ai/Request.h"
#include "game/foundation/grid/GridQueries.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/vehicle/driving/VehicleCommandArbiter.h"

#include <array>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>

namespace traffic {
class IntersectionCoordinator;
struct ClaimPriority;
class TrafficRuleSystem;
class UncontrolledIntersection;
} // namespace traffic

namespace ai_vehicles {

class PhysicsVehicleController;
class TightPass;
class VehicleManeuverSlot;
class VehicleSensor;
struct SafetyEnvelopeInput;

using engine::Body;
using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using foundation::NodeStatus;
using vehicle::DrivingIntent;
using vehicle::IntentPriority;

class VehicleContext : public DriverSettings, protected DriverConstants {
public:
    // Somebody who waits beside a lane to be let in.
    struct MergeRequest {
        int Landing = noWaypoint; // where it wants to enter the lane
        Vector3 Rear;
        Vector3 Forward;
        double Seen = 0.0;
    };

    CLASS_ENUM(LaneChangeCommit, int, Indicating, Done)

    // What the thing ahead means for one who wants to move.
    struct BlockerClass {
        bool isQueuing = false; // waits in a line, as this one does
        bool isFacing = false;  // nose to nose, or each waits for the other
        bool isPlayerStandoff = false;
        bool isBlockedAhead = false;
    };

    VehicleContext();
    ~VehicleContext();
    VehicleContext(const VehicleContext&) = delete;
    VehicleContext& operator=(const VehicleContext&) = delete;

    engine::Event<> DestinationReached;
    engine::Event<int /*waypoint*/> WaypointReached;
    engine::Event<const AgendaEvent&> AgendaEventRaised;

    // --- What others may know of it ---

    Ref<PhysicsVehicleController> GetController() const { return _controller; }
    Ref<VehicleSensor> GetSensor() const { return _sensor; }
    Vector3 GetPosition() const; // of the front axle
    Vector3 GetBodyForward() const;
    float GetSpeed() const { return _bb.Vehicle.Speed; }
    const std::vector<int>& GetRoute() const { return _bb.Route.Waypoints; }
    int GetIndex() const { return _bb.Route.Index; }
    int GetCurrentWaypoint() const;
    Vector3 WaypointPos(int index) const; // of the route; the vehicle's own place when there is none
    bool HasDestination() const { return _bb.Route.Destination >= 0; }
    int GetDestination() const { return _bb.Route.Destination; }
    bool AtGoal() const { return HasDestination() && _bb.Route.ArrivalAnnounced; }
    bool AtDeadEnd() const { return _bb.Route.Complete && !HasDestination(); }
    bool OnClosureLeg() const { return _bb.Closure.Goal >= 0; }
    const std::string& GetClosurePassStatus() const { return _bb.Closure.PassStatus; }
    bool IsClosureSlowActive() const { return _bb.Closure.SlowActive; }
    bool IsInTightPass() const;
    bool IsShutOffByPlayer() const;
    bool WantsDespawn() const;
    std::string_view GetReason() const { return _bb.Wishes.Reason; } // why it brakes or stands; empty when it is free
    VehicleBlackboard& GetBlackboard() { return _bb; }
    const VehicleBlackboard& GetBlackboard() const { return _bb; }

    // --- Where others send it ---

    bool SetRoute(const std::vector<int>& waypoints);
    bool SetDestination(int waypoint, bool allowLaneChanges);
    void ClearDestination();
    bool StopAndHold(const StopRequest& request);
    void ReleaseHold();
    bool ReverseExit(const ReverseRequest& request);
    void AnnounceDeparture(); // from a stop: it signals from now on
    void RequestDespawn() { _bb.Agenda.DespawnRequested = true; }

    // --- For its brain, BehaviourTreeVehicleBrain ---

    void SetController(Ref<PhysicsVehicleController> controller);
    void SetSensor(Ref<VehicleSensor> sensor);
    bool SeedRoute(int startWaypoint);
    void ResetState(); // for another life
    void OnHostDisabled();
    static void ResetMergeRequests() { s_mergeRequests.clear(); }
    void PushSafetyEnvelope();
    bool CanSleep();
    bool WakeSignal() const;
    // During a tick the pose stands still, whatever the body does.
    void BeginTickPose();
    void EndTickPose() { _poseCached = false; }
    float BrakeNoticeDistance(float gap) const; // where braking must begin to stop that far short of something
    float IntentAngleDeg() const;               // by which it means to turn
    bool LateralManeuverActive() const;
    Vector3 GetLaneForward() const; // from the target to the next one
    bool NeedsRearAwareness() const;
    void PublishIntent();
    static LaneSide Opposite(LaneSide side) {
        return side == LaneSide::Left ? LaneSide::Right : side == LaneSide::Right ? LaneSide::Left : LaneSide::Unknown;
    }

    // --- The tasks of a tick, in their order ---

    NodeStatus Perceive();
    NodeStatus NeedsRoute();
    NodeStatus AcquireRoute();
    NodeStatus LaneStepDue();
    NodeStatus CommitLaneStep();
    NodeStatus ReachedTarget();
    NodeStatus AdvanceOrLoop();
    NodeStatus ClosurePass();
    NodeStatus Cruise();
    NodeStatus ClosureSpeed();
    NodeStatus Maneuvers();
    NodeStatus GiveWayForPlayer();
    NodeStatus FollowOrStop();
    NodeStatus YieldPedestrian();
    NodeStatus ObeyTrafficControl();
    NodeStatus GiveWay();
    NodeStatus LetPlayerPassAtLaneEnd();
    NodeStatus IntersectionSpace();
    NodeStatus AgendaConstraints();
    NodeStatus RecoveryWatchdog();
    NodeStatus TurnSignal();
    NodeStatus Headlights();
    NodeStatus HornControl();
    NodeStatus Apply();

    // --- For its manoeuvres, see VehicleManeuverCatalog ---

    bool LaneChangeReady() const;
    bool LaneChangeDesired();
    bool BeginLaneChangeAttempt();
    LaneChangeCommit TickLaneChangeAttempt();
    void CancelLaneChangeAttempt();
    bool FreePassReady() const;
    bool FreePassDesired();
    bool BeginFreePassAttempt();
    bool TickFreePassAttempt(); // whether it is settled, either way
    void CancelFreePassAttempt();
    void ManageFreeOvertake();
    bool FreeOvertaking() const { return _bb.FreePass.Overtaking; }
    bool SidestepDesired();
    bool BeginSidestepAttempt();
    bool TightPassWanted() const;
    void BeginTightPass();
    bool TickTightPass(); // whether it goes on
    void EndTightPass();
    bool LeadWedgedForPass();
    bool AtRestBehindStoppedLead() const;
    bool RearIsClear() const;
    bool BackUpPermittedHere() const;
    bool PassViableAfterBackup();
    void BeginBackUpBurst();
    bool RecoveryReversing() const { return _bb.Recovery.Reversing; }
    bool RecoveryWantedNow() const { return _bb.Recovery.WantsMove && _bb.Recovery.NoProgressTime >= JamResolveTime; }
    bool RecoveryBusy() const;
    bool TickRecoveryLadder(); // whether it goes on
    void AbandonRecoveryLadder();

protected: // tests look inside through a class of their own
    friend class TightPass;

    // --- VehicleContext.cpp: itself, its senses and its road ---

    void SetIndex(int index) { _bb.Route.Index = index; }
    Vector3 GetBodyRight() const;
    Quaternion GetBodyRotation() const;
    VehicleId GetVehicleId() const;
    int GetAgentId() const { return static_cast<int>(GetVehicleId()); } // the same for those who know no vehicles
    // False when there is no road graph.
    bool EnsureQuery();
    float AheadOf(int waypoint) const; // metres; -infinity for none
    Vector3 WaypointForward(int waypoint, Vector3 fallback) const;
    bool NodeDisabled(int waypoint) const;
    bool NodeClosed(int waypoint) const; // for this vehicle
    bool FacesAgainstBody(int waypoint) const;
    float BodyHalfWidth() const;
    float BodyHalfLength() const;
    float OwnLength() const;
    float AxleAheadOfCentre() const;
    float BrakingDeceleration() const; // m/s² of the full brake
    float CurrentSpeed();              // m/s; also takes down the velocity
    int BodyInstanceId();
    static bool BodyMoving(const Ref<Body>& body);
    static bool PartOf(const Ref<Body>& body, const Ref<Body>& vehicle); // as its trailer
    static float HalfExtentAlong(const Ref<Body>& body, Vector3 direction, float fallback);

    // --- DriveOutput.cpp: what reaches wheels, lamps and horn ---

    bool WouldDazzle() const;
    void NoteReason(const vehicle::DriveCommand& command);
    Vector3 SideNudge() const;
    bool GateHorn(bool isWanted);

    // --- RouteFollowing.cpp ---

    bool GraphChanged();
    int StartWaypointAheadOf(int start) const;
    int FirstIndexAhead() const;
    int ClosureSafeStart() const;
    int OpenStartFrom(int waypoint) const;
    int OpenLaneBeside(int waypoint) const;
    void ExtendRoute();
    bool RefreshRouteTarget(); // whether there is a waypoint ahead that it can reach
    bool TargetIsBehind() const;
    void SupersedeManoeuvresForNewRoute();
    void ReplanAfterMissedLaneStep();
    bool TryReplanPastMissedHop(int destination);
    void RaiseWaypointReached(int waypoint);
    void RaiseAgendaEvent(const AgendaEvent& event);
    bool IsStopHeld(int waypoint) const;
    NodeStatus FailAcquire();
    void LoseRoad();

    // --- Cruise.cpp ---

    float SpeedLimitAheadCap(float cruise);
    float BendAheadCap(float cruise) const;
    void AvoidUnbrakeableBranch();
    int AlternativeEdge(int index, int& bestKmh) const;
    void RepickBranch(int index);
    bool RoadAheadClear() const;
    bool IsRouteEndWithin(float distance) const;
    bool ComputePassBlockedByControl();

    // --- FootprintSweeps.cpp: whether the body fits through ---

    bool FootprintSweepHits(Vector3 from, Vector3 to, Vector3 laneForward, float early, Vector3 startLag) const;
    bool BoxHits(Vector3 center, Vector3 halfExtents, Quaternion rotation) const;
    static bool IsRoadEdge(const Ref<engine::Collider>& collider);
    bool SettleHits(Vector3 landing, Vector3 laneForward, Vector3 fromLanding) const;
    Vector3 SettleLagAt(int index, float extra) const;
    bool HopClear(int takeoff, int landing, Vector3 takeoffLag, bool settle) const;
    bool HopPathBlocked(Vector3 lanePosition) const;
    bool EarlyHopCornerHits(Vector3 lanePosition) const;
    Vector3 FootprintHalfExtents() const;
    float SettleDecay() const;

    // --- RoutePlanning.cpp: ways to a destination, with lane steps ---

    bool PlanTo(int destination, bool allowLaneChanges, int startOverride = noWaypoint);
    void PlaceHopsClear();
    bool TryShiftHop(int index, LaneSide side, bool settle);
    bool TryShiftHopEarlier(int index, LaneSide side, int by, bool settle);
    bool TryShiftHopLater(int index, LaneSide side, int by, bool settle);
    bool LaneChain(int from, int to, int count, std::vector<int>& chain) const;
    bool StraightChain(int from, int count, std::vector<int>& chain) const;
    int StraightestSuccessor(int waypoint, int back, Vector3 direction) const;
    int OpenSuccessorToward(int waypoint, int target) const;
    bool IsTravelEdge(int from, int to) const;
    bool LaneStepAhead() const;
    bool HasLandingWithin(int first, int last) const; // of the route, both included

    // --- Closures.cpp: closed lanes, and who wants to be let in ---

    int ClosureBlockedTags() const { return OnClosureLeg() ? defaultBlockedMask : 0; }
    bool RouteEndBlocked() const;
    void ResetClosurePass();
    void StartClosureLeg();
    void TickClosureLeg();
    void EndClosureLeg();
    void FailClosure(const std::string& why);
    int FindClosureGoal();
    int WalkPastClosure(int from, int back, bool pastClosure) const;
    bool WalkEndsBlocked(const std::vector<int>& route) const;
    bool DeadEndStub() const;
    bool RowClosed(int waypoint) const;
    bool HasClosedLaneBeside(int waypoint) const;
    int ClosureAt(int waypoint) const; // 2 for the own lane, 1 for one beside it, 0 for none
    void DistanceToClosure(float& own, float& beside) const;
    float ApproachCap(float kmh, float distance) const;
    bool HoldForMandatoryHop();
    void PostMergeRequest(int landing);
    void WithdrawMergeRequest();
    void YieldToMerger();
    bool InLaneOf(int landing) const;

    // --- LateralOffset.cpp: beside the middle of the lane ---

    void TickEasedLateralOffset();
    void ApplyLateralOffset(LaneSide side, float offset);
    float KeepSideGoal();
    float ComputeHaltGoal() const;
    float ComputeKeepSideGoal() const;
    float BendClamped(float goal) const;
    bool TryGetTravelHalfWidths(int index, float& left, float& right) const;
    bool HasBackEdge(int from, int to) const;
    bool HasLaneLinkAhead(LaneSide side, bool committable) const;
    bool TryGetLaneBeside(int waypoint, LaneSide side, int& beside) const;
    bool HasLevelLaneAhead(LaneSide side) const; // whether linked to this one or not
    float GetOncomingWidth(int index, LaneSide side) const;
    bool ShortPassAim(LaneSide side, float& aimRange);
    bool RoutePointAhead(float distance, Vector3& point, Vector3& direction) const;
    float BesideRoute(Vector3 point) const;
    bool SideBlocked(LaneSide side) const;
    float SideRoom(LaneSide side) const;
    float FindManoeuvreOffset(LaneSide side);
    float FindWayBack();

    // --- PassingGeometry.cpp ---

    bool OncomingClear(LaneSide side, float offset) const; // below 0: the usual offset
    float EstimatePassWay() const;
    float EstimatePassTime() const;
    float OncomingAssumedSpeed() const;
    // The first vehicle that a thin box as wide as this one meets, but for the one that is being passed.
    bool SweepForVehicle(Vector3 from, Vector3 direction, float length, const Ref<Body>& passed, engine::Hit& hit,
                         bool withPlayer = false) const;
    bool NeighbourNear(Vector3 center, float radius) const;
    std::span<const foundation::NearbyEntityHit> GetStoredNeighbours() const;
    float MinTurnRadius() const;
    bool CanSteerClear(float forwardRoom, float lateralGap, float leadHalfWidth, float turned = 0) const;
    float ForwardRoomToClear(float lateralGap, float leadHalfWidth, float turned = 0) const;
    float PassCreepSpeed(float centreGap, float leadHalfWidth) const;
    void PassCreep(const PerceptionHit& lead, float lateralGap, float leadHalfWidth, float side); // 1 right, -1 left
    bool GraphPassCanStart() const;
    float GraphPassLateralGap() const;
    float LateralGapTo(const Ref<Body>& body, Vector3 fallback) const;
    float TurnedFrom(const Ref<Body>& body) const;
    Vector3 GetWayPast(const Ref<Body>& lead) const;
    bool StandsAskew(const Ref<Body>& lead) const;
    bool HasRoomPast(const Ref<Body>& body, LaneSide side) const;
    float HalfWidthToPass(const PerceptionHit& lead) const;
    bool IsBesideGraphPass(const Ref<Body>& body) const;
    bool IsSlowOrClear(float lateralGap, float leadHalfWidth) const;
    float GraphPassClearNeed() const;
    float LeadHalfWidth() const;
    bool PassCreepLead(const PerceptionHit& lead) const;
    bool IsFreePassLead(const PerceptionHit& lead) const;
    bool FreePassPlayerClear(const PerceptionHit& lead) const;
    bool IsGraphPassLeadOfLaneLeft(const PerceptionHit& lead) const;
    bool LeadBlocksPassing() const;
    void StampPassFailure(float seconds);
    bool PullingOut() const;
    void KeepPasserSlot(const PerceptionHit& forward);
    static bool IsFreePassing(VehicleId vehicle);
    void HoldSlotFor(const Ref<Body>& passer, VehicleId passerId);
    static Vector3 BodyVelocity(const Ref<Body>& body);

    // --- StallTrackers.cpp: for how long it has been held up, and by whom ---

    void TickStillBlocked();
    void TickSlowLead();
    void TickWedge();
    void TickGraphPassStall();
    float HeldFollowRange() const;
    bool HeldBehindSlowLead() const { return _bb.Held.SlowLeadTime >= PassHeldSeconds; }
    bool MovingOpposite(const PerceptionHit& lead) const;
    bool PinnedBehindStoppedLead() const;
    bool WedgeGivenUp() const { return !_bb.Held.WedgeBackupSpent && _bb.Held.WedgedTime >= WedgeGiveUpTime; }
    bool ContactBackupDue() const { return WedgeGivenUp() && PinnedBehindStoppedLead(); }
    bool GraphPassProgressing() const;
    bool BodyNotYetPassed(const Ref<Body>& lead, float halfLength) const;
    bool PassingStandingLead() const;
    void AimAtRoute();

    // --- Following.cpp ---

    void YieldAtZebra();
    bool HitOffPath(Vector3 point, float hitDistance, float limit) const;
    bool ComesAlongOtherLane(const Ref<Body>& body) const;
    bool LaneLeadAlongRoute(float offset, float range, bool withPlayer, float& distance, float& speed,
                            engine::Hit& leadHit) const;
    void FollowRouteLead(const PerceptionHit& forward);
    void GuardUnseenGraphPassLead(const PerceptionHit& forward);
    void BrakeForStaticInPath();
    void SteerAwayFromStatic(Vector3 point, float half);
    void StayClearOfStatic();
    bool PlayerStopStands(const PerceptionHit& hit) const;
    void ConsiderSoft(const PerceptionHit& hit);
    bool CreepPastLead(const PerceptionHit& lead);
    void AimPastLead(float distance);
    float FindShiftPastLead() const;
    bool BrakeInEmergency(const PerceptionHit& lead);
    bool TakesSameLane(const Ref<Body>& lead) const;
    bool DrivesBesideLead(const PerceptionHit& lead);
    float FindGapBehind(const PerceptionHit& lead) const;
    void FollowLead(const PerceptionHit& lead);
    static float SegDistXZ(Vector3 point, Vector3 from, Vector3 to);
    static float DistXZ(Vector3 a, Vector3 b);

    // --- SafetyEnvelope.cpp: who cuts in, and the last guard before a collision ---

    void AnticipateCutIn();
    bool ContactGuardHit(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input);
    bool ResolveGuardBox();
    static bool TryPlayerBody(Ref<Body>& body);
    static bool TryNeighbourBody(int entityId, Ref<Body>& body);
    static void CachePlayer(const Ref<engine::SceneObject>& player);
    bool FindRouteBeside(Vector3 place, float& ahead, Vector3& line, Vector3& way) const;
    float FindCutIn(const Ref<Body>& other, engine::Vector2 half, float ownBeside) const;
    void FillEnvelope(Vector3 center, const VehiclePerception& perception, SafetyEnvelopeInput& input) const;
    void DescribeHazard(Vector3 point, const Ref<Body>& body, SafetyEnvelopeInput& input) const;

    // --- JunctionRules.cpp ---

    template <class Visit>
    void ScanForControls(Visit&& visit) const;
    void StayAtLineJustPassed(traffic::TrafficRuleSystem& rules);
    bool HasToStopAt(traffic::TrafficRuleSystem& rules, int waypoint, Vector3 line);
    bool IsShutInBeyondZebra(traffic::TrafficRuleSystem& rules, int waypoint) const;
    float GetStopLineGap() const; // from the front axle
    void WaitAt(Vector3 line, const char* reason);
    void ReportSignalDemand(traffic::TrafficRuleSystem& rules);
    void JoinContest(traffic::UncontrolledIntersection& junction);
    void LeaveContest();
    bool IsStillInContest() const;
    void LeaveBox(); // the middle of the junction that it is in
    void ResolveJunctionMovement(const traffic::UncontrolledIntersection& junction, int entryWaypoint, int entryIndex);
    void RebuildClaim();
    void RefreshClaim();
    traffic::ClaimPriority GetClaim() const;
    bool IsClaimConfirmed(traffic::UncontrolledIntersection& junction) const;
    void WatchRightOfWay();
    bool ConfirmClaim(const foundation::Request& request) const; // of another vehicle at the same junction
    bool HeldAtStopLine(Vector3 stopPosition, float gap) const;
    bool InOpposingHalf() const;

    // --- LaneSteps.cpp: changes of lane that the route asks for, and room for the player ---

    bool LaneChangeAllowedHere() const;
    static bool HasControlAt(int waypoint); // a light, a crossing or a line to give way
    bool IsAtJunction() const;              // in one, or just before it
    bool RearApproachSafe(LaneSide side, float offset, bool predict) const;
    bool PullsOutSlowly() const;
    bool LaneClearBehind(LaneSide side, float distance, float offset, const Ref<Body>& ignored) const;
    float PullOutClearance() const;
    void DisarmLaneStep();
    bool HornSideSafe(LaneSide side) const;
    void MakeWayForPlayer();

    // --- LaneChanges.cpp: changes of lane to get past somebody ---

    bool MayLeaveRoute() const;
    bool TryLaneChange(LaneSide side, bool leavingClosedLane);
    LaneSide PickPassSide();
    LaneSide PickOpenLaneSide();
    void RefusalCooldown();
    bool LaneClosedAhead(LaneSide side);
    bool KerbLaneBlockedAhead(LaneSide kerb) const;
    bool LeadWorthPassing(const PerceptionHit& lead) const;
    float PassTriggerDistance() const;
    float GraphPassTriggerDistance() const;
    bool GraphLeadSlowEnoughToPass() const;
    bool PassAbandoned() const;
    bool ControlInPassWindow(const PerceptionHit& lead) const;
    static bool LeadInQueue(const PerceptionHit& lead);
    static bool LeadInControlQueue(const PerceptionHit& lead);
    bool GraphQueuedForControl() const;
    bool QueuedForControl() const { return _bb.Control.PassBlocked; }
    float RearToCentre(const PerceptionHit& lead) const;
    static bool WaitsForControl(VehicleId vehicle);
    bool HasCloseLead() const;
    bool HasStandingLead() const;
    bool HasIdleLead() const;
    bool LeadStandsInLane(LaneSide side) const;
    void IndicateLaneChange(LaneSide side);
    bool TryBeginPass();
    bool TryBeginReturn(bool isAbandoned);
    bool IsLaneChangeStillWanted(bool isPass, bool isEscape) const;
    void RememberPass(bool isPass, LaneSide side);
    void BeginPassTimes();
    void AdoptPassLead(const PerceptionHit& lead);
    bool HasPassLeadPulledOut() const;
    bool IsPassSpoilt(const PerceptionHit& lead) const;
    void AskForRoomToPass();

    // --- FreePasses.cpp: past somebody without a lane to change into ---

    bool FreePassPermittedHere() const { return AllowFreeOvertake; }
    bool DestinationAllowsFreePass() const;
    LaneSide PickFreePassSide();
    float PassOffsetFor(LaneSide side) const;
    float GetPassRoom(int index, LaneSide side) const;
    float FreePassStartGap() const;
    bool SqueezeWanted() const;
    bool PickSqueeze(LaneSide& side, float& shift) const;
    bool SqueezeClear(LaneSide side, float shift) const;
    static bool GroundLevelWith(Vector3 probe, Vector3 reference);
    bool HomeLaneAheadClear(LaneSide home, float offset) const;
    bool MayPassNow() const;
    bool CanSqueezeNow(LaneSide side) const;
    bool CanFreePassNow(LaneSide side, bool isEscape);
    void CommitFreePass(LaneSide side, bool isSqueeze);
    void TrackFreePassLead();
    bool HasPassedFreely(bool& isAlongside) const;
    bool MayEndFreePass(bool isPassed) const;
    void EndFreePass();

    // --- NarrowRoads.cpp: through the half of those who come the other way ---

    bool IsOnNarrowRoad() const;
    bool WaitsInNarrowQueue() const;
    bool MayBorrowOncomingLane() const;
    void TakeTurns();
    bool AskForTurn();
    bool LetOthersPast(const Ref<Body>& lead, bool isHeld);
    void KeepClearOf(const Ref<Body>& lead, float aside, Vector3 way);

    // --- TightPlaces.cpp: past somebody whom no lane leads by ---

    bool IsLeadHeldUp() const; // by somebody else
    bool StandsForLong(const PerceptionHit& lead) const;
    bool IsShutOffBy(const PerceptionHit& lead) const;
    bool MayBeginTightPass() const; // else it waits for its turn
    void FollowTightPass();
    void KeepClearOfTightPasses();

    // --- PassCorridor.cpp: whether there is room for it ---

    float MinUsefulPassOffset() const { return BodyHalfWidth() + LeadHalfWidth() + PassLateralMargin; }
    float FindOffsetPastLead(LaneSide side) const;
    bool PassSideSafe(LaneSide side, float offset) const;
    bool PassLaneGains(LaneSide side) const;
    bool AdjacentLaneLead(LaneSide side, float range, float& distance, float& speed) const;
    bool HasLaneBeside();
    bool FreePassSideUsable(LaneSide side);
    bool LaneConnectionAhead(LaneSide side) const;
    bool FreePassCorridorOk(LaneSide side);
    struct CorridorScan {
        LaneSide side = LaneSide::Unknown;
        float scanned = 0.0f; // metres
        int samples = 0;
        int lanePlaces = 0; // waypoints of lanes that run there
        int lastLanePlace = noWaypoint;
    };
    bool ScanCorridor(int index, CorridorScan& scan);
    bool IsCorridorDrivable(int index, Vector3 place, Vector3 beside, CorridorScan& scan) const;
    bool HasWallBeside(Vector3 place, Vector3 aside, float within) const;
    bool OwnRouteNear(Vector3 point) const;
    bool AdjacentLeadFollowable(LaneSide side, float& entrySpeed) const;
    float BrakeGap(float closingSpeed, float deceleration) const;
    bool PredictedLaneEntryClear(LaneSide side, float offset) const;
    float NeighbourPad() const { return static_cast<float>(_neighbourStride) * 2.5f + 15.0f; }
    bool SidestepStripProven(LaneSide side) const;

    // --- LaneWalks.cpp: a route along the lane beside ---

    bool TryPlanLaneWalk(LaneSide side, std::vector<int>& walk, bool leavingClosedLane);
    int FindLaneAnchor(LaneSide side, bool& sawBlocked, bool leavingClosedLane, float pastAhead) const;
    bool HasControlBefore(int waypoint) const;
    bool TryWalkFrom(int anchor, std::vector<int>& walk, float mustReach) const;
    bool OpenLaneUsable(LaneSide side);

    // --- OutsideOrders.cpp: where others send it ---

    void NoteNewRoute();
    bool RemainingRouteContains(int waypoint) const;
    void CancelAgendaManoeuvres();
    static void ClearHold(AgendaState& agenda);
    static void ClearReverse(AgendaState& agenda);
    void TickAgendaHold(AgendaState& agenda);
    LaneSide GetHaltSide() const; // Unknown when it isn't about to halt or to leave
    void TickAgendaReverse(AgendaState& agenda);
    void EndReverseExit(AgendaState& agenda, bool isOut, bool hasMoved);
    void RestartProgress();

    // --- IntentAndSleep.cpp: what others know of it, and rest ---

    std::uint8_t CountQueueBehind() const;
    bool InQueue(const PerceptionHit& lead) const;

    // --- Recovery.cpp: out of jams ---

    BlockerClass ClassifyBlocker() const;
    bool IsHeldByControl() const;
    void NoteProgress();
    void TickHopelessTime(const BlockerClass& blocker);
    void TickReverse(const BlockerClass& blocker);
    bool AnswerRequestForRoom();
    bool ChooseOtherTarget();
    bool IsHeldByUnseen() const;
    void ResolveDeadlock();
    void StartReverse(RecoveryState& recovery, float durationScale);
    void RequestReverse();
    bool UnreachableForward(Vector3 point) const;
    static constexpr std::uint8_t NeedRoomHops = 3; // how far a request for room goes down a queue

    // --- State. Times are seconds on the game's clock ---

    // Itself
    Ref<PhysicsVehicleController> _controller;
    bool _hasController = false;
    Ref<VehicleSensor> _sensor;
    bool _hasSensor = false;
    Ref<Body> _body; // found when it is first needed
    bool _hasBody = false;
    VehicleBlackboard _bb;
    VehicleSituationEvaluator _situation;
    std::unique_ptr<VehicleManeuverSlot> _maneuverSlot; // made at first use

    // Pose during a tick
    bool _poseCached = false;
    Vector3 _posCache;
    Vector3 _fwdCache;
    Vector3 _rightCache;
    Quaternion _rotCache;

    // Who is around, as of this tick
    std::array<foundation::NearbyEntityHit, 8> _neighbourBuf{};
    int _neighbourTotal = -1; // -1 when nobody has counted
    int _neighbourStride = 1; // frames between two scans

    // Road graph
    Ref<traffic::IPathQueryService> _query;
    std::int64_t _queryFrame = -1; // in which it was fetched
    int _routeGraphVersion = -1;   // for which the route was made
    int _routeInstallSerial = 0;   // grows with each new route

    // Following
    float _parkReleaseDistance = 0.0f;
    Ref<Body> _routeLeadBody;
    Vector3 _routeLeadLocal;
    double _routeLeadNextCast = 0.0;
    Vector3 _staticPassed;  // the fixed thing that it steers round
    int _guardBoxState = 0; // 1 found, -1 there is none
    Vector3 _guardCentre;
    Vector3 _guardHalf;

    // Traffic control and junctions
    double _nextDemandReport = 0.0;
    int _decidedSignal = noWaypoint; // at whose yellow light it has made up its mind
    bool _goesOnYellow = false;
    std::unique_ptr<foundation::RequestReceiver> _contestReceiver;
    foundation::Request _claimRequest;
    double _priorityStuckSince = -1.0;
    Vector3 _claimEntry;
    Vector3 _claimExit;
    bool _claimHasEntry = false;

    // Place in the lane
    double _easeLastTick = 0.0;
    float _keepGoalCached = 0.0f;
    double _keepNextCheck = 0.0;
    double _giveWayReturnAt = 0.0;

    // Changing lane to pass somebody
    bool _passPending = false;
    bool _escapePending = false;
    bool _isDrivingBy = false;      // without leaving its lane for that
    mutable Ref<Body> _wayPastLead; // whom `GetWayPast` was last asked about,
    mutable Vector3 _wayPastPlace;  // where he stood,
    mutable Vector3 _wayPast;       // and the answer
    double _laneStepRetryAt = 0.0;

    // Passing without a lane
    bool _squeezePending = false;
    bool _stuckEscape = false;
    Vector3 _freePassLeadPoint;
    Vector3 _freePassLeadBodyStart;
    double _passHardDeadline = 0.0;
    bool _passCloseAimLatched = false;
    float _corridorFitMin = std::numeric_limits<float>::max();

    // On a road with one lane for each way
    Ref<Body> _turnLead; // whom it gets past through the other half

    std::unique_ptr<TightPass> _tightPass; // made at first use
    double _tightPassRetryAt = 0.0;

    // Room kept for one who passes
    Ref<Body> _slotPasserBody;
    VehicleId _slotPasserId{};
    Ref<Body> _lastLeadBody;
    VehicleId _lastLeadId{};

    // How long it has been held up
    ColliderId _stillBlockedId{};
    ColliderId _slowLeadId{};
    ColliderId _wedgedLeadId{};
    bool _isMakingRoom = false; // backs up to steer round its lead
    Vector3 _backedUpFrom;
    float _roomToMake = 0.0f; // metres

    // Closed lanes
    double _closureRetryAt = 0.0;
    float _closureHopelessBase = 0.0f;
    bool _closureChanger = false;
    VehicleId _courteousTo{};   // whom it has let in last,
    float _courtesyTime = 0.0f; // and for how long it waited for him
    int _hopsPlacedSerial = -1;

    // Horn, rest, and what others know
    float _hornOnFor = 0.0f;
    float _hornCooldownLeft = 0.0f;
    VehicleId _publishedIntentId{};
    bool _sleepFwdHas = false;
    bool _sleepPedHas = false;
    bool _sleepRearHas = false;
    ColliderId _sleepFwdId{};
    float _sleepFwdDist = 0.0f;
    int _sleepRouteSerial = 0;

    // Used again and again, so that a tick allocates nothing
    std::vector<traffic::RoutePathStep> _planScratch;
    std::vector<int> _routeScratch;
    std::vector<int> _pathScratch;
    std::vector<int> _laneProbeScratch;
    std::vector<int> _shiftChain;
    std::vector<Vector3> _limitSegments; // start, end, limit
    mutable std::array<engine::Hit, 8> _oncomingHits{};

    // Of all vehicles
    static inline std::unordered_map<VehicleId, MergeRequest> s_mergeRequests;
    static inline std::array<Ref<engine::Collider>, 16> s_sweepOverlaps;
    static inline std::array<engine::Hit, 16> s_sweepHits;
    static inline std::array<Ref<engine::Collider>, 8> _laneOverlapHits;
    static inline Ref<engine::SceneObject> s_playerTf;
    static inline Ref<Body> s_playerRb;
    static inline engine::Vector2 s_playerHalf; // half width, half length
};

} // namespace ai_vehicles
