// Pages that change the player's record at once, and that begin and end rides.

#include "engine/core/Format.h"
#include "game/career/rewards/CreditReward.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/ui/Theme.h"
#include "game/world/routes/CuratedTerrainGeneration.h"

using namespace engine;
using career::ItemBuyValueData;
using career::PlayerData;

namespace devtools {

namespace {

// Shared by the pages that change money. The function given to Say holds nothing of the page and
// asks for the record anew each time, so it shows the present amounts.
void ShowBalances(TesterPanel& panel) {
    panel.Say([] {
        const auto player = PlayerData::Instance();
        return Format("{0} cash, {1} gems, level {2}", player->cash, player->gems, player->gameLevel);
    });
}

class PlayerRecordTester : public Component {
    COMPONENT(PlayerRecordTester, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Add cash, gems and XP", this, &PlayerRecordTester::AddPlayerCash);
        panel.AddButton("Clear cash", this, &PlayerRecordTester::ClearPlayerCash);
        ShowBalances(panel);
    }

    // Goes through CreditReward as a real reward does, with experience, so a press may also bring
    // a new level and, as asked for here, its screen.
    void AddPlayerCash() {
        career::CreditReward({.amounts = {ItemBuyValueData::Cash(100), ItemBuyValueData::Gems(10)},
                              .experience = 100,
                              .arg = career::ResourceArg::ItemType("Test"),
                              .openLevelupScreen = true});
        // Stands after the credit, so that the bar is drawn from the new amounts.
        gameflow::MainMenuController::GetInstance()->UpdateTopBar(true);
    }

    // Writes 0 straight into the record, past the reward code, then saves it and has the bar
    // redrawn. Gems, level and experience stay as they are.
    void ClearPlayerCash() {
        PlayerData::Instance()->cash = 0;
        PlayerData::Save();
        gameflow::MainMenuController::GetInstance()->UpdateTopBar(false);
    }
};

// Over one of the routes that were made by hand.
class CuratedRideTester : public Component {
    COMPONENT(CuratedRideTester, Component)

private:
    // The names are listed in the order of GetRoutes, without leaving any out, so the dropdown's
    // value is also the index of the route.
    void WhenStarted() {
        std::vector<std::string> names;
        for (const auto& route : GetRoutes()) {
            names.push_back(route->GetName());
        }
        TesterPanel& panel = TesterPanel::Add(GetObject());
        _dropDown = &ui::AddDropdown(panel.GetColumn(), names);
        panel.AddButton("Play", this, &CuratedRideTester::PlayButtonListener);
    }

    // Both the names and the press read this same list. It is handed out by reference and belongs
    // to the loaded asset, so nobody here may change or keep it.
    static const std::vector<Ref<world::CuratedTerrainGenerationSO>>& GetRoutes() {
        return world::CuratedTerrainGenerationInfo::Load()->curatedTerrainGenerationSOs;
    }

    void PlayButtonListener() {
        // An index outside the list ends in std::out_of_range and not in a stray read. That holds
        // for an empty list, and for -1 too, which becomes a huge number by the cast.
        const auto& route = GetRoutes().at(static_cast<std::size_t>(_dropDown->GetValue()));
        // The command wants the route's own indexData, which needn't be its place in the dropdown.
        RunCommand(Format("ride.curated {0}", route->indexData));
    }

    Ref<Dropdown> _dropDown; // made at run time
};

class EndGameButton : public Component {
    COMPONENT(EndGameButton, Component)

private:
    void WhenStarted() {
        TesterPanel::Add(GetObject()).AddButton("End the ride", this, &EndGameButton::EndGameButtonListener);
    }

    // The ride is fetched at the press, so it is the one that is running then. A game manager and
    // its bus system must exist by that time.
    void EndGameButtonListener() {
        const Ref<gameflow::GameManager> ride = gameflow::GameManager::GetInstance();
        // Without a bus on the road the end screen isn't opened; the press only leaves an error in
        // the log.
        if (!ride->bus->TruckTransform) {
            return foundation::GameDebug::LogError("[EndGameButton/EndGameButtonListener]: References not set!");
        }
        ride->end->OpenEndScreen();
    }
};

// A player for whom a state is open, with all its offices, and money no question.
class StatePurchaseTester : public Component {
    COMPONENT(StatePurchaseTester, Component)

public:
    bool unlockStates = true; // else he only gets the money
    FIELDS(unlockStates)

private:
    // State and money come first and the screen last, so that it opens on a record that is
    // complete.
    void WhenStarted() {
        if (unlockStates) {
            // Names one state; the job board's page calls the same function without a state.
            OpenCities(world::StateID::Tamil_Nadu);
        }
        // Gives neither experience nor a wish for the level screen, so both keep their defaults.
        // The credit is made each time the page starts, not once per player.
        career::CreditReward({.amounts = {ItemBuyValueData::Cash(10'000'000), ItemBuyValueData::Gems(100'000)},
                              .arg = career::ResourceArg::ItemType("Test")});
        gameflow::MainMenuController::GetInstance()->UpdateTopBar(true);
        ShowBalances(TesterPanel::Add(GetObject()));
        OpenMenuScreen(ui::screens::cities);
    }
};

COMPONENT_CODE(PlayerRecordTester)
COMPONENT_CODE(CuratedRideTester)
COMPONENT_CODE(EndGameButton)
COMPONENT_CODE(StatePurchaseTester)

const TestPages pages = {
    {"player record", TestBase::Menu, "cash, gems and experience at a press", &AddTester<PlayerRecordTester>},
    {"curated ride", TestBase::Menu, "over a route that was made by hand", &AddTester<CuratedRideTester>},
    {"end of the ride", TestBase::Ride, "ends it wherever the bus is", &AddTester<EndGameButton>},
    {"state purchase", TestBase::Menu, "a state that is open, and millions", &AddTester<StatePurchaseTester>},
};

} // namespace

} // namespace devtools
