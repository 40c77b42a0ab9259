// Whoever plays with keys or a gamepad alone gets to everything that a finger could press.

#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/map/CityScreen.h"
#include "game/services/ads/AdController.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusWays.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

#include <gmock/gmock.h>

namespace menus {
namespace {

using namespace player;
using namespace ui;

// On the country's map lists lead to the same cities.
TEST_F(MenuTest, ArrowsLeadToEverything) {
    career::PlayerData::Instance()->gameLevel = 12;
    for (int i = 0; i < 2; ++i) {
        std::string bus;
        garage::GarageSaveData::CreateTruckSaveData(
            garage::GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), bus);
    }
    for (const ScreenName& screen :
         {screens::home, screens::jobs, screens::showroom, screens::garage, screens::company, screens::customization,
          screens::branding, screens::store, screens::dailyReward, screens::headquarters, screens::milestones,
          screens::masterLevel, screens::skillTree, screens::luckySpin, screens::statistics, screens::settings,
          screens::liveEvent}) {
        GetScreenController(menuScreens)->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        Wait(2.0);
        EXPECT_THAT(FindOutOfFocus(), testing::IsEmpty()) << "of " << screen.text;
    }
}

// He presses A, and A again, and has neither paid nor left the page.
TEST_F(MenuTest, WhatACityIsOpenedForIsMarkedAndAsks) {
    career::PlayerData::Instance()->cash = 1'000'000;
    GetScreenController(menuScreens)
        ->UpdateScreen(screens::cities, ScreenParameter::OpenExclusive().SetData(
                                            CityScreenParameters{.HighlightCity = world::CityID::Bengaluru}));
    Wait(2.0);
    Input::InjectGamepad(true);
    for (int i = 0; i < 4; ++i) {
        Press(GamepadButton::South);
        Wait();
        EXPECT_EQ(Sees("No"), i % 2 == 0);
    }
    EXPECT_EQ(career::PlayerData::Instance()->cash, 1'000'000);
    Input::InjectGamepad(false);
}

// Also when his job is gone meanwhile: then the ring is on the one that is chosen in its place.
TEST_F(MenuTest, TheWayBackLeadsToTheJobThatWasChosen) {
    CanvasScreenControllerSO& screens = *GetScreenController(menuScreens);
    screens.UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab));
    Wait(2.0);
    for (const Key key : {Key::Left, Key::Down}) {
        Press(key);
        Wait();
    }
    const NewJobMenu& board = *Scenes::FindFirst<NewJobMenu>();
    const auto getRing = [] {
        const Ref<Selectable> ring = FocusArea::GetFocus();
        const Ref<NewJobCard> card = ring ? ring->GetComponent<NewJobCard>() : Ref<NewJobCard>();
        return card ? card->GetJob().id : "elsewhere";
    };
    const std::string chosen = board.GetCurrentSelectedJob()->id;
    ASSERT_NE(chosen, Scenes::FindFirst<NewJobCard>()->GetJob().id);
    EXPECT_EQ(chosen, getRing()) << "\"Take Job\" takes another one than he has gone to";
    Tap("Drivers");
    Tap("Quick jobs");
    EXPECT_EQ(board.GetCurrentSelectedJob()->id, chosen);
    Press(Key::Left); // brings the ring
    Press(Key::Left);
    for (const bool isGone : {false, true}) {
        screens.UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive());
        Wait(2.0);
        if (isGone) {
            std::erase_if(jobs::JobSaveData::Instance()->quickJobsData,
                          [&](const jobs::JobLevelData& job) { return job.id == chosen; });
        }
        Press(Key::Escape);
        Wait(2.0);
        EXPECT_EQ(board.GetTab(), NewJobMenu::quickJobsTab);
        EXPECT_EQ(board.GetCurrentSelectedJob()->id == chosen, !isGone);
        EXPECT_EQ(getRing(), board.GetCurrentSelectedJob()->id);
    }
}

// Also after a look at one that he can't take yet, far down the list.
TEST_F(MenuTest, WhoWantsAnotherJobFindsTheFirstThatHeCanTake) {
    const auto open = [] {
        GetScreenController(menuScreens)
            ->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab));
        Wait(2.0);
    };
    open();
    NewJobMenu& board = *Scenes::FindFirst<NewJobMenu>();
    const std::string first = board.GetCurrentSelectedJob()->id;
    const auto cards = board._jobs->GetComponentsInChildren<NewJobCard>();
    ASSERT_GT(cards.size(), 5u);
    board.OnJobSelected(jobs::JobLevelData(cards.back()->GetJob()));
    const Ref<ScrollView> list = board._jobs->GetParent()->GetComponent<ScrollView>();
    list->SetNormalizedPosition({0, 0});
    Press(Key::Escape);
    Wait(2.0);
    open();
    EXPECT_EQ(board.GetCurrentSelectedJob()->id, first);
    EXPECT_NEAR(list->GetNormalizedPosition().y, 1.0f, 0.01f) << "it can't be seen";
}

// The notes on the board have changed places meanwhile.
TEST_F(MenuTest, WhoComesBackFromATaskThatIsDoneIsAtItsPay) {
    GetScreenController(menuScreens)->UpdateScreen(screens::milestones, ScreenParameter::OpenExclusive());
    Wait(2.0);
    for (const Key key : {Key::Down, Key::Down, Key::Right, Key::Enter}) {
        Press(key);
        Wait();
    }
    Wait(2.0);
    ASSERT_TRUE(Sees("Taro Town")) << "the last task leads to the showroom";
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::BuyTruck, 1);
    Press(Key::Escape);
    Wait(2.0);
    const Ref<Selectable> ring = FocusArea::GetFocus();
    ASSERT_TRUE(ring);
    EXPECT_EQ(ring->GetComponentInChildren<Label>()->GetText(), "Claim");
}

TEST_F(MenuTest, WhoHasWatchedForOneFreeThingIsAtTheNextOne) {
    GetScreenController(menuScreens)->UpdateScreen(screens::store, ScreenParameter::OpenExclusive());
    Wait(2.0);
    Tap("Free"); // the shelf
    for (const Key key : {Key::LeftShift, Key::Down, Key::Enter}) {
        Press(key);
        Wait();
    }
    Wait(services::AdController::adSeconds + 2.0);
    ASSERT_TRUE(Sees("03:59")) << "he has taken the first one";
    const Ref<Selectable> ring = FocusArea::GetFocus();
    ASSERT_TRUE(ring);
    EXPECT_EQ(ring->GetComponentInChildren<Label>()->GetText(), "Free");
    EXPECT_FALSE(ring->GetComponentInParents<NamedTabs>());
}

TEST_F(MenuTest, WhoLeavesAStateOfTheMapIsAtItsRow) {
    GetScreenController(menuScreens)->UpdateScreen(screens::cities, ScreenParameter::OpenExclusive());
    Wait(2.0);
    for (const Key key : {Key::Down, Key::Down, Key::Enter, Key::Escape}) {
        Press(key);
        Wait();
    }
    ASSERT_TRUE(Sees("Your country"));
    EXPECT_EQ(FocusArea::GetFocus()->GetObject().GetName(), "Kerala");
}

TEST_F(MenuTest, WhoLooksForADriverComesBackToHisTrip) {
    std::string bus;
    garage::GarageSaveData::CreateTruckSaveData(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Taro Town")->GenerateBaseTruck(), bus);
    OpenMenu();
    GetScreenController(menuScreens)->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive());
    Wait(2.0);
    for (const Key key : {Key::Enter, Key::Enter, Key::Right, Key::Enter, Key::Enter}) {
        Press(key);
        Wait(1.5);
    }
    ASSERT_TRUE(Sees("Hire somebody"));
    Press(Key::Escape);
    Wait(2.0);
    EXPECT_TRUE(Sees("Start Trip"));
    EXPECT_EQ(FocusArea::GetFocus()->GetComponentInChildren<Label>()->GetText(), "You") << "who drives as yet";
}

} // namespace
} // namespace menus
