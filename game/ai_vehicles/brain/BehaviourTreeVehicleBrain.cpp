#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <utility>

namespace ai_vehicles {

using engine::Ref;
using foundation::NodeStatus;
using foundation::Selector;
using foundation::Sequence;
using foundation::TaskNode;

COMPONENT_CODE(BehaviourTreeVehicleBrain)
DATA_ASSET_CODE(VehicleDriverProfile)

namespace {

using Task = NodeStatus (VehicleContext::*)();

std::unique_ptr<TaskNode> Do(VehicleContext& context, Task task) {
    return std::make_unique<TaskNode>([&context, task] { return (context.*task)(); });
}

template <class... Tasks>
std::unique_ptr<Sequence> InOrder(VehicleContext& context, Tasks... tasks) {
    return std::make_unique<Sequence>(Do(context, tasks)...);
}

// During a tick the vehicle's pose stands still.
class TickPose {
public:
    explicit TickPose(OwnVehicle& vehicle) : _vehicle(vehicle) { _vehicle.BeginTickPose(); }
    ~TickPose() { _vehicle.EndTickPose(); }
    TickPose(const TickPose&) = delete;
    TickPose& operator=(const TickPose&) = delete;

private:
    OwnVehicle& _vehicle;
};

} // namespace

// --- Life ---

void BehaviourTreeVehicleBrain::WhenEnabled() {
    EnsureContext();
    if (_controller && _sensor) { // which forgets it when it is switched off
        _sensor->SetTrailerBody(_controller->GetTrailerBody());
    }
    _sleeping = false;
    foundation::ManagedUpdateHub::Register(this);
    VehicleRegistry::Register(this);
}

void BehaviourTreeVehicleBrain::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    VehicleRegistry::Unregister(this);
    if (_context) {
        _context->OnHostDisabled();
    }
}

void BehaviourTreeVehicleBrain::EnsureContext() {
    if (_context && _tree) {
        return;
    }
    _controller = GetComponent<PhysicsVehicleController>();
    _sensor = GetComponent<VehicleSensor>();
    _context = std::make_unique<VehicleContext>();
    _context->own.SetController(_controller);
    _context->own.SetSensor(_sensor);
    CopySettings();
    ApplyProfile();
    _baseStyle = DrivingStyle::From(*_context);
    _stridePhase = GetInstanceId() & 7;
    _runner = std::make_unique<VehicleAgendaRunner>(*_context);
    BuildTree();
}

void BehaviourTreeVehicleBrain::CopySettings() {
    VehicleContext& driver = *_context;
    driver.WaypointType = _waypointType;
    driver.defaultBlockedMask = _blockedWaypointMask;
    driver.allowedMask = ResolveAllowedMask();
    driver.MinPathLength = _minPathLength;
    driver.MaxPathLength = _maxPathLength;
    driver.NearestSearchDistance = _nearestSearchDistance;
    driver.CruiseSpeedKMH = _cruiseSpeedKMH;
    driver.ArriveDistance = _arriveDistance;
    driver.ObeySpeedLimits = _obeySpeedLimits;
    driver.JamResolveTime = _jamResolveTime;
    driver.JamReverseTime = _jamReverseTime;
    driver.PlayerStalledSpeed = _playerStalledSpeed;
    driver.StopGap = _stopGap;
    driver.PedestrianGapFactor = _pedestrianGapFactor;
    driver.ControlLookahead = _controlLookahead;
    driver.ControlStopGap = _controlStopGap;
    driver.TurnSignalAngle = _turnSignalAngle;
    driver.TurnSignalDistance = _turnSignalDistance;
    driver.HornBlockedTime = _hornBlockedTime;
    driver.HornDuration = _hornDuration;
    driver.OvertakeSide = _overtakeOnRight ? LaneSide::Right : LaneSide::Left;
    driver.KeepSide = Opposite(driver.OvertakeSide);
    driver.UseRoadWidth = _useRoadWidth;
    driver.LaneChangeCooldown = _laneChangeCooldown;
    driver.OvertakeLaneOffset = _overtakeLaneOffset;
    driver.GiveWayReturnDelay = _giveWayReturnDelay;
    driver.OvertakeSpeedRatio = _overtakeSpeedRatio;
    driver.OvertakeTriggerDistance = _overtakeTriggerDistance;
    driver.OvertakeClearDistance = _overtakeClearDistance;
    driver.PullOutTime = _pullOutTime;
    driver.PullOutMinGap = _pullOutMinGap;
    driver.PassAbortTime = _passAbortTime;
    driver.PassRetryDelay = _passRetryDelay;
}

void BehaviourTreeVehicleBrain::ApplyProfile() {
    if (!_driverProfiles.empty()) {
        const int drawn = engine::Random::Shared().Range(0, static_cast<int>(_driverProfiles.size()));
        _driverProfile = _driverProfiles[static_cast<std::size_t>(drawn)];
    }
    if (!_driverProfile) {
        return;
    }
    const VehicleDriverProfile& profile = *_driverProfile;
    VehicleContext& driver = *_context;
    driver.DesiredSpeedRatio = profile.desiredSpeedRatio;
    driver.StopGap = profile.minFollowGap;
    driver.EmergencyBrakeDistance = profile.emergencyBrakeDistance;
    driver.OvertakeSpeedRatio = profile.overtakeDesire;
    driver.LaneChangeCooldown = profile.laneChangeCooldown;
    driver.MinRearTTC = profile.minRearTTC;
    driver.AllowFreeOvertake = profile.allowFreeOvertake;
    driver.AllowFreePassWithDestination = profile.allowFreePassWithDestination;
    driver.JamResolveTime = profile.patience;
    driver.HornBlockedTime = profile.hornPatience;
}

// What is both allowed and blocked is blocked.
int BehaviourTreeVehicleBrain::ResolveAllowedMask() const {
    const int common = _blockedWaypointMask & _allowedWaypointMask;
    if (common == 0) {
        return _allowedWaypointMask;
    }
    const int left = _allowedWaypointMask & ~common;
    const Ref<traffic::WaypointSystemDefinition> system = traffic::WaypointSystemRegistry::Get("Vehicle");
    const auto name = [&system](int mask) {
        std::string names;
        for (std::size_t i = 0; system && i < system->waypointTags.size(); ++i) {
            if (mask & traffic::WaypointSystemDefinition::IndexToBit(static_cast<int>(i))) {
                names += (names.empty() ? "" : ", ") + system->waypointTags[i].name;
            }
        }
        return !names.empty() ? names : mask == 0 ? "none" : engine::Format("mask {0}", mask);
    };
    engine::Log::Warning(
        engine::Format("[{0}] Waypoint tag(s) {1} are in BOTH the blocked and allowed masks. A tag cannot be required "
                       "and forbidden at "
                       "once — blocked wins, so they have been removed from the allowed mask, leaving {2}. {3}",
                       GetObject().GetName(), name(common), name(left),
                       left == 0 ? "That empties the allowed mask, so authored routing is now unrestricted."
                                 : "Fix the masks on this vehicle's template."));
    return left;
}

void BehaviourTreeVehicleBrain::BuildTree() {
    using Mind = VehicleContext;
    Mind& mind = *_context;
    _tree = std::make_unique<foundation::RootNode>(std::make_unique<Sequence>(
        Do(mind, &Mind::Perceive),
        std::make_unique<Selector>(InOrder(mind, &Mind::NeedsRoute, &Mind::AcquireRoute),
                                   InOrder(mind, &Mind::LaneStepDue, &Mind::CommitLaneStep),
                                   InOrder(mind, &Mind::ReachedTarget, &Mind::AdvanceOrLoop),
                                   std::make_unique<TaskNode>([] { return NodeStatus::Success; })),
        Do(mind, &Mind::ClosurePass),
        InOrder(mind, &Mind::Cruise, &Mind::ClosureSpeed, &Mind::Maneuvers, &Mind::GiveWayForPlayer,
                &Mind::FollowOrStop, &Mind::YieldPedestrian, &Mind::ObeyTrafficControl, &Mind::GiveWay,
                &Mind::LetPlayerPassAtLaneEnd, &Mind::IntersectionSpace, &Mind::AgendaConstraints,
                &Mind::RecoveryWatchdog),
        InOrder(mind, &Mind::TurnSignal, &Mind::Headlights, &Mind::HornControl), Do(mind, &Mind::Apply)));
}

// --- On the road and off it ---

void BehaviourTreeVehicleBrain::OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint,
                                          Ref<engine::SceneObject> /*player*/) {
    EnsureContext();
    _context->ResetState();
    _context->orders.SeedRoute(spawnWaypoint.globalId);
    _runner->ResetToAmbient();
    const float discipline = _driverProfile ? _driverProfile->laneDiscipline : _laneDisciplineChance;
    _context->GetBlackboard().Maneuver.KeepsLane = engine::Random::Shared().Value() < discipline;
    if (!_controller) {
        return;
    }
    const Vector3 place = spawnWaypoint.worldPosition + Vector3::Up() * _controller->GetWheelBottomDrop();
    GetObject().SetPosition(place);
    if (const Ref<Body> body = _controller->GetBody()) {
        body->Teleport(place, GetObject().GetRotation());
        _controller->SetVelocity({}, {});
    }
}

void BehaviourTreeVehicleBrain::OnDespawned() {
    if (_context) {
        _runner->RevokeCurrent();
        _context->ResetState();
        _baseStyle.ApplyTo(*_context);
    }
}

void BehaviourTreeVehicleBrain::SetInitialSpeed(float metresPerSecond) {
    if (!_controller || !_controller->GetBody()) {
        return;
    }
    _controller->SetVelocity(GetObject().GetForward() * metresPerSecond, {});
    if (const Ref<Body> trailer = _controller->GetTrailerBody()) {
        trailer->SetVelocity(trailer->GetObject().GetForward() * metresPerSecond);
        trailer->SetAngularVelocity({});
    }
}

void BehaviourTreeVehicleBrain::SetCruiseCap(float metresPerSecond) {
    if (_context) {
        _context->CruiseCapMS = metresPerSecond;
    }
}

void BehaviourTreeVehicleBrain::AssignAgenda(std::shared_ptr<IVehicleAgenda> agenda, Ref<AgendaConfig> config) {
    EnsureContext();
    _runner->Assign(std::move(agenda), config);
}

void BehaviourTreeVehicleBrain::ApplyDrivingStyle(const DrivingStyle& style) {
    if (_context) {
        style.ApplyTo(*_context);
    }
}

void BehaviourTreeVehicleBrain::SetPassTarget(const Ref<Body>& body) {
    if (_context) {
        _context->PassTargetVehicleId = body ? FindVehicleId(*body) : VehicleId::None;
    }
}

// --- Each frame ---

void BehaviourTreeVehicleBrain::ManagedUpdate(float deltaTime) {
    if (!_context || !_controller || !_tree) {
        return;
    }
    _pendingDt += deltaTime;
    _context->envelope.PushSafetyEnvelope();
    if (_sleeping && engine::Time::GetNow() < _sleepHeartbeatAt && !_context->intent.WakeSignal()) {
        return;
    }
    _sleeping = false;
    if (IsThinned()) {
        return;
    }
    TellSensor();
    Tick();
    if (_context->intent.CanSleep()) {
        _sleeping = true;
        _sleepHeartbeatAt = engine::Time::GetNow() + SleepHeartbeat;
    }
}

// Distant vehicles think only when they sense.
bool BehaviourTreeVehicleBrain::IsThinned() const {
    const Ref<VehiclePerceptionManager> senses = VehiclePerceptionManager::TryGetInstance();
    int stride = 1;
    return _sensor && senses && senses->TryGetSenseStride(_sensor->GetSensorId(), stride) && stride > 1 &&
           (engine::Time::GetFrameCount() + _stridePhase) % stride != 0;
}

void BehaviourTreeVehicleBrain::TellSensor() {
    if (!_sensor) {
        return;
    }
    const float gap = _context->StopGap * std::max(_context->PedestrianGapFactor, 1.0f);
    _sensor->SetDriveState(_controller->GetCurrentTurnAngle(), _controller->GetCurrentGear(),
                           _context->own.BrakeNoticeDistance(gap), _context->intent.IntentAngleDeg(),
                           _context->passes.LateralManeuverActive(), _context->route.GetLaneForward(),
                           _context->intent.NeedsRearAwareness());
}

void BehaviourTreeVehicleBrain::Tick() {
    const float step = std::exchange(_pendingDt, 0.0f);
    _context->GetBlackboard().TickDelta = step;
    const TickPose pose(_context->own);
    _runner->Tick(step);
    _tree->Tick();
    _context->intent.PublishIntent();
}

} // namespace ai_vehicles
