// Money flies to its counters, rewards are celebrated and collected, and the top bar shows what the player has.

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "game/career/player/PlayerData.h"
#include "game/career/topbar/DisplayCurrencyValue.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/ui/Player.h"

#include <set>

using namespace player;
using namespace ui;
using career::DisplayCurrencyValue;
using career::ItemBuyValue;
using career::PlayerData;
using career::TopBarMenu;
using career::TopBarMenuAnimationInput;

namespace {

// In the scene "demo": it has a top bar, a button that earns cash, and the reward screen.
class Rewards : public testing::Test {
protected:
    Rewards() {
        Window::SetSize(1280, 720);
        Scenes::Load("demo");
        Wait(1);
        controller = GetScreenController("Demo");
        bar = Scenes::FindFirst<TopBarMenu>();
    }

    ~Rewards() override {
        Time::SetScale(1.0f);
        World::Clear();
    }

    static void Fly(UIAnimationData request) {
        Resources::Load<FlyAnimationEventSO>("Events/Fly")->RaiseEvent(std::move(request));
    }

    static UIAnimationData MakeRequest(std::string id, int from, int to) {
        return {.id = std::move(id), .startCount = from, .endCount = to};
    }

    static int CountFlyingIcons() {
        int count = 0;
        for (const Ref<FlyAnimation>& animation : Scenes::FindAll<FlyAnimation>()) {
            for (const Ref<Image>& icon : animation->container->GetObject().GetComponentsInChildren<Image>()) {
                count += icon->GetSprite() && icon->IsEnabled() && animation->IsOpen();
            }
        }
        return count;
    }

    void Give(std::vector<RewardData> rewards) {
        controller->UpdateScreen(screens::rewards, ScreenParameter::OpenAndFocus().SetData(std::move(rewards)));
        Wait(1.5);
    }

    static RewardData Make(RewardType type, std::string name) {
        return {.rewardType = type, .rewardName = name, .rewardDescription = "You got " + name};
    }

    Ref<CanvasScreenControllerSO> controller;
    Ref<TopBarMenu> bar;
    LogRecorder log;
};

} // namespace

TEST_F(Rewards, CashFliesToTheBarWhichCountsToExactlyTheNewAmount) {
    EXPECT_TRUE(Sees("1,25,400"));
    Input::InjectTap(GetMiddle(*Find("Collect")));
    Wait(0.45);
    EXPECT_TRUE(Sees("+850"));
    EXPECT_TRUE(Sees("1,25,400")) << "nothing has arrived yet";
    EXPECT_EQ(CountFlyingIcons(), 15);
    std::set<std::string> shown;
    for (int i = 0; i < 150; ++i) {
        World::Step();
        shown.insert(bar->_playerCashText->GetText());
    }
    EXPECT_GT(shown.size(), 20u) << "it runs";
    EXPECT_EQ(*shown.begin(), "1,25,400");
    EXPECT_EQ(bar->_playerCashText->GetText(), "1,26,250");
    EXPECT_EQ(PlayerData::Instance()->cash, 126250);
    EXPECT_EQ(CountFlyingIcons(), 0);

    for (int i = 0; i < 4; ++i) { // one after the other without waiting
        Tap("Collect");
    }
    Wait(3);
    EXPECT_EQ(bar->_playerCashText->GetText(), "1,29,650");
    EXPECT_EQ(log.CountErrors(), 0);
}

// A count that runs, coins that fly and an amount that is set: the bar ends at what came last.
TEST_F(Rewards, TheNewestAmountHasTheSay) {
    const auto expect = [this](const char* amount, const char* what) {
        Wait(3);
        EXPECT_EQ(bar->_playerCashText->GetText(), amount) << what;
    };
    bar->CountCash(5000, 1.0f);
    Wait(0.3);
    bar->WritePlayerCash(700);
    expect("700", "set while it counted");

    Fly(MakeRequest("Cash", 700, 900));
    Wait(0.3);
    bar->WritePlayerCash(1000);
    expect("1,000", "set while coins flew");

    Fly(MakeRequest("Cash", 1000, 1200));
    Wait(0.3);
    bar->CountCash(3000, 0.5f);
    expect("3,000", "counted while coins flew");

    bar->CountCash(4000, 2.5f);
    Fly(MakeRequest("Cash", 4000, 4500));
    expect("4,500", "coins land while it counts");
}

TEST_F(Rewards, CoinsThatSetOutAsTheLastOnesLandAreSeen) {
    UIAnimationData first = MakeRequest("Gems", 320, 325);
    bool isNextOnItsWay = false;
    first.onComplete.Add([&] { isNextOnItsWay = true; });
    Fly(first);
    for (int i = 0; i < 300 && !isNextOnItsWay; ++i) {
        World::Step();
    }
    ASSERT_TRUE(isNextOnItsWay);
    Fly(MakeRequest("Gems", 325, 330));
    Wait(0.45);
    EXPECT_EQ(CountFlyingIcons(), 5);
    EXPECT_TRUE(Sees("+5"));
}

TEST_F(Rewards, AnAmountThatWasSpentFliesFromItsCounter) {
    int started = 0;
    int completed = 0;
    UIAnimationData first = MakeRequest("Gems", 320, 318);
    first.onStart.Add([&] { ++started; });
    first.onComplete.Add([&] { ++completed; });
    Fly(first);
    Wait(0.45);
    EXPECT_TRUE(Sees("-2"));
    EXPECT_EQ(CountFlyingIcons(), 3) << "at the least";
    Wait(2.5);
    EXPECT_EQ(bar->_playerGemsText->GetText(), "318");
    EXPECT_EQ(completed, 1);

    Fly(first);
    Wait(0.3);
    Fly(MakeRequest("Gems", 318, 300)); // takes over
    EXPECT_EQ(bar->_playerGemsText->GetText(), "318");
    Wait(3);
    EXPECT_EQ(bar->_playerGemsText->GetText(), "300");
    EXPECT_EQ(started, 2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(CountFlyingIcons(), 0);
}

TEST_F(Rewards, ACounterSlidesInWhereNoneIsOnTheScreen) {
    Fly(MakeRequest("Key", 2, 5));
    Fly(MakeRequest("Unknown", 0, 5));
    Wait(0.5);
    Fly(MakeRequest("Key", 5, 9)); // comes to the same counter
    Wait(0.5);
    EXPECT_EQ(Scenes::FindAll<FlyAnimationCollector>().size(), 1u);
    const Ref<FlyAnimationCollector> collector = Scenes::FindFirst<FlyAnimationCollector>();
    EXPECT_LT(GetMiddle(*collector->_itemCount).x, 1280.0f);
    Wait(1.2);
    EXPECT_FALSE(collector->IsClose());
    Fly(MakeRequest("Key", 9, 10)); // late, while it still counts
    Wait(0.7);
    EXPECT_EQ(collector->_itemCount->GetText(), "9");
    EXPECT_LT(GetMiddle(*collector->_itemCount).x, 1280.0f) << "it can be read";
    EXPECT_EQ(Scenes::FindAll<FlyAnimationCollector>().size(), 1u);
    Wait(2.5);
    EXPECT_EQ(collector->_itemCount->GetText(), "10");
    EXPECT_TRUE(collector->IsClose());
}

TEST_F(Rewards, AreCelebratedThenCollected) {
    RewardData cash = Make(RewardType::Cash, "500");
    cash.metaData = MakeRequest("Cash", 125400, 125900);
    Give({Make(RewardType::City, "Madurai"), cash, Make(RewardType::Bus, "City bus")});
    EXPECT_TRUE(Sees("You got Madurai"));
    Tap("Tap to continue");
    EXPECT_TRUE(Sees("You got City bus")) << "money is no surprise";
    Press(Key::LeftShift);
    Tap("Press Enter to continue");
    Wait(1);
    EXPECT_TRUE(Sees("500"));
    EXPECT_FALSE(Sees("Madurai")) << "it was celebrated";
    Tap("Collect Reward");
    Wait(3);
    EXPECT_EQ(bar->_playerCashText->GetText(), "1,25,900");
    EXPECT_EQ(controller->GetActiveScreen(), screens::home.GetId());
    EXPECT_FALSE(controller->IsScreenOpened(screens::rewards));

    // One alone isn't collected; and one list goes straight to its cards.
    Time::SetScale(0.0f); // also while the ride is held
    Give({Make(RewardType::HQ, "New office")});
    EXPECT_NEAR(GetMiddle(*Find("You got New office")).x, 640.0f, 1.0f);
    Tap("Tap to continue");
    Wait(1);
    Time::SetScale(1.0f);
    EXPECT_FALSE(controller->IsScreenOpened(screens::rewards));
    RewardData office = Make(RewardType::HQ, "New office");
    office.isCollectionScreen = true;
    Give({office});
    EXPECT_FALSE(Sees("Tap to continue"));
    Tap("Continue");
    EXPECT_FALSE(controller->IsScreenOpened(screens::rewards));
}

TEST_F(Rewards, ThatComeTogetherLeaveNothingBehind) {
    RewardData office = Make(RewardType::HQ, "New office");
    office.isCollectionScreen = true;
    Tap("Features");
    for (int i = 0; i < 2; ++i) {
        controller->UpdateScreen(screens::rewards, ScreenParameter::OpenAndFocus().SetData(std::vector{office}));
        Wait(0.1);
    }
    Wait(1);
    Tap("Continue");
    Wait(2);
    EXPECT_EQ(controller->GetActiveScreen(), ScreenName{"Features"}.GetId());
    EXPECT_FALSE(controller->IsScreenOpened(screens::rewards));

    Give({Make(RewardType::City, "Madurai")});
    EXPECT_TRUE(Sees("You got Madurai"));
    PressBack(); // without looking at it
    Give({office});
    EXPECT_FALSE(Sees("You got Madurai"));
    EXPECT_TRUE(Sees("New office"));
}

TEST_F(Rewards, TheBarCountsWhatItIsTold) {
    TopBarMenuAnimationInput input;
    input.topBarMenuAnimationInputDatas = {{ItemBuyValue::Cash, 100, 900, 2.0f}, {ItemBuyValue::Gems, 7, 7, 1.0f}};
    input.closeTopBarAfterAnimation = true;
    bar->Close(); // that nobody opened
    EXPECT_EQ(bar->canvasGroup->alpha, 0.0f);
    bar->Open();
    bar->SetAnimationData(input);
    bar->Animate();
    Wait(0.9);
    EXPECT_TRUE(bar->IsOpen());
    EXPECT_EQ(bar->_playerGemsText->GetText(), "7");
    Wait(0.3);
    EXPECT_FALSE(bar->IsOpen()) << "after the shortest";
    EXPECT_TRUE(bar->playerUpdateCashText->IsRunning());
    Wait(1);
    EXPECT_EQ(bar->_playerCashText->GetText(), "900");
    EXPECT_EQ(bar->GetPlayerCash(), 100);
    bar->Animate();
    EXPECT_TRUE(log.Contains("[TopBarMenu/Animate]:Animation Data not set!"));

    for (const auto& [name, target] : {std::pair("Btn Gem Add", "gem_add"), {"Cash Store", "store"}, {"Back", ""}}) {
        EXPECT_EQ(TopBarMenu::GetTapTarget(name), target) << name;
    }
}

TEST_F(Rewards, PricesShowARowForEachCurrency) {
    DisplayCurrencyValue& price = career::AddPrice(Scenes::FindFirst<Canvas>()->GetObject(), Color::White());
    const auto isShown = [&](ItemBuyValue currency) {
        return price.GetDisplayCurrencyValueData(currency)->singleParameterCanvas->GetObject().IsActive();
    };
    price.UpdateCurrencyValue({{300, ItemBuyValue::Cash}, {0, ItemBuyValue::Gems}, {1200, ItemBuyValue::Cash}});
    EXPECT_TRUE(Sees("1,500"));
    EXPECT_FALSE(isShown(ItemBuyValue::Gems));
    price.UpdateCurrencyValue({{0, ItemBuyValue::Cash}});
    EXPECT_FALSE(Sees("1,500"));
}

TEST_F(Rewards, BadgesOutliveARestart) {
    const auto data = Resources::Load<NotificationDataSO>("Badges/DailyReward");
    const auto isShown = [] { return Scenes::FindFirst<NotificationCardV2>()->IsOpen(); };
    const auto restart = [&] {
        World::Clear();
        StoredSettings::Reload(); // what isn't in the file is lost
        data->count = -1;
        data->hasNotification = !data->hasNotification;
        Scenes::Load("demo");
        Wait(1);
    };
    EXPECT_TRUE(isShown()) << "it is new at first";
    data->SetHasNotification(false);
    EXPECT_FALSE(isShown());
    restart();
    EXPECT_FALSE(isShown());
    data->SetCount(3);
    EXPECT_TRUE(isShown());
    EXPECT_EQ(Scenes::FindFirst<NotificationCardV2>()->countTxt->GetText(), "3");
    data->ClearData();
    EXPECT_FALSE(isShown());
}
