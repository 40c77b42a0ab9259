// Pages for rewards, chests, and the screens around a ride.

#include "engine/core/Format.h"
#include "engine/scene/Routine.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/rewards/CreditReward.h"
#include "game/career/rewards/RandomDrops.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/ChestRewardScreen.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/vehicle/hud/TimerUI.h"

#include <map>

using namespace engine;
using career::ChestInfo;
using career::ChestType;
using career::ItemBuyValueData;
using gameflow::BundleSceneLoader;

namespace devtools {

namespace {

// --- Chests ---

// First one that isn't full yet, then the rest of it, then some that were bought. Each comes when the player is done
// with the last.
class ChestManagerTester : public Component {
    COMPONENT(ChestManagerTester, Component)

public:
    ChestType chestType = ChestType::Gold;
    int noOfTimes = 3;
    FIELDS(chestType, noOfTimes)

private:
    Routine WhenStarted() {
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.gems = 1000;
        co_await Show({.chest = chestType, .startFill = 0.2f, .endFill = 0.5f, .showFillPercent = true});
        for (float fill = 0.5f; noOfTimes > 0; --noOfTimes, fill = 1.0f) {
            co_await Show({.chest = chestType,
                           .startFill = fill,
                           .cards = ChestInfo::Get().TryOpen(chestType, currencyResolverTester)});
        }
    }

    static Routine Show(menus::ChestRewardScreenInput input) {
        const auto screens = ui::GetScreenController(menus::menuScreens);
        menus::ChestRewardScreen::Show(*screens, std::move(input));
        const auto isOpen = [screens] { return screens->IsScreenOpened(menus::chestScreen); };
        co_await Until(isOpen);
        co_await Until([isOpen] { return !isOpen(); });
    }
};

class ChestRewardScreenTester : public Component {
    COMPONENT(ChestRewardScreenTester, Component)

private:
    void WhenStarted() { RunCommand("older.show Chests"); }
};

// What comes out of a golden chest how often.
class RandomRewardsTester : public Component {
    COMPONENT(RandomRewardsTester, Component)

public:
    int tester = 10; // rolls
    FIELDS(tester)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Test", this, &RandomRewardsTester::Test);
        _results = &panel.AddText("");
        Test();
    }

    void Test() {
        std::map<std::string, int> dict;
        for (int i = 0; i < tester; ++i) {
            for (const ItemBuyValueData& item : ChestInfo::Get().GetChestSO(ChestType::Gold)->Roll()) {
                ++dict[Format("{0} {1}", item.buyingValue, ToText(item.itemBuyValue))];
            }
        }
        std::string report = "test results :\n";
        for (const auto& [reward, count] : dict) {
            report += Format("{0} appeared: {1}\n", reward, count);
        }
        _results->SetText(report);
    }

    Ref<Label> _results; // made at run time
};

// --- What is given flies, and levels are celebrated ---

class FlyAnimationsTester : public Component {
    COMPONENT(FlyAnimationsTester, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        _spawn = &panel.AddButton("Cash", this, [this] { Give(ItemBuyValueData::Cash(500), _spawn); });
        _spawn2 = &panel.AddButton("Gems", this, [this] { Give(ItemBuyValueData::Gems(5), _spawn2); });
        Give(ItemBuyValueData::Cash(500), _spawn);
    }

    static void Give(const ItemBuyValueData& amount, Ref<Button> from) {
        career::FlyReward(
            career::CreditReward({.amounts = {amount}, .arg = career::ResourceArg::ItemType("Test")}).cards,
            from->GetObject());
    }

    Ref<Button> _spawn; // made at run time, as the other
    Ref<Button> _spawn2;
};

class LevelUpSystemTesting : public Component {
    COMPONENT(LevelUpSystemTesting, Component)

private:
    void WhenStarted() {
        career::LevelSystemSO& levels = career::LevelSystemSO::Get();
        levels.AddExp(levels.GetCurrentLevelXP(), true, "Test");
    }
};

// --- Around a ride ---

// The first end screen, over that of today.
class TestEndScreen : public Component {
    COMPONENT(TestEndScreen, Component)

private:
    Routine WhenStarted() {
        RunCommand("ride.end");
        const auto screens = ui::GetScreenController("Ride");
        co_await Until([screens] { return screens->IsScreenOpened(ui::screens::rideEnd); });
        RunCommand("older.show First End Screen");
    }
};

// Comes, moves its bar to the middle, and goes.
class TestLoadingScreenManager : public Component {
    COMPONENT(TestLoadingScreenManager, Component)

private:
    Routine WhenStarted() {
        const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance();
        loader->FakeLoading(BundleSceneLoader::MinLoadingTime);
        co_await RealSeconds(BundleSceneLoader::MinLoadingTime / 2);
        loader->GiveUpFakeLoading();
    }
};

// Counts down from ten seconds.
class TimerTester : public Component {
    COMPONENT(TimerTester, Component)

private:
    void WhenStarted() {
        timerController = &GetObject().AddComponent<vehicle::TimerController>();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        Label& text = panel.AddText("");
        vehicle::TimerUI& display = text.GetObject().AddComponent<vehicle::TimerUI>();
        display._timerTextConatiner = &text.GetObject();
        display._timerText = &text;
        display._timerTextStartColor = text.GetColor();
        timerController->_timerUI = &display;
        panel.AddButton("Ten seconds more", this, [this] {
            timerController->AddTimeInSeconds(10.0f);
            timerController->SetTimerRunningStatus(true);
        });
        panel.Say([this] {
            return Format("{0}, {1:0} s since the start", timerController->IsTimerRunning() ? "It runs" : "Time is up",
                          timerController->GetElapsedSinceStart());
        });
        constexpr float distance = 2897.78f; // metres, for which a ride has ten seconds
        timerController->Init(distance);
        timerController->SetUIStatus(true);
        timerController->SetTimerRunningStatus(true);
    }

    void EachFrame() { timerController->MyUpdate(); }

    Ref<vehicle::TimerController> timerController; // made at run time
};

COMPONENT_CODE(ChestManagerTester)
COMPONENT_CODE(ChestRewardScreenTester)
COMPONENT_CODE(RandomRewardsTester)
COMPONENT_CODE(FlyAnimationsTester)
COMPONENT_CODE(LevelUpSystemTesting)
COMPONENT_CODE(TestEndScreen)
COMPONENT_CODE(TestLoadingScreenManager)
COMPONENT_CODE(TimerTester)

const TestPages pages = {
    {"chests", TestBase::Menu, "one that is half full, then three golden ones", &AddTester<ChestManagerTester>},
    {"chest shop", TestBase::Menu, "the screen of earlier versions that sells them",
     &AddTester<ChestRewardScreenTester>},
    {"random rewards", TestBase::Menu, "what comes out of ten chests", &AddTester<RandomRewardsTester>},
    {"flying coins", TestBase::Menu, "cash and gems fly to the top bar", &AddTester<FlyAnimationsTester>},
    {"level up", TestBase::Menu, "the next level is reached", &AddTester<LevelUpSystemTesting>},
    {"first end screen", TestBase::Ride, "that of earlier versions", &AddTester<TestEndScreen>},
    {"loading screen", TestBase::Menu, "comes and goes", &AddTester<TestLoadingScreenManager>},
    {"ride timer", TestBase::Menu, "the last ten seconds of a countdown", &AddTester<TimerTester>},
};

} // namespace

} // namespace devtools
