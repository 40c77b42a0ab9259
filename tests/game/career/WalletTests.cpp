#include "tests/game/career/CareerTest.h"

#include "engine/core/Random.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/rewards/CreditReward.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace career {

using Items = ICurrencyResolver::Items;

static ItemBuyValueData Cash(int amount) { return ItemBuyValueData::Cash(amount); }
static ItemBuyValueData Gems(int amount) { return ItemBuyValueData::Gems(amount); }
static ItemBuyValueData Of(ItemBuyValue currency, int amount) { return {amount, currency}; }

static const ResourceArg nothing;

class WalletTest : public CareerTest {
protected:
    WalletTest() {
        PlayerData::Instance()->cash = 1000;
        PlayerData::Instance()->gems = 10;
    }
    CurrencyResolver wallet;
};

TEST_F(WalletTest, KnowsWhatIsMissing) {
    struct Case {
        Items price;
        Items missing;
    };

    const Case cases[] = {
        {{}, {}},
        {{Cash(1000), Gems(10)}, {}},
        {{Cash(1400), Gems(12)}, {Cash(400), Gems(2)}},
        {{Gems(5), Cash(1500)}, {Cash(500)}},
        {{Cash(600), Cash(600)}, {Cash(200)}}, // together it is too much
        {{Of(ItemBuyValue::Star, 1)}, {Of(ItemBuyValue::Star, 1)}},
        {{Cash(2'000'000'000), Cash(2'000'000'000)}, {Cash(2'147'483'647)}},
    };
    for (const Case& each : cases) {
        Items missing;
        wallet.ResolveDeficitCommodities(each.price, missing);
        EXPECT_EQ(missing, each.missing);
        ItemBuyValueData first;
        EXPECT_EQ(wallet.CanBuy(each.price, first), each.missing.empty());
        EXPECT_EQ(first, each.missing.empty() ? Gems(0) : each.missing.front());
        EXPECT_EQ(wallet.TryBuy(each.price, nothing), each.missing.empty());
        PlayerData::Instance()->cash = 1000;
        PlayerData::Instance()->gems = 10;
    }
}

TEST_F(WalletTest, SellsWhatCanBePaidAndSaysSo) {
    struct Teller : CurrencyResolver {
        void InsufficientCash(int cashRequired, const std::string& actionLabel) override {
            told = actionLabel + std::to_string(cashRequired);
        }
        std::string told;
    } teller;
    std::vector<int> missing;
    std::vector<TaskType> tasks;
    const Token sales = Sale::OnTried.Add([&](const Sale& sale) { missing.push_back(sale.missing); });
    const Token counted = MilestoneManager::OnTaskCompleted.Add([&](TaskType task, int) { tasks.push_back(task); });
    const SaleNotes notes = {.task = TaskType::BuyTruckSlot, .purpose = "park "};
    const auto get = [] { PlayerData::Instance()->keys += 1; };

    EXPECT_FALSE(teller.TrySell(Cash(1001), nothing, get, notes));
    EXPECT_EQ(teller.told, "park 1001");
    EXPECT_TRUE(teller.TrySell(Cash(1000), nothing, get, notes));
    EXPECT_EQ(missing, (std::vector{1, 0}));
    EXPECT_EQ(tasks, std::vector{TaskType::BuyTruckSlot});
    const auto failing = [&] {
        get();
        throw std::runtime_error("it broke");
    };
    EXPECT_THROW(teller.TrySell(Gems(3), nothing, failing, notes), std::runtime_error);
    Restart();
    const auto player = PlayerData::Instance();
    EXPECT_EQ(std::tuple(player->cash, player->gems, player->keys), std::tuple(0, 10, 1));
    Sale::OnTried.Remove(sales);
    MilestoneManager::OnTaskCompleted.Remove(counted);
}

TEST_F(WalletTest, BooksExactlyWhatChangesHands) {
    wallet.Buy(Cash(300), nothing);
    wallet.Buy(Cash(-100), nothing); // signs don't count
    wallet.Buy(Cash(5000), nothing); // he doesn't have it
    EXPECT_EQ(PlayerData::Instance()->cash, 600);
    EXPECT_EQ(PlayerStatsData::Instance()->overAllMoneyEarned, 400.0f);

    Items balances;
    wallet.Add({Cash(-50), Of(ItemBuyValue::SkillPoint, 20), Of(ItemBuyValue::Star, 3)}, nothing, balances);
    EXPECT_EQ(balances, (Items{Cash(650), Of(ItemBuyValue::SkillPoint, 0), Of(ItemBuyValue::Star, 0)}));
    EXPECT_EQ(PlayerData::Instance()->gameExp, 20);
    EXPECT_EQ(PlayerStatsData::Instance()->overAllMoneyEarned, 400.0f) << "it counts what is spent";

    Items list = {Cash(100), Gems(2)};
    CurrencyHelper::AddBuyValueDataToList(list, Cash(50));
    CurrencyHelper::AddBuyValueDataToList(list, ItemBuyValueData::Key(1));
    EXPECT_EQ(list, (Items{Cash(150), Gems(2)}));
}

// --- Levels ---

namespace {

// Notes what the game reports about levels.
struct LevelReports : analytics::IAnalyticsBackend, analytics::IAnalyticsLogger<analytics::LevelUpEventArgs> {
    LevelReports() { analytics::AnalyticsManagerWrapper::GetLogger().AddLogger(*this); }
    ~LevelReports() override { analytics::AnalyticsManagerWrapper::GetLogger().RemoveLogger(*this); }
    void LogEvent(const analytics::LevelUpEventArgs& event) override { levels.push_back(event.newLevel); }
    std::vector<int> levels;
};

class LevelTest : public CareerTest {
protected:
    LevelSystemSO& levels = LevelSystemSO::Get();

    static void Set(int level, int experience) {
        PlayerData::Instance()->gameLevel = level;
        PlayerData::Instance()->gameExp = experience;
        PlayerData::Instance()->cash = 0;
    }
};

} // namespace

TEST_F(LevelTest, RiseWithExperienceAndPay) {
    struct Case {
        int level, experience, added; // levels 1 to 4 take 10, 5 to 9 take 20, and each point pays 900
        int newLevel, left, cash;
    };

    const Case cases[] = {
        {1, 0, 9, 1, 9, 0},      {1, 0, 10, 2, 0, 9000},
        {1, 5, 30, 4, 5, 27000}, {3, 0, 51, 6, 11, 36000},
        {2, 95, 0, 8, 5, 81000}, // from rewards that were paid in experience
        {2, 4, -50, 2, 0, 0},    {30, 0, levels.GetLevelExp(30) + 3, 30, 3, 405000}, // the last one pays again
    };
    for (const Case& each : cases) {
        Set(each.level, each.experience);
        const LevelReports reports;
        EXPECT_EQ(levels.AddExp(each.added, true, "test"), each.cash > 0);
        const auto player = PlayerData::Instance();
        EXPECT_EQ(player->gameLevel, each.newLevel);
        EXPECT_EQ(player->gameExp, each.left);
        EXPECT_EQ(player->cash, each.cash);
        EXPECT_EQ(reports.levels.size(),
                  std::max<std::size_t>(static_cast<std::size_t>(each.newLevel - each.level), each.cash > 0));
    }
}

TEST_F(LevelTest, SayHowFarThePlayerIs) {
    Set(3, 0);
    EXPECT_FLOAT_EQ(levels.GetCurrentFillAmount(), 0.035f);
    Set(5, 10);
    EXPECT_FLOAT_EQ(levels.GetCurrentFillAmount(), 0.5f);
    EXPECT_EQ(levels.GetTotalXPSpent(), 50);
    Set(30, 100000);
    EXPECT_FLOAT_EQ(levels.GetCurrentFillAmount(), 1.0f);
    EXPECT_EQ(levels.GetNextLevel(), 30);
    EXPECT_EQ(levels.GetLevelExp(31), 0);
}

// A game that pays ride after ride is killed at any moment. Each ride's pay, experience and count are there together or
// not at all.
TEST_F(LevelTest, ARewardIsCreditedWholeOrNotAtAll) {
    PlayerData::Save();
    Random random(3);
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        int started[2];
        ASSERT_EQ(pipe(started), 0);
        const pid_t child = fork();
        if (child == 0) {
            for (int ride = 0; ride < 20; ++ride) { // below the last level, however fast the disk is
                CreditReward({.amounts = {Cash(700)}, .experience = 10, .alongside = [](PlayerData& player) {
                                  ++player.noOfTripFinishCount;
                              }});
                (void)!write(started[1], "", 1);
            }
            while (true) {
                pause();
            }
        }
        char once = 0;
        EXPECT_EQ(read(started[0], &once, 1), 1);
        usleep(static_cast<useconds_t>(random.Range(0, 4'000)));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(started[0]);
        close(started[1]);
        Restart();
        const auto player = PlayerData::Instance();
        const int rides = player->noOfTripFinishCount;
        ASSERT_GT(rides, last);
        last = rides;
        ASSERT_EQ(levels.GetTotalXPSpent(), 10 * rides);
        int pay = 700 * rides;
        for (int level = 1; level < player->gameLevel; ++level) {
            pay += levels.GetCashRewardForLevel(level);
        }
        ASSERT_EQ(player->cash, pay);
    }
}

} // namespace career
