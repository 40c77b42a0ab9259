#pragma once
// RewardCollectionScreen: a card for each reward, and a button that collects them all: money flies to its counters.
// They are the player's already: money alone is collected a moment later, whether he presses it or not.

#include "engine/ui/Controls.h"
#include "game/ui/rewards/RewardData.h"

namespace ui {

class RewardCollectionScreen : public CanvasElement {
    COMPONENT(RewardCollectionScreen, CanvasElement)

public:
    void OpenRewardClaimScreen(const std::vector<RewardData>& rewards);
    void Collected();

    engine::Ref<FlyAnimationEventSO> _flyAnimationEvent;
    engine::Ref<engine::SceneObject> _sampleCardParent;
    float _animationDelay = 0.25f; // seconds for each card until the button appears
    float _patience = 3.0f;        // from then on, until they are collected by themselves
    engine::Ref<engine::Button> _collectBtn;
    engine::Ref<engine::Button> _tapToClaimButton;
    engine::Ref<engine::Label> _btnText;
    engine::Ref<engine::Label> _headerText;
    engine::Ref<engine::Label> _headerSubText;
    engine::Ref<foundation::GameEventSO> _onRewardsCollected;
    engine::Ref<engine::CanvasGroup> _levelupAnimationScreen;
    std::vector<engine::Ref<engine::Image>> rippleEffectImage;
    engine::Ref<RewardCardCategoryHelper> _rewardCardHelper;
    FIELDS(_flyAnimationEvent, _sampleCardParent, _animationDelay, _patience, _collectBtn, _tapToClaimButton, _btnText,
           _headerText, _headerSubText, _onRewardsCollected, _levelupAnimationScreen, rippleEffectImage,
           _rewardCardHelper)

protected:
    void OnInit() override;

private:
    void CreateAndPlayRippleEffect();
    void SetButtonsUsable(bool usable);
    void ShowHeader(const RewardData& first);
    void ShowCard(const RewardData& reward, RewardCardData& cards);
    engine::Routine CollectLater(float seconds);
    bool SendRewards(); // false when nothing flies

    std::vector<RewardData> _rewardDataList;
};

} // namespace ui
