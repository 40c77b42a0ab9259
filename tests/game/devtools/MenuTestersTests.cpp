// What testers bring of their own: a wallet, and words from a file. And what their buttons do to records.

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/devtools/testground/menus/JsonWordImporter.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "tests/game/menus/MenuTest.h"

#include <gmock/gmock.h>

namespace devtools {
namespace {

using namespace engine;
using career::ItemBuyValue;
using career::ItemBuyValueData;
using jobs::JobSaveData;
using jobs::JobState;
using testing::ElementsAre;

using MenuTesters = career::CareerTest;

// As two scenes that take the same build index.
TEST_F(MenuTesters, StartInAGameWhoseFoldersRegisterNothingTwice) {
    LogRecorder log;
    StartUp::Run(StartUpWave::Registration);
    EXPECT_EQ(log.CountErrors(), 0);
}

// The wallet starts with 100 cash, 1 gem, 2 keys and no stars. Each price is compared with its own
// currency, and a single one that is too high refuses the whole list. An empty list or a price of
// 0 can be paid.
TEST_F(MenuTesters, HaveAWalletThatComparesEachPriceAndCanBeOverdrawn) {
    auto& wallet = SceneObject::Create("Wallet").AddComponent<CurrencyResolverTester>();
    const auto star = [](int amount) { return ItemBuyValueData{amount, ItemBuyValue::Star}; };
    EXPECT_TRUE(wallet.CanBuy({ItemBuyValueData::Cash(100)}));
    EXPECT_FALSE(wallet.CanBuy({ItemBuyValueData::Cash(101)}));
    EXPECT_FALSE(wallet.CanBuy({ItemBuyValueData::Gems(1), ItemBuyValueData::Key(3)}));
    EXPECT_FALSE(wallet.CanBuy({star(1)}));
    EXPECT_TRUE(wallet.CanBuy({star(0)}));
    EXPECT_TRUE(wallet.CanBuy(CurrencyResolverTester::Items{}));

    LogRecorder log;
    CurrencyResolverTester::Items deficit;
    // Cash lacks 150 - 100 = 50 and keys lack 5 - 2 = 3. The gem is covered, so it doesn't appear
    // in the deficit.
    wallet.ResolveDeficitCommodities({ItemBuyValueData::Cash(150), ItemBuyValueData::Gems(1), ItemBuyValueData::Key(5)},
                                     deficit);
    EXPECT_THAT(deficit, ElementsAre(ItemBuyValueData::Cash(50), ItemBuyValueData::Key(3)));
    EXPECT_TRUE(log.Contains("The deficit commodities are \nCash 50\nKey 3"));

    // Buy takes the price without asking, so 100 - 150 leaves -50. TryBuy asks first and leaves
    // the gem where it is.
    wallet.Buy(ItemBuyValueData::Cash(150), career::ResourceArg::ItemType("Test"));
    EXPECT_EQ(wallet.cash, -50);
    EXPECT_FALSE(wallet.TryBuy(ItemBuyValueData::Gems(2), career::ResourceArg::ItemType("Test")));
    EXPECT_EQ(wallet.gems, 1);
}

TEST_F(MenuTesters, TakeWordsFromAFileAndLeaveTheListAloneWhenItIsSpoilt) {
    auto& importer = SceneObject::Create("Importer").AddComponent<JsonWordImporter>();
    importer.wordFilterSO = &CreateAsset<career::WordFilterSO>("Words");
    importer.jsonFilePath = (Files::GetDataFolder() / "words.json").string();
    // Without a text no file is written, so the case of the missing file has to come first; later
    // calls leave one behind. The importer reports its outcome in the log, and the last line is
    // what counts.
    const auto import = [&](const char* text) {
        std::string error;
        EXPECT_TRUE(!text || Files::WriteSafely(importer.jsonFilePath, text, error)) << error;
        LogRecorder log;
        importer.CopyWordsFromJsonFile();
        return log.GetLines().back().text;
    };
    EXPECT_THAT(import(nullptr), testing::StartsWith("JSON file not found at: "));
    EXPECT_EQ(import("{\"words\": 3}"), "Failed to parse JSON or no words found.");
    EXPECT_TRUE(importer.wordFilterSO->curseWord.empty());
    // The message counts the three entries of the file, while the list gets two: the empty one is
    // dropped and blanks around a word are cut off.
    EXPECT_EQ(import(R"({"words": [" blast ", "", "drat"]})"), "3 words imported to the WordFilterSO from JSON.");
    EXPECT_THAT(importer.wordFilterSO->curseWord, ElementsAre("blast", "drat"));
}

// Opens the page where the menu stands already, without the copy of the saves.
class TesterPages : public menus::MenuTest {
protected:
    // The name has to be that of an existing page, as the result of the search is used directly.
    static void Open(const char* name) {
        const auto& pages = TestGround::GetPages();
        std::ranges::find(pages, name, &TestPage::name)->open(Scenes::GetActive().AddObject(name));
        player::Wait();
    }
};

// The jobs are named a to f. With a, c and f locked, the free ones are b, d and e, and one tap
// removes exactly these. A second tap finds no free job and must not take locked ones instead.
TEST_F(TesterPages, TakeTheLastThreeFreeContractsOffTheBoard) {
    Open("job menu");
    auto& board = JobSaveData::Instance()->jobLevelDatas;
    // The board may only shrink to six here; growing would add empty jobs.
    ASSERT_GE(board.size(), 6U);
    board.resize(6);
    for (std::size_t i = 0; i < board.size(); ++i) {
        board[i].id = std::string(1, static_cast<char>('a' + i));
        board[i].jobState = i == 0 || i == 2 || i == 5 ? JobState::MasterLvlLocked : JobState::Unlocked;
    }
    const auto getIds = [] {
        std::string ids;
        for (const jobs::JobLevelData& job : JobSaveData::Instance()->jobLevelDatas) {
            ids += job.id;
        }
        return ids;
    };
    player::Tap("DeleteThreeJobs");
    EXPECT_EQ(getIds(), "acf");
    player::Tap("DeleteThreeJobs");
    EXPECT_EQ(getIds(), "acf");
}

TEST_F(TesterPages, MakeARetiredBusGoodWhenProgressIsRestored) {
    Open("compensation");
    // The record is looked up anew at each call, so the check also holds if restoring replaces it.
    const auto getModel = [] { return garage::GarageSaveData::Instance()->truckSaveDatas.at(0)->truckID; };
    // The bus must be another model beforehand, or the check after the tap would prove nothing.
    ASSERT_NE(getModel(), garage::VehicleID::Private_Deluxe_3x2);
    player::Tap("Restore");
    EXPECT_EQ(getModel(), garage::VehicleID::Private_Deluxe_3x2);
    EXPECT_EQ(career::PlayerData::Instance()->keys, 15);
}

} // namespace
} // namespace devtools
