#pragma once
// PlayerParameterUI: how the driver is, on the HUD below the map: a bar for each need, which a press on his picture
// folds away. When he has nothing left of one, it offers something against that.

#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/vehicle/hud/BusStatsFillBar.h"

#include <vector>

namespace services {
class WatchAdButtonArray;
}

namespace facilities {

struct PlayerParameterUIData {
    PlayerParameterType playerParameterType = PlayerParameterType::Hungry;
    engine::Ref<vehicle::BusStatsFillBar> fillBar;
    engine::Ref<engine::Label> _percentage; // beside it
    RECORD(PlayerParameterUIData, playerParameterType, fillBar, _percentage)
};

class PlayerParameterUI : public engine::Component {
    COMPONENT(PlayerParameterUI, Component)

public:
    static constexpr int executionOrder = -10; // before the folded offer, which answers the same key

    // On what the driver sees while he drives. For a scene that is being built; the needs come with it.
    static PlayerParameter& Add(engine::SceneObject& screen);

    void UpdateFillBar(PlayerParameterType type, float fill);
    void ToggleNotification(bool isShown); // the mark on his picture
    void OpenPlayerPopUp(PlayerParameterType type);
    void ClosePlayerPopUp();
    bool IsPopUpOpen() const { return _isPlayerParameterPopUpOpen; }
    // As long as he is asked something else, which answers the same keys.
    void SetHeldBack(bool isHeldBack);

    engine::Event<PlayerParameterType, float /*amount*/, bool /*shouldReduceCash*/> OnFillPlayerParameter;
    engine::Event<> OnGetToNearestRestStop; // he has pressed his bars

    // --- What it is built of ---

    engine::Ref<engine::Button> _playerParameterButton;
    engine::Ref<engine::Image> _playerIcon; // his picture on it
    engine::Ref<engine::Image> _alertIcon;
    engine::Ref<engine::CanvasGroup> _playerParameterCanvas;
    std::vector<PlayerParameterUIData> playerParameterUIDatas;
    engine::Ref<engine::CanvasGroup> _playerPopUpCanvas;
    engine::Ref<engine::Image> _needImage;
    engine::Ref<engine::Label> _descriptionText;
    engine::Ref<services::WatchAdButtonArray> _watchAdButtonArray;
    engine::Ref<engine::Button> _fillWithCashButton;
    FIELDS(_playerParameterButton, _playerIcon, _alertIcon, _playerParameterCanvas, playerParameterUIDatas,
           _playerPopUpCanvas, _needImage, _descriptionText, _watchAdButtonArray, _fillWithCashButton)

    // For its buttons.
    void OpenPlayerParameter(); // or folds it away
    void FillPlayerParameter() { Answer(1.0f, true); }
    void FillPlayerParameterWithAd() { Answer(1.0f, false); }
    void CloseButtonClicked() { Answer(0.05f, false); } // he pulls himself together for a moment

private:
    void EachFrame();
    void WhenStarted() { UpdatePlayerIcon(); }
    void UpdatePlayerIcon();
    void ShowPopUp(bool isShown);
    void Answer(float amount, bool shouldReduceCash);

    bool _isOpen = true;
    bool _isPlayerParameterPopUpOpen = false;
    ui::FirstLook _popUpLook;
    bool _isHeldBack = false;
    PlayerParameterType _playerParameterType = PlayerParameterType::Hungry; // of the pop-up
};

} // namespace facilities
