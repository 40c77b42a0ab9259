#include "game/facilities/intermediate/IntermediatePoint.h"

#include "engine/vehicle/VehicleController.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/events/EventID.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/vehicle/BusController.h"

#include <algorithm>
#include <span>

using namespace engine;
using foundation::EventBus;
using people::CommonPassengerAgent;
using people::PlayerPassengerAgent;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace facilities {

COMPONENT_CODE(IntermediatePoint)
COMPONENT_CODE(IntermediatePassengerPoint)

// --- Who waits ---

void IntermediatePoint::WhenCreated() {
    _passengerSpawnSystem = GetComponent<people::PassengerSpawnSystem>();
    _passengerSpawnSystem->OnAllPassengerOnBoarded.Add(this, &IntermediatePoint::HandleEmpty);
    EventBus::Subscribe(Passengers::ON_PASSEBGER_BOARD_RESLOVED, this, &IntermediatePoint::OnPassengerBoardResolved);
}

// They go with their tile.
void IntermediatePoint::WhenDisabled() {
    _passengerSpawnSystem->DespawnPassengers();
    for (const Ref<CommonPassengerAgent>& passenger : std::exchange(_sentAway, {})) {
        if (passenger) {
            passenger->ReturnToPool();
        }
    }
}

void IntermediatePoint::SpawnPassenger(Ref<vehicle::IBus> bus, int count) {
    _withTicket.clear();
    _passengerSpawnSystem->isDriverAsked = false;
    _passengerSpawnSystem->SpawnPassengers(bus, count);
    for (const Ref<CommonPassengerAgent>& passenger : _passengerSpawnSystem->GetSpawnedPassengers()) {
        if (const auto agent = passenger.As<PlayerPassengerAgent>()) {
            agent->isIntermediatePassenger = true;
            agent->intermediatePoint = this;
            agent->OnReachedDoor.Add(this, &IntermediatePoint::OnPassengerReachBusDoor);
        }
    }
}

std::vector<Ref<CommonPassengerAgent>> IntermediatePoint::GetWaiting() const {
    std::vector<Ref<CommonPassengerAgent>> waiting = _passengerSpawnSystem->GetSpawnedPassengers();
    std::erase_if(waiting, [this](const auto& passenger) { return std::ranges::count(_withTicket, passenger) > 0; });
    return waiting;
}

void IntermediatePoint::HandleEmpty() {
    EventBus::Publish(Passengers::On_ALL_PASSENGERS_RESLOVED);
    OnAllPassengerOnBoarded.Raise();
}

// --- One by one ---

void IntermediatePoint::OnPassengerReachBusDoor(Ref<PlayerPassengerAgent> passenger) {
    _passengerSpawnSystem->isDriverAsked = true;
    EventBus::Publish(Passengers::ON_PASSENGER_REACH_BUS_DOOR, PassengerDoorReach{passenger, CountWaiting()});
}

// All stops hear it.
void IntermediatePoint::OnPassengerBoardResolved(const BoardingDecision& decision) {
    const auto& waiting = _passengerSpawnSystem->GetSpawnedPassengers();
    if (!decision.passengerAgent || std::ranges::count(waiting, decision.passengerAgent) == 0) {
        return;
    }
    _passengerSpawnSystem->isDriverAsked = false;
    if (decision.decision) {
        _withTicket.push_back(decision.passengerAgent);
    }
    decision.passengerAgent.As<PlayerPassengerAgent>()->OnDecisionMade.Raise(decision.decision);
    if (!decision.decision) {
        SendAway(decision.passengerAgent);
    }
}

void IntermediatePoint::SendAway(Ref<CommonPassengerAgent> passenger) {
    _sentAway.push_back(passenger);
    _passengerSpawnSystem->RemovePassenger(passenger);
}

// --- All at once ---

void IntermediatePoint::SkipAll() {
    const std::vector<Ref<CommonPassengerAgent>> waiting = GetWaiting();
    for (const Ref<CommonPassengerAgent>& passenger : std::span(waiting).first(waiting.size() - waiting.size() / 2)) {
        passenger->state = people::PassengerState::None;
        passenger->bus = nullptr;
        SendAway(passenger);
    }
    _passengerSpawnSystem->LetAllIn(); // those with a ticket, too
}

void IntermediatePoint::SkipAllPassengersToBus() { _passengerSpawnSystem->LetAllIn(); }

// --- The bus ---

void IntermediatePassengerPoint::Initialize(SceneObject& bus, int count) {
    _isInUse = true;
    intermediatePoint->SpawnPassenger(bus.GetComponentInChildren<BusPassengerBridge>(), count);
    intermediatePoint->OnAllPassengerOnBoarded.Add(this, &IntermediatePassengerPoint::HandleResolved);
    InitializeStopMarker(_stopPoint);
    _stopPoint->Initialize(bus.GetComponent<VehicleController>());
}

void IntermediatePassengerPoint::HandleParked() { _busController->OnBusParkedAtStop(true); }

void IntermediatePassengerPoint::HandleResolved() {
    if (_busController && _isBusParked && !_isSequenceCompleted) {
        CompleteBoarding();
    }
}

} // namespace facilities
