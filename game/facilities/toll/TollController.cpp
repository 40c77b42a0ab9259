#include "game/facilities/toll/TollController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/foundation/Layers.h"
#include "game/foundation/events/EventID.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/Toast.h"

#include <algorithm>
#include <utility>

using namespace engine;
using Messages = foundation::EventID::InGameMessage;
using foundation::EventBus;

namespace facilities {

COMPONENT_CODE(TollPointReference)
COMPONENT_CODE(TollController)
COMPONENT_CODE(TollReference)

void TollReference::Initialize() {
    tollController.clear();
    for (const SceneObject* plaza : tollParent->GetChildren()) {
        if (const auto controller = plaza->GetComponentInChildren<TollController>(true)) {
            tollController.push_back(controller);
        }
    }
}

void TollController::Initialize(Ref<SceneObject> player, Ref<TollMenu> tollMenu) {
    foundation::GameDebug::Log("Initialized toll menu controller");
    playerTruckManager = player;
    _vehicleController = player ? player->GetComponent<VehicleController>() : nullptr;
    if (!_vehicleController) {
        Log::Error("[TollController/Initialize]: Player vehicle controller ref is not set!");
    }
    _tollMenu = tollMenu;
    _tollMenu->tollPayButton->OnClicked.Remove(this, &TollController::PayToll);
    _tollMenu->tollPayButton->OnClicked.Add(this, &TollController::PayToll);
    _tollMenu->_noTollPayButton->OnAdWatchedEvent.Remove(this, &TollController::AdPayToll);
    _tollMenu->_noTollPayButton->OnAdWatchedEvent.Add(this, &TollController::AdPayToll);
    _tollMenu->SetTollPrice(TOLL_PAY_AMOUNT);
    tollGates = GetObject().GetComponentsInChildren<TollGates>(true);
    std::ranges::for_each(tollGates, [](const Ref<TollGates>& gate) { gate->PlayCloseTollGateAnimation(); });
}

void TollController::Resume() {
    if (const TollStopPointData* lane = FindLane()) {
        isPayed = true;
        _currentStopData = lane;
        lane->tollGateAnimation->RaiseNow();
    }
}

// --- Before the boom ---

// The nearest one that leads where the bus is heading, with the bus not yet past its boom.
const TollStopPointData* TollController::FindLane() const {
    const Vector3 bus = playerTruckManager->GetPosition();
    const TollStopPointData* nearest = nullptr;
    float least = infinity;
    for (const TollStopPointData& lane : _tollPointReference->tollStopPointDatas) {
        const Vector3 way = lane.stopPoint->GetForward();
        const bool isPast = Dot(bus - lane.exitPoint->GetPosition(), way) > 0.0f;
        const float distance = Distance(bus, lane.stopPoint->GetPosition());
        if (!isPast && Dot(playerTruckManager->GetForward(), way) > 0.0f && distance < least) {
            least = distance;
            nearest = &lane;
        }
    }
    return nearest;
}

void TollController::EachFrame() {
    if (!_vehicleController || tollGates.empty() || !_tollPointReference) {
        return;
    }
    const TollStopPointData* lane = FindLane();
    if (isPayed) {
        _currentStopData = lane ? lane : _currentStopData; // the driver may change his mind about the booth
        MoveBooms();
        WatchExit();
    } else {
        OfferToll(lane);
        CallToBoom(lane);
        ChargeWhoSlipsThrough(lane);
    }
}

static constexpr float payReach = 15.0f; // metres from the middle of a bus to its stop line

// Whoever halts too early is told as long as he stands, unless somebody is before him.
void TollController::CallToBoom(const TollStopPointData* lane) {
    constexpr const char* advice = "DriveToBoom";
    constexpr float farthest = 45.0f, queue = 16.0f; // metres
    constexpr float slowest = 0.5f;                  // m/s
    constexpr float patience = 2.0f, pause = 0.25f;  // seconds; what he reads stays
    const Vector3 bus = playerTruckManager->GetPosition() + Vector3::Up();
    const float distance = lane ? Distance(bus, lane->stopPoint->GetPosition()) : infinity;
    const bool isTooEarly = distance > payReach && distance < farthest && _vehicleController->GetSpeed() < slowest &&
                            !Physics::IsLineBlocked(bus, bus + playerTruckManager->GetForward() * queue,
                                                    {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})});
    if (!isTooEarly) {
        if (std::exchange(_stoodFor, 0.0f) >= patience - pause) {
            EventBus::Publish(Messages::Disable, advice);
        }
        return;
    }
    _stoodFor += Time::GetDelta();
    if (_stoodFor >= patience) {
        _stoodFor -= pause;
        EventBus::Publish(Messages::Show, advice, ui::MessageDisplayPriority::Medium);
    }
}

// A closed menu returns once the bus has moved, or has stood before the boom for a while: it can't get away otherwise.
void TollController::OfferToll(const TollStopPointData* lane) {
    constexpr float slowest = 1.0f;  // m/s; what is slower stands
    constexpr float moved = 1.0f;    // metres
    constexpr double patience = 3.0; // seconds
    _lastAsked = _tollMenu->IsOpen() ? Time::GetNow() : _lastAsked;
    const Vector3 bus = playerTruckManager->GetPosition();
    if (!lane || Distance(bus, lane->stopPoint->GetPosition()) >= payReach) {
        _askedAt.reset();
        if (std::exchange(_currentStopData, nullptr)) {
            _tollMenu->Close();
        }
    } else if (_vehicleController->GetSpeed() < slowest &&
               (!_askedAt || Distance(bus, *_askedAt) > moved || Time::GetNow() - _lastAsked > patience)) {
        _askedAt = bus;
        _lastAsked = Time::GetNow();
        _currentStopData = lane;
        _tollMenu->Open();
    }
}

// Close behind somebody for whom the boom was up.
void TollController::ChargeWhoSlipsThrough(const TollStopPointData* lane) {
    constexpr float reach = 5.0f; // metres; a bus farther away was put there
    const Vector3 bus = playerTruckManager->GetPosition();
    if (lane) {
        const bool isBefore = Dot(bus - lane->stopPoint->GetPosition(), lane->stopPoint->GetForward()) < 0.0f;
        _unpaidLane = isBefore ? lane : _unpaidLane;
        return;
    }
    const TollStopPointData* passed = std::exchange(_unpaidLane, nullptr);
    if (passed && Distance(bus, passed->exitPoint->GetPosition()) < reach) {
        _tollMenu->amountSpentedInToll += TOLL_PAY_AMOUNT;
        ui::ShowToast("You passed without paying: the toll is taken from your pay.");
        OnPayed.Raise();
    }
}

// --- Paying ---

void TollController::PayToll() {
    if (_currentStopData && !isPayed) {
        _tollMenu->amountSpentedInToll += TOLL_PAY_AMOUNT;
        CommonPayToll();
    }
}

void TollController::AdPayToll() {
    if (_currentStopData && !isPayed) {
        CommonPayToll();
    }
}

void TollController::CommonPayToll() {
    _tollMenu->Close();
    isPayed = true;
    _unpaidLane = nullptr;
    OnPayed.Raise();
}

// --- Behind the boom ---

// All that are in the way of the bus, which has paid. Its own stays open until it is past it: a driver may back off
// first.
void TollController::MoveBooms() {
    for (const TollStopPointData& lane : _tollPointReference->tollStopPointDatas) {
        const bool isUp = isPayed && (&lane == _currentStopData || lane.tollGateAnimation->IsInWayOfPlayer());
        isUp ? lane.tollGateAnimation->PlayOpenTollGateAnimation()
             : lane.tollGateAnimation->PlayCloseTollGateAnimation();
    }
}

void TollController::WatchExit() {
    constexpr float reach = 3.0f;    // metres
    constexpr float farAway = 40.0f; // for a bus that has passed it at the roadside
    const Vector3 bus = playerTruckManager->GetPosition();
    const float distance = Distance(bus, _currentStopData->exitPoint->GetPosition());
    const Vector3 toStop = (_currentStopData->stopPoint->GetPosition() - bus).Normalized();
    if (Dot(playerTruckManager->GetForward(), toStop) < 0.0f && (distance < reach || distance > farAway)) {
        _currentStopData = nullptr;
        isPayed = false;
        MoveBooms();
        OnPassed.Raise();
    }
}

} // namespace facilities
