#pragma once
// RewardAnimation: bars sweep away, a banner beats, one card after the other rises into a row, and a tap collects them.
// ClaimAnimationController: after a flash the cards spin in one by one and settle, and then they can be claimed.
// Neither gives anything: the code that opens them has given it.
//
//   animation._rewardingItemList = {{.rewardQuantity = 5, .rewardName = "Gems", .rewardIcon = icon}};
//   StartRoutine(animation.StartRewardAnimation());

#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasScreen.h"

#include <string>
#include <vector>

namespace older {

struct RewardList {
    int rewardQuantity = 0; // below 1 is not shown
    std::string rewardName;
    engine::Ref<engine::Sprite> rewardIcon;
    bool isSpecial = false; // on a ground of its own
    RECORD(RewardList, rewardQuantity, rewardName, rewardIcon, isSpecial)
};

class RewardAnimation : public ui::CanvasScreen {
    COMPONENT(RewardAnimation, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    std::vector<RewardList> _rewardingItemList; // made at run time, before each reveal
    engine::Event<> OnRewardScreenClosed;

    engine::Ref<engine::RectTransform> sideBarLeft;
    engine::Ref<engine::RectTransform> sideBarRight;
    engine::Ref<engine::Label> congratzText;
    engine::Ref<engine::RectTransform> _horizontalGroup; // a row
    engine::Ref<engine::Button> tapToCollect;
    FIELDS(OnRewardScreenClosed, sideBarLeft, sideBarRight, congratzText, _horizontalGroup, tapToCollect)

    engine::Routine StartRewardAnimation();

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine PulseBanner();
    void AddCard(const RewardList& item);
    void Reset();
    void TapToCollect();
};

class ClaimAnimationController : public ui::CanvasScreen {
    COMPONENT(ClaimAnimationController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Event<> OnRewardClaimed;

    engine::Ref<engine::CanvasGroup> _lightImageContainer;
    engine::Ref<engine::RectTransform> _expandImage; // a strip that narrows away
    engine::Ref<engine::Label> _rewardText;
    engine::Ref<engine::RectTransform> slots; // a row
    engine::Ref<engine::Button> _claimButton;
    FIELDS(OnRewardClaimed, _lightImageContainer, _expandImage, _rewardText, slots, _claimButton)

    void Animate(std::vector<RewardList> rewards);

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine Play(std::vector<RewardList> rewards);
};

} // namespace older
