// What reaches the vehicle at the end of a tick: one command for its wheels, its lamps and its horn.

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/weather/EnvironmentDirector.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

// Slower than this, the vehicle doesn't swerve for what is beside it.
constexpr float slowestNudge = 1.0f; // m/s
constexpr float heldUpSpeed = 0.3f;  // m/s
constexpr float reverseGearing = 10; // in reverse the wheels take a tenth of the speed

constexpr float highBeamFrom = 12.0f;   // m/s: in towns the low one does
constexpr float highBeamReach = 150.0f; // metres

} // namespace

// The slot is made on the first tick that has a controller, because it needs the controller's
// object, and is kept from then on. Without a controller nothing is ticked, and the step still
// succeeds.
NodeStatus VehicleContext::Maneuvers() {
    if (_hasController) {
        if (!_maneuverSlot) {
            _maneuverSlot = std::make_unique<VehicleManeuverSlot>(*this, _controller->GetObject());
        }
        _maneuverSlot->Tick(_bb.TickDelta);
    }
    return NodeStatus::Success;
}

NodeStatus VehicleContext::Apply() {
    if (_bb.Recovery.ReverseRequested) {
        _bb.Arbiter.Begin();
        // The wish is multiplied by the gearing to make up for the tenth that the wheels take: a
        // JamReverseSpeedKMH of 8 is 2.2 m/s, so about 22 is asked for. The gear and the straight
        // wheel must go with it.
        _bb.Arbiter.Submit(
            DrivingIntent::CruiseTo(_bb.Wishes.Target, _bb.Wishes.Next, JamReverseSpeedKMH / 3.6f * reverseGearing));
        _bb.Arbiter.Submit(DrivingIntent::GearOverride(IntentPriority::Recovery, -1));
        _bb.Arbiter.Submit(DrivingIntent::Steer(IntentPriority::Recovery, 0));
    } else {
        // Both points move by the same nudge, so the line from one to the other keeps its
        // direction and only shifts sideways.
        const Vector3 nudge = SideNudge();
        _bb.Arbiter.Submit(
            DrivingIntent::CruiseTo(_bb.Wishes.Target + nudge, _bb.Wishes.Next + nudge, _bb.Wishes.DesiredSpeed));
    }
    _bb.Control.StopThisTick = _bb.Arbiter.HasControlStop;
    vehicle::DriveCommand command;
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    // Resolve() stands before the test for physics, so it runs even without a manager and
    // NoteReason() can still read its command.
    if (_bb.Arbiter.Resolve(GetPosition(), command) && physics) {
        physics->SetDriveCommand(GetVehicleId(), command);
    }
    NoteReason(command);
    return NodeStatus::Success;
}

// A stop counts once it is time to brake for it.
void VehicleContext::NoteReason(const vehicle::DriveCommand& command) {
    // What is left to drive is the distance to the stop position less DistanceToStop. With 20 m
    // and 4 m that is 16 m: a notice distance of 18 m makes the stop the reason, one of 12 m
    // leaves it to the speed.
    const bool isStopping =
        command.HasStop() &&
        Distance(command.StopPosition, GetPosition()) - command.DistanceToStop < BrakeNoticeDistance(StopGap);
    _bb.Wishes.Reason = _bb.Recovery.ReverseRequested ? "backs up"
                        : isStopping                  ? _bb.Arbiter.GetStopReason()
                                                      : _bb.Arbiter.GetSpeedReason();
}

Vector3 VehicleContext::SideNudge() const {
    if (!_hasController || _bb.Vehicle.Speed < slowestNudge || _bb.Closure.SlowActive) {
        return {};
    }
    // Grows from 0 at SideNudgeRange or farther to 1 at no distance; at a quarter of the range it
    // is 0.75. The right side's push is taken from the left one's, so equal gaps cancel out and a
    // closer left side moves it to the right.
    const auto getPush = [this](float distance) {
        return engine::Clamp01((SideNudgeRange - distance) / SideNudgeRange);
    };
    return GetBodyRight() * (SideNudgeMax * (getPush(_bb.Perception.Snapshot.LeftDistance) -
                                             getPush(_bb.Perception.Snapshot.RightDistance)));
}

NodeStatus VehicleContext::Headlights() {
    if (_hasController) {
        _controller->SetHeadlights(weather::EnvironmentDirector::NeedsHeadlamps());
        // WouldDazzle() comes last because it may go through all stored neighbours, and the
        // cheaper tests often spare that.
        _controller->SetHighBeam(weather::EnvironmentDirector::IsNight() && _bb.Vehicle.Speed > highBeamFrom &&
                                 !_bb.Perception.Snapshot.Forward.Has && !WouldDazzle());
    }
    return NodeStatus::Success;
}

// Whoever is ahead, whichever way he drives.
bool VehicleContext::WouldDazzle() const {
    const auto isAhead = [this](Vector3 place) {
        const Vector3 way = Flat(place - GetPosition());
        return way.Length() < highBeamReach && Dot(way, GetBodyForward()) > 0;
    };
    return (s_playerTf && isAhead(s_playerTf->GetPosition())) ||
           std::ranges::any_of(GetStoredNeighbours(), [&](const auto& each) { return isAhead(each.Position); });
}

// Hoots once at whoever holds it up, and in an emergency.
NodeStatus VehicleContext::HornControl() {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    // Nobody hoots at a red light, nor at who has just started: only at who still stands when it is green.
    const bool isHeldUp = lead.Has && lead.Class != ObstacleClass::Pedestrian && _bb.Vehicle.Speed < heldUpSpeed &&
                          !BodyMoving(lead.Body) && !_bb.Arbiter.HasControlStop && !LeadInControlQueue(lead);
    bool isWanted = recovery.EmergencyBrake || _bb.Wishes.CutInHorn;
    if (isHeldUp) {
        // The timer before this tick is held against the end of the window and the timer after it
        // against the start. A long tick that leaps over the whole window therefore still asks for
        // the horn once.
        const float before = recovery.BlockedTimer;
        recovery.BlockedTimer += _bb.TickDelta;
        isWanted |= before < HornBlockedTime + HornDuration && recovery.BlockedTimer > HornBlockedTime;
    } else {
        recovery.BlockedTimer = 0;
    }
    const bool sounds = GateHorn(isWanted);
    if (_hasController) {
        _controller->SetHorn(sounds);
    }
    return NodeStatus::Success;
}

// Has to run every tick, wanted or not, since the cooldown is counted down here. The cooldown
// starts when the wish ends, not when the sound does.
bool VehicleContext::GateHorn(bool isWanted) {
    _hornCooldownLeft -= _bb.TickDelta;
    if (isWanted && (_hornOnFor > 0 || _hornCooldownLeft <= 0)) {
        const bool sounds = _hornOnFor < HornMaxHold;
        _hornOnFor += _bb.TickDelta;
        return sounds;
    }
    if (_hornOnFor > 0) {
        _hornOnFor = 0;
        _hornCooldownLeft = HornCooldown;
    }
    return false;
}

} // namespace ai_vehicles
