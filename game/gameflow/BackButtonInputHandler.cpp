#include "game/gameflow/BackButtonInputHandler.h"

#include "engine/World.h"
#include "engine/input/Input.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/ui/popups/CommonPopup.h"

using namespace engine;
using namespace ui;
using foundation::GameDebug;
using gameflow::BundleSceneLoader;
using gameflow::SceneIndex;

namespace gameflow {

COMPONENT_CODE(BackButtonInputHandler)

void BackButtonInputHandler::Create() {
    foundation::MakePersistentService<BackButtonInputHandler>("BackButtonInputHandler");
}

void BackButtonInputHandler::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
}

void BackButtonInputHandler::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void BackButtonInputHandler::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void BackButtonInputHandler::ManagedUpdate(float /*deltaTime*/) {
    if (Input::WasKeyReleased(Key::Escape)) {
        HandleBackButton();
    }
}

void BackButtonInputHandler::HandleBackButton() {
    const auto scene = static_cast<SceneIndex>(Scenes::GetActive().GetBuildIndex());
    if (scene == SceneIndex::Boot) {
        ShowExitConfirmation("Alert", "Do you want to exit the game?");
    } else if (scene == SceneIndex::Ride) {
        ShowExitConfirmation("Alert", "Do you want to exit to the main menu?", static_cast<int>(SceneIndex::Menu));
    }
}

void BackButtonInputHandler::ShowExitConfirmation(std::string title, std::string message,
                                                  std::optional<int> sceneIndex) {
    const Ref<CommonPopup> popup = CommonPopup::GetInstance();
    if (!popup) {
        GameDebug::Log("[BackButtonInputHandler/ShowExitConfirmation]: The commonpopup is missing!");
        return;
    }
    if (!BundleSceneLoader::GetInstance()) {
        GameDebug::Log("[BackButtonInputHandler/ShowExitConfirmation]: The SceneLoader is missing!");
        return;
    }
    const auto leave = [sceneIndex] {
        if (sceneIndex) {
            RideLoadGuard::Leave();
            BundleSceneLoader::GetInstance()->LoadSingleScene(*sceneIndex, -1);
        } else {
            World::Quit(); // of a ride that never loaded, the next start has yet to learn
        }
    };
    popup->GetConfirmationScreen()->InitializeYesOrNo(std::move(title), std::move(message), "Yes", "No", leave, {});
}

} // namespace gameflow
