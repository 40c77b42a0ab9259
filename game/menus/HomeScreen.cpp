#include "game/menus/HomeScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/player/PlayerData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/career/CompanyPromote.h"
#include "game/menus/career/DailyRewardsUI.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/career/GiftBadges.h"
#include "game/menus/career/OtherGamePromotions.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/home/HomeGreetings.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(HomeScreen)

namespace {

void AddCompany(SceneObject& bar, HomeScreen& home) {
    SceneObject& glass = AddGlass(bar, "Company", false, gap, {28, 18, 32, 18}).GetObject();
    AddIcon(glass, Icon::Company, 64.0f, colors::sun);
    SceneObject& texts = AddColumn(glass, 4.0f).GetObject();
    home.companyName = &ShowAsWritten(AddText(texts, " ", TextKind::Title, colors::snow));
    Image* experience = &AddProgressBar(texts, colors::sky);
    experience->GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({270.0f, 16.0f});
    home.level = &glass.AddComponent<LevelNumberUI>();
    home.level->format = "Master Level {0}";
    home.level->_levelNumberText = &AddBadge(glass, " ");
    home.level->fillImage = experience;
    glass.AddComponent<Button>();
}

} // namespace

void HomeScreen::Build(SceneObject& root) {
    HomeScreen& home = root.AddComponent<HomeScreen>();
    SceneObject& head = AddEdgeRow(root, 1.0f, 108.0f);
    AddCompany(head, home);
    home.level->GetComponent<Button>()->OnClicked.AddAuthored(&home, &HomeScreen::OpenLevel);
    Button& settings = AddIconButton(head, Icon::Settings, ButtonKind::Dark);
    settings.GetObject().SetName("Settings");
    NameForRing(settings, "Settings");
    settings.OnClicked.AddAuthored(&home, &HomeScreen::OpenSettings);
    home.milestone = &MilestoneHomescreen::Add(root, {screenMargin, -156.0f});
    home.tiles = &HomeTiles::Add(root, {screenMargin, -156.0f - MilestoneHomescreen::size.y - gap});

    SceneObject& foot = AddEdgeRow(root, 0.0f, 176.0f);
    foot.GetComponent<LinearLayout>()->alignment = ChildAlignment::LowerLeft;
    home.strips = &HomeScreenAnimation::Add(foot);
    home.strips->companyAnimationData.button.data->OnClicked.AddAuthored(&home, &HomeScreen::OpenCompany);
    home.strips->truckAnimationData.button.data->OnClicked.AddAuthored(&home, &HomeScreen::OpenGarage);
    AddSpace(foot);
    const auto addWay = [&foot](const char* text, const char* name, ButtonKind kind, Icon icon) -> Button& {
        Button& button = AddButton(foot, text, kind, icon);
        button.GetObject().SetName(name);
        FixHeight(button, 104.0f);
        return button;
    };
    addWay("Map", "Map", ButtonKind::Dark, Icon::Map).OnClicked.AddAuthored(&home, &HomeScreen::OpenMap);
    const home::StripButton offers = home::AddStripButton(foot, "Showroom", "Buy a bus", Icon::Bus);
    home.offers = &HomeScreenShowroomAnimation::Add(offers.strip);
    Button& showroom = offers.button;
    home.marker = &TruckMarkerAnim::Add(showroom.GetObject(), 122.0f);
    showroom.OnClicked.AddAuthored(&home, &HomeScreen::OpenShowroom);
    AddNotificationCard(showroom.GetObject(), Resources::Load<NotificationDataSO>("Badges/NewTrucks"));
    home.showroom = &showroom.GetObject();
    Button& jobs = addWay("Jobs", "Job Button", ButtonKind::Primary, Icon::Job);
    AddMenuKey(jobs, MenuKey::Yes);
    AddNotificationCard(jobs.GetObject(), Resources::Load<NotificationDataSO>("Badges/NewCargo"));
    jobs.OnClicked.AddAuthored(&home, &HomeScreen::OpenJobs);

    home.buyYourFirstBusCard = &BuyYourFirstBusCard::Add(root, {-screenMargin, 300.0f});
    home.buyYourFirstBusCard->_moneyFillBtn->OnClicked.AddAuthored(&home, &HomeScreen::OpenShowroom);
    Button& goOn = AddButton(root, "Back to your ride", ButtonKind::Good, Icon::Route);
    goOn.GetComponent<RectTransform>()->Place({1, 0}, {-screenMargin, 170.0f}, {560.0f, 104.0f});
    AddMenuKey(goOn, MenuKey::Yes); // it stands above the jobs: the ring begins here
    goOn.OnClicked.AddAuthored(&home, &HomeScreen::GoOnWithRide);
    home.leftRide = &goOn;
}

void HomeScreen::OnInit() {
    CanvasScreen::OnInit();
    strips->Initialize();
    gameflow::Greetings::BeginVisit();
    RemindOfGiftsAgain();
}

// What reports call the tiles, by a part of the names of their objects; the first match counts.
static const char* FindTileName(const std::string& object) {
    static constexpr std::pair<const char*, const char*> names[] = {
        {"job button", "drive"},      {"wheel", "spinner"},     {"gifts", "daily_reward"},
        {"more games", "more_games"}, {"map", "map"},           {"event", "events"},
        {"follow us", "social"},      {"settings", "settings"}, {"store", "store"},
        {"my company", "hq"},         {"showroom", "showroom"}, {"garage", "garage"},
        {"milestone", "milestone"}};
    const auto name =
        std::ranges::find_if(names, [&](const auto& each) { return object.find(each.first) != std::string::npos; });
    return name == std::end(names) ? nullptr : name->second;
}

void HomeScreen::ReportTiles() {
    for (const Ref<Button>& button : GetObject().GetComponentsInChildren<Button>(true)) {
        if (const char* tile = FindTileName(ToLower(button->GetObject().GetName()))) {
            button->OnClicked.Add(this, [tile] {
                analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
                    analytics::PostOnboardingJourneyEventArgs{.eventName = "home_tile_tap", .tile = tile});
            });
        }
    }
}

void HomeScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (!std::exchange(_reportsTiles, true)) { // small tiles aren't there before
        ReportTiles();
    }
    const auto player = PlayerData::Instance();
    companyName->SetText(player->companyName);
    ShowCareer();
    RefreshGiftBadges();
    tiles->CloseMore();
    tiles->Refresh();
    strips->StartAnimation();
    buyYourFirstBusCard->HideInstant();
    const bool hasLeftRide = gameflow::JobHandOver::TryGetLeftRide() != nullptr;
    leftRide->GetObject().SetActive(hasLeftRide);
    offers->GetObject().GetParent()->SetActive(!hasLeftRide); // it has their place
    marker->GetObject().SetActive(!hasLeftRide && !garage::GarageSaveData::HasTrucks());
}

void HomeScreen::ShowCareer() {
    level->UpdateCurrentLevelNumber();
    Guarded("the milestone of the home screen", [this] { milestone->OnHomeScreenOpened(); });
}

void HomeScreen::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    StartRoutine(Greet());
    StartRoutine(ShowSavings());
    StartRoutine(HighlightShowroom());
    StartRoutine(FollowClock());
}

void HomeScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopAllRoutines();
    strips->StopAnimation();
}

static void TellOfDrivers() {
    std::vector<std::string> back;
    for (const company::EmployeeSaveItem& driver : company::EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (driver.HasFinished()) {
            back.emplace_back(ToText(driver.employeeID));
        }
    }
    if (!back.empty()) {
        const std::string who = back.size() == 1   ? back[0] + " is"
                                : back.size() == 2 ? Format("{0} and {1} are", back[0], back[1])
                                                   : Format("{0} and {1} others are", back[0], back.size() - 1);
        ShowToast(who + " back, with money for you: see Jobs, Drivers");
    }
}

static bool IsBehindLoadingScreen() {
    const Ref<gameflow::BundleSceneLoader> loader = gameflow::BundleSceneLoader::GetInstance();
    return loader && loader->IsLoadingScreenOpen();
}

bool HomeScreen::IsAlone() const {
    const Ref<gameflow::MainMenuController> menu = gameflow::MainMenuController::GetInstance();
    return (!menu || menu->IsStartUpDone()) && GetScreenController()->IsActiveScreenIsDefaultScreen() &&
           !GetScreenController()->IsScreenOpened(screens::popUp.GetId()) &&
           !GetScreenController()->IsAnyScreenLoading();
}

// Whatever opens by itself comes while he sees this screen, and nothing else. What he presses then was meant for this.
Routine HomeScreen::Greet() {
    co_await Until([] { return !IsBehindLoadingScreen(); });
    TellOfDrivers();
    while (!IsAlone() || !gameflow::Greetings::OpenNext()) {
        co_await RealSeconds(0.1f);
    }
    FocusArea::Interrupt();
}

Routine HomeScreen::ShowSavings() {
    co_await Until([] { return !IsBehindLoadingScreen(); });
    co_await RealSeconds(1.0f);
    ShowCareer(); // a ride whose pay was never taken is credited after this screen has opened
    if (!leftRide->GetObject().IsActive()) {
        buyYourFirstBusCard->UpdateMoneyFill();
    }
}

// A gift may be due, or an event begin, while he looks.
Routine HomeScreen::FollowClock() {
    while (true) {
        co_await RealSeconds(1.0f);
        RefreshGiftBadges();
        tiles->Refresh();
    }
}

Routine HomeScreen::HighlightShowroom() {
    while (!garage::GarageSaveData::HasTrucks()) {
        ScaleTo(*showroom, {1.05f, 1.05f, 1}, 0.5f)
            .SetEase(Ease::InOutSine)
            .SetLoops(2, LoopKind::PingPong)
            .SetUnscaled();
        co_await RealSeconds(2.5f);
    }
}

// How long he waits for the next one.
static std::string DescribeGift() {
    using career::DailyRewardSaveData;
    if (!DailyRewardSaveData::IsLastDayYetToBeClaimed()) {
        return "Gifts";
    }
    return DailyRewardSaveData::CanClaim()
               ? Format("Gift {0}", static_cast<int>(DailyRewardSaveData::Instance()->dayToBeClaimed))
               : ToClockText(DailyRewardSaveData::GetWait());
}

void RegisterHomeScreen() {
    AddHomeTile({.name = "Gifts",
                 .icon = Icon::Gift,
                 .screen = screens::dailyReward,
                 .badge = "Badges/DailyReward",
                 .isBehindMore = false,
                 .order = 10,
                 .describe = &DescribeGift});
    AddHomeTile({.name = "Wheel",
                 .icon = Icon::Wheel,
                 .screen = screens::luckySpin,
                 .badge = "Badges/LuckySpin",
                 .isBehindMore = false,
                 .order = 20});
    AddHomeTile({.name = "Store", .icon = Icon::Store, .screen = screens::store, .badge = "Badges/Store", .order = 30});
    AddHomeTile({.name = "Drivers",
                 .icon = Icon::People,
                 .screen = screens::drivers,
                 .badge = "Badges/Drivers",
                 .isOffered = [] { return garage::GarageSaveData::HasTrucks(); }});
    AddHomeTile({.name = "Follow us", .icon = Icon::Share, .screen = followScreen, .isOffered = [] {
                     return !career::PublicLinks::Get()._socialMedias.empty();
                 }});
    AddHomeTile({.name = "More games", .icon = Icon::Play, .screen = gamesScreen, .isOffered = [] {
                     return !career::PublicLinks::Get().GamePromotions.empty();
                 }});
    AddHomeTile({.name = "Skills",
                 .icon = Icon::Skills,
                 .screen = screens::skillTree,
                 .badge = "Badges/Skills",
                 .isOffered = [] {
                     return PlayerData::Instance()->gameLevel >=
                            career::SkillTreeInfoSO::Get().skillTreeLevelGroupSOs.front()._level;
                 }});
    AddHomeGreetings();
}

void HomeScreen::GoOnWithRide() {
    if (gameflow::JobHandOver::DescribeLeftRide(*gameflow::GameData::Load())) {
        gameflow::MainMenuController::GetInstance()->LoadGameScene();
    }
}

// Contracts need a bus of one's own.
void HomeScreen::OpenJobs() {
    garage::VehicleID rented{};
    const bool hasBus = garage::GarageSaveData::HasTrucks() || garage::GarageSaveData::TryGetRentedTruck(rented);
    const int tab = hasBus ? NewJobMenu::contractsTab : NewJobMenu::quickJobsTab;
    GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
}

void HomeScreen::OpenMap() { GetScreenController()->UpdateScreen(screens::cities, ScreenParameter::OpenExclusive()); }

void HomeScreen::OpenShowroom() {
    GetScreenController()->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenLevel() {
    GetScreenController()->UpdateScreen(screens::masterLevel, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenCompany() {
    GetScreenController()->UpdateScreen(screens::headquarters, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenSettings() {
    GetScreenController()->UpdateScreen(screens::settings, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenGarage() {
    if (!garage::GarageSaveData::HasTrucks()) {
        return OfferFirstBus();
    }
    GetScreenController()->UpdateScreen(screens::garage, ScreenParameter::OpenExclusive());
}

void HomeScreen::OfferFirstBus() {
    const auto report = [](const char* target) {
        analytics::ProgressionLockedEventArgs redirect;
        redirect.lockType = "garage_empty";
        redirect.redirectOffered = true;
        redirect.redirectTarget = target;
        redirect.context = "home";
        redirect.attemptedAction = "open_garage";
        redirect.itemType = "garage";
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(redirect);
    };
    ShowPopUp(*GetScreenController(),
              PopUpData::YesAndNo(
                  "No Buses Owned",
                  "Take Some <color=#005acb>Quick jobs</color>, Build your savings, And Buy your first bus.",
                  [this, report] {
                      report("showroom");
                      OpenShowroom();
                  },
                  [this, report] {
                      report("quick_job");
                      OpenJobs();
                  },
                  "Go to showroom", "Quick Job")
                  .SetWaring(true));
}

} // namespace menus
