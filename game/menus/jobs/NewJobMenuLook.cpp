// What the job board looks like.

#include "engine/input/Input.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/MoreShade.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

namespace {

constexpr float margin = 48.0f;
constexpr float barHeight = 96.0f;
constexpr float detailsWidth = 550.0f;

// Other jobs, for an advertisement: the small sign on its corner says so.
Button& AddRefreshButton(SceneObject& parent) {
    Button& refresh = AddIconButton(parent, Icon::Refresh, ButtonKind::Dark, 72.0f);
    Image& sign = AddIcon(refresh.GetObject(), Icon::Play, 26.0f, colors::sun);
    sign.GetObject().GetOrAddComponent<LayoutElement>().isIgnored = true;
    sign.GetComponent<RectTransform>()->Place({1, 0}, {-4, 6}, {26, 26});
    AnswerKeys(refresh, Key::R, GamepadButton::West);
    AddEdgeKeyCap(refresh.GetObject(), "R", "X");
    return refresh;
}

// What is said where there are no jobs.
void AddNotice(SceneObject& root, NewJobMenu& screen) {
    Image& card = AddPanel(root, "Notice", PanelKind::Card);
    card.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {900, 420});
    SceneObject& notice = card.GetObject();
    LinearLayout& column = notice.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = gap;
    column.padding = {48, 40, 48, 40};
    screen._notice = &notice;
    screen._heading = &AddHeading(notice, " ");
    screen._content = &AddText(notice, " ");
    AddSpace(notice);
    screen._quickJobRedirectButton = &AddButton(notice, "Quick jobs", ButtonKind::Primary, Icon::Job);
}

void AddJobs(SceneObject& root, NewJobMenu& screen) {
    SceneObject& left = root.AddChild("Left");
    left.AddComponent<RectTransform>().Stretch(margin, 0, margin + detailsWidth + 32, barHeight + 64);
    LinearLayout& column = left.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 12.0f;
    SceneObject& filters = AddRow(left, 0.0f).GetObject();
    screen._contractCategories =
        &AddNamedTabs(filters, {"All", "Economy", "Comfort", "Premium", "Luxury"}, TabSize::Small);
    screen._quickJobCategories =
        &AddNamedTabs(filters, {"All", "Short", "Medium", "Long", "Very long"}, TabSize::Small);
    screen._startTimes = &AddNamedTabs(filters, {"6 AM", "10 AM", "Noon", "4 PM", "8 PM", "Midnight"}, TabSize::Small);
    screen._quickJobHint = &AddLine(filters, "The bus is lent to you", 30.0f, colors::softSnow, false);
    AddSpace(filters);
    screen._refreshjobsBtn = &AddRefreshButton(filters);
    LinearLayout& list = AddList(left, "Jobs", 18.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    list.padding.y = margin;
    const Color none = colors::night.WithAlpha(0.0f); // the screen's edge cuts the list, which says enough
    list.GetObject().GetParent()->GetComponent<MoreShade>()->SetGround(colors::night, none);
    screen._jobs = &list.GetObject();
}

void AddDetails(SceneObject& root, NewJobMenu& screen) {
    Image& paper = AddPanel(root, "Details", PanelKind::Window);
    paper.GetObject().SetTag("AnimateRect");
    paper.GetComponent<RectTransform>()
        ->SetAnchors({1, 0}, {1, 1})
        .SetOffsets({-margin - detailsWidth, margin}, {-margin, -barHeight - 64});
    SceneObject& details = paper.GetObject();
    LinearLayout& column = details.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 15.0f;
    column.padding = {36, 34, 36, 36};
    screen._details = &details;
    LinearLayout& job = AddColumn(details, 15.0f);
    job.expandsWidth = true;
    screen._jobDetails = &job.GetObject();
    AddSpace(details);
    screen._buyFirstBusProgress = &BuyFirstBusProgress::Add(details);
    screen._masterLevelProgress = &MasterLevelProgress::Add(details);
    screen._takeJobBtn = &AddButton(details, "Take Job", ButtonKind::Primary, Icon::Ticket);
    screen._takeJobAdBtn = &AddButton(details, "Take Job", ButtonKind::Primary, Icon::Play);
    for (const Ref<Button>& take : {screen._takeJobBtn, screen._takeJobAdBtn}) {
        FixHeight(*take, 104.0f);
        AddMenuKey(*take, MenuKey::Yes);
    }
    screen._abortTripBtn = &AddButton(details, "Call back", ButtonKind::Quiet);
    FixHeight(*screen._abortTripBtn, controlHeight);
}

} // namespace

void NewJobMenu::Build(SceneObject& root) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.box = {.top = colors::night.WithAlpha(0.9f), .bottom = colors::night.WithAlpha(0.62f)};
    NewJobMenu& screen = root.AddComponent<NewJobMenu>();
    screen._tabSelector =
        &AddNamedTabs(AddBar(screen), {"Contracts", "Quick jobs", "Drivers", "Custom"}, TabSize::Large);
    AddJobs(root, screen);
    AddNotice(root, screen);
    AddDetails(root, screen);
    screen._quickJobPopup = &QuickJobCategoryPopup::Add(root);

    screen._tabSelector->OnChosen.AddAuthored(&screen, &NewJobMenu::OnTabSelected);
    screen._contractCategories->OnChosen.AddAuthored(&screen, &NewJobMenu::OnJobCategoryCardSelected);
    screen._quickJobCategories->OnChosen.AddAuthored(&screen, &NewJobMenu::OnQuickJobCategoryCardSelected);
    screen._startTimes->OnChosen.AddAuthored(&screen, &NewJobMenu::CreateCustomModeCards);
    screen._quickJobRedirectButton->OnClicked.AddAuthored(&screen, &NewJobMenu::OpenQuickJobsTab);
    screen._refreshjobsBtn->OnClicked.AddAuthored(&screen, &NewJobMenu::RefreshJobs);
    screen._abortTripBtn->OnClicked.AddAuthored(&screen, &NewJobMenu::AbortCurrentTrip);
    screen._takeJobBtn->OnClicked.AddAuthored(&screen, &NewJobMenu::TakeJobListener);
    screen._takeJobAdBtn->OnClicked.AddAuthored(&screen, &NewJobMenu::TakeJobListener);
}

} // namespace menus
