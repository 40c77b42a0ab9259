#include "game/foundation/Registration.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/menus/HomeScreen.h"
#include "game/menus/MenuScene.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/LevelWidgets.h"
#include "game/menus/career/LiveEventScreen.h"
#include "game/menus/garage/GarageSounds.h"
#include "game/menus/onboarding/NewOnBoardingController.h"

namespace menus {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterMenuScreens), STEP(RegisterHomeScreen), STEP(RegisterLiveEvent),
                       STEP(RegisterMenuScenes), STEP(NewOnBoardingController::AddCommands),
                       STEP(RegisterGarageSounds)},
    .channels = {foundation::CallOnRaise<foundation::GameEvent_XPAddEvent, &LevelNumberUI::OnExpAdd>(
        "Events/Career/ExpAdded")},
};

} // namespace menus
