#include "game/gameflow/ride/RestStopSystem.h"

#include "engine/core/Time.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/services/ads/AdBreakUI.h"
#include "game/services/ads/AdController.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/TerrainRoot.h"

#include <algorithm>

using namespace engine;
using facilities::RestStopMapItem;
using foundation::EventBus;
using foundation::EventID;
using IncomeEvents = EventID::ExtraIncome;

namespace gameflow {

COMPONENT_CODE(RestStopSystem)

void RestStopSystem::Bind() {
    EventBus::Subscribe(IncomeEvents::OnExtraIncomeEarned, this, &RestStopSystem::AddExtraIncome);
    if (_commissionScreenController) {
        _commissionScreenController->OnCollected.Add(this, &RestStopSystem::HandleCollected);
    }
}

void RestStopSystem::Unbind() {
    EventBus::Unsubscribe(IncomeEvents::OnExtraIncomeEarned, this, &RestStopSystem::AddExtraIncome);
}

// --- Those of the loaded tiles ---

void RestStopSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    for (const Ref<RestStopMapItem>& stop : roads.GetObject().GetComponentsInChildren<RestStopMapItem>()) {
        _restStops.push_back(stop);
        stop->OnPlayerBusParkedOrExitStop.Add(this, &RestStopSystem::HandleParked);
        stop->OnAllPassengersVisitedRestStop.Add(this, &RestStopSystem::HandleVisited);
        stop->OnAllPassengersBoarded.Add(this, &RestStopSystem::HandleBoarded);
    }
}

void RestStopSystem::TileGone(world::AssignedTerrainInfo& /*info*/, world::TerrainRoot& root) {
    const std::size_t before = _restStops.size();
    std::erase_if(_restStops, [&](const Ref<RestStopMapItem>& stop) {
        return !stop || stop->GetObject().IsChildOf(root.GetObject());
    });
    if (_restStops.size() < before) {
        GetRide().clock->EndClockHold(ClockHold::Rest);
        if (!FindLaterTile()) { // the next one goes and comes again where the road to it winds
            GiveUp(false);
        }
    }
}

static Vector3 GetPlace(const RestStopMapItem& stop) { return stop._restStopPoint->GetBay().GetPosition(); }

std::vector<Vector3> RestStopSystem::GetPlaces() const {
    std::vector<Vector3> places;
    for (const Ref<RestStopMapItem>& stop : _restStops) {
        if (!stop->IsVisited()) {
            places.push_back(GetPlace(*stop));
        }
    }
    return places;
}

bool RestStopSystem::IsAnyWithin(float metres) const {
    const Vector3 bus = GetRide().bus->TruckTransform->GetPosition();
    return std::ranges::any_of(_restStops, [=](const auto& stop) { return Distance(GetPlace(*stop), bus) < metres; });
}

void RestStopSystem::Expect(Vector3 place) {
    const auto stop = std::ranges::find(_restStops, place, [](const auto& each) { return GetPlace(*each); });
    if (stop != _restStops.end()) {
        (*stop)->InitializeStopMarker(GetRide().destination->_busStopPointMarker);
    }
}

// --- Whether the driver wants to rest ---

void RestStopSystem::PlanBreak() {
    _isBreakPlanned = true;
    if (IsMissed()) {
        TakeUpAgain();
    }
    GetRide().destination->SetNeedToVisitRestStop(true);
}

void RestStopSystem::CancelBreak() {
    if (_isBreakPlanned) {
        EndBreak();
    }
}

// Nobody can turn round on the highway.
void RestStopSystem::GiveUp(bool isNear) {
    if (GetRide().destination->GetNeedToVisitRestStop() && !(_isBreakPlanned && FindLaterTile())) {
        if (isNear) {
            EventBus::Publish(EventID::InGameMessage::Show, "RestStopPassed", ui::MessageDisplayPriority::Medium);
        } else {
            ui::ShowToast("You have passed the rest stop.");
        }
        EndBreak();
    }
}

bool RestStopSystem::IsMissed() const {
    return GetRide()._gameData->HasRestStop() && GetRide().destination->IsUnderWay() &&
           !GetRide().destination->GetNeedToVisitRestStop() && !_isVisited;
}

void RestStopSystem::TakeUpAgain() {
    GetRide().destination->SetRestDone(false); // he is led there also after he has left the ride meanwhile
    GetRide().destination->SetNeedToVisitRestStop(true);
    GetRide().stops->ReturnToRestStop();
}

void RestStopSystem::EndBreak() {
    _isBreakPlanned = false;
    GetRide().destination->SetRestDone(true);
    GetRide().stops->LeaveRestStop();
    OnBreakEnded.Raise();
    GetRide().checkPoints->GetSerializer()->KeepNow(); // nobody is paid twice for it
}

// Tiles that come later may have one, whether the job asks for it or not.
std::optional<int> RestStopSystem::FindLaterTile() const {
    const auto& route = GetRide().route->GetFullRoute();
    const int count = static_cast<int>(route.size());
    for (int i = GetRide().checkPoints->GetTerrainIDIndex() + 1; i < count - 1; ++i) {
        if (const auto& tile = route[static_cast<std::size_t>(i)].terrainPrefabData; tile && tile->hasRestStop) {
            return i;
        }
    }
    return {};
}

// --- The visit ---

// Not the one across the road.
Ref<RestStopMapItem> RestStopSystem::FindNearest() const {
    const Vector3 bus = GetRide().bus->TruckTransform->GetPosition();
    const auto nearest = std::ranges::min_element(
        _restStops, {}, [&](const Ref<RestStopMapItem>& stop) { return Distance(GetPlace(*stop), bus); });
    return nearest != _restStops.end() ? *nearest : nullptr;
}

std::vector<Ref<facilities::BaseInteraction>> RestStopSystem::GetSpots() const {
    const Ref<RestStopMapItem> stop = FindNearest();
    return stop ? stop->restStopInteractions : std::vector<Ref<facilities::BaseInteraction>>();
}

RestStopSystem::Visitors RestStopSystem::CountVisitors() const {
    const Ref<RestStopMapItem> stop = FindNearest();
    if (!stop) {
        return {};
    }
    const int all = stop->_restStopPoint->GetVisitorCount();
    return {all, all - stop->_restStopPoint->CountAway()};
}

// As long as the door is open evening may come, and the weather waits.
void RestStopSystem::HandleParked(bool isParked) {
    OnParked.Raise(isParked);
    if (isParked) {
        GetRide().clock->BeginClockHold(ClockHold::Rest, infinity);
        vehicle::BusEvents::OnAreaChanged.Raise(vehicle::ZELAreaType::RestStop);
    } else {
        GetRide().clock->EndClockHold(ClockHold::Rest);
        GetRide().checkPoints->GetSerializer()->AnnounceArea();
    }
    isParked ? GetRide().rideCamera->EnableSpecialCam() : GetRide().rideCamera->DisableSpecialCam();
}

void RestStopSystem::HandleVisited() {
    _isVisited = true;
    GetRide().stops->LogRideCheckpoint("rest_stop_drop");
}

void RestStopSystem::HandleBoarded() {
    GetRide().stops->LogRideCheckpoint("rest_stop_pickup");
    GetRide().destination->SetNeedToVisitRestStop(false);
    OnCommissionDue.Raise();
    if (!GetRide().attention->IsTakenBy(Distraction::Walk)) {
        ui::FocusArea::Interrupt(); // he may be choosing his meal
        OpenCommission();
    }
}

// Traders come to the windows of those who stay in their seats.
int RestStopSystem::CountCustomers() const {
    return std::max(CountVisitors().all, GetRide()._gameData->passengerCount / 4);
}

void RestStopSystem::OpenCommission() {
    GetRide().attention->Take(Distraction::Commission);
    if (ShouldShowRestStopInterstitial()) {
        StartRoutine(AnnounceInterstitial());
    } else {
        _commissionScreenController->Open(CountCustomers());
    }
}

// Only on long ways, where it is switched on from afar.
bool RestStopSystem::ShouldShowRestStopInterstitial() const {
    const GameData& ride = *GetRide()._gameData;
    bool isWanted = false;
    services::ABTestingManager::Instance().TryGetValue("reststop_interstitial_long_jobs", isWanted, false);
    return isWanted && !career::PlayerData::Instance()->IsTutorialRunning &&
           ride.playableRouteData.distanceType >= jobs::DistanceType::Long;
}

Routine RestStopSystem::AnnounceInterstitial() {
    const Ref<services::AdBreakUI> card = services::AdBreakUI::Get();
    co_await card->ShowAndWait();
    GetRide().stops->LogRideCheckpoint("rest_stop_interstitial");
    const auto goOn = [self = Ref<RestStopSystem>(this), card] {
        card->Hide();
        if (self) {
            self->_commissionScreenController->Open(self->CountCustomers());
        }
    };
    using services::RewardGiven;
    services::AdController::Instance()->ShowInterstitial(
        RewardGiven::RestStopInterstitial, [goOn](RewardGiven) { goOn(); }, goOn, goOn);
}

void RestStopSystem::HandleCollected() {
    GetRide().attention->Release(Distraction::Commission);
    if (GetRide().stops->GetCurrentLeg() == RouteLeg::ToRestStop) {
        GetRide().gps->StopLeading();
    }
    EndBreak();
    GetRide().stops->LogRideCheckpoint("rest_stop_exit");
}

void RestStopSystem::Keep(CheckPointSaveDataItem& left) const { left.soFar.isRestVisited = _isVisited; }

void RestStopSystem::Resume(const CheckPointSaveDataItem& left) { _isVisited = left.soFar.isRestVisited; }

void RestStopSystem::AddExtraIncome(const facilities::ExtraIncome& income) {
    GetRide()._gameData->levelRewardData.extraIncome += income.extraIncomeAmount;
}

} // namespace gameflow
