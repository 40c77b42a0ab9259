#include "game/ui/rewards/RewardCollectionCanvas.h"

#include "game/ui/rewards/RewardCollectionScreen.h"
#include "game/ui/rewards/RewardUnlockAnimationScreen.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <functional>

using namespace engine;

namespace ui {

GAME_EVENT_CHANNEL_CODE(RewardCollectionEventSO, RewardCollectionEventListener)
COMPONENT_CODE(RewardCollectionCanvas)

// The player may have gone back from the last rewards half-way.
void RewardCollectionCanvas::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (const auto unlock = GetComponentInChildren<RewardUnlockAnimationScreen>(true)) {
        unlock->ForceClose();
    }
    if (const auto claim = GetComponentInChildren<RewardCollectionScreen>(true)) {
        claim->ForceClose();
    }
}

void RewardCollectionCanvas::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    _rewards.clear();
}

void RewardCollectionCanvas::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    const auto rewards = GetScreenController()->TryGetCustomScreenData<std::vector<RewardData>>(screenId);
    if (!rewards) {
        if (_rewards.empty()) { // as when two lists came at once: unseen, it would keep the focus for ever
            CloseAndFocusPrevious();
        }
        return;
    }
    _rewards = *rewards;
    if (std::ranges::any_of(_rewards, &RewardData::isCollectionScreen) ||
        std::ranges::all_of(_rewards, &RewardData::IsMoney)) {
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
    std::erase_if(_rewards, std::not_fn(&RewardData::IsMoney)); // the others were celebrated
    if (_rewards.empty()) {
        CloseAndFocusPrevious();
    } else {
        _rewardCollectionEvent_RewardClaimScreen->RaiseEvent(_rewards);
    }
}

void RewardCollectionCanvas::OnRewardsCollected() { CloseAndFocusPrevious(); }

void RewardCollectionCanvas::CloseAndFocusPrevious() {
    GetScreenController()->UpdateScreen(screenId, ScreenParameter::CloseAndFocusPrevious());
}

} // namespace ui
