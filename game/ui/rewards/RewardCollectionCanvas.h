#pragma once
// RewardCollectionCanvas: the screen that shows what the player was given. What unlocks something is celebrated first,
// one after the other; then all rewards lie there as cards, to be collected.
//
//   controller->OpenScreen(screens::rewards, Appear::None, 0.25f, std::vector<RewardData>{city, cash});
//
// The steps follow each other through channels: see game/ui/Registration.cpp.

#include "game/ui/rewards/RewardData.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace ui {

namespace screens {
inline constexpr ScreenName rewards{"Rewards"};
}

class RewardCollectionCanvas : public CanvasScreen {
    COMPONENT(RewardCollectionCanvas, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    void OpenRewardCanvas(const std::vector<RewardData>& rewards);
    // Once everything that was unlocked has been seen.
    void OpenClaimCanvas();
    void OnRewardsCollected();

    engine::Ref<RewardCollectionEventSO> _rewardCollectionEvent_RewardUnlockScreen;
    engine::Ref<RewardCollectionEventSO> _rewardCollectionEvent_RewardClaimScreen;
    FIELDS(_rewardCollectionEvent_RewardUnlockScreen, _rewardCollectionEvent_RewardClaimScreen)

protected:
    void OnOpenStart() override;
    void OnOpenCompleted() override;
    void OnCloseStart() override;

private:
    void CloseAndFocusPrevious();

    std::vector<RewardData> _rewards;
};

} // namespace ui
