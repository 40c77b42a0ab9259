#include "game/gameflow/ride/DriverSystem.h"

#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

#include <algorithm>

using career::PlayerData;
using engine::Time;
using facilities::PlayerParameterType;

namespace gameflow {

COMPONENT_CODE(DriverSystem)

void DriverSystem::Bind() {
    GetRide().OnGameStateChanged.Add(this, &DriverSystem::HandleStateChanged);
    GetRide().rest->OnParked.Add(this, &DriverSystem::HandleAtRestStop);
    if (!needs || !restMenu) {
        return;
    }
    GetRide().screen->Add(RidePanel::RestMenu, *restMenu);
    const RideScreen::IsOpen canTakeBreak = [this] { return restMenu->_foldedContainer->interactable; };
    GetRide().screen->Add(RidePanel::FoldedBreak, canTakeBreak);
    GetRide().screen->Add(RidePanel::Meal, [this] {
        return restMenu->IsOpen() && restMenu->_foodMenu->_foodMenuContainer->interactable;
    });
    GetRide().screen->Add(
        RidePanel::Need, [this] { return needs->playerParameterUI->IsPopUpOpen(); },
        [this, canTakeBreak](bool isHidden) { // the break has the same key, and costs less
            needs->playerParameterUI->SetHeldBack(isHidden || canTakeBreak() || Time::GetNow() < _leftAloneUntil);
        });
    needs->OnLessThanThirtyPercentPlayerParameter.Add(this, &DriverSystem::HandleWarning);
    needs->OnFilled.Add(this, &DriverSystem::HandleFilled);
    needs->playerParameterUI->OnFillPlayerParameter.Add(this, &DriverSystem::HandleAnswer);
    needs->playerParameterUI->OnGetToNearestRestStop.Add(this, &DriverSystem::AskForRestStop);
    const auto fillUpTo = [this](PlayerParameterType type) { // or leaves him as well off as he is
        return [this, type](float level) {
            needs->FillPlayerParameter(type, std::max(level - needs->GetAmount(type), 0.0f), false);
        };
    };
    restMenu->_foodMenu->OnEatButtonClicked.Add(this, fillUpTo(PlayerParameterType::Hungry));
    restMenu->_foodMenu->OnEatWithAd.Add(this, fillUpTo(PlayerParameterType::Hungry));
    restMenu->OnSleepWithoutAd.Add(this, fillUpTo(PlayerParameterType::Sleep));
    restMenu->OnSleepWithAd.Add(this, fillUpTo(PlayerParameterType::Sleep));
    for (auto* slept : {&restMenu->OnSleepWithoutAd, &restMenu->OnSleepWithAd}) { // nobody wakes tired
        slept->Add(this, fillUpTo(PlayerParameterType::Tiredness));
    }
    if (const auto hud = GetRide().hudController) {
        hud->OnRestClicked.Add(this, &DriverSystem::AskForRestStop);
        hud->GetComponent<vehicle::BusHUDController>()->_boardingScreenController->OnStartTrip.Add(
            this, &DriverSystem::HandleStartTrip);
    }
}

void DriverSystem::Unbind() {
    GetRide().OnGameStateChanged.Remove(this, &DriverSystem::HandleStateChanged);
    GetRide().rest->OnParked.Remove(this, &DriverSystem::HandleAtRestStop);
}

// --- From start to end ---

// The driver has no needs on the first ride: a newcomer has enough to learn. Before the others he has slept at home for
// long enough to come to a rest stop awake; whoever sleeps there sets out better rested.
void DriverSystem::BeginRide() {
    constexpr float atHome = 0.75f;
    needs->Initialize(GetRide().IsResumed() ? needs->GetAmount(PlayerParameterType::Sleep)
                                            : std::max(PlayerData::Instance()->sleepinessAmount, atHome),
                      RideWallet::Get());
    needs->GetObject().SetActive(!PlayerData::Instance()->isFirstTime);
}

void DriverSystem::Keep(CheckPointSaveDataItem& left) const {
    left.soFar.food = needs->GetAmount(PlayerParameterType::Hungry);
    left.soFar.sleep = needs->GetAmount(PlayerParameterType::Sleep);
    left.soFar.rest = needs->GetAmount(PlayerParameterType::Tiredness);
}

void DriverSystem::Resume(const CheckPointSaveDataItem& left) {
    needs->SetAmount(PlayerParameterType::Hungry, left.soFar.food);
    needs->SetAmount(PlayerParameterType::Sleep, left.soFar.sleep);
    needs->SetAmount(PlayerParameterType::Tiredness, left.soFar.rest);
}

void DriverSystem::EndRide() {
    float sleepiness = 1.0f;
    if (needs->GetCurrentSleepinessAmount(sleepiness)) {
        PlayerData::UpdateSleepinessAmount(sleepiness);
    }
    needs->Stop();
    needs->playerParameterUI->ClosePlayerPopUp();
    restMenu->Close();
}

void DriverSystem::HandleStateChanged(GameState previous, GameState current) {
    if (!needs) {
        return;
    }
    if (previous == GameState::EngineStartWait) {
        BeginRide();
    }
    if (current == GameState::RideCompleted) {
        EndRide();
    }
}

// While people get in or rest, at a pump, and while his bus is washed or mended, he only waits: that costs him nothing.
void DriverSystem::Tick() {
    if (needs && restMenu) {
        needs->SetEnabled(!GetRide().clock->CostsNothing());
        needs->SetOnBreak(restMenu->IsOnOffer());
    }
}

// --- Whoever says no is left alone for a while ---

static constexpr double patience = 180.0; // seconds

void DriverSystem::HandleWarning() {
    if (Time::GetNow() >= _leftAloneUntil) {
        GetRide().detours->Offer(DetourType::RestStop);
    }
}

void DriverSystem::HandleAnswer(PlayerParameterType /*type*/, float amount, bool /*shouldReduceCash*/) {
    if (amount < 1.0f) {
        _leftAloneUntil = Time::GetNow() + patience;
    }
}

// --- Rest ---

// Nobody pays twice for it, whatever becomes of the game.
void DriverSystem::HandleFilled() { GetRide().checkPoints->GetSerializer()->KeepNow(); }

// Nobody has to wait until he is tired.
void DriverSystem::AskForRestStop() {
    vehicle::SlideInOptionsUI::CloseAny(); // as on the way to fuel
    if (restMenu->IsOnOffer()) {
        restMenu->Unfold();
    } else if (!GetRide().destination->IsUnderWay()) {
        ui::ShowToast(DestinationSystem::passengersFirst);
    } else if (GetRide().rest->IsBusAtOne()) {
        ui::ShowToast(GetRide().destination->GetNeedToVisitRestStop() // else its door stays shut here
                          ? "You are at a rest stop. Open the door for a break."
                          : "Drive on first: the next rest stop is looked for from there.");
    } else if (GetRide().rest->IsBreakPlanned() && !GetRide().detours->IsLedToStation()) {
        GetRide().rest->CancelBreak(); // a second press takes the first one back
    } else if (GetRide().destination->GetNeedToVisitRestStop()) {
        GetRide().detours->EndDetour(DetourType::FuelStation); // his last wish counts
        GetRide().detours->EndDetour(DetourType::Wash);
        ui::ShowToast("You will be led to the next rest stop.");
    } else if (GetRide().detours->CanPlanBreak()) {
        GetRide().detours->Offer(DetourType::RestStop);
    } else {
        ui::ShowToast("There is no rest stop on the way.");
    }
}

// He drives on, and needs his keys for that.
void DriverSystem::HandleStartTrip() { restMenu->MakeWay(); }

// Beside what he sees of his passengers: it holds nobody up.
void DriverSystem::HandleAtRestStop(bool isThere) {
    if (needs && isThere) { // he stretches his legs
        needs->SetAmount(PlayerParameterType::Tiredness, 1.0f);
    }
    if (restMenu && needs->GetObject().IsActiveSelf()) {
        isThere ? restMenu->Initialize(*needs, RideWallet::Get()) : restMenu->Close();
    }
}

} // namespace gameflow
