// Where a road has one lane for each way, it gets past who stands there through the other half, in turns with those who
// come along that.

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

namespace {

// Metres.
constexpr float farthestLead = 100.0f;
constexpr float roomToComeBack = 24.0f; // between who lets others past and who stands there
constexpr float pastTheLine = 3.0f;     // who has come so much closer drives on
constexpr float decidesBefore = 8.0f;   // more than it takes to stop
constexpr float otherHalf = 6.0f;       // from the middle of the own lane to the far edge

constexpr float firmBrakes = 0.8f; // of the full ones

} // namespace

bool VehicleContext::IsOnNarrowRoad() const { return GetOncomingWidth(GetIndex(), OvertakeSide) > 0; }

// Behind others, and nothing leads round all of them.
bool VehicleContext::WaitsInNarrowQueue() const { return IsOnNarrowRoad() && IsLeadHeldUp(); }

// Past who stands in its lane for no reason: not past who waits behind another one, or for his turn.
bool VehicleContext::MayBorrowOncomingLane() const {
    return HasIdleLead() && !IsLeadHeldUp() && IsOnNarrowRoad() && !LeadStandsInLane(OvertakeSide);
}

void VehicleContext::TakeTurns() {
    const bool hadTurn = _bb.Control.HasTurn, isHeld = _bb.Control.AsksForTurn && !_bb.Control.HasTurn;
    _bb.Control.AsksForTurn = AskForTurn();
    if (!_bb.Control.AsksForTurn) {
        const std::vector<Ref<Body>> leads = NarrowPassages::GetObstacles(Time::GetNow());
        _bb.Control.AsksForTurn =
            std::ranges::any_of(leads, [&](const Ref<Body>& lead) { return LetOthersPast(lead, isHeld); });
    }
    _bb.Control.HasTurn &= _bb.Control.AsksForTurn;
    if (hadTurn && !_bb.Control.AsksForTurn) {
        NarrowPassages::Leave(GetVehicleId());
    }
}

// Until it is back in its own half.
bool VehicleContext::AskForTurn() {
    const bool isUnderWay = IsInTightPass() || InOpposingHalf();
    if (!_turnLead || !isUnderWay) {
        const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
        const bool isNear = lead.Has && lead.Distance < BrakeNoticeDistance(FindGapBehind(lead)) + decidesBefore;
        _turnLead = isNear && StandsForLong(lead) && MayBorrowOncomingLane() ? lead.Body : Ref<Body>();
    }
    if (!_turnLead) {
        return false;
    }
    _bb.Control.HasTurn = NarrowPassages::MayPass(_turnLead, {GetVehicleId(), true, isUnderWay}, Time::GetNow());
    return true;
}

// Those who get past him through the half in which this one comes. True while it minds them.
bool VehicleContext::LetOthersPast(const Ref<Body>& lead, bool isHeld) {
    const Vector3 place = lead->GetObject().GetPosition();
    float ahead = DistXZ(place, GetPosition());
    Vector3 line, way;
    if (!_hasSensor || ahead > farthestLead || !FindRouteBeside(place, ahead, line, way)) {
        return false;
    }
    const float aside = Dot(place - line, RightOf(way)) * SignOf(OvertakeSide);
    const float half = HalfExtentAlong(lead, way, BodyHalfLength());
    const float toLine = ahead - half - roomToComeBack - _bb.Vehicle.BumperAhead;
    if (aside < OvertakeLaneOffset / 2 || aside > otherHalf || !AreLevel(place, line) || ahead < -half ||
        toLine > BrakeNoticeDistance(decidesBefore)) {
        return false;
    }
    const float stopping = _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * firmBrakes * BrakingDeceleration());
    const bool isInside = _bb.Control.HasTurn || toLine < stopping - (isHeld ? roomToComeBack / 2 : pastTheLine);
    _bb.Control.HasTurn = NarrowPassages::MayPass(lead, {GetVehicleId(), false, isInside}, Time::GetNow());
    if (_bb.Control.HasTurn) {
        KeepClearOf(lead, aside, way);
    } else {
        RoutePointAhead(std::max(0.0f, toLine) + _bb.Vehicle.BumperAhead, line, way);
        _bb.Arbiter.Submit(
            DrivingIntent::StopAt(IntentPriority::TrafficControl, line, _bb.Vehicle.BumperAhead, "lets others past"));
        _bb.Recovery.StopIsControl = true;
    }
    return true;
}

// Who stands askew reaches into this half, too. `aside` is how far from its way he stands.
void VehicleContext::KeepClearOf(const Ref<Body>& lead, float aside, Vector3 way) {
    constexpr float edge = 0.3f, spare = 0.2f; // metres
    float left, right;
    if (!TryGetTravelHalfWidths(GetIndex(), left, right)) {
        return;
    }
    const float taken = HalfExtentAlong(lead, RightOf(way), BodyHalfWidth());
    const float room = (OvertakeSide == LaneSide::Right ? left : right) - BodyHalfWidth() - edge;
    const float missing = BodyHalfWidth() + OffPathMargin + spare + taken - aside;
    const Vector3 shift = RightOf(way) * (-SignOf(OvertakeSide) * engine::Clamp(missing, 0.0f, std::max(room, 0.0f)));
    _bb.Wishes.Target += shift;
    _bb.Wishes.Next += shift;
}

} // namespace ai_vehicles
