#pragma once
// HeadQuatersLevelUpController: the levels of the company's head office on a paper: what each opens, what it costs and
// whom it waits for, and the button that builds the next one.
//
//   HeadQuatersLevelUpController& levels = HeadQuatersLevelUpController::Add(paper);
//   levels.Initialize(*GetScreenController());
//   levels.Open(); // whenever it may have changed

#include "engine/ui/Button.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"

#include <functional>

namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

class HeadQuatersLevelUpController : public engine::Component {
    COMPONENT(HeadQuatersLevelUpController, Component)

public:
    static HeadQuatersLevelUpController& Add(engine::SceneObject& paper);

    void Initialize(ui::CanvasScreenControllerSO& screens);
    void Open();

    engine::Ref<engine::SceneObject> _levels;
    engine::Ref<engine::Button> _upgradeButton;
    FIELDS(_levels, _upgradeButton)

    // Made at run time.
    std::function<void()> OnReqLevel; // leads to where the player gains levels
    engine::Event<> OnUpgraded;       // the record has the new level

private:
    struct Slots {
        int buses = 0;
        int drivers = 0;
    };

    void AddLevel(const company::HeadQuartersLevelUpItem& item, Slots before);
    void OnUpgradeButtonListener(const company::HeadQuartersLevelUpItem& item);
    void Upgrade(const company::HeadQuartersLevelUpItem& item);

    engine::Ref<ui::CanvasScreenControllerSO> _screens;
};

} // namespace menus
