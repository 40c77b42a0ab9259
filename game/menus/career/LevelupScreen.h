#pragma once
// LevelupScreen: the player has reached a master level: first the medal, then, by itself or as soon as he goes on, what
// that brings, as tickets. All of it is his already. It opens by itself when he comes back from a ride, or at once when
// he buys a level.
//
//   LevelSystemSO::Get().AddExp(20, true, "UsingGem"); // opens it

#include "engine/ui/Controls.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/menus/career/LevelRewards.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class LevelupScreen : public ui::CanvasScreen {
    COMPONENT(LevelupScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::RectTransform> medal;
    engine::Ref<engine::RectTransform> rays; // behind the garland
    engine::Ref<engine::Label> _levelText;
    engine::Ref<engine::Label> _title;
    engine::Ref<engine::Label> _levelupDescription;
    engine::Ref<engine::SceneObject> rewards; // a row
    engine::Ref<engine::Button> _continueButton;
    engine::Ref<engine::Button> _rewardClaimButton;
    engine::Ref<foundation::GameEventSO> _onLevelRewardsClaimed;
    FIELDS(medal, rays, _levelText, _title, _levelupDescription, rewards, _continueButton, _rewardClaimButton,
           _onLevelRewardsClaimed)

    const std::vector<Level_RewardData>& GetRewards() const { return _rewardDatas; }

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine Celebrate();
    engine::Routine OfferLater(engine::Ref<engine::Button> button, float seconds);
    void OpenLeveledAnimationScreen(int level);
    void OpenRewardClaimScreen();
    void UpdateScreen();
    void Claim();

    std::vector<Level_RewardData> _rewardDatas;
};

// It opens by itself when a level was reached during a ride.
void AddLevelUpGreeting();

} // namespace menus
