#include "game/gameflow/ride/Attention.h"

#include "engine/input/Input.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/services/ads/AdController.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <algorithm>

using engine::Input;
using engine::Key;

namespace gameflow {

COMPONENT_CODE(Attention)

static bool HoldsRide(Distraction distraction) {
    using enum Distraction;
    return distraction == Pause || distraction == Question || distraction == Gearbox || distraction == Tow ||
           distraction == Emergency || distraction == Photo || distraction == Advertisement;
}

static bool HasPaper(Distraction distraction) {
    using enum Distraction;
    return distraction == Pump || distraction == Wash || distraction == Repair || distraction == Tickets ||
           distraction == Commission;
}

void Attention::Take(Distraction by, std::function<void()> leave) {
    if (!IsTakenBy(by)) {
        _takers.push_back({by, std::move(leave)});
        Apply();
    }
}

void Attention::Release(Distraction by) {
    if (std::erase_if(_takers, [by](const Taker& taker) { return taker.by == by; }) > 0) {
        Apply();
    }
}

bool Attention::IsTakenBy(Distraction by) const { return std::ranges::count(_takers, by, &Taker::by) > 0; }

bool Attention::IsReading() const { return std::ranges::any_of(_takers, HasPaper, &Taker::by); }

bool Attention::IsDriving() const {
    const GameState state = GetRide().GetState();
    const bool isOnTheRoad =
        std::ranges::all_of(_takers, [](const Taker& taker) { return taker.by == Distraction::Cinematic; });
    return isOnTheRoad && (state == GameState::Playing || state == GameState::NavigateToFuelStation ||
                           state == GameState::NavigateToRestStop || state == GameState::WaitingForPassengersBoarding);
}

// A bus that is being washed is filmed, but he may pause.
bool Attention::CanPause() const {
    const GameState state = GetRide().GetState();
    return IsTakenBy(Distraction::Wash) || (GetRide().GetPhase() != BootPhase::Failed &&
                                            state >= GameState::EngineStartWait && state != GameState::RideCompleted);
}

void Attention::Apply() {
    HoldRide(std::ranges::any_of(_takers, HoldsRide, &Taker::by));
    if (GetRide().hudController) {
        GetRide().hudController->SetHUDStatus(IsFree());
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->KeepWayInSight(IsOnlyFilmed());
    }
}

void Attention::HoldRide(bool isHeld) {
    if (std::exchange(_isRideHeld, isHeld) == isHeld) {
        return;
    }
    GetRide().time->SetHold(TimeHold::Distraction, isHeld);
    vehicle::GameAudioVolume::SetSuppressed(isHeld);
}

// What is asked on a ride comes while he drives.
static void ExpectDriver(bool isOnRide) {
    services::AdController::Instance()->isOnRide = isOnRide;
    ui::FocusArea::isOnRide = isOnRide;
}

void Attention::Bind() { ExpectDriver(true); }

void Attention::Unbind() {
    ExpectDriver(false);
    _takers.clear();
    HoldRide(false);
}

// --- What anybody may ask at any time ---

static bool IsAsked() {
    const auto popup = ui::CommonPopup::GetInstance();
    return popup && popup->GetConfirmationScreen()->IsOpen();
}

void Attention::Tick() {
    Set(Distraction::Question, IsAsked() && CanPause());
    Set(Distraction::Advertisement, services::AdController::IsFullscreenAdShowing());
    if (Input::WasKeyPressed(Key::Escape) && !Input::isTyping && !IsAsked() && !IsTakenBy(Distraction::Advertisement)) {
        AnswerBackKey();
    }
}

// Once a ride has ended, whoever leaves it by the back key would lose his pay.
void Attention::AnswerBackKey() {
    const bool hasButton = ui::ButtonKey::IsAwaited(Key::Escape);
    const bool isOver = GetRide().GetState() == GameState::RideCompleted;
    if (!hasButton && !isOver && !CanPause()) {
        return; // the ride isn't there yet: the game itself is left
    }
    Input::TakeRelease(Key::Escape);
    if (hasButton) {
        return;
    }
    const auto last =
        std::ranges::find_if(_takers.rbegin(), _takers.rend(), [](const Taker& taker) { return !!taker.leave; });
    if (last != _takers.rend()) {
        const auto leave = last->leave; // it goes with its taker
        leave();
    } else {
        OnBackKey.Raise();
    }
}

} // namespace gameflow
