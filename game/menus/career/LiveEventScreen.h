#pragma once
// LiveEventScreen: the month's event: a card for each level of its ladder, the bus that climbs it, today's tasks, and a
// way to buy the rest of a level. Rewards that are reached are handed out when it opens.

#include "engine/ui/Controls.h"
#include "game/menus/career/LevelUpAnimationController.h"
#include "game/ui/ride/RouteLine.h"
#include "game/ui/screens/CanvasScreen.h"

#include <vector>

namespace menus {

class LiveEventScreen : public ui::CanvasScreen {
    COMPONENT(LiveEventScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    struct LiveEventRewardCard {
        std::int32_t levelId = 0;
        engine::Ref<engine::Button> _collectBtn;
        engine::Ref<engine::SceneObject> _completed; // a ring: it can be taken
        engine::Ref<engine::SceneObject> _collected; // a check
        engine::Ref<engine::CanvasGroup> picture;
        RECORD(LiveEventRewardCard, levelId, _collectBtn, _completed, _collected, picture)
    };
    std::vector<LiveEventRewardCard> _rewardCards;
    engine::Ref<engine::Label> title;
    engine::Ref<ui::RouteLine> _mainSlider;
    engine::Ref<engine::Label> _levelText;
    engine::Ref<engine::Label> _levelXpText;
    engine::Ref<engine::Image> _levelSlider;
    engine::Ref<engine::Label> _eventEndText;
    engine::Ref<engine::SceneObject> tasks;
    engine::Ref<engine::Button> _levelUpBtn;
    engine::Ref<engine::Button> _driveBtn;
    engine::Ref<LevelUpAnimationController> _rewards; // over it
    FIELDS(_rewardCards, title, _mainSlider, _levelText, _levelXpText, _levelSlider, _eventEndText, tasks, _levelUpBtn,
           _driveBtn, _rewards)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;
    void OnSubMenuClosed() override { _rewards->RewardClaimButtonListner(); }

private:
    void EachFrame() { ShowTimeLeft(); } // it may end while he looks
    void UpdateUI();
    void ShowTasks();
    void ShowTimeLeft();
    void CollectRewards(); // all that are reached
    void LevelUp();
    void Drive();
};

void RegisterLiveEvent(); // its tile, what opens by itself, and its commands

} // namespace menus
