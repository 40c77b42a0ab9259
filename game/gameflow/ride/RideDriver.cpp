#include "game/gameflow/ride/RideDriver.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideDriver)

SceneObject& RideDriver::GetBus() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->bus->TruckTransform) {
        throw std::runtime_error("There is no ride, or its bus isn't there yet.");
    }
    return *ride->bus->TruckTransform;
}

RideDriver& RideDriver::TakeWheel() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const bool isNew = !GetBus().GetComponent<RideDriver>();
    RideDriver& driver = GetBus().GetOrAddComponent<RideDriver>();
    if (isNew || !driver.HasWheel()) { // the player has driven
        driver.BeginAnew();
        driver._isHandingOver = false;
        driver._tookWheelAt = Time::GetNow();
        driver._hasIndicated = true; // or the player has, and left it on
        driver.SetEnabled(true);
        driver.TakeGears(true);
        driver.GetComponent<CruiseControl>()->SetOn(false);
    }
    ride->checkPoints->OnPlayerRepositioned.Remove(&driver, &RideDriver::BeginAnew);
    ride->checkPoints->OnPlayerRepositioned.Add(&driver, &RideDriver::BeginAnew);
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance();
    roads->RuntimePathRefreshCompleted.Remove(&driver, &RideDriver::HandleRoadsChanged);
    roads->RuntimePathRefreshCompleted.Add(&driver, &RideDriver::HandleRoadsChanged);
    return driver;
}

// Nobody else shifts meanwhile.
void RideDriver::TakeGears(bool isTaken) const {
    if (const Ref<vehicle::HUDController> hud = GameManager::GetInstance()->hudController) {
        hud->GetComponent<vehicle::GearKnob>()->SetDrivenByItself(isTaken);
    }
}

void RideDriver::BeginAnew() {
    if (_isHandingOver) {
        LetGo();
    }
    ForgetWay();
    _wayOut.reset();
    StopBackingUp();
    _lastWaypoint = -1;
    _destination = {};
    _aside = _wantedAside = _waited = _heldUpFor = 0.0f;
    _passesBeside = false;
    _isOvertaking = false;
    _wantsPastSince = infinity;
    _nextSearch = 0.0;
    HaltAt({});
    _missedHalt.reset();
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
    if (_isHandingOver && BrakesAnew()) { // he no longer wants it, even if this driver still holds it back
        GetComponent<CruiseControl>()->SetOn(false);
    }
    constexpr float sight = 110.0f; // metres in which it stops gently
    PayToll();
    _lines.Look(*this, GetNose(), GetComponent<VehicleController>()->GetSpeed());
    _lead = _wayOut ? Lead() : FindLead(_aside, sight);
    PullOver();
    PassObstacles();
    Overtake();
    GetOut();
    _gap = FindGap(_wantedAside);
    _clear = FindClearWay();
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

// Keeps searching: the next tile may bring the missing road. But from some places no road leads there at all, as from
// the other carriageway.
void RideDriver::FindWay(Vector3 destination) {
    constexpr double pause = 0.5;     // seconds
    constexpr float patience = 20.0f; // longer than any road takes to come
    if (TryFindWay(destination)) {
        _destination = destination;
        _isWayClosed = false;
        return;
    }
    _nextSearch = Time::GetNow() + pause;
    if (_lastWaypoint < 0 && _waited > patience) {
        GameManager::GetInstance()->checkPoints->RepositionToLastCheckpoint();
    }
}

// Slower ones are reached gently.
void RideDriver::KeepToSpeedLimit() {
    constexpr float fastest = 60.0f / 3.6f; // m/s
    constexpr float walkingPace = 3.5f, straightOn = 5.0f;
    constexpr float straight = 2.0f; // degrees of the wheels
    constexpr float margin = 0.5f;
    constexpr float braking = 1.0f; // m/s²
    if (_wayOut) {
        const float turn = std::abs(GetComponent<VehicleController>()->steering.GetAngle());
        topSpeed = _isOnWayOut && turn < straight ? straightOn : walkingPace;
        return;
    }
    const int limit = GameManager::GetInstance()->gps->way->GetComponent<SpeedLimitController>()->GetLimit();
    const float allowed =
        std::min({fastest, static_cast<float>(limit) / 3.6f - margin, _isHandingOver ? _speedThen : infinity});
    topSpeed = std::max(allowed, topSpeed - braking * Time::GetDelta());
}

void RideDriver::Indicate() {
    _side = FindSide();
    if (_side == 0) {
        StopIndicating();
    }
    _hasIndicated |= _side != 0;
}

// What the player has switched on since he was given the wheel stays so.
void RideDriver::StopIndicating() {
    VehicleLights& lights = *GetComponent<VehicleLights>();
    const bool isHis = _isHandingOver && lights.GetIndicators() != _indicatorsThen;
    if (std::exchange(_hasIndicated, false) && !isHis) {
        lights.StopBlinking();
    }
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
    auto& wipers = *GameManager::GetInstance()->hudController->GetComponent<vehicle::WiperController>();
    Meet(_wipers, weather::EnvironmentDirector::IsRaining(), wipers.GetIsWiperOn(),
         [&](bool isOn) { wipers.SetIsWiperOn(isOn); });
}

// On a slip road: to which side the road lies that it leads to.
int RideDriver::FindSideOfRoad() const {
    constexpr float sight = 45.0f, step = 5.0f; // metres
    constexpr float leastAside = 0.5f;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto isInYard = [&](float ahead) {
        return traffic::IsInYard(*roads, FindLane(RouteDriver::GetLane(GetDistance() + ahead)));
    };
    if (!isInYard(0.0f)) {
        return 0;
    }
    float ahead = step;
    while (isInYard(ahead) && ahead < sight) {
        ahead += step;
    }
    const traffic::RuntimeWaypoint* road = roads->TryGetWaypoint(FindLane(RouteDriver::GetLane(GetDistance() + ahead)));
    if (!road || ahead >= sight) {
        return 0;
    }
    const float aside = Dot(road->worldPosition - GetObject().GetPosition(), Cross(Vector3::Up(), road->GetForward()));
    return aside > leastAside ? 1 : aside < -leastAside ? -1 : 0;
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
    if (const int side = FindSideOfRoad()) {
        return side;
    }
    const float wheels = GetComponent<VehicleController>()->steering.GetAngle();
    if (_side != 0 && sideOf(wheels, leastWheels) == _side) {
        return _side; // the lever comes back with the wheel
    }
    const float aside = MustComeBack() ? 0.0f : _wantedAside;
    const float shift = GetShift(ahead);
    // A bend that begins on the way there looks like a lane to its other side. So does the end of a change of lanes,
    // for which it goes on indicating.
    const bool isBend = shift * turn < 0.0f && sideOf(shift, 0.0f) != _side;
    return sideOf((isBend ? 0.0f : shift) + aside - GetAside(0.0f, 0.0f), leastAside);
}

// How far to the right of where it would go on the bus will be so far ahead. In an even bend that is nothing: its end
// lies straight ahead of its middle.
float RideDriver::GetShift(float ahead) const {
    const auto getWay = [this](float distance) { return (GetLane(distance + 3.0f) - GetLane(distance)).Normalized(); };
    const Vector3 middle = (getWay(GetDistance()) + getWay(GetDistance() + ahead)).Normalized();
    return Dot(GetLane(GetDistance() + ahead) - GetLane(GetDistance()), Cross(Vector3::Up(), middle));
}

bool RideDriver::GetLeftBlinker() { return HasWheel() && _side < 0 && !GetComponent<VehicleLights>()->BlinksLeft(); }
bool RideDriver::GetRightBlinker() { return HasWheel() && _side > 0 && !GetComponent<VehicleLights>()->BlinksRight(); }

bool RideDriver::IsHeld() const { return _isResting || GetComponent<vehicle::BusController>()->IsDoorOpen(); }

// Metres before the middle of the bus.
float RideDriver::GetNose() const { return GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front; }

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
    return Format(
        "{7:F0} m on its way, {0:F1} m clear until {8}, a stop line in {1:F1} m, {2} in {3:F1} m at {4:F1} m/s, {5:F1} "
        "m beside its lane, "
        "which leads {6:F1} m to the right in 15 m",
        _clear.until - GetDistance(), _lines.GetWait() - GetDistance(), _lead.who ? _lead.who->GetName() : "nobody",
        _lead.distance, _lead.speed, GetDistanceOffCourse(), GetShift(15.0f), GetDistance(), _clear.end);
}

void RideDriver::PayToll() {
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    if (HasWheel() && !IsHeld() && menu.IsOpen() && GetComponent<VehicleController>()->GetSpeed() < standstill) {
        menu.tollPayButton->OnClicked.Raise();
        ui::SoundManager::Play(ui::SoundType::moneydecrease);
        ui::ShowToast(Format("Toll paid: {0}, taken from this ride's pay", menu.tollPriceText->GetText()));
    }
}

float RideDriver::GetThrottle() {
    constexpr float gentle = 0.7f; // whoever presses it harder takes over from the cruise control
    const bool isLeftToPlayer = _isHandingOver && (Time::GetNow() > _handOverUntil || AskPlayer().brake > 0.0f);
    if (IsHeld() || isLeftToPlayer) {
        return 0.0f;
    }
    return std::min(RouteDriver::GetThrottle(), _isHandingOver ? gentle : 1.0f);
}

// Askew on the road, as a player has just left it who steered too hard: it would be beside it before it has turned
// back.
bool RideDriver::IsAstray() const {
    constexpr double atFirst = 4.0;    // seconds
    constexpr float leastTurn = 15.0f; // degrees
    constexpr float slowest = 5.5f;    // m/s
    const Vector3 way = RouteDriver::GetLane(GetDistance() + 1.0f) - RouteDriver::GetLane(GetDistance());
    return Time::GetNow() < _tookWheelAt + atFirst && !GetWayAhead().empty() &&
           GetComponent<VehicleController>()->GetForwardSpeed() > slowest &&
           Angle(Flat(GetObject().GetForward()), Flat(way)) > leastTurn;
}

// Nobody shall lose his hold unless somebody cuts in too closely, or it is about to leave the road.
float RideDriver::GetBrake() {
    constexpr float gentle = 0.35f;
    constexpr float strength = 6.2f;   // m/s² that the whole pedal brings at least
    constexpr float firmly = 3.6f;     // m/s² for whoever comes along beside it: he may still let it in
    constexpr float least = 2.0f;      // metres that are left in the end
    constexpr float backToLane = 0.6f; // more, and its wheels would turn it less
    if (IsHeld() || DrivesOn()) {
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
    return std::max(std::min(RouteDriver::GetBrake(), most), IsAstray() ? backToLane : 0.0f);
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

// From where the way ends so far; or from the bus, for the first way; or from a little farther along the way, for
// places that lie before its end. Within a turn straight on would lead across the median.
bool RideDriver::TryFindWay(Vector3 destination) {
    constexpr float ahead = 20.0f;   // metres in which a bus can turn off
    constexpr float sameLane = 1.6f; // metres to the side: in hairpins it keeps to the left
    const int to = FindLane(destination);
    const BusWay straight = BusWay::Find(_lastWaypoint, to);
    const bool isFirst = _lastWaypoint < 0;
    const Vector3 there = RouteDriver::GetLane(GetDistance() + ahead);
    const Vector3 here = isFirst ? GetObject().GetPosition() : there;
    const Vector3 forward =
        isFirst ? GetObject().GetForward() : (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - there).Normalized();
    const BusWay anew = BusWay::FindAhead(here, forward, to);
    const bool goesOn = !_isWayClosed && straight.length <= anew.length;
    std::vector<Vector3> places = goesOn ? straight.places : anew.places;
    if (places.size() < 2) {
        return false;
    }
    if (!goesOn) {
        const float fork = FindOnWay(places.front(), sameLane);
        TurnOff(fork < infinity ? fork : GetDistance());
        _wayOut.reset();
    }
    KeepLeftInHairpins(places);
    EaseLaneChanges(places);
    AddWay(std::span(places).subspan(goesOn ? 1 : 0));
    _lastWaypoint = to;
    if (isFirst) { // perhaps beside its lane, as at a shelter
        FindItself();
        _aside = Clamp(GetDistanceOffCourse(), -besideOwn, besideOwn);
        MoveOver(0.0f);
    }
    return true;
}

} // namespace gameflow
