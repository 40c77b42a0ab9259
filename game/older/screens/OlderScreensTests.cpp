// Pages for the older ways to a permit, a bus and the first steps.

#include "engine/scene/Routine.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/menus/MenuScreens.h"
#include "game/older/screens/company/StatePermitMenuController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"

using namespace engine;
using namespace devtools;

namespace older {

namespace {

// Paid from a wallet of its own.
class StatePermitMenuTester : public Component {
    COMPONENT(StatePermitMenuTester, Component)

public:
    // Becomes the wallet's gameLevel before the wallet is given to the player.
    int PlayerLevel = 6;
    FIELDS(PlayerLevel)

private:
    // Opens the permits, waits until the screen exists and then lets it work with this tester's
    // wallet.
    Routine WhenStarted() {
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.gameLevel = PlayerLevel;
        currencyResolverTester.GiveToPlayer();
        // Set after the wallet has been given out, so that the million is the amount that stands.
        currencyResolverTester.cash = 1'000'000;
        // Looks the screen up anew at each call, since it isn't there yet when the opening is
        // asked for; until then the result is null.
        const auto find = [] {
            return ui::GetScreenController(menus::menuScreens)
                ->TryGetScreen<StatePermitMenuController>(ui::screens::permits);
        };
        OpenMenuScreen(ui::screens::permits);
        co_await Until([find] { return find() != nullptr; });
        // Comes after the wait, because there is no screen to initialize before it.
        find()->Initialize(currencyResolverTester);
    }
};

// Goes through the console command, so the page also tries the name's row in the table and the
// wait for the menu.
class TruckBuilderTester : public Component {
    COMPONENT(TruckBuilderTester, Component)

private:
    void WhenStarted() { RunCommand("older.show Builder"); }
};

// Needs no more than the command, as the guide starts its tour by itself when it opens.
class OnBoardingTester : public Component {
    COMPONENT(OnBoardingTester, Component)

private:
    void WhenStarted() { RunCommand("older.show Guide"); }
};

COMPONENT_CODE(StatePermitMenuTester)
COMPONENT_CODE(TruckBuilderTester)
COMPONENT_CODE(OnBoardingTester)

const TestPages pages = {
    {"state permits", TestBase::Menu, "with a million that isn't the player's", &AddTester<StatePermitMenuTester>},
    {"bus builder", TestBase::Menu, "a bus that is put together", &AddTester<TruckBuilderTester>},
    {"menu guide", TestBase::Menu, "leads a newcomer through the menu", &AddTester<OnBoardingTester>},
};

} // namespace

} // namespace older
