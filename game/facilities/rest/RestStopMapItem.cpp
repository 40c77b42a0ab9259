#include "game/facilities/rest/RestStopMapItem.h"

#include "engine/core/Time.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/people/passengers/PassengerNeeds.h"
#include "game/vehicle/BusController.h"

#include <algorithm>

using namespace engine;
using people::CommonPassengerAgent;
using people::PassengerState;

namespace facilities {

COMPONENT_CODE(RestStop)
COMPONENT_CODE(RestStopMapItem)

// --- The place ---

Ref<people::Restroom> RestStop::TryGetRestroom(people::Gender gender) const {
    std::vector<Ref<people::Restroom>> shortest;
    for (const Ref<people::Restroom>& restroom : _restrooms) {
        if (restroom->gender != gender) {
            continue;
        }
        if (!shortest.empty() && restroom->GetQueueLength() < shortest.front()->GetQueueLength()) {
            shortest.clear();
        }
        if (shortest.empty() || restroom->GetQueueLength() == shortest.front()->GetQueueLength()) {
            shortest.push_back(restroom);
        }
    }
    return shortest.empty() ? nullptr : foundation::ExtensionMethods::GetRandomElement(shortest);
}

static bool IsInside(const CommonPassengerAgent& guest) {
    return guest.Has(PassengerState::InsideBus) && !guest.Has(PassengerState::ExitBus);
}

int RestStop::CountAway() const {
    return static_cast<int>(std::ranges::count_if(
        _guests, [](const auto& guest) { return guest && (!IsInside(*guest) || guest->needToUseRestStop); }));
}

void RestStop::Receive(std::vector<Ref<CommonPassengerAgent>> guests) {
    _guests = std::move(guests);
    _visitorCount = CountAway();
}

int RestStop::MeasureProgress() {
    std::erase(_guests, nullptr);
    int progress = 0;
    for (const Ref<CommonPassengerAgent>& guest : _guests) {
        const bool isRelieved = guest->useRestroom < 0.1f;
        progress += guest->needToUseRestStop ? (IsInside(*guest) ? 0 : isRelieved ? 2 : 1) : 3;
    }
    return progress;
}

void RestStop::SkipAllPassengersToBus() {
    for (const Ref<CommonPassengerAgent>& guest : _guests) {
        if (guest) {
            guest->needToUseRestStop = false;
            if (!IsInside(*guest)) {
                guest->ForceEnterBus();
            }
        }
    }
}

// --- The visit ---

int RestStopMapItem::GetRequiredPassengersCount() const { return _busController->GetCurrentPassengerCount(); }

void RestStopMapItem::HandleParked() {
    HoldBus();
    if (std::exchange(_isReceived, true)) {
        return;
    }
    _restStopPoint->Receive(_busController->GetComponentInChildren<BusPassengerBridge>()->GetPassengerAgents());
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::VisitRestStop, 1);
    OnAllPassengersVisitedRestStop.Raise();
}

void RestStopMapItem::EachFrame() {
    if (!_isReceived || !_isBusParked || _isSequenceCompleted) {
        return;
    }
    const int progress = _restStopPoint->MeasureProgress();
    _standstill = std::exchange(_progress, progress) == progress ? _standstill + Time::GetDelta() : 0.0f;
    if (_standstill >= _longestStandstill) {
        foundation::GameDebug::LogWarning(
            "[RestStopMapItem] Nobody got on for a while: all are taken back to the bus.");
        _restStopPoint->SkipAllPassengersToBus();
    }
    if (_restStopPoint->CountAway() == 0) {
        _busController->AddBusState(vehicle::BusState::ReadyToLeaveReststop);
        people::PassengerNeeds::Satisfy(*_busController->busPassengerBridge);
        CompleteBoarding();
        OnAllPassengersBoarded.Raise();
    }
}

} // namespace facilities
