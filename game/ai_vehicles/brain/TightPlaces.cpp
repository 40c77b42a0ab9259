#include "game/ai_vehicles/brain/TightPlaces.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/brain/LaneChange.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/Recovery.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/brain/TightPass.h"

namespace ai_vehicles {

using engine::Time;

namespace {

// Seconds behind somebody who stands.
constexpr float looksRound = 0.5f;
constexpr float lastResort = 25.0f; // where there are lanes to change into, or he wants to drive on
constexpr float sticksFor = 2.0f;   // beside him

constexpr float looksAgain = 5.0f;   // seconds, after it has found no way
constexpr int mostSteps = 4;         // back, until it takes the road for shut
constexpr float followsBelow = 3.0f; // m/s
constexpr float wayHome = 10.0f;     // metres

} // namespace

// No lane leads by him, neither beside him nor between him and the kerb.
bool TightPlaces::IsShutOffBy(const PerceptionHit& lead) const {
    return _route.IsOnNarrowRoad() ||
           (lead.Class == ObstacleClass::Player && !_room.HasRoomPast(lead.Body, LaneSide::Left) &&
            !_room.HasRoomPast(lead.Body, LaneSide::Right));
}

// On its way through the next lane it has come too close to the one whom it passes.
bool TightPlaces::IsStuckBesideLead() const {
    return _passes.PassingStandingLead() && _bb.Recovery.HopelessTime > sticksFor;
}

bool TightPlaces::TightPassWanted() const {
    const PerceptionHit& lead = GetLead();
    if (Time::GetNow() < _tightPassRetryAt || !_own.HasSensor() || _bb.Agenda.HoldActive || _bb.Agenda.ReverseActive) {
        return false;
    }
    if (IsStuckBesideLead()) {
        return true;
    }
    if (!lead.Body || !_leads.HasIdleLead() || _leads.IsLeadHeldUp() ||
        OvertakeTicket::IsPassing(lead.OtherVehicleId)) {
        return false;
    }
    if (!IsShutOffBy(lead)) {
        return _bb.Held.IdleLeadTime > lastResort && _laneChange.LaneChangeAllowedHere();
    }
    // Who waits to be let out of a stand would be cut off.
    if (lead.Class == ObstacleClass::Player && OwnVehicle::WantsOut(lead.Body) && _bb.Held.IdleLeadTime < lastResort) {
        return false;
    }
    // Where somebody has got past him already, nobody stops first.
    const bool followsOthers = _bb.Vehicle.Speed < followsBelow &&
                               lead.Distance < _passes.FindGapBehind(lead) - _bb.Vehicle.BumperAhead + 3 &&
                               TightPass::IsKnown(lead.Body);
    return _leads.StandsForLong(lead) && (_bb.Held.IdleLeadTime > looksRound || followsOthers);
}

// Beside the one whom it passes it may no longer see him.
const Ref<Body>& TightPlaces::GetObstacle() const {
    return IsStuckBesideLead() ? _bb.GraphPass.LeadBody : GetLead().Body;
}

void TightPlaces::BeginTightPass() {
    const Ref<Body>& obstacle = GetObstacle();
    if (!_tightPass.IsShutBy(obstacle)) {
        _shutInARow = 0; // somebody else, or he stands elsewhere
    }
    _tightPass.Begin(obstacle);
}

bool TightPlaces::TickTightPass() {
    _tightPass.Tick();
    return !_tightPass.IsOver();
}

void TightPlaces::EndTightPass() {
    _tightPass.End();
    // Back to its lane in one long bend, not to the next place in it.
    const std::vector<int>& route = _route.GetWaypoints();
    const auto getNext = [&] { return route[static_cast<std::size_t>(_route.GetIndex())]; };
    while (_route.GetIndex() + 1 < static_cast<int>(route.size()) && _route.AheadOf(getNext()) < wayHome &&
           !OwnRoute::HasControlAt(getNext())) {
        _route.SetIndex(_route.GetIndex() + 1);
    }
    _passes.NoteLaneChange();
    const bool isShut = _tightPass.IsShutBy(GetObstacle());
    _shutInARow = isShut ? _shutInARow + 1 : 0;
    if (isShut && _shutInARow <= mostSteps) {
        _recovery.StandFartherBack(); // from there there may be a way
    } else if (isShut) {
        _recovery.AskForRoomBehind();
    }
    _tightPassRetryAt = Time::GetNow() + (isShut ? looksAgain : 0);
    const bool standsAlongLane = Dot(GetLead().Heading, _own.GetBodyForward()) > 0;
    if (isShut && standsAlongLane && !_route.OnClosureLeg()) {
        _planner.GiveUpTurning(); // he may stand before that, and straight on there may be room
    }
}

void TightPlaces::FollowTightPass() {
    const TightPass::Wish& wish = _tightPass.GetWish();
    OvertakeTicket::Claim(_own.GetVehicleId(), 1);
    if (wish.isBackwards) {
        _recovery.RequestReverse();
        return;
    }
    _bb.Wishes.Target = wish.target;
    _bb.Wishes.Next = wish.next;
    _bb.Arbiter.Submit(DrivingIntent::Steer(IntentPriority::LaneChange, wish.steer));
    _bb.Arbiter.Submit(DrivingIntent::SpeedCap(IntentPriority::Follow, wish.speed, "a tight place"));
}

// Those who are on their way past somebody have no room to dodge.
void TightPlaces::KeepClearOfTightPasses() {
    const float room =
        _own.HasSensor() ? _tightPass.FindRoomBefore(_own.BrakeNoticeDistance(_settings.StopGap)) : engine::infinity;
    if (room < engine::infinity) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Follow,
                                                 _own.GetPosition() + _own.GetBodyForward() * room, 0,
                                                 "lets one past who has no room"));
    }
}

} // namespace ai_vehicles
