// Master levels and what they open: the level-up screen, the level's own page, the skill tree.

#include "game/career/levels/LevelSystemSO.h"
#include "game/career/skills/SkillTree.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/career/LevelWidgets.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/career/SkillTreeControllerNew.h"
#include "game/menus/drivers/DriverDesk.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::LevelSystemSO;
using career::PlayerData;
using career::SkillTreeData;
using career::SkillTreeInfoSO;

namespace menus {

using LevelTest = MenuTest;

TEST_F(LevelTest, ALevelOfARideIsToldOnceAndAloneEvenIfTheGameWasClosed) {
    AddHomeGreetings();
    const int before = PlayerData::Instance()->cash;
    LevelSystemSO::Get().AddExp(20, false, "test"); // two levels at once
    const int cash = PlayerData::Instance()->cash;
    EXPECT_EQ(cash, before + 18'000) << "his, whatever happens";
    const auto getPurse = [] { return Scenes::FindFirst<career::TopBarMenu>()->GetPlayerCash(); };
    for (int i = 0; i < 2; ++i) { // he closes it again before he has taken what it brings
        Restart();
        OpenMenu();
        for (int tenths = 0; tenths < 70 && !Sees("You have reached master level 3"); ++tenths) {
            Wait(0.1);
        }
        EXPECT_FALSE(Sees("18,000")) << "the medal comes first";
        Wait(4);
        EXPECT_TRUE(Sees("18,000")) << "for both of them, without a press";
    }
    EXPECT_FALSE(Sees("Jobs")) << "nothing else stands there";
    EXPECT_EQ(getPurse(), before);
    EXPECT_TRUE(Sees("New faces"));
    TapTwice("Claim", 2 / 60.0);
    Wait(1);
    EXPECT_FALSE(Sees("New faces"));
    EXPECT_EQ(PlayerData::Instance()->cash, cash);
    EXPECT_EQ(getPurse(), cash) << "where he claimed it";
    OpenMenu();
    Wait(7);
    EXPECT_FALSE(Sees("You have reached"));
}

TEST_F(LevelTest, WhoGoesElsewhereBeforeHeIsToldOfItSeesItsPayInHisPurse) {
    LevelSystemSO::Get().AddExp(20, false, "test");
    OpenMenu();
    Tap("Jobs");
    Wait(2);
    EXPECT_FALSE(Sees("You have reached"));
    EXPECT_EQ(Scenes::FindFirst<career::TopBarMenu>()->GetPlayerCash(), PlayerData::Instance()->cash);
}

TEST_F(LevelTest, TheLastOnePaysEachTimeAndSaysSo) {
    LevelSystemSO& levels = LevelSystemSO::Get();
    PlayerData::Instance()->gameLevel = levels.GetMaxLevel();
    PlayerData::Save();
    LevelSystemSO::SetToldLevel(levels.GetMaxLevel());
    const int cash = PlayerData::Instance()->cash;
    levels.AddExp(levels.GetCurrentLevelXP(), true, "test");
    EXPECT_EQ(PlayerData::Instance()->cash, cash + 405'000);
    Wait(2);
    Tap("Continue");
    Wait(1.5);
    EXPECT_TRUE(Sees("4,05,000"));
}

TEST_F(LevelTest, GemsBuyTheRestOfALevel) {
    struct Case {
        int level, experience, gems, missing;
    };
    for (const Case& each : {Case{5, 0, 4, 20}, {5, 10, 3, 10}, {5, 19, 2, 1}, {1, 0, 2, 10}}) {
        PlayerData::Instance()->gameLevel = each.level;
        PlayerData::Instance()->gameExp = each.experience;
        int missing = 0;
        EXPECT_EQ(PlayerLevelUpScreen::GetRequiredGems(missing), each.gems) << each.level << " " << each.experience;
        EXPECT_EQ(missing, each.missing);
    }
    PlayerData::Instance()->gems = 3;
    PlayerData::Save();
    TapIcon("Company");
    TapTwice("Level up", 2 / 60.0);
    TapTwice("Level up", 2 / 60.0); // the answer
    Wait(2);
    EXPECT_TRUE(Sees("You have reached master level 2"));
    EXPECT_EQ(PlayerData::Instance()->gameExp, 0);
    EXPECT_EQ(PlayerData::Instance()->gems, 1);
    Tap("Continue");
    Wait(1.5);
    Tap("Claim");
    Wait(1);
    Tap("Level up");
    EXPECT_TRUE(Sees("Insufficient Gems"));
    EXPECT_EQ(PlayerData::Instance()->gameLevel, 2);

    EXPECT_EQ(PlayerLevelUpFillBar::SplitNumbers({1, 2, 3, 4, 5, 6}, 4),
              (std::vector<std::vector<int>>{{1, 2, 3, 4}, {5, 6}}));
}

TEST_F(LevelTest, SkillsAreBoughtInTurnAndKeepWhatTheyBring) {
    const auto getSlots = [] {
        return std::pair(garage::GarageSaveData::GetNumberOfSlots(), company::EmployeeSaveData::GetNumberOfSlots());
    };
    const SkillTreeInfoSO& tree = SkillTreeInfoSO::Get();
    const std::vector<std::int32_t> ids = tree.GetAllSkillTreeIds();
    const auto buy = [&](std::size_t i) {
        const career::SkillTreeSO& skill = *tree.Find(ids[i]);
        return SkillTreeData::BuySkill(skill, *gameflow::MainMenuController::GetInstance(),
                                       [&] { SkillTreeBuyResolver::OnSkillTreeItemBought(skill); });
    };
    garage::GarageSaveData::Instance()->slots.first = 5; // bought ones aren't taken away
    garage::GarageSaveData::Save();
    const auto before = getSlots();
    const auto getNext = [] { return std::pair(garage::BusDeals::FindNextSlot(), DriverDesk::FindNextSlot()); };
    const auto next = getNext();
    PlayerData::Instance()->keys = 13;
    PlayerData::Instance()->gameLevel = 4;
    PlayerData::Save();
    EXPECT_FALSE(buy(0)) << "it opens at level 5";
    PlayerData::Instance()->gameLevel = 10;
    PlayerData::Save();
    EXPECT_FALSE(buy(1)) << "it waits for the first one";
    LevelSystemSO::SetToldLevel(10);
    OpenMenu();
    TapIcon("More");
    TapIcon("Skills");
    const auto& lanterns = Scenes::FindFirst<SkillTreeControllerNew>()->_skillTreeItemCards;
    Tap(lanterns[1].label->GetLayout().plainText);
    EXPECT_TRUE(Sees("Light the one before it first"));
    EXPECT_FALSE(Sees("Light it  "));
    Tap(lanterns[0].label->GetLayout().plainText);
    TapTwice("Light it  ", 2 / 60.0); // 4 keys
    EXPECT_TRUE(Sees("on top of all that your headquarters have room for"));
    TapTwice("Light it", 2 / 60.0);
    Restart();
    EXPECT_EQ(getSlots(), std::pair(before.first + 1, before.second));
    EXPECT_EQ(PlayerData::Instance()->keys, 9);
    EXPECT_TRUE(buy(1));
    EXPECT_FALSE(buy(1));
    EXPECT_EQ(PlayerData::Instance()->keys, 1);
    EXPECT_EQ(getSlots(), std::pair(before.first + 1, before.second + 1));
    EXPECT_EQ(getNext(), next) << "neither uses up one that is sold, nor makes the next one dearer";
    EXPECT_EQ(tree.GetUnlockedCountOf(career::TypeOfSkillTree::Trucks_Count), 1);
}

} // namespace menus
