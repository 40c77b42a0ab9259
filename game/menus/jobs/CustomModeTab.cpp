#include "game/menus/jobs/CustomModeTab.h"

#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/jobs/custom/CustomModeMenu.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace menus {

COMPONENT_CODE(CustomModeTab)

CustomModeTab& CustomModeTab::Add(engine::SceneObject& filters) {
    return ui::AddRow(filters, 0.0f).GetObject().AddComponent<CustomModeTab>();
}

void CustomModeTab::Fill() {
    if (career::PlayerData::Instance()->gameLevel < CustomModeMenu::requiredLevel) {
        return GetBoard().ShowNotice("Insufficient Master Level", "Reach Master Level 5 for custom trips",
                                     NewJobMenu::contractsTab); // they bring experience
    }
    if (!garage::GarageSaveData::GetHomeScreenBus()) {
        return GetBoard().ShowNotice("No Bus", "Here you choose where your own bus goes. There is none in your yard.");
    }
    if (company::HeadQuartersSaveData::GetBoughtBranchOfficeCount() < 2) {
        return GetBoard().ShowNotice("No routes yet",
                                     "Here you drive between cities where you have an office. You need one more: "
                                     "contracts show you where.",
                                     NewJobMenu::contractsTab);
    }
    GetBoard()._tabSelector->ChooseSilently(NewJobMenu::contractsTab); // or the way back would end here again
    GetScreens().UpdateScreen(ui::screens::customMode, ui::ScreenParameter::OpenExclusive());
}

} // namespace menus
