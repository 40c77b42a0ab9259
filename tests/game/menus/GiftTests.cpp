// Daily rewards, the prize wheel and the store.

#include "engine/core/DateTime.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/DesktopNotices.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/store/StoreItems.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/liveops/reminders/LocalNotificationManager.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/ChestRewardScreen.h"
#include "game/menus/career/DailyRewardsUI.h"
#include "game/menus/career/StoreScreenController.h"
#include "game/menus/home/HomeTiles.h"
#include "game/services/ads/AdController.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::DailyRewardSaveData;
using career::DayIndex;
using career::PlayerData;
using engine::DateTime;
using engine::WallClock;

namespace menus {
namespace {

class GiftTest : public MenuTest {
protected:
    GiftTest() { SetClock(1, 9); }
    ~GiftTest() override { WallClock::UseSystemClock(); }

    static void SetClock(int day, int hour) {
        WallClock::Set(DateTime::FromDate(2031, 5, day, hour, 0, 0, engine::ClockKind::Local).ToUtc());
    }
    static std::tuple<int, int, int> GetBalances() {
        const auto player = PlayerData::Instance();
        return {player->cash, player->gems, player->keys};
    }
    static void WatchAd() { Wait(services::AdController::adSeconds + 1.0f); }
};

} // namespace

TEST_F(GiftTest, OnePressClaimsAllTasksThatAreDoneAndASecondOneLeadsNowhere) {
    for (const auto& [task, amount] :
         {std::pair(career::TaskType::BuyTruck, 1), std::pair(career::TaskType::CompleteJob, 2)}) {
        career::MilestoneManager::OnTaskCompleted.Raise(task, amount);
    }
    const int cash = PlayerData::Instance()->cash;
    ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::milestones, ui::ScreenParameter::OpenExclusive());
    Wait();
    TapTwice("Claim"); // where the next task offers the way to it
    EXPECT_EQ(PlayerData::Instance()->cash, cash + 6'000);
    EXPECT_FALSE(Sees("Claim"));
    EXPECT_TRUE(Sees("Milestones"));
    EXPECT_TRUE(Sees("Go"));
}

TEST_F(GiftTest, AChestOpensOnceItIsFull) {
    const auto show = [](ChestRewardScreenInput input) {
        ChestRewardScreen::Show(*ui::GetScreenController(menuScreens), std::move(input));
        Wait(2);
    };
    const std::vector<ui::RewardData> cards{{.rewardType = ui::RewardType::Gem, .rewardName = "7"}};
    show({.startFill = 0.5f, .endFill = 0.2f, .showFillPercent = true, .cards = cards}); // the smaller one comes first
    EXPECT_FALSE(Sees("Continue")) << "it still fills";
    Wait(5);
    EXPECT_TRUE(Sees("50%"));
    EXPECT_FALSE(Sees("Gems")) << "it isn't full";
    Tap("Continue");
    show({.startFill = 1, .cards = cards});
    EXPECT_FALSE(Sees("Gems")) << "it still shakes";
    Wait(3);
    EXPECT_TRUE(Sees("Gems"));
    EXPECT_TRUE(Sees("Congratulations!"));
    Tap("Collect");
    EXPECT_TRUE(Sees("Jobs"));
}

TEST_F(GiftTest, NoJourneyBringsThemSooner) {
    const auto& items = career::StoreItemInfoSO::Get()._storeItems;
    const auto free =
        std::ranges::find(items, career::StoreProductItemEnum::WatchAds, &career::StoreItemSO::purchaseItemType);
    DailyRewardSaveData::Claim();
    career::PrizeWheel::RefreshDailySpins({});
    career::Store::TakeFree(*free);
    for (const char* zone : {"EAST-14", "WEST+12", "EAST-14", "UTC"}) {
        setenv("TZ", zone, 1);
        tzset();
        Restart();
        EXPECT_NEAR(DailyRewardSaveData::GetWait().GetTotalHours(), 12.0, 0.1) << zone;
        EXPECT_FALSE(career::PrizeWheel::RefreshDailySpins({})) << zone;
        EXPECT_NEAR(career::Store::GetWait(*free).GetTotalHours(), free->refreshTime, 0.1) << zone;
    }
}

TEST_F(GiftTest, EachDailyRewardIsHadOnceAndTwelveHoursAfterTheLast) {
    TapIcon("Gifts");
    TapTwice("Claim", 2 / 60.0);
    EXPECT_EQ(GetBalances(), std::tuple(10'000, 0, 0));
    EXPECT_TRUE(Sees("Next gift in"));
    EXPECT_TRUE(DailyRewardSaveData::Claim().empty());
    Wait(3);
    EXPECT_TRUE(Sees("10,000")) << "on the bar";

    liveops::LocalNotificationManager::Initialize();
    TapIcon("Back");
    Wait(2);
    EXPECT_TRUE(Sees("Never Miss a Reward!"));
    Tap("Notify Me");
    EXPECT_EQ(engine::DesktopNotices::GetWaiting().size(), 2u) << "this evening, and when the next one is due";

    Restart();
    SetClock(1, 20);
    EXPECT_FALSE(DailyRewardSaveData::CanClaim());
    DailyRewardSaveData::Instance()->nextClaimTime = DateTime::FromDate(9999, 12, 31); // the clock was wrong
    DailyRewardSaveData::Save();
    Restart();
    EXPECT_LE(DailyRewardSaveData::GetWait().GetTotalHours(), 12.0);
    SetClock(9, 9); // missed days reset nothing
    OpenMenu();
    TapIcon("Gifts");
    Tap("Claim");
    EXPECT_EQ(GetBalances(), std::tuple(10'000, 5, 0));
    for (int day = 10; day < 20; ++day) {
        SetClock(day, 10);
        DailyRewardSaveData::Claim();
    }
    EXPECT_EQ(DailyRewardSaveData::Instance()->dayToBeClaimed, DayIndex::Collected);
    EXPECT_EQ(GetBalances(), std::tuple(115'000, 15, 2));
    OpenMenu();
    TapIcon("Gifts");
    EXPECT_TRUE(Sees("Claimed"));
    EXPECT_FALSE(Sees("Today"));
    EXPECT_FALSE(Sees("Next gift in"));
}

TEST_F(GiftTest, HeIsRemindedOfTheNextOneAgainAfterEachClaim) {
    engine::StoredSettings::SetInt("DailyRewardFirstClaimNotified", 1);
    DailyRewardSaveData::Claim();
    for (const int day : {2, 3}) {
        SetClock(day, 9);
        OpenMenu();
        liveops::LocalNotificationManager::Initialize();
        RemindOfGiftsAgain(); // as each start does
        EXPECT_TRUE(engine::DesktopNotices::GetWaiting().empty()) << "this one is there already";
        TapIcon("Gifts");
        Tap("Claim");
        EXPECT_EQ(engine::DesktopNotices::GetWaiting().size(), 1u);
    }
}

TEST_F(GiftTest, TheWheelPaysForEachSpinEvenIfNobodyWaitsForIt) {
    const career::PrizeWheel& wheel = career::PrizeWheel::Get();
    EXPECT_EQ(wheel.FindWinner(0.0), 0);
    EXPECT_EQ(wheel.FindWinner(0.299), 0);
    EXPECT_EQ(wheel.FindWinner(0.301), 1);
    EXPECT_EQ(wheel.FindWinner(1.0), 7);

    const auto before = GetBalances();
    TapIcon("Wheel");
    TapTwice("Free spin", 2 / 60.0);
    const auto won = GetBalances();
    EXPECT_NE(won, before);
    EXPECT_EQ(PlayerData::Instance()->remainingSpinCount, 5);
    TapIcon("Back");
    const auto tiles = engine::Scenes::FindFirst<HomeTiles>();
    EXPECT_EQ(tiles->row->FindChild("Wheel/News")->GetComponent<ui::NotificationCardV2>()->countTxt->GetText(), "5");
    Restart(); // killed while it turned
    EXPECT_EQ(GetBalances(), won);

    OpenMenu();
    TapIcon("Wheel");
    for (int left = 4; left >= 0; --left) {
        Tap("Watch and spin");
        WatchAd();
        EXPECT_EQ(PlayerData::Instance()->remainingSpinCount, left);
        Wait(7);
        EXPECT_TRUE(Sees("You have won"));
    }
    EXPECT_TRUE(Sees("Next free spin in"));
    SetClock(2, 0);
    Wait(1);
    EXPECT_TRUE(Sees("Free spin"));
    EXPECT_EQ(PlayerData::Instance()->remainingSpinCount, 6);

    PlayerData::Instance()->remainingSpinCount = 0;
    PlayerData::Save();
    OpenMenu();
    SetClock(1, 9); // set back: this day's spins were had
    TapIcon("Wheel");
    EXPECT_TRUE(Sees("Next free spin in 23:59"));
}

TEST_F(GiftTest, TheStoreTakesGemsOrAnAdvertisementEveryFourHours) {
    TapIcon("More");
    TapIcon("Store");
    Tap("10"); // gems for a sack of cash
    EXPECT_TRUE(Sees("Insufficient Gems"));
    Tap("Buy the Item");
    EXPECT_TRUE(Sees("One gem")) << "the shelf that has some";
    PlayerData::Instance()->gems = 22;
    Tap("For gems");
    TapTwice("10");
    TapTwice("Buy");
    EXPECT_EQ(GetBalances(), std::tuple(55'000, 12, 0));
    const std::vector<std::int32_t>& offers = career::PlayerStatsData::Instance()->offerOutcomes;
    EXPECT_EQ(std::ranges::count(offers, static_cast<int>(career::OfferOutcome::Taken)), 1);
    EXPECT_GT(std::ranges::count(offers, static_cast<int>(career::OfferOutcome::Shown)), 1);
    const StoreSampleCard& key = engine::Scenes::FindFirst<StoreScreenController>()->_storeSampleCards.at(1);
    engine::Input::InjectTap(GetMiddle(*key.button));
    Wait();
    EXPECT_TRUE(Sees("from Master Level 5 on")) << "it is good for nothing before";
    Tap("No");

    Tap("Free");
    const career::StoreItemSO& coins = career::StoreItemInfoSO::Get()._storeItems.at(2);
    EXPECT_FALSE(career::Store::TakeFree(coins).empty());
    EXPECT_TRUE(career::Store::TakeFree(coins).empty());
    EXPECT_EQ(GetBalances(), std::tuple(60'000, 12, 0));
    Wait(1);
    EXPECT_TRUE(Sees("03:59:5"));
    SetClock(1, 14);
    EXPECT_FALSE(career::Store::TakeFree(coins).empty());
    SetClock(1, 9); // set back, and right again
    EXPECT_TRUE(career::Store::TakeFree(coins).empty());
    SetClock(1, 15);
    EXPECT_TRUE(career::Store::TakeFree(coins).empty());
    SetClock(1, 19);
    EXPECT_FALSE(career::Store::TakeFree(coins).empty());
}

TEST_F(GiftTest, APagePaysOnceWhoeverOpensItAndComesBack) {
    career::PublicLinks& links = career::PublicLinks::Get();
    EXPECT_FALSE(links.CanClaimFinalReward()) << "without pages there is nothing to know";
    links._socialMedias = {{"https://marigold.example/bus", career::MediaName::youtube, true},
                           {"https://marigold.example/old", career::MediaName::discord, false}};
    EXPECT_FALSE(links.CanClaimFinalReward());
    EXPECT_EQ(links.UpdateReward(career::MediaName::youtube).size(), 1u);
    EXPECT_EQ(links.UpdateReward(career::MediaName::youtube).size(), 0u);
    EXPECT_EQ(links.GrantFinalReward().size(), 1u);
    EXPECT_EQ(links.GrantFinalReward().size(), 0u);
    EXPECT_EQ(GetBalances(), std::tuple(10'000, 0, 0));
    links._socialMedias.clear();
}

} // namespace menus
