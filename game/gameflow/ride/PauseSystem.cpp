#include "game/gameflow/ride/PauseSystem.h"

#include "engine/input/Input.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PauseMenu.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/services/ads/AdController.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <utility>

using engine::GamepadButton;
using engine::Input;
using vehicle::GameAudioVolume;

namespace gameflow {

COMPONENT_CODE(PauseSystem)

void PauseSystem::Bind() {
    GetRide().attention->OnBackKey.Add(this, &PauseSystem::Pause);
    if (GetRide().hudController) {
        GetRide().hudController->OnPauseClicked.Add(this, &PauseSystem::OnPauseButtonClicked);
    }
    if (menu) {
        menu->OnResume.Add(this, &PauseSystem::GoOn);
        menu->OnRescue.Add(this, &PauseSystem::Rescue);
        menu->OnReload.Add(this, &PauseSystem::AskToStartAgain);
        menu->OnExit.Add(this, &PauseSystem::AskToGiveUp);
    }
}

void PauseSystem::Unbind() {
    GetRide().attention->OnBackKey.Remove(this, &PauseSystem::Pause);
    if (GetRide().hudController) {
        GetRide().hudController->OnPauseClicked.Remove(this, &PauseSystem::OnPauseButtonClicked);
    }
    if (menu) {
        menu->OnResume.Remove(this, &PauseSystem::GoOn);
        menu->OnRescue.Remove(this, &PauseSystem::Rescue);
        menu->OnReload.Remove(this, &PauseSystem::AskToStartAgain);
        menu->OnExit.Remove(this, &PauseSystem::AskToGiveUp);
    }
}

// --- Holding the ride ---

bool PauseSystem::IsPaused() const { return GetRide().attention->IsTakenBy(Distraction::Pause); }

void PauseSystem::Pause() {
    if (IsPaused() || !GetRide().attention->CanPause()) {
        return;
    }
    if (menu && GetRide().hudController) {
        menu->Open(*GetRide().hudController->GetComponent<vehicle::BusHUDController>());
    }
    GetRide().attention->Take(Distraction::Pause, [this] { LeaveMenu(); });
    analytics::RideBreadcrumbs::Push("pause");
}

void PauseSystem::GoOn() {
    if (IsPaused()) {
        GetRide().attention->Release(Distraction::Pause);
        analytics::RideBreadcrumbs::Push("resume");
        if (menu) {
            menu->Close();
        }
    }
}

// One step back.
void PauseSystem::LeaveMenu() {
    if (menu && menu->IsShowingSettings()) {
        menu->LeaveSettings();
    } else {
        GoOn();
    }
}

void PauseSystem::OnPauseButtonClicked() { IsPaused() ? GoOn() : Pause(); }

// Over the settings he sees the controls and hears the bus.
void PauseSystem::ShowWhatIsSet(bool isSetting) {
    if (std::exchange(_isSetting, isSetting) == isSetting || !IsPaused()) {
        return;
    }
    GameAudioVolume::SetSuppressed(!isSetting);
    if (const auto hud = GetRide().hudController; hud && isSetting) {
        hud->ShowSample();
    } else if (hud) {
        hud->SetHUDStatus(false);
    }
}

void PauseSystem::Tick() {
    const bool isShowingSettings = menu && menu->IsShowingSettings();
    ShowWhatIsSet(isShowingSettings);
    if (Input::isTyping || GetRide().attention->IsTakenBy(Distraction::Question) ||
        GetRide().attention->IsTakenBy(Distraction::Advertisement)) {
        return;
    }
    const GamepadButton wayOut = *ui::GetPlan(ui::RideKey::Close).button;
    if (IsPaused() && Input::WasPressed(wayOut)) {
        Input::TakePress(wayOut); // on the road it changes the view
        LeaveMenu();
    } else if (!isShowingSettings && Input::WasPressed(*ui::GetPlan(ui::RideKey::Pause).button)) {
        OnPauseButtonClicked();
    }
}

// --- Ways out ---

// A bus that is being served isn't moved: it gets away by itself.
void PauseSystem::Rescue() {
    GoOn();
    GetRide().cinematic->End();
    if (GetRide().attention->IsTakenBy(Distraction::Walk)) {
        ui::ShowToast("Get into your bus first.");
    } else if (GetRide().attention->IsFree() && GetRide().checkPoints->IsDoorClosed()) {
        GetRide().detours->PutBusBack();
    }
}

static void LeaveFor(SceneIndex scene) {
    BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(scene), -1);
}

void PauseSystem::Ask(const char* question, const char* loss, void (PauseSystem::*whenYes)()) {
    const auto answer = [self = engine::Ref<PauseSystem>(this), whenYes] {
        if (self) {
            ((*self).*whenYes)();
        }
    };
    ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeYesOrNo(question, loss, "Yes", "No", answer, {});
}

void PauseSystem::AskToStartAgain() {
    Ask("Start the ride again?", "You begin at the first stand. What you have driven and earned so far is lost.",
        &PauseSystem::Reload);
}

void PauseSystem::AskToGiveUp() {
    Ask("Give up the ride?", "Nobody pays for half a trip, and you can't go on with it later.", &PauseSystem::GiveUp);
}

// Unpaid, and over. Another ride that was left still waits, unless somebody has got in here.
void PauseSystem::GiveUp() {
    OnGivenUp.Raise();
    const auto left = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    if (left && left->jobID == GetRide()._gameData->jobID) {
        GetRide().checkPoints->ClearCheckPointSaveData();
    }
    ReturnCertificate();
    Exit();
}

// It was to be paid from the pay that nobody gets now.
void PauseSystem::ReturnCertificate() {
    if (GetRide()._gameData->roadCharges.weightCheck > 0) {
        career::PlayerData::UpdateWeightCheckLicence(false);
    }
}

void PauseSystem::Reload() {
    OnGivenUp.Raise();
    ReturnCertificate();
    GetRide()._gameData->RestartRide();
    LeaveFor(SceneIndex::Ride);
}

void PauseSystem::Exit() {
    if (const auto place = GetRide().checkPoints->GetSerializer()) {
        place->KeepNow();
    }
    LeaveFor(SceneIndex::Menu);
}

} // namespace gameflow
