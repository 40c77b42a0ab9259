#pragma once
// CompanyMenuNew: the company's own page: its head office in the yard, which grows with each level, the levels beside
// it, and below it the ways to its buses, drivers, cities and figures.
//
//   UpdateScreen(screens::headquarters, ScreenParameter::OpenExclusive());

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/menus/company/HeadQuatersLevelUpController.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class CompanyMenuNew : public ui::CanvasScreen {
    COMPONENT(CompanyMenuNew, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::CanvasGroup> _tabCanvas;
    std::vector<engine::Ref<engine::Button>> _tabs;
    engine::Ref<HeadQuatersLevelUpController> _levels;
    FIELDS(_tabCanvas, _tabs, _levels)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void UpdateBG();
    void OpenMasterLevel();
};

} // namespace menus
