/*
 * Turns the wishes on the shared blackboard into what the vehicle does. Apply() adds the cruise
 * wish to the arbiter's intents, has them resolved into one command, hands that to the physics
 * manager under the vehicle's id and notes the reason for it. Lamps and horn go straight to the
 * controller and are left alone without one. HornControl() passes its wish through GateHorn(),
 * whose timers live from tick to tick.
 */
#include "game/ai_vehicles/brain/DriverOutput.h"

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/weather/EnvironmentDirector.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr float slowestNudge = 1.0f;    // m/s; a slower vehicle doesn't dodge what is beside it
constexpr float heldUpSpeed = 0.3f;     // m/s
constexpr float reverseGearing = 10;    // in reverse the wheels take a tenth of the speed
constexpr float highBeamFrom = 12.0f;   // m/s: in towns the low one does
constexpr float highBeamReach = 150.0f; // metres

} // namespace

NodeStatus DriverOutput::Apply() {
    if (_bb.Recovery.ReverseRequested) {
        // Backing up has its own set of intents, opened by Begin(); the other branch adds its
        // cruise to what has been submitted before.
        _bb.Arbiter.Begin();
        _bb.Arbiter.Submit(DrivingIntent::CruiseTo(_bb.Wishes.Target, _bb.Wishes.Next,
                                                   _settings.JamReverseSpeedKMH / 3.6f * reverseGearing));
        _bb.Arbiter.Submit(DrivingIntent::GearOverride(IntentPriority::Recovery, -1));
        _bb.Arbiter.Submit(DrivingIntent::Steer(IntentPriority::Recovery, 0));
    } else {
        const Vector3 nudge = SideNudge();
        _bb.Arbiter.Submit(
            DrivingIntent::CruiseTo(_bb.Wishes.Target + nudge, _bb.Wishes.Next + nudge, _bb.Wishes.DesiredSpeed));
    }
    // Read after the branch, so that it tells of the same intents that Resolve() is about to
    // settle.
    _bb.Control.StopThisTick = _bb.Arbiter.HasControlStop;
    vehicle::DriveCommand command;
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    if (_bb.Arbiter.Resolve(_own.GetPosition(), command) && physics) {
        physics->SetDriveCommand(_own.GetVehicleId(), command);
    }
    NoteReason(command);
    return NodeStatus::Success;
}

// A stop counts once it is time to brake for it.
void DriverOutput::NoteReason(const vehicle::DriveCommand& command) {
    const bool isStopping =
        command.HasStop() && Distance(command.StopPosition, _own.GetPosition()) - command.DistanceToStop <
                                 _own.BrakeNoticeDistance(_settings.StopGap);
    _bb.Wishes.Reason = _bb.Recovery.ReverseRequested ? "backs up"
                        : isStopping                  ? _bb.Arbiter.GetStopReason()
                                                      : _bb.Arbiter.GetSpeedReason();
}

// A shift to the right in metres, negative for the left, and none while a closure slows the
// vehicle. With the default range and maximum of 1.2 m, something 0.3 m to the left and nothing
// near on the right give 1.2 * 0.75 = 0.9 m.
Vector3 DriverOutput::SideNudge() const {
    if (!_own.HasController() || _bb.Vehicle.Speed < slowestNudge || _bb.Closure.SlowActive) {
        return {};
    }
    const auto getPush = [this](float distance) {
        return engine::Clamp01((_settings.SideNudgeRange - distance) / _settings.SideNudgeRange);
    };
    return _own.GetBodyRight() * (_settings.SideNudgeMax * (getPush(_bb.Perception.Snapshot.LeftDistance) -
                                                            getPush(_bb.Perception.Snapshot.RightDistance)));
}

NodeStatus DriverOutput::Headlights() {
    if (_own.HasController()) {
        _own.GetController()->SetHeadlights(weather::EnvironmentDirector::NeedsHeadlamps());
        _own.GetController()->SetHighBeam(weather::EnvironmentDirector::IsNight() && _bb.Vehicle.Speed > highBeamFrom &&
                                          !GetLead().Has && !WouldDazzle());
    }
    return NodeStatus::Success;
}

// Whoever is ahead, whichever way he drives.
bool DriverOutput::WouldDazzle() const {
    // Takes in the half circle of 150 m before the vehicle. Heights are left out, so somebody on a
    // road above or below also counts.
    const auto isAhead = [this](Vector3 place) {
        const Vector3 way = Flat(place - _own.GetPosition());
        return way.Length() < highBeamReach && Dot(way, _own.GetBodyForward()) > 0;
    };
    // The player is asked about separately, and there may be none.
    return (OwnVehicle::GetPlayer() && isAhead(OwnVehicle::GetPlayer()->GetPosition())) ||
           std::ranges::any_of(_own.GetStoredNeighbours(), [&](const auto& each) { return isAhead(each.Position); });
}

// Hoots once at whoever holds it up, and in an emergency.
NodeStatus DriverOutput::HornControl() {
    RecoveryState& recovery = _bb.Recovery;
    const PerceptionHit& lead = GetLead();
    // Nobody hoots at a red light, nor at somebody who has just started: only at one who still stands at green.
    const bool isHeldUp = lead.Has && lead.Class != ObstacleClass::Pedestrian && _bb.Vehicle.Speed < heldUpSpeed &&
                          !OwnVehicle::BodyMoving(lead.Body) && !_bb.Arbiter.HasControlStop &&
                          !Leads::LeadInControlQueue(lead);
    // An emergency or somebody cutting in needs no waiting time, but still has to get through
    // GateHorn().
    bool isWanted = recovery.EmergencyBrake || _bb.Wishes.CutInHorn;
    if (isHeldUp) {
        const float before = recovery.BlockedTimer;
        recovery.BlockedTimer += _bb.TickDelta;
        // True for about HornDuration once the wait has passed HornBlockedTime, and then no more
        // while the same wait lasts, which makes it a single hoot.
        isWanted |= before < _settings.HornBlockedTime + _settings.HornDuration &&
                    recovery.BlockedTimer > _settings.HornBlockedTime;
    } else {
        // One tick of not being held up starts the wait anew, so a lead who moves off and stops
        // again is given the full time.
        recovery.BlockedTimer = 0;
    }
    const bool sounds = GateHorn(isWanted);
    if (_own.HasController()) {
        _own.GetController()->SetHorn(sounds);
    }
    return NodeStatus::Success;
}

bool DriverOutput::GateHorn(bool isWanted) {
    _hornCooldownLeft -= _bb.TickDelta;
    if (isWanted && (_hornOnFor > 0 || _hornCooldownLeft <= 0)) {
        // Beyond HornMaxHold the time goes on growing, which keeps a lasting wish silent. With the
        // defaults, a wish of 3 s sounds for about 1 s, and the 10 s of cooldown begin only after
        // the third.
        const bool sounds = _hornOnFor < _settings.HornMaxHold;
        _hornOnFor += _bb.TickDelta;
        return sounds;
    }
    // Reached without a wish or during the cooldown; only the end of a hoot sets the cooldown, so
    // wishes refused meanwhile don't prolong it.
    if (_hornOnFor > 0) {
        _hornOnFor = 0;
        _hornCooldownLeft = _settings.HornCooldown;
    }
    return false;
}

} // namespace ai_vehicles
