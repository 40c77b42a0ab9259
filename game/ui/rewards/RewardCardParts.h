#pragma once
// The cards of other reward screens.

#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasElement.h"

namespace ui {

// Something that a level unlocks. It comes up from below when it opens.
class PayLoadCard : public CanvasElement {
    COMPONENT(PayLoadCard, CanvasElement)

public:
    engine::Ref<engine::Label> payLoadName;
    engine::Ref<engine::Image> payLoadIcon;
    engine::Ref<engine::Label> requiredLevel;
    engine::Ref<engine::Image> unLockedIcon;
    engine::Ref<engine::CanvasGroup> lockedCanvas;
    FIELDS(payLoadName, payLoadIcon, requiredLevel, unLockedIcon, lockedCanvas)

protected:
    void OnOpenStart() override;
};

// A card that a reward screen lets rise from below the screen.
class RewardCardComponent : public engine::Component {
    COMPONENT(RewardCardComponent, Component)

public:
    engine::Ref<engine::Image> cardBgImage;
    engine::Ref<engine::Image> rewardImage;
    engine::Ref<engine::Label> rewardName;
    engine::Ref<engine::Label> rewardCount;
    engine::Ref<engine::RectTransform> cardRectTransform;
    engine::Ref<engine::CanvasGroup> cardRectCanvasGroup;
    engine::Ref<engine::CanvasGroup> cardRewardCoundCanvas;
    FIELDS(cardBgImage, rewardImage, rewardName, rewardCount, cardRectTransform, cardRectCanvasGroup,
           cardRewardCoundCanvas)

    // To where it waits, unseen.
    void Initialize();
};

class ClaimAnimationCard : public engine::Component {
    COMPONENT(ClaimAnimationCard, Component)

public:
    engine::Ref<engine::CanvasGroup> container;
    engine::Ref<engine::Image> rewardIcon;
    engine::Ref<engine::Label> rewardText;
    FIELDS(container, rewardIcon, rewardText)
};

} // namespace ui
