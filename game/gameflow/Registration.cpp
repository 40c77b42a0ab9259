#include "game/foundation/Registration.h"
#include "engine/scene/Scene.h"
#include "game/analytics/SessionClock.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/BackButtonInputHandler.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/RideScene.h"
#include "game/gameflow/end/EndScene.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/loading/BootScene.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CinematicFeatureGate.h"
#include "game/gameflow/ride/DepotOpening.h"
#include "game/gameflow/ride/PhotoMode.h"
#include "game/gameflow/ride/RoadEventSystem.h"
#include "game/gameflow/ride/ShowCommand.h"
#include "game/gameflow/score/RideScore.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/HoldButton.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/settings/NewSettingsScreen.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/hud/RideHudParts.h"

using foundation::CallOnRaise;
using foundation::GameEvent_EndScreenAnimationRewardData;
using foundation::GameEventSO;

namespace gameflow {

static void AnswerCameras() {
    cameras::SimCameraLegacyBridge::askRideState = [] {
        const engine::Ref<GameManager> ride = GameManager::GetInstance();
        return ride ? std::string(engine::ToText(ride->GetState())) : "unknown";
    };
}

static void AnswerSessionClock() {
    analytics::SessionClock::askIsMidRide = [] {
        const engine::Ref<GameManager> ride = GameManager::GetInstance();
        return ride && ride->GetState() != GameState::None && ride->GetState() != GameState::RideCompleted;
    };
}

static void OfferPhotos() {
    [[maybe_unused]] static const engine::Token listener =
        vehicle::OnRideHudMade.Add([](const vehicle::HudPlaces& places) {
            engine::Button& button = vehicle::hud::AddSwitch(
                places.drawer, places.hud,
                {ui::Icon::Camera, "Photos", ui::RideKey::Photos, ui::colors::sun, [](auto&) { return false; }});
            button.OnClicked.Add(&button, [] { engine::Scenes::FindFirst<PhotoMode>()->Open(); });
        });
}

// On the screen, and where a gamepad's ring begins in the drawer: between the ways to fuel and to a rest stop.
static void OfferSelfDriving(const vehicle::HudPlaces& places) {
    const auto begin = [] { GameManager::GetInstance()->cinematic->Begin(); };
    engine::Button& onScreen = vehicle::hud::AddTopButton(places.screen, ui::Icon::Steering, 2);
    ui::AddEdgeKeyCap(onScreen.GetObject(), ui::RideKey::SelfDriving, ui::CapSide::Below);
    ui::NameForRing(onScreen, "Self-driving");
    engine::Button& inDrawer = vehicle::hud::AddSwitch(
        places.drawer, places.hud,
        {ui::Icon::Steering, "Self-driving", ui::RideKey::SelfDriving, ui::colors::sun, [](auto&) { return false; }});
    inDrawer.GetObject().SetSiblingIndex(1);
    places.drawer.GetComponent<ui::FocusArea>()->first = &inDrawer;
    for (engine::Button* button : {&onScreen, &inDrawer}) {
        button->OnClicked.Add(button, begin);
        button->GetObject().SetActive(CinematicFeatureGate::IsEnabled());
    }
    ui::HoldButton& view = *places.screen.GetComponentInChildren<ui::HoldButton>(true);
    view.OnHeld.Add(&view, begin);
    const auto follow = [&view](const foundation::SettingsSaveData& settings) {
        view.SetHoldEnabled(CinematicFeatureGate::IsEnabled() && settings.cinematicCamera);
    };
    foundation::SettingsSaveData::OnChanged.Add(&view, follow);
    follow(*foundation::SettingsSaveData::Instance());
}

static void OfferCinematicView() {
    ui::NewSettingsScreen::askIsCinematicOffered = &CinematicFeatureGate::IsEnabled;
    [[maybe_unused]] static const engine::Token listener = vehicle::OnRideHudMade.Add(&OfferSelfDriving);
}

static void AnswerContractLocks() {
    jobs::ContractLocks::askLeftBus = [] {
        const CheckPointSaveDataItem* left = JobHandOver::TryGetLeftRide();
        return left ? left->busID : std::string();
    };
}

static bool IsMenu(const engine::Scene& scene) { return scene.GetBuildIndex() == static_cast<int>(SceneIndex::Menu); }

static void FollowCloud() {
    using liveops::CloudSaveService;
    CloudSaveService::askCanLoad = [] { return !GameManager::GetInstance(); };
    // What the menu shows and holds is that of the old records.
    [[maybe_unused]] static const engine::Token restored = CloudSaveService::restoredSaveData.Add([](bool hasChanged) {
        const auto loader = BundleSceneLoader::GetInstance();
        if (hasChanged && loader && IsMenu(engine::Scenes::GetActive())) {
            loader->LoadSingleScene(static_cast<int>(SceneIndex::Menu));
        }
    });
    // He comes back from a ride, and has been paid.
    [[maybe_unused]] static const engine::Token back =
        engine::Scenes::OnLoaded.Add([](engine::Scene& scene, engine::SceneLoadMode) {
            if (IsMenu(scene)) {
                CloudSaveService::Get()->SaveData();
            }
        });
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBootScene), STEP(RegisterRideScene), STEP(RegisterEndScene), STEP(AddScoreCommand),
                       STEP(AddRoadEventCommand), STEP(AddShowCommand), STEP(AnswerCameras), STEP(AnswerSessionClock),
                       STEP(AnswerContractLocks), STEP(OfferPhotos), STEP(OfferCinematicView), STEP(FitDepotOpenings),
                       STEP(FollowCloud)},
    .afterFirstScene = {STEP(BundleSceneLoader::Create), STEP(BackButtonInputHandler::Create)},
    .channels =
        {
            // What the player takes on the end screen
            CallOnRaise<GameEventSO, &RideRewards::OnEndScreenOpend>("Events/Ride/EndScreenOpened"),
            CallOnRaise<GameEvent_EndScreenAnimationRewardData, &RideRewards::OnContinueButtonClicked>(
                "Events/Ride/Continue"),
            CallOnRaise<GameEvent_EndScreenAnimationRewardData, &RideRewards::OnDoubleCash>("Events/Ride/DoubleCash"),
        },
};

} // namespace gameflow
