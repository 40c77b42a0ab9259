#include "game/devtools/route/RideDriver.h"

#include "engine/core/Console.h"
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
        _isThere = false;
    }
}

// From where the way ends so far, or else from the lane that the bus stands in.
bool RideDriver::TryFindWay(Vector3 destination) {
    const bool isFirst = _lastWaypoint < 0;
    const int from = isFirst ? gameflow::FindLane(GetObject().GetPosition()) : _lastWaypoint;
    const int to = gameflow::FindLane(destination);
    const std::vector<Vector3> places = gameflow::BusWay::Find(from, to).places;
    if (places.size() < 2) {
        return false;
    }
    AddWay(std::span(places).subspan(isFirst ? 0 : 1));
    _lastWaypoint = to;
    return true;
}

void AddRideDriverCommand() {
    Console::Add("ride.drive", "the bus of the ride drives by itself", [](const std::vector<std::string>&) {
        RideDriver::TakeWheel();
        return std::string();
    });
}

} // namespace devtools
