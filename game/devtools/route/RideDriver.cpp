/*
 * Steers a ride's bus along the road graph to its destination, or to an errand if one is set.
 * Every frame it pays an open toll, chooses how far beside the lane to drive, works out how far
 * the way is clear, sets speed and blinkers, and finds more way if the destination has moved or a
 * lane was closed. The clear distance goes into _clearUntil, which GetNextHalt hands to the base
 * driver, so signals, booms and traffic all act through one number. Distances along the way count
 * from its beginning, while FindLead and FindBoom measure from the middle of the bus.
 */
#include "game/devtools/route/RideDriver.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/driver/PlayerParameter.h"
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

using namespace engine;
using gameflow::GameManager;

namespace devtools {

COMPONENT_CODE(RideDriver)

RideDriver& RideDriver::TakeWheel() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->bus->TruckTransform) {
        throw std::runtime_error("There is no ride, or its bus isn't there yet.");
    }
    // Calling this again gives back the driver that the bus already has, so commands may take the
    // wheel as often as they like.
    RideDriver& driver = ride->bus->TruckTransform->GetOrAddComponent<RideDriver>();
    // A bus that is put elsewhere is no longer on its old way, so everything that was planned is
    // dropped.
    ride->checkPoints->OnPlayerRepositioned.Add(&driver, &RideDriver::BeginAnew);
    traffic::RuntimePathMergeSystem::GetInstance()->RuntimePathRefreshCompleted.Add(&driver,
                                                                                    &RideDriver::HandleRoadsChanged);
    return driver;
}

void RideDriver::BeginAnew() {
    ForgetWay();
    _lastWaypoint = -1;
    // With the old destination forgotten, EachFrame sees that the real one is more than a metre
    // away and looks for a way. The waypoint of -1 makes that search begin at the bus itself.
    _destination = {};
    _aside = _wantedAside = _waited = 0.0f;
}

// A lane may be closed after the way was found.
void RideDriver::HandleRoadsChanged() {
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    // Once set, the flag stays until EachFrame has found another way; a later refresh without
    // closed lanes ahead doesn't clear it. The places are looked up only if the graph has disabled
    // waypoints at all.
    _isWayClosed |= roads->HasDisabledWaypoints() && std::ranges::any_of(GetWayAhead(), [&](Vector3 place) {
                        return roads->IsDisabled(gameflow::FindLane(place));
                    });
}

void RideDriver::EachFrame() {
    PayToll();
    PassObstacles();
    // This comes after PassObstacles, since it looks along the line that _aside has just been
    // moved to.
    _clearUntil = FindClearWay();
    KeepToSpeedLimit();
    Indicate();
    const Vector3 destination = _errand.value_or(GameManager::GetInstance()->destination->DestinationPosition);
    // The destination is noted only once a way to it was found. If the search fails, both
    // conditions stay as they are and the next frame tries again.
    if ((_isWayClosed || Distance(destination, _destination) > 1.0f) && TryFindWay(destination)) {
        _destination = destination;
        _isWayClosed = false;
    }
}

// Slower ones are reached gently.
void RideDriver::KeepToSpeedLimit() {
    constexpr float fastest = 60.0f / 3.6f; // m/s
    constexpr float margin = 0.5f;
    constexpr float braking = 1.0f; // m/s²
    const int limit = GameManager::GetInstance()->gps->way->GetComponent<gameflow::SpeedLimitController>()->GetLimit();
    // At a limit of 50 km/h this gives 13.9 - 0.5 = 13.4 m/s; at 80 km/h the 60 km/h of the bus
    // itself are the lower value.
    const float allowed = std::min(fastest, static_cast<float>(limit) / 3.6f - margin);
    // A higher limit counts at once, a lower one by 1 m/s each second: from 50 to 30 km/h topSpeed
    // takes about 5.6 seconds to fall from 13.4 to 7.8 m/s.
    topSpeed = std::max(allowed, topSpeed - braking * Time::GetDelta());
}

void RideDriver::Indicate() {
    constexpr float ahead = 35.0f; // metres
    constexpr float least = 28.0f; // degrees
    // The direction of a three-metre piece of the way that ends 35 m ahead, compared below with
    // where the bus points now.
    const Vector3 way = GetLane(GetDistance() + ahead) - GetLane(GetDistance() + ahead - 3.0f);
    const Vector3 here = GetObject().GetForward();
    // Signed angle on the ground, positive to the right: a bus facing +z whose way leads to +x
    // gets 90 degrees.
    const float turn = std::atan2(here.z * way.x - here.x * way.z, here.x * way.x + here.z * way.z) * radiansToDegrees;
    _turn = std::abs(turn) >= least ? turn : 0.0f;
    // The exchange makes this happen once, at the end of a turn that was indicated. Blinkers that
    // were set otherwise aren't stopped in every frame.
    if (_turn == 0.0f && std::exchange(_hasIndicated, false)) {
        GetComponent<VehicleLights>()->StopBlinking();
    }
    _hasIndicated |= _turn != 0.0f;
}

// Asks for the blinker only until it blinks on that side; after that the answer is false although
// the turn is still ahead.
bool RideDriver::GetLeftBlinker() { return _turn < 0.0f && !GetComponent<VehicleLights>()->BlinksLeft(); }
bool RideDriver::GetRightBlinker() { return _turn > 0.0f && !GetComponent<VehicleLights>()->BlinksRight(); }

Ref<traffic::TrafficSignal> RideDriver::FindSignal(float sight) const {
    constexpr float nose = 6.0f; // metres
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    // Looks from the front of the bus, 6 m before its middle, so a signal beside the bus is
    // already behind this point.
    const Vector3 front = GetObject().TransformPoint({0, 0, nose});
    return rules ? rules->TryGetSignalAhead(front, GetObject().GetForward(), sight) : nullptr;
}

// Whoever is in the way of a bus that drives so far beside its lane; and there, whatever stands.
RideDriver::Lead RideDriver::FindLead(float aside, float sight) const {
    constexpr float nose = 6.0f; // metres
    // Up to half a metre from the lane only vehicles and pedestrians count. Farther out, parts of
    // the surroundings can stand in the way too.
    const LayerMask layers = foundation::MaskOf({foundation::Layer::AIVehicle, foundation::Layer::Pedestrian}) |
                             (std::abs(aside) > 0.5f ? foundation::MaskOf({foundation::Layer::Environment}) : 0);
    for (float ahead = nose + 2.0f; ahead < sight; ahead += 2.5f) {
        // The lane of the base class is needed here, as the one of this class already contains
        // _aside and the offset would be added twice.
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 way = RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place;
        const Vector3 middle = place + Cross(Vector3::Up(), way.Normalized()) * aside + Vector3{0, 1.2f, 0};
        std::array<Ref<Collider>, 1> found;
        if (Physics::OverlapBox(middle, {1.3f, 0.6f, 1.25f}, Quaternion::LookRotation(way), found, {.layers = layers}) >
            0) {
            const Ref<Body> body = found[0]->GetComponentInParents<Body>();
            // Only speed along the way counts: somebody who comes towards the bus or crosses at a
            // right angle has 0, and so has a collider without a body.
            return {ahead, body ? std::max(Dot(body->GetVelocity(), way.Normalized()), 0.0f) : 0.0f};
        }
    }
    // A distance equal to sight means that nobody was found, so callers compare with less than.
    return {sight, 0.0f};
}

// Round what stands in the lane for long, as far as the road reaches, and back behind it.
void RideDriver::PassObstacles() {
    constexpr float patience = 40.0f; // seconds, longer than a queue stands
    constexpr float atSignal = 80.0f; // longer than a light is red
    constexpr float room = 40.0f;     // metres that must be free
    constexpr float pace = 0.8f;      // metres a second to the side
    const bool isWaiting = GetComponent<VehicleController>()->GetSpeed() < 0.3f && !_isResting;
    // One moment of driving or resting sets the clock back to zero, so only unbroken waiting adds
    // up.
    _waited = isWaiting ? _waited + Time::GetDelta() : 0.0f;
    // Near a signal the bus waits twice as long, so that a queue at a red light isn't overtaken.
    if (_waited > (FindSignal(100.0f) ? atSignal : patience) && FindLead(_wantedAside, room).distance < room) {
        // If no side is free, the next search comes after five more seconds of waiting instead of
        // in the next frame.
        _waited -= 5.0f; // then it looks again
        // Positive is to the right. The first line that fits is taken, so small steps come before
        // large ones and the right side before the left.
        for (const float aside : {1.0f, 2.0f, 3.5f, -1.0f, -2.0f, -3.5f}) {
            if (IsRoad(aside, room) && FindLead(aside, room).distance >= room) {
                _wantedAside = aside;
                // The bus keeps to the new line for at least 40 m, and returns after that only
                // when the lane is free for another 40 m.
                _backAt = GetDistance() + room;
                break;
            }
        }
    } else if (_wantedAside != 0.0f && GetDistance() > _backAt && FindLead(0.0f, room).distance >= room) {
        _wantedAside = 0.0f;
    }
    // The line moves by 0.8 m a second, or 3.2 m while the bus waits: 3.5 m take about 4.4 or 1.1
    // seconds. FindClearWay follows _aside, so the way opens only as the line gets past the
    // obstacle.
    const float step = pace * Time::GetDelta() * (isWaiting ? 4.0f : 1.0f);
    _aside += Clamp(_wantedAside - _aside, -step, step);
}

// Where nothing stands.
bool RideDriver::IsRoad(float aside, float length) const {
    constexpr float halfWidth = 1.3f;
    constexpr float kerb = 0.08f; // metres
    for (float ahead = 0.0f; ahead < length; ahead += 5.0f) {
        const Vector3 place = RouteDriver::GetLane(GetDistance() + ahead);
        const Vector3 right =
            Cross(Vector3::Up(), (RouteDriver::GetLane(GetDistance() + ahead + 1.0f) - place).Normalized());
        // The outer side of the bus: 2 m to the right puts it at 3.3, 1 m to the left at -2.3.
        const float edge = aside + std::copysign(halfWidth, aside);
        Hit hit;
        // Two tests at every 5 m: the body of the bus must touch nothing of the surroundings, and
        // under its outer side there must be ground within 8 cm of the height of the lane. A
        // pavement or a ditch fails the second one.
        if (!Physics::IsBoxFree(place + right * aside + Vector3{0, 1.5f, 0}, {halfWidth, 0.9f, 2.5f},
                                Quaternion::LookRotation(Cross(right, Vector3::Up())),
                                {.layers = foundation::MaskOf({foundation::Layer::Environment})}) ||
            !Physics::Raycast({place + right * edge + Vector3{0, 3.0f, 0}, Vector3::Down()}, 6.0f, hit,
                              {.layers = foundation::groundLayers}) ||
            std::abs(hit.point.y - place.y) > kerb) {
            return false;
        }
    }
    return true;
}

// The way as it is really driven, _aside metres to the right of the lane. FindBoom and Indicate
// measure along this line.
Vector3 RideDriver::GetLane(float distance) const {
    const Vector3 place = RouteDriver::GetLane(distance);
    const Vector3 way = RouteDriver::GetLane(distance + 1.0f) - place;
    return place + Cross(Vector3::Up(), way.Normalized()) * _aside;
}

// Metres from the middle of the bus to where it has to wait before a boom.
float RideDriver::FindBoom(float sight) const {
    float nearest = infinity;
    for (const auto& plaza : GameManager::GetInstance()->tolls->GetTollControllers()) {
        for (const facilities::TollStopPointData& lane : plaza->_tollPointReference->tollStopPointDatas) {
            const Vector3 place = lane.stopPoint->GetPosition();
            const float ahead = GetObject().InverseTransformPoint(place).z;
            // A plaza has several lanes side by side; a stop point counts only if the way passes
            // within 2 m of it, which picks the booth the bus is heading for.
            const bool isOnWay =
                ahead > 0.0f && ahead < sight && Distance(GetLane(GetDistance() + ahead), place) < 2.0f;
            if (isOnWay && !plaza->IsPayed()) {
                nearest = std::min(nearest, ahead);
            }
        }
    }
    // Stays infinite without an unpaid boom ahead, so that the minimum in FindClearWay ignores it.
    return nearest;
}

std::string RideDriver::DescribeWay() const {
    constexpr float sight = 60.0f; // metres
    const Ref<traffic::TrafficSignal> signal = FindSignal(sight);
    const Lead lead = FindLead(_aside, sight);
    return Format("{0:F1} m clear, {1}, somebody in {2:F1} m at {3:F1} m/s", GetClearWay(),
                  signal ? Format("a light that is {0}", ToText(signal->GetPhase())) : "no light", lead.distance,
                  lead.speed);
}

void RideDriver::PayToll() {
    constexpr float standstill = 0.2f; // m/s
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    // Pays only when the bus has come to a stop and isn't resting. Once the plaza counts as paid,
    // FindBoom leaves it out and the bus can go on.
    if (!_isResting && menu.IsOpen() && GetComponent<VehicleController>()->GetSpeed() < standstill) {
        menu.tollPayButton->OnClicked.Raise();
    }
}

// Up to the next red light or boom, or to whoever is on the way.
float RideDriver::FindClearWay() const {
    constexpr float nose = 6.0f, gap = 9.0f, sight = 60.0f; // metres
    constexpr float braking = 2.0f;                         // m/s²
    float clear = infinity;
    const Ref<traffic::TrafficSignal> signal = FindSignal(sight);
    // Any phase but green holds the bus, with its front rather than its middle at the stop
    // position.
    if (signal && signal->GetPhase() != traffic::SignalPhase::Green) {
        clear = GetDistance() + Distance(GetObject().GetPosition(), signal->GetStopPosition()) - nose;
    }
    clear = std::min(clear, GetDistance() + FindBoom(sight) - nose);
    const Lead lead = FindLead(_aside, sight);
    if (lead.distance < sight) {
        // Somebody 30 m ahead at 10 m/s adds 100 / 4 = 25 m, so the way is clear for 30 - 6 - 9 +
        // 25 = 40 m. If he stands, it is 15 m.
        const float toStop = lead.speed * lead.speed / (2.0f * braking); // it drives on meanwhile
        clear = std::min(clear, GetDistance() + lead.distance - nose - gap + toStop);
    }
    return clear;
}

// The road graph jumps from lane to lane; a bus takes its time.
static void EaseLaneChanges(std::vector<Vector3>& places) {
    constexpr std::size_t steps = 6;    // from waypoint to waypoint
    constexpr float leastJump = 2.2f;   // metres to the side
    constexpr float leastAlike = 0.97f; // of the directions before and after it
    for (std::size_t i = 2; i + 1 < places.size(); ++i) {
        const Vector3 before = (places[i - 1] - places[i - 2]).Normalized();
        const Vector3 after = (places[i + 1] - places[i]).Normalized();
        const Vector3 jump = places[i] - places[i - 1];
        // What is left of the jump without its part along the road, so this is the pure shift to
        // the side.
        const Vector3 aside = jump - after * Dot(jump, after);
        // Small shifts need no easing. Directions that differ by more than about 14 degrees belong
        // to a bend, which must keep its shape.
        if (aside.Length() < leastJump || Dot(before, after) < leastAlike) {
            continue;
        }
        // With a jump at i = 10 the places 4 to 9 are moved by shares from 0 up to about 0.93, and
        // place 10 stays. Near the beginning there is less room: at i = 3 the range is 0 to 5.
        const std::size_t from = i - 1 - std::min(i - 1, steps - 1);
        const std::size_t to = std::min(from + steps, places.size() - 1);
        for (std::size_t k = from; k < to; ++k) {
            const float share = SmoothStep(0.0f, 1.0f, static_cast<float>(k - from) / static_cast<float>(to - from));
            // Places before the jump move towards the new lane. Those after it are there already
            // and are drawn back by what is still missing, so both halves meet.
            places[k] += aside * (k < i ? share : share - 1.0f);
        }
        i = to;
    }
}

// From where the way ends so far; or from the bus, for the first way and for places that lie before that end.
bool RideDriver::TryFindWay(Vector3 destination) {
    constexpr float ahead = 20.0f; // metres in which a bus can turn off
    const int to = gameflow::FindLane(destination);
    const gameflow::BusWay straight = gameflow::BusWay::Find(_lastWaypoint, to);
    // The other choice starts at the bus, or 20 m before it if there is a way already, as it can't
    // turn off right where it is.
    const gameflow::BusWay anew = gameflow::BusWay::Find(
        gameflow::FindLane(_lastWaypoint < 0 ? GetObject().GetPosition() : GetObject().TransformPoint({0, 0, ahead})),
        to);
    const bool goesOn = !_isWayClosed && straight.length <= anew.length;
    std::vector<Vector3> places = goesOn ? straight.places : anew.places;
    // Nothing has been changed up to here, so the old way remains in use after a failure.
    if (places.size() < 2) {
        return false;
    }
    if (!goesOn) {
        TurnOff();
    }
    EaseLaneChanges(places);
    // A way that goes on begins with the waypoint at which the old one ended, and that place would
    // otherwise be in it twice. Easing leaves the first place where it is, so the two parts join.
    AddWay(std::span(places).subspan(goesOn ? 1 : 0));
    _lastWaypoint = to;
    return true;
}

void AddRideDriverCommand() {
    Console::Add("ride.drive", "the bus of the ride drives by itself", [](const std::vector<std::string>&) {
        RideDriver::TakeWheel();
        return std::string();
    });
    // A share above 1 gives a full tank. Without a word, at() throws before the tank is changed.
    Console::Add("ride.fuel", "SHARE: how full the tank of the ride's bus is, 0 to 1", [](const auto& arguments) {
        FuelTank& tank = *RideDriver::TakeWheel().GetComponent<FuelTank>();
        tank.amount = tank.capacity * Clamp01(std::strtof(arguments.at(0).c_str(), nullptr));
        return std::string();
    });
    Console::Add("ride.needs", "FOOD SLEEP: how full and how rested the driver is, 0 to 1", [](const auto& arguments) {
        facilities::PlayerParameter& needs = *gameflow::GameManager::GetInstance()->driver->needs;
        needs.SetAmount(facilities::PlayerParameterType::Hungry, std::strtof(arguments.at(0).c_str(), nullptr));
        needs.SetAmount(facilities::PlayerParameterType::Sleep, std::strtof(arguments.at(1).c_str(), nullptr));
        needs.GetObject().SetActive(true); // also on a first ride
        return std::string();
    });
}

} // namespace devtools
