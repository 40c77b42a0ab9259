#include "game/career/rewards/RandomDrops.h"

#include "tests/game/career/CareerTest.h"

namespace career {
namespace {

class RandomDropsTest : public CareerTest {
protected:
    // In cash, by what the store takes for it.
    static double GetWorth(const ItemBuyValueData& item) {
        constexpr double gem = 5'000.0;
        constexpr double key = 5 * gem;
        return item.buyingValue * (item.itemBuyValue == ItemBuyValue::Gems  ? gem
                                   : item.itemBuyValue == ItemBuyValue::Key ? key
                                                                            : 1.0);
    }
};

} // namespace

TEST_F(RandomDropsTest, NobodyEarnsByOpeningChests) {
    constexpr int times = 20'000;
    for (const ChestSO& chest : ChestInfo::Get().chestSOs) {
        SCOPED_TRACE(chest.name);
        double worth = 0.0;
        for (int i = 0; i < times; ++i) {
            const ICurrencyResolver::Items items = chest.Roll();
            ASSERT_FALSE(items.empty());
            for (const ItemBuyValueData& item : items) {
                worth += GetWorth(item);
            }
        }
        EXPECT_LT(worth / times, GetWorth(chest.price));
        EXPECT_GT(worth / times, 0.8 * GetWorth(chest.price));
    }
}

TEST_F(RandomDropsTest, SharesAreTakenOfWhatIsLeftAndRarestThingsFirst) {
    const RandomPossiblityManager shares{.totalNoOfItemsAvailable = 7,
                                         .possibleCurrencyDatas = {{50, ItemBuyValueData::Gems(1)},
                                                                   {100, ItemBuyValueData::Cash(10)},
                                                                   {100, ItemBuyValueData::Key(1)}}};
    const RandomDropManager drops{.credit = 5,
                                  .randomRewardDatas = {{ItemBuyValueData::Cash(1), 100, 1},
                                                        {ItemBuyValueData::Gems(1), 100, 4},
                                                        {ItemBuyValueData::Key(1), 100, 6}}};
    for (int i = 0; i < 100; ++i) {
        const ICurrencyResolver::Items items = shares.GenerateRewards();
        ASSERT_EQ(items.size(), 2u) << "nothing is left for keys";
        EXPECT_EQ(items[0].buyingValue + items[1].buyingValue / 10, 7);
        EXPECT_EQ(drops.GetRandomRewards().size(), 2u) << "the key is beyond the credit";
    }
    EXPECT_TRUE(RandomDropManager().GetRandomRewards().empty());
}

} // namespace career
