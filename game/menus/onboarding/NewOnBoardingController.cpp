/*
 * Leads a new player from the terms to his yard, as a state machine whose state is onBoardingStep
 * in PlayerData. TryPlayOnboarding reads that step and shows its dialogue or screen. When a
 * dialogue ends, OnDialogueCompleted opens the screen that belongs to it, and the event of that
 * screen comes back to a handler here, which reports it and calls GoOnWith to store the next step
 * and play it. Those handlers compare the stored step first, so late or repeated events don't move
 * the walk. The brand is the last thing asked for; after it come the reward, a closing word and
 * EnterYard.
 */
#include "game/menus/onboarding/NewOnBoardingController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/PreparedCompany.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/end/EndScreenInput.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/garage/BrandMenuController.h"
#include "game/menus/onboarding/CompanyNameSelectionMenu.h"
#include "game/menus/onboarding/OnBoardingUI.h"
#include "game/menus/onboarding/PlayerNameSelectionMenu.h"
#include "game/menus/onboarding/TermsAndCondition.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/ScreenTable.h"

#include <optional>
#include <stdexcept>
#include <utility>

using namespace engine;
using namespace ui;
using analytics::ProgressionStatus;
using career::OnBoardingStep;
using career::PlayerData;
using company::HeadQuartersSaveData;
using foundation::CashFormatUtility;
using foundation::GameEventSO;
using gameflow::EndScreenInput;

namespace menus {

COMPONENT_CODE(NewOnBoardingController)

static constexpr int firstPay = 9'000;                                  // of the first ride
static constexpr const char* cloudSaveChoice = "zel_cloud_save_choice"; // "loaded", "skipped" or "unavailable"
static constexpr const char* firstRideToldOf = "FirstRideToldOf";       // 1 once he knows where it leads

// Callbacks that are kept outside this object go through it and test it first, as there may be
// none.
static Ref<NewOnBoardingController> instance;

Ref<NewOnBoardingController> NewOnBoardingController::GetInstance() { return instance; }

// --- Reports ---

static analytics::IAnalyticsManager& Reports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// A screen is shown, or has done its work.
static void Report(ProgressionStatus status, const char* step, const char* screen) {
    // Start is logged as "Shown" and any other status as "Click". So Complete on PlayerInfoScreen
    // gives the events Onboarding, Click, PlayerInfoScreen and a progression event with the step's
    // own name.
    const bool isShown = status == ProgressionStatus::Start;
    Reports().LogEvent(analytics::CustomEventArgs::Log({"Onboarding", isShown ? "Shown" : "Click", screen}));
    Reports().LogEvent(analytics::ProgressionEventArgs::Log(status, "Onboarding", step));
}

void NewOnBoardingController::LogOnboardingStep(const std::string& stepName) {
    Reports().LogEvent(analytics::OnboardingStepEventArgs{.stepName = stepName,
                                                          .timeSinceInstallSec = PlayerData::GetSecondsSinceInstall()});
}

// --- The walk ---

void NewOnBoardingController::WhenCreated() {
    instance = this;
    // The menu asks through this hook. The lambda reads instance at the time of the call, not now,
    // and answers false while there is none.
    gameflow::MainMenuController::tryPlayOnboarding = [] { return instance && instance->TryPlayOnboarding(); };
    TermsAndCondition::OnAgreeButtonClicked.Add(this, &NewOnBoardingController::TermsAgreed);
    TermsAndCondition::OnSignInButtonClicked.Add(this, &NewOnBoardingController::LookForCloudSave);
    liveops::CloudSaveService::restoredSaveData.Add(this, &NewOnBoardingController::OnCloudLoaded);
    OnBoardingUI::OnDialogueComplete.Add(this, &NewOnBoardingController::OnDialogueCompleted);
    PlayerNameSelectionMenu::OnPlayerInfoCreated.Add(this, &NewOnBoardingController::OnPlayerInfoCreated);
    CompanyNameSelectionMenu::OnCompanyInfoCreated.Add(this, &NewOnBoardingController::OnCompanyInfoCreated);
    BrandMenuController::OnBrandCreated.Add(this, &NewOnBoardingController::OnBrandCreated);
    const Ref<CanvasScreenControllerSO> controller = ui::GetScreenController(menuScreens);
    controller->OnScreenClosed.Add(this, &NewOnBoardingController::OnOnScreenClosed);
    // The way back is shut while _isLeading is true: from the moment TryPlayOnboarding plays a
    // step until EnterYard.
    controller->isWayBackOpen = [controller] { // steps lead only on, but the settings lie over one of them
        return !instance || !instance->_isLeading || controller->IsScreenOpened(screens::settings);
    };
}

// Records of games that had no welcome don't say that it is over: they stand at its first step.
static bool HasPlayedBefore() {
    // The first step alone can't tell such a record from a new one, so a truck and a company name
    // have to be there as well.
    return PlayerData::Instance()->onBoardingStep == OnBoardingStep::TermsAndCondition &&
           garage::GarageSaveData::HasTrucks() && !PlayerData::Instance()->companyName.empty();
}

// Works from the record alone, so a fresh start of the game and GoOnWith take the same path. Steps
// are compared by their order in the enum: from HeadquatersIntro on, the player counts as through,
// and the tutorial is marked as completed without a word.
bool NewOnBoardingController::TryPlayOnboarding() {
    const auto player = PlayerData::Instance();
    if (!player->IsTutorialRunning) {
        return false;
    }
    if (player->onBoardingStep >= Step::HeadquatersIntro || HasPlayedBefore()) {
        PlayerData::SetTutorialAsCompleted();
        return false;
    }
    foundation::GameDebug::Log(Format("OnBoarding Step: {0}", ToText(player->onBoardingStep)));
    _isLeading = true;
    gameflow::MainMenuController::GetInstance()->topBarMenu->Close();
    switch (player->onBoardingStep) {
    case Step::TermsAndCondition:
    case Step::OnlineSaveDataCheck: // of older records
        CallTermsAndCondition();
        break;
    case Step::PlayerInfo:
        Report(ProgressionStatus::Start, "PlayerInfoCreated", "PlayerInfoScreen");
        LogOnboardingStep("player_info_shown");
        Talk(Step::PlayerInfo, {"Hello! I am Asha, and I keep the books here.", "What shall I call you?"});
        break;
    case Step::CitySelection:
        if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() > 0) { // the game was closed before he went on
            // This ends in GoOnWith, which stores the next step and calls TryPlayOnboarding again.
            // The inner call shows that step, and this one has only to return true.
            OnHeadquatersSelecetd(HeadQuartersSaveData::Instance()->headQuartersID);
            break;
        }
        Talk(Step::CitySelection, {"Perfect, " + player->playerName + ". And where are you coming from?"});
        break;
    case Step::FirstLevelTutorial:
        // To be asked once for each return to the menu: the question uses up hasLeftForFirstRide
        // and drops the checkpoint.
        if (IsFirstRideOver()) {
            GoOnWith(Step::CompanySelection);
            break;
        }
        // A ride that he left, or the stored setting, shows that he has heard the story of the
        // cousin, so a short line will do.
        if (gameflow::JobHandOver::TryGetLeftRide() || StoredSettings::GetInt(firstRideToldOf) == 1) {
            Talk(Step::FirstLevelTutorial, {"There you are! Your passengers are waiting."});
            break;
        }
        Talk(Step::FirstLevelTutorial,
             {"From " + ReplaceAll(std::string(ToText(HeadQuartersSaveData::Instance()->headQuartersID)), "_", " ") +
                  ", Awesome! Okay, a cousin of mine in Madurai has a bus and passengers, and no driver.",
              "Take them up to Kodaikanal. It isn't far."});
        break;
    case Step::BrandSelection:
        // "Blue Hill" is spoken as "Blue Hill Travels", while a name that already ends with
        // "Travels" stays as it is.
        Talk(Step::BrandSelection, {player->companyName + (player->companyName.ends_with("Travels") ? "" : " Travels") +
                                        "... sounds like a VIP fleet already!",
                                    "Now let’s give your buses a signature style passengers will never forget."});
        break;
    default: // CompanySelection, and AfterFirstLevel of older records
        // Pay and passengers are mentioned only to one who has finished a trip. Whoever skipped
        // the ride, or left it, hears just the question.
        if (player->noOfTripFinishCount > 0) {
            Talk(Step::CompanySelection, {"They got there, and they were smiling!",
                                          Format("So short a ride pays {0}. The rest is a gift for your start.",
                                                 CashFormatUtility::ToCashFormat(EndScreenInput::firstRidePay)),
                                          "Time for a company of your own. What is it called?"});
        } else {
            Talk(Step::CompanySelection, {"Time for a company of your own. What is it called?"});
        }
    }
    return true;
}

// The step is stored before it is played, because TryPlayOnboarding takes it from the record. The
// other way round, the old step would play again.
void NewOnBoardingController::GoOnWith(Step step) {
    PlayerData::UpdateOnBoardingStep(step);
    TryPlayOnboarding();
}

// What comes after she has spoken.
static std::optional<ScreenName> GetScreenOf(OnBoardingStep step) {
    switch (step) {
    case OnBoardingStep::PlayerInfo:
        return screens::playerName;
    case OnBoardingStep::CitySelection:
        return screens::map;
    case OnBoardingStep::CompanySelection:
        return screens::companyName;
    case OnBoardingStep::BrandSelection:
        return screens::branding;
    // FirstLevelTutorial and GetYourFirstTruck end here: after them OnDialogueCompleted starts the
    // ride or opens the yard instead of a screen.
    default:
        return std::nullopt;
    }
}

// The step's name goes along as the id of the dialogue. It comes back through OnDialogueComplete,
// where FromText makes a step of it again, so ToText and FromText have to agree.
void NewOnBoardingController::Talk(Step step, std::vector<std::string> lines) {
    CanvasScreenControllerSO& controller = *ui::GetScreenController(menuScreens);
    controller.UpdateScreenAsync(screens::onboarding, ScreenParameter::OpenExclusive().SetSpeed(0.0f).SetData(
                                                          OnBoardingData{std::string(ToText(step)), std::move(lines)}));
    if (const std::optional<ScreenName> next = GetScreenOf(step)) {
        controller.PreloadScreenAsync(*next); // while she speaks
    }
}

void NewOnBoardingController::Open(ScreenName screen) {
    ui::GetScreenController(menuScreens)
        ->UpdateScreenAsync(screen, ScreenParameter::OpenExclusive().SetSpeed(0.0f).SetData(true));
}

void NewOnBoardingController::CallTermsAndCondition() {
    constexpr const char* tutorialStartFired = "zel_tutorial_start_fired";
    Report(ProgressionStatus::Start, "TermsAgreed", "TermsAndCondition");
    LogOnboardingStep("onboarding_start");
    LogOnboardingStep("terms_shown");
    // The reports above go out whenever the terms are played, this one a single time. The key is
    // saved at once, so that a game which is closed on this screen doesn't report the start again.
    if (!StoredSettings::HasKey(tutorialStartFired)) {
        Reports().LogEvent(analytics::ConversionEventArgs::Log("tutorial_start"));
        StoredSettings::SetInt(tutorialStartFired, 1);
        StoredSettings::Save();
    }
    Open(screens::terms);
}

// --- Reports of the screens ---

void NewOnBoardingController::TermsAgreed() {
    if (PlayerData::Instance()->onBoardingStep > Step::OnlineSaveDataCheck) {
        return; // a second tap
    }
    Report(ProgressionStatus::Complete, "TermsAgreed", "TermsAndCondition");
    LogOnboardingStep("terms_agreed");
    // No key means that he never asked for a cloud save. "skipped" means that he asked, but
    // nothing was loaded since. "loaded" and "unavailable" were written by OnCloudLoaded and stay
    // as they are.
    if (!StoredSettings::HasKey(cloudSaveChoice)) {
        StoredSettings::SetText(cloudSaveChoice, "unavailable");
    } else if (StoredSettings::GetText(cloudSaveChoice, "") == "skipped") {
        LogOnboardingStep("cloud_save_skip");
    }
    GoOnWith(Step::PlayerInfo);
}

// He has played on another machine, and is asked for the folder that both share.
void NewOnBoardingController::LookForCloudSave() {
    LogOnboardingStep("cloud_save_shown");
    StoredSettings::SetText(cloudSaveChoice, "skipped"); // until he names one
    _isLookingForCloudSave = true;
}

void NewOnBoardingController::OnCloudLoaded(bool /*hasChanged*/) {
    // Reads the flag and clears it in one go: a search gets one answer, and a restore that
    // LookForCloudSave didn't ask for leaves the stored choice alone.
    if (!std::exchange(_isLookingForCloudSave, false)) {
        return;
    }
    // Looked up in the record after the restore. It counts as found if it stands beyond the terms,
    // or at the first step with a truck and a company.
    const bool isFound = PlayerData::Instance()->onBoardingStep > Step::OnlineSaveDataCheck || HasPlayedBefore();
    StoredSettings::SetText(cloudSaveChoice, isFound ? "loaded" : "unavailable");
    if (isFound) {
        LogOnboardingStep("cloud_save_load");
    }
}

void NewOnBoardingController::OnDialogueCompleted(const std::string& id) {
    const std::optional<Step> step = FromText<Step>(id);
    // An id that names no step belongs to some other dialogue.
    if (!step) {
        return;
    }
    switch (*step) {
    case Step::CitySelection:
        Report(ProgressionStatus::Start, "HeadQuartersSelected", "HeadquarterSelectionMenu");
        LogOnboardingStep("hq_selection_shown");
        break;
    case Step::FirstLevelTutorial:
        return StartFirstRide();
    case Step::CompanySelection:
        Report(ProgressionStatus::Start, "CompanyInfoCreated", "CompanyInfoMenu");
        LogOnboardingStep("company_info_shown");
        break;
    case Step::GetYourFirstTruck:
        return EnterYard();
    // PlayerInfo was already reported by TryPlayOnboarding, before she spoke, and needs only its
    // screen here.
    default:
        break;
    }
    if (const std::optional<ScreenName> screen = GetScreenOf(*step)) {
        Open(*screen);
    }
}

void NewOnBoardingController::OnPlayerInfoCreated(bool /*isFirstTime*/) {
    // The edit button of PlayerDetails opens the same screen, so its event can also come from a
    // player who only changes his name. That must not move the walk.
    if (PlayerData::Instance()->onBoardingStep != Step::PlayerInfo) {
        return;
    }
    Report(ProgressionStatus::Complete, "PlayerInfoCreated", "PlayerInfoScreen");
    LogOnboardingStep("player_info_saved");
    GoOnWith(Step::CitySelection);
}

// The card of his first city has been collected.
void NewOnBoardingController::OnOnScreenClosed(Ref<CanvasScreenIdSO> screen) {
    // Rewards are closed at other times too. The office shows that a city was bought, and
    // OnHeadquatersSelecetd ignores the call unless the step is CitySelection.
    if (screen == screens::rewards.GetId() && HeadQuartersSaveData::GetBoughtBranchOfficeCount() > 0) {
        OnHeadquatersSelecetd(HeadQuartersSaveData::Instance()->headQuartersID);
    }
}

void NewOnBoardingController::OnHeadquatersSelecetd(world::TerrainID /*city*/) {
    // Reached when the reward is closed, or from TryPlayOnboarding if the game ended before that.
    // Once the step has moved on, a second call does nothing, so the choice isn't reported twice.
    if (!PlayerData::Instance()->IsTutorialRunning || PlayerData::Instance()->onBoardingStep != Step::CitySelection) {
        return;
    }
    Report(ProgressionStatus::Complete, "HeadQuartersSelected", "HeadquarterSelectionMenu");
    LogOnboardingStep("hq_selected");
    bool hasRide = true;
    services::ABTestingManager::Instance().TryGetValue("onboarding_ride", hasRide, true);
    if (!hasRide) {
        LogOnboardingStep("level_0_skip");
    }
    // Without the ride FirstLevelTutorial is passed over and noOfTripFinishCount stays 0, which
    // OnBrandCreated makes up for with firstPay.
    GoOnWith(hasRide ? Step::FirstLevelTutorial : Step::CompanySelection);
}

// After a power cut it is gone on with from where it was. A player who leaves it himself isn't sent there again.
static bool hasLeftForFirstRide = false;

void NewOnBoardingController::StartFirstRide() {
    gameflow::GameData& ride = *gameflow::GameData::Load();
    // A ride that he left comes first; the tutorial is described only if there is none. If neither
    // can be had, the walk goes on with the company, so that he isn't stuck at this step.
    if (!gameflow::JobHandOver::DescribeLeftRide(ride) && !gameflow::JobHandOver::DescribeTutorial(ride)) {
        return GoOnWith(Step::CompanySelection);
    }
    // Kept in memory only. If the game is cut off during the ride, the next start finds false and
    // offers the ride again. If he comes back to the menu in the same run, it is still true, and
    // IsFirstRideOver lets him go on.
    hasLeftForFirstRide = true;
    StoredSettings::SetInt(firstRideToldOf, 1);
    StoredSettings::Save();
    Report(ProgressionStatus::Complete, "StartLevelZero", "FirstLevelGuideText");
    gameflow::MainMenuController::GetInstance()->LoadGameScene();
}

// Over means that a trip is finished, or that he left for the ride in this run of the game and is
// back. With a count of 0, exchange clears the flag, so asking a second time would give false.
bool NewOnBoardingController::IsFirstRideOver() {
    if (PlayerData::Instance()->noOfTripFinishCount == 0 && !std::exchange(hasLeftForFirstRide, false)) {
        return false;
    }
    // Without this the ride that he has done with would keep its checkpoint.
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem.reset();
    gameflow::CheckPointSaveData::Save();
    return true;
}

void NewOnBoardingController::OnCompanyInfoCreated(bool /*isFirstTime*/) {
    // As with the player's name: CompanyInfo opens this screen later to change the name, and that
    // must not lead back to the brand.
    if (PlayerData::Instance()->onBoardingStep != Step::CompanySelection) {
        return;
    }
    Report(ProgressionStatus::Complete, "CompanyInfoCreated", "CompanyInfoMenu");
    LogOnboardingStep("company_info_saved");
    GoOnWith(Step::BrandSelection);
}

void NewOnBoardingController::OnBrandCreated() {
    const auto player = PlayerData::Instance();
    // The event may also come once the tutorial is over; then neither the pay nor the closing
    // words are due again.
    if (!player->IsTutorialRunning || player->onBoardingStep != Step::BrandSelection) {
        return;
    }
    // The lambda can't run before CreditReward gets the reward, so the test of noOfTripFinishCount
    // below still sees whether he drove. Setting the count to 1 right here would cost the others
    // their 9,000.
    career::Reward pay = {.arg = career::ResourceArg::ItemTypeAndID("Tutorial", "FirstPay"),
                          .alongside = [](PlayerData& record) {
                              record.noOfTripFinishCount = 1;
                              record.noOfJobFinished = 1;
                              PlayerData::SetTutorialAsCompleted();
                          }};
    if (player->noOfTripFinishCount == 0) { // he didn't drive: what that ride pays is what he begins with
        pay.amounts = {career::ItemBuyValueData::Cash(firstPay)};
    }
    career::CreditReward(pay);
    LogOnboardingStep("onboarding_complete");
    // Talk is called directly, since the reward ends the tutorial and TryPlayOnboarding would then
    // return false and show nothing. _isLeading stays true, so the way back is shut until
    // EnterYard.
    Talk(Step::GetYourFirstTruck, {"Now THAT’S a premium-looking fleet! Your brand will become one of the most "
                                   "recognized fleets in the country!"});
}

void NewOnBoardingController::EnterYard() {
    _isLeading = false;
    gameflow::MainMenuController& menu = *gameflow::MainMenuController::GetInstance();
    menu.topBarMenu->Open();
    menu.UpdateTopBar(false);
    // The way back is open again from here. With the history cleared, it doesn't lead into the
    // screens of the walk.
    ui::GetScreenController(menuScreens)
        ->UpdateScreenAsync(screens::home, ScreenParameter::OpenExclusive().SetClearHistory(true));
    Resources::Load<GameEventSO>("Events/Menu/RefreshQuickJobs")->RaiseEvent();
    Resources::Load<GameEventSO>("Events/Menu/RenewContracts")->RaiseEvent();
}

// --- For developers ---

void NewOnBoardingController::Skip() {
    if (!PlayerData::Instance()->IsTutorialRunning) {
        return;
    }
    career::PreparePlayer();
    company::PrepareCompany();
    // Outside the menu it is enough to prepare the records. Inside it the scene is loaded anew, so
    // that it starts from them.
    if (instance) {
        gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(gameflow::SceneIndex::Menu));
    }
}

void NewOnBoardingController::AddCommands() {
    Console::Add("onboarding.skip", "begins as if the first steps had been made", [](const auto&) {
        Skip();
        return std::string();
    });
    Console::Add("onboarding.step", "STEP: plays a step of the first start, as CitySelection",
                 [](const std::vector<std::string>& arguments) {
                     const auto step = arguments.size() == 1 ? FromText<Step>(arguments[0]) : std::nullopt;
                     if (!step || !instance) {
                         throw std::invalid_argument("it needs the name of a step, and the menu");
                     }
                     // TryPlayOnboarding returns at once for a player whose tutorial is over, so
                     // it has to run again first. A step from HeadquatersIntro on still plays
                     // nothing, and closes the tutorial once more.
                     PlayerData::Instance()->IsTutorialRunning = true;
                     instance->GoOnWith(*step);
                     return std::string();
                 });
}

} // namespace menus
