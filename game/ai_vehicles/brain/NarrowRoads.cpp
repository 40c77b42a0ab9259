#include "game/ai_vehicles/brain/NarrowRoads.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/TightPass.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Time;

namespace {

// Metres.
constexpr float farthestLead = 100.0f;
constexpr float roomToComeBack = 24.0f; // between somebody who stands there and those who let others past him
constexpr float pastTheLine = 3.0f;     // a vehicle that has come so much closer drives on
constexpr float decidesBefore = 8.0f;   // more than it takes to stop
constexpr float otherHalf = 6.0f;       // from the middle of the own lane to the far edge

constexpr float firmBrakes = 0.8f; // of the full ones

} // namespace

// Behind others, and nothing leads round all of them.
bool NarrowRoads::WaitsInNarrowQueue() const { return _route.IsOnNarrowRoad() && _leads.IsLeadHeldUp(); }

// Past somebody who stands in its lane for no reason: not past one who waits behind others, or for his turn.
bool NarrowRoads::MayBorrowOncomingLane() const {
    return _leads.HasIdleLead() && !_leads.IsLeadHeldUp() && _route.IsOnNarrowRoad() &&
           !_leads.LeadStandsInLane(_settings.OvertakeSide);
}

void NarrowRoads::TakeTurns() {
    const bool hadTurn = _bb.Control.HasTurn, isHeld = _bb.Control.AsksForTurn && !_bb.Control.HasTurn;
    _bb.Control.AsksForTurn = AskForTurn();
    if (!_bb.Control.AsksForTurn) {
        const std::vector<Ref<Body>> leads = NarrowPassages::GetObstacles(Time::GetNow());
        _bb.Control.AsksForTurn =
            std::ranges::any_of(leads, [&](const Ref<Body>& lead) { return LetOthersPast(lead, isHeld); });
    }
    _bb.Control.HasTurn &= _bb.Control.AsksForTurn;
    if (hadTurn && !_bb.Control.AsksForTurn) {
        NarrowPassages::Leave(_own.GetVehicleId());
    }
}

// A turn lasts until it is back in its own half, or nearly: those who come the other way have to start first.
bool NarrowRoads::AskForTurn() {
    if (_tightPass.IsNearlyThrough()) {
        return false;
    }
    const bool isUnderWay = _tightPass.IsUnderWay() || _route.InOpposingHalf();
    if (!_turnLead || !isUnderWay) {
        const PerceptionHit& lead = GetLead();
        const bool isInWay = lead.Has && _leads.StandsForLong(lead) &&
                             lead.Distance < _own.BrakeNoticeDistance(_passes.FindGapBehind(lead)) + decidesBefore;
        _turnLead = isInWay && MayBorrowOncomingLane() ? lead.Body : Ref<Body>();
    }
    if (!_turnLead) {
        return false;
    }
    _bb.Control.HasTurn = NarrowPassages::MayPass(_turnLead, {_own.GetVehicleId(), true, isUnderWay}, Time::GetNow());
    return true;
}

// Somebody stands in the other half, and those behind him come past him through this one. True while it minds them.
bool NarrowRoads::LetOthersPast(const Ref<Body>& lead, bool isHeld) {
    const Vector3 place = lead->GetObject().GetPosition();
    float ahead = DistXZ(place, _own.GetPosition());
    Vector3 line, way;
    if (!_own.HasSensor() || ahead > farthestLead || !_route.FindRouteBeside(place, ahead, line, way)) {
        return false;
    }
    const float aside = Dot(place - line, RightOf(way)) * SignOf(_settings.OvertakeSide);
    if (aside < _settings.OvertakeLaneOffset / 2 || aside > otherHalf || !AreLevel(place, line)) {
        return false;
    }
    const float half = OwnVehicle::HalfExtentAlong(lead, way, _own.BodyHalfLength());
    const float toLine = ahead - half - roomToComeBack - _bb.Vehicle.BumperAhead;
    if (ahead < -half || toLine > _own.BrakeNoticeDistance(decidesBefore)) {
        return false;
    }
    const float stopping = _bb.Vehicle.Speed * _bb.Vehicle.Speed / (2 * firmBrakes * _own.BrakingDeceleration());
    const bool isInside = _bb.Control.HasTurn || toLine < stopping - (isHeld ? roomToComeBack / 2 : pastTheLine);
    _bb.Control.HasTurn = NarrowPassages::MayPass(lead, {_own.GetVehicleId(), false, isInside}, Time::GetNow());
    if (_bb.Control.HasTurn) {
        KeepClearOf(lead, aside, way);
    } else {
        _route.RoutePointAhead(std::max(0.0f, toLine) + _bb.Vehicle.BumperAhead, line, way);
        _bb.Arbiter.Submit(
            DrivingIntent::StopAt(IntentPriority::TrafficControl, line, _bb.Vehicle.BumperAhead, "lets others past"));
        _own.NoteControlStop();
    }
    return true;
}

// A lead that stands askew reaches into this half, too. `aside` is how far from its way he stands.
void NarrowRoads::KeepClearOf(const Ref<Body>& lead, float aside, Vector3 way) {
    constexpr float edge = 0.3f, spare = 0.2f; // metres
    float left, right;
    if (!_route.TryGetTravelHalfWidths(_route.GetIndex(), left, right)) {
        return;
    }
    const float taken = OwnVehicle::HalfExtentAlong(lead, RightOf(way), _own.BodyHalfWidth());
    const float room = (_settings.OvertakeSide == LaneSide::Right ? left : right) - _own.BodyHalfWidth() - edge;
    const float missing = _own.BodyHalfWidth() + OffPathMargin + spare + taken - aside;
    const Vector3 shift =
        RightOf(way) * (-SignOf(_settings.OvertakeSide) * engine::Clamp(missing, 0.0f, std::max(room, 0.0f)));
    _bb.Wishes.Target += shift;
    _bb.Wishes.Next += shift;
}

} // namespace ai_vehicles
