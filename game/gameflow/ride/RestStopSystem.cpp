#include "game/gameflow/ride/RestStopSystem.h"

#include "engine/core/Time.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/OnFootSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/services/ads/AdBreakUI.h"
#include "game/services/ads/AdController.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/TerrainRoot.h"

#include <algorithm>

using namespace engine;
using facilities::RestStopMapItem;
using foundation::EventBus;
using IncomeEvents = foundation::EventID::ExtraIncome;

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

void RestStopSystem::Keep(CheckPointSaveDataItem& left) const { left.soFar.isRestDone = _isDone; }

void RestStopSystem::Resume(const CheckPointSaveDataItem& left) { _isDone = left.soFar.isRestDone; }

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
        GiveUp();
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

void RestStopSystem::Expect(Vector3 place) {
    const auto stop = std::ranges::find(_restStops, place, [](const auto& each) { return GetPlace(*each); });
    if (stop != _restStops.end()) {
        (*stop)->InitializeStopMarker(GetRide().destination->_busStopPointMarker);
    }
}

// --- Rides that have to visit one ---

// Nobody is led anywhere while his bus is washed: that would be what the ride comes back to later.
void RestStopSystem::Tick() {
    constexpr float interval = 1.0f; // seconds
    _sinceLook += Time::GetDelta();
    if (_sinceLook < interval || !GetRide().destination->GetNeedToVisitRestStop() || GetRide().wash->IsWashing()) {
        return;
    }
    _sinceLook = 0.0f;
    if (_restStops.empty()) {
        ShowWayAhead();
    } else {
        LeadThere();
    }
}

// Also when it lies before the fuel station that the driver was on his way to. What can't be reached for a while was
// passed.
void RestStopSystem::LeadThere() {
    constexpr int mostMisses = 6; // looks; a tile that has just come may not be joined to the others yet
    DetourSystem& detours = *GetRide().detours;
    float least = infinity;
    for (const Vector3 place : GetPlaces()) {
        least = std::min(least, detours.MeasureWay(place));
    }
    _misses = least < infinity ? 0 : _misses + 1;
    if (_misses >= mostMisses) {
        GiveUp();
        return;
    }
    if (detours.GetCurrentDetour() == DetourType::RestStop) {
        return;
    }
    const std::optional<Vector3> other = detours.UpdatePlace();
    if (least < (other ? detours.MeasureWay(*other) : infinity)) {
        detours.BeginDetour(DetourType::RestStop);
    }
}

// Nobody can turn round on the highway.
void RestStopSystem::GiveUp() {
    if (GetRide().destination->GetNeedToVisitRestStop() && !(_isBreakPlanned && FindLaterTile())) {
        ui::ShowToast("You have passed the rest stop.");
        EndBreak();
    }
}

void RestStopSystem::EndBreak() {
    _isBreakPlanned = false;
    _isDone = true;
    GetRide().stops->LeaveRestStop();
    if (!GetRide().detours->EndDetour(DetourType::RestStop)) {
        GetRide().detours->ShowChosenWay();
        if (GetRide().detours->GetCurrentDetour() == DetourType::None) {
            GetRide().hudController->GetComponent<vehicle::BusHUDController>()->LeadToEnd();
        }
    }
    GetRide().checkPoints->GetSerializer()->KeepNow(); // nobody is paid twice for it
}

// --- Rides that don't ---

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

// He reads where he is told to go, though its tile hasn't come yet.
void RestStopSystem::ShowWayAhead() {
    const std::optional<int> tile = FindLaterTile();
    if (tile && GetRide().detours->GetCurrentDetour() == DetourType::None) {
        auto& hud = *GetRide().hudController->GetComponent<vehicle::BusHUDController>();
        hud.UpdateStop("Rest Stop");
        hud.SetDistanceToStop(GetRide().gps->way->GetGuide().GetDistanceTo(*tile));
    }
}

bool RestStopSystem::CanPlanBreak() const {
    const DetourSystem& detours = *GetRide().detours;
    return !GetRide().destination->GetNeedToVisitRestStop() &&
           (FindLaterTile() || std::ranges::any_of(GetPlaces(), [&detours](Vector3 place) {
                return detours.MeasureWay(place) < infinity;
            }));
}

void RestStopSystem::PlanBreak() {
    _isBreakPlanned = true;
    _misses = 0;
    GetRide().destination->SetNeedToVisitRestStop(true);
    GetRide().detours->ShowChosenWay();
}

void RestStopSystem::CancelBreak() {
    if (_isBreakPlanned) {
        EndBreak();
    }
}

// --- The visit ---

std::vector<Ref<facilities::BaseInteraction>> RestStopSystem::GetSpots() const {
    constexpr float reach = 60.0f; // metres
    std::vector<Ref<facilities::BaseInteraction>> spots;
    for (const Ref<RestStopMapItem>& stop : _restStops) {
        if (Distance(GetPlace(*stop), GetRide().bus->TruckTransform->GetPosition()) < reach) {
            spots.insert(spots.end(), stop->restStopInteractions.begin(), stop->restStopInteractions.end());
        }
    }
    return spots;
}

void RestStopSystem::HandleParked(bool isParked) {
    GetRide().driver->HandleAtRestStop(isParked);
    if (isParked) {
        vehicle::BusEvents::OnAreaChanged.Raise(vehicle::ZELAreaType::RestStop);
    } else {
        GetRide().checkPoints->GetSerializer()->AnnounceArea();
    }
    isParked ? GetRide().rideCamera->EnableSpecialCam() : GetRide().rideCamera->DisableSpecialCam();
}

void RestStopSystem::HandleVisited() {
    GetRide().stops->LogRideCheckpoint("rest_stop_drop");
    GetRide().clock->BeginClockHold(ClockHold::Rest, infinity); // evening may come; the weather waits for them
}

void RestStopSystem::HandleBoarded() {
    GetRide().clock->EndClockHold(ClockHold::Rest);
    GetRide().stops->LogRideCheckpoint("rest_stop_pickup");
    GetRide().time->SetSpeed(1.0f); // the driver may have hurried them
    GetRide().destination->SetNeedToVisitRestStop(false);
    GetRide().foot->IsOnFoot() ? GetRide().foot->ExpectCash() : OpenCommission();
}

void RestStopSystem::OpenCommission() {
    GetRide().attention->Take(Distraction::Commission);
    GetRide().driver->restMenu->SetHidden(true);
    if (ShouldShowRestStopInterstitial()) {
        StartRoutine(AnnounceInterstitial());
    } else {
        _commissionScreenController->Open(GetRide()._gameData->passengerCount);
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
            self->_commissionScreenController->Open(self->GetRide()._gameData->passengerCount);
        }
    };
    using services::RewardGiven;
    services::AdController::Instance()->ShowInterstitial(
        RewardGiven::RestStopInterstitial, [goOn](RewardGiven) { goOn(); }, goOn, goOn);
}

void RestStopSystem::HandleCollected() {
    GetRide().driver->restMenu->SetHidden(false);
    GetRide().attention->Release(Distraction::Commission);
    EndBreak();
    GetRide().stops->LogRideCheckpoint("rest_stop_exit");
}

void RestStopSystem::AddExtraIncome(const facilities::ExtraIncome& income) {
    GetRide()._gameData->levelRewardData.extraIncome += income.extraIncomeAmount;
}

} // namespace gameflow
