#include "game/menus/older/OlderScreens.h"

#include "engine/core/Console.h"
#include "engine/core/Text.h"
#include "game/career/permits/StatePermitMenuController.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/older/TruckBuilderMenu.h"
#include "game/ui/screens/ScreenNames.h"

#include <algorithm>
#include <stdexcept>

namespace menus {

// As {ScreenName{"First Skill Tree"}, &SkillTreeUI::Build}. The name is what "older.show" takes.
static const std::vector<ui::ScreenRow> olderScreens = {
    {ui::ScreenName{"Builder"}, &TruckBuilderMenu::Build},
    {ui::screens::permits, &career::StatePermitMenuController::Build}, // the map sells them now
};

static std::string ListNames() {
    std::string names;
    for (const ui::ScreenRow& row : olderScreens) {
        names += (names.empty() ? "" : ", ") + std::string(row.screen.text);
    }
    return names.empty() ? "There are no older screens yet." : "Older screens: " + names;
}

static std::string ShowOlderScreen(const std::vector<std::string>& arguments) {
    if (arguments.empty()) {
        return ListNames();
    }
    const std::string name = engine::Join(arguments, " ");
    if (std::ranges::none_of(olderScreens, [&](const ui::ScreenRow& row) { return row.screen.text == name; })) {
        throw std::invalid_argument("older.show needs the name of one of them. " + ListNames());
    }
    ui::OpenScreenWhenReady(menuScreens, name);
    return "";
}

void RegisterOlderScreens() {
    ui::AddScreens(menuScreens, olderScreens);
    engine::Console::Add("older.show", "NAME: opens a screen of an earlier version; lists them without a name",
                         &ShowOlderScreen);
}

} // namespace menus
