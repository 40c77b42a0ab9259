#pragma once
// ChestRewardScreen: a chest fills, shakes, flashes and opens, and what was in it leaps out to be collected. One that
// isn't full yet stays shut, and one that has been bought is full from the start.
//
//   ChestRewardScreen::Show(*GetScreenController(), {.chest = ChestType::Gold, .startFill = 1, .cards = cards});
//   ChestRewardScreen::Show(*GetScreenController(), {.endFill = 0.5f, .showFillPercent = true});

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/career/rewards/RandomDrops.h"
#include "game/menus/career/FestiveParts.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName chestScreen{"Chest"};

struct ChestRewardScreenInput {
    career::ChestType chest = career::ChestType::Gold;
    float startFill = 0.0f; // 0..1; the smaller one counts as the start
    float endFill = 1.0f;
    float fillDuration = 2.0f; // seconds; none for one whose fill stays the same
    bool showFillPercent = false;
    std::vector<ui::RewardData> cards = {}; // the player has got them already
};

class ChestRewardScreen : public ui::CanvasScreen {
    COMPONENT(ChestRewardScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);
    static void Show(ui::CanvasScreenControllerSO& screens, ChestRewardScreenInput input);

    engine::Ref<engine::SceneObject> chest;      // what shakes
    engine::Ref<engine::Image> _chestBoxBGImage; // rays behind it
    engine::Ref<engine::Label> _fillPercentText;
    engine::Ref<CoinFountain> coins;
    engine::Ref<engine::CanvasGroup> petals;
    engine::Ref<engine::SceneObject> rewards; // a row
    engine::Ref<engine::CanvasGroup> _congrasCanvasGroup;
    engine::Ref<engine::Button> _continueButton;
    engine::Ref<engine::Button> _collectButton;
    FIELDS(chest, _chestBoxBGImage, _fillPercentText, coins, petals, rewards, _congrasCanvasGroup, _continueButton,
           _collectButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void EachFrame();
    void PaintChest();
    void AddCards();
    void ShowOpenChest();
    engine::Routine Play();
    engine::Routine Fill();
    engine::Routine Whiten();
    engine::Routine Congratulate();

    ChestRewardScreenInput _chestRewardScreenInput;
    engine::Ref<engine::Image> _pale;   // made at run time, as the others
    engine::Ref<engine::Image> _filled; // over the pale one
    engine::Ref<engine::Image> _open;
    engine::Ref<engine::Image> _closedLight;
    engine::Ref<engine::Image> _openLight;
    float _shakeLeft = 0.0f; // seconds
};

} // namespace menus
