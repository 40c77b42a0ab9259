/*
 * Pairs the name of each older screen with the function that builds it, and opens them through the
 * console command "older.show". RegisterOlderScreens gives the table to the menu's screens and the
 * one end screen row to the ride's, then adds the command. ShowOlderScreen splits off a state,
 * joins the remaining words to a name and checks it; the end screen then opens over an ended ride,
 * the others go through ShowInMenu, which waits for the menu. The same table feeds the
 * registration, the check and the list of names, so a screen of the menu needs just one row here.
 */
#include "game/older/screens/OlderScreens.h"

#include "engine/core/Console.h"
#include "engine/core/Text.h"
#include "engine/scene/Routine.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/menus/MenuScreens.h"
#include "game/older/screens/career/ChestShop.h"
#include "game/older/screens/career/EndScreenController.h"
#include "game/older/screens/career/InGameSettingsMenu.h"
#include "game/older/screens/career/MapViewGuideController.h"
#include "game/older/screens/career/NewLoadingScreen.h"
#include "game/older/screens/career/SkillTreeNextLevelItemsDisplay.h"
#include "game/older/screens/company/BranchOfficeMenu.h"
#include "game/older/screens/company/HeadQuarterSelectionMenu.h"
#include "game/older/screens/company/JobBoardGenerators.h"
#include "game/older/screens/company/JobSelectionScreen.h"
#include "game/older/screens/company/StatePermitMenuController.h"
#include "game/older/screens/company/TruckSelectionTab.h"
#include "game/older/screens/garage/CosmeticsGallery.h"
#include "game/older/screens/garage/CustomizationScreenController.h"
#include "game/older/screens/garage/NameCustomizer.h"
#include "game/older/screens/garage/ShowroomManager.h"
#include "game/older/screens/garage/TruckBuilderMenu.h"
#include "game/older/screens/radio/RadioPlayerUI.h"
#include "game/older/screens/rewards/RewardAnimation.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenNames.h"

#include <algorithm>
#include <stdexcept>

using menus::menuScreens;

namespace older {

// Lies over the home screen, and points at its buttons.
static constexpr ui::ScreenName guide{"Guide"};

// The name is what "older.show" takes.
static const std::vector<ui::ScreenRow> olderScreens = {
    {ui::ScreenName{"Builder"}, &OlderPage::Build<TruckBuilderMenu>},
    {ui::ScreenName{"First Customization"}, &OlderPage::Build<CustomizationScreenController>},
    {ui::ScreenName{"First Showroom"}, &OlderPage::Build<ShowroomManager>},
    {ui::ScreenName{"Lettering"}, &OlderPage::Build<NameCustomizer>},
    {ui::ScreenName{"Parts"}, &OlderPage::Build<CosmeticsGallery>},
    {ui::ScreenName{"Branch Offices"}, &OlderPage::Build<BranchOfficeMenu>},
    {ui::ScreenName{"Headquarters City"}, &OlderPage::Build<HeadQuarterSelectionMenu>},
    {ui::ScreenName{"Job Boards"}, &OlderPage::Build<JobBoardGenerators>},
    {ui::ScreenName{"Kinds of Work"}, &OlderPage::Build<JobSelectionScreen>},
    {ui::ScreenName{"Buses and Runs"}, &OlderPage::Build<TruckSelectionTab>},
    {ui::ScreenName{"First Skill Tree"}, &OlderPage::Build<SkillTreeNextLevelItemsDisplay>},
    {ui::ScreenName{"Chests"}, &OlderPage::Build<ChestShop>},
    {ui::ScreenName{"First Settings"}, &OlderPage::Build<InGameSettingsMenu>},
    {guide, &MapViewGuideController::Build},
    {ui::ScreenName{"Loading Pictures"}, &NewLoadingScreen::Build},
    {ui::ScreenName{"Reward Reveal"}, &RewardAnimation::Build},
    {ui::ScreenName{"First Radio"}, &OlderPage::Build<RadioPlayerUI>},
    {ui::ScreenName{"Reward Claim"}, &ClaimAnimationController::Build},
    {ui::screens::permits, &StatePermitMenuController::Build}, // the map sells them now
};

// Where a ride has ended; the others are screens of the menu.
static const ui::ScreenRow endScreen{ui::ScreenName{"First End Screen"}, &OlderPage::Build<EndScreenController>};
// The end screen is registered and opened under this one name, so both uses must go on sharing it.
static constexpr const char* rideScreens = "Ride";

// The end screen has its row outside the table, so it is added to the names by hand here.
static std::string ListNames() {
    return "Older screens: " + engine::Join(GetOlderScreens(), ", ") + ", " + std::string(endScreen.screen.text);
}

// Once the menu is there, as it may still be loading.
static engine::Task<> ShowInMenu(std::string name, ui::ScreenData data) {
    // Both parameters are taken by value, because this task goes on after the command that started
    // it has returned.
    const auto screens = ui::GetScreenController(menuScreens);
    // The menu counts as there once at least one screen is open in it.
    co_await engine::Until([screens] { return !screens->GetOpenScreens().empty(); });
    if (name == guide.text) {
        // The guide is opened beside what is already open, as its tour looks for buttons by the
        // words shown on them. The data isn't passed on to it.
        screens->UpdateScreen(guide, ui::ScreenParameter::OpenAndFocus());
    } else {
        ui::OpenScreenWhenReady(menuScreens, name, std::move(data));
    }
}

// The permits begin with this state, if one is named behind them.
static ui::ScreenData TakeState(std::vector<std::string>& arguments) {
    // Just two words with the permits' name in front carry a state, as in "Permits Kerala".
    // Otherwise the arguments stay untouched, and all of them together count as the name of a
    // screen.
    if (arguments.size() != 2 || arguments.front() != ui::screens::permits.text) {
        return {};
    }
    const auto state = engine::FromText<world::StateID>(arguments.back());
    if (!state) {
        throw std::invalid_argument("There is no state \"" + arguments.back() + "\".");
    }
    // Takes the state off, so that the caller joins only the name of the screen.
    arguments.pop_back();
    return *state;
}

// Answers with the list when no name is given and with an empty text once a screen is on its way.
// A wrong name, a wrong state or a missing ride end throws std::invalid_argument with the words to
// show.
static std::string ShowOlderScreen(std::vector<std::string> arguments) {
    if (arguments.empty()) {
        return ListNames();
    }
    // This has to come before the words are joined, or "Permits Kerala" would be looked up as the
    // name of a screen.
    ui::ScreenData state = TakeState(arguments);
    // A name of several words arrives in pieces: "First", "Skill" and "Tree" become "First Skill
    // Tree".
    const std::string name = engine::Join(arguments, " ");
    if (name == endScreen.screen.text) {
        // The end screen reads its numbers from the ride's objects in the scene, so today's end
        // screen must already be open.
        if (!ui::GetScreenController(rideScreens)->IsScreenOpened(ui::screens::rideEnd)) {
            throw std::invalid_argument("The end screen opens where a ride has ended: \"ride.end\" shows how.");
        }
        ui::OpenScreenWhenReady(rideScreens, name);
        return "";
    }
    // Checked before the task starts, so that a mistyped name is answered at once and not after
    // the wait for the menu.
    if (std::ranges::none_of(olderScreens, [&](const ui::ScreenRow& row) { return row.screen.text == name; })) {
        throw std::invalid_argument("needs the name of one of them. " + ListNames());
    }
    // Started without waiting for it: the command returns while the menu may still be loading.
    ShowInMenu(name, std::move(state));
    return "";
}

// Names in the order of the table, without the end screen, which doesn't open in the menu.
std::vector<std::string> GetOlderScreens() {
    std::vector<std::string> names;
    std::ranges::transform(olderScreens, std::back_inserter(names),
                           [](const ui::ScreenRow& row) { return std::string(row.screen.text); });
    return names;
}

void RegisterOlderScreens() {
    // Each row must be added to the controller that ShowOlderScreen later opens it in: the table
    // to the menu, the end screen to the ride.
    ui::AddScreens(menuScreens, olderScreens);
    ui::AddScreens(rideScreens, {endScreen});
    engine::Console::Add("older.show",
                         "NAME: opens a screen of an earlier version, as \"older.show Permits Kerala\"; lists them "
                         "without a name",
                         &ShowOlderScreen);
}

} // namespace older
