/*
 * Sets up the demo: the yard with a bus, a canvas for the screens, and the top bar, ride messages
 * and flying amounts. RegisterDemo makes the table of screens and the scene known, BuildDemo puts
 * the parts together, and DemoStart opens the home screen and listens for the back key. They share
 * one screen controller, which is found by the table's name.
 */
#include "game/devtools/demo/DemoScene.h"

#include "engine/input/Input.h"
#include "game/career/topbar/TopBar.h"
#include "game/devtools/demo/DemoRewards.h"
#include "game/devtools/demo/DemoScreens.h"
#include "game/ui/buttons/CanvasScreenIDToggler.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/yard/CompanyYard.h"

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

// Ties a screen's name to the function that builds it. A screen that the demo is to open needs a
// row here.
const ScreenTable demoScreens = {.name = "Demo",
                                 .defaultScreen = screens::home,
                                 .popUp = screens::popUp,
                                 .screens = {{screens::home, &DemoHome::Build, ScreenRow::never},
                                             {screens::jobs, &DemoJobs::Build},
                                             {screens::settings, &DemoSettings::Build},
                                             {screens::demoFeatures, &DemoFeatures::Build},
                                             {screens::rewards, &RewardCollectionCanvas::Build},
                                             {screens::popUp, &PopUpController::Build}}};

// Opens the first screen, and goes back with the back key.
class DemoStart : public Component {
    COMPONENT(DemoStart, Component)

private:
    void WhenStarted() {
        // Looks for the top bar, which BuildDemo adds after this component. That is why the wallet
        // is filled at the start and not during the building.
        OpenWallet();
        GetScreenController(demoScreens.name)->UpdateScreen(screens::home);
    }

    void EachFrame() {
        if (!Input::WasKeyReleased(Key::Escape)) {
            return;
        }
        CanvasScreenControllerSO& controller = *GetScreenController(demoScreens.name);
        // The pop-up comes first, since it lies over another screen that should stay. Its own
        // close button is clicked, so that its close action runs too: after the "Pause" feature
        // that is what sets the time going again. On the home screen without a pop-up the key does
        // nothing.
        if (controller.IsScreenOpened(screens::popUp)) {
            controller.TryGetScreen<PopUpController>(screens::popUp)->_closeButton->Click();
        } else if (!controller.IsAtDefaultScreen()) {
            controller.GoBack();
        }
    }
};

COMPONENT_CODE(DemoStart)

void BuildDemo(Scene& scene) {
    world::AddBus(world::BuildCompanyYard(scene), "Bus");
    SceneObject& interface = scene.AddObject("Interface");
    interface.AddComponent<Canvas>();
    AddScreenHolders(interface, demoScreens.name);
    interface.AddComponent<DemoStart>();
    const Ref<CanvasScreenControllerSO> controller = GetScreenController(demoScreens.name);
    career::AddTopBar(scene, controller);
    // The messages are seen with the home screen and with the features, whose rows send them; the
    // other screens aren't in this list.
    ShowWithScreens(AddRideMessages(scene, insideTopBar).AddComponent<CanvasGroup>(), controller,
                    {screens::home, screens::demoFeatures});
    AddFlyAnimations(scene);
}

} // namespace

void RegisterDemo() {
    // The screens are registered before the scene, because BuildDemo asks for their controller by
    // name.
    RegisterScreens(demoScreens);
    Scenes::Register({.buildIndex = 92, .name = "demo", .build = BuildDemo});
}

} // namespace devtools
