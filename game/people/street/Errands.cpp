// Benches, stalls, shops and work.

#include "engine/maths/Flat.h"
#include "game/people/figures/Figures.h"
#include "game/people/street/PedActions.h"
#include "game/traffic/movers/MoverManager.h"

namespace people {

using foundation::EventBus;

COMPONENT_CODE(SitPedAction)
COMPONENT_CODE(RestPedAction)
COMPONENT_CODE(LeanOnWallPedAction)
COMPONENT_CODE(InspectObjectPedAction)
COMPONENT_CODE(EatPedAction)
COMPONENT_CODE(DrinkPedAction)
COMPONENT_CODE(RelieveStressPedAction)
COMPONENT_CODE(TradePedAction)
COMPONENT_CODE(WorkTaskPedAction)
COMPONENT_CODE(DeliverItemPedAction)

// --- Benches and walls ---

SitPedAction::Departure SitPedAction::SetOut() { return GoToPlace(_threat->NearbyBenchWaypointId, PedPoiType::Bench); }

SitPedAction::Doing SitPedAction::GetDoing() const {
    return {.seconds = {20, 60}, .state = PedState::Sitting, .pastime = animations::sit};
}

RestPedAction::Departure RestPedAction::SetOut() {
    return GoToPlace(_threat->NearbyBenchWaypointId, PedPoiType::Bench);
}

RestPedAction::Doing RestPedAction::GetDoing() const {
    return {.state = PedState::Sitting, .pastime = animations::sit};
}

void RestPedAction::DoMore(float deltaTime) {
    constexpr float energyRestoreRate = 0.01f; // a second
    _needs->Energy = engine::Clamp01(_needs->Energy + energyRestoreRate * deltaTime);
}

LeanOnWallPedAction::Departure LeanOnWallPedAction::SetOut() {
    return GoToPlace(_threat->NearbyWallWaypointId, PedPoiType::Wall);
}

RelieveStressPedAction::Departure RelieveStressPedAction::SetOut() {
    return GoToPlace(_threat->NearbyBenchWaypointId, PedPoiType::Bench) == Departure::OnTheWay ? Departure::OnTheWay
                                                                                               : Departure::IsThere;
}

RelieveStressPedAction::Doing RelieveStressPedAction::GetDoing() const {
    return {.seconds = {20, 20}, .pastime = animations::readPhone};
}

// Before it, from where he comes.
InspectObjectPedAction::Departure InspectObjectPedAction::SetOut() {
    constexpr float before = 0.9f; // metres
    const engine::Vector3 thing = _threat->InterestPoint;
    const engine::Vector3 place = thing + Flat(_pedCtx->GetCtx().GetPosition() - thing).Normalized() * before;
    return _threat->NearbyInterestingObject && traffic::MoverManager::HasRoom(place) ? GoToPoint(place)
                                                                                     : Departure::Declined;
}

void InspectObjectPedAction::StopAction(foundation::AIContext& context) {
    PedErrand::StopAction(context);
    _pedCtx->ClearGaze();
    _threat->NearbyInterestingObject = false;
}

// --- Stalls and shops ---

EatPedAction::Departure EatPedAction::SetOut() {
    return GoToPlace(_threat->FoodSourceWaypointId, PedPoiType::FoodSource);
}

EatPedAction::Doing EatPedAction::GetDoing() const { return {.seconds = {15, 15}, .pastime = animations::eating}; }

DrinkPedAction::Departure DrinkPedAction::SetOut() {
    return GoToPlace(_threat->DrinkSourceWaypointId, PedPoiType::DrinkSource);
}

DrinkPedAction::Doing DrinkPedAction::GetDoing() const { return {.seconds = {8, 8}, .pastime = animations::eating}; }

TradePedAction::Departure TradePedAction::SetOut() { return GoToPlace(_threat->ShopWaypointId, PedPoiType::Shop); }

void TradePedAction::Finish() { EventBus::Publish(PedEventKeys::Trade, _pedCtx->GetMoverId()); }

// --- Work ---

WorkTaskPedAction::Departure WorkTaskPedAction::SetOut() {
    return _threat->IsOnDuty && _threat->JobType == PedJobType::Worker ? GoTo(_threat->WorkplaceWaypointId)
                                                                       : Departure::Declined;
}

WorkTaskPedAction::Doing WorkTaskPedAction::GetDoing() const {
    return {.state = PedState::Working, .pastime = animations::pick};
}

DeliverItemPedAction::Departure DeliverItemPedAction::SetOut() {
    return _threat->IsOnDuty && _threat->JobType == PedJobType::Courier ? GoTo(_threat->DeliveryDestinationId)
                                                                        : Departure::Declined;
}

void DeliverItemPedAction::Finish() {
    EventBus::Publish(PedEventKeys::Delivered, _pedCtx->GetMoverId());
    _threat->DeliveryDestinationId = -1;
}

} // namespace people
