#include "game/facilities/stops/BusPassengerBridge.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/facilities/stops/BusStop.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/SittingRow.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(BusPassengerBridge)

void BusPassengerBridge::FitPlayerBuses() {
    [[maybe_unused]] static const Token once = vehicle::OnPlayerBusMade.Add([](const world::Bus& bus) {
        vehicle::GetOrCreateChild(*bus.root, "Passengers").GetOrAddComponent<BusPassengerBridge>();
    });
}

void BusPassengerBridge::WhenCreated() {
    BusPassengerBridgeBase::WhenCreated();
    if (_passengerModuleWrapper) {
        _passengerModuleWrapper->OnSkipButtonClickedAction.Add(this, &BusPassengerBridge::SkipPassengers);
    }
}

void BusPassengerBridge::SetCurrentBusStop(Ref<BusStop> stop) { _currentBusStop = stop; }

Ref<BusStop> BusPassengerBridge::GetCurrentBusStop() const { return _currentBusStop.As<BusStop>(); }

std::vector<Ref<people::CommonPassengerAgent>> BusPassengerBridge::GetPassengerAgents() const {
    std::vector<Ref<people::CommonPassengerAgent>> agents;
    for (const Ref<vehicle::IPassenger>& passenger : GetPassengers()) {
        if (const auto agent = passenger.As<people::CommonPassengerAgent>()) {
            agents.push_back(agent);
        }
    }
    std::ranges::sort(agents, {}, [](const auto& agent) { return agent->GetInstanceId(); });
    return agents;
}

template <class T>
static Ref<T> PickOne(const std::vector<Ref<T>>& list) {
    const int count = static_cast<int>(list.size());
    return count > 0 ? list[static_cast<std::size_t>(Random::Shared().Range(0, count))] : nullptr;
}

Ref<people::BusDoor> BusPassengerBridge::TryGetBusDoor() {
    return PickOne(GetBusTransform().GetComponentsInChildren<people::BusDoor>());
}

Ref<people::SittingRow> BusPassengerBridge::TryGetRandomSittingPoint() {
    std::vector<Ref<people::SittingRow>> rows = GetBusTransform().GetComponentsInChildren<people::SittingRow>();
    std::erase_if(rows, [](const Ref<people::SittingRow>& row) { return !row->IsAvailable(); });
    return PickOne(rows);
}

Ref<people::LuggageContainer> BusPassengerBridge::TryGetLuggageContainer() {
    return GetBusTransform().GetComponentInChildren<people::LuggageContainer>();
}

void BusPassengerBridge::SetBusPosition(SceneObject& bus) {
    if (const Ref<BusStop> stop = GetCurrentBusStop()) {
        stop->SetBusPosition(bus);
    }
}

void BusPassengerBridge::SkipPassengers() {
    ui::UIFadeController::Cover([stop = GetCurrentBusStop()] {
        if (stop) {
            stop->SkipAllPassengersToBus();
        }
    });
}

} // namespace facilities
