#include "game/gameflow/ride/WayToRestStop.h"

#include "engine/core/Time.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourGoal.h"
#include "game/gameflow/ride/DetourOffers.h"
#include "game/gameflow/ride/DetourPlaces.h"
#include "game/gameflow/ride/DetourWay.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"

using namespace engine;

namespace gameflow {

void WayToRestStop::Plan() {
    _misses = 0;
    GetRide().rest->PlanBreak();
    _way.ShowChosen();
}

void WayToRestStop::EndBreak() {
    if (_way.End(DetourType::RestStop)) {
        OfferFuel();
        return;
    }
    _way.ShowChosen();
    if (_goal.GetKind() == DetourType::None) {
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->LeadToEnd();
    }
}

// He may have said no as he wanted to rest first.
void WayToRestStop::OfferFuel() {
    if (_goal.GetKind() == DetourType::None &&
        GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>()->IsRefuelingNeeded()) {
        _offers.Add(DetourType::FuelStation);
    }
}

void WayToRestStop::FollowAtOnce() { _sinceLook = DetourWay::lookInterval; }

void WayToRestStop::Follow() {
    _sinceLook += Time::GetDelta();
    if (_sinceLook < DetourWay::lookInterval || GetRide().attention->IsTakenBy(Distraction::Wash)) {
        return;
    }
    _sinceLook = 0.0f;
    if (!GetRide().destination->GetNeedToVisitRestStop()) {
        LookForMissed();
    } else {
        GetRide().rest->IsAnyLoaded() ? Lead() : ShowAhead();
    }
}

// He has turned into it after all.
void WayToRestStop::LookForMissed() {
    constexpr float beforeBox = 40.0f; // metres
    if (GetRide().rest->IsMissed() && _places.MeasureToNearest(DetourType::RestStop) < beforeBox) {
        GetRide().rest->TakeUpAgain();
    }
}

// Also when it lies before the fuel station that he was on his way to. What can't be reached for a while was passed.
void WayToRestStop::Lead() {
    const float least = _places.MeasureToNearest(DetourType::RestStop);
    const bool isPassed = least == infinity && _places.ArePassed(_places.Get(DetourType::RestStop));
    _misses = isPassed ? _misses + 1 : 0;
    if (_misses >= DetourWay::mostMisses) {
        _goal.GiveUpRestStop();
        return;
    }
    if (_goal.GetKind() == DetourType::RestStop) {
        return;
    }
    const std::optional<Vector3> other = _goal.Update();
    if (least >= (other ? GetRide().gps->MeasureWay(*other) : infinity)) {
        return;
    }
    _way.Begin(DetourType::RestStop);
    if (_way.GetNext() != DetourType::None) {
        _way.TellOrder();
    }
}

// He reads where he is told to go, though its tile hasn't come yet. If it has gone once more, he is led on along the
// route until it comes back.
void WayToRestStop::ShowAhead() {
    _way.End(DetourType::RestStop);
    const std::optional<int> tile = GetRide().rest->FindLaterTile();
    if (tile && !_goal.IsStation()) {
        _way.ShowStop("Rest Stop", GetRide().gps->way->GetGuide().GetDistanceToRestStop(*tile));
    }
}

} // namespace gameflow
