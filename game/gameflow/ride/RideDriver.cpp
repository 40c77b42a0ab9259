#include "game/gameflow/ride/RideDriver.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <array>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideDriver)

static constexpr float nose = 6.0f;    // metres before the middle of the bus
static constexpr float sight = 110.0f; // in which it stops gently

SceneObject& RideDriver::GetBus() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->bus->TruckTransform) {
        throw std::runtime_error("There is no ride, or its bus isn't there yet.");
    }
    return *ride->bus->TruckTransform;
}

RideDriver& RideDriver::TakeWheel() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    RideDriver& driver = GetBus().GetOrAddComponent<RideDriver>();
    if (!driver.HasWheel()) {
        driver.BeginAnew(); // the player drove meanwhile
        driver.SetEnabled(true);
    }
    ride->checkPoints->OnPlayerRepositioned.Remove(&driver, &RideDriver::BeginAnew);
    ride->checkPoints->OnPlayerRepositioned.Add(&driver, &RideDriver::BeginAnew);
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance();
    roads->RuntimePathRefreshCompleted.Remove(&driver, &RideDriver::HandleRoadsChanged);
    roads->RuntimePathRefreshCompleted.Add(&driver, &RideDriver::HandleRoadsChanged);
    return driver;
}

void RideDriver::GiveBack() {
    SetEnabled(false);
    if (std::exchange(_hasIndicated, false)) {
        GetComponent<VehicleLights>()->StopBlinking();
    }
}

void RideDriver::BeginAnew() {
    ForgetWay();
    _lastWaypoint = -1;
    _destination = {};
    _aside = _wantedAside = _waited = 0.0f;
    _nextSearch = 0.0;
}

// A lane may be closed after the way was found.
void RideDriver::HandleRoadsChanged() {
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    _isWayClosed |= roads->HasDisabledWaypoints() && std::ranges::any_of(GetWayAhead(), [&](Vector3 place) {
                        return roads->IsDisabled(FindLane(place));
                    });
}

void RideDriver::EachFrame() {
    PayToll();
    _lead = FindLead(_aside, sight);
    PassObstacles();
    _clearUntil = FindClearWay();
    KeepToSpeedLimit();
    Indicate();
    const Vector3 destination = _errand.value_or(GameManager::GetInstance()->destination->DestinationPosition);
    const bool needsWay = _isWayClosed || Distance(destination, _destination) > 1.0f;
    if (needsWay && Time::GetNow() >= _nextSearch) {
        FindWay(destination);
    }
}

// What isn't found now may be once more of the road is there.
void RideDriver::FindWay(Vector3 destination) {
    constexpr double pause = 0.5; // seconds
    if (TryFindWay(destination)) {
        _destination = destination;
        _isWayClosed = false;
    } else {
        _nextSearch = Time::GetNow() + pause;
    }
}

// Slower ones are reached gently.
void RideDriver::KeepToSpeedLimit() {
    constexpr float fastest = 60.0f / 3.6f; // m/s
    constexpr float margin = 0.5f;
    constexpr float braking = 1.0f; // m/s²
    const int limit = GameManager::GetInstance()->gps->way->GetComponent<SpeedLimitController>()->GetLimit();
    const float allowed = std::min(fastest, static_cast<float>(limit) / 3.6f - margin);
    topSpeed = std::max(allowed, topSpeed - braking * Time::GetDelta());
}

void RideDriver::Indicate() {
    _side = FindSide();
    if (_side == 0 && std::exchange(_hasIndicated, false)) {
        GetComponent<VehicleLights>()->StopBlinking();
    }
    _hasIndicated |= _side != 0;
}

// Where the bus is about to turn or to change lanes.
int RideDriver::FindSide() const {
    constexpr float ahead = 35.0f;     // metres
    constexpr float leastTurn = 28.0f; // degrees
    constexpr float leastAside = 1.2f; // metres
    const auto getWay = [this](float distance) { return GetLane(distance + 3.0f) - GetLane(distance); };
    const auto sideOf = [](float toTheRight, float least) {
        return toTheRight >= least ? 1 : toTheRight <= -least ? -1 : 0;
    };
    const Vector3 here = GetObject().GetForward();
    const Vector3 there = getWay(GetDistance() + ahead);
    const float turn =
        std::atan2(here.z * there.x - here.x * there.z, here.x * there.x + here.z * there.z) * radiansToDegrees;
    if (const int side = sideOf(turn, leastTurn)) {
        return side;
    }
    return sideOf(GetShift(ahead) + _wantedAside - _aside, leastAside);
}

// How far to the right of where it would go on the bus will be so far ahead. In an even bend that is nothing: its end
// lies straight ahead of its middle.
float RideDriver::GetShift(float ahead) const {
    const auto getWay = [this](float distance) { return (GetLane(distance + 3.0f) - GetLane(distance)).Normalized(); };
    const Vector3 middle = (getWay(GetDistance()) + getWay(GetDistance() + ahead)).Normalized();
    return Dot(GetLane(GetDistance() + ahead) - GetLane(GetDistance()), Cross(Vector3::Up(), middle));
}

bool RideDriver::GetLeftBlinker() { return _side < 0 && !GetComponent<VehicleLights>()->BlinksLeft(); }
bool RideDriver::GetRightBlinker() { return _side > 0 && !GetComponent<VehicleLights>()->BlinksRight(); }

Ref<traffic::TrafficSignal> RideDriver::FindSignal() const {
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const Vector3 front = GetObject().TransformPoint({0, 0, nose});
    return rules ? rules->TryGetSignalAhead(front, GetObject().GetForward(), sight) : nullptr;
}

// Nobody gets beside his lane at once.
float RideDriver::GetAside(float wanted, float ahead) const {
    constexpr float way = 20.0f; // metres
    return Lerp(_aside, wanted, ahead / way);
}

// Whoever or whatever is in the way of a bus that drives so far beside its lane.
RideDriver::Lead RideDriver::FindLead(float aside, float reach) const {
    constexpr float near = 50.0f; // metres in which gaps count
    const LayerMask layers =
        foundation::wallLayers | foundation::MaskOf({foundation::Layer::AIVehicle, foundation::Layer::Pedestrian});
    float step = 2.5f;
    reach = std::min(reach, RouteDriver::GetNextHalt() - GetDistance()); // of the way that is known
    for (float ahead = nose + 2.0f; ahead < reach; ahead += step) {
        step = ahead < near ? 2.5f : 5.0f;
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 way = (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized();
        const Vector3 middle = place + Cross(Vector3::Up(), way) * GetAside(aside, ahead) + Vector3{0, 1.2f, 0};
        std::array<Ref<Collider>, 1> found;
        if (Physics::OverlapBox(middle, {1.3f, 0.6f, 0.5f * step}, Quaternion::LookRotation(way), found,
                                {.layers = layers}) > 0) {
            const Ref<Body> body = found[0]->GetComponentInParents<Body>();
            return {.distance = ahead,
                    .speed = body ? std::max(Dot(body->GetVelocity(), way), 0.0f) : 0.0f,
                    .isFixed = (foundation::wallLayers >> found[0]->GetObject().GetLayer() & 1u) != 0,
                    .who = body ? &body->GetObject() : &found[0]->GetObject()};
        }
    }
    return {};
}

// Round what stands in the lane, as far as the road reaches, and back behind it. Who only waits there gets time to
// drive on.
void RideDriver::PassObstacles() {
    constexpr float patience = 40.0f; // seconds, longer than a queue stands
    constexpr float atSignal = 80.0f; // longer than a light is red
    constexpr float inTime = 60.0f;   // metres
    constexpr float room = 30.0f;     // that must be free behind it
    constexpr float pace = 0.8f;      // metres a second to the side
    const bool isWaiting = GetComponent<VehicleController>()->GetSpeed() < 0.3f && !_isResting;
    _waited = isWaiting ? _waited + Time::GetDelta() : 0.0f;
    const bool isInTheWay = _lead.distance < inTime && _aside == _wantedAside &&
                            (_lead.isFixed || _waited > (FindSignal() ? atSignal : patience));
    if (isInTheWay) {
        _waited = std::max(_waited - 5.0f, 0.0f); // then it looks again
        for (const float aside : {1.0f, 2.0f, 3.5f, -1.0f, -2.0f, -3.5f, 0.0f}) {
            const float length = _lead.distance + room;
            if (IsRoad(aside, length) && FindLead(aside, length).distance > length) {
                _wantedAside = aside;
                _backAt = GetDistance() + length;
                break;
            }
        }
    } else if (_wantedAside != 0.0f && GetDistance() > _backAt && FindLead(0.0f, inTime).distance > inTime) {
        _wantedAside = 0.0f;
    }
    const float step = pace * Time::GetDelta() * (isWaiting ? 4.0f : 1.0f);
    _aside += Clamp(_wantedAside - _aside, -step, step);
}

// Without a kerb, though it may slope to the side.
bool RideDriver::IsRoad(float aside, float length) const {
    constexpr float halfWidth = 1.3f;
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

Vector3 RideDriver::GetLane(float distance) const {
    const Vector3 place = RouteDriver::GetLane(distance);
    const Vector3 way = RouteDriver::GetLane(distance + 1.0f) - place;
    return place + Cross(Vector3::Up(), way.Normalized()) * _aside;
}

// Metres from the middle of the bus to where it has to wait before a boom.
float RideDriver::FindBoom() const {
    float nearest = infinity;
    for (const auto& plaza : GameManager::GetInstance()->tolls->GetTollControllers()) {
        for (const facilities::TollStopPointData& lane : plaza->_tollPointReference->tollStopPointDatas) {
            const Vector3 place = lane.stopPoint->GetPosition();
            const float ahead = GetObject().InverseTransformPoint(place).z;
            const bool isOnWay =
                ahead > 0.0f && ahead < sight && Distance(GetLane(GetDistance() + ahead), place) < 2.0f;
            if (isOnWay && !plaza->IsPayed()) {
                nearest = std::min(nearest, ahead);
            }
        }
    }
    return nearest;
}

std::string RideDriver::DescribeWay() const {
    const Ref<traffic::TrafficSignal> signal = FindSignal();
    return Format("{0:F1} m clear, {1}, {2} in {3:F1} m at {4:F1} m/s", GetClearWay(),
                  signal ? Format("a light that is {0}", ToText(signal->GetPhase())) : "no light",
                  _lead.who ? _lead.who->GetName() : "nobody", _lead.distance, _lead.speed);
}

void RideDriver::PayToll() {
    constexpr float standstill = 0.2f; // m/s
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    if (!_isResting && menu.IsOpen() && GetComponent<VehicleController>()->GetSpeed() < standstill) {
        menu.tollPayButton->OnClicked.Raise();
    }
}

// Metres to where the bus would touch somebody beside it, if he drives on as he does; seen from the bus.
float RideDriver::FindTouch(Vector3 place, Vector3 velocity) const {
    constexpr float foresight = 4.0f; // seconds
    constexpr float pull = 0.8f;      // m/s²
    constexpr float ownLane = 2.2f;   // metres: who follows there looks out himself
    constexpr float width = 2.8f;     // between two middles
    constexpr float length = 13.0f;
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    if (std::abs(place.x) < ownLane || velocity.z < 1.0f) {
        return infinity;
    }
    for (float seconds = 0.0f; seconds < foresight; seconds += 0.5f) {
        const float way = std::min(speed + 0.5f * pull * seconds, topSpeed) * seconds;
        const Vector3 there = place + velocity * seconds - Vector3{GetShift(way), 0, way};
        if (std::abs(there.x) < width && std::abs(there.z) < length) {
            return way;
        }
    }
    return infinity;
}

// Up to where the bus changes lanes or pulls out before somebody who comes along beside it.
float RideDriver::FindGap() const {
    constexpr float patience = 15.0f; // seconds; then they will let it in
    if (_waited > patience) {
        return infinity;
    }
    const SceneObject& bus = GetObject();
    std::array<Ref<Collider>, 64> found;
    const int count = Physics::OverlapBox(bus.TransformPoint({0, 1, -15}), {12, 2, 30}, bus.GetRotation(), found,
                                          {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})});
    float nearest = infinity;
    for (const Ref<Collider>& collider : std::span(found).first(static_cast<std::size_t>(count))) {
        if (const Ref<Body> body = collider->GetComponentInParents<Body>()) {
            nearest = std::min(nearest, FindTouch(bus.InverseTransformPoint(body->GetObject().GetPosition()),
                                                  bus.GetRotation().Inverse() * body->GetVelocity()));
        }
    }
    return nearest;
}

// Up to the next red light or boom, or to whoever is on the way.
float RideDriver::FindClearWay() const {
    constexpr float gap = 9.0f;     // metres
    constexpr float braking = 2.0f; // m/s²
    float clear = infinity;
    if (const Ref<traffic::TrafficSignal> signal = FindSignal()) {
        const float toLine = Distance(GetObject().GetPosition(), signal->GetStopPosition()) - nose;
        if (signal->GetPhase() == traffic::SignalPhase::Red ||
            (signal->GetPhase() == traffic::SignalPhase::Yellow && CanHaltIn(toLine))) {
            clear = toLine;
        }
    }
    clear = std::min({clear, FindBoom() - nose, FindGap()});
    const float toStop = _lead.speed * _lead.speed / (2.0f * braking); // it drives on meanwhile
    return GetDistance() + std::min(clear, _lead.distance - nose - gap + toStop);
}

// Nobody shall lose his hold unless somebody cuts in too closely.
float RideDriver::GetBrake() {
    constexpr float gentle = 0.35f;
    constexpr float hard = 2.5f;  // m/s²
    constexpr float least = 2.0f; // metres that are left in the end
    if (_isResting) {
        return 0.0f;
    }
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    const float closing = speed - _lead.speed;
    const float room = std::max(_lead.distance - nose - least, 0.1f);
    const bool isGentle = speed > 1.0f && (closing < 0.0f || closing * closing < 2.0f * hard * room);
    return std::min(RouteDriver::GetBrake(), isGentle ? gentle : 1.0f);
}

// Without throwing anybody off his feet.
bool RideDriver::CanHaltIn(float distance) const {
    constexpr float braking = 3.0f; // m/s²
    const float speed = GetComponent<VehicleController>()->GetSpeed();
    return speed * speed < 2.0f * braking * distance;
}

static bool IsClosed(Vector3 place) {
    return traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->IsDisabled(FindLane(place));
}

// The road graph jumps from lane to lane; a bus takes its time, but not where one of them is closed.
static void EaseLaneChanges(std::vector<Vector3>& places) {
    constexpr std::size_t steps = 6;    // from waypoint to waypoint
    constexpr float leastJump = 2.2f;   // metres to the side
    constexpr float leastAlike = 0.97f; // of the directions before and after it
    for (std::size_t i = 2; i + 1 < places.size(); ++i) {
        const Vector3 before = (places[i - 1] - places[i - 2]).Normalized();
        const Vector3 after = (places[i + 1] - places[i]).Normalized();
        const Vector3 jump = places[i] - places[i - 1];
        const Vector3 aside = jump - after * Dot(jump, after);
        if (aside.Length() < leastJump || Dot(before, after) < leastAlike) {
            continue;
        }
        std::size_t from = i - 1;
        while (from > 0 && i - from < steps && !IsClosed(places[from - 1] + aside)) {
            --from;
        }
        std::size_t to = i;
        while (to + 1 < places.size() && to - from < steps && !IsClosed(places[to] - aside)) {
            ++to;
        }
        for (std::size_t k = from; k < to; ++k) {
            const float share = SmoothStep(0.0f, 1.0f, static_cast<float>(k - from) / static_cast<float>(to - from));
            places[k] += aside * (k < i ? share : share - 1.0f);
        }
        i = to;
    }
}

// How far a bus in that lane can move to the left: within junctions hardly at all.
static float GetRoomLeft(Vector3 place) {
    constexpr float toEdge = 1.7f; // metres from the middle of the bus
    constexpr float most = 1.1f;
    const traffic::RuntimeWaypoint* lane =
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(FindLane(place));
    return lane ? Clamp(lane->halfWidthLeft - toEdge, 0.0f, most) : 0.0f;
}

// In a hairpin to the left the nose swings out towards whoever comes along, most of all at its end. So the bus keeps to
// the left from before it until behind it.
static void KeepLeftInHairpins(std::vector<Vector3>& places) {
    constexpr float widest = 40.0f; // metres of radius
    constexpr float leastRoom = 0.5f;
    constexpr float fully = 10.0f; // metres from the bend
    constexpr float reach = 25.0f;
    const std::vector<Vector3> lane = places;
    std::vector<float> away(lane.size(), infinity); // metres to the nearest such bend
    float turnBefore = 0.0f;
    for (std::size_t i = 1; i + 1 < lane.size(); ++i) {
        const Vector3 before = lane[i] - lane[i - 1];
        const Vector3 after = lane[i + 1] - lane[i];
        const float toTheLeft = Dot(Cross(after.Normalized(), before.Normalized()), Vector3::Up());
        const bool isBack =
            std::exchange(turnBefore, toTheLeft) < -0.05f; // from a turn to the right, as into another lane
        const bool isHairpin = !isBack && toTheLeft * widest > after.Length() && GetRoomLeft(lane[i]) > leastRoom;
        away[i] = isHairpin ? 0.0f : away[i - 1] + before.Length();
    }
    for (std::size_t i = lane.size() - 1; i-- > 1;) {
        away[i] = std::min(away[i], away[i + 1] + Distance(lane[i], lane[i + 1]));
        if (away[i] < reach) {
            const Vector3 right = Cross(Vector3::Up(), (lane[i + 1] - lane[i - 1]).Normalized());
            places[i] -= right * (GetRoomLeft(lane[i]) * SmoothStep(1.0f, 0.0f, (away[i] - fully) / (reach - fully)));
        }
    }
}

// From where the way ends so far; or from the bus, for the first way and for places that lie before that end.
bool RideDriver::TryFindWay(Vector3 destination) {
    constexpr float ahead = 20.0f; // metres in which a bus can turn off
    const int to = FindLane(destination);
    const BusWay straight = BusWay::Find(_lastWaypoint, to);
    const BusWay anew = BusWay::Find(
        FindLane(_lastWaypoint < 0 ? GetObject().GetPosition() : GetObject().TransformPoint({0, 0, ahead})), to);
    const bool goesOn = !_isWayClosed && straight.length <= anew.length;
    std::vector<Vector3> places = goesOn ? straight.places : anew.places;
    if (places.size() < 2) {
        return false;
    }
    if (!goesOn) {
        TurnOff();
    }
    KeepLeftInHairpins(places);
    EaseLaneChanges(places);
    AddWay(std::span(places).subspan(goesOn ? 1 : 0));
    _lastWaypoint = to;
    return true;
}

} // namespace gameflow
