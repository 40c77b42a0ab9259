#include "game/gameflow/ride/GpsSystem.h"

#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/HUDController.h"

#include <utility>

using engine::SceneObject;
using engine::Vector3;
using foundation::EventBus;
using foundation::EventID;

namespace gameflow {

COMPONENT_CODE(GpsSystem)

void GpsSystem::InitializeGpsInfoUi() {
    if (way) {
        way->Begin(GetRide().bus->TruckTransform);
    }
    if (GetRide().hudController) {
        _info = GetRide().hudController->GetComponentInChildren<vehicle::GPSInfoUI>(true);
    }
}

// Many sell something on the road, and some pay.
void GpsSystem::ShowCash() const {
    const int spent = _info ? _info->GetCurrentCash() - career::PlayerData::Instance()->cash : 0;
    if (spent != 0) {
        _info->UpdateCurrentCash(spent);
    }
}

// No route at the stand: measure directly, the bus may have passed it.
float GpsSystem::GetDistanceToFirstStand() const {
    constexpr float atStand = 15.0f; // metres
    if (const float led = way->GetGuide().gps->GetDistance(); led > 0.0f) {
        return led;
    }
    const float away =
        Distance(GetRide().bus->TruckTransform->GetPosition(), GetRide().destination->DestinationPosition);
    return away > atStand ? away : 0.0f;
}

// Many towns have no place where a bus could turn round. A player who has passed his stand there is told what helps.
void GpsSystem::TellWayBack(bool isStandPassed, const char* usualMessage) {
    constexpr double patience = 2.0; // seconds: a better way may only be being looked for
    if (isStandPassed == _isStandPassed) {
        _stillSince = engine::Time::GetNow();
    } else if (engine::Time::GetNow() - _stillSince > patience) {
        _isStandPassed = isStandPassed;
        Lead(isStandPassed ? "StandPassed" : usualMessage);
    }
}

// The way out stays closed until all are in: he may be led straight back.
void GpsSystem::LeadBackToFirstStand() {
    constexpr float behind = -25.0f;     // metres
    constexpr float shortestLoop = 1.5f; // as a share of the straight line
    const Vector3 stand = GetRide().destination->DestinationPosition;
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const bool isPassed = bus.InverseTransformPoint(stand).z < behind &&
                          GetDistanceToFirstStand() < shortestLoop * Distance(bus.GetPosition(), stand);
    TellWayBack(isPassed, "PickUpPassengers");
}

// Looked for anew only where that can tell something new: once he has left the way that was found, got away from where
// there was none, or turned round, as the other side of the road may lead nowhere.
bool GpsSystem::HasWayToLastStand() {
    constexpr float besideWay = 8.0f, gotAway = 10.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const Vector3 here = bus.GetPosition(), ahead = bus.GetForward();
    const bool isKnown = _wayToStand && Dot(ahead, _searchedAhead) > 0 &&
                         (_wayToStand->places.empty() ? Distance(_searchedFrom, here) < gotAway
                                                      : _wayToStand->GetDistanceTo(here) < besideWay);
    if (!isKnown) {
        _searchedFrom = here;
        _searchedAhead = ahead;
        _wayToStand = BusWay::FindAhead(here, ahead, FindLane(GetRide().destination->DestinationPosition));
    }
    return !_wayToStand->places.empty();
}

void GpsSystem::LeadBackToLastStand() {
    constexpr double interval = 1.0; // seconds
    constexpr float atStand = 25.0f; // metres; nearer it tells him itself to back up
    const DestinationSystem& places = *GetRide().destination;
    if (_isDetour || GetRide().GetState() != GameState::Playing ||
        places.DestinationStatus != world::DestinationStatus::RealDestination) {
        _stillSince = engine::Time::GetNow(); // else a single look would do
        return;
    }
    if (engine::Time::GetNow() < _nextLook) {
        return;
    }
    _nextLook = engine::Time::GetNow() + interval;
    const Vector3 here = GetRide().bus->TruckTransform->GetPosition();
    TellWayBack(Distance(here, places.DestinationPosition) > atStand && !HasWayToLastStand(), "DropPassengers");
}

// Up to the first stand he isn't on his way yet: the city that he is bound for would only tell him to drive past it.
void GpsSystem::Tick() {
    ShowCash();
    if (!way || !GetRide().hudController || GetRide().GetState() < GameState::EngineStartWait) {
        return;
    }
    auto& hud = *GetRide().hudController->GetComponent<vehicle::BusHUDController>();
    const bool isBoardingDue = !GetRide().destination->IsUnderWay();
    if (isBoardingDue) {
        hud.UpdateStop("Bus Stand");
        hud.SetDistanceToStop(GetDistanceToFirstStand());
        LeadBackToFirstStand();
    } else {
        if (_wasBoardingDue) {
            hud.LeadToEnd();
        }
        LeadBackToLastStand();
    }
    _wasBoardingDue = isBoardingDue;
}

bool GpsSystem::TryDrawRoute() {
    const Vector3 destination = GetRide().destination->DestinationPosition;
    if (!way || !GetRide().bus->TruckTransform || destination == Vector3::Zero()) {
        return false;
    }
    way->CountProgress(GetRide().destination->IsSourceBoardingDone());
    way->GetGuide().LeadTo(destination);
    return true;
}

void GpsSystem::RefreshDestinationAndExtendRoute() {
    _wayToStand.reset();
    GetRide().destination->UpdateDestination();
    std::optional<Vector3> detour;
    OnChoosingPlace.Raise(detour);
    _isDetour = detour.has_value();
    if (detour) {
        GetRide().destination->DestinationPosition = *detour;
    }
    TryDrawRoute();
}

void GpsSystem::StopLeading() {
    EventBus::Publish(EventID::InGameMessage::Disable, std::exchange(_currentTargetDestination, {}));
}

void GpsSystem::Lead(const std::string& messageId) {
    EventBus::Publish(EventID::InGameMessage::Withdraw, _currentTargetDestination);
    _currentTargetDestination = messageId;
    EventBus::Publish(EventID::InGameMessage::Show, messageId, ui::MessageDisplayPriority::Medium);
}

} // namespace gameflow
