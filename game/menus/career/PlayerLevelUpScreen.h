#pragma once
// PlayerLevelUpScreen: the master level: who has it, how far it is to the next one, what that brings, and what the rest
// of the way costs in gems. Beside it stand the levels of the head office, which wait for it.
//
//   UpdateScreen(screens::masterLevel, ScreenParameter::OpenExclusive().SetData(std::string("ML")));
//
// That text lets the button for gems beat, any other one that of the head office.

#include "engine/ui/Controls.h"
#include "game/menus/career/LevelWidgets.h"
#include "game/menus/company/HeadQuatersLevelUpController.h"
#include "game/menus/onboarding/NameCards.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class PlayerLevelUpScreen : public ui::CanvasScreen {
    COMPONENT(PlayerLevelUpScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<PlayerDetails> _playerDetails;
    engine::Ref<CompanyInfo> _companyInfo;
    engine::Ref<LevelNumberUI> _level;
    engine::Ref<PlayerLevelUpFillBar> _fillBar;
    engine::Ref<engine::Label> _rewardText;
    engine::Ref<engine::SceneObject> _sampleCardParent; // a row
    engine::Ref<engine::Button> _payByGemsButton;
    engine::Ref<HeadQuatersLevelUpController> headQuatersLevelUpController;
    FIELDS(_playerDetails, _companyInfo, _level, _fillBar, _rewardText, _sampleCardParent, _payByGemsButton,
           headQuatersLevelUpController)

    // Leads to what that level of the headquarters waits for: its price, or first a master level.
    static void OpenForHeadquarters(int level, ui::CanvasScreenControllerSO& screens);
    // Offers that to whoever wants what the level brings, or says from which master level on he can have it.
    static void AskForHeadquarters(int level, const char* title, const std::string& terms, const std::string& question,
                                   ui::CanvasScreenControllerSO& screens);

    // For the rest of the level: less, the more experience there is. `xpRequire` is that rest.
    static int GetRequiredGems(int& xpRequire);
    static bool TryBuyLevel(); // for these gems

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void UpdateUI();
    void ShowNextRewards();
    void PayByGems();
    void OnReqLevel();
};

} // namespace menus
