// Hired drivers take contracts over, also while the game is closed.

#include "engine/core/ElapsedTime.h"
#include "engine/core/Log.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/records/JobOrder.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/jobs/JobStart.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using company::EmployeeID;
using company::EmployeeSaveData;
using garage::GarageSaveData;
using jobs::ContractLocks;
using jobs::DriverTrips;

namespace menus {
namespace {

class DriverTest : public MenuTest {
protected:
    DriverTest() {
        WallClock::Set(DateTime::FromDate(2026, 5, 4, 12, 0, 0, ClockKind::Utc));
        Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
        GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), bus);
        PlayerData::Instance()->cash = 45'000;
        PlayerData::Save();
        jobs::JobSaveData::Instance()->jobLevelDatas.clear();
        OpenMenu();
        Tap("Jobs");
        const jobs::JobLevelData& first = jobs::JobSaveData::Instance()->jobLevelDatas.front();
        company::HeadQuartersSaveData::RegisterCities({first.sourceID, first.destinationID});
        company::HeadQuartersSaveData::SetBranchOfficeAsBought(first.sourceID);
        company::HeadQuartersSaveData::SetBranchOfficeAsBought(first.destinationID);
        Tap("Drivers");
        Tap("Driver Slot 1");
        Tap("Unlock Slot"); // for 25,000
    }
    ~DriverTest() override { WallClock::UseSystemClock(); }

    static void OpenDrivers() {
        OpenMenu();
        Tap("Jobs");
        Tap("Drivers");
    }
    static void HireDriver() {
        Tap("Hire Driver");
        Tap("Hire");
        Tap("Continue");
    }
    void SendArjun() const {
        EXPECT_FALSE(Sees(" XP")) << "only who drives himself learns something";
        EXPECT_TRUE(Sees("20h")) << "he takes his time, whatever the way";
        Tap("Send Arjun");
        if (Sees("Your Last Bus")) {
            EXPECT_TRUE(IsBusHere());
            Tap("Send");
        }
    }
    bool IsBusHere() const {
        return GarageSaveData::TryGetTruckSaveData(bus)->truckAvailableState ==
               garage::GarageItemAvailableState::Available;
    }

    std::string bus;
};

} // namespace

TEST_F(DriverTest, OneIsHiredAndEarnsWhileTheGameIsClosed) {
    Tap("Meena");
    Tap("Hire Driver");
    EXPECT_TRUE(Sees("Insufficient Cash"));
    EXPECT_TRUE(Sees("Go to Store"));
    PressBack();
    Tap("Arjun");
    HireDriver();
    EXPECT_EQ(PlayerData::Instance()->cash, 7'500);
    EXPECT_FALSE(Sees("Kavya")) << "there is room for one";
    EXPECT_TRUE(Sees("Driver Slot 2"));

    Tap("Assign Job");
    const jobs::JobLevelData job = jobs::JobSaveData::Instance()->jobLevelDatas.front();
    const int pay = ContractLocks::GetPay(job, true);
    EXPECT_NEAR(pay, job.reward - job.distanceInMeters / 1500.0f, 50) << "in any bus";
    EXPECT_EQ(pay % 100, 0);
    SendArjun();
    EXPECT_TRUE(Sees(NewJobCard::GetRoute(job)));
    EXPECT_TRUE(Sees("19h 5")) << "of twenty";
    EXPECT_FALSE(IsBusHere());
    const auto& board = jobs::JobSaveData::Instance()->jobLevelDatas;
    EXPECT_EQ(std::ranges::count(board, job.id, &jobs::JobLevelData::id), 0);
    Tap("Contracts");
    EXPECT_TRUE(Sees("On the road")) << "the only bus is";
    Tap("What it needs");
    Tap("Driver Menu");
    EXPECT_TRUE(Sees("Call back"));

    WallClock::Set(DateTime::FromDate(2026, 5, 5, 7, 50, 0, ClockKind::Utc));
    Restart();
    OpenDrivers();
    EXPECT_FALSE(Sees("Claim"));
    WallClock::Set(DateTime::FromDate(2026, 5, 5, 8, 1, 0, ClockKind::Utc));
    Wait();
    EXPECT_TRUE(Sees("Finished")) << "before his eyes";
    Tap("Claim");
    EXPECT_NEAR(PlayerData::Instance()->cash, 7'500 + pay, 1);
    EXPECT_TRUE(IsBusHere());
    EXPECT_NEAR(GarageSaveData::TryGetTruckSaveData(bus)->kilometersDriven, job.distanceInMeters / 1000.0f, 0.1f);
    Restart();
    OpenDrivers();
    EXPECT_TRUE(Sees("Waits for a job"));
    EXPECT_NEAR(PlayerData::Instance()->cash, 7'500 + pay, 1) << "once";
}

TEST_F(DriverTest, WhoIsCalledBackEarnsNothingAndAnAdvertisementSavesTime) {
    HireDriver();
    Tap("Assign Job");
    SendArjun();
    Tap("-30 Mins");
    Wait(services::AdController::adSeconds + 0.5);
    EXPECT_TRUE(Sees("19h 2"));
    Tap("Call back");
    EXPECT_FALSE(IsBusHere());
    Tap("Bring it home");
    EXPECT_TRUE(IsBusHere());
    EXPECT_TRUE(Sees("Waits for a job"));
    EXPECT_EQ(PlayerData::Instance()->cash, 7'500);
    EXPECT_GT(GarageSaveData::TryGetTruckSaveData(bus)->kilometersDriven, 10.0f) << "a part of the way";
}

TEST_F(DriverTest, AdvertisementsSaveTheTimeOfWhoWasChosen) {
    Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), bus);
    EmployeeSaveData::AddNumberOfEmployeeCanBuyCount();
    for (const EmployeeID driver : {EmployeeID::Arjun, EmployeeID::Kavya}) {
        EmployeeSaveData::Hire(driver);
        const jobs::JobLevelData& job = jobs::JobSaveData::Instance()->jobLevelDatas.front();
        ASSERT_TRUE(DriverTrips::Begin({.job = job, .busID = ContractLocks::ChooseBus(job, true), .driver = driver}));
    }
    OpenDrivers();
    Tap("Kavya");
    for (int i = 0; i < 2; ++i) {
        Tap("-30 Mins");
        Wait(services::AdController::adSeconds + 0.5);
    }
    EXPECT_TRUE(Sees("19h 5")) << "Arjun's twenty hours";
    EXPECT_TRUE(Sees("12h 1")) << "an hour less than Kavya's 13h 20m";
}

// He needs no slot. A driver who is on the road when his half hour is over still brings his pay.
TEST_F(DriverTest, OneComesForAnAdvertisementAndGoesAgain) {
    EmployeeSaveData::Hire(EmployeeID::Arjun);
    OpenDrivers();
    const auto watchAd = [] {
        Tap("Ravi");
        Tap("Hire Driver");
        Tap("Hire");
        Wait(services::AdController::adSeconds + 0.5);
        Tap("Continue");
    };
    watchAd();
    EXPECT_EQ(EmployeeSaveData::GetNoOfEmployeesBought(), 1);
    EXPECT_EQ(career::MilestoneManager::TaskResolvers[career::TaskType::HireDriver](), 2) << "he counts, too";
    WallClock::Set(WallClock::GetUtcNow().AddMinutes(31));
    OpenDrivers();
    EXPECT_TRUE(Sees("For an ad")) << "he has gone, and may come again";
    watchAd();
    const jobs::JobLevelData& job = jobs::JobSaveData::Instance()->jobLevelDatas.front();
    ASSERT_TRUE(
        DriverTrips::Begin({.job = job, .busID = ContractLocks::ChooseBus(job, true), .driver = EmployeeID::Ravi}));
    WallClock::Set(WallClock::GetUtcNow().AddHours(11));
    OpenDrivers();
    const int cash = PlayerData::Instance()->cash;
    Tap("Claim");
    EXPECT_GT(PlayerData::Instance()->cash, cash);
    EXPECT_FALSE(EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID::Ravi));
}

// The clock can't be trusted: while the game runs it ends no trip.
TEST_F(DriverTest, SettingTheClockOnBringsNobodyHome) {
    HireDriver();
    Tap("Assign Job");
    SendArjun();
    Wait();
    TurnWallClock(TimeSpan::FromDays(2));
    Wait();
    EXPECT_TRUE(Sees("19h 5"));
    EXPECT_FALSE(Sees("Claim"));
}

TEST_F(DriverTest, TheirOwnScreenShowsThemOnTheMapAndLetsThemGo) {
    HireDriver();
    Tap("Assign Job");
    SendArjun();
    const auto open = [] {
        ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::drivers, ui::ScreenParameter::OpenExclusive());
        Wait();
    };
    open();
    EXPECT_TRUE(Sees("Drivers 1/1"));
    EXPECT_TRUE(Sees("HQ level 2"));
    Tap("Arjun");
    Tap("Call back");
    Tap("Bring it home");
    EXPECT_TRUE(IsBusHere());
    Tap("Let go");
    Tap("Say goodbye");
    EXPECT_TRUE(Sees("Drivers 0/1"));
    EXPECT_TRUE(Sees("Tap To Hire A Driver"));
}

TEST_F(DriverTest, WhoHasNoSlotYetIsOfferedOneAndThenTheDriver) {
    EmployeeSaveData::Instance()->slots = {};
    PlayerData::Instance()->cash = 37'499;
    ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::drivers, ui::ScreenParameter::OpenExclusive());
    Wait();
    Tap("Hire somebody");
    Tap("12,500");
    EXPECT_FALSE(Sees("Driver Limit is Exceeded")) << "he has none";
    EXPECT_TRUE(Sees("Unlock the first one"));
    EXPECT_TRUE(Sees("40,000 or more, with its slot"));
    EXPECT_TRUE(Sees("too little for a driver"));
    Tap("No");
    PlayerData::Instance()->cash = 40'000;
    Tap("12,500");
    EXPECT_FALSE(Sees("too little for a driver"));
    Tap("Unlock Slot");
    EXPECT_TRUE(Sees("Hire Arjun?"));
    EXPECT_TRUE(Sees("Your last free bus"));
    Tap("Hire");
    EXPECT_EQ(PlayerData::Instance()->cash, 2'500);
    EXPECT_EQ(EmployeeSaveData::GetNoOfEmployeesBought(), 1);
}

TEST_F(DriverTest, WhoPaysForADriverReadsFirstWhetherABusIsFree) {
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    std::string other;
    GarageSaveData::CreateTruckSaveData(GarageSaveData::TryGetTruckSaveData(bus)->truckBuildSaveData, other);
    EXPECT_EQ(TellOfBusForDriver(), "");
    EmployeeSaveData::HireForAd(EmployeeID::Ravi); // for one trip, which takes a bus away, too
    EXPECT_TRUE(TellOfBusForDriver().starts_with("Your last free bus"));
    EmployeeSaveData::Hire(EmployeeID::Arjun);
    EXPECT_TRUE(TellOfBusForDriver().starts_with("You have no free bus"));
}

TEST_F(DriverTest, WhoHasRentedABusMaySendHisLastOneUnasked) {
    garage::GarageSaveData::RentTruck(garage::VehicleID::KARO_Deluxe);
    Tap("Arjun");
    HireDriver();
    Tap("Assign Job");
    Tap("Send Arjun");
    EXPECT_FALSE(IsBusHere());
}

// Else a second tap would send him away, or begin an advertisement.
TEST_F(DriverTest, ATapInAHurryDoesntPressWhatStandsThereNext) {
    TapTwice(*Find("Hire Driver"));
    TapTwice(*Find("Hire"));
    EXPECT_EQ(PlayerData::Instance()->cash, 7'500);
    Tap("Continue");
    EXPECT_TRUE(Sees("Assign Job"));
    TapTwice(*Find("Assign Job"));
    EXPECT_TRUE(IsBusHere());
    TapTwice(*Find("Send Arjun"));
    EXPECT_TRUE(IsBusHere()) << "the only one, unasked";
    TapTwice(*Find("Send"));
    EXPECT_TRUE(Sees("19h 5")) << "and no advertisement";
}

// Whatever is pressed in the same frame.
TEST_F(DriverTest, WhatWasBoughtIsntPaidForAgain) {
    EmployeeSaveData::AddNumberOfEmployeeCanBuyCount();
    PlayerData::Instance()->cash = 1'000'000;
    const company::EmployeeSO& arjun = *company::EmployeeInfo::Get().TryGetEmployee(EmployeeID::Arjun);
    const DriverDesk desk(*ui::GetScreenController(menuScreens), [] {});
    desk.Hire(arjun);
    desk.Hire(arjun);
    Wait();
    Tap("Hire");
    EXPECT_FALSE(Sees("Hire Arjun?"));
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000'000 - arjun.cost);
    EXPECT_EQ(EmployeeSaveData::GetNoOfEmployeesBought(), 1);
}

TEST_F(DriverTest, ABusThatIsAwayIsntSoldNorOneThatWasSoldDriven) {
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    std::string other;
    GarageSaveData::CreateTruckSaveData(GarageSaveData::TryGetTruckSaveData(bus)->truckBuildSaveData, other);
    EmployeeSaveData::Hire(EmployeeID::Arjun);
    jobs::JobLevelData job = jobs::JobSaveData::Instance()->jobLevelDatas.front();
    ASSERT_TRUE(DriverTrips::Begin({.job = job, .busID = bus, .driver = EmployeeID::Arjun}));
    job.isAdJob = true; // nobody watches one for a driver who is away
    TakeOrder(*ui::GetScreenController(menuScreens), {.job = job, .busID = other, .driver = EmployeeID::Arjun});
    Wait();
    EXPECT_TRUE(Sees("Employee Is Assigned To Another Job"));
    Tap("Okay");
    PlayerData::Instance()->gameLevel = garage::BusDeals::sellBusEnableLevel;
    gameflow::MainMenuController& wallet = *gameflow::MainMenuController::GetInstance();
    garage::BusDeals::Sell(bus, wallet);
    EXPECT_TRUE(GarageSaveData::TryGetTruckSaveData(bus));
    DriverTrips::Abort(EmployeeID::Arjun);
    garage::BusDeals::Sell(other, wallet);
    EXPECT_FALSE(GarageSaveData::TryGetTruckSaveData(other));
    TakeOrder(*ui::GetScreenController(menuScreens), {.job = job, .busID = other}, {});
    Wait();
    EXPECT_TRUE(Sees("This bus was sold. Please choose another one."));
}

TEST_F(DriverTest, AGamepadIsEnough) {
    using enum GamepadButton;
    Input::InjectGamepad(true);
    for (const GamepadButton button : {Right, South, Right, South}) { // from his ticket to the paper beside it, and Yes
        Press(button);
    }
    EXPECT_EQ(PlayerData::Instance()->cash, 7'500);
    for (int i = 0; i < 3; ++i) { // collect the reward, assign a job, this one
        Wait(1.0);                // he looks first
        Press(South);
    }
    EXPECT_TRUE(IsBusHere()) << "the only one, unasked";
    Press(Right);
    Press(South);
    EXPECT_FALSE(IsBusHere());
    for (const GamepadButton button : {Right, Down, South, Right, South}) { // he is asked, and No comes first
        Press(button);
    }
    EXPECT_TRUE(IsBusHere()) << "called back";
    Input::InjectGamepad(false);
}

TEST_F(DriverTest, NobodyIsSentInABusThatIsUnusable) {
    HireDriver();
    GarageSaveData::SetBusCondition(bus, 0.0f);
    jobs::JobSaveData::Instance()->jobLevelDatas.front().isAdJob = true; // nobody watches one for this
    Tap("Assign Job");
    SendArjun();
    EXPECT_TRUE(Sees("BUS CONDITION CRITICAL"));
    EXPECT_TRUE(IsBusHere());
}

TEST_F(DriverTest, RecordsThatDisagreeNeverLeaveABusInTwoPlacesOrNone) {
    HireDriver();
    Tap("Assign Job");
    SendArjun();
    GarageSaveData::TryGetTruckSaveData(bus)->truckAvailableState = garage::GarageItemAvailableState::Available;
    GarageSaveData::Save(); // as when an older garage was restored
    OpenMenu();
    EXPECT_FALSE(IsBusHere());
    EmployeeSaveData::Instance()->employeeSaveDatas.clear(); // as when this file was lost
    EmployeeSaveData::Save();
    OpenMenu();
    EXPECT_TRUE(IsBusHere());
}

TEST_F(DriverTest, WhatIsLeftAtHomeMayBeOfARetiredModel) {
    const engine::LogRecorder log;
    const auto old = GarageSaveData::TryGetTruckSaveData(bus);
    std::string current;
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    GarageSaveData::CreateTruckSaveData(old->truckBuildSaveData, current);
    old->truckBuildSaveData.chasisSaveData.chasisID = garage::ChasisID::None;
    Tap("Arjun");
    HireDriver();
    Tap("Assign Job");
    SendArjun();
    EXPECT_FALSE(GarageSaveData::GetHomeScreenBus());
    ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::garage, ui::ScreenParameter::OpenExclusive());
    Wait();
    EXPECT_TRUE(Sees("Buses Owned: 2"));
    EXPECT_TRUE(Sees("An older model, only for sale"));
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace menus
