#pragma once
// ChestRewardScreen: a chest fills, shakes, flashes and opens, and what was in it stands there to be collected. One
// that isn't full yet stays shut.
//
//   ChestRewardScreen::Show(*GetScreenController(), {.chest = ChestType::Gold, .cards = cards});
//   ChestRewardScreen::Show(*GetScreenController(), {.endFill = 0.5f, .showFillPercent = true});

#include "engine/ui/Controls.h"
#include "game/career/rewards/RandomDrops.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName chestScreen{"Chest"};

struct ChestRewardScreenInput {
    career::ChestType chest = career::ChestType::Gold;
    float startFill = 0.0f; // 0..1; the smaller one counts as the start
    float endFill = 1.0f;
    float fillDuration = 1.2f; // seconds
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
    engine::Ref<engine::SceneObject> rewards; // a row
    engine::Ref<engine::Button> _continueButton;
    engine::Ref<engine::Button> _collectButton;
    FIELDS(chest, _chestBoxBGImage, _fillPercentText, rewards, _continueButton, _collectButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void EachFrame();
    void PaintChest();
    void ShowCards();
    engine::Routine Play();
    engine::Routine Fill();
    engine::Routine Open();

    ChestRewardScreenInput _chestRewardScreenInput;
    engine::Ref<engine::Image> _filled; // made at run time, as the others: over the pale one
    engine::Ref<engine::Image> _open;
    engine::Ref<engine::Image> _light;
    float _shakeLeft = 0.0f; // seconds
};

} // namespace menus
