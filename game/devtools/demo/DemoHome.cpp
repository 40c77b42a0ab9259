/*
 * Builds the demo's home screen and answers its buttons. Build lays out the company at the top,
 * the fares above the foot, and the next ride with its buttons at the foot, and keeps in fields
 * what later calls need. OnOpenStart writes a job handed over by the jobs screen into the ride's
 * labels. The button methods open other screens, show a pop-up or pay out the fares.
 */
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/devtools/demo/DemoRewards.h"
#include "game/devtools/demo/DemoScreens.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(DemoHome)

namespace {

// Used for the label and for the payment, so that what is written is also what is paid.
constexpr int faresOfToday = 850;

constexpr Vector4 glassPadding{28, 18, 32, 18};

// Name, level and progress are fixed here; nothing is read from the player's data.
void AddCompany(SceneObject& bar) {
    SceneObject& glass = AddGlass(bar, "Company", false, gap, glassPadding).GetObject();
    AddIcon(glass, Icon::Company, 64.0f, colors::sun);
    SceneObject& texts = AddColumn(glass, 4.0f).GetObject();
    AddText(texts, "Marigold Travels", TextKind::Title, colors::snow);
    Image& experience = AddProgressBar(texts, colors::sky, 0.62f);
    // AddProgressBar returns an image inside the bar, so the size of the bar is set on that
    // image's parent.
    experience.GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({270.0f, 16.0f});
    AddBadge(glass, "Level 7");
}

// What the bus has taken in, over the row at the foot. Returns the button.
Button& AddFares(SceneObject& root) {
    LinearLayout& row = AddRow(root);
    // 206 from the lower edge lies above the row at the foot, which Build makes 150 high.
    row.GetComponent<RectTransform>()->Place({0, 0}, {screenMargin, 206}, {900, 124});
    SceneObject& glass = AddGlass(row.GetObject(), "Fares", false, gap, glassPadding).GetObject();
    SceneObject& texts = AddColumn(glass, 2.0f).GetObject();
    AddText(texts, "Fares of today", TextKind::Small, colors::softSnow);
    AddText(texts, "<sprite name=Cash> " + foundation::CashFormatUtility::ToCashFormat(faresOfToday), TextKind::Number,
            colors::snow);
    return AddButton(glass, "Collect", ButtonKind::Good);
}

} // namespace

void DemoHome::Build(SceneObject& root) {
    // Added before the rest, because the buttons below are given its address for their handlers.
    DemoHome& home = root.AddComponent<DemoHome>();

    SceneObject& bar = AddEdgeRow(root, 1.0f, 108.0f);
    AddCompany(bar);
    AddIconButton(bar, Icon::Settings, ButtonKind::Dark).OnClicked.AddAuthored(&home, &DemoHome::ShowSettings);

    Button& collect = AddFares(root);
    collect.OnClicked.AddAuthored(&home, &DemoHome::CollectFares);
    // CollectFares passes this button on as the place from which the cash flies.
    home.collectButton = &collect.GetObject();
    SceneObject& foot = AddEdgeRow(root, 0.0f, 150.0f);
    SceneObject& next = AddGlass(foot, "Next ride", true, 6.0f, glassPadding).GetObject();
    // These two texts stay until the screen is opened with a job.
    home.nextRide = &AddText(next, "No ride planned", TextKind::Title, colors::snow);
    home.nextRideDetails = &AddText(next, "The bus is washed and full of fuel", TextKind::Small, colors::softSnow);
    AddSpace(foot);
    Button& features = AddButton(foot, "Features", ButtonKind::Dark, Icon::Eye);
    features.OnClicked.AddAuthored(&home, &DemoHome::ShowFeatures);
    // Uses the same asset whose notification ShowDailyReward switches off, and that is reached
    // through this button's screen.
    AddNotificationCard(features.GetObject(), Resources::Load<NotificationDataSO>("Badges/DailyReward"));
    AddButton(foot, "Buy a bus", ButtonKind::Dark, Icon::Bus).OnClicked.AddAuthored(&home, &DemoHome::BuyBus);
    AddButton(foot, "Jobs", ButtonKind::Primary, Icon::Job).OnClicked.AddAuthored(&home, &DemoHome::ShowJobs);
}

void DemoHome::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    // The type asked for has to be the one that DemoJobs::AskToTake passes, a DemoJob. DemoStart
    // opens this screen without data; then the labels keep the texts from Build.
    if (const auto job = GetScreenController()->TryGetCustomScreenData<DemoJob>(screenId)) {
        nextRide->SetText(job->from + " – " + job->to);
        nextRideDetails->SetText(Format("Leaves at {0} with {1} passengers", job->departure, job->passengers));
    }
}

// Adds the 850 to the cash at once through EarnCash; the flying notes only show it.
void DemoHome::CollectFares() { EarnCash(faresOfToday, collectButton); }

void DemoHome::ShowJobs() { GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive()); }

void DemoHome::ShowSettings() {
    GetScreenController()->UpdateScreen(screens::settings, ScreenParameter::OpenExclusive());
}

void DemoHome::ShowFeatures() {
    GetScreenController()->UpdateScreen(screens::demoFeatures, ScreenParameter::OpenExclusive());
}

// Reads no balance: the answer is the same with any amount of cash, and its button has no action.
void DemoHome::BuyBus() {
    ShowPopUp(*GetScreenController(),
              PopUpData::Ok("Insufficient Cash", "You need more cash to buy this item!", {}, "OK").SetWaring(true));
}

} // namespace devtools
