/*
 * Offers berths to the traffic and fills its stops with people. A vehicle that is sent here blocks
 * berths until it is removed; if it is a bus and people can be made here, those who wait are told
 * to expect it, and a few riders are put in to get out. Once a second the stop looks whether the
 * camera is near, and adds or clears people accordingly. Riders pass from the spawn system to the
 * bus and, once out, to the list of arrived ones, from which they go back to their pool unseen.
 * Yards and pumps change which berth is free and what happens on arrival.
 */
#include "game/facilities/buses/AIBusFacility.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/facilities/buses/AIBus.h"
#include "game/facilities/buses/FacilityBayService.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/fuel/PetrolBunkItem.h"
#include "game/people/figures/FigureDriver.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

namespace facilities {

using ai_vehicles::AIBusStopContainer;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using people::PassengerState;

COMPONENT_CODE(AIBusFacility)
COMPONENT_CODE(AIBusTerminal)
COMPONENT_CODE(AIBusIntermediateStop)
COMPONENT_CODE(AIReststop)
COMPONENT_CODE(AIPetrolBunk)

namespace {

bool IsNearEyes(Vector3 place, float reach) { return people::FigureDriver::GetSquaredDistance(place) < reach * reach; }

// Whether one would see somebody appear there.
bool IsSeen(Vector3 place) {
    // Without a camera nobody sees anything. The box is 6 m wide and deep and 2 m high, and is
    // raised by half its height so that it stands on the ground.
    constexpr float recognised = 200.0f; // metres
    constexpr Vector3 room{3, 1, 3};     // half of what a few people take
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    return camera && IsNearEyes(place, recognised) &&
           IsBoxInside(camera->GetFrustum(), {place + Vector3{0, room.y, 0}, room});
}

} // namespace

void AIBusFacility::WhenEnabled() { AIBusStopContainer::Load()->Add(this); }

void AIBusFacility::WhenDisabled() {
    AIBusStopContainer::Load()->Remove(this);
    if (_passengerSpawnSystem) {
        _passengerSpawnSystem->DespawnPassengers();
    }
    // The list is emptied before its people go back. Riders who are still in a bus aren't in it;
    // the bus itself returns them.
    for (const Agent& agent : std::exchange(_arrived, {})) {
        if (agent) {
            agent->ReturnToPool();
        }
    }
}

static int GetAgents(std::initializer_list<const char*> names) {
    int mask = 0;
    for (const char* name : names) {
        mask |= traffic::WaypointSystemRegistry::Get("Vehicle")->AgentBit(name);
    }
    return mask;
}

int AIBusFacility::GetEligibleAgents() const { return GetAgents({"Bus"}); }

int AIPetrolBunk::GetEligibleAgents() const { return GetAgents({"Bus", "Car", "Auto", "TwoWheeler"}); }

Vector3 AIBusFacility::GetBusStandPosition() const {
    return _stop.empty() ? GetObject().GetPosition() : _stop.front().stopPoint->GetPosition();
}

// Never where the player halts.
bool AIBusFacility::TryGetStops(std::vector<Details>& stops) const {
    stops.clear();
    std::ranges::copy_if(_stop, std::back_inserter(stops), [this](const Details& berth) {
        return IsFree(berth) && !FacilityBayService::IsReserved(berth.stopPoint);
    });
    const std::vector<Vector3> kept = FacilityBayService::CollectReservedPositions();
    std::erase_if(stops, [&kept](const Details& berth) {
        return std::ranges::any_of(kept, [&berth](Vector3 bus) {
            constexpr float beside = 2.7f, length = 13.0f; // metres
            const Vector3 place = berth.stopPoint->InverseTransformPoint(bus);
            // The stop point lies berthAhead before the middle of a bus that halts there, so
            // adding it measures from middle to middle. A bus 2 m aside and 10 m further on blocks
            // the berth; one 3 m aside doesn't.
            return std::abs(place.x) < beside && std::abs(place.z + berthAhead) < length;
        });
    });
    return !stops.empty();
}

bool AIBusTerminal::IsFree(const Details& berth) const {
    constexpr float inYard = 45.0f; // metres
    if (_buses.empty()) {
        // Berths are told apart by address, so the argument must be an element of _stop itself and
        // not a copy.
        return &berth == &_stop.front();
    }
    // When the front bus has left and the second one still stands here, _front is empty and no
    // berth is free until that one has gone too.
    return _buses.size() == 1 && _front && &berth == &_stop.back() &&
           Distance(_front->GetPosition(), _stop.front().stopPoint->GetPosition()) < inYard;
}

void AIBusTerminal::OnAIBusAssigned(SceneObject& bus) {
    // Must come before the base adds the bus, as an empty list is what shows that this one gets
    // the front berth.
    _front = _buses.empty() ? Ref<SceneObject>(&bus) : _front;
    AIBusFacility::OnAIBusAssigned(bus);
}

void AIBusTerminal::OnAIBusRemoved(SceneObject& bus) {
    AIBusFacility::OnAIBusRemoved(bus);
    _front = _front == &bus ? Ref<SceneObject>() : _front;
}

// --- People ---

void AIBusFacility::EachFrame() {
    constexpr double interval = 1.0; // seconds
    if (!_passengerSpawnSystem || engine::Time::GetNow() < _nextLook) {
        return;
    }
    _nextLook = engine::Time::GetNow() + interval;
    if (!AIBusStopContainer::Load()->isServed) {
        return; // nobody waits in vain
    }
    constexpr float farthest = 350.0f; // metres from the camera at which people wait
    if (IsNearEyes(GetBusStandPosition(), farthest)) {
        FillUp();
    } else {
        // Clears those who wait; the arrived ones have their own test below, by what the camera
        // sees.
        _passengerSpawnSystem->DespawnPassengers();
    }
    LetArrivedGo();
}

void AIBusFacility::FillUp() {
    const int waiting = static_cast<int>(_passengerSpawnSystem->GetSpawnedPassengers().size());
    const bool isBoarding = _bus && _bus->HasState(vehicle::BusState::DoorOpened);
    if (waiting < _minBoarders && !isBoarding &&
        !IsSeen(_passengerSpawnSystem->GetSpawnPoints().front()->GetPosition())) {
        // The upper bound is one more than the most wanted: with 3 and 4 it is Range(3, 5). If one
        // waits already and 4 comes up, 3 are added. The inner max keeps the range valid when
        // _maxBoarders is the smaller one.
        const int count = engine::Random::Shared().Range(_minBoarders, std::max(_minBoarders, _maxBoarders) + 1);
        _passengerSpawnSystem->SpawnPassengers(nullptr, count - waiting);
        LetAllWaitForBus();
    }
}

void AIBusFacility::OnAIBusAssigned(SceneObject& object) {
    // Whatever comes takes up a berth, also a car at a pump, which is why this precedes the test
    // for a bus.
    _buses.emplace_back(&object);
    const Ref<AIBus> bus = object.GetComponent<AIBus>();
    if (!bus || !_passengerSpawnSystem) {
        return;
    }
    _bus = bus;
    bus->SetBusState(GetPlace());
    LetAllWaitForBus();
    AddRiders(*bus);
}

void AIBusFacility::LetAllWaitForBus() {
    for (const Agent& agent : _passengerSpawnSystem->GetSpawnedPassengers()) {
        if (_bus && !agent->bus) {
            _bus->Expect(agent);
        }
    }
}

void AIBusFacility::OnAIBusRemoved(SceneObject& object) {
    std::erase_if(_buses, [&](const Ref<SceneObject>& each) { return !each || each == &object; });
    if (const Ref<AIBus> bus = object.GetComponent<AIBus>()) {
        // Another bus may have been sent meanwhile, and must stay the current one when an earlier
        // one leaves.
        _bus = _bus == bus ? Ref<AIBus>() : _bus;
        bus->Disappoint();
    }
}

// They have sat in it all the time, as far as anybody knows.
void AIBusFacility::AddRiders(AIBus& bus) {
    constexpr int most = 2;
    // One who can look into the cabin would see people change, so the bus keeps those it has.
    if (bus.IsCabinSeen()) {
        return;
    }
    bus.Empty();
    const std::vector<Agent> waiting = _passengerSpawnSystem->GetSpawnedPassengers();
    _passengerSpawnSystem->SpawnPassengers(&bus, engine::Random::Shared().Range(1, most + 1), true);
    const std::vector<Agent> all = _passengerSpawnSystem->GetSpawnedPassengers();
    // New ones stand at the end of the list: with 3 waiting and 2 made, numbers 3 and 4 are the
    // riders. They leave the spawn system, so that they aren't counted or cleared as waiting, and
    // their exit state keeps the door open until they are out.
    for (std::size_t i = waiting.size(); i < all.size(); ++i) {
        _passengerSpawnSystem->RemovePassenger(all[i]);
        all[i]->state = all[i]->state | PassengerState::ExitBus | PassengerState::TripCompleted;
        all[i]->OnLeaveBus.Add(this, &AIBusFacility::HandleLeftBus);
    }
}

void AIBusFacility::HandleLeftBus(const people::PassengerParam& param) {
    // People are used again from a pool, so the listener must go, or a later ride of his would be
    // reported here too.
    param.passengerAgent->OnLeaveBus.Remove(this, &AIBusFacility::HandleLeftBus);
    param.passengerAgent->bus = nullptr; // and so he walks off
    _arrived.push_back(param.passengerAgent);
}

void AIBusFacility::LetArrivedGo() {
    std::erase_if(_arrived, [](const Agent& agent) {
        const bool isGone = !agent || !IsSeen(agent->GetCtx().GetPosition());
        if (agent && isGone) {
            agent->ReturnToPool();
        }
        return isGone;
    });
}

// --- At a pump ---

void AIPetrolBunk::OnAIBusAssigned(SceneObject& vehicle) {
    AIBusFacility::OnAIBusAssigned(vehicle);
    _customer = &vehicle;
}

void AIPetrolBunk::OnAIBusRemoved(SceneObject& vehicle) {
    AIBusFacility::OnAIBusRemoved(vehicle);
    // A customer who is still noted has not been connected, so there is a hose to take off only
    // when the note is already empty.
    if (!std::exchange(_customer, nullptr)) {
        pump->Disconnect();
    }
}

void AIPetrolBunk::EachFrame() {
    constexpr float reach = 6.0f; // metres
    // He must be near and stand still. Clearing the note afterwards makes this happen once for
    // each visit.
    if (!_customer || Distance(_customer->GetPosition(), pump->GetObject().GetPosition()) > reach ||
        _customer->GetComponent<ai_vehicles::BehaviourTreeVehicleBrain>()->GetSpeed() > 0.1f) {
        return;
    }
    const auto look = _customer->GetComponentInChildren<ai_vehicles::VehicleAppearance>();
    pump->Connect(*_customer, world::GetVehicleBox(look->kind).size);
    _customer = nullptr;
}

} // namespace facilities
