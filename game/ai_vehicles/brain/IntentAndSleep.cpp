// What the others know of the vehicle, when it rests, and what it shows by its indicators.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/DeadlockRegistry.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

namespace {

constexpr float sleepsBelow = 0.2f; // m/s
constexpr float wakesAfter = 0.75f; // metres by which the lead has moved
constexpr float slow = 1.0f;        // m/s; only then those behind are counted

constexpr float turnLength = 10.0f; // metres of a turn after which one sees where it leads

// Those behind that count as its queue, in metres.
constexpr float queueFrom = 1.0f;
constexpr float queueTo = 25.0f;
constexpr float queueHalfWidth = 2.5f;

// Whatever isn't Left gives Right, so callers have to rule out Unknown first.
BlinkerState GetBlinkerFor(LaneSide side) { return side == LaneSide::Left ? BlinkerState::Left : BlinkerState::Right; }

} // namespace

// --- What others know ---

void VehicleContext::PublishIntent() {
    const VehicleId id = GetVehicleId();
    if (id == VehicleId::None) {
        return;
    }
    // Kept for OnHostDisabled, which has to clear the boards under the id that was really
    // published.
    _publishedIntentId = id;
    const double now = engine::Time::GetNow();
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const RecoveryState& recovery = _bb.Recovery;
    const bool passes = _bb.FreePass.Overtaking || _bb.FreePass.Pending;

    VehicleIntent intent;
    // While it passes, others see their pass blocked for at least another second. Each publishing
    // renews this, and it lapses by itself once the publishing stops.
    intent.PassBlockedUntil = passes ? std::max(_bb.Pass.FailedUntil, now + 1) : _bb.Pass.FailedUntil;
    if (lead.Has && IsVehicleLike(lead.Class) && lead.Distance < StopGap + 3) {
        intent.ForwardBlockerId = lead.OtherVehicleId;
        if (VehicleIntent blocker; VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, blocker)) {
            // Taking over the blocker's time hands it back through a queue, from one vehicle to
            // the next behind it.
            intent.PassBlockedUntil = std::max(intent.PassBlockedUntil, blocker.PassBlockedUntil);
        }
    }
    intent.Position = GetPosition();
    intent.Speed = _bb.Vehicle.Speed;
    intent.NoProgressTime = recovery.NoProgressTime;
    intent.Cause = recovery.Cause;
    intent.WantsMove = recovery.WantsMove;
    intent.Reversing = recovery.Reversing;
    intent.RearBlocked = _bb.Perception.Snapshot.Rear.Has;
    intent.HasTrailer = static_cast<bool>(_controller->GetTrailerBody());
    // Above walking pace the queue isn't counted and 0 is published.
    intent.QueueBehind = _bb.Vehicle.Speed < slow ? CountQueueBehind() : std::uint8_t{0};
    intent.HalfWidth = BodyHalfWidth();
    if (_hasSensor && _hasBody) {
        // Measured from the body's position to the nose, along its forward direction.
        intent.HalfLength = Dot(_sensor->GetFrontOrigin() - _body->GetObject().GetPosition(), GetBodyForward());
    }
    intent.DeadEnd = AtDeadEnd();
    intent.ControlStop = _bb.Control.StopThisTick;
    intent.FreePassing = passes || InOpposingHalf();
    intent.Queued = InQueue(lead);
    VehicleIntentBoard::Publish(id, intent);
}

// Counts the neighbours in a strip behind: one that is 10 m back and 2 m aside belongs to it, one
// 3 m aside doesn't.
std::uint8_t VehicleContext::CountQueueBehind() const {
    if (!_hasController) {
        return 0;
    }
    // The total is held within the buffer, so the range below can't run past its end.
    const auto counted =
        static_cast<std::size_t>(std::clamp(_neighbourTotal, 0, static_cast<int>(_neighbourBuf.size())));
    return static_cast<std::uint8_t>(std::count_if(
        _neighbourBuf.begin(), _neighbourBuf.begin() + static_cast<std::ptrdiff_t>(counted),
        [this](const foundation::NearbyEntityHit& neighbour) {
            const Vector3 way = Flat(neighbour.Position - GetPosition());
            const float behind = -Dot(way, GetBodyForward());
            return behind >= queueFrom && behind <= queueTo && std::abs(Dot(way, GetBodyRight())) <= queueHalfWidth;
        }));
}

// Near a crawling or standing vehicle it counts as queued, unless that one has published that it
// is at a dead end. A lead without a published intent gets the benefit of the doubt.
bool VehicleContext::InQueue(const PerceptionHit& lead) const {
    if (!lead.Has || !IsVehicleLike(lead.Class) || _bb.Situation.BlockerSpeed >= QueueCrawlSpeed ||
        lead.Distance >= StopGap * PedestrianGapFactor + 3 + QueueHeadway * _bb.Vehicle.Speed) {
        return false;
    }
    VehicleIntent intent;
    return !VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) || !intent.DeadEnd;
}

// --- Rest ---

bool VehicleContext::CanSleep() {
    const RecoveryState& recovery = _bb.Recovery;
    // Each of these needs the vehicle to go on thinking; asleep it would leave a manoeuvre or an
    // errand unfinished.
    const bool isBusy = recovery.WantsMove || recovery.Reversing || recovery.Stage != RecoveryStage::None ||
                        recovery.EmergencyBrake || _bb.Agenda.HoldActive || _bb.Agenda.ReverseActive ||
                        HasDestination() || _bb.Control.Contesting || (_maneuverSlot && _maneuverSlot->IsBusy());
    if (!_hasSensor || _bb.Vehicle.Speed > sleepsBelow || isBusy) {
        return false;
    }
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    // Rest needs a lasting reason: parked behind a lead that is still seen, or stopped by a
    // traffic control.
    if (!(_bb.Held.ParkedBehindLead && lead.Has) && !recovery.StopIsControl) {
        return false;
    }
    // What it sees on falling asleep is the measure for WakeSignal. It is noted only when sleep is
    // granted, so a refusal leaves the old notes untouched.
    _sleepFwdHas = lead.Has;
    _sleepFwdId = lead.ColliderId;
    _sleepFwdDist = lead.Distance;
    _sleepPedHas = _bb.Perception.Snapshot.Pedestrian.Has;
    _sleepRearHas = _bb.Perception.Snapshot.Rear.Has;
    _sleepRouteSerial = _routeInstallSerial;
    return true;
}

// Asks the sensor directly and compares with the notes from CanSleep. Anything that appears or
// vanishes ahead, behind or among pedestrians wakes it, as does a new route or a call for help.
bool VehicleContext::WakeSignal() const {
    if (!_hasSensor || _routeInstallSerial != _sleepRouteSerial) {
        return true;
    }
    const VehiclePerception& seen = _sensor->GetPerception();
    if (seen.Forward.Has != _sleepFwdHas || seen.Pedestrian.Has != _sleepPedHas || seen.Rear.Has != _sleepRearHas ||
        seen.NeedToGiveWayForPlayer) {
        return true;
    }
    // Asleep 4 m behind the lead, it wakes below 3.25 m or above 4.75 m, and at once if another
    // collider takes the lead's place.
    const bool leadMoved = seen.Forward.Has && (seen.Forward.ColliderId != _sleepFwdId ||
                                                std::abs(seen.Forward.Distance - _sleepFwdDist) > wakesAfter);
    return leadMoved || DeadlockRegistry::HasHelpRequest(GetVehicleId(), engine::Time::GetNow());
}

// --- What it shows and means to do ---

NodeStatus VehicleContext::TurnSignal() {
    if (!_hasController) {
        return NodeStatus::Success;
    }
    // The first match wins: hazard lights for an emergency or reversing, then a side change about
    // to happen, then one the route asks for, then a halt, and only last the bend of the route.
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
        if (const LaneSide side = GetHaltSide(); side != LaneSide::Unknown) {
            return GetBlinkerFor(side);
        }
        Vector3 place;
        Vector3 now;
        Vector3 then;
        // Compares the route's direction here with that beyond the turn: with a TurnSignalDistance
        // of 25 it looks 35 m ahead. A route too short for that shows nothing.
        if (!RoutePointAhead(0, place, now) || !RoutePointAhead(TurnSignalDistance + turnLength, place, then)) {
            return BlinkerState::Off;
        }
        // Positive angles are to the right. Within TurnSignalAngle either way, a gentle bend stays
        // without a signal.
        const float turn = SignedAngle(Flat(now), Flat(then), Vector3::Up());
        return turn > TurnSignalAngle    ? BlinkerState::Right
               : turn < -TurnSignalAngle ? BlinkerState::Left
                                         : BlinkerState::Off;
    };
    _controller->SetBlinker(choose());
    return NodeStatus::Success;
}

// The angle from the nose to the wished target, positive to the right. Without a usable route, or
// with the target less than a metre away, where its direction says little, the present steering
// angle is returned instead.
float VehicleContext::IntentAngleDeg() const {
    if (!_hasController) {
        return 0;
    }
    const Vector3 way = Flat(_bb.Wishes.Target - GetPosition());
    if (GetRoute().size() < 2 || way.Length() < 1) {
        return _controller->GetCurrentTurnAngle();
    }
    return SignedAngle(Flat(GetBodyForward()), way, Vector3::Up());
}

// True while it reverses or recovers, and early enough before: when progress has been missing for
// a while, when it hardly moves, or when it rolls slowly towards a standing lead.
bool VehicleContext::NeedsRearAwareness() const {
    const RecoveryState& recovery = _bb.Recovery;
    return _bb.Agenda.ReverseActive || recovery.Reversing || recovery.Stage != RecoveryStage::None ||
           recovery.NoProgressTime > RearArmLeadTime || _bb.Vehicle.Speed < 0.1f ||
           (_bb.Vehicle.Speed < 2 && _bb.Situation.LeadIsStationary);
}

// --- Another life ---

void VehicleContext::ResetState() {
    LeaveContest();
    LeaveBox();
    if (_maneuverSlot) {
        _maneuverSlot->ResetForSpawn();
    }
    CruiseCapMS = engine::infinity;
    PassTargetVehicleId = VehicleId::None;

    // Leads, ids and retry times of the former life would otherwise be taken for those of the new
    // one.
    _routeLeadBody = nullptr;
    _routeLeadNextCast = 0;
    _decidedSignal = noWaypoint;
    _keepGoalCached = 0;
    _keepNextCheck = 0;
    _passPending = _escapePending = false;
    _squeezePending = _stuckEscape = false;
    _freePassLeadPoint = {};
    _passHardDeadline = 0;
    _turnLead = nullptr;
    _slotPasserBody = _lastLeadBody = nullptr;
    _slotPasserId = _lastLeadId = VehicleId::None;
    _tightPassRetryAt = 0;
    _stillBlockedId = _slowLeadId = _wedgedLeadId = ColliderId::None;
    _courteousTo = VehicleId::None;

    ResetClosurePass();
    WaypointReached.Clear();
    AgendaEventRaised.Clear();
    _bb.ResetForSpawn();
    // Set after the shared state is reset, so that the usual offset is what remains.
    _bb.FreePass.Offset = OvertakeLaneOffset;
}

// Gives up what others might still wait for: its contest, the box, a tight pass, and its entries
// on the boards.
void VehicleContext::OnHostDisabled() {
    LeaveContest();
    LeaveBox();
    if (_tightPass) {
        _tightPass->End();
    }
    // Clearing the id at the end makes a second call leave the boards alone until something is
    // published again.
    if (_publishedIntentId != VehicleId::None) {
        VehicleIntentBoard::Remove(_publishedIntentId);
        DeadlockRegistry::ClearFor(_publishedIntentId);
        OvertakeTicket::Release(_publishedIntentId);
        NarrowPassages::Leave(_publishedIntentId);
        _publishedIntentId = VehicleId::None;
    }
}

} // namespace ai_vehicles
