#include "game/ui/rewards/RewardCollectionCanvas.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;

namespace ui {

GAME_EVENT_CHANNEL_CODE(RewardCollectionEventSO, RewardCollectionEventListener)
COMPONENT_CODE(RewardCollectionCanvas)

void RewardCollectionCanvas::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    const auto rewards = GetScreenController()->TryGetCustomScreenData<std::vector<RewardData>>(screenId);
    if (!rewards) {
        return;
    }
    _rewards = *rewards;
    if (std::ranges::any_of(_rewards, &RewardData::isCollectionScreen)) {
        _rewardCollectionEvent_RewardClaimScreen->RaiseEvent(*rewards);
        return;
    }
    for (RewardData& reward : _rewards) {
        reward.animationSound = SoundType::None; // heard once is enough
    }
    _rewardCollectionEvent_RewardUnlockScreen->RaiseEvent(*rewards);
}

void RewardCollectionCanvas::OpenRewardCanvas(const std::vector<RewardData>& rewards) {
    ForceOpen();
    _rewards = rewards;
    _rewardCollectionEvent_RewardUnlockScreen->RaiseEvent(rewards);
}

void RewardCollectionCanvas::OpenClaimCanvas() {
    if (_rewards.size() > 1) {
        _rewardCollectionEvent_RewardClaimScreen->RaiseEvent(_rewards);
    } else {
        foundation::GameDebug::LogWarning("No rewards to claim.");
        CloseAndFocusPrevious();
    }
}

void RewardCollectionCanvas::OnRewardsCollected() { CloseAndFocusPrevious(); }

void RewardCollectionCanvas::CloseAndFocusPrevious() {
    GetScreenController()->UpdateScreen(screenId, ScreenParameter::CloseAndFocusPrevious());
}

} // namespace ui
