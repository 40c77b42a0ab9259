#include "game/career/CareerScreens.h"

#include "engine/scene/Scene.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsController.h"
#include "game/career/topbar/TopBar.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"

using namespace engine;
using namespace ui;

namespace career {

// Opens the first screen, and shows what the player has.
class CareerStart : public Component {
    COMPONENT(CareerStart, Component)

private:
    void WhenStarted() {
        GetScreenController("Career")->UpdateScreen(screens::statistics);
        TopBarMenu& bar = *Scenes::FindFirst<TopBarMenu>();
        bar.WritePlayerCash(PlayerData::Instance()->cash);
        bar.WritePlayerGems(PlayerData::Instance()->gems);
    }
};

COMPONENT_CODE(CareerStart)

static void BuildScene(Scene& scene) {
    SceneObject& interface = scene.AddObject("Interface");
    interface.AddComponent<Canvas>();
    AddScreenHolders(interface, "Career");
    interface.AddComponent<CareerStart>();
    AddTopBar(scene, GetScreenController("Career"));
}

void RegisterCareerScene() {
    RegisterScreens(
        {.name = "Career",
         .defaultScreen = screens::statistics,
         .popUp = screens::popUp,
         .screens = {{screens::statistics, &PlayerStatsController::Build}, {screens::popUp, &PopUpController::Build}}});
    Scenes::Register({.buildIndex = 89, .name = "career", .build = BuildScene});
}

} // namespace career
