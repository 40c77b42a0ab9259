#include "game/gameflow/ride/GpsSystem.h"

#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/stops/MapDistances.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/HUDController.h"

#include <cmath>
#include <utility>

using engine::SceneObject;
using engine::Vector3;
using foundation::EventBus;
using foundation::EventID;

namespace gameflow {

COMPONENT_CODE(GpsSystem)

void GpsSystem::Bind() { GetRide().checkPoints->OnPlayerRepositioned.Add(this, &GpsSystem::HandlePutBack); }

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

static constexpr float besideBox = 16.0f; // metres; nearer a stand tells him itself which way its box is

float GpsSystem::GetDistanceTo(Vector3 box) const {
    const float straight = Distance(GetRide().bus->TruckTransform->GetPosition(), box);
    if (straight < besideBox) {
        const float accuracy = GetRide().destination->_busStopPointMarker->GetLastParkingAccuracy();
        return accuracy >= facilities::StopPoint::wellParked ? 0.0f : straight;
    }
    const float led = way->GetGuide().gps->GetDistance();
    return led > 0.0f ? led : straight;
}

// 0 inside the box: the road would lead round the block. And from beside all lanes he may only have to roll on.
float GpsSystem::MeasureWay(Vector3 place) const {
    constexpr float halfBox = 8.0f, inSight = 100.0f, straight = 5.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const Vector3 here = bus.GetPosition();
    const float distance = Distance(here, place);
    if (distance < halfBox) {
        return 0.0f;
    }
    const Vector3 seen = bus.InverseTransformPoint(place);
    const float way = BusWay::FindAhead(here, bus.GetForward(), FindLane(place)).length;
    return way == engine::infinity && distance < inSight && seen.z > 0.0f && std::abs(seen.x) < straight ? distance
                                                                                                         : way;
}

std::string GpsSystem::DescribeWay(float metres) const {
    return facilities::MapDistances::Describe(
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->ToJourney(metres));
}

static constexpr const char* wrongSide = "WrongSide";

// Many towns have no place where a bus could turn round, and a median parts long roads. A player who is there is told
// what helps, and again as long as he stands, or drives towards others. On his way to a station a card says where he
// goes, and the usual message waits until he comes back from there.
void GpsSystem::TellWayBack(const std::string& trouble, const char* usualMessage) {
    constexpr double patience = 2.0; // seconds: a better way may only be being looked for
    if (trouble != _trouble) {
        if (engine::Time::GetNow() - _stillSince <= patience) {
            return;
        }
        if (trouble.empty() && GetRide().GetState() == GameState::NavigateToFuelStation) {
            EventBus::Publish(EventID::InGameMessage::Withdraw, _trouble);
            return;
        }
        _trouble = trouble;
        Lead(trouble.empty() ? usualMessage : trouble);
        return;
    }
    _stillSince = engine::Time::GetNow();
    if (!trouble.empty() && (HasHalted() || trouble == wrongSide)) {
        EventBus::Publish(EventID::InGameMessage::Show, trouble, ui::MessageDisplayPriority::Medium);
    }
}

bool GpsSystem::HasHalted() const {
    constexpr float slowest = 0.5f; // m/s
    return GetRide().bus->GetVehicleController()->GetSpeed() < slowest;
}

// He has halted beside the box to which he is led, across a platform or a kerb: no steering leads over there.
bool GpsSystem::IsInOtherLane() const {
    constexpr float nextLane = 5.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const SceneObject& box = GetRide().destination->_busStopPointMarker->GetObject();
    const bool isLedThere = Distance(box.GetPosition(), GetRide().destination->DestinationPosition) < nextLane;
    return isLedThere && HasHalted() && Distance(bus.GetPosition(), box.GetPosition()) < besideBox &&
           std::abs(box.InverseTransformPoint(bus.GetPosition()).x) > nextLane;
}

// Nobody praises him there.
static bool NoticeWrongSide(const SceneObject& bus) {
    const bool isThere = IsAgainstTraffic(bus.GetPosition(), bus.GetForward());
    if (isThere) {
        vehicle::BusEvents::OnStray.Raise();
    }
    return isThere;
}

// The way out stays closed until all are in: he may be led straight back.
void GpsSystem::LeadBackToFirstStand() {
    constexpr float shortestLoop = 1.5f; // as a share of the straight line
    const Vector3 stand = GetRide().destination->DestinationPosition;
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const bool isPassed = bus.InverseTransformPoint(stand).z < -besideBox &&
                          GetDistanceTo(stand) < shortestLoop * Distance(bus.GetPosition(), stand);
    TellWayBack(NoticeWrongSide(bus) ? wrongSide
                : isPassed           ? "StandPassed"
                : IsInOtherLane()    ? "WrongLane"
                                     : "",
                "PickUpPassengers");
}

// What kept him from his way is gone at once, and it begins where he is now.
void GpsSystem::HandlePutBack() {
    if (way) {
        way->GetGuide().gps->BeginFromHere();
    }
    EventBus::Publish(EventID::InGameMessage::Withdraw, _trouble);
    _stillSince = -engine::infinity;
    _nextLook = 0.0;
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

bool GpsSystem::IsLastStandPassed() {
    const DestinationSystem& places = *GetRide().destination;
    return !_isDetour && GetRide().GetState() == GameState::Playing &&
           places.DestinationStatus == world::DestinationStatus::RealDestination &&
           Distance(GetRide().bus->TruckTransform->GetPosition(), places.DestinationPosition) > besideBox &&
           !HasWayToLastStand();
}

void GpsSystem::LeadBackToWay() {
    if (!GetRide().attention->IsDriving()) {
        _stillSince = engine::Time::GetNow(); // else a single look would do
        return;
    }
    TellWayBack(NoticeWrongSide(*GetRide().bus->TruckTransform) ? wrongSide
                : IsLastStandPassed()                           ? "StandPassed"
                : IsInOtherLane()                               ? "WrongLane"
                                                                : "",
                GetRide().destination->GetNeedToVisitRestStop() ? "GotoRestStop" : "DropPassengers");
}

// Beside it he reads its name in place of the city's.
bool GpsSystem::IsAtLastStand() const {
    constexpr float near = 150.0f; // metres
    const DestinationSystem& places = *GetRide().destination;
    return GetRide().GetState() == GameState::Playing && !_isDetour &&
           places.DestinationStatus == world::DestinationStatus::RealDestination &&
           Distance(GetRide().bus->TruckTransform->GetPosition(),
                    places._busStopPointMarker->GetObject().GetPosition()) < near;
}

// Up to the first stand he isn't on his way yet: the city that he is bound for would only tell him to drive past it.
void GpsSystem::Tick() {
    ShowCash();
    if (GetRide().bus->TruckTransform) {
        _markedPlaces.Measure(*this);
    }
    if (!way || !GetRide().hudController || GetRide().GetState() < GameState::EngineStartWait) {
        return;
    }
    auto& hud = *GetRide().hudController->GetComponent<vehicle::BusHUDController>();
    const bool isBoardingDue = !GetRide().destination->IsUnderWay();
    const bool isLedToStand = isBoardingDue || IsAtLastStand();
    if (isLedToStand) {
        hud.UpdateStop("Bus Stand");
        const float away = GetDistanceTo(GetRide().destination->DestinationPosition);
        hud.SetDistanceToStop(isBoardingDue ? away : hud.ToJourney(away));
    } else if (_wasLedToStand) {
        hud.LeadToEnd();
    }
    _wasLedToStand = isLedToStand;
    constexpr double interval = 1.0; // seconds
    if (engine::Time::GetNow() >= _nextLook) {
        _nextLook = engine::Time::GetNow() + interval;
        isBoardingDue ? LeadBackToFirstStand() : LeadBackToWay();
    }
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
