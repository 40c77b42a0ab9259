#include "game/menus/jobs/JobTab.h"

#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace menus {

void JobTab::Open() {
    GetObject().SetActive(true);
    Fill();
}

void JobTab::Close() { GetObject().SetActive(false); }

NewJobMenu& JobTab::GetBoard() const { return *GetComponentInParents<NewJobMenu>(true); }

ui::CanvasScreenControllerSO& JobTab::GetScreens() const { return *GetBoard().GetScreenController(); }

} // namespace menus
