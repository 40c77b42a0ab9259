#pragma once
// PickerWheelController: the screen of the prize wheel: one free spin each day, and five for watching something.

#include "engine/ui/Controls.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/menus/career/PickerWheel.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/screens/CanvasScreen.h"

#include <optional>

namespace menus {

class PickerWheelController : public ui::CanvasScreen {
    COMPONENT(PickerWheelController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<PickerWheel> _pickerWheel;
    engine::Ref<engine::Button> _freeSpinButton;
    engine::Ref<services::WatchAdButtonArray> _SpinButton; // plays an advertisement
    engine::Ref<engine::Label> _timerText;
    std::vector<engine::Ref<engine::Image>> OnNotification; // one for each spin of the day
    engine::Ref<engine::Label> hint;
    engine::Ref<engine::Label> prize;
    engine::Ref<engine::Button> wayOut;
    FIELDS(_pickerWheel, _freeSpinButton, _SpinButton, _timerText, OnNotification, hint, prize, wayOut)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void EachFrame();
    void UpdateUI();
    void SpinWheelMenu();
    void EndSpin();

    std::optional<career::PrizeWheel::Prize> _won; // until the wheel has shown it
};

} // namespace menus
