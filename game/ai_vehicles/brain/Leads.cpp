#include "game/ai_vehicles/brain/Leads.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Time;

namespace {

constexpr float besideLane = 1.5f; // metres from the middle of a lane: a vehicle there leaves most of it free
constexpr float playerHalfWidth = 1.25f;
constexpr float straight = 0.996f; // cosine between a lane and a vehicle that stands straight in it,
constexpr float alongLane = 0.7f;  // and one that stands askew, but not across it
constexpr float patience = 6.0f;   // seconds behind one who may drive on any moment

} // namespace

// --- Who it is ---

bool Leads::RoadAheadClear() const {
    return !_bb.Situation.LeadIsVehicleLike || GetLead().Distance > _settings.OvertakeClearDistance;
}

bool Leads::HasCloseLead() const {
    return _bb.Situation.LeadIsVehicleLike && GetLead().Distance <= _settings.OvertakeClearDistance;
}

bool Leads::LeadStands() const { return _bb.Situation.BlockerSpeed < 1; }

bool Leads::HasStandingLead() const {
    return _bb.Situation.LeadIsVehicleLike && LeadStands() && GetLead().Distance <= _settings.EarlyLaneChangeDistance;
}

bool Leads::HasIdleLead() const { return HasStandingLead() && !LeadInControlQueue(GetLead()); }

// Half way out of its own lane it may have somebody before it who stands in the next one.
bool Leads::LeadStandsInLane(LaneSide side) const {
    const PerceptionHit& lead = GetLead();
    return lead.Body && LeadStands() &&
           _route.BesideRoute(lead.Body->GetObject().GetPosition()) * SignOf(side) > besideLane;
}

bool Leads::MovingOpposite(const PerceptionHit& lead) const {
    return _own.HasController() && lead.Heading.SquareLength() > 0.1f &&
           Dot(lead.Heading, _own.GetBodyForward()) < 0.3f && _bb.Situation.BlockerSpeed > 1;
}

// The lead pulls out into the lane that this driver has chosen, too.
bool Leads::TakesSameLane(const Ref<Body>& lead) const {
    const float reach =
        _own.BodyHalfWidth() + OwnVehicle::HalfExtentAlong(lead, _own.GetBodyRight(), _settings.DefaultLeadHalfWidth);
    return !_bb.FreePass.Overtaking && std::abs(_route.BesideRoute(lead->GetObject().GetPosition())) < reach;
}

// In a bend two vehicles look straight at each other, but both follow their lanes.
bool Leads::ComesAlongOtherLane(const Ref<Body>& body) const {
    constexpr float straight = 0.9f; // cosine between his way and the lane
    const Vector3 velocity = OwnVehicle::BodyVelocity(body);
    if (Dot(velocity, _own.GetBodyForward()) > -MovingBodySpeed) {
        return false;
    }
    const Vector3 place = body->GetObject().GetPosition();
    float ahead = DistXZ(place, _own.GetPosition());
    Vector3 line, way;
    if (!_route.FindRouteBeside(place, ahead, line, way) || Dot(velocity, way) > -straight * velocity.Length()) {
        return false;
    }
    const Vector3 right = RightOf(way);
    const float own =
        _bb.Place.StaticShift + _bb.Place.EaseOffset * SignOf(_bb.Place.EaseSide); // it may just be dodging something
    return std::abs(Dot(place - line, right) - own) >
           _own.BodyHalfWidth() + OwnVehicle::HalfExtentAlong(body, right, _settings.DefaultLeadHalfWidth) +
               CutInMargin;
}

bool Leads::HitOffPath(Vector3 point, float hitDistance, float limit) const {
    const int size = static_cast<int>(_route.GetWaypoints().size());
    if (!_own.HasSensor() || size < 2) {
        return false;
    }
    if (limit < 0) {
        limit = std::max(_own.BodyHalfWidth() + OffPathMargin, _own.GetSensor()->GetForwardHalfWidth() + 0.2f);
    }
    const float range =
        std::max({_own.BrakeNoticeDistance(_settings.StopGap * _settings.PedestrianGapFactor), 15.0f, hitDistance + 5});
    const Vector3 nose = _own.GetSensor()->GetFrontOrigin();
    float nearest = SegDistXZ(point, nose, _bb.Wishes.Target), length = DistXZ(nose, _bb.Wishes.Target);
    if (range > length) {
        nearest = std::min(nearest, SegDistXZ(point, _bb.Wishes.Target, _bb.Wishes.Next));
        length += DistXZ(_bb.Wishes.Target, _bb.Wishes.Next);
    }
    // Beside its lane it doesn't follow the waypoints.
    for (int i = _route.GetIndex() + 2; _bb.Place.EaseOffset < 0.01f && i < size && length < range && nearest > limit;
         ++i) {
        nearest = std::min(nearest, SegDistXZ(point, _route.WaypointPos(i - 1), _route.WaypointPos(i)));
        length += DistXZ(_route.WaypointPos(i - 1), _route.WaypointPos(i));
    }
    return limit < nearest;
}

bool Leads::StandsAcrossRoute(const Ref<Body>& lead) const {
    Vector3 line, way;
    if (!lead || OwnVehicle::BodyMoving(lead) || OvertakeTicket::IsPassing(FindVehicleId(*lead)) ||
        !_route.RoutePointAhead(DistXZ(lead->GetObject().GetPosition(), _own.GetPosition()), line, way)) {
        return false;
    }
    const engine::SceneObject& object = lead->GetObject();
    const float own = _bb.Place.StaticShift + _bb.Place.EaseOffset * SignOf(_bb.Place.EaseSide);
    const float beside = std::abs(Dot(object.GetPosition() - line, RightOf(way)) - own);
    return std::abs(Dot(Flat(object.GetForward()).Normalized(), way)) < straight &&
           beside - OwnVehicle::HalfExtentAlong(lead, RightOf(way), 0) < _own.BodyHalfWidth();
}

bool Leads::LaneLeadAlongRoute(float offset, float range, bool withPlayer, float& distance, float& speed,
                               engine::Hit& leadHit) const {
    distance = engine::infinity;
    speed = 0;
    leadHit = {};
    const int size = static_cast<int>(_route.GetWaypoints().size());
    if (!_own.HasController() || !_own.HasSensor() || _route.GetIndex() < 0 || _route.GetIndex() >= size) {
        return false;
    }
    const Vector3 lane = _route.GetLaneForward();
    Vector3 from = _own.GetSensor()->GetFrontOrigin() + RightOf(lane) * offset, way = lane;
    if (!_own.NeighbourNear(from, range)) {
        return false;
    }
    const float lift = from.y - _route.WaypointPos(_route.GetIndex()).y;
    float walked = 0;
    for (int i = _route.GetIndex(); i < size && walked < range; ++i) {
        const Vector3 here = _route.WaypointPos(i),
                      onward = i + 1 < size ? Flat(_route.WaypointPos(i + 1) - here) : Vector3{};
        way = onward.SquareLength() > 0.01f ? onward.Normalized() : way;
        const Vector3 to = here + RightOf(way) * offset + Vector3{0, lift, 0}, leg = to - from;
        if (leg.Length() < 0.5f || Dot(leg, lane) <= 0) {
            continue;
        }
        const float length = std::min(leg.Length(), range - walked);
        if (_own.SweepForVehicle(from, leg.Normalized(), length, {}, leadHit, withPlayer)) {
            distance = walked + leadHit.distance;
            speed = Dot(OwnVehicle::BodyVelocity(leadHit.body), leg.Normalized());
            return true;
        }
        walked += length;
        from = to;
    }
    return false;
}

// --- What the lead waits for ---

// The player tells nobody, unless he asks for room: that is his, and whoever is behind him waits, too.
bool Leads::WaitsForControl(VehicleId vehicle) {
    for (int i = 0; i < QueueWalkMax; ++i) {
        VehicleIntent intent;
        if (!VehicleIntentBoard::TryGetIntent(vehicle, intent)) {
            return MergeRequests::IsAsking(vehicle);
        }
        if (intent.ControlStop) {
            return true;
        }
        vehicle = intent.ForwardBlockerId;
    }
    return vehicle != VehicleId::None;
}

// Whether the first of those who stand there waits for a light or a junction.
bool Leads::LeadInControlQueue(const PerceptionHit& lead) { return WaitsForControl(lead.OtherVehicleId); }

bool Leads::LeadInQueue(const PerceptionHit& lead) {
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) ? intent.Queued
                                                                         : MergeRequests::IsAsking(lead.OtherVehicleId);
}

bool Leads::InQueue(const PerceptionHit& lead) const {
    const float gap = _settings.StopGap * _settings.PedestrianGapFactor + 3 + QueueHeadway * _bb.Vehicle.Speed;
    // A long vehicle leaves room to pull out, and on a narrow road others would take that for a way past it.
    const bool isNear = lead.Distance < gap || (_bb.Held.ParkedBehindLead && _route.IsOnNarrowRoad());
    if (!lead.Has || !IsVehicleLike(lead.Class) || _bb.Situation.BlockerSpeed >= QueueCrawlSpeed || !isNear) {
        return false;
    }
    VehicleIntent intent;
    return !VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) || !intent.DeadEnd;
}

bool Leads::IsLeadHeldUp() const {
    const VehicleId lead = GetLead().OtherVehicleId;
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead, intent) &&
           (intent.ForwardBlockerId != VehicleId::None || intent.Queued || NarrowPassages::IsAsking(lead));
}

// The player may leave his bus there; others drive on, sooner or later.
bool Leads::StandsForLong(const PerceptionHit& lead) const {
    return lead.Class == ObstacleClass::Player || _bb.Held.IdleLeadTime > patience;
}

bool Leads::IsFreePassing(VehicleId vehicle) {
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(vehicle, intent) && intent.FreePassing;
}

bool Leads::LeadBlocksPassing() const {
    const PerceptionHit& lead = GetLead();
    VehicleIntent intent;
    return lead.Has && IsVehicleLike(lead.Class) && lead.Distance < _settings.StopGap + 3 &&
           VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) && intent.PassBlockedUntil > Time::GetNow();
}

// --- How much room the lead takes ---

float Leads::LeadHalfWidth() const {
    const PerceptionHit& lead = GetLead();
    const bool isOnFoot = lead.Class == ObstacleClass::Player && lead.OtherVehicleId == VehicleId::None;
    if (!lead.Has) {
        return _settings.DefaultLeadHalfWidth;
    }
    if (lead.Class == ObstacleClass::Pedestrian || isOnFoot) {
        return _settings.PedestrianHalfWidth;
    }
    if (lead.Body && StandsAskew(lead.Body)) {
        return OwnVehicle::HalfExtentAlong(lead.Body, RightOf(GetWayPast(lead.Body)), playerHalfWidth);
    }
    if (lead.Class == ObstacleClass::Player) {
        return playerHalfWidth;
    }
    VehicleIntent intent;
    return VehicleIntentBoard::TryGetIntent(lead.OtherVehicleId, intent) && intent.HalfWidth > 0.05f
               ? intent.HalfWidth
               : _settings.DefaultLeadHalfWidth;
}

// Half as wide as the strip that he takes from whoever wants past him.
float Leads::HalfWidthToPass(const PerceptionHit& lead) const {
    return lead.Body ? OwnVehicle::HalfExtentAlong(lead.Body, RightOf(GetWayPast(lead.Body)), LeadHalfWidth())
                     : LeadHalfWidth();
}

float Leads::MinUsefulPassOffset() const {
    return _own.BodyHalfWidth() + LeadHalfWidth() + _settings.PassLateralMargin;
}

float Leads::RearToCentre(const PerceptionHit& lead) const {
    if (!lead.Body || !_own.HasController()) {
        return 2.5f;
    }
    return std::max(Dot(lead.Body->GetObject().GetPosition() - lead.Point, _own.GetBodyForward()), 1.0f);
}

bool Leads::StandsAskew(const Ref<Body>& lead) const {
    const Vector3 forward = Flat(lead->GetObject().GetForward()).Normalized();
    return !OwnVehicle::BodyMoving(lead) && !OvertakeTicket::IsPassing(FindVehicleId(*lead)) &&
           std::abs(Dot(GetWayPast(lead), forward)) < straight;
}

// The direction in which it gets past him: along where he looks, or along its own lane when he stands askew.
Vector3 Leads::GetWayPast(const Ref<Body>& lead) const {
    const engine::SceneObject& object = lead->GetObject();
    const Vector3 place = object.GetPosition();
    if (!(_wayPastLead == lead) || OwnVehicle::BodyMoving(lead) || Distance(place, _wayPastPlace) > 0.1f) {
        _wayPastLead = lead;
        _wayPastPlace = place;
        _wayPast = Flat(object.GetForward()).Normalized();
        Vector3 line, lane; // the own one: beside it there may be one into a yard
        if (!OwnVehicle::BodyMoving(lead) && _route.RoutePointAhead(DistXZ(place, _own.GetPosition()), line, lane)) {
            const float agreement = std::abs(Dot(lane, _wayPast));
            _wayPast = agreement > alongLane && agreement < straight ? lane : _wayPast;
        }
    }
    return _wayPast * (Dot(_wayPast, _own.GetBodyForward()) < 0 ? -1.0f : 1.0f);
}

bool Leads::BodyNotYetPassed(const Ref<Body>& lead, float halfLength) const {
    if (!lead || !lead->IsActiveAndEnabled() || !_own.HasSensor()) {
        return false;
    }
    const float front =
        Dot(lead->GetObject().GetPosition() - _own.GetSensor()->GetRearOrigin(), _route.GetLaneForward()) + halfLength;
    return front > -_settings.PassPastClearance && front < PassLeadForgetDistance;
}

} // namespace ai_vehicles
