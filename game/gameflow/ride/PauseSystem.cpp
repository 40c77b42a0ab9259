#include "game/gameflow/ride/PauseSystem.h"

#include "engine/input/Input.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PauseMenu.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideFeatureAnalytics.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

using engine::GamepadButton;
using engine::Input;
using engine::Key;
using vehicle::GameAudioVolume;

namespace gameflow {

COMPONENT_CODE(PauseSystem)

void PauseSystem::Bind() {
    if (menu) {
        menu->OnResume.Add(this, &PauseSystem::GoOn);
        menu->OnRescue.Add(this, &PauseSystem::Rescue);
        menu->OnReload.Add(this, &PauseSystem::Reload);
        menu->OnExit.Add(this, &PauseSystem::Abandon);
    }
}

void PauseSystem::Unbind() {
    if (menu) {
        menu->OnResume.Remove(this, &PauseSystem::GoOn);
        menu->OnRescue.Remove(this, &PauseSystem::Rescue);
        menu->OnReload.Remove(this, &PauseSystem::Reload);
        menu->OnExit.Remove(this, &PauseSystem::Abandon);
    }
    LetGo();
}

// --- Holding the ride ---

bool PauseSystem::CanPause() const {
    const GameState state = GetRide().GetState();
    return GetRide().wash->IsWashing() || (GetRide().GetPhase() != BootPhase::Failed &&
                                           state >= GameState::EngineStartWait && state != GameState::RideCompleted);
}

bool PauseSystem::IsPaused() const { return GetRide().time->IsHeldFor(TimeHold::Pause); }

void PauseSystem::Pause() {
    if (IsPaused() || !CanPause()) {
        return;
    }
    GetRide().time->Hold(TimeHold::Pause);
    GameAudioVolume::SetSuppressed(true);
    ShowMessages(false);
    if (const auto hud = GetRide().hudController) {
        _wasHudShown = hud->GetHUDStatus() != vehicle::HUDStatus::HideAll;
        GetRide().camera->SetUIStatus(false);
        if (menu) {
            menu->Open(*hud->GetComponent<vehicle::BusHUDController>());
        }
    }
}

void PauseSystem::ShowMessages(bool areShown) {
    if (messages) {
        messages->Show(areShown);
    }
}

void PauseSystem::LetGo() {
    if (IsPaused()) {
        GetRide().time->Release(TimeHold::Pause);
        GameAudioVolume::SetSuppressed(false);
    }
}

// What the driver needs now may be the button that starts the engine, or what he sees while people board.
void PauseSystem::GoOn() {
    if (!IsPaused()) {
        return;
    }
    LetGo();
    ShowMessages(true);
    if (_wasHudShown) {
        GetRide().camera->SetUIStatus(true);
    }
    if (menu) {
        menu->Close();
    }
}

void PauseSystem::OnPauseButtonClicked() { IsPaused() ? GoOn() : Pause(); }

// Once a ride has ended, who leaves it by the back key would lose his pay.
void PauseSystem::Tick() {
    const bool isAsked =
        ui::CommonPopup::GetInstance() && ui::CommonPopup::GetInstance()->GetConfirmationScreen()->IsOpen();
    GetRide().time->SetHold(TimeHold::Question, isAsked && CanPause()); // it hides the road
    const bool isBackPressed = Input::WasKeyPressed(Key::Escape);
    const bool closesMenu = isBackPressed && (GetRide().care->IsAsking() || ui::ButtonKey::IsAwaited(Key::Escape));
    if (closesMenu) {
        Input::TakeRelease(Key::Escape);
    }
    if (menu && menu->IsShowingSettings()) {
        if (isBackPressed || Input::WasPressed(GamepadButton::East)) {
            Input::TakeRelease(Key::Escape);
            menu->LeaveSettings();
        }
        return;
    }
    if (Input::isTyping || isAsked || closesMenu || GetRide().care->IsAsking() ||
        services::AdController::IsFullscreenAdShowing()) {
        return;
    }
    if (isBackPressed && (CanPause() || GetRide().GetState() == GameState::RideCompleted)) {
        Input::TakeRelease(Key::Escape);
    }
    if (isBackPressed || Input::WasPressed(GamepadButton::Start)) {
        OnPauseButtonClicked();
    }
}

// --- Ways out ---

// Who is being washed comes back by himself.
void PauseSystem::Rescue() {
    GoOn();
    if (!GetRide().wash->IsAtWashBay() && GetRide().checkPoints->IsDoorClosed()) {
        GetRide().checkPoints->RepositionToLastCheckpoint();
    }
}

static void LeaveFor(SceneIndex scene) {
    BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(scene), -1);
}

// Unpaid.
void PauseSystem::Abandon() {
    GetRide().features->LogRideSummary("abandoned");
    ReportRideFail(GetRide(), "abandoned");
    Exit();
}

// Its certificate was to be paid from the pay that nobody gets now.
void PauseSystem::Reload() {
    LetGo();
    if (GetRide()._gameData->roadCharges.weightCheck > 0) {
        career::PlayerData::UpdateWeightCheckLicence(false);
    }
    GetRide()._gameData->RestartRide();
    LeaveFor(SceneIndex::Ride);
}

void PauseSystem::Exit() {
    LetGo();
    LeaveFor(SceneIndex::Menu);
}

} // namespace gameflow
