#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/offices/BranchOffices.h"
#include "game/company/offices/CityLootBoxes.h"
#include "game/country/MapMenu.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/map/CityLootBoxMenu.h"
#include "game/menus/map/CityScreen.h"
#include "game/menus/map/CitySelectionMenu.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/world/map/RouteInfo.h"
#include "tests/game/menus/MenuTest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using career::PlayerData;
using company::CityLootBoxes;
using company::CityLootBoxType;
using company::CompanyDeals;
using company::HeadQuartersSaveData;
using country::MapMenu;
using country::OfficeStatus;
using gameflow::MainMenuController;
using ui::ScreenParameter;
using world::CityID;
using world::StateID;
using world::TerrainID;

namespace menus {

class CityTest : public MenuTest {
protected:
    static void SetPlayer(int cash, int keys, int level) {
        PlayerData::InOneWrite([&] {
            PlayerData::Instance()->cash = cash;
            PlayerData::Instance()->keys = keys;
            PlayerData::Instance()->gameLevel = level;
        });
    }
    static MainMenuController& GetWallet() { return *MainMenuController::GetInstance(); }
    static void Open(const ui::ScreenName& screen, ScreenParameter how = ScreenParameter::OpenExclusive()) {
        ui::GetScreenController(menuScreens)->UpdateScreen(screen, std::move(how));
        player::Wait(2.0); // the map, too
    }
    template <class Data>
    static void Open(const ui::ScreenName& screen, Data data) {
        Open(screen, ScreenParameter::OpenExclusive().SetData(std::move(data)));
    }
};

TEST_F(CityTest, AnOfficeCostsWhatThePaperSaysAndLightsUpOnTheMap) {
    SetPlayer(30'000, 0, 1);
    Open(ui::screens::cities, CityScreenParameters{.HighlightCity = CityID::Mysore});
    ASSERT_EQ(MapMenu::GetOfficeStatus(CityID::Mysore), OfficeStatus::Locked);
    player::Tap("Open an office");
    player::Tap("Open");
    EXPECT_EQ(MapMenu::GetOfficeStatus(CityID::Mysore), OfficeStatus::Bought);
    EXPECT_EQ(PlayerData::Instance()->cash, 5'000); // a medium city
    player::Tap("Raise bonus");                     // for 50,000, which he hasn't got
    EXPECT_TRUE(player::Sees("Insufficient Cash"));
    EXPECT_EQ(PlayerData::Instance()->cash, 5'000);
    EXPECT_EQ(company::BranchOfficeHelper::GetLevel(TerrainID::Mysore), 1);
}

TEST_F(CityTest, NothingIsSoldThatTheFirstBusBrings) {
    SetPlayer(1'000'000, 100, 5);
    Open(ui::screens::cities, CityScreenParameters{.HighlightCity = CityID::Salem});
    EXPECT_TRUE(player::Sees("Comes with your first bus"));
    EXPECT_FALSE(player::Sees("Open an office"));
    Open(ui::screens::cities, CityScreenParameters{.SelectedState = StateID::Tamil_Nadu});
    EXPECT_FALSE(player::Sees("Open all its offices"));
    Open(cityLootBoxScreen);
    const auto isForSale = [](CityLootBoxType box) {
        return Scenes::FindFirst<CityLootBoxMenu>()->boxes.at(static_cast<std::size_t>(box)).button->IsInteractable();
    };
    EXPECT_FALSE(isForSale(CityLootBoxType::Epic));
    EXPECT_TRUE(isForSale(CityLootBoxType::Premium));
    career::CreditReward({.things = {{career::GiftKind::HomeState}}});
    Open(ui::screens::cities);
    Open(cityLootBoxScreen);
    EXPECT_TRUE(isForSale(CityLootBoxType::Epic));
}

TEST_F(CityTest, APermitBringsAllOfficesOfItsStateOnceThePlayerIsFarEnough) {
    SetPlayer(1'000'000, 0, 1);
    EXPECT_FALSE(CompanyDeals::TryBuyPermit(StateID::Karnataka, GetWallet(), "test"));
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000'000);
    SetPlayer(1'000'000, 0, 2);
    Open(ui::screens::cities, CityScreenParameters{.SelectedState = StateID::Karnataka});
    player::Tap("Buy the permit");
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000'000) << "he is asked first";
    player::Tap("Buy");
    EXPECT_EQ(PlayerData::Instance()->cash, 800'000);
    EXPECT_TRUE(MapMenu::IsStateOpen(StateID::Karnataka));
    EXPECT_EQ(MapMenu::GetOfficeStatus(CityID::Bengaluru), OfficeStatus::Bought);
    EXPECT_EQ(CompanyDeals::GetKeysForState(StateID::Karnataka), 0);
    EXPECT_FALSE(CompanyDeals::TryBuyPermit(StateID::Karnataka, GetWallet(), "test")); // not twice
    EXPECT_EQ(PlayerData::Instance()->cash, 800'000);
}

TEST_F(CityTest, NoPermitIsSoldWhereEveryCityHasAnOffice) {
    SetPlayer(100'000'000, 0, 20);
    Open(ui::screens::cities, CityScreenParameters{.SelectedState = StateID::Haryana});
    EXPECT_TRUE(player::Sees("Buy the permit"));
    ASSERT_TRUE(CompanyDeals::TryBuyOffice(TerrainID::KalalMajra, GetWallet(), "test")); // its only city
    const int cash = PlayerData::Instance()->cash;
    EXPECT_GT(cash, 99'000'000);
    EXPECT_FALSE(CompanyDeals::TryBuyPermit(StateID::Haryana, GetWallet(), "test"));
    EXPECT_EQ(PlayerData::Instance()->cash, cash);
    Open(ui::screens::home);
    Open(ui::screens::cities, CityScreenParameters{.SelectedState = StateID::Haryana});
    EXPECT_FALSE(player::Sees("Buy the permit"));
    EXPECT_TRUE(player::Sees("An office in every city"));
}

TEST_F(CityTest, ACityWithALevelOfItsOwnWaitsForIt) {
    auto& cities = career::CityInfo::Get().cityDatas;
    const auto mysore = std::ranges::find(cities, CityID::Mysore, &career::CityInfoData::cityID);
    ASSERT_NE(mysore, cities.end());
    mysore->unlockAtLevel = 4;
    for (const auto& [level, offices] : {std::pair(3, 1), std::pair(4, 2)}) {
        SetPlayer(30'000, 0, level);
        Open(ui::screens::cities, CityScreenParameters{.HighlightCity = CityID::Mysore});
        EXPECT_EQ(player::Sees("Opens at Master Level 4"), level < 4);
        player::Tap("Open an office");
        if (player::Sees("Open an office?")) {
            player::Tap("Open");
        }
        EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), offices);
        Open(ui::screens::home);
    }
    mysore->unlockAtLevel = 0;
}

// The price of its ticket bonus comes to stand where that of the office stood.
TEST_F(CityTest, WhoTapsTwicePaysForOneOfficeOrOneBox) {
    constexpr double twoFrames = 2 / 60.0;
    SetPlayer(1'000'000, 100, 5);
    Open(ui::screens::cities, CityScreenParameters{.HighlightCity = CityID::Mysore});
    player::TapTwice("Open an office", twoFrames);
    player::Tap("Open");
    EXPECT_EQ(PlayerData::Instance()->cash, 975'000);
    EXPECT_EQ(company::BranchOfficeHelper::GetLevel(TerrainID::Mysore), 1);
    player::TapTwice("Raise bonus", twoFrames);
    EXPECT_EQ(company::BranchOfficeHelper::GetLevel(TerrainID::Mysore), 1) << "he is asked first";
    player::Tap("Raise");
    EXPECT_EQ(company::BranchOfficeHelper::GetLevel(TerrainID::Mysore), 2);
    EXPECT_FALSE(CompanyDeals::TryBuyOfficeForKeys(TerrainID::Mysore, GetWallet()));
    EXPECT_EQ(PlayerData::Instance()->keys, 100);

    Open(cityLootBoxScreen);
    const Ref<CityLootBoxMenu> menu = Scenes::FindFirst<CityLootBoxMenu>();
    player::TapTwice(*menu->boxes.back().button, twoFrames);
    player::TapTwice("Open", twoFrames);
    EXPECT_EQ(PlayerData::Instance()->keys, 90);
}

TEST_F(CityTest, LargerOfficesBringMoreAtTheBetterEnd) {
    using company::BranchOfficeHelper;
    SetPlayer(1'000'000, 0, 1);
    EXPECT_FLOAT_EQ(BranchOfficeHelper::GetRevenueBoost(TerrainID::Chennai, TerrainID::Salem), 0.0f);
    EXPECT_TRUE(CompanyDeals::TryUpgradeOffice(TerrainID::Chennai, GetWallet()));
    EXPECT_TRUE(CompanyDeals::TryUpgradeOffice(TerrainID::Chennai, GetWallet()));
    EXPECT_FALSE(CompanyDeals::TryUpgradeOffice(TerrainID::Chennai, GetWallet())); // there is no larger one
    EXPECT_EQ(PlayerData::Instance()->cash, 400'000);
    EXPECT_FLOAT_EQ(BranchOfficeHelper::GetRevenueBoost(TerrainID::Salem, TerrainID::Chennai), 0.1f);
}

TEST_F(CityTest, BoxesHoldOnlyWhatIsMissingAndCostNothingWhenEmpty) {
    SetPlayer(0, 100, 5);
    const CityLootBoxes boxes(*GetWallet().routeInfo);
    const auto isLarge = [](TerrainID city) {
        return company::BranchOfficeHelper::GetCityTier(city) == company::CityTier::Tier1;
    };
    int keys = 100;
    while (!boxes.GetChoice(CityLootBoxType::Premium).empty() && keys >= 10) {
        const int before = HeadQuartersSaveData::GetBoughtBranchOfficeCount();
        const auto city = boxes.Open(CityLootBoxType::Premium, GetWallet());
        ASSERT_TRUE(city);
        EXPECT_TRUE(isLarge(*city));
        EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), before + 1);
        EXPECT_EQ(PlayerData::Instance()->keys, keys -= 10);
    }
    const auto near = boxes.GetChoice(CityLootBoxType::Epic);
    EXPECT_FALSE(near.empty());
    EXPECT_TRUE(std::ranges::none_of(near, isLarge));
    for (const career::CityInfoData& city : career::CityInfo::Get().cityDatas) {
        HeadQuartersSaveData::RegisterCities({city.terrainID});
        HeadQuartersSaveData::SetBranchOfficeAsBought(city.terrainID);
    }
    SetPlayer(0, 100, 5);
    EXPECT_FALSE(boxes.Open(CityLootBoxType::Epic, GetWallet()));
    EXPECT_EQ(PlayerData::Instance()->keys, 100);
    Open(cityLootBoxScreen);
    EXPECT_TRUE(player::Sees("All yours"));
}

TEST_F(CityTest, TheBoxNearHomeHasWhatContractsWaitForElseTheNearestTowns) {
    career::CreditReward({.things = {{career::GiftKind::HomeState}}});
    world::RouteInfo& map = *GetWallet().routeInfo;
    const auto next = CityLootBoxes(map).GetChoice(CityLootBoxType::Epic);
    ASSERT_FALSE(next.empty());
    for (const TerrainID city : next) {
        const auto around = map.GetNearbyCitiesInLayersFor(city, nullptr, 1)->cities;
        EXPECT_TRUE(std::ranges::any_of(around, [](const world::TerrainItemAndDistance& near) {
            return HeadQuartersSaveData::IsBranchOfficeBought(*FromText<TerrainID>(near.terrainItem->terrainID));
        })) << ToText(city);
    }
    ASSERT_EQ(std::ranges::count(next, TerrainID::Madikeri), 0);
    const CityLootBoxes boxes(map, {TerrainID::Madikeri, TerrainID::Delhi});
    EXPECT_THAT(boxes.GetChoice(CityLootBoxType::Epic), testing::Each(TerrainID::Madikeri));
}

TEST_F(CityTest, OneStepBackLeadsToWhereHeCameFrom) {
    SetPlayer(0, 0, 5);
    const auto goBack = [] {
        ui::GetScreenController(menuScreens)->GoBack();
        player::Wait(2.0);
    };
    Open(ui::screens::cities);
    Open(cityLootBoxScreen);
    player::Tap("Permit");
    player::Wait(2.0);
    ASSERT_TRUE(player::Sees("Buy the permit"));
    goBack();
    EXPECT_TRUE(player::Sees("Metropolis"));
    goBack();
    EXPECT_TRUE(player::Sees("Your country"));
    goBack();
    EXPECT_TRUE(player::Sees("My buses"));

    Open(ui::screens::jobs); // from where he looks for an office
    Open(ui::screens::cities, CityScreenParameters{.HighlightCity = CityID::Mysore});
    goBack();
    EXPECT_TRUE(player::Sees("Contracts"));
}

TEST_F(CityTest, OnlyTheFirstCityIsFreeHoweverOftenItIsChosen) {
    *HeadQuartersSaveData::Instance() = {};
    HeadQuartersSaveData::Save();
    SetPlayer(1'000, 0, 1);
    Open(ui::screens::map);
    for (const char* next :
         {"The next state\nopens early", "The next state\nopens later", "The next state\nopens much later"}) {
        EXPECT_TRUE(player::Sees(next)) << "south, west and centre are told apart";
    }
    player::Tap("Choose"); // the south
    const Ref<CitySelectionMenu> menu = Scenes::FindFirst<CitySelectionMenu>();
    menu->_chooseBtn->Click();
    menu->_chooseBtn->Click(); // before the reward shows
    player::Wait();
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 1);
    EXPECT_EQ(HeadQuartersSaveData::Instance()->headQuartersID, TerrainID::Chennai);
    EXPECT_TRUE(career::StatePermitData::IsStatePermitBought(StateID::Tamil_Nadu));
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000);
}

} // namespace menus
