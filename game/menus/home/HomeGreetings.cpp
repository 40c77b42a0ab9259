#include "game/menus/home/HomeGreetings.h"

#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudReceipts.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/DailyRewardsUI.h"
#include "game/menus/career/LevelupScreen.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/store/InGameUpdate.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/settings/NewSettingsScreen.h"

using namespace ui;
using career::PlayerData;
using engine::StoredSettings;
using gameflow::Greetings;

namespace menus {

// After one of his first rides the player finds the board open: he knows now how it goes, and wants another one.
static bool WantsAnotherJob() {
    constexpr int lastOfFirstRides = 20;
    const int rides = PlayerData::Instance()->noOfTripFinishCount;
    return NewJobMenu::s_JobPlayed && rides >= 1 && rides <= lastOfFirstRides &&
           !gameflow::JobHandOver::TryGetLeftRide();
}

static void ReopenJobs() {
    NewJobMenu::s_JobPlayed = false;
    const bool wasQuick = gameflow::GameData::Load()->jobType == jobs::JobType::Quick;
    const int tab = wasQuick ? NewJobMenu::quickJobsTab : NewJobMenu::contractsTab;
    ui::GetScreenController(menuScreens)->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
}

// A newcomer first learns to drive.
static bool HasGiftToClaim() { return !PlayerData::Instance()->isFirstTime && career::DailyRewardSaveData::CanClaim(); }

void OpenInPlaceOfJobs(ScreenName screen) {
    NewJobMenu::s_JobPlayed = false;
    ui::GetScreenController(menuScreens)->UpdateScreen(screen, ScreenParameter::OpenExclusive());
}

static void OpenMilestones() { OpenInPlaceOfJobs(screens::milestones); }
static void OpenGifts() { OpenInPlaceOfJobs(screens::dailyReward); }

// A player who has a bus of his own, and has found the way to it, may like the game; he is asked once. As long as there
// is neither a store nor a page on which he could say so, nobody asks.
static bool IsReviewDue() {
    const auto player = PlayerData::Instance();
    return (services::InGameReviewManager::CanAsk() || !career::PublicLinks::Get().reviewURL.empty()) &&
           !player->isReviewAsked && player->noOfTripFinishCount >= 2 && garage::GarageSaveData::HasTrucks();
}

static void AskForReview() {
    const auto report = [](const char* answer) {
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::CustomEventArgs::Log({"InGameReview", answer}));
    };
    PlayerData::Instance()->isReviewAsked = true;
    PlayerData::Save();
    report("AskReview");
    ShowPopUp(*ui::GetScreenController(menuScreens),
              PopUpData::YesAndNo(
                  "Rate Us", "Are you enjoying the game?",
                  [report] {
                      report("Accepted");
                      if (services::InGameReviewManager::CanAsk()) {
                          return services::InGameReviewManager::instance->RequestReviewCalling();
                      }
                      engine::Device::OpenLink(career::PublicLinks::Get().reviewURL);
                  },
                  [report] { report("Canceled"); }, "Yes", "No"));
}

static constexpr const char* askedToSignIn = "AskedToSignIn";

// At level 3 there is something that he'd miss on another machine.
static bool IsSignInDue() {
    return PlayerData::Instance()->gameLevel == 3 && !liveops::CloudSaveService::IsSignedIn() &&
           !StoredSettings::HasKey(askedToSignIn);
}

static void AskToSignIn() {
    StoredSettings::SetInt(askedToSignIn, 1);
    StoredSettings::Save();
    const auto openAccount = [] {
        NewSettingsScreen::RequestTab(SettingsID::SignInTab);
        ui::GetScreenController(menuScreens)->UpdateScreen(screens::settings, ScreenParameter::OpenExclusive());
    };
    ShowPopUp(*ui::GetScreenController(menuScreens),
              PopUpData::YesAndNo("Sign In Required",
                                  "You need to sign in to save your data in the cloud. On this machine your progress "
                                  "is safe without it.",
                                  openAccount, {}, "Sign In", "Cancel"));
}

// Whoever can write into the folder of the cloud could name his buses as sold.
static bool HasCloudQuestion() { return !liveops::CloudSaveService::Get()->GetQuestion().empty(); }

static void AskCloudQuestion() {
    const auto answer = [](bool agrees) { return [=] { liveops::CloudSaveService::Get()->Answer(agrees); }; };
    ShowPopUp(*ui::GetScreenController(menuScreens),
              PopUpData::YesAndNo("Cloud folder", liveops::CloudSaveService::Get()->GetQuestion(), answer(true),
                                  answer(false), "Take over", "Keep mine")
                  .SetWaring(true));
}

static bool HasRefund() { return !liveops::CloudReceipts::GetNews().empty(); }

static void TellOfRefund() {
    ShowPopUp(*ui::GetScreenController(menuScreens), PopUpData::Ok("Cloud folder", liveops::CloudReceipts::GetNews(),
                                                                   &liveops::CloudReceipts::ForgetNews, "Okay")
                                                         .SetOnCloseAction(&liveops::CloudReceipts::ForgetNews));
}

// As when the record of his company was lost: without a city there is no work for his own buses. The first one is free.
static bool IsHomeless() { return company::HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0; }

static void OpenFirstCity() {
    ui::GetScreenController(menuScreens)->UpdateScreen(screens::map, ScreenParameter::OpenExclusive());
}

void AddHomeGreetings() {
    AddLevelUpGreeting();
    AddReminderGreeting();
    Greetings::Add({.name = "cloud", .order = 1, .isDue = &HasCloudQuestion, .open = &AskCloudQuestion});
    Greetings::Add({.name = "refund", .order = 2, .isDue = &HasRefund, .open = &TellOfRefund});
    Greetings::Add({.name = "first city", .order = 5, .isDue = &IsHomeless, .open = &OpenFirstCity});
    Greetings::Add({.name = "daily reward", .order = 20, .isDue = &HasGiftToClaim, .open = &OpenGifts});
    Greetings::Add({.name = "milestone",
                    .order = 25,
                    .isDue = &career::MilestoneData::IsAnyTaskCompleted,
                    .open = &OpenMilestones});
    Greetings::Add({.name = "sign in", .order = 50, .isReminder = true, .isDue = &IsSignInDue, .open = &AskToSignIn});
    Greetings::Add({.name = "review", .order = 60, .isReminder = true, .isDue = &IsReviewDue, .open = &AskForReview});
    Greetings::Add({.name = "next job", .order = 30, .isDue = &WantsAnotherJob, .open = &ReopenJobs});
}

} // namespace menus
