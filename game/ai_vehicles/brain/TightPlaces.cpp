// Past somebody who stands so that no lane leads by him: at walking pace, and over the verge if need be.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

using engine::Time;

namespace {

// Seconds behind somebody who stands.
constexpr float looksRound = 0.5f;
constexpr float patience = 6.0f;    // when he may drive on
constexpr float lastResort = 25.0f; // when there are lanes to change into
constexpr float looksAgain = 5.0f;  // after it has found no way

constexpr float followsBelow = 1.5f; // m/s
constexpr float wayHome = 10.0f;     // metres

} // namespace

bool VehicleContext::IsLeadHeldUp() const {
    const VehicleId lead = _bb.Perception.Snapshot.Forward.OtherVehicleId;
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead, intent) &&
           (intent.ForwardBlockerId != VehicleId::None || intent.Queued || NarrowPassages::IsAsking(lead));
}

// Others drive on, sooner or later.
bool VehicleContext::StandsForLong(const PerceptionHit& lead) const {
    return lead.Class == ObstacleClass::Player || _bb.Held.IdleLeadTime > patience;
}

// No lane leads by him, neither beside him nor between him and the kerb.
bool VehicleContext::IsShutOffBy(const PerceptionHit& lead) const {
    return IsOnNarrowRoad() || (lead.Class == ObstacleClass::Player && !HasRoomPast(lead.Body, LaneSide::Left) &&
                                !HasRoomPast(lead.Body, LaneSide::Right));
}

bool VehicleContext::TightPassWanted() const {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    if (Time::GetNow() < _tightPassRetryAt || !_hasSensor || !lead.Body || !HasIdleLead() || IsLeadHeldUp() ||
        _bb.Agenda.HoldActive || _bb.Agenda.ReverseActive || OvertakeTicket::IsPassing(lead.OtherVehicleId)) {
        return false;
    }
    if (!IsShutOffBy(lead)) {
        return _bb.Held.IdleLeadTime > lastResort && LaneChangeAllowedHere();
    }
    // Where somebody has got past him already, nobody stops first.
    const bool followsOthers = _bb.Vehicle.Speed < followsBelow &&
                               lead.Distance < FindGapBehind(lead) - _bb.Vehicle.BumperAhead + 3 &&
                               TightPass::IsKnown(lead.Body);
    return StandsForLong(lead) && (_bb.Held.IdleLeadTime > looksRound || followsOthers);
}

void VehicleContext::BeginTightPass() {
    if (!_tightPass) {
        _tightPass = std::make_unique<TightPass>(*this);
    }
    _tightPass->Begin(_bb.Perception.Snapshot.Forward.Body);
}

bool VehicleContext::TickTightPass() {
    _tightPass->Tick();
    return !_tightPass->IsOver();
}

void VehicleContext::EndTightPass() {
    _tightPass->End();
    // Back to its lane in one long bend, not to the next place in it.
    const std::vector<int>& route = GetRoute();
    const auto getNext = [&] { return route[static_cast<std::size_t>(GetIndex())]; };
    while (GetIndex() + 1 < static_cast<int>(route.size()) && AheadOf(getNext()) < wayHome &&
           !HasControlAt(getNext())) {
        SetIndex(GetIndex() + 1);
    }
    _bb.Maneuver.LastLaneChangeTime = Time::GetNow();
    _tightPassRetryAt = Time::GetNow() + (_tightPass->IsShutBy(_bb.Perception.Snapshot.Forward.Body) ? looksAgain : 0);
}

bool VehicleContext::MayBeginTightPass() const { return !_bb.Control.AsksForTurn || _bb.Control.HasTurn; }

bool VehicleContext::IsInTightPass() const { return _tightPass && _tightPass->IsUnderWay(); }

void VehicleContext::FollowTightPass() {
    const TightPass::Wish& wish = _tightPass->GetWish();
    OvertakeTicket::Claim(GetVehicleId(), 1);
    if (wish.isBackwards) {
        RequestReverse();
        return;
    }
    _bb.Wishes.Target = wish.target;
    _bb.Wishes.Next = wish.next;
    _bb.Arbiter.Submit(DrivingIntent::Steer(IntentPriority::LaneChange, wish.steer));
    _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::Follow, wish.speed, "a tight place"));
}

// Those who are on their way past somebody have no room to dodge.
void VehicleContext::KeepClearOfTightPasses() {
    const float room = _hasSensor ? TightPass::FindRoomBefore(*this, BrakeNoticeDistance(StopGap)) : engine::infinity;
    if (room < engine::infinity) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow, GetPosition() + GetBodyForward() * room, 0,
                                                 "lets one past who has no room"));
    }
}

} // namespace ai_vehicles
