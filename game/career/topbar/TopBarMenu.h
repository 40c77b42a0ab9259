#pragma once
// TopBarMenu: the strip at the top of the screens: the player's cash and gems, the name of the menu, and the way back.
//
// It has no balance of its own. Whoever changes the player's record tells it, at once or counted:
//
//   bar.CountCash(PlayerData::Instance()->cash, 1.5f);

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

#include <map>
#include <optional>

namespace ui {
class CanvasScreenControllerSO;
}

namespace career {

struct TopBarMenuAnimationInputData {
    ItemBuyValue itemBuyValue = ItemBuyValue::Cash; // only cash and gems are on the bar
    int startValue = 0;
    int endValue = 0;
    float duration = 2.0f; // seconds
    int noOfDigits = 0;

    std::string ToString() const;
};

struct TopBarMenuAnimationInput {
    std::vector<TopBarMenuAnimationInputData> topBarMenuAnimationInputDatas;
    bool closeTopBarAfterAnimation = false;
};

class TopBarMenu : public engine::Component {
    COMPONENT(TopBarMenu, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // --- What it consists of; what is marked so is optional ---

    Ref<ui::CanvasScreenControllerSO> _screenController; // optional
    Ref<engine::CanvasGroup> canvasGroup;                // all of it, shown by Open
    Ref<engine::CanvasGroup> _canvasGroup;               // the same, shown by SetStatus
    Ref<engine::RectTransform> _currencyContainer;
    Ref<engine::Label> _playerCashText;
    Ref<engine::Label> _playerGemsText;
    Ref<ui::UpdateNumbersTextOverTime> playerUpdateCashText;
    Ref<ui::UpdateNumbersTextOverTime> playerUpdateGemsText;
    Ref<ui::UpdateNumbersTextOverTime> _barCashCounter; // optional; counts along with the first
    Ref<engine::Button> _backButton;                    // optional
    Ref<engine::Label> _menuTitleText;                  // optional

    FIELDS(_screenController, canvasGroup, _canvasGroup, _currencyContainer, _playerCashText, _playerGemsText,
           playerUpdateCashText, playerUpdateGemsText, _barCashCounter, _backButton, _menuTitleText)

    // --- Balances ---

    int GetPlayerCash() const { return _playerCash; }
    int GetPlayerGems() const { return _playerGems; }
    // Shown at once.
    void WritePlayerCash(int cash);
    void WritePlayerGems(int gems);
    // Only remembered, as when something else counts the text.
    void SetPlayerCash(int cash) { _playerCash = cash; }
    void SetPlayerGem(int gems) { _playerGems = gems; }

    void CountCash(int targetCash, float seconds);
    // To what the player has now. The bar still starts from the old value the next time.
    void UpdateCash();

    void SetAnimationData(TopBarMenuAnimationInput input);
    void Animate(); // what was set

    // --- The bar itself ---

    bool IsOpen() const { return _isOpen; }
    void Open();
    void Close();
    void ToggleTopBar(bool open) { open ? Open() : Close(); }
    void SetStatus(bool status);
    // From the screen's right edge to the first balance, in units of the canvas.
    float GetCoveredWidth() const;

    void SetMenuTitle(Ref<ui::CanvasScreenIdSO> screen, bool active);
    std::string GetMenuTitle(const Ref<ui::CanvasScreenIdSO>& screen) const;
    void SetMenuTitleOverride(Ref<ui::CanvasScreenIdSO> screen, std::string title);

    // What a button of this name is reported as: "gem_add", "store" ...; empty for others.
    static std::string_view GetTapTarget(std::string_view buttonName);

private:
    void WhenStarted();
    engine::Routine PlayAnimation();
    void ReportTap(std::string_view target) const;
    void RebuildLayout();

    int _playerCash = 0;
    int _playerGems = 0;
    bool _isOpen = false;
    std::optional<TopBarMenuAnimationInput> _topBarMenuAnimationInput;
    engine::RoutineRef _animationCoroutine;
    std::map<engine::ObjectId, std::string> _menuTitleOverrides; // by screen id
    Ref<ui::CanvasScreenIdSO> _menuTitleScreen;
};

} // namespace career
