// Screens of earlier versions: they open, and sell for real.

#include "game/older/screens/OlderScreens.h"

#include "engine/core/Console.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/foundation/time/TimerManager.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/records/JobOrder.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/older/screens/company/OlderMapPage.h"
#include "game/older/screens/company/StatePermitMenuController.h"
#include "game/older/screens/garage/TruckBuilderMenu.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using foundation::CashFormatUtility;
using garage::GarageSaveData;
using menus::menuScreens;
using menus::MenuTest;
using menus::NewJobCard;

namespace older {
namespace {

class OlderScreensTest : public MenuTest {
protected:
    static void Open(const std::string& name) {
        std::string output;
        ASSERT_TRUE(engine::Console::Run("older.show " + name, output)) << output;
        Wait();
    }
    static void Give(int cash) {
        PlayerData::Instance()->cash = cash;
        PlayerData::Save();
    }
    static std::string AddBus(const char* model) {
        std::string uniqueID;
        GarageSaveData::AddNumberOfTruckCanBuyCount();
        EXPECT_TRUE(GarageSaveData::CreateTruckSaveData(
            garage::GarageInfo::Get().truckInfo->GetBusSO(model)->GenerateBaseTruck(), uniqueID));
        return uniqueID;
    }
    static garage::CustomizationItemState GetState(const std::string& bus, garage::CustomizationZoneType zone,
                                                   garage::CustomizablePartType part, int style) {
        const garage::GarageCustomizationsParameter option{garage::CustomizationAreaType::Exterior, zone, part,
                                                           static_cast<garage::CustomizationType>(style)};
        return GarageSaveData::TryGetTruckSaveData(bus)
            ->TryGetExteriorCustomizationState(option)
            ->customizationItemState;
    }
};

} // namespace

TEST_F(OlderScreensTest, AllOpenForWhoHasNothingAndForWhoHasABus) {
    for (const bool hasBus : {false, true}) {
        if (hasBus) {
            AddBus("Capela");
        }
        for (const std::string& name : GetOlderScreens()) {
            SCOPED_TRACE(name);
            Open(name);
            const auto open = ui::GetScreenController(menuScreens)->GetOpenScreens();
            EXPECT_EQ(std::ranges::count(open, name, [](const auto& screen) { return screen->GetName(); }), 1);
            PressBack();
            Wait();
        }
    }
}

TEST_F(OlderScreensTest, ACartIsPaidAtOnceAndWhatWasTakenOutOfItIsNot) {
    using garage::CustomizablePartType;
    using garage::CustomizationItemState;
    using garage::CustomizationZoneType;
    const std::string bus = AddBus("Ashvin Deluxe");
    Give(10'000);
    Open("First Customization");
    Tap("Tyres 1");
    Tap("Body");
    Tap("Front Guard 1");
    Tap("Front Top Carrier 1");
    Tap("Check out");
    EXPECT_TRUE(Sees("14,100"));
    Tap("Buy");
    EXPECT_TRUE(Sees("Insufficient"));
    PressBack();
    PressBack();
    EXPECT_TRUE(Sees("Check out")) << "back among the parts, with all that was chosen";
    Tap("Check out");
    Tap("Front Guard 1");
    EXPECT_TRUE(Sees("9,400"));
    Tap("Buy");
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 600);
    const auto getState = [&bus](CustomizationZoneType zone, CustomizablePartType part, int style) {
        return GetState(bus, zone, part, style);
    };
    EXPECT_EQ(getState(CustomizationZoneType::Wheel, CustomizablePartType::Tyres, 1), CustomizationItemState::Equipped);
    EXPECT_EQ(getState(CustomizationZoneType::Body, CustomizablePartType::Front_Top_Carrier, 1),
              CustomizationItemState::Equipped);
    EXPECT_EQ(getState(CustomizationZoneType::Body, CustomizablePartType::Front_Guard, 1),
              CustomizationItemState::NotBought);
}

TEST_F(OlderScreensTest, ABusIsPutTogetherAndEachStepStaysOpenUntilItIsPaid) {
    PlayerData::Instance()->gameLevel = 30;
    Give(1'000'000);
    Open("Builder");
    Tap("TARO");
    for (int step = 0; step < 5; ++step) {
        Tap("Next");
    }
    EXPECT_TRUE(Sees("Buy"));
    engine::Input::InjectTap(GetMiddle(*engine::Scenes::FindFirst<TruckBuilderMenu>()->_tabs->buttons.at(4)));
    Wait();
    Tap("Next");
    Tap("Buy");
    Restart();
    EXPECT_EQ(GarageSaveData::Instance()->truckSaveDatas.size(), 1u);
    EXPECT_LT(PlayerData::Instance()->cash, 1'000'000);
}

TEST_F(OlderScreensTest, APermitBringsItsOfficesAndOpensAtItsLevel) {
    Open("Permits Kerala"); // it is made then
    const auto permits =
        ui::GetScreenController(menuScreens)->TryGetScreen<StatePermitMenuController>(ui::screens::permits);
    Wait();
    EXPECT_EQ(permits->StateName->GetText(), "Kerala");
    PressBack();
    Wait();
    const auto show = [&](int level) {
        PlayerData::Instance()->gameLevel = level;
        career::LevelSystemSO::SetToldLevel(level);
        Give(1'000'000);
        permits->SetSelectedCard(world::StateID::Karnataka);
        Open("Permits");
    };
    show(1);
    EXPECT_FALSE(Sees("Assam")) << "no city is there";
    Tap("Opens at level 2");
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000'000);
    PressBack();
    Wait();
    show(2);
    const int price = permits->GetPrice(career::GetStateInfo(world::StateID::Karnataka));
    EXPECT_TRUE(Sees(CashFormatUtility::ToCashFormat(price)));
    Tap("Buy permit");
    Wait(2); // the top bar counts
    EXPECT_TRUE(Sees(CashFormatUtility::ToCashFormat(1'000'000 - price)));
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000'000 - price);
    EXPECT_TRUE(company::HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Bengaluru));
}

TEST_F(OlderScreensTest, AWholeLookCostsOnlyWhatTheBusLacks) {
    const std::string bus = AddBus("Capela");
    garage::LookShop shop(bus);
    shop.Add(*garage::GarageSkinPackageInfo::GetPackagesFor(garage::VehicleID::Bharat_Brenn_1824).front());
    const int whole = shop.GetTotalCost().buyingValue;
    const garage::LookOffer wheels = shop.GetPicked().front();
    Give(whole);
    shop.ResetCart();
    shop.Add(wheels);
    ASSERT_TRUE(shop.BuyAll(*gameflow::MainMenuController::GetInstance()));
    EXPECT_EQ(PlayerData::Instance()->cash, whole - wheels.price->buyingValue);

    Open("First Customization");
    Tap("Packages");
    Tap("Old Copper");
    EXPECT_TRUE(Sees(CashFormatUtility::ToCashFormat(whole - wheels.price->buyingValue)));
    Tap("Buy");
    EXPECT_EQ(PlayerData::Instance()->cash, 0);
    EXPECT_TRUE(Sees("On your bus"));
}

TEST_F(OlderScreensTest, ANewBusComesInTheColourThatWasChosenForIt) {
    Give(29'700);
    Open("First Showroom");
    Tap("Ashvin Deluxe");
    Tap("Colours");
    Tap("Vermilion");
    EXPECT_TRUE(Sees("29,700"));
    Tap("Buy");
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 0);
    const GarageSaveData::Bus bus = GarageSaveData::GetHomeScreenBus();
    ASSERT_TRUE(bus);
    EXPECT_EQ(garage::SavedColorValues::FromColor(garage::GetOutfit(*bus).livery.body),
              garage::SavedColorValues::FromColor(engine::Color::FromHex(0xD8432F)));
}

TEST_F(OlderScreensTest, AnOfficeCostsWhatIsShownAndGrows) {
    using company::HeadQuartersSaveData;
    const auto price = [] { return static_cast<int>(GetCityInfo(world::TerrainID::Mysore).buyingPrice); };
    career::CreditReward({.things = {{career::GiftKind::HomeState}}}); // as with the first bus
    Give(price());
    Open("Branch Offices");
    country::MapMenu::GetInstance()->onCitySelected(world::CityID::Mysore); // as a tap on the map does
    Wait();
    EXPECT_TRUE(Sees(CashFormatUtility::ToCashFormat(price())));
    const int experience = PlayerData::Instance()->gameExp;
    Tap("Unlock");
    EXPECT_LT(PlayerData::Instance()->cash, price()) << "only the level that it brings pays";
    EXPECT_GT(PlayerData::Instance()->gameExp, experience);
    Tap("Upgrade to Level 2");
    EXPECT_TRUE(Sees("Insufficient"));
    PressBack();
    Give(1'000'000);
    Tap("Upgrade to Level 2");
    EXPECT_TRUE(Sees("Upgrade to Level 3"));
    Restart();
    EXPECT_LT(PlayerData::Instance()->cash, 1'000'000);
    company::BranchOfficeSaveItem office;
    ASSERT_TRUE(HeadQuartersSaveData::TryGetBranchOfficeSaveData(world::TerrainID::Mysore, office));
    EXPECT_EQ(office.currentLevel, 2);

    const auto choose = [](world::CityID city) {
        country::MapMenu::GetInstance()->onCitySelected(city);
        Wait();
    };
    choose(world::CityID::Delhi);
    Tap("Unlock");
    EXPECT_TRUE(Sees("Far from your other offices"));
    Tap("Cancel");
    EXPECT_FALSE(HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Delhi));
    Tap("Unlock");
    Tap("Unlock anyway");
    EXPECT_TRUE(HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Delhi));

    HeadQuartersSaveData::Instance()->branchOfficeBoughtCount =
        HeadQuartersSaveData::Instance()->branchOfficeCountLimit;
    HeadQuartersSaveData::Save();
    OpenMenu();
    Open("Branch Offices");
    choose(world::CityID::Mangaluru);
    EXPECT_TRUE(Sees("may not have more than"));
    Tap("Unlock");
    EXPECT_FALSE(HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Mangaluru));
}

TEST_F(OlderScreensTest, WhoHasNoCompanyFoundsOneInTheStateOfHisChoice) {
    using company::HeadQuartersSaveData;
    *HeadQuartersSaveData::Instance() = {};
    HeadQuartersSaveData::Save();
    Open("Headquarters City");
    Tap("Gujarat");
    Tap("Choose a city");
    Tap("Limdi");
    Tap("Found your company here");
    EXPECT_TRUE(Sees("Your headquarters"));
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtTerrainID(), std::vector{world::TerrainID::Limdi});
    EXPECT_EQ(jobs::JobSaveData::Instance()->prefferdState, world::StateID::Gujarat);
}

TEST_F(OlderScreensTest, AllPartsOfABusAreMendedAtOnceAndRunsArePaid) {
    const std::string bus = AddBus("Taro Town");
    GarageSaveData::ApplyDamage(bus, 3000.0f, 3000.0f);
    const int price = garage::BusDeals::GetPriceOfAllRepairs(*GarageSaveData::TryGetTruckSaveData(bus));
    ASSERT_GT(price, 0);
    Give(price);
    Open("Buses and Runs");
    EXPECT_TRUE(Sees(CashFormatUtility::ToCashFormat(price)));
    Tap("Repair all");
    EXPECT_EQ(PlayerData::Instance()->cash, 0);
    EXPECT_FALSE(Sees("Repair all"));

    using company::EmployeeSaveData;
    EmployeeSaveData::Hire(company::EmployeeID::Arjun);
    const jobs::JobLevelData job = jobs::JobSaveData::Instance()->jobLevelDatas.front();
    ASSERT_TRUE(jobs::DriverTrips::Begin({.job = job, .busID = bus, .driver = company::EmployeeID::Arjun}));
    Tap("Runs");
    EXPECT_TRUE(Sees("On the road"));
    Tap("Claim");
    EXPECT_EQ(PlayerData::Instance()->cash, 0) << "he is still away";
    const company::EmployeeSaveItem run = *EmployeeSaveData::TryGetEmployeeSaveData(company::EmployeeID::Arjun);
    foundation::TimerManager::GetInstance()->ReduceTime(run.GetTimerID(), foundation::TimeClass(100, 0, 0.0f));
    Wait(1.5);
    Tap("Claim");
    EXPECT_EQ(PlayerData::Instance()->cash, run.rewardCash);
    EXPECT_TRUE(Sees("None of your drivers"));
}

TEST_F(OlderScreensTest, WhoHasNoBusIsLedToQuickJobs) {
    Open("Kinds of Work");
    Tap("Company jobs");
    Tap("Choose");
    Tap("Quick Job");
    EXPECT_EQ(ui::GetScreenController(menuScreens)->GetActiveScreen(), ui::screens::jobs.GetId());
    EXPECT_TRUE(Sees(NewJobCard::GetRoute(jobs::JobSaveData::Instance()->quickJobsData.front())));
}

TEST_F(OlderScreensTest, OlderBoardsAreOfferedAndStayWhenTheyCanBeDriven) {
    const auto boards = [] { return jobs::JobSaveData::Instance(); };
    Open("Job Boards");
    Tap("By level");
    Tap("Put on the board");
    EXPECT_EQ(boards()->quickJobsData.size(), 4u);
    EXPECT_EQ(std::ranges::count(boards()->quickJobsData, true, &jobs::JobLevelData::isAdJob), 1);
    for (const char* generator : {"By level", "By state"}) {
        SCOPED_TRACE(generator);
        Tap(generator);
        Tap("Contracts");
        Tap("Put on the board");
        const std::string first = boards()->jobLevelDatas.at(0).id;
        const auto isLong = [](const jobs::JobLevelData& job) { return job.distanceType >= jobs::DistanceType::Long; };
        EXPECT_TRUE(std::ranges::any_of(boards()->jobLevelDatas, isLong) || generator == std::string("By state"));
        Restart();
        OpenMenu();
        EXPECT_EQ(boards()->jobLevelDatas.at(0).id, first) << "a board without a fault isn't made anew";
        Open("Job Boards");
    }
}

TEST_F(OlderScreensTest, AChestCostsItsGemsAndItsContentsArriveAtOnce) {
    PlayerData::Instance()->gems = 2;
    Give(100);
    Open("Chests");
    Tap("Silver chest");
    Tap("Open");
    EXPECT_TRUE(Sees("Insufficient"));
    PressBack();
    EXPECT_EQ(PlayerData::Instance()->gems, 2);
    Tap("Bronze chest");
    Tap("Open");
    Restart(); // before he has collected the card
    EXPECT_EQ(PlayerData::Instance()->gems, 0);
    EXPECT_GE(PlayerData::Instance()->cash, 100 + 3 * 2500);
}

TEST_F(OlderScreensTest, GemsBuyOneLevelAtATime) {
    PlayerData::Instance()->gems = 1'000;
    PlayerData::Instance()->gameLevel = 3;
    PlayerData::Save();
    Open("First Skill Tree");
    Tap("Levels");
    Tap("Level up to 4");
    Restart();
    EXPECT_EQ(PlayerData::Instance()->gameLevel, 4);
    EXPECT_LT(PlayerData::Instance()->gems, 1'000);
}

TEST_F(OlderScreensTest, TheFirstSettingsAreTodays) {
    using foundation::SettingsSaveData;
    SettingsSaveData::Change([](auto& settings) { settings.graphicsSaveData.Preset = foundation::QualityPreset::Low; });
    int heard = 0;
    const auto listener = SettingsSaveData::OnChanged.Add([&heard](const SettingsSaveData&) { ++heard; });
    Open("First Settings");
    Tap("Layout");
    Tap("Layout 2");
    Tap("Music");
    Tap("25 %");
    Tap("Graphics");
    EXPECT_TRUE(Sees("250 m")) << "that one saw in the lowest quality";
    Tap("Traffic");
    Tap("Medium");
    SettingsSaveData::OnChanged.Remove(listener);
    EXPECT_EQ(heard, 3);
    Tap("Cloud");
    Tap("Sign in");
    Wait(1);
    EXPECT_TRUE(Sees("Cloud folder"));
    Restart();
    EXPECT_EQ(SettingsSaveData::Instance()->graphicsSaveData.AICount, 20);
    EXPECT_EQ(SettingsSaveData::Instance()->layOutType, foundation::LayOutType::Layout2);
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 0.25f);
}

TEST_F(OlderScreensTest, TheFirstEndScreenPaysOnceWhatItCountsDownTo) {
    std::string output;
    EXPECT_FALSE(engine::Console::Run("older.show First End Screen", output)) << "there is no ride";
    Give(50);
    engine::World::Clear();
    engine::Scenes::Load("ride end");
    engine::World::Step();
    gameflow::BundleSceneLoader::Create();
    ASSERT_TRUE(engine::Console::Run("ride.end 8000 0 300 200 4 0", output)) << output;
    Wait();
    ASSERT_TRUE(engine::Console::Run("older.show First End Screen", output)) << output;
    Wait(7);
    EXPECT_TRUE(Sees("7,500"));
    TapTwice("Continue");
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 7'550);
}

TEST_F(OlderScreensTest, TheGuidePointsAtARealButtonWhichThenWorks) {
    Open("Guide");
    Wait();
    EXPECT_TRUE(Sees("Your yard, on a quiet morning."));
    Wait(2);     // she comes in
    Tap("Asha"); // completes the line
    EXPECT_TRUE(Sees("Hello! I am Asha, and I keep the books here."));
    Tap("Tap to continue");
    Tap("Without work");
    Tap("Tap to continue");
    Wait(3); // she goes, comes again, and has said it
    Tap("Tap to continue");
    Wait();
    EXPECT_TRUE(Sees("All the jobs are on this board."));
    Tap("Jobs");
    EXPECT_EQ(ui::GetScreenController(menuScreens)->GetActiveScreen(), ui::screens::jobs.GetId());
    PressBack();
    Wait();
    EXPECT_EQ(ui::GetScreenController(menuScreens)->GetActiveScreen(), ui::screens::home.GetId()) << "she begins anew";
}

} // namespace older
