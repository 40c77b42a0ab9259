#pragma once
// HomeScreen: the menu's first screen, over the company's yard: the company with its level, what it has done so far,
// and the ways to everything else.

#include "engine/ui/Controls.h"
#include "game/ui/ride/Amounts.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class HomeScreen : public ui::CanvasScreen {
    COMPONENT(HomeScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Label> companyName;
    engine::Ref<engine::Label> level;
    engine::Ref<engine::Image> experience;
    engine::Ref<engine::Label> busName;
    engine::Ref<engine::Label> busDetails;
    engine::Ref<ui::ConditionBar> fuel;
    engine::Ref<ui::ConditionBar> condition;
    engine::Ref<engine::Button> garage;
    engine::Ref<engine::Button> leftRide; // while there is one to go on with
    FIELDS(companyName, level, experience, busName, busDetails, fuel, condition, garage, leftRide)

    void OpenDailyRewards();
    void OpenWheel();
    void OpenStore();

protected:
    void OnOpenStart() override;
    void OnOpenCompleted() override;

private:
    void ShowBus();
    void OpenJobs();
    engine::Routine ReopenJobs();
    void GoOnWithRide();
    void OpenShowroom();
    void OpenGarage();
    void OpenSettings();
    void OpenStatistics();
};

} // namespace menus
