#pragma once
// BehaviourTreeVehicleBrain: makes a vehicle drive by itself. It owns the driver's mind, VehicleContext, and ticks it:
// as often as the vehicle's senses tell something new, and twice a second while it waits.
//
// Beside it the vehicle needs a PhysicsVehicleController and a VehicleSensor.

#include "game/ai_vehicles/agendas/VehicleAgendaRunner.h"
#include "game/ai_vehicles/brain/DrivingStyle.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/brain/VehicleDriverProfile.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/spawning/IAgent.h"

namespace ai_vehicles {

class BehaviourTreeVehicleBrain : public engine::Component,
                                  public foundation::IManagedUpdatable,
                                  public traffic::IAgent,
                                  public traffic::IStuckDespawn,
                                  public traffic::IDeadEndDespawn,
                                  public traffic::IDistanceCullExempt,
                                  public traffic::IInitialSpeed {
    COMPONENT(BehaviourTreeVehicleBrain, Component)

public:
    static constexpr double SleepHeartbeat = 0.5; // seconds

    // How this vehicle drives unless its driver's profile says otherwise. DriverSettings explains them.
    int _agentTypeMask = 1;
    traffic::WaypointType _waypointType = traffic::WaypointType::Vehicle;
    int _blockedWaypointMask = 0;
    int _allowedWaypointMask = 0;
    int _minPathLength = 8;
    int _maxPathLength = 40;
    float _nearestSearchDistance = 60.0f;
    float _cruiseSpeedKMH = 0.0f; // 0 is the vehicle's own top speed
    float _arriveDistance = 3.0f;
    bool _obeySpeedLimits = true;
    float _jamResolveTime = 4.0f;
    float _jamReverseTime = 1.2f;
    float _playerStalledSpeed = 0.5f;
    float _stopGap = 3.5f;
    float _pedestrianGapFactor = 1.7f;
    int _controlLookahead = 4;
    float _controlStopGap = 1.0f;
    float _turnSignalAngle = 20.0f;
    float _turnSignalDistance = 15.0f;
    float _hornBlockedTime = 3.0f;
    float _hornDuration = 0.6f;
    bool _overtakeOnRight = true;
    bool _useRoadWidth = true;
    float _laneChangeCooldown = 2.5f;
    float _overtakeLaneOffset = 3.5f;
    float _giveWayReturnDelay = 5.0f;
    float _overtakeSpeedRatio = 0.6f;
    float _overtakeTriggerDistance = 8.0f;
    float _overtakeClearDistance = 6.0f;
    float _laneDisciplineChance = 0.85f;
    float _pullOutTime = 4.0f;
    float _pullOutMinGap = 2.0f;
    float _passAbortTime = 6.0f;
    float _passRetryDelay = 5.0f;
    engine::Ref<VehicleDriverProfile> _driverProfile;
    std::vector<engine::Ref<VehicleDriverProfile>> _driverProfiles; // each copy gets one of these, when there are any

    FIELDS(_agentTypeMask, _waypointType, _blockedWaypointMask, _allowedWaypointMask, _minPathLength, _maxPathLength,
           _nearestSearchDistance, _cruiseSpeedKMH, _arriveDistance, _obeySpeedLimits, _jamResolveTime, _jamReverseTime,
           _playerStalledSpeed, _stopGap, _pedestrianGapFactor, _controlLookahead, _controlStopGap, _turnSignalAngle,
           _turnSignalDistance, _hornBlockedTime, _hornDuration, _overtakeOnRight, _useRoadWidth, _laneChangeCooldown,
           _overtakeLaneOffset, _giveWayReturnDelay, _overtakeSpeedRatio, _overtakeTriggerDistance,
           _overtakeClearDistance, _laneDisciplineChance, _pullOutTime, _pullOutMinGap, _passAbortTime, _passRetryDelay,
           _driverProfile, _driverProfiles)

    // --- For whoever puts it on the road and takes it away ---

    int GetAgentType() const override { return _agentTypeMask; }
    void OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, engine::Ref<engine::SceneObject> player) override;
    void OnDespawned() override;
    bool WantsDespawn() const override { return _context && _context->planner.WantsDespawn(); }
    bool MayGoBeforeAllEyes() const override { return !_context || !_context->recovery.IsShutOffByPlayer(); }
    bool AtDeadEnd() const override { return _context && _context->route.AtDeadEnd(); }
    bool ExemptFromDistanceCull() const override { return IsScripted(); }
    void SetInitialSpeed(float metresPerSecond) override;
    void SetCruiseCap(float metresPerSecond) override;

    // --- For whoever looks at it ---

    VehicleContext* GetContext() const { return _context.get(); } // null before it was enabled
    bool IsSleeping() const { return _sleeping; }
    // On an errand, not just driving wherever the road leads.
    bool IsScripted() const { return _runner && _runner->IsScripted(); }
    IVehicleAgenda* GetAgenda() const { return _runner ? _runner->GetCurrent() : nullptr; } // null when it has none
    float GetSpeed() const { return _context ? _context->GetBlackboard().Vehicle.Speed : 0.0f; }
    float GetHopelessSeconds() const { return _context ? _context->GetBlackboard().Recovery.HopelessTime : 0.0f; }
    float GetNoProgressSeconds() const { return _context ? _context->GetBlackboard().Recovery.NoProgressTime : 0.0f; }
    StuckCause GetRecoveryCause() const {
        return _context ? _context->GetBlackboard().Recovery.Cause : StuckCause::None;
    }

    // --- For whoever sends it somewhere; false before it was enabled ---

    // None sends it back into the ambient traffic.
    void AssignAgenda(std::shared_ptr<IVehicleAgenda> agenda, engine::Ref<AgendaConfig> config = {});
    bool SetRoute(const std::vector<int>& waypoints) { return _context && _context->orders.SetRoute(waypoints); }
    bool SetDestination(int waypoint, bool allowLaneChanges) {
        return _context && _context->orders.SetDestination(waypoint, allowLaneChanges);
    }
    bool StopAndHold(const StopRequest& request) { return _context && _context->orders.StopAndHold(request); }
    bool ReverseExit(const ReverseRequest& request) { return _context && _context->orders.ReverseExit(request); }

    DrivingStyle CurrentDrivingStyle() const { return _context ? DrivingStyle::From(*_context) : _baseStyle; }
    void ApplyDrivingStyle(const DrivingStyle& style);
    void RestoreDrivingStyle() { ApplyDrivingStyle(_baseStyle); }
    void SetPassTarget(const engine::Ref<engine::Body>& body);
    void ClearPassTarget() { SetPassTarget(nullptr); }

    void ManagedUpdate(float deltaTime) override;

private:
    void WhenCreated() { EnsureContext(); }
    void WhenEnabled();
    void WhenDisabled();

    void EnsureContext();
    void CopySettings();
    void ApplyProfile();
    int ResolveAllowedMask() const;
    void BuildTree();
    bool IsThinned() const;
    void TellSensor();
    void Tick();

    std::unique_ptr<VehicleContext> _context;
    std::unique_ptr<VehicleAgendaRunner> _runner;
    std::unique_ptr<foundation::RootNode> _tree;
    engine::Ref<PhysicsVehicleController> _controller;
    engine::Ref<VehicleSensor> _sensor;
    DrivingStyle _baseStyle;
    float _pendingDt = 0.0f; // seconds that no tick has covered yet
    int _stridePhase = 0;
    bool _sleeping = false;
    double _sleepHeartbeatAt = 0.0; // on the game's clock
};

} // namespace ai_vehicles
