/*
 * Keeps the facts of one passenger's trip in step with each other: his state, his seat, his bus
 * and his place in the scene. The forced ways in and out change all of these in one call, and end
 * the walking and queueing that would contradict them. For players' passengers a bag comes along,
 * which hangs on a bone, stands on the ground or is hidden while it lies in the hold. Reset puts
 * everything back so that the same object can make another trip.
 */
#include "game/people/passengers/CommonPassengerAgent.h"

#include "engine/animation/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Luggage.h"

namespace people {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using vehicle::BusState;

bool CommonPassengerAgent::IsBusThere(BusState wanted) const {
    return bus && vehicle::HasState(bus->GetBusState(), wanted);
}

bool CommonPassengerAgent::IsBusBoardingAt(engine::Vector3 place) const {
    constexpr float reach = 70.0f; // metres
    if (IsBusThere(BusState::AtReststop) || IsBusThere(BusState::AtTerminusPoint)) {
        return false; // only its own passengers get in and out
    }
    return IsBusThere(BusState::AtStopPoint | BusState::DoorOpened) &&
           Distance(bus->GetBusTransform().GetPosition(), place) < reach;
}

bool CommonPassengerAgent::ShouldLeaveSeat() const {
    if (!bus) {
        return true;
    }
    // The open door is needed in all three cases: whoever wants to get out stays seated until it
    // opens.
    return IsBusThere(BusState::DoorOpened) &&
           (IsBusThere(BusState::AtTerminusPoint) || IsBusThere(BusState::AtReststop) || Has(PassengerState::ExitBus));
}

bool CommonPassengerAgent::TryClaimSeat() {
    if (GetSeat()) {
        return true;
    }
    // When the row has no free seat, sittingRow stays set while _seatPoint is null. So GetSeat,
    // not sittingRow, tells whether he has a seat, and the next call tries a random row again.
    sittingRow = bus ? bus->TryGetRandomSittingPoint() : nullptr;
    _seatPoint = sittingRow ? sittingRow->TryGetSeatPoint() : nullptr;
    return _seatPoint != nullptr;
}

void CommonPassengerAgent::FreeSeat() {
    // The point belongs to the row, so GetSeat looks at the row first; if that is gone, the
    // pointer is only cleared and never followed.
    if (GetSeat()) {
        _seatPoint->IsAvailable = true;
    }
    _seatPoint = nullptr;
    sittingRow = nullptr;
}

void CommonPassengerAgent::ReturnToPool() { GetCtx().TryGet<ObjectPoolElement>()->ReturnToPool(); }

void CommonPassengerAgent::ForceEnterBus() {
    if (!bus) {
        return;
    }
    if (const Ref<NPCBaseElement> body = GetCtx().TryGet<NPCBaseElement>()) {
        body->state = NPCState::Sitting;
    }
    // Whatever action held the tree for the way to the bus has no more reason to, so the runner
    // may switch at its next tick.
    GetCtx().CanSwitchAction = true;
    if (const Ref<QueueElement> queue = GetCtx().TryGet<QueueElement>()) {
        queue->Leave();
    }
    SceneObject& self = GetCtx().GetSelf();
    if (const Ref<BusDoor> door = bus->TryGetBusDoor()) {
        door->Leave(&self);
    }
    if (const Ref<TripWalker> walker = self.GetComponent<TripWalker>()) {
        walker->End();
    }
    state = PassengerState::InsideBus;
    self.SetParent(&bus->GetBusTransform(), false);
    GetCtx().ResetDecisionTime();
    // Comes last, so that the bus is given a passenger who already has the state and the parent of
    // one inside.
    bus->AddPassenger(this);
}

void CommonPassengerAgent::ForeceLeaveBus(engine::Vector3 position) {
    if (const Ref<NPCBaseElement> body = GetCtx().TryGet<NPCBaseElement>()) {
        body->state = NPCState::None;
    }
    state = PassengerState::OutSideBus;
    FreeSeat();
    SceneObject& self = GetCtx().GetSelf();
    if (const Ref<TripWalker> walker = self.GetComponent<TripWalker>()) {
        walker->End();
    }
    // He is detached before he is placed, or he would go on moving with the bus.
    self.SetParent(nullptr);
    self.SetPosition(position);
    GetCtx().ResetDecisionTime();
    // The bus stays set afterwards; Reset clears it.
    if (bus) {
        bus->RemovePassenger(this);
    }
}

void CommonPassengerAgent::Update(float deltaTime) {
    if (needToUseRestStop) {
        // From 0.25 it grows by 0.06 a minute and would reach 1 after 750 seconds. Nothing here
        // limits it.
        useRestroom += USE_RESTROOM_THRESHOLD * deltaTime;
    }
}

void CommonPassengerAgent::Reset() {
    FreeSeat();
    bus = nullptr;
    needToUseRestStop = true;
    state = PassengerState::None;
    useRestroom = 0.25f;
}

// --- Of the player's bus ---

PlayerPassengerAgent::PlayerPassengerAgent(foundation::AIContext& context, Ref<SceneObject> hand,
                                           Ref<SceneObject> spine2, Ref<SceneObject> rightShoulder)
    : CommonPassengerAgent(context), _hand(hand), _spine2(spine2), _rightShoulder(rightShoulder) {}

// Needs a bag: callers check _luggage first.
Ref<SceneObject> PlayerPassengerAgent::GetCarryingBone() const {
    switch (_luggage->_luggageType) {
    case LuggageType::HandBag:
        return _rightShoulder;
    case LuggageType::HandTravelBag:
    case LuggageType::Trolley:
        return _hand;
    case LuggageType::ShoulderBag:
        return _spine2;
    }
    return nullptr;
}

void PlayerPassengerAgent::SetLuggage(Ref<Luggage> luggage) {
    _luggage = luggage;
    if (!luggage) {
        return;
    }
    const Ref<SceneObject> bone = GetCarryingBone();
    // Must be known before ToggleLuggage, which reads it through HoldArmStill.
    _hasHandLuggage = bone == _hand;
    if (bone) {
        luggage->GetObject().SetParent(bone.Get(), false);
    }
    ToggleLuggage(true);
}

void PlayerPassengerAgent::HoldArmStill(bool isHeld) {
    const Ref<AIAnimationElement> animation = GetCtx().TryGet<AIAnimationElement>();
    if (animation && animation->GetAnimator()) {
        // The layer counts only for what hangs in the hand. A HandBag hangs on the shoulder bone,
        // so it leaves the arm free as a ShoulderBag does.
        animation->GetAnimator()->SetLayerWeight(animations::carryingLayer, isHeld && _hasHandLuggage ? 1.0f : 0.0f);
    }
}

void PlayerPassengerAgent::ToggleLuggage(bool shown) {
    if (_luggage) {
        _luggage->GetObject().SetActive(shown);
        HoldArmStill(shown);
    }
}

void PlayerPassengerAgent::PutLuggageDown(bool isDown) {
    constexpr float seconds = 0.5f;
    constexpr float besideFoot = 0.3f, ahead = 0.36f; // metres
    constexpr Vector3 pastArm{0.42f, -0.3f, 0};       // from where it hangs on his back
    const Ref<SceneObject> bone = _luggage ? GetCarryingBone() : nullptr;
    const Ref<SceneObject> holder = isDown ? &GetCtx().GetSelf() : bone;
    // A missing bag gives no bone, which ends this before _luggage is followed. A bag that already
    // has the right parent is left alone, so repeated calls don't start the movement again.
    if (!bone || _luggage->GetObject().GetParent() == holder) {
        return;
    }
    SceneObject& bag = _luggage->GetObject();
    // The lowest point of the mesh, in the bag's own space. If it is -0.2, the bag is put at a
    // height of 0.2 and its bottom is level with the passenger's origin.
    const float bottom = bag.GetComponent<engine::MeshRenderer>()->GetLocalBounds().GetMin().y;
    bag.SetParent(holder.Get());
    // A movement that is still under way would pull the bag towards its old goal, which was given
    // in the space of the former parent.
    engine::Tweens::KillOf(bag);
    // A bag on the back first goes 0.25s past the arm and then 0.25s to its goal, instead of
    // straight through the body. All others take the 0.5s in one go.
    const float round = bone == _spine2 ? seconds * 0.5f : 0.0f;
    if (round > 0.0f) {
        engine::LocalMoveTo(bag, holder->InverseTransformPoint(bone->TransformPoint(pastArm)), round);
    }
    engine::LocalMoveTo(bag, isDown ? Vector3{besideFoot, -bottom, ahead} : Vector3{}, seconds - round)
        .SetDelay(round)
        .SetEase(engine::Ease::InOutSine);
    engine::LocalRotateTo(bag, engine::Quaternion::Identity(), seconds);
    HoldArmStill(!isDown);
}

bool PlayerPassengerAgent::MustStowLuggage() const {
    return _luggage && !luggageContainer && !keepsLuggage && !isIntermediatePassenger;
}

void PlayerPassengerAgent::StowLuggage() {
    const Ref<LuggageContainer> hold =
        _luggage && bus && !luggageContainer ? bus->TryGetLuggageContainer() : Ref<LuggageContainer>();
    if (hold && hold->HasRoom()) {
        // Being set is what marks the bag as stowed: MustStowLuggage turns false, MustFetchLuggage
        // turns true, and another call does nothing. Without room the bag stays visible with him.
        luggageContainer = hold;
        hold->EnableLuggaage();
        ToggleLuggage(false);
    }
}

void PlayerPassengerAgent::ForceEnterBus() {
    StowLuggage();
    CommonPassengerAgent::ForceEnterBus();
}

void PlayerPassengerAgent::Reset() {
    CommonPassengerAgent::Reset();
    // Also takes the carrying layer back to 0. It has to come before _luggage is cleared, since
    // ToggleLuggage does nothing without a bag and the arm would stay stiff on the next trip.
    ToggleLuggage(false);
    if (_luggage) {
        _luggage->GetObject().Destroy();
    }
    _luggage = nullptr;
    _hasHandLuggage = false;
    luggageContainer = nullptr;
    keepsLuggage = false;
    isIntermediatePassenger = false;
    intermediatePoint = nullptr;
}

} // namespace people
