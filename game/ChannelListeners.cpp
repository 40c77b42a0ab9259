#include "game/ChannelListeners.h"

#include "engine/scene/Scene.h"
#include "game/foundation/events/ChannelRow.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/rewards/RewardCollectionScreen.h"
#include "game/ui/rewards/RewardUnlockAnimationScreen.h"

#include <vector>

using namespace engine;
using foundation::CallOnRaise;
using foundation::ChannelRow;
using foundation::GameEventSO;

// One CallOnRaise a line. Of the listeners of one channel that are enabled together, those further down are called
// first.
static const std::vector<ChannelRow> rows = {
    // Badges
    CallOnRaise<GameEventSO, &ui::NotificationCardV2::UpdateCard>("Events/UpdateBadges"),
    // Full-screen fades
    CallOnRaise<ui::UIFadeInOutEvent, &ui::UIFadeController::InitializeSequence>("Events/Fade"),
    // Amounts that fly to their counters
    CallOnRaise<ui::FlyAnimationEventSO, &ui::FlyAnimationController::PlayFlyAnimation>("Events/Fly"),
    // Rewards: what was unlocked, then the cards, then back to the screen before
    CallOnRaise<ui::RewardCollectionEventSO, &ui::RewardUnlockAnimationScreen::OpenRewardScreen>(
        "Events/Rewards/Unlock"),
    CallOnRaise<GameEventSO, &ui::RewardCollectionCanvas::OpenClaimCanvas>("Events/Rewards/AllShown"),
    CallOnRaise<ui::RewardCollectionEventSO, &ui::RewardCollectionScreen::OpenRewardClaimScreen>(
        "Events/Rewards/Claim"),
    CallOnRaise<GameEventSO, &ui::RewardCollectionCanvas::OnRewardsCollected>("Events/Rewards/Collected"),
};

void ChannelListeners::Connect(SceneObject& root) {
    for (const ChannelRow& row : rows) {
        row.connect(root, row.channel);
    }
}

void ChannelListeners::ConnectWhatIsBuilt() {
    static bool isDone = false;
    if (std::exchange(isDone, true)) {
        return;
    }
    Resources::OnTemplateBuilt.Add(&Connect);
    Scenes::OnBuilt.Add([](Scene& scene) {
        for (SceneObject* root : scene.GetRootObjects()) {
            Connect(*root);
        }
    });
}
