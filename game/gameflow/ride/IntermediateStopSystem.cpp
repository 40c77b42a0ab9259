#include "game/gameflow/ride/IntermediateStopSystem.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/MapDistances.h"
#include "game/facilities/stops/MapMark.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/HoldButton.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/world/builders/BusBuilder.h"
#include "game/world/roads/RoadSetData.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;
using facilities::IntermediatePassengerPoint;
using foundation::EventBus;
using Messages = foundation::EventID::InGameMessage;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace gameflow {

COMPONENT_CODE(IntermediateStopSystem)

static constexpr const char* peopleWait = "PeopleWait"; // a message of the ride

void IntermediateStopSystem::Bind() {
    EventBus::Subscribe(Passengers::ON_PASSENGER_REACH_BUS_DOOR, this,
                        &IntermediateStopSystem::HandleOnPassengerReachedDoor);
    EventBus::Subscribe(Passengers::On_ALL_PASSENGERS_RESLOVED, this, &IntermediateStopSystem::HandleAllResolved);
    EventBus::Subscribe(Passengers::On_SKIP_ALL_PASSENGERS, this, &IntermediateStopSystem::SkipAll);
    if (_ticketScreen) {
        GetRide().screen->Add(RidePanel::FoldedTickets,
                              [this] { return _ticketScreen->_foldedContainer->interactable; });
        _ticketScreen->OnFolded.Add(
            this, [this](bool isFolded) { GetRide().attention->Set(Distraction::Tickets, !isFolded); });
        _ticketScreen->OnSoldToAll.Add(this, [this](int) { GetPassengerBridge().SkipPassengers(); });
    }
}

void IntermediateStopSystem::Unbind() {
    EventBus::Unsubscribe(Passengers::ON_PASSENGER_REACH_BUS_DOOR, this,
                          &IntermediateStopSystem::HandleOnPassengerReachedDoor);
    EventBus::Unsubscribe(Passengers::On_ALL_PASSENGERS_RESLOVED, this, &IntermediateStopSystem::HandleAllResolved);
    EventBus::Unsubscribe(Passengers::On_SKIP_ALL_PASSENGERS, this, &IntermediateStopSystem::SkipAll);
}

void IntermediateStopSystem::Keep(CheckPointSaveDataItem& left) const {
    if (_ticketScreen && _ticketScreen->IsOpen()) {
        return; // neither those with a ticket nor their fares are kept yet: all of them still wait
    }
    left.soFar.shelters = _intermediateStopsThisRide;
    left.soFar.nextShelters = _decided; // some of their tiles may not have come again yet
    for (const Tile& tile : _tiles) {
        if (tile.hasRolled) {
            const int waiting = CountWaiting(tile);
            left.soFar.shelters -= waiting > 0;
            left.soFar.nextShelters.push_back({tile.id, waiting});
        }
    }
}

void IntermediateStopSystem::Resume(const CheckPointSaveDataItem& left) {
    _intermediateStopsThisRide = left.soFar.shelters;
    _decided = left.soFar.nextShelters;
}

// --- Where people wait ---

void IntermediateStopSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) {
    Tile tile;
    tile.id = info.generatedTerrainID;
    tile.points = roads.GetObject().GetComponentsInChildren<IntermediatePassengerPoint>();
    if (!tile.points.empty()) {
        _tiles.push_back(std::move(tile));
    }
}

bool IntermediateStopSystem::CanUseIntermediatePoints() const {
    return GetRide()._gameData->jobType == jobs::JobType::Freight && GetRide().destination->IsSourceBoardingDone() &&
           GetRide().stops->GetCurrentLeg() != RouteLeg::Completed &&
           _intermediateStopsThisRide < _maxIntermediateStopsPerRide;
}

void IntermediateStopSystem::Tick() {
    constexpr float interval = 1.0f; // seconds
    _sinceLook += Time::GetDelta();
    if (_sinceLook < interval || GetRide().GetState() < GameState::Playing) {
        return;
    }
    _sinceLook = 0.0f;
    std::erase_if(_tiles, [](const Tile& tile) { return !tile.points.front(); }); // gone
    AnswerBus();
    for (Tile& tile : _tiles) {
        if (!tile.hasRolled && CanUseIntermediatePoints()) {
            TryAddIntermediatePoint(tile);
        }
        if (tile.waiting) {
            TellOfWaiting(tile);
        }
    }
}

int IntermediateStopSystem::CountWaiting(const Tile& tile) {
    return tile.waiting ? tile.waiting->intermediatePoint->CountWaiting() : 0;
}

// On the side of the road that the bus takes, and not right before it, unless they were there before the ride was left.
void IntermediateStopSystem::TryAddIntermediatePoint(Tile& tile) {
    const auto decided = std::ranges::find(_decided, tile.id, &ShelterSoFar::tile);
    const bool isDecided = decided != _decided.end();
    const float nearest = isDecided ? 0.0f : 150.0f; // metres
    for (const Ref<IntermediatePassengerPoint>& point : tile.points) {
        const Vector3 place = point->intermediatePoint->GetBay().GetPosition();
        const float way = GetRide().gps->MeasureWay(place);
        if (way == infinity || way < nearest) {
            continue;
        }
        tile.hasRolled = true;
        const int count = isDecided ? decided->waiting : DrawPassengerCount();
        if (isDecided) {
            _decided.erase(decided);
        }
        if (count < 1 || (!isDecided && Random::Shared().Value() >= _intermediateStopChance)) {
            return;
        }
        ++_intermediateStopsThisRide;
        point->OnPlayerBusParkedOrExitStop.Add(this, &IntermediateStopSystem::HandleParked);
        point->Initialize(*GetRide().bus->TruckTransform, count);
        tile.waiting = point;
        return;
    }
}

// Within so many metres, and before the rest stop or the station to which he is led.
bool IntermediateStopSystem::IsNextHalt(Vector3 place, float reach) const {
    const GpsSystem& gps = *GetRide().gps;
    const float way = gps.MeasureWay(place);
    if (way >= reach) {
        return false;
    }
    const std::optional<Vector3> other = GetRide().detours->UpdatePlace();
    return !other || gps.MeasureWay(*other) >= way;
}

void IntermediateStopSystem::ForgetWaiting(Tile& tile) {
    tile.mark->Destroy();
    tile.waiting = nullptr;
    EventBus::Publish(Messages::Withdraw, peopleWait);
}

// He took another road, and never came by.
void IntermediateStopSystem::ForgetMissed() {
    for (Tile& tile : _tiles) {
        if (tile.waiting && tile.mark &&
            GetRide().gps->MeasureWay(tile.waiting->intermediatePoint->GetBay().GetPosition()) == infinity) {
            ForgetWaiting(tile);
        }
    }
}

// When he is near enough to think of braking, and again from right before them on, as they pay well: the card stays for
// as long as it counts the metres, which go once he is there. His map shows them until he has passed them.
void IntermediateStopSystem::TellOfWaiting(Tile& tile) {
    constexpr float near = 300.0f, close = 200.0f, there = 10.0f, passed = 20.0f; // metres
    SceneObject& bay = tile.waiting->intermediatePoint->GetBay();
    const Vector3 bus = GetRide().bus->TruckTransform->GetPosition();
    const float left = -bay.InverseTransformPoint(bus).z;
    if (tile.mark && left < -passed) {
        ForgetWaiting(tile);
    } else if (tile.mark) {
        if (!GetRide().attention->IsTakenBy(Distraction::Cinematic)) {
            AskToHalt(tile);
        }
        if (left > there && GetRide().gps->way) {
            GetRide().gps->way->GetGuide().gps->KeepBeside(bay.GetPosition());
        }
        if (left < close) {
            const std::string metres = left > there ? "On the left in " + facilities::MapDistances::Describe(left) : "";
            EventBus::Publish(Messages::UpdateObjective, peopleWait, metres);
        }
    } else if (!tile.mark && Distance(bay.GetPosition(), bus) < near && IsNextHalt(bay.GetPosition(), near)) {
        ForgetMissed();
        tile.mark = &facilities::MapMark::Add(bay, facilities::MapMarkKind::People);
        if (GetRide().attention->IsTakenBy(Distraction::Cinematic)) {
            ui::ShowToast("People wait at a shelter ahead. Your bus halts there.");
        } else {
            AskToHalt(tile);
        }
    }
}

// Also whoever takes the wheel from a bus that would have done so, unless it has already.
void IntermediateStopSystem::AskToHalt(Tile& tile) {
    constexpr float there = 15.0f; // metres
    const Vector3 bay = tile.waiting->intermediatePoint->GetBay().GetPosition();
    const bool hasHalted = Distance(bay, GetRide().bus->TruckTransform->GetPosition()) < there;
    if (!std::exchange(tile.isAskedToHalt, true) && !hasHalted) {
        EventBus::Publish(Messages::Show, peopleWait, ui::MessageDisplayPriority::Medium);
    }
}

std::optional<Vector3> IntermediateStopSystem::FindWaiting() const {
    const auto told =
        std::ranges::find_if(_tiles, [](const Tile& tile) { return tile.mark && CountWaiting(tile) > 0; });
    return told == _tiles.end() ? std::optional<Vector3>() : told->waiting->intermediatePoint->GetBay().GetPosition();
}

static constexpr float soon = 55.0f; // metres before a bay for which a bus brakes

// The bus stands there, or brakes for it.
static bool IsHaltingAt(Vector3 bay, const VehicleController& bus) {
    constexpr float beside = 8.0f, towardsIt = 2.0f; // metres; from its lane it lies farther aside
    constexpr float standstill = 1.0f, slow = 12.0f; // m/s
    const Vector3 seen = bus.GetObject().InverseTransformPoint(bay);
    const float speed = bus.GetSpeed();
    return speed < standstill ? seen.Length() < beside
                              : speed < slow && bus.input.GetBrake() > 0.0f && seen.z > 0.0f && seen.z < soon &&
                                    std::abs(seen.x) < towardsIt;
}

// Most people at shelters wait for other buses: one of them says so to a driver who halts there, once, and if he can
// before he stands.
void IntermediateStopSystem::AnswerBus() {
    constexpr float gone = soon + 15.0f; // metres
    const VehicleController& bus = *GetRide().bus->GetVehicleController();
    const auto getBay = [](const IntermediatePassengerPoint& point) {
        return point.intermediatePoint->GetBay().GetPosition();
    };
    if (_answeredAt && Distance(getBay(*_answeredAt), bus.GetObject().GetPosition()) > gone) {
        _answeredAt = nullptr;
    }
    if (_answeredAt) {
        return;
    }
    for (const Tile& tile : _tiles) {
        for (const Ref<IntermediatePassengerPoint>& point : tile.points) {
            const auto others = point->GetComponent<facilities::AIBusIntermediateStop>();
            if (point->IsInUse() || !IsHaltingAt(getBay(*point), bus) || !others ||
                others->_passengerSpawnSystem->GetSpawnedPassengers().empty()) {
                continue;
            }
            _answeredAt = point;
            constexpr float toRead = 5.0f; // seconds
            people::PassengerVoiceSystem::OnDialogueTriggered.Raise(
                "Not this one, driver. I wait for the bus to my village.", toRead);
            return;
        }
    }
}

int IntermediateStopSystem::GetTotalSeats() const {
    const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>();
    return bus->model ? static_cast<int>(bus->model->seats.size()) : 0;
}

// Nobody has them, and those who wait at other shelters don't need them.
int IntermediateStopSystem::CountFreeSeats() const {
    const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>();
    int free = GetTotalSeats() - bus->GetCurrentPassengerCount();
    for (const Tile& tile : _tiles) {
        free -= CountWaiting(tile);
    }
    for (const ShelterSoFar& shelter : _decided) {
        free -= shelter.waiting;
    }
    return free;
}

int IntermediateStopSystem::DrawPassengerCount() const {
    constexpr int fewest = 6, most = 8;
    const int free = CountFreeSeats();
    return free < 1 ? 0 : Random::Shared().Range(std::min(free, fewest), std::min(free, most) + 1);
}

// --- Tickets ---

int IntermediateStopSystem::GetTicketPrice() const {
    const GameData& ride = *GetRide()._gameData;
    const int seats = GetTotalSeats();
    if (ride.ticketPrice > 0 || seats == 0) {
        return static_cast<int>(ride.ticketPrice);
    }
    return std::max(1, static_cast<int>(std::nearbyint(ride.levelRewardData.baseCash / static_cast<float>(seats))));
}

// There he sees who asks for a ticket, and no other view: the button for it would do nothing.
static void OfferViews(const vehicle::HUDController& hud, bool areOffered) {
    for (const Ref<ui::HoldButton>& view : hud.GetObject().GetComponentsInChildren<ui::HoldButton>(true)) {
        view->GetObject().SetActive(areOffered);
    }
}

void IntermediateStopSystem::HandleParked(bool isParked) {
    OfferViews(*GetRide().hudController, !isParked);
    isParked ? GetRide().clock->BeginClockHold(ClockHold::Stop, RideClock::longestStand)
             : GetRide().clock->EndClockHold(ClockHold::Stop);
    if (isParked) {
        EventBus::Publish(Messages::Disable, peopleWait);
        GetRide().stops->LogRideCheckpoint("intermediate_stop", _intermediateStopsThisRide);
        GetRide().rideCamera->EnableIntermediateCam();
        const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>();
        _ticketScreen->Initialize(GetTicketPrice(), bus->GetCurrentPassengerCount(), GetTotalSeats());
        bus->OnPassengersCountUpdated.Remove(&*_ticketScreen,
                                             &facilities::IntermediateTicketScreen::HandleOnPassengerUpdated);
        bus->OnPassengersCountUpdated.Add(&*_ticketScreen,
                                          &facilities::IntermediateTicketScreen::HandleOnPassengerUpdated);
        if (const int waiting = GetShelter()->CountWaiting(); waiting > 0) {
            vehicle::SlideInOptionsUI::CloseAny(); // it would lie there again after the last ticket
            _ticketScreen->AwaitFirst(waiting);
            GetRide().attention->Take(Distraction::Tickets);
        }
    } else {
        GetRide().rideCamera->DisableIntermediateCam();
        HandleAllResolved(); // he may have had enough of them
    }
}

// Whoever goes on with the ride has them, too.
void IntermediateStopSystem::KeepPassengers() {
    GetRide()._gameData->passengerCount =
        GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>()->GetCurrentPassengerCount();
    GetRide().checkPoints->GetSerializer()->KeepNow();
}

void IntermediateStopSystem::HandleOnPassengerReachedDoor(const facilities::PassengerDoorReach& reach) {
    _ticketScreen->Open(reach.passengerAgent, reach.totalPassengers);
    GetRide().attention->Set(Distraction::Tickets, !_ticketScreen->IsFolded());
}

void IntermediateStopSystem::HandleAllResolved() {
    if (_ticketScreen->IsOpen()) {
        _ticketScreen->Close();
        GetRide().attention->Release(Distraction::Tickets);
        KeepPassengers(); // their fares are his now
    }
}

facilities::BusPassengerBridge& IntermediateStopSystem::GetPassengerBridge() const {
    return *GetRide().bus->TruckTransform->GetComponentInChildren<facilities::BusPassengerBridge>();
}

// At which the bus stands.
Ref<facilities::IntermediatePoint> IntermediateStopSystem::GetShelter() const {
    return GetPassengerBridge().GetCurrentBusStop().As<facilities::IntermediatePoint>();
}

void IntermediateStopSystem::SkipAll() {
    ui::UIFadeController::Cover([stop = GetShelter()] {
        if (stop) {
            stop->SkipAll();
        }
    });
}

} // namespace gameflow
