#include "game/foundation/Registration.h"
#include "game/ui/Icons.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/console/AfterCommand.h"
#include "game/ui/console/DeveloperConsole.h"
#include "game/ui/console/TapCommand.h"
#include "game/ui/console/TextFaults.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/focus/FocusWays.h"
#include "game/ui/focus/LetterPanel.h"
#include "game/ui/guards/UIRaycasterGate.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/rewards/RewardCollectionScreen.h"
#include "game/ui/rewards/RewardUnlockAnimationScreen.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/sounds/InterfaceSounds.h"

using foundation::CallOnRaise;
using foundation::GameEventSO;

namespace ui {

extern const foundation::Registration registration = {
    .atRegistration =
        {
            STEP(RegisterIcons),
            STEP(RegisterInterfaceSounds),
            STEP(AddScreenCommands),
            STEP(AddTapCommand),
            STEP(AddTextsCommand),
            STEP(AddFocusCommands),
            STEP(AddAfterCommand),
            STEP(AddMessageCommands),
            STEP(RegisterFlyAnimations),
        },
    .beforeFirstScene = {STEP(CreateSoundManagers)},
    .afterFirstScene =
        {
            STEP(CommonPopup::Create),
            STEP(DeveloperConsole::Create),
            STEP(LetterPanel::Create),
            STEP(UIFadeController::Create),
            STEP(UIRaycasterGate::Bootstrap),
        },
    .channels =
        {
            // Badges
            CallOnRaise<GameEventSO, &NotificationCardV2::UpdateCard>("Events/UpdateBadges"),
            // Full-screen fades
            CallOnRaise<UIFadeInOutEvent, &UIFadeController::InitializeSequence>("Events/Fade"),
            // Amounts that fly to their counters
            CallOnRaise<FlyAnimationEventSO, &FlyAnimationController::PlayFlyAnimation>("Events/Fly"),
            // Rewards: what was unlocked, then the cards, then back to the screen before
            CallOnRaise<RewardCollectionEventSO, &RewardUnlockAnimationScreen::OpenRewardScreen>(
                "Events/Rewards/Unlock"),
            CallOnRaise<GameEventSO, &RewardCollectionCanvas::OpenClaimCanvas>("Events/Rewards/AllShown"),
            CallOnRaise<RewardCollectionEventSO, &RewardCollectionScreen::OpenRewardClaimScreen>(
                "Events/Rewards/Claim"),
            CallOnRaise<GameEventSO, &RewardCollectionCanvas::OnRewardsCollected>("Events/Rewards/Collected"),
        },
};

} // namespace ui
