// Pages for the company's own screens and the job board.

#include "engine/core/Format.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/jobs/NewJobMenu.h"

using namespace engine;
using jobs::JobSaveData;

namespace devtools {

namespace {

// With 100 cash and a bus that he hadn't before.
class CompanyMenuNewTester : public Component {
    COMPONENT(CompanyMenuNewTester, Component)

private:
    // The wallet is left at its defaults: 100 cash, 1 gem, 2 keys, and a level of 0 that is
    // written as 1. All this is in the record before the screen opens.
    void WhenStarted() {
        GiveBus();
        GetObject().AddComponent<CurrencyResolverTester>().GiveToPlayer();
        OpenMenuScreen(ui::screens::headquarters);
    }
};

class TruckTabTester : public Component {
    COMPONENT(TruckTabTester, Component)

public:
    // Written into the player's record before the screen opens; the other amounts are the wallet's
    // defaults.
    int level = 3;
    FIELDS(level)

private:
    void WhenStarted() {
        GiveBus();
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.gameLevel = level;
        currencyResolverTester.GiveToPlayer();
        OpenMenuScreen(ui::screens::company);
    }
};

class JobMenuTester : public Component {
    COMPONENT(JobMenuTester, Component)

public:
    // When off, the cities stay as the player's record has them, and the board opens on those.
    bool allBranchOfficesAreBought = true;
    FIELDS(allBranchOfficesAreBought)

private:
    // Offices and bus are given before the board is shown, as the last step, so that it opens for
    // the company as it then stands.
    void WhenStarted() {
        if (allBranchOfficesAreBought) {
            OpenCities();
        }
        GiveBus();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("ResetTimerForJobs", this, &JobMenuTester::ResetTimerForJobs);
        panel.AddButton("DeleteThreeJobs", this, &JobMenuTester::DeleteThreeJobs);
        panel.Say([] { return Format("Contracts: {0}", JobSaveData::Instance()->jobLevelDatas.size()); });
        ShowBoard();
    }

    // Used at the start and again after jobs were deleted, when the open board has to be shown
    // anew from the changed list.
    static void ShowBoard() { OpenMenuScreen(ui::screens::jobs, menus::NewJobMenu::contractsTab); }

    // They have been there since now.
    void ResetTimerForJobs() {
        // Only the time is changed and saved. The jobs stay, and the board isn't opened again.
        JobSaveData::Instance()->refreshTime = WallClock::GetNow();
        JobSaveData::Save();
    }

    // The last ones that can be taken.
    void DeleteThreeJobs() {
        // A reference, so that erasing changes the record itself and not a copy.
        auto& board = JobSaveData::Instance()->jobLevelDatas;
        int left = 3;
        // Runs from the back, so an erase moves only entries that were already looked at. The test
        // compares before it counts down: 5 jobs give 4 to 0, and an empty board ends at once
        // without the unsigned index running below 0.
        for (std::size_t i = board.size(); i-- > 0 && left > 0;) {
            // Jobs in other states are passed over and don't count towards the three. If only 2
            // can be taken, both go and the loop ends at the front.
            if (board[i].jobState == jobs::JobState::Unlocked) {
                board.erase(board.begin() + static_cast<std::ptrdiff_t>(i));
                --left;
            }
        }
        // Saved once, after the loop, and before the board is shown again.
        JobSaveData::Save();
        ShowBoard();
    }
};

COMPONENT_CODE(CompanyMenuNewTester)
COMPONENT_CODE(TruckTabTester)
COMPONENT_CODE(JobMenuTester)

const TestPages pages = {
    {"company menu", TestBase::Menu, "the head office, with little cash", &AddTester<CompanyMenuNewTester>},
    {"company buses", TestBase::Menu, "the company's buses and slots, at level 3", &AddTester<TruckTabTester>},
    {"job menu", TestBase::Menu, "the job board of a company that is everywhere", &AddTester<JobMenuTester>},
};

} // namespace

} // namespace devtools
