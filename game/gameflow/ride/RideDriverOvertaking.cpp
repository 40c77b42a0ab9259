// How a bus that drives itself overtakes: where another lane runs along beside its own for long enough, and nobody
// comes up in it. It goes back in front of whom it has passed, or behind him before that lane ends.

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/AsksForRoom.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float farthestLead = 60.0f; // metres from which on it minds who is a little slower
static constexpr float leastGain = 0.85f;    // of its own speed; who drives faster holds nobody up
static constexpr float wayBack = 30.0f;      // metres that it takes to get back into its lane

void RideDriver::Overtake() {
    constexpr double pause = 0.5;    // seconds between two looks
    constexpr float nearLane = 0.9f; // from the middle of the one that it leaves: it may still stay there
    constexpr double patience = 1.5; // seconds
    WatchLead();
    if (IsHeld() || !HasWheel() || _wayOut || Time::GetNow() < _nextGlance) {
        return;
    }
    _nextGlance = Time::GetNow() + pause;
    if (_isOvertaking) {
        const bool isSpoilt = std::abs(_aside) < nearLane && !WaitsToBeLetIn() && !IsFreeBeside(_wantedAside);
        isSpoilt ? MoveOver(0.0f) : ComeBack();
    } else if (_wantedAside == 0.0f && std::abs(_aside) > besideOwn - nearLane && !IsFreeBeside(0.0f)) {
        const float beside = std::copysign(besideOwn, _aside);
        if (FindLaneEnd(beside, farthestLead) == infinity) {
            MoveOver(beside); // he has slowed down
        }
    } else if (_wantedAside == 0.0f && _aside == 0.0f && Time::GetNow() > _wantsPastSince + patience &&
               (Time::GetNow() > _staysUntil || _lead.speed < standstill)) {
        const std::array sides{besideOwn, -besideOwn};
        const auto free = std::ranges::find_if(sides, [this](float aside) { return CanOvertakeOn(aside); });
        if (free != sides.end()) {
            MoveOver(*free);
        }
    }
}

// Who is getting faster may soon hold it up no more.
void RideDriver::WatchLead() {
    constexpr float noise = 0.8f; // m/s
    if (!WantsToOvertake()) {
        _wantsPastSince = infinity;
    } else if (_wantsPastSince == infinity || _lead.speed > _slowestLead + noise) {
        _wantsPastSince = Time::GetNow();
        _slowestLead = _lead.speed;
    }
    _slowestLead = std::min(_slowestLead, _lead.speed);
}

// With the indicator first, which is on already at the end of a lane.
void RideDriver::MoveOver(float aside) {
    const double notice = MustComeBack() ? 0.0 : 1.2; // seconds
    _isOvertaking = aside != 0.0f;
    _backBefore = infinity;
    _wantedAside = aside;
    _movesOverFrom = Time::GetNow() + notice;
}

// Metres from which on it minds somebody who drives so fast. Whoever nearly stands matters from farther away: it must
// be beside its lane before it has to brake.
float RideDriver::GetNotice(float speed) const {
    constexpr float changing = 8.0f; // seconds
    return std::max(farthestLead, changing * (topSpeed - speed));
}

// Not out of a queue.
bool RideDriver::WantsToOvertake() const {
    return _lead.who && _lead.who->GetLayer() == static_cast<int>(foundation::Layer::AIVehicle) &&
           _lead.distance < GetNotice(_lead.speed) && _lead.speed < leastGain * topSpeed && !_lines.SeesSignal() &&
           std::min(_lines.GetWait(), FindBoom()) == infinity;
}

// Metres until it is back before somebody, if it can drive as fast as `pace`, in m/s.
float RideDriver::GetWayPast(const Lead& other, float pace) const {
    constexpr float pull = 0.8f;     // m/s²
    constexpr float longest = 12.0f; // metres of a lorry
    constexpr float room = 15.0f;    // before it
    const float missing = std::max(pace - GetComponent<VehicleController>()->GetForwardSpeed(), 0.0f);
    const float more = other.distance + longest + GetNose() + room + missing * missing / (2.0f * pull);
    return other.speed < pace ? pace * more / (pace - other.speed) : infinity;
}

// No other way leads across its own until it is in the other lane.
bool RideDriver::IsAwayFromJunctions() const {
    constexpr float moving = 6.0f;     // seconds
    constexpr float step = 5.0f;       // metres
    constexpr float reach = 6.0f;      // more than half of those between two waypoints
    constexpr float leastAlike = 0.7f; // others turn off or cross
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const float end = moving * GetComponent<VehicleController>()->GetSpeed();
    for (float ahead = 0.0f; ahead <= end; ahead += step) {
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 way = (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized();
        std::vector<int> lanes;
        roads->GetWaypointsInRadius(place, reach, lanes, {.typeMask = traffic::WaypointType::Vehicle});
        if (std::ranges::any_of(lanes, [&](int id) {
                return std::abs(Dot(roads->TryGetWaypoint(id)->GetForward(), way)) < leastAlike &&
                       !IsInYard(*roads, id);
            })) {
            return false;
        }
    }
    return true;
}

// Behind somebody who stands or creeps. Those who come up in the lane beside make room once it has asked for a while.
bool RideDriver::WaitsToBeLetIn() const {
    constexpr float creeping = 3.0f; // m/s
    constexpr float notice = 2.0f;   // seconds
    constexpr float longest = 15.0f; // then it looks for another way past him
    return _heldUpFor > notice && GetComponent<AsksForRoom>()->GetSeconds() < longest && _lead.speed < creeping &&
           WantsToOvertake();
}

// Others there may drive before it, unless they are in a queue, or hardly faster than whom it wants to pass.
bool RideDriver::CanOvertakeOn(float aside) const {
    constexpr float near = 40.0f;     // metres; whoever is farther ahead of the slow one doesn't count
    constexpr float spare = 60.0f;    // for those who get faster
    constexpr float leastPace = 8.0f; // m/s, and enough past whoever stands
    const Lead next = FindLead(aside, _lead.distance + near);
    if (next.who && (next.speed < leastPace || !HasRoomBehind(next))) {
        return false;
    }
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    const float wanted = _lead.speed < standstill ? std::min(std::max(speed, leastPace), topSpeed) : topSpeed;
    const float pace = next.who ? std::min(next.speed, wanted) : wanted;
    const float length = GetWayPast(_lead, pace) + spare;
    return _lead.speed < leastGain * pace && IsAwayFromJunctions() &&
           RouteDriver::GetNextHalt() - GetDistance() > length && FindLaneEnd(aside, length) == infinity &&
           (WaitsToBeLetIn() || IsFreeBeside(aside));
}

// To get into the lane of somebody ahead.
bool RideDriver::HasRoomBehind(const Lead& other) const {
    constexpr float gap = 12.0f;     // metres to whom it follows then,
    constexpr float leastGap = 3.0f; // and to those who drive away from it, or stand before it, too
    constexpr float gentle = 1.3f;   // m/s²
    const float closing = GetComponent<VehicleController>()->GetForwardSpeed() - other.speed;
    const float needed = closing < standstill ? leastGap : gap + closing * closing / (2.0f * gentle);
    return other.distance > GetNose() + needed;
}

// Not while it comes to a red light: whoever waits beside it there is too close.
void RideDriver::ComeBack() {
    constexpr float sight = 250.0f; // metres
    constexpr float inLane = 0.5f;  // from its middle
    constexpr double stay = 12.0;   // seconds; nobody goes to and fro between two lanes that are equally fast
    if (_aside != _wantedAside || _lines.GetWait() < infinity) {
        return;
    }
    const bool isThere = std::abs(GetDistanceOffCourse() - _wantedAside) < inLane;
    if (isThere && _halt == infinity && ChangesTo(_wantedAside)) {
        KeepLane();
        return;
    }
    _backBefore = FindLaneEnd(_wantedAside, sight) - wayBack;
    const Lead next = FindLead(0.0f, GetNotice(0.0f));
    const bool isNear = next.distance < GetNotice(next.speed);
    if (HasRoomBehind(next) && !(isNear && IsWorthPassing(next)) && IsFreeBeside(0.0f)) {
        _staysUntil = Time::GetNow() + stay;
        MoveOver(0.0f);
    }
}

// Its way soon changes to the lane so far beside its own: whoever keeps to that one gets onto the way, and in its own
// off it. Two that become one both lead there.
bool RideDriver::ChangesTo(float aside) const {
    constexpr int farthest = 30;    // waypoints
    constexpr float sight = 250.0f; // metres
    constexpr float inLane = 1.0f;  // from its middle
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto isOnWay = [&](int lane) {
        const traffic::RuntimeWaypoint* waypoint = roads->TryGetWaypoint(lane);
        return waypoint && FindOnWay(waypoint->worldPosition, inLane, sight) < infinity;
    };
    const Vector3 place = RouteDriver::GetLane(GetDistance());
    const Vector3 way = (RouteDriver::GetLane(GetDistance() + 1.0f) - place).Normalized();
    int own = FindLane(place);
    int beside = FindLane(place + Cross(Vector3::Up(), way) * aside);
    for (int i = 0; i < farthest && !isOnWay(beside); ++i) {
        own = roads->GetNextInLane(own);
        beside = roads->GetNextInLane(beside);
    }
    return isOnWay(beside) && !isOnWay(own);
}

// The one in which it drives: its way begins anew there.
void RideDriver::KeepLane() {
    ForgetWay();
    _lastWaypoint = -1;
    FindWay(std::exchange(_destination, {}));
}

bool RideDriver::MustComeBack() const {
    constexpr float lastMetres = 20.0f;
    return _isOvertaking && _backBefore - GetDistance() < lastMetres;
}

// Somebody in its own lane, while it is in the one beside that: it gets past him before that one ends.
bool RideDriver::IsWorthPassing(const Lead& next) const {
    const float pace = _lead.distance < farthestLead ? std::min(_lead.speed, topSpeed) : topSpeed;
    return next.who && next.speed < leastGain * pace &&
           FindLaneEnd(_wantedAside, GetWayPast(next, pace) + wayBack) == infinity;
}

// An open one that leads the same way so far beside its own; across a junction, too.
bool RideDriver::HasLane(float ahead, float aside) const {
    constexpr float reach = 6.0f; // metres, more than half of those between two waypoints
    constexpr float leastAlike = 0.98f;
    constexpr float margin = 0.6f; // metres
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
    const Vector3 way = (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized();
    const Vector3 right = Cross(Vector3::Up(), way);
    std::vector<int> lanes;
    roads->GetWaypointsInRadius(place + right * aside, reach, lanes, {.typeMask = traffic::WaypointType::Vehicle});
    return std::ranges::any_of(lanes, [&](int id) {
        const traffic::RuntimeWaypoint& lane = *roads->TryGetWaypoint(id);
        return std::abs(Dot(lane.worldPosition - place, right) - aside) < margin &&
               Dot(lane.GetForward(), way) > leastAlike && !roads->IsDisabled(id) && !IsInYard(*roads, id);
    });
}

// Metres along the way to where the lane so far beside its own ends, or is of no use to it any more, as it halts soon;
// infinite when that lies farther ahead.
float RideDriver::FindLaneEnd(float aside, float reach) const {
    constexpr float step = 10.0f;
    constexpr float beforeHalt = 70.0f; // from there it pulls over out of its own lane
    const float use = _halt - beforeHalt - GetDistance();
    for (float ahead = 0.0f; ahead < std::min(reach, use); ahead += step) {
        if (!HasLane(ahead, aside)) {
            return GetDistance() + ahead;
        }
    }
    return use < reach ? GetDistance() + use : infinity;
}

bool RideDriver::IsFreeBeside(float aside) const {
    const float room = MustComeBack() ? 2.0f : 6.0f; // metres before and behind it
    const Vector3 middle = GetObject().TransformPoint({aside - _aside, 1.2f, 0});
    return Physics::IsBoxFree(middle, {1.5f, 0.6f, GetNose() + room}, GetObject().GetRotation(),
                              {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})}) &&
           FindGap(aside) == infinity;
}

} // namespace gameflow
