#include "game/devtools/route/RideDriver.h"

#include "engine/core/Console.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"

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
    const Vector3 destination = GameManager::GetInstance()->destination->DestinationPosition;
    if (Distance(destination, _destination) > 1.0f && TryFindWay(destination)) {
        _destination = destination;
    }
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
