#include "game/menus/HomeScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/YardBus.h"
#include "game/menus/career/GiftBadges.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(HomeScreen)

namespace {

constexpr float margin = 48.0f;

// A row along the top or the bottom edge.
SceneObject& AddEdgeRow(SceneObject& root, float edge, float height) {
    LinearLayout& row = AddRow(root);
    RectTransform& rect = *row.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, edge}).SetAnchors({0, edge}, {1, edge});
    rect.SetSizeDelta({-2 * margin, height});
    rect.SetAnchoredPosition({0, edge > 0.5f ? -32.0f : 40.0f});
    return row.GetObject();
}

void AddCompany(SceneObject& bar, HomeScreen& home) {
    SceneObject& glass = AddGlass(bar, "Company", false, gap, {28, 18, 32, 18}).GetObject();
    AddIcon(glass, Icon::Company, 64.0f, colors::sun);
    SceneObject& texts = AddColumn(glass, 4.0f).GetObject();
    home.companyName = &ShowAsWritten(AddText(texts, " ", TextKind::Title, colors::snow));
    home.experience = &AddProgressBar(texts, colors::sky);
    home.experience->GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({270.0f, 16.0f});
    home.level = &AddBadge(glass, " ");
}

void AddGifts(SceneObject& bar, HomeScreen& home) {
    const auto add = [&bar](Icon icon, const char* badge) -> Event<>& {
        Button& button = AddIconButton(bar, icon, ButtonKind::Dark);
        AddNotificationCard(button.GetObject(), Resources::Load<NotificationDataSO>(badge));
        return button.OnClicked;
    };
    add(Icon::Gift, "Badges/DailyReward").AddAuthored(&home, &HomeScreen::OpenDailyRewards);
    add(Icon::Star, "Badges/LuckySpin").AddAuthored(&home, &HomeScreen::OpenWheel);
    add(Icon::Store, "Badges/Store").AddAuthored(&home, &HomeScreen::OpenStore);
}

} // namespace

void HomeScreen::Build(SceneObject& root) {
    HomeScreen& home = root.AddComponent<HomeScreen>();
    SceneObject& head = AddEdgeRow(root, 1.0f, 108.0f);
    AddCompany(head, home);
    AddIconButton(head, Icon::Chart, ButtonKind::Dark).OnClicked.AddAuthored(&home, &HomeScreen::OpenStatistics);
    AddIconButton(head, Icon::Settings, ButtonKind::Dark).OnClicked.AddAuthored(&home, &HomeScreen::OpenSettings);
    AddGifts(head, home);

    SceneObject& foot = AddEdgeRow(root, 0.0f, 166.0f);
    foot.GetComponent<LinearLayout>()->alignment = ChildAlignment::LowerLeft;
    SceneObject& bus = AddGlass(foot, "Bus", true, 6.0f, {28, 18, 32, 18}).GetObject();
    home.busName = &ShowAsWritten(FillRow(AddText(bus, " ", TextKind::Title, colors::snow)));
    home.busName->GetComponent<LayoutElement>()->flexibleSize.x = 0.0f; // it gives way, but takes no more than it needs
    home.busDetails = &AddLine(bus, " ", 25.0f, colors::softSnow, false);
    SceneObject& bars = AddRow(bus, gap).GetObject();
    home.fuel = &AddCondition(bars, Icon::Fuel, 1.0f, 110.0f);
    home.condition = &AddCondition(bars, Icon::Wrench, 1.0f, 110.0f);
    AddSpace(foot);
    const auto addWay = [&foot](const char* name, ButtonKind kind, Icon icon) -> Button& {
        Button& button = AddButton(foot, name, kind, icon);
        FixHeight(button, 104.0f);
        return button;
    };
    home.garage = &addWay("My buses", ButtonKind::Dark, Icon::Garage);
    home.garage->OnClicked.AddAuthored(&home, &HomeScreen::OpenGarage);
    Button& showroom = addWay("Buy a bus", ButtonKind::Dark, Icon::Bus);
    showroom.OnClicked.AddAuthored(&home, &HomeScreen::OpenShowroom);
    AddNotificationCard(showroom.GetObject(), Resources::Load<NotificationDataSO>("Badges/NewTrucks"));
    Button& jobs = addWay("Jobs", ButtonKind::Primary, Icon::Job);
    AddMenuKey(jobs, MenuKey::Yes);
    jobs.OnClicked.AddAuthored(&home, &HomeScreen::OpenJobs);

    Button& goOn = AddButton(root, "Back to your ride", ButtonKind::Good, Icon::Route);
    goOn.GetComponent<RectTransform>()->Place({1, 0}, {-margin, 170.0f}, {450.0f, 104.0f});
    goOn.OnClicked.AddAuthored(&home, &HomeScreen::GoOnWithRide);
    home.leftRide = &goOn;
}

void HomeScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const auto player = PlayerData::Instance();
    companyName->SetText(player->companyName);
    level->SetText(Format("Level {0}", player->gameLevel));
    experience->SetFillAmount(career::LevelSystemSO::Get().GetCurrentFillAmount());
    ShowBus();
    RefreshGiftBadges();
    leftRide->GetObject().SetActive(gameflow::JobHandOver::TryGetLeftRide() != nullptr);
}

// Who comes back from one of his first rides finds the board open: he knows now how it goes, and wants another one.
void HomeScreen::OnOpenCompleted() {
    constexpr int lastOfFirstRides = 20;
    CanvasScreen::OnOpenCompleted();
    const int rides = PlayerData::Instance()->noOfTripFinishCount;
    if (std::exchange(NewJobMenu::s_JobPlayed, false) && rides >= 1 && rides <= lastOfFirstRides &&
        !gameflow::JobHandOver::TryGetLeftRide()) {
        StartRoutine(ReopenJobs());
        return;
    }
    for (const company::EmployeeSaveItem& driver : company::EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (driver.HasFinished()) {
            return ShowToast(Format("{0} is back, with money for you: see Jobs, Drivers", ToText(driver.employeeID)));
        }
    }
}

Routine HomeScreen::ReopenJobs() {
    co_await Until([] {
        const Ref<gameflow::MainMenuController> menu = gameflow::MainMenuController::GetInstance();
        return !menu || menu->IsStartUpDone();
    });
    const bool wasQuick = gameflow::GameData::Load()->jobType == jobs::JobType::Quick;
    const int tab = wasQuick ? NewJobMenu::quickJobsTab : NewJobMenu::contractsTab;
    GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
}

void HomeScreen::GoOnWithRide() {
    if (gameflow::JobHandOver::DescribeLeftRide(*gameflow::GameData::Load())) {
        gameflow::MainMenuController::GetInstance()->LoadGameScene();
    }
}

void HomeScreen::ShowBus() {
    const garage::GarageSaveData::Bus own = garage::GarageSaveData::GetHomeScreenTruck();
    const bool isNewcomer = !garage::GarageSaveData::HasTrucks() && PlayerData::Instance()->isFirstTime;
    busName->SetText(isNewcomer ? "Your first ride" : YardBus::GetName());
    garage->GetObject().SetActive(garage::GarageSaveData::HasTrucks());
    busDetails->SetText(own          ? Format("{0:N0} km driven", own->kilometersDriven)
                        : isNewcomer ? "Take one of the jobs: the bus is lent to you"
                                     : "Lent to you for quick jobs");
    fuel->GetObject().SetActive(own != nullptr);
    condition->GetObject().SetActive(own != nullptr);
    if (own) {
        fuel->SetShare(own->fuelPercentage);
        condition->SetShare(own->GetBusCondition() / 100.0f);
    }
}

// Contracts need a bus of one's own.
void HomeScreen::OpenJobs() {
    garage::VehicleID rented{};
    const bool hasBus = garage::GarageSaveData::HasTrucks() || garage::GarageSaveData::TryGetRentedTruck(rented);
    const int tab = hasBus ? NewJobMenu::contractsTab : NewJobMenu::quickJobsTab;
    GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
}

void HomeScreen::OpenShowroom() {
    GetScreenController()->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenStatistics() {
    GetScreenController()->UpdateScreen(screens::statistics, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenSettings() {
    GetScreenController()->UpdateScreen(screens::settings, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenDailyRewards() {
    GetScreenController()->UpdateScreen(screens::dailyReward, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenWheel() {
    GetScreenController()->UpdateScreen(screens::luckySpin, ScreenParameter::OpenExclusive());
}

void HomeScreen::OpenStore() { GetScreenController()->UpdateScreen(screens::store, ScreenParameter::OpenExclusive()); }

void HomeScreen::OpenGarage() {
    GetScreenController()->UpdateScreen(screens::garage, ScreenParameter::OpenExclusive());
}

} // namespace menus
