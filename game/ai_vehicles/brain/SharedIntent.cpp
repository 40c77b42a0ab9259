#include "game/ai_vehicles/brain/SharedIntent.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/Orders.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/control/UncontrolledIntersection.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

namespace {

constexpr float sleepsBelow = 0.2f; // m/s
constexpr float wakesAfter = 0.75f; // metres by which the lead has moved
constexpr float slow = 1.0f;        // m/s; only then those behind are counted
constexpr float turnLength = 10.0f; // metres of a turn after which one sees where it leads

// Where those behind it count as its queue, in metres.
constexpr float queueFrom = 1.0f;
constexpr float queueTo = 25.0f;
constexpr float queueHalfWidth = 2.5f;

BlinkerState GetBlinkerFor(LaneSide side) { return side == LaneSide::Left ? BlinkerState::Left : BlinkerState::Right; }

} // namespace

// --- What others know ---

void SharedIntent::PublishIntent() {
    const VehicleId id = _own.GetVehicleId();
    if (id == VehicleId::None) {
        return;
    }
    _publishedIntentId = id;
    const double now = engine::Time::GetNow();
    const PerceptionHit& lead = GetLead();
    const RecoveryState& recovery = _bb.Recovery;
    const bool passes = _bb.FreePass.Overtaking || _bb.FreePass.Pending;

    VehicleIntent intent;
    intent.PassBlockedUntil = passes ? std::max(_bb.Pass.FailedUntil, now + 1) : _bb.Pass.FailedUntil;
    if (lead.Has && IsVehicleLike(lead.Class) && lead.Distance < _settings.StopGap + 3) {
        intent.ForwardBlockerId = lead.OtherVehicleId;
        if (VehicleIntent blocker; VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, blocker)) {
            intent.PassBlockedUntil = std::max(intent.PassBlockedUntil, blocker.PassBlockedUntil);
        }
    }
    intent.Position = _own.GetPosition();
    intent.Speed = _bb.Vehicle.Speed;
    intent.NoProgressTime = recovery.NoProgressTime;
    intent.Cause = recovery.Cause;
    intent.WantsMove = recovery.WantsMove;
    intent.Reversing = recovery.Reversing;
    intent.RearBlocked = _bb.Perception.Snapshot.Rear.Has;
    intent.HasTrailer = static_cast<bool>(_own.GetController()->GetTrailerBody());
    intent.QueueBehind = _bb.Vehicle.Speed < slow ? CountQueueBehind() : std::uint8_t{0};
    intent.HalfWidth = _own.BodyHalfWidth();
    if (_own.HasSensor() && _own.HasBody()) {
        intent.HalfLength =
            Dot(_own.GetSensor()->GetFrontOrigin() - _own.GetBody()->GetObject().GetPosition(), _own.GetBodyForward());
    }
    intent.DeadEnd = _route.AtDeadEnd();
    intent.ControlStop = _bb.Control.StopThisTick;
    intent.FreePassing = passes || _route.InOpposingHalf();
    intent.Queued = _leads.InQueue(lead);
    VehicleIntentBoard::Publish(id, intent);
}

std::uint8_t SharedIntent::CountQueueBehind() const {
    if (!_own.HasController()) {
        return 0;
    }
    return static_cast<std::uint8_t>(
        std::ranges::count_if(_own.GetStoredNeighbours(), [this](const foundation::NearbyEntityHit& neighbour) {
            const Vector3 way = Flat(neighbour.Position - _own.GetPosition());
            const float behind = -Dot(way, _own.GetBodyForward());
            return behind >= queueFrom && behind <= queueTo &&
                   std::abs(Dot(way, _own.GetBodyRight())) <= queueHalfWidth;
        }));
}

// --- Rest ---

bool SharedIntent::CanSleep() {
    const RecoveryState& recovery = _bb.Recovery;
    const bool isBusy = recovery.WantsMove || recovery.Reversing || recovery.Stage != RecoveryStage::None ||
                        recovery.EmergencyBrake || _bb.Agenda.HoldActive || _bb.Agenda.ReverseActive ||
                        _route.HasDestination() || _bb.Control.Contesting || _bb.Maneuver.IsBusy;
    if (!_own.HasSensor() || _bb.Vehicle.Speed > sleepsBelow || isBusy) {
        return false;
    }
    const PerceptionHit& lead = GetLead();
    if (!(_bb.Held.ParkedBehindLead && lead.Has) && !recovery.StopIsControl) {
        return false;
    }
    _sleepFwdHas = lead.Has;
    _sleepFwdId = lead.ColliderId;
    _sleepFwdDist = lead.Distance;
    _sleepPedHas = _bb.Perception.Snapshot.Pedestrian.Has;
    _sleepRearHas = _bb.Perception.Snapshot.Rear.Has;
    _sleepRouteSerial = _route.GetSerial();
    return true;
}

bool SharedIntent::WakeSignal() const {
    if (!_own.HasSensor() || _route.GetSerial() != _sleepRouteSerial) {
        return true;
    }
    const VehiclePerception& seen = _own.GetSensor()->GetPerception();
    if (seen.Forward.Has != _sleepFwdHas || seen.Pedestrian.Has != _sleepPedHas || seen.Rear.Has != _sleepRearHas ||
        seen.NeedToGiveWayForPlayer) {
        return true;
    }
    const bool leadMoved = seen.Forward.Has && (seen.Forward.ColliderId != _sleepFwdId ||
                                                std::abs(seen.Forward.Distance - _sleepFwdDist) > wakesAfter);
    return leadMoved || DeadlockRegistry::HasHelpRequest(_own.GetVehicleId(), engine::Time::GetNow());
}

// --- What it shows and means to do ---

NodeStatus SharedIntent::TurnSignal() {
    if (!_own.HasController()) {
        return NodeStatus::Success;
    }
    const auto choose = [this] {
        if (_bb.Recovery.EmergencyBrake || _bb.Recovery.Reversing || _bb.Agenda.ReverseActive) {
            return BlinkerState::Hazard;
        }
        if (_bb.Maneuver.PendingSide != LaneSide::Unknown) {
            return GetBlinkerFor(_bb.Maneuver.PendingSide);
        }
        if (_bb.Maneuver.RouteLaneSide != LaneSide::Unknown) {
            return GetBlinkerFor(_bb.Maneuver.RouteLaneSide);
        }
        if (_bb.Place.GiveWaySide != LaneSide::Unknown) { // for the player's horn
            return GetBlinkerFor(_bb.Place.GiveWaySide);
        }
        if (const LaneSide side = _orders.GetHaltSide(); side != LaneSide::Unknown) {
            return GetBlinkerFor(side);
        }
        Vector3 place;
        Vector3 now;
        Vector3 then;
        if (!_route.RoutePointAhead(0, place, now) ||
            !_route.RoutePointAhead(_settings.TurnSignalDistance + turnLength, place, then)) {
            return BlinkerState::Off;
        }
        const float turn = SignedAngle(Flat(now), Flat(then), Vector3::Up());
        return turn > _settings.TurnSignalAngle    ? BlinkerState::Right
               : turn < -_settings.TurnSignalAngle ? BlinkerState::Left
                                                   : BlinkerState::Off;
    };
    _own.GetController()->SetBlinker(choose());
    return NodeStatus::Success;
}

float SharedIntent::IntentAngleDeg() const {
    if (!_own.HasController()) {
        return 0;
    }
    const Vector3 way = Flat(_bb.Wishes.Target - _own.GetPosition());
    if (_route.GetWaypoints().size() < 2 || way.Length() < 1) {
        return _own.GetController()->GetCurrentTurnAngle();
    }
    return SignedAngle(Flat(_own.GetBodyForward()), way, Vector3::Up());
}

bool SharedIntent::NeedsRearAwareness() const {
    const RecoveryState& recovery = _bb.Recovery;
    return _bb.Agenda.ReverseActive || recovery.Reversing || recovery.Stage != RecoveryStage::None ||
           recovery.NoProgressTime > RearArmLeadTime || _bb.Vehicle.Speed < 0.1f ||
           (_bb.Vehicle.Speed < 2 && _bb.Situation.LeadIsStationary);
}

void SharedIntent::Withdraw() {
    if (_publishedIntentId != VehicleId::None) {
        VehicleIntentBoard::Remove(_publishedIntentId);
        DeadlockRegistry::ClearFor(_publishedIntentId);
        OvertakeTicket::Release(_publishedIntentId);
        NarrowPassages::Leave(_publishedIntentId);
        _publishedIntentId = VehicleId::None;
    }
}

} // namespace ai_vehicles
