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
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/world/builders/BusBuilder.h"

#include <array>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideDriver)

static constexpr float sight = 110.0f;   // metres in which it stops gently
static constexpr float asideWay = 20.0f; // that it takes to get beside its lane
static constexpr float halfWidth = 1.3f;
static constexpr float standstill = 0.3f; // m/s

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
        driver._isHandingOver = false;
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
    constexpr double glance = 3.0; // seconds
    _isHandingOver = true;
    _handOverUntil = Time::GetNow() + glance;
    _steersSince = Time::GetNow();
    if (HasPlayerTakenOver()) {
        LetGo();
    }
}

// Headlamps and wipers that are on stay so: from now on they are the player's.
void RideDriver::LetGo() {
    SetEnabled(false);
    _light = _wipers = {};
    if (std::exchange(_hasIndicated, false)) {
        GetComponent<VehicleLights>()->StopBlinking();
    }
}

VehicleInputValues RideDriver::AskPlayer() const {
    VehicleInputValues his;
    for (const Ref<VehicleInputProvider>& provider : VehicleInputProvider::GetAll()) {
        if (provider && provider.Get() != this) {
            his.steering += provider->GetSteering();
            his.throttle = std::max(his.throttle, provider->GetThrottle());
            his.brake = std::max({his.brake, provider->GetBrake(), provider->GetHandbrake()});
        }
    }
    return his;
}

// In a bend, and before a red light, he has to do something himself first.
bool RideDriver::HasPlayerTakenOver() {
    constexpr float least = 0.1f;    // of the pedals
    constexpr float atRest = 0.2f;   // m/s; faster ones would roll on downhill
    constexpr float straight = 1.5f; // degrees of the wheels
    constexpr double firmly = 1.0;   // seconds
    const VehicleController& bus = *GetComponent<VehicleController>();
    const VehicleInputValues his = AskPlayer();
    const bool isCalm = std::abs(bus.steering.GetAngle()) < straight && GetBrake() < least;
    _steersSince = TurnsWheel(his.steering) ? _steersSince : Time::GetNow();
    return Time::GetNow() - _steersSince > firmly || bus.GetSpeed() < atRest ||
           (isCalm && (his.throttle > least || Time::GetNow() > _handOverUntil));
}

// At least as far as it is turned already: who only leans on it in a hairpin would let it spin back.
bool RideDriver::TurnsWheel(float hisSteering) const {
    constexpr float least = 0.1f;
    const VehicleController& bus = *GetComponent<VehicleController>();
    const float his = hisSteering * bus.steering.maxAngle * bus.steering.shareBySpeed.Evaluate(bus.GetSpeed() * 3.6f);
    const float angle = bus.steering.GetAngle();
    return std::abs(hisSteering) > least && (his * angle < 0.0f || std::abs(his) >= std::abs(angle));
}

// Who only watches leans on no pedal. Who takes over steers as soon as he wants to, and still doesn't leave the road
// when he lets go at once.
void RideDriver::HoldWheel() {
    VehicleInputValues& wanted = GetComponent<VehicleController>()->input.values;
    if (HasWheel()) {
        wanted.throttle = std::min(wanted.throttle, GetThrottle());
    } else if (TurnsWheel(wanted.steering)) {
        return;
    }
    RouteDriver::HoldWheel();
}

void RideDriver::BeginAnew() {
    if (_isHandingOver) {
        LetGo();
    }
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
    if (_isHandingOver && HasPlayerTakenOver()) {
        LetGo();
        return;
    }
    PayToll();
    _lines.Look(*this, GetNose(), GetComponent<VehicleController>()->GetSpeed());
    _lead = FindLead(_aside, sight);
    PassObstacles();
    _gap = FindGap();
    _clearUntil = FindClearWay();
    KeepToSpeedLimit();
    Indicate();
    SwitchHeadlamps();
    SwitchWipers();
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

// Off again only when it was off before. What the player switches meanwhile stays so.
void RideDriver::Meet(Need& need, bool isThere, bool isMet, const std::function<void(bool)>& switchIt) {
    if (std::exchange(need.isThere, isThere) == isThere) {
        return;
    }
    if (!isThere && std::exchange(need.isMetHere, false)) {
        switchIt(false);
    } else if (isThere && !isMet) {
        switchIt(true);
        need.isMetHere = true;
    }
}

void RideDriver::SwitchHeadlamps() {
    VehicleLights& lights = *GetComponent<VehicleLights>();
    Meet(_light, weather::EnvironmentDirector::NeedsHeadlamps(), lights.lowBeams.IsOn() || lights.highBeams.IsOn(),
         [&](bool isOn) { lights.lowBeams.SetOn(isOn); });
}

void RideDriver::SwitchWipers() {
    constexpr float drizzle = 0.05f; // of the heaviest rain
    auto& wipers = *GameManager::GetInstance()->hudController->GetComponent<vehicle::WiperController>();
    Meet(_wipers, weather::EnvironmentDirector::Current.Rain > drizzle, wipers.GetIsWiperOn(),
         [&](bool isOn) { wipers.SetIsWiperOn(isOn); });
}

// Where the bus is about to turn or to change lanes.
int RideDriver::FindSide() const {
    constexpr float ahead = 35.0f;      // metres
    constexpr float leastTurn = 28.0f;  // degrees
    constexpr float leastAside = 1.2f;  // metres
    constexpr float leastWheels = 8.0f; // degrees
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
    const float wheels = GetComponent<VehicleController>()->steering.GetAngle();
    if (_side != 0 && sideOf(wheels, leastWheels) == _side) {
        return _side; // the lever comes back with the wheel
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

// The same with what it does beside its lane.
float RideDriver::GetMove(float ahead) const {
    return GetShift(ahead) + Lerp(0.0f, _wantedAside - GetDistanceOffCourse(), ahead / asideWay);
}

bool RideDriver::GetLeftBlinker() { return HasWheel() && _side < 0 && !GetComponent<VehicleLights>()->BlinksLeft(); }
bool RideDriver::GetRightBlinker() { return HasWheel() && _side > 0 && !GetComponent<VehicleLights>()->BlinksRight(); }

bool RideDriver::IsHeld() const { return _isResting || GetComponent<vehicle::BusController>()->IsDoorOpen(); }

// Metres before the middle of the bus.
float RideDriver::GetNose() const { return GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front; }

// Nobody gets beside his lane at once.
float RideDriver::GetAside(float wanted, float ahead) const { return Lerp(_aside, wanted, ahead / asideWay); }

// Somebody beside the lane who is coming over into it; one from the other direction only if he gets there before they
// have passed each other.
bool RideDriver::CutsIn(const Body& other) const {
    constexpr float least = 0.35f;    // m/s to the side
    constexpr float oncoming = -1.0f; // m/s along the lane
    const Vector3 place = other.GetObject().GetPosition();
    const float ahead = GetObject().InverseTransformPoint(place).z;
    const Vector3 lane = GetLane(GetDistance() + ahead);
    const Vector3 way = (GetLane(GetDistance() + ahead + 1.0f) - lane).Normalized();
    const Vector3 right = Cross(Vector3::Up(), way);
    const float across = Dot(lane - place, right);
    const float closing = Dot(other.GetVelocity(), right) * std::copysign(1.0f, across);
    const float along = Dot(other.GetVelocity(), way);
    if (closing < least || along > oncoming) {
        return closing > least;
    }
    const float untilPassed = ahead / (GetComponent<VehicleController>()->GetForwardSpeed() - along); // seconds
    return std::abs(across) - 2.0f * halfWidth < closing * untilPassed;
}

// Whoever or whatever reaches into the way of the bus there, or is about to.
Ref<Collider> RideDriver::FindSomebody(Vector3 place, Vector3 way, float length) const {
    constexpr float margin = 0.3f; // metres to who stands beside the lane
    constexpr float beside = 1.5f; // from where others come over
    const LayerMask vehicles = foundation::MaskOf({foundation::Layer::AIVehicle});
    std::array<Ref<Collider>, 8> found;
    const auto find = [&](float width, LayerMask layers) {
        const Vector3 half{width, 0.6f, 0.5f * length};
        return std::span(found).first(
            Physics::OverlapBox(place, half, Quaternion::LookRotation(way), found, {.layers = layers}));
    };
    if (!find(halfWidth, foundation::wallLayers | foundation::MaskOf({foundation::Layer::Pedestrian})).empty()) {
        return found.front();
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

// The first one before a bus that drives so far beside its lane.
RideDriver::Lead RideDriver::FindLead(float aside, float reach) const {
    constexpr float near = 50.0f; // metres in which gaps count
    float step = 2.5f;
    reach = std::min(reach, RouteDriver::GetNextHalt() - GetDistance()); // of the way that is known
    for (float ahead = GetNose() + 1.5f; ahead < reach; ahead += step) {
        step = ahead < near ? 2.5f : 5.0f;
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 way = (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized();
        const Vector3 middle = place + Cross(Vector3::Up(), way) * GetAside(aside, ahead) + Vector3{0, 1.2f, 0};
        if (const Ref<Collider> found = FindSomebody(middle, way, step)) {
            const Ref<Body> body = found->GetComponentInParents<Body>();
            return {.distance = ahead,
                    .speed = body ? std::max(Dot(body->GetVelocity(), way), 0.0f) : 0.0f,
                    .isFixed = (foundation::wallLayers >> found->GetObject().GetLayer() & 1u) != 0,
                    .who = body ? &body->GetObject() : &found->GetObject()};
        }
    }
    return {};
}

// Round what stands in the lane, as far as the road reaches, and back behind it. Who only waits there gets time to
// drive on, unless a small step aside is enough.
void RideDriver::PassObstacles() {
    constexpr float patience = 40.0f; // seconds, longer than a queue stands
    constexpr float atSignal = 80.0f; // longer than a light is red
    constexpr float inTime = 60.0f;   // metres
    constexpr float room = 30.0f;     // that must be free behind it
    constexpr float leastRoom = 13.0f;
    constexpr float pace = 0.8f; // metres a second to the side
    const bool isWaiting = GetComponent<VehicleController>()->GetSpeed() < standstill && !IsHeld();
    _waited = isWaiting ? _waited + Time::GetDelta() : 0.0f;
    const bool isGivenUp = _lead.isFixed || _waited > (_lines.SeesSignal() ? atSignal : patience);
    const bool isInTheWay =
        _lead.distance < inTime && _aside == _wantedAside && (isGivenUp || _lead.speed < standstill);
    if (isInTheWay) {
        constexpr std::array farAside{1.0f, 2.0f, 3.5f, -1.0f, -2.0f, -3.5f, 0.0f};
        constexpr std::array littleAside{0.7f, -0.7f};
        _waited = isGivenUp ? std::max(_waited - 5.0f, 0.0f) : _waited; // then it looks again
        const float length = _lead.distance + (isGivenUp ? room : leastRoom);
        for (const float aside : isGivenUp ? std::span<const float>(farAside) : std::span<const float>(littleAside)) {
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

// Metres along the way to where its nose has to wait before a boom.
float RideDriver::FindBoom() const {
    float nearest = infinity;
    for (const auto& plaza : GameManager::GetInstance()->tolls->GetTollControllers()) {
        for (const facilities::TollStopPointData& lane : plaza->_tollPointReference->tollStopPointDatas) {
            const float line = FindOnWay(lane.stopPoint->GetPosition());
            if (!plaza->IsPayed() && line > GetDistance()) {
                nearest = std::min(nearest, line);
            }
        }
    }
    return nearest;
}

std::string RideDriver::DescribeWay() const {
    return Format("{7:F0} m on its way, {0:F1} m clear, a stop line in {1:F1} m, {2} in {3:F1} m at {4:F1} m/s, {5:F1} "
                  "m beside its lane, "
                  "which leads {6:F1} m to the right in 15 m",
                  GetClearWay(), _lines.GetWait() - GetDistance(), _lead.who ? _lead.who->GetName() : "nobody",
                  _lead.distance, _lead.speed, GetDistanceOffCourse(), GetShift(15.0f), GetDistance());
}

void RideDriver::PayToll() {
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    if (!IsHeld() && menu.IsOpen() && GetComponent<VehicleController>()->GetSpeed() < standstill) {
        menu.tollPayButton->OnClicked.Raise();
    }
}

// Metres to where the bus would touch somebody beside it by moving to his side, if he drives on as he does; both as
// seen from the bus.
float RideDriver::FindTouch(const Bounds& other, Vector3 velocity) const {
    constexpr float foresight = 4.0f; // seconds
    constexpr float patience = 15.0f; // of waiting; then those who come along will let it in
    constexpr float foresightThen = 1.0f;
    constexpr float pull = 0.8f;    // m/s²
    constexpr float ownLane = 1.0f; // metres beside the bus: who follows there looks out himself
    constexpr float leastMove = 0.5f;
    constexpr float beside = 15.0f;
    constexpr float margin = 0.25f;
    const float side = std::copysign(1.0f, other.center.x);
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    if (std::abs(other.center.x) < other.extents.x + ownLane) {
        return infinity;
    }
    // Slip roads lead to him without a bend.
    const bool isBeside = std::abs(other.center.z) < beside && velocity.Length() > 1.0f;
    const Vector3 his = Cross(Vector3::Up(), isBeside ? velocity.Normalized() : Vector3::Forward());
    const float end = _waited > patience ? foresightThen : foresight;
    for (float seconds = 0.0f; seconds < end; seconds += 0.25f) {
        const float way = std::min(speed + 0.5f * pull * seconds, topSpeed) * seconds;
        const float move = GetMove(way);
        const Vector3 there = other.center + velocity * seconds - Vector3{move, 0, way};
        if (Dot({move, 0, way}, his) * side > leastMove && std::abs(there.x) < other.extents.x + halfWidth + margin &&
            std::abs(there.z) < other.extents.z + GetNose() + 1.0f) {
            return way;
        }
    }
    return infinity;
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

static std::span<Ref<Collider>> FindVehicles(const SceneObject& bus, Vector3 middle, Vector3 half,
                                             std::span<Ref<Collider>> found) {
    return found.first(Physics::OverlapBox(bus.TransformPoint(middle), half, bus.GetRotation(), found,
                                           {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})}));
}

// Up to where the bus changes lanes or pulls out before somebody who comes along beside it.
float RideDriver::FindGap() const {
    const SceneObject& bus = GetObject();
    std::array<Ref<Collider>, 64> found;
    float nearest = infinity;
    for (const Ref<Collider>& collider : FindVehicles(bus, {0, 1, -15}, {12, 2, 30}, found)) {
        if (const Ref<Body> body = collider->GetComponentInParents<Body>()) {
            nearest = std::min(nearest, FindTouch(MeasureFrom(bus, *collider, *body),
                                                  bus.InverseTransformDirection(body->GetVelocity())));
        }
    }
    return nearest;
}

// How much closer than to a wall the bus may plan to come to who drives on meanwhile; less than 0 for who stands.
static float GetRoomBehind(float speed) {
    constexpr float gap = 9.0f;     // metres
    constexpr float braking = 2.0f; // m/s²
    return speed * speed / (2.0f * braking) - gap;
}

// The same before somebody whose lane ends in that of the bus, and who will be there first: it follows him as if he
// were before it already.
float RideDriver::FindMerge(const Body& other) const {
    constexpr int farthest = 15; // waypoints
    constexpr float leastAlike = 0.7f;
    constexpr float slowest = 3.0f; // m/s; who has just started gets faster
    constexpr float lead = 2.2f;    // seconds that he needs; else he lets the bus pass
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 place = other.GetObject().GetPosition();
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(FindLane(place));
    const float speed = Dot(other.GetVelocity(), GetObject().GetForward());
    if (!lane || speed < standstill || FindOnWay(lane->worldPosition) < infinity) {
        return infinity;
    }
    float toMerge = Dot(lane->worldPosition - place, lane->GetForward());
    for (int i = 0; i < farthest; ++i) {
        const std::vector<int> next = roads->GetConnectedWaypoints(lane->globalId);
        const traffic::RuntimeWaypoint* after = next.empty() ? nullptr : roads->TryGetWaypoint(next.front());
        if (!after || Dot(after->GetForward(), GetObject().GetForward()) < leastAlike) {
            return infinity;
        }
        toMerge += Distance(lane->worldPosition, after->worldPosition);
        lane = after;
        if (const float merge = FindOnWay(lane->worldPosition); merge < infinity) {
            const float room = merge - GetDistance() - GetNose();
            const float ownSpeed = std::max(GetComponent<VehicleController>()->GetForwardSpeed(), 0.1f);
            const bool isFirst = toMerge / std::max(speed, slowest) + lead < room / ownSpeed;
            return isFirst ? room - toMerge + GetRoomBehind(speed) : infinity;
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
float RideDriver::FindClearWay() const {
    return std::min({_lines.GetWait() - GetNose(), FindBoom() - GetNose(), GetDistance() + _gap,
                     GetDistance() + FindMerge(), FindMeeting(),
                     GetDistance() + _lead.distance - GetNose() + GetRoomBehind(_lead.speed)});
}

float RideDriver::GetThrottle() {
    const bool isLeftToPlayer = _isHandingOver && (Time::GetNow() > _handOverUntil || AskPlayer().brake > 0.0f);
    return IsHeld() || isLeftToPlayer ? 0.0f : RouteDriver::GetThrottle();
}

// Nobody shall lose his hold unless somebody cuts in too closely.
float RideDriver::GetBrake() {
    constexpr float gentle = 0.35f;
    constexpr float strength = 6.2f; // m/s² that the whole pedal brings at least
    constexpr float firmly = 3.6f;   // m/s² for who comes along beside it: he may still let it in
    constexpr float least = 2.0f;    // metres that are left in the end
    if (IsHeld()) {
        return 0.0f;
    }
    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    const auto getNeeded = [](float closing, float room) {
        return closing > 0.0f ? closing * closing / (2.0f * std::max(room, 0.1f)) : 0.0f;
    };
    const float needed = std::max({getNeeded(speed - _lead.speed, _lead.distance - GetNose() - least),
                                   getNeeded(speed, _lines.GetWait() - GetDistance() - GetNose()),
                                   std::min(getNeeded(speed, _gap), firmly)});
    const float most = speed > 1.0f ? std::max(gentle, needed / strength) : 1.0f;
    return std::min(RouteDriver::GetBrake(), most);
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

// From where the way ends so far; or from the bus, for the first way and for places that lie before that end.
bool RideDriver::TryFindWay(Vector3 destination) {
    constexpr float ahead = 20.0f; // metres in which a bus can turn off
    const int to = FindLane(destination);
    const BusWay straight = BusWay::Find(_lastWaypoint, to);
    const Vector3 here = GetObject().TransformPoint({0, 0, _lastWaypoint < 0 ? 0.0f : ahead});
    const BusWay anew = BusWay::FindAhead(here, GetObject().GetForward(), to);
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
