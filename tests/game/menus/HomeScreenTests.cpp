// The home screen: savings for the first bus, what opens by itself, and the strips over its buttons.

#include "engine/core/DateTime.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/home/HomeTiles.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using gameflow::Greetings;

namespace menus {
namespace {

class HomeScreenTest : public MenuTest {
protected:
    ~HomeScreenTest() override {
        for (const char* name : {"first", "second", "third", "broken"}) {
            Greetings::Remove(name);
        }
        engine::StoredSettings::DeleteKey("MoneyFill");
        engine::WallClock::UseSystemClock();
    }
};

// On which screens he has tapped on his money.
struct TapReports : analytics::IAnalyticsBackend,
                    analytics::IAnalyticsLogger<analytics::PostOnboardingJourneyEventArgs> {
    TapReports() { analytics::AnalyticsManagerWrapper::GetLogger().AddLogger(*this); }
    ~TapReports() override { analytics::AnalyticsManagerWrapper::GetLogger().RemoveLogger(*this); }
    void LogEvent(const analytics::PostOnboardingJourneyEventArgs& event) override {
        if (event.eventName == "top_bar_tap") {
            screens.push_back(event.screenName + " " + event.target);
        }
    }

    std::vector<std::string> screens;
};

std::vector<std::string> opened;
bool isFirstDue = true;

} // namespace

TEST_F(HomeScreenTest, MoneyLeadsToTheStoreAndTheReportSaysFromWhere) {
    const TapReports reports;
    for (int i = 0; i < 2; ++i) { // the second time the store is there at once
        TapIcon("Gem Add");
        EXPECT_TRUE(Sees("One gem"));
        PressBack();
    }
    EXPECT_EQ(reports.screens, (std::vector<std::string>{"home_screen gem_add", "home_screen gem_add"}));
}

TEST_F(HomeScreenTest, SavingsShowUntilThereIsABusAndNeverAgain) {
    Wait(2);
    EXPECT_TRUE(Sees("5,000/25,000"));
    Wait(7);
    PlayerData::Instance()->cash = 40'000;
    PlayerData::Save();
    OpenMenu();
    Wait(2);
    EXPECT_TRUE(Sees("40,000/25,000"));
    Tap("Your first bus");
    EXPECT_TRUE(Sees("Ashvin Deluxe")) << "enough: the card leads to the showroom";

    std::string id;
    engine::Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Private_Deluxe_3x2, model);
    garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id);
    OpenMenu();
    Wait(2);
    EXPECT_FALSE(Sees("/25,000"));
    garage::GarageSaveData::Instance()->truckSaveDatas.clear();
    OpenMenu();
    Wait(2);
    EXPECT_FALSE(Sees("/25,000")) << "who has had one knows";
}

TEST_F(HomeScreenTest, PayThatWasNeverTakenCountsForLevelAndTaskAtOnce) {
    PlayerData::Instance()->unclaimedPay = {.cash = 8'000, .experience = 10, .report = {}};
    PlayerData::Save();
    gameflow::Greetings::Remove("level up"); // it would lie over them
    OpenMenu();
    Wait(2);
    EXPECT_TRUE(Sees("Your last ride earned 8,000"));
    Tap("Ok");
    EXPECT_TRUE(Sees("Level 2"));
    EXPECT_TRUE(Sees("8,000 / 10,000")) << "the task that is nearest to its end";
}

TEST_F(HomeScreenTest, AnEventThatBeginsMeanwhileHasItsTile) {
    std::string id;
    engine::Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Private_Deluxe_3x2, model);
    garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id);
    engine::WallClock::Set(engine::DateTime::FromDate(2031, 3, 20, 9, 0, 0, engine::ClockKind::Local).ToUtc());
    career::DailyRewardSaveData::Claim(); // else it opens
    OpenMenu();
    Wait(3);
    PressBack(); // from what he has done
    Wait(1);
    TapIcon("More");
    EXPECT_FALSE(Sees("1d 23h"));
    career::LiveEventSystemSO::Get().Begin(2);
    Wait(2);
    EXPECT_TRUE(Sees("1d 23h")) << "how long it lasts";
    EXPECT_TRUE(Sees("Store")) << "what he has opened stays open";
    Tap("1d 23h");
    EXPECT_TRUE(Sees("1d 23h left"));
    PlayerData::Instance()->gems = 100;
    TapTwice("Next level", 2 / 60.0);
    TapTwice("Buy", 2 / 60.0);
    EXPECT_EQ(PlayerData::Instance()->gems, 80) << "one level, not the next one, too";
    Wait(1);
    PressBack(); // collects what he has won, and stays
    Wait(2);
    engine::WallClock::Set(engine::DateTime::FromDate(2031, 3, 25, 9, 0, 0, engine::ClockKind::Local).ToUtc());
    Wait();
    EXPECT_TRUE(Sees("This event is over"));
    EXPECT_FALSE(Sees("Next level")) << "there is nothing left to buy";
}

TEST_F(HomeScreenTest, TheArrowDownLeadsFromMoreToWhatItHasOpened) {
    TapIcon("More");
    const engine::Ref<HomeTiles> tiles = engine::Scenes::FindFirst<HomeTiles>();
    const auto more = tiles->row->FindChild("More")->GetComponent<engine::Selectable>();
    const engine::Ref<engine::Selectable> next = ui::FocusArea::FindNext(*more, {0, -1});
    ASSERT_TRUE(next);
    EXPECT_EQ(next->GetObject().GetName(), "Store");
}

TEST_F(HomeScreenTest, WithoutABusTheGarageOffersTheTwoWaysToOne) {
    Tap("My buses");
    EXPECT_TRUE(Sees("No Buses Owned"));
    Tap("Quick Job");
    EXPECT_TRUE(Sees("Quick jobs"));
}

TEST_F(HomeScreenTest, AtLevelThreeWhoKeepsNoCopiesIsToldOnceWhereHeCan) {
    AddHomeGreetings();
    for (const char* name : {"level up", "milestone", "daily reward", "event reward"}) {
        Greetings::Remove(name);
    }
    const auto isTold = [](int level) {
        PlayerData::Instance()->gameLevel = level;
        PlayerData::Save();
        OpenMenu();
        Wait(3);
        return Sees("Sign In Required");
    };
    EXPECT_FALSE(isTold(2));
    EXPECT_TRUE(isTold(3));
    Tap("Sign In");
    EXPECT_TRUE(Sees("Cloud folder"));
    EXPECT_FALSE(isTold(3));
}

TEST_F(HomeScreenTest, OneThingAtATimeOpensByItself) {
    opened.clear();
    isFirstDue = true;
    const auto add = [](const char* name, int order, bool isReminder, bool (*isDue)(), void (*open)()) {
        Greetings::Add({.name = name, .order = order, .isReminder = isReminder, .isDue = isDue, .open = open});
    };
    const auto always = [] { return true; };
    add("second", 5, true, always, [] { opened.push_back("second"); });
    add("third", 6, true, always, [] { opened.push_back("third"); });
    add("broken", 1, false, [] { return throw std::runtime_error("no"), true; }, [] {});
    add("first", 2, false, [] { return isFirstDue; }, [] { opened.push_back("first"); });
    Greetings::BeginVisit();

    EXPECT_TRUE(Greetings::OpenNext());
    EXPECT_TRUE(Greetings::OpenNext());
    EXPECT_FALSE(Greetings::OpenNext()) << "one reminder a visit is enough";
    EXPECT_EQ(opened, (std::vector<std::string>{"first", "second"}));
    isFirstDue = false;
    Greetings::BeginVisit();
    EXPECT_TRUE(Greetings::OpenNext());
    EXPECT_EQ(opened.back(), "second");

    // On the screen: none behind the loading screen or over a pop-up, and each once while the menu stands.
    opened.clear();
    isFirstDue = true;
    World::Clear();
    gameflow::BundleSceneLoader::Create();
    gameflow::BundleSceneLoader& loader = *gameflow::BundleSceneLoader::GetInstance();
    loader.FakeLoading(gameflow::BundleSceneLoader::MinLoadingTime);
    Scenes::Load("menu");
    Wait(9);
    EXPECT_TRUE(opened.empty()) << "behind the loading screen";
    EXPECT_FALSE(Sees("5,000/25,000")) << "nor do savings slide by";
    ui::ShowPopUp(*ui::GetScreenController(menuScreens), ui::PopUpData::Ok("A question", "Is it late?", {}, "Yes"));
    loader.GiveUpFakeLoading();
    Wait(5);
    EXPECT_TRUE(opened.empty()) << "over a question";
    Tap("Yes");
    Wait(5);
    EXPECT_EQ(opened, std::vector<std::string>{"first"});
}

TEST_F(HomeScreenTest, WhatWasPressedForItDoesNothingInWhatOpensByItself) {
    opened.clear();
    isFirstDue = false;
    const auto open = [] {
        const auto answer = [] { opened.push_back("answered"); };
        ui::ShowPopUp(*ui::GetScreenController(menuScreens), ui::PopUpData::Ok("A gift", "For you", answer, "Thanks"));
    };
    Greetings::Add({.name = "first", .order = 2, .isDue = [] { return isFirstDue; }, .open = open});
    const auto hurry = [](engine::Key key) {
        Input::InjectKey(key, true);
        World::Step();
        Input::InjectKey(key, false);
        Wait(0.25);
    };
    hurry(engine::Key::Left);
    isFirstDue = true;
    for (const engine::Key key : {engine::Key::Left, engine::Key::Left, engine::Key::Left, engine::Key::Left,
                                  engine::Key::Enter, engine::Key::Escape}) {
        hurry(key);
    }
    EXPECT_TRUE(Sees("A gift")) << "he was on his way to another button";
    EXPECT_TRUE(opened.empty());
    Wait(1);
    Press(engine::Key::Enter);
    EXPECT_EQ(opened, std::vector<std::string>{"answered"});
}

TEST_F(HomeScreenTest, TheRingBeginsOnTheRideThatWasLeft) {
    const auto left = std::make_shared<gameflow::CheckPointSaveDataItem>();
    garage::GarageSaveData::CreateTruckSaveData(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Taro Town")->GenerateBaseTruck(), left->busID);
    left->isSaveDataAvailable = left->hasCheckPointPose = true;
    left->saveVersion = gameflow::CheckPointSaveDataItem::currentVersion;
    left->job = std::make_shared<jobs::JobLevelData>(jobs::JobSaveData::Instance()->quickJobsData.front());
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    OpenMenu();
    Press(engine::Key::LeftShift);
    ASSERT_TRUE(ui::FocusArea::GetFocus());
    EXPECT_EQ(ui::FocusArea::GetFocus()->GetObject().GetComponentInChildren<engine::Label>()->GetText(),
              "Back to your ride");
    EXPECT_TRUE(Sees("Active")) << "his bus is on the road";
}

TEST_F(HomeScreenTest, WhoHasLostTheRecordOfHisCompanyChoosesItsFirstCityAnew) {
    using company::HeadQuartersSaveData;
    *HeadQuartersSaveData::Instance() = {};
    HeadQuartersSaveData::Save();
    OpenMenu();
    Wait(4);
    Tap("Choose"); // a region
    Wait(1);
    EXPECT_TRUE(Sees("Free"));
    Tap("Choose");
    Wait(2);
    Tap("Collect Reward");
    Wait(2);
    PressBack();
    PressBack();
    Wait(2);
    EXPECT_TRUE(Sees("Jobs"));
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 1);
}

TEST_F(HomeScreenTest, MusicStaysSoftUntilTheLastThingOverTheYardHasGone) {
    const auto screens = ui::GetScreenController(menuScreens);
    const ui::MusicPlayer& music = *gameflow::MainMenuController::GetInstance()->_bgmSource;
    const float usual = music.volume;
    career::ShowReward(*screens, {{.rewardName = "5,000", .isCollectionScreen = true}});
    Wait(1);
    ui::ShowPopUp(*screens, ui::PopUpData::Ok("And then", "There was a question", {}, "Fine"));
    Wait(1);
    Tap("Fine");
    Wait(0.4);
    EXPECT_LT(music.volume, usual / 2) << "there is still a reward to collect";
    Tap("Collect");
    Wait(2);
    EXPECT_EQ(music.volume, usual);
}

TEST_F(HomeScreenTest, WhoGoesBackFromARewardSeesThatHeHasIt) {
    career::ShowReward(*ui::GetScreenController(menuScreens),
                       career::CreditReward({.amounts = {career::ItemBuyValueData::Gems(77)}}).cards);
    Wait(2);
    EXPECT_TRUE(Sees("Collect Reward")) << "money alone is celebrated, too";
    PressBack();
    Wait(2);
    EXPECT_FALSE(Sees("Collect Reward"));
    EXPECT_TRUE(Sees("77"));
}

TEST_F(HomeScreenTest, ATaskThatIsDoneIsToldBeforeWhatWasBoughtForIt) {
    PlayerData::Instance()->noOfTripFinishCount = 2; // it is told from then on
    career::TaskSO task;
    task.taskDescription = "Buy an amenity for a bus";
    career::MilestoneManager::OnTaskFinished.Raise(task);
    ui::ShowToast("Amenity Purchased: AC");
    Wait(2);
    EXPECT_TRUE(Sees("Buy an amenity for a bus"));
    EXPECT_FALSE(Sees("Amenity Purchased: AC")) << "at the same place";
    Wait(4);
    EXPECT_FALSE(Sees("Buy an amenity for a bus"));
    EXPECT_TRUE(Sees("Amenity Purchased: AC"));
}

} // namespace menus
