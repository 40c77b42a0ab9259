// How a bus that drives itself minds others: who is before it or cuts in, who would be touched when it changes lanes,
// who comes first where lanes become one, and who stands in its way.

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/AsksForRoom.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

using namespace engine;

namespace gameflow {

static constexpr float halfWidth = 1.3f; // metres
static constexpr float pull = 0.8f;      // m/s² of a bus that starts
static constexpr float sidewards = 0.8f; // m/s, beside its lane and back

// Somebody who starts beside the lane and indicates that he comes over into it, as a bus that leaves its stop. Others
// may already be turning.
static bool Announces(const Body& other, float across) {
    constexpr float slow = 3.0f; // m/s
    const auto vehicle = other.GetComponent<ai_vehicles::PhysicsVehicleController>();
    const ai_vehicles::BlinkerState towardsBus =
        across > 0.0f ? ai_vehicles::BlinkerState::Right : ai_vehicles::BlinkerState::Left;
    return vehicle && vehicle->GetBlinker() == towardsBus && other.GetVelocity().Length() < slow;
}

// Somebody so far ahead: unless it would have to brake hard, or has let in others here for long enough. In a stand
// there is always one more.
bool RideDriver::CanLetIn(float ahead) const {
    constexpr float halfBus = 6.0f;  // metres
    constexpr float gentle = 2.0f;   // m/s²
    constexpr float courtesy = 3.0f; // seconds
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    return _heldUpFor < courtesy && ahead > GetNose() + halfBus + speed * speed / (2.0f * gentle);
}

// Somebody beside the lane who is coming over into it; one from the other direction, or from farther aside, as a bus
// that leaves its stop, only if he gets there before they have passed each other.
bool RideDriver::CutsIn(const Body& other) const {
    constexpr float least = 0.35f;    // m/s to the side
    constexpr float oncoming = -1.0f; // m/s along the lane
    constexpr float beside = 1.5f;    // metres to the way of the bus
    const Vector3 place = other.GetObject().GetPosition();
    const float ahead = GetObject().InverseTransformPoint(place).z;
    const Vector3 lane = GetLane(GetDistance() + ahead);
    const Vector3 way = (GetLane(GetDistance() + ahead + 1.0f) - lane).Normalized();
    const Vector3 right = Cross(Vector3::Up(), way);
    const float across = Dot(lane - place, right);
    const float closing = Dot(other.GetVelocity(), right) * std::copysign(1.0f, across);
    const float along = Dot(other.GetVelocity(), way);
    const float toWay = std::abs(across) - 2.0f * halfWidth;
    if (toWay < beside && Announces(other, across) && CanLetIn(ahead)) {
        return true; // else he has to wait
    }
    if (closing < least || (along > oncoming && toWay < beside)) {
        return closing > least;
    }
    const float pace = GetComponent<VehicleController>()->GetForwardSpeed() - along;
    return pace > 0.0f && toWay < closing * ahead / pace;
}

// Somebody on the road who is in the way of the bus there, or will be when it comes.
bool RideDriver::WalksIntoWay(const people::UtilityPedestrian& person, Vector3 place, Vector3 way) const {
    constexpr float margin = 0.8f;  // metres
    constexpr float respite = 1.0f; // seconds
    constexpr float least = 0.3f;   // m/s to the side; others stand there
    const Vector3 right = Cross(Vector3::Up(), way);
    const float across = Dot(place - person.GetCurrentPosition(), right);
    const float closing = Dot(person.GetVelocity(), right) * std::copysign(1.0f, across);
    const float toWay = std::abs(across) - halfWidth - margin;
    const float speed = std::max(GetComponent<VehicleController>()->GetForwardSpeed(), 1.0f);
    const float untilThere = Distance(place, GetObject().GetPosition()) / speed;
    return toWay < 0.0f || (closing > least && toWay < closing * (untilThere + respite));
}

// Whoever or whatever reaches into the way of the bus there, or is about to.
Ref<Collider> RideDriver::FindSomebody(Vector3 place, Vector3 way, float length) const {
    constexpr float margin = 0.3f; // metres to whoever stands beside the lane
    constexpr float beside = 3.0f; // from where others come over
    constexpr float street = 8.0f; // from where people on the road walk over
    const LayerMask vehicles = foundation::MaskOf({foundation::Layer::AIVehicle});
    std::array<Ref<Collider>, 8> found;
    const auto find = [&](float width, LayerMask layers) {
        const Vector3 half{width, 0.6f, 0.5f * length};
        return std::span(found).first(
            Physics::OverlapBox(place, half, Quaternion::LookRotation(way), found, {.layers = layers}));
    };
    if (!find(halfWidth, foundation::wallLayers).empty()) {
        return found.front();
    }
    const std::span<Ref<Collider>> walkers = find(street, foundation::MaskOf({foundation::Layer::Pedestrian}));
    const auto walker = std::ranges::find_if(walkers, [&](const Ref<Collider>& each) {
        const Ref<people::UtilityPedestrian> person = each->GetComponentInParents<people::UtilityPedestrian>();
        return person && WalksIntoWay(*person, place, way);
    });
    if (walker != walkers.end()) {
        return *walker;
    }
    const std::span<Ref<Collider>> near = find(halfWidth + beside, vehicles);
    const auto cutsIn = std::ranges::find_if(near, [this](const Ref<Collider>& each) {
        const Ref<Body> body = each->GetComponentInParents<Body>();
        return body && CutsIn(*body);
    });
    if (cutsIn != near.end()) {
        return *cutsIn;
    }
    return !near.empty() && !find(halfWidth + margin, vehicles).empty() ? found.front() : nullptr;
}

// Nobody gets beside his lane at once, nor back into it from beside the road. Who stands can turn his wheels farther.
float RideDriver::GetAside(float wanted, float ahead) const {
    constexpr float play = 1.0f;            // metres; in bends its middle doesn't keep to the lane
    constexpr float fromStandstill = 10.0f; // metres that it takes him
    const float here = GetDistanceOffCourse();
    const bool isBesideRoad = here < std::min(_aside, 0.0f) - play || here > std::max(_aside, 0.0f) + play;
    const bool stands = GetComponent<VehicleController>()->GetSpeed() < standstill;
    return Lerp(isBesideRoad ? here : _aside, wanted, ahead / (stands ? fromStandstill : asideWay));
}

// The first one before a bus that drives so far beside its lane. Where the way that is known ends, as at a pump, its
// nose reaches farther: others may still be there, but no wall is in its way.
RideDriver::Lead RideDriver::FindLead(float aside, float reach) const {
    constexpr float near = 50.0f; // metres in which gaps count
    float step = 2.5f;
    const float toEnd = RouteDriver::GetNextHalt() - GetDistance();
    reach = std::min(reach, toEnd + GetNose() - 0.5f * step);
    for (float ahead = GetNose() + 1.5f; ahead < reach; ahead += step) {
        step = ahead < near ? 2.5f : 5.0f;
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 way = (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized();
        const Vector3 middle = place + Cross(Vector3::Up(), way) * GetAside(aside, ahead) + Vector3{0, 1.2f, 0};
        if (const Ref<Collider> found = FindSomebody(middle, way, step)) {
            const Ref<Body> body = found->GetComponentInParents<Body>();
            const bool isFixed = (foundation::wallLayers >> found->GetObject().GetLayer() & 1u) != 0;
            if (isFixed && ahead > toEnd) {
                return {};
            }
            return {.distance = ahead,
                    .speed = body ? std::max(Dot(body->GetVelocity(), way), 0.0f) : 0.0f,
                    .isFixed = isFixed,
                    .who = body ? &body->GetObject() : &found->GetObject()};
        }
    }
    return {};
}

// A bus at its stop, or a lorry that has broken down. Others wait for somebody before them, a line or a free road.
bool RideDriver::HaltsOnItsOwn(const Lead& other) const {
    constexpr float longest = 13.0f; // metres of a vehicle and the gap before it
    constexpr float queue = 15.0f;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const float before = GetDistance() + other.distance + longest;
    if (!other.who || other.who->GetLayer() != static_cast<int>(foundation::Layer::AIVehicle) ||
        other.speed > standstill || std::min(_lines.GetWait(), FindBoom()) < before + queue ||
        IsInYard(*roads, FindLane(RouteDriver::GetLane(before - longest)))) {
        return false;
    }
    const Vector3 way = (RouteDriver::GetLane(before + queue) - RouteDriver::GetLane(before)).Normalized();
    return !FindSomebody(RouteDriver::GetLane(before + 0.5f * queue) + Vector3{0, 1.2f, 0}, way, queue);
}

// Whoever stands before it won't drive on soon.
bool RideDriver::HasGivenUpLead() const {
    constexpr float red = 80.0f;   // seconds, longer than a light is red
    constexpr float queue = 40.0f; // longer than one stands
    constexpr float halt = 4.0f;
    return _lead.isFixed || (HasWheel() && (_haltsFor > halt || _waited > (_lines.SeesSignal() ? red : queue)));
}

static constexpr float leastRoom = 13.0f; // metres that must be free behind whom it passes

// Round what stands in the lane, as far as the road reaches, and back behind it. Vehicles that only wait there get time
// to drive on, unless a small step aside is enough.
void RideDriver::PassObstacles() {
    constexpr float hesitation = 1.0f; // seconds until it backs off from what it has given up
    constexpr double pause = 2.0;      // until it looks again
    constexpr float inTime = 60.0f;    // metres
    constexpr float drivesOn = 3.0f;   // m/s
    const float speed = GetComponent<VehicleController>()->GetSpeed();
    const bool isWaiting = speed < standstill && !IsHeld();
    _waited = isWaiting ? _waited + Time::GetDelta() : 0.0f;
    _heldUpFor = speed < drivesOn && !IsHeld() ? _heldUpFor + Time::GetDelta() : 0.0f;
    _haltsFor = isWaiting && HaltsOnItsOwn(_lead) ? _haltsFor + Time::GetDelta() : 0.0f;
    const bool isGivenUp = HasGivenUpLead();
    _givenUpFor = isWaiting && isGivenUp ? _givenUpFor + Time::GetDelta() : 0.0f;
    const bool isWhereItHalts = _lead.distance > std::min(RouteDriver::GetNextHalt(), _halt) - GetDistance();
    const bool isInTheWay = !_isOvertaking && _lead.distance < inTime && !isWhereItHalts && !_passesBeside &&
                            _aside == _wantedAside && (isGivenUp || _lead.speed < standstill);
    if (isInTheWay && (!isWaiting || !isGivenUp || Time::GetNow() > _nextLook)) {
        _nextLook = Time::GetNow() + pause;
        if (!FindWayPast(isGivenUp) && HasWheel() && _givenUpFor > hesitation && IsClearOfLines(_lead.distance)) {
            LookForWayOut();
            _heldUpBy = _lead.who ? _lead.who->GetComponent<Body>() : Ref<Body>();
        }
    } else if (!_isOvertaking && _wantedAside != 0.0f && GetDistance() > _backAt) {
        const Lead next = FindLead(0.0f, inTime);
        const bool isWorthStaying = next.distance < inTime && next.speed < standstill;
        if (!isWorthStaying || !TryPass(_wantedAside, next.distance, leastRoom)) {
            _wantedAside = 0.0f;
        }
    }
    const bool steersRound = isWaiting && _movesOverFrom == 0.0;
    PassWhoStandsBeside();
    const bool mayMove = Time::GetNow() >= _movesOverFrom && (_gap == infinity || steersRound);
    const bool onlyTurnsWheels = steersRound || (isWaiting && _isOvertaking);
    const float step = mayMove ? sidewards * Time::GetDelta() * (onlyTurnsWheels ? 4.0f : 1.0f) : 0.0f;
    _aside += Clamp(_wantedAside - _aside, -step, step);
}

// Metres that must be free besides, so far beside its lane: others may come along there.
float RideDriver::GetRoomForOncoming(float aside, float ahead) const {
    constexpr float ownHalf = 1.5f; // metres
    constexpr float oncoming = 90.0f;
    return aside > ownHalf && !HasLane(ahead, besideOwn) ? oncoming : 0.0f;
}

// Whoever stands so far ahead; `room` metres must be free behind him.
bool RideDriver::TryPass(float aside, float ahead, float room) {
    const float length = ahead + room;
    const float free = length + GetRoomForOncoming(aside, ahead);
    if (!IsRoad(aside, length) || FindLead(aside, free).distance <= free) {
        return false;
    }
    _wantedAside = aside;
    _backAt = GetDistance() + length;
    return true;
}

bool RideDriver::FindWayPast(bool isGivenUp) {
    constexpr float room = 30.0f;
    constexpr std::array farAside{1.0f, 2.0f, 3.5f, -1.0f, -2.0f, -3.5f, 0.0f};
    constexpr std::array littleAside{0.7f, -0.7f};
    const std::span<const float> sides = isGivenUp ? std::span<const float>(farAside) : littleAside;
    const bool isFound = std::ranges::any_of(
        sides, [&](float aside) { return TryPass(aside, _lead.distance, isGivenUp ? room : leastRoom); });
    _movesOverFrom = isFound ? 0.0 : _movesOverFrom;
    return isFound;
}

static std::span<Ref<Collider>> FindVehicles(const SceneObject& bus, Vector3 middle, Vector3 half,
                                             std::span<Ref<Collider>> found) {
    return found.first(Physics::OverlapBox(bus.TransformPoint(middle), half, bus.GetRotation(), found,
                                           {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})}));
}

bool RideDriver::StandsSomebodyBeside() const {
    constexpr float reach = 4.3f, room = 3.0f; // metres to the side, and before and behind the bus
    std::array<Ref<Collider>, 32> found;
    const auto near = FindVehicles(GetObject(), {0, 1, 0}, {reach, 1, GetNose() + room}, found);
    return std::ranges::any_of(near, [](const Ref<Collider>& each) {
        const Ref<Body> body = each->GetComponentInParents<Body>();
        return body && body->GetVelocity().Length() < standstill;
    });
}

// He keeps it from coming back into its own lane, or from changing to where its way leads, and may wait for it in turn:
// it drives on beside him, a little away from him if need be, and moves over before him.
void RideDriver::PassWhoStandsBeside() {
    constexpr float patience = 1.5f, longest = 5.0f;           // seconds; between two lanes it waits for others first
    constexpr double pause = 0.5;                              // until it looks again
    constexpr float nearly = 0.9f, past = 16.0f, close = 2.0f; // metres
    _passesBeside &= GetDistance() < _backAt && _waited < patience;
    const std::array nextLane{std::copysign(besideOwn, _aside)};
    const bool isInNextLane =
        _wantedAside == 0.0f && std::abs(_aside) > besideOwn - nearly && HasLane(0.0f, nextLane.front());
    const bool isAtCorner = _lead.distance < GetNose() + close && _lead.speed < standstill;
    if (_waited < (isInNextLane ? patience : longest) || (_gap == infinity && !isAtCorner) || _isOvertaking ||
        _isPullingOver || _wayOut || Time::GetNow() < _nextTry) {
        return;
    }
    _nextTry = Time::GetNow() + pause;
    if (!IsClearOfLines(GetNose() + past) || !StandsSomebodyBeside()) {
        return;
    }
    const std::array littleAside{_aside + 0.7f, _aside - 0.7f, _aside + 1.2f, _aside - 1.2f};
    for (const float aside : isInNextLane ? std::span<const float>(nextLane) : std::span<const float>(littleAside)) {
        const float free = GetNose() + past + GetRoomForOncoming(aside, 0.0f);
        if ((isInNextLane || FindGap(aside) == infinity) && IsRoad(aside, past) &&
            FindLead(aside, free).distance > free) {
            _wantedAside = aside;
            _movesOverFrom = Time::GetNow();
            _backAt = GetDistance() + past;
            _passesBeside = true;
            _waited = 0.0f;
            return;
        }
    }
}

// For so many metres it doesn't have to wait at a red light or a boom.
bool RideDriver::IsClearOfLines(float ahead) const {
    return std::min(_lines.GetWait(), FindBoom()) > GetDistance() + ahead;
}

// Without a kerb, though it may slope to the side.
bool RideDriver::IsRoad(float aside, float length) const {
    constexpr float kerb = 0.08f; // metres
    for (float ahead = 0.0f; ahead < length; ahead += 5.0f) {
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 right =
            Cross(Vector3::Up(), (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized());
        const float edge = GetAside(aside, ahead) + std::copysign(halfWidth, aside);
        std::array<float, 3> heights{}; // from the middle of the lane to the edge
        for (int i = 0; i < 3; ++i) {
            Hit hit;
            const Vector3 above = place + right * (0.5f * edge * static_cast<float>(i)) + Vector3{0, 3.0f, 0};
            if (!Physics::Raycast({above, Vector3::Down()}, 6.0f, hit, {.layers = foundation::groundLayers})) {
                return false;
            }
            heights[static_cast<std::size_t>(i)] = hit.point.y;
        }
        if (std::abs(heights[0] - 2.0f * heights[1] + heights[2]) > kerb) {
            return false;
        }
    }
    return true;
}

// The box round somebody, in the space of the bus.
static Bounds MeasureFrom(const SceneObject& bus, const Collider& collider, const Body& body) {
    const Bounds own = collider.GetShapeSeenFrom(body.GetObject()).GetBounds();
    const Vector3 ahead = bus.InverseTransformDirection(body.GetObject().GetForward());
    const float along = std::abs(ahead.z);
    const float across = std::abs(ahead.x);
    return {.center = bus.InverseTransformPoint(body.GetObject().TransformPoint(own.center)),
            .extents = {along * own.extents.x + across * own.extents.z, own.extents.y,
                        along * own.extents.z + across * own.extents.x}};
}

// Along the lane of somebody who drives there; both as seen from the bus. A bus that leaves its stop is still at an
// angle to it.
Vector3 RideDriver::FindWayOf(Vector3 other, Vector3 velocity) const {
    constexpr float leastAlike = 0.7f; // others turn off or cross
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 course = velocity.Normalized();
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(FindLane(GetObject().TransformPoint(other)));
    const Vector3 along = lane ? GetObject().InverseTransformDirection(lane->GetForward()) : course;
    return Dot(along, course) > leastAlike ? along : course;
}

// Metres to where the bus would touch somebody beside it by moving to his side, if he drives on as he does; both as
// seen from the bus, which wants to get so far beside its lane.
float RideDriver::FindTouch(const Bounds& other, Vector3 velocity, float aside) const {
    constexpr float foresight = 4.0f; // seconds
    constexpr float notice = 3.0f;    // that others get; then those who come up behind it let it in
    constexpr float foresightThen = 1.0f;
    constexpr float ownLane = 1.0f;    // metres beside the bus: a vehicle that follows there looks out itself
    constexpr float leastShift = 0.5f; // metres; where two tiles meet lanes have small steps
    constexpr float leastMove = 0.1f;  // of a bus that means to get farther aside
    constexpr float beside = 15.0f;
    constexpr float margin = 0.25f;
    constexpr float steepest = 0.3f; // metres aside for one along the way
    constexpr float before = 1.0f;   // metres along the way: the other may come closer meanwhile
    const float side = std::copysign(1.0f, other.center.x);
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    if (std::abs(other.center.x) < other.extents.x + ownLane) {
        return infinity;
    }
    // Slip roads lead to him without a bend.
    const bool isBeside = std::abs(other.center.z) < beside && velocity.Length() > 1.0f;
    const Vector3 his = Cross(Vector3::Up(), isBeside ? FindWayOf(other.center, velocity) : Vector3::Forward());
    const bool isAlongside = std::abs(other.center.z) < other.extents.z + GetNose();
    const float wanted = aside - GetDistanceOffCourse();
    const float least = wanted * side > leastShift ? leastMove : leastShift;
    const float end = GetComponent<AsksForRoom>()->GetSeconds() > notice && !isAlongside ? foresightThen : foresight;
    for (float seconds = 0.0f; seconds < end; seconds += 0.25f) {
        const float way = std::min(speed + 0.5f * pull * seconds, topSpeed) * seconds;
        const float soFar = Clamp(wanted, -sidewards * seconds, sidewards * seconds);
        const float move = Clamp(GetShift(way) + soFar, -steepest * way, steepest * way);
        const Vector3 there = other.center + velocity * seconds - Vector3{move, 0, way};
        if (Dot({move, 0, way}, his) * side > least && std::abs(there.x) < other.extents.x + halfWidth + margin &&
            std::abs(there.z) < other.extents.z + GetNose() + 1.0f) {
            return std::max(way - before, 0.0f);
        }
    }
    return infinity;
}

// By somebody who has come past its middle and pulls in before its nose.
bool RideDriver::IsCutOff(const Bounds& other, const Body& body) const {
    constexpr float leastRoom = 0.7f; // metres between the two
    const bool isAlongside = other.center.z > 0.0f && other.center.z - other.extents.z < GetNose();
    return isAlongside && std::abs(other.center.x) - other.extents.x - halfWidth < leastRoom && CutsIn(body);
}

// Up to where the bus changes lanes or pulls out before somebody who comes along beside it.
float RideDriver::FindGap(float aside) const {
    const SceneObject& bus = GetObject();
    std::array<Ref<Collider>, 64> found;
    float nearest = infinity;
    for (const Ref<Collider>& collider : FindVehicles(bus, {0, 1, -15}, {12, 2, 30}, found)) {
        const Ref<Body> body = collider->GetComponentInParents<Body>();
        const bool isKnown = _wayOut && body && body->GetVelocity().Length() < standstill; // it leads past him
        if (body && !isKnown) {
            const Bounds other = MeasureFrom(bus, *collider, *body);
            const Vector3 velocity = bus.InverseTransformDirection(body->GetVelocity());
            nearest = std::min(nearest, IsCutOff(other, *body) ? 0.0f : FindTouch(other, velocity, aside));
        }
    }
    return nearest;
}

// How much closer than to a wall the bus may plan to come to whoever drives on meanwhile; less than 0 if he stands.
static float GetRoomBehind(float speed) {
    constexpr float gap = 9.0f;     // metres
    constexpr float braking = 2.0f; // m/s²
    return speed * speed / (2.0f * braking) - gap;
}

// Seconds that the bus takes for so many metres, if it drives on now.
float RideDriver::GetTimeTo(float room) const {
    const float speed = std::max(GetComponent<VehicleController>()->GetForwardSpeed(), 0.0f);
    const float then =
        std::min(std::sqrt(speed * speed + 2.0f * pull * std::max(room, 0.0f)), std::max(topSpeed, speed));
    return 2.0f * room / std::max(speed + then, 0.1f);
}

// The same before somebody whose lane ends in that of the bus, and who will be there first: it follows him as if he
// were before it already.
float RideDriver::FindMerge(const Body& other) const {
    constexpr int farthest = 15; // waypoints
    constexpr float leastAlike = 0.7f;
    constexpr float slowest = 3.0f; // m/s; a vehicle that has just started gets faster
    constexpr float lead = 2.2f;    // seconds that he needs; else he lets the bus pass
    constexpr float narrow = 18.0f; // metres before their lanes meet: up to there the bus drives beside him
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 place = other.GetObject().GetPosition();
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(FindLane(place));
    const float speed = Dot(other.GetVelocity(), GetObject().GetForward());
    if (!lane || speed < standstill || FindOnWay(lane->worldPosition) < infinity) {
        return infinity;
    }
    float toMerge = Dot(lane->worldPosition - place, lane->GetForward());
    for (int i = 0; i < farthest; ++i) {
        const traffic::RuntimeWaypoint* after = roads->TryGetWaypoint(roads->GetNextInLane(lane->globalId));
        if (!after || Dot(after->GetForward(), GetObject().GetForward()) < leastAlike) {
            return infinity;
        }
        toMerge += Distance(lane->worldPosition, after->worldPosition);
        lane = after;
        if (const float merge = FindOnWay(lane->worldPosition); merge < infinity) {
            const float room = merge - GetDistance() - GetNose();
            const bool isFirst = toMerge / std::max(speed, slowest) + lead < GetTimeTo(room);
            return isFirst ? std::max(room - toMerge + GetRoomBehind(speed), room - narrow) : infinity;
        }
    }
    return infinity;
}

float RideDriver::FindMerge() const {
    std::array<Ref<Collider>, 32> found;
    float nearest = infinity;
    for (const Ref<Collider>& collider : FindVehicles(GetObject(), {0, 1, 30}, {8, 3, 30}, found)) {
        if (const Ref<Body> body = collider->GetComponentInParents<Body>()) {
            nearest = std::min(nearest, FindMerge(*body));
        }
    }
    return nearest;
}

// Up to the next red light or boom, or to whoever is on the way.
RideDriver::ClearWay RideDriver::FindClearWay() const {
    const float here = GetDistance();
    const float nose = GetNose();
    if (_wayOut) {
        return {here + (_isOnWayOut ? std::min(_wayOut->FindRoom(), _gap) : 0.0f), "the end of its way out"};
    }
    if (_atWallFor > 0.0f) {
        return {here, "what it stands before"};
    }
    const std::array ends{ClearWay(),
                          ClearWay{_lines.GetWait() - nose, "a red light"},
                          ClearWay{FindBoom() - nose, "a boom"},
                          ClearWay{here + _gap, "somebody beside it"},
                          ClearWay{here + FindMerge(), "somebody whose lane ends"},
                          ClearWay{FindMeeting(), "somebody in a hairpin"},
                          ClearWay{_halt, "its halt"},
                          ClearWay{_isOvertaking ? _backBefore : infinity, "the end of the lane beside its own"},
                          ClearWay{here + _lead.distance - nose + GetRoomBehind(_lead.speed), "somebody ahead"}};
    return *std::ranges::min_element(ends, {}, &ClearWay::until);
}

} // namespace gameflow
