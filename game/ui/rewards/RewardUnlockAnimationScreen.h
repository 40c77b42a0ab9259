#pragma once
// RewardUnlockAnimationScreen: celebrates each reward that unlocks something, one at a time, on a screen of its own. A
// tap leads to the next. Money isn't shown here.

#include "engine/ui/Controls.h"
#include "game/ui/rewards/RewardData.h"

namespace ui {

class RewardUnlockAnimationScreen : public CanvasElement {
    COMPONENT(RewardUnlockAnimationScreen, CanvasElement)

public:
    void OpenRewardScreen(const std::vector<RewardData>& rewards);
    void UpdateScreen(); // to the next one
    void OpenNewReward(const RewardData& reward);
    void ResetScreen();

    engine::Ref<engine::Label> _rewardTypeTxt;
    engine::Ref<engine::RectTransform> _topLine;
    engine::Ref<engine::RectTransform> _congratulationRect;
    engine::Ref<engine::Button> _continueBtn;
    engine::Ref<engine::Label> _tapAndContinue;
    engine::Ref<engine::CanvasGroup> _tabAndContinueCanvas;
    engine::Ref<engine::CanvasGroup> _commonRewardScreen;
    engine::Ref<engine::Image> _commonRewardIcon;
    engine::Ref<foundation::GameEventSO> _onAllRewardsShown;
    FIELDS(_rewardTypeTxt, _topLine, _congratulationRect, _continueBtn, _tapAndContinue, _tabAndContinueCanvas,
           _commonRewardScreen, _commonRewardIcon, _onAllRewardsShown)

protected:
    void OnInit() override;

private:
    // The place of the first reward from `index` on that unlocks something; the count of all when there is none.
    std::size_t FindUnlock(std::size_t index) const;

    std::vector<RewardData> _rewardDataCollection;
    int _currentShowRewardIndex = -1;
    engine::Vector2 _congratulationRectInitial;
    engine::Vector2 _rewardTypeRectInitial;
    engine::Vector2 _commonRewardIconInitial;
};

} // namespace ui
