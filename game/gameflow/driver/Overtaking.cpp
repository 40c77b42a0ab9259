#include "game/gameflow/driver/Overtaking.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/gameflow/driver/HaltBesideLane.h"
#include "game/gameflow/driver/RoadBeside.h"
#include "game/gameflow/driver/WaySearch.h"
#include "game/gameflow/driver/WhoIsBeside.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace gameflow {

static constexpr float farthestLead = 60.0f; // metres from which on it minds who is a little slower
static constexpr float leastGain = 0.85f;    // of its own speed; who drives faster holds nobody up
static constexpr float wayBack = 30.0f;      // metres that it takes to get back into its lane,
static constexpr float spare = 60.0f;        // and for those who get faster
static constexpr float nearLane = 0.9f;      // metres from its middle: it may still stay there

void Overtaking::ChooseLane() {
    constexpr double pause = 0.5; // seconds between two looks
    if (_bus.IsHeld() || !_bus.HasWheel() || Time::GetNow() < _nextGlance) {
        return;
    }
    _nextGlance = Time::GetNow() + pause;
    _topSpeed = infinity;
    if (_place.IsOvertaking()) {
        MustStayInLane() ? _place.ChangeLanes(0.0f) : ComeBack();
    } else if (IsKeptOut()) {
        StayBeside();
    } else if (MayPullOut()) {
        const std::array sides{PlaceBesideLane::nextLane, -PlaceBesideLane::nextLane};
        const auto free = std::ranges::find_if(sides, [this](float aside) { return CanOvertakeOn(aside); });
        if (free != sides.end()) {
            _place.ChangeLanes(*free);
        }
    }
}

// Who is getting faster may soon hold it up no more.
void Overtaking::WatchLead() {
    constexpr float noise = 0.8f; // m/s
    const float speed = _ahead.GetLead().speed;
    if (!IsHeldUp()) {
        _wantsPastSince = infinity;
    } else if (_wantsPastSince == infinity || speed > _slowestLead + noise) {
        _wantsPastSince = Time::GetNow();
        _slowestLead = speed;
    }
    _slowestLead = std::min(_slowestLead, speed);
}

// Not in a queue.
bool Overtaking::IsHeldUp() const {
    const Lead& lead = _ahead.GetLead();
    return _ahead.IsLeadOfTraffic() && lead.distance < GetNotice(lead.speed) &&
           lead.speed < leastGain * _bus.GetTopSpeed() && !_lines.SeesSignal() && _lines.FindNext() == infinity;
}

bool Overtaking::MayPullOut() const {
    constexpr double patience = 1.5; // seconds
    const bool hasJustComeBack = Time::GetNow() <= _staysUntil;
    return _place.IsInLane() && _place.IsThere() && Time::GetNow() > _wantsPastSince + patience &&
           (!hasJustComeBack || _ahead.GetLead().speed < OwnBus::standstill);
}

// Metres from which on it minds somebody who drives so fast. Whoever nearly stands matters from farther away: it must
// be beside its lane before it has to brake.
float Overtaking::GetNotice(float speed) const {
    constexpr float changing = 8.0f; // seconds
    return std::max(farthestLead, changing * (_bus.GetTopSpeed() - speed));
}

// Metres until it is back before somebody, if it can drive as fast as `pace`, in m/s.
float Overtaking::GetWayPast(const Lead& other, float pace) const {
    constexpr float longest = 12.0f; // metres of a lorry
    constexpr float room = 15.0f;    // before it
    const float missing = std::max(pace - _bus.GetForwardSpeed(), 0.0f);
    const float more = other.distance + longest + _bus.GetNose() + room + missing * missing / (2.0f * OwnBus::pull);
    return other.speed < pace ? pace * more / (pace - other.speed) : infinity;
}

// Behind somebody who stands or creeps. Those who come up in the lane beside make room once it has asked for a while.
bool Overtaking::WaitsToBeLetIn() const {
    constexpr float creeping = 3.0f; // m/s
    constexpr float notice = 2.0f;   // seconds
    constexpr float longest = 15.0f; // then it looks for another way past him
    return _bus.GetHeldUpFor() > notice && _bus.GetAskedFor() < longest && _ahead.GetLead().speed < creeping &&
           IsHeldUp();
}

// Others there may drive before it, unless they are in a queue, or hardly faster than whom it wants to pass.
bool Overtaking::CanOvertakeOn(float aside) const {
    constexpr float near = 40.0f;     // metres; whoever is farther ahead of the slow one doesn't count
    constexpr float leastPace = 8.0f; // m/s, and enough past whoever stands
    const Lead& lead = _ahead.GetLead();
    const Lead next = _ahead.Find(aside, lead.distance + near);
    if (next.who && (next.speed < leastPace || !HasRoomBehind(next))) {
        return false;
    }
    const float fastest = _bus.GetTopSpeed();
    const float wanted =
        lead.speed < OwnBus::standstill ? std::min(std::max(_bus.GetForwardSpeed(), leastPace), fastest) : fastest;
    const float pace = next.who ? std::min(next.speed, wanted) : wanted;
    const float length = GetWayPast(lead, pace) + spare;
    return lead.speed < leastGain * pace && _road.IsAwayFromJunctions() && _bus.GetRest() > length &&
           FindLaneEnd(aside, length) == infinity && (WaitsToBeLetIn() || _beside.IsLaneFree(aside));
}

// To get into the lane of somebody ahead.
bool Overtaking::HasRoomBehind(const Lead& other) const {
    constexpr float gap = 12.0f;     // metres to whom it follows then,
    constexpr float leastGap = 3.0f; // and to those who drive away from it, or stand before it, too
    constexpr float gentle = 1.3f;   // m/s²
    const float closing = _bus.GetForwardSpeed() - other.speed;
    const float needed = closing < OwnBus::standstill ? leastGap : gap + closing * closing / (2.0f * gentle);
    return other.distance > _bus.GetNose() + needed;
}

// It has hardly left its lane, and somebody comes up in the other one.
bool Overtaking::MustStayInLane() const {
    return std::abs(_place.GetNow()) < nearLane && !WaitsToBeLetIn() && !_beside.IsLaneFree(_place.GetWanted());
}

// Whom it has passed has got faster, and is beside it.
bool Overtaking::IsKeptOut() const {
    return _place.IsInLane() && std::abs(_place.GetNow()) > PlaceBesideLane::nextLane - nearLane &&
           !_beside.IsLaneFree(0.0f);
}

void Overtaking::StayBeside() {
    const float beside = std::copysign(PlaceBesideLane::nextLane, _place.GetNow());
    if (FindLaneEnd(beside, farthestLead) == infinity) {
        _place.ChangeLanes(beside);
    }
}

// Not while it comes to a red light: whoever waits beside it there is too close.
void Overtaking::ComeBack() {
    constexpr float sight = 250.0f; // metres
    constexpr float inLane = 0.5f;  // from its middle
    constexpr double stay = 12.0;   // seconds; nobody goes to and fro between two lanes that are equally fast
    const float beside = _place.GetWanted();
    if (!_place.IsThere() || _lines.GetStopLine() < infinity) {
        return;
    }
    const bool isThere = std::abs(_bus.GetDistanceOffCourse() - beside) < inLane;
    if (isThere && _halt.GetDistance() == infinity && _road.ChangesTo(beside)) {
        _way.KeepLane();
        return;
    }
    _place.SetLaneEnd(FindLaneEnd(beside, sight) - wayBack);
    const Lead next = FindNext();
    const bool isNear = next.distance < GetNotice(next.speed);
    if (isNear && IsWorthPassing(next)) {
        return;
    }
    if (HasRoomBehind(next) && _beside.IsLaneFree(0.0f)) {
        _staysUntil = Time::GetNow() + stay;
        _place.ChangeLanes(0.0f);
    } else if (_place.GetLaneEnd() < infinity) {
        _topSpeed = GetPaceBehind(next);
    }
}

// Whom it gets in behind: the next one in its own lane, or somebody beside it there, who isn't before its bumper. Not
// whom it has half passed, if he falls back.
Overtaking::Lead Overtaking::FindNext() const {
    constexpr float sameSpeed = 0.5f; // m/s
    const SceneObject& bus = _bus.GetObject();
    const Vector3 ownLane{-_place.GetNow(), 1.2f, 0};
    std::array<Ref<Collider>, 8> found;
    Lead next = _ahead.Find(0.0f, GetNotice(0.0f));
    for (const Ref<Collider>& collider : _bus.FindVehicles(ownLane, {1.5f, 0.6f, _bus.GetNose()}, found)) {
        const Ref<Body> body = collider->GetComponentInParents<Body>();
        if (!body) {
            continue;
        }
        const float ahead = bus.InverseTransformPoint(body->GetObject().GetPosition()).z;
        const float speed = Dot(body->GetVelocity(), bus.GetForward());
        const bool fallsBack = ahead < 0.0f && speed < _bus.GetForwardSpeed() - sameSpeed;
        if (ahead < next.distance && !fallsBack) {
            next = {.distance = ahead, .speed = speed, .isFixed = false, .who = &body->GetObject()};
        }
    }
    return next;
}

// Beside him it would stand at the end of the lane: it gets in behind him before that.
float Overtaking::GetPaceBehind(const Lead& next) const {
    constexpr float gap = 8.0f;      // metres
    constexpr float perMetre = 0.3f; // m/s; it falls back, or catches up
    constexpr float slowest = 5.0f;  // m/s: past a queue it drives on up to there
    return std::max(next.speed + (next.distance - _bus.GetNose() - gap) * perMetre, slowest);
}

// Somebody in its own lane, while it is in the one beside that: it gets past him before that one ends.
bool Overtaking::IsWorthPassing(const Lead& next) const {
    const Lead& lead = _ahead.GetLead();
    const float fastest = _bus.GetTopSpeed();
    const float pace = lead.distance < farthestLead ? std::min(lead.speed, fastest) : fastest;
    return next.who && next.speed < leastGain * pace &&
           FindLaneEnd(_place.GetWanted(), GetWayPast(next, pace) + spare) == infinity;
}

// Metres along the way to where the lane so far beside its own ends, or is of no use to it any more, as it halts soon;
// infinite when that lies farther ahead.
float Overtaking::FindLaneEnd(float aside, float reach) const {
    constexpr float step = 10.0f;
    constexpr float beforeHalt = 70.0f; // from there it pulls over out of its own lane
    const float here = _bus.GetDistance();
    const float use = _halt.GetDistance() - beforeHalt - here;
    for (float ahead = 0.0f; ahead < std::min(reach, use); ahead += step) {
        if (!_road.HasLane(ahead, aside)) {
            return here + ahead;
        }
    }
    return use < reach ? here + use : infinity;
}

} // namespace gameflow
