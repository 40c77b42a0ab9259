#pragma once
// LevelUpAnimationController: hands out several rewards at once, over whatever is shown: the cards jump in, what counts
// twice grows, and a tap sends all money to the top bar. They are the player's already.
//
//   overlay->Animate(event.CollectAll(), "Rewards");
//   overlay->OnRewardClaimed.Add(this, ...);

#include "engine/ui/Controls.h"
#include "game/ui/rewards/RewardData.h"
#include "game/ui/screens/CanvasElement.h"

#include <string>
#include <vector>

namespace menus {

class LevelUpAnimationController : public ui::CanvasElement {
    COMPONENT(LevelUpAnimationController, CanvasElement)

public:
    static LevelUpAnimationController& Add(engine::SceneObject& root);

    void Animate(std::vector<ui::RewardData> rewards, const std::string& heading);
    void RewardClaimButtonListner(); // whoever goes back collects, too

    engine::Event<> OnRewardClaimed;

    engine::Ref<engine::Label> _headingText;
    engine::Ref<engine::RectTransform> _rewardPanelTransform; // a row
    engine::Ref<engine::CanvasGroup> _rewardCanvasGroup;
    std::vector<engine::Ref<engine::RectTransform>> _leftSideArrows;
    std::vector<engine::Ref<engine::RectTransform>> _rightSideArrows;
    engine::Ref<engine::Button> _collectButton;
    FIELDS(OnRewardClaimed, _headingText, _rewardPanelTransform, _rewardCanvasGroup, _leftSideArrows, _rightSideArrows,
           _collectButton)

private:
    void OnInit() override;
    engine::Routine ShowCards();
    engine::Routine SweepArrows();
    engine::Routine Finish();

    std::vector<ui::RewardData> _rewards; // not collected yet
    bool _isAnimating = false;
};

} // namespace menus
