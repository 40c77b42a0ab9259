#include "game/devtools/route/RideDriver.h"

#include "engine/core/Console.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"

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
    return ride->bus->TruckTransform->GetOrAddComponent<RideDriver>();
}

void RideDriver::EachFrame() {
    _clearUntil = FindClearWay();
    KeepToSpeedLimit();
    Indicate();
    const Vector3 destination = GameManager::GetInstance()->destination->DestinationPosition;
    if (Distance(destination, _destination) > 1.0f && TryFindWay(destination)) {
        _destination = destination;
    }
}

// Slower ones are reached gently.
void RideDriver::KeepToSpeedLimit() {
    constexpr float fastest = 60.0f / 3.6f; // m/s
    constexpr float margin = 0.5f;
    constexpr float braking = 1.0f; // m/s²
    const int limit = GameManager::GetInstance()->gps->way->GetComponent<gameflow::SpeedLimitController>()->GetLimit();
    const float allowed = std::min(fastest, static_cast<float>(limit) / 3.6f - margin);
    topSpeed = std::max(allowed, topSpeed - braking * Time::GetDelta());
}

void RideDriver::Indicate() {
    constexpr float ahead = 35.0f; // metres
    constexpr float least = 28.0f; // degrees
    const Vector3 way = GetLane(GetDistance() + ahead) - GetLane(GetDistance() + ahead - 3.0f);
    const Vector3 here = GetObject().GetForward();
    const float turn = std::atan2(here.z * way.x - here.x * way.z, here.x * way.x + here.z * way.z) * radiansToDegrees;
    _turn = std::abs(turn) >= least ? turn : 0.0f;
    if (_turn == 0.0f && std::exchange(_hasIndicated, false)) {
        GetComponent<VehicleLights>()->StopBlinking();
    }
    _hasIndicated |= _turn != 0.0f;
}

bool RideDriver::GetLeftBlinker() { return _turn < 0.0f && !GetComponent<VehicleLights>()->BlinksLeft(); }
bool RideDriver::GetRightBlinker() { return _turn > 0.0f && !GetComponent<VehicleLights>()->BlinksRight(); }

// Up to the next red light, or to whoever is on the way.
float RideDriver::FindClearWay() const {
    constexpr float nose = 6.0f, gap = 5.0f, sight = 60.0f; // metres
    constexpr float braking = 2.0f;                         // m/s²
    float clear = infinity;
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const Vector3 front = GetObject().TransformPoint({0, 0, nose});
    const auto signal = rules ? rules->TryGetSignalAhead(front, GetObject().GetForward(), sight) : nullptr;
    if (signal && signal->GetPhase() != traffic::SignalPhase::Green) {
        clear = GetDistance() + Distance(GetObject().GetPosition(), signal->GetStopPosition()) - nose;
    }
    for (float ahead = nose + 2.0f; ahead < sight && GetDistance() + ahead < clear; ahead += 2.5f) {
        const Vector3 place = GetLane(GetDistance() + ahead), way = GetLane(GetDistance() + ahead + 1.0f) - place;
        std::array<Ref<Collider>, 1> found;
        if (Physics::OverlapBox(
                place + Vector3{0, 1.2f, 0}, {1.3f, 0.6f, 1.25f}, Quaternion::LookRotation(way), found,
                {.layers = foundation::MaskOf({foundation::Layer::AIVehicle, foundation::Layer::Pedestrian})}) > 0) {
            const Ref<Body> lead = found[0]->GetComponentInParents<Body>();
            const float speed = lead ? std::max(Dot(lead->GetVelocity(), way.Normalized()), 0.0f) : 0.0f;
            const float toStop = speed * speed / (2.0f * braking); // it drives on meanwhile
            return std::min(clear, GetDistance() + ahead - nose - gap + toStop);
        }
    }
    return clear;
}

// From where the way ends so far; or from the bus, for the first way and for places that lie before that end.
bool RideDriver::TryFindWay(Vector3 destination) {
    constexpr float ahead = 20.0f; // metres in which a bus can turn off
    const int to = gameflow::FindLane(destination);
    const gameflow::BusWay straight = gameflow::BusWay::Find(_lastWaypoint, to);
    const gameflow::BusWay anew = gameflow::BusWay::Find(
        gameflow::FindLane(_lastWaypoint < 0 ? GetObject().GetPosition() : GetObject().TransformPoint({0, 0, ahead})),
        to);
    const bool goesOn = straight.length <= anew.length;
    const std::vector<Vector3>& places = goesOn ? straight.places : anew.places;
    if (places.size() < 2) {
        return false;
    }
    if (!goesOn) {
        TurnOff();
    }
    AddWay(std::span(places).subspan(goesOn ? 1 : 0));
    _lastWaypoint = to;
    return true;
}

void AddRideDriverCommand() {
    Console::Add("ride.drive", "the bus of the ride drives by itself", [](const std::vector<std::string>&) {
        RideDriver::TakeWheel();
        return std::string();
    });
    Console::Add("ride.fuel", "SHARE: how full the tank of the ride's bus is, 0 to 1", [](const auto& arguments) {
        FuelTank& tank = *RideDriver::TakeWheel().GetComponent<FuelTank>();
        tank.amount = tank.capacity * Clamp01(std::strtof(arguments.at(0).c_str(), nullptr));
        return std::string();
    });
}

} // namespace devtools
