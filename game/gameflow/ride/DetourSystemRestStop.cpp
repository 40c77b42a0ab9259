// The way to a rest stop: to one that the job asks for, wherever it lies on the route, or to one that the driver wants.

#include "engine/core/Time.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

bool DetourSystem::CanPlanBreak() const {
    return !GetRide().destination->GetNeedToVisitRestStop() && !GetRide().rest->IsBusAtOne() &&
           (GetRide().rest->FindLaterTile() || std::ranges::any_of(GetRide().rest->GetPlaces(), [this](Vector3 place) {
                return MeasureWay(place) < infinity;
            }));
}

void DetourSystem::PlanBreak() {
    _restMisses = 0;
    GetRide().rest->PlanBreak();
    ShowChosenWay();
}

bool DetourSystem::IsBeyondRestStop(Vector3 place) const {
    const std::vector<Vector3> stops = GetRide().rest->GetPlaces();
    return GetRide().destination->GetNeedToVisitRestStop() && !stops.empty() &&
           std::ranges::none_of(stops, [lane = FindLane(place)](Vector3 stop) {
               return BusWay::Find(lane, FindLane(stop)).length < infinity;
           });
}

// Else his wish would seem forgotten.
void DetourSystem::TellOrder() const {
    ui::ShowToast(_next == DetourType::Wash ? "The rest stop comes first, then the wash."
                                            : "The rest stop comes first, then the fuel station.");
}

// Nobody is led anywhere while his bus is washed: that would be what the ride comes back to later.
void DetourSystem::LookForRestStop() {
    _sinceRestLook += Time::GetDelta();
    if (_sinceRestLook < lookInterval || GetRide().attention->IsTakenBy(Distraction::Wash)) {
        return;
    }
    _sinceRestLook = 0.0f;
    if (!GetRide().destination->GetNeedToVisitRestStop()) {
        LookForMissedRestStop();
    } else {
        GetRide().rest->IsAnyLoaded() ? LeadToRestStop() : ShowRestStopAhead();
    }
}

// He has turned into it after all.
void DetourSystem::LookForMissedRestStop() {
    constexpr float beforeBox = 40.0f; // metres
    if (GetRide().rest->IsMissed() && std::ranges::any_of(GetRide().rest->GetPlaces(), [this](Vector3 place) {
            return MeasureWay(place) < beforeBox;
        })) {
        GetRide().rest->TakeUpAgain();
    }
}

// Also when it lies before the fuel station that the driver was on his way to. What can't be reached for a while was
// passed.
void DetourSystem::LeadToRestStop() {
    const float least = MeasureToNearest(GetRide().rest->GetPlaces());
    _restMisses = least < infinity || !ArePassed(GetRide().rest->GetPlaces()) ? 0 : _restMisses + 1;
    if (_restMisses >= mostMisses) {
        const std::optional<Vector3> missed = _missedPlace;
        GetRide().rest->GiveUp(_missedDetour == DetourType::RestStop && CanGoBackToMissedPlace());
        _missedPlace = missed; // he may still be put back before it
        return;
    }
    if (_currentDetour == DetourType::RestStop) {
        return;
    }
    const std::optional<Vector3> other = UpdatePlace();
    if (least < (other ? MeasureWay(*other) : infinity)) {
        BeginDetour(DetourType::RestStop);
        if (_next != DetourType::None) {
            TellOrder();
        }
    }
}

// He reads where he is told to go, though its tile hasn't come yet. If it has gone once more, he is led on along the
// route until it comes back.
void DetourSystem::ShowRestStopAhead() {
    EndDetour(DetourType::RestStop);
    const std::optional<int> tile = GetRide().rest->FindLaterTile();
    if (tile && !IsLedToStation()) {
        ShowStop("Rest Stop", GetRide().gps->way->GetGuide().GetDistanceToRestStop(*tile));
    }
}

void DetourSystem::HandleBreakEnded() {
    if (EndDetour(DetourType::RestStop)) {
        if (_currentDetour == DetourType::None &&
            GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>()->IsRefuelingNeeded()) {
            Offer(DetourType::FuelStation); // he may have said no as he wanted to rest first
        }
        return;
    }
    ShowChosenWay();
    if (_currentDetour == DetourType::None) {
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->LeadToEnd();
    }
}

} // namespace gameflow
