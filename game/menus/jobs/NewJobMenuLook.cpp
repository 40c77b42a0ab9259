// What the job board looks like.

#include "engine/input/Input.h"
#include "game/menus/jobs/ContractsTab.h"
#include "game/menus/jobs/CustomModeTab.h"
#include "game/menus/jobs/DriversTab.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/jobs/QuickJobsTab.h"
#include "game/ui/MoreShade.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

namespace {

// Other jobs, for an advertisement: the small sign on its corner says so.
Button& AddRefreshButton(SceneObject& parent) {
    Button& refresh = AddIconButton(parent, Icon::Refresh, ButtonKind::Dark, 72.0f);
    NameForRing(refresh, "Other jobs");
    Image& sign = AddIcon(refresh.GetObject(), Icon::Ad, 26.0f, colors::sun);
    sign.GetObject().GetOrAddComponent<LayoutElement>().isIgnored = true;
    sign.GetComponent<RectTransform>()->Place({1, 0}, {-4, 6}, {26, 26});
    refresh.GetObject().AddComponent<Price>().cost = Cost::Film();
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
    AddMenuKey(*screen._quickJobRedirectButton, MenuKey::Yes);
}

void AddJobs(SceneObject& root, NewJobMenu& screen) {
    SceneObject& left = root.AddChild("Left");
    left.AddComponent<RectTransform>().Stretch(screenMargin, 0, screenMargin + NewJobMenu::paperWidth + 32,
                                               NewJobMenu::top);
    LinearLayout& column = left.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 12.0f;
    AddNotice(root, screen); // over the list, which takes all taps on its place
    SceneObject& filters = AddRow(left, 0.0f).GetObject();
    screen._tabs = {&ContractsTab::Add(filters), &QuickJobsTab::Add(filters, root), &DriversTab::Add(filters),
                    &CustomModeTab::Add(filters)};
    AddSpace(filters);
    screen._refreshjobsBtn = &AddRefreshButton(filters);
    LinearLayout& list = AddList(left, "Jobs", 18.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    list.padding.y = screenMargin;
    const Color none = colors::night.WithAlpha(0.0f); // the screen's edge cuts the list, which says enough
    list.GetObject().GetParent()->GetComponent<MoreShade>()->SetGround(colors::night, none);
    screen._jobs = &list.GetObject();
}

} // namespace

void NewJobMenu::Build(SceneObject& root) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.box = {.top = colors::night.WithAlpha(0.9f), .bottom = colors::night.WithAlpha(0.62f)};
    NewJobMenu& screen = root.AddComponent<NewJobMenu>();
    screen._tabSelector =
        &AddNamedTabs(AddBar(screen), {"Contracts", "Quick jobs", "Drivers", "Custom"}, TabSize::Large);
    screen._details = &JobPaper::Add(root);
    screen._suggestion = &JobSuggesionController::Add(root);
    AddJobs(root, screen); // with the question that lies over all of it

    screen._tabSelector->OnChosen.AddAuthored(&screen, &NewJobMenu::OnTabSelected);
    screen._quickJobRedirectButton->OnClicked.AddAuthored(&screen, &NewJobMenu::OpenOtherTab);
    screen._refreshjobsBtn->OnClicked.AddAuthored(&screen, &NewJobMenu::RefreshJobs);
    for (const Ref<Button>& take :
         {screen._details->_takeJobBtn, screen._details->_takeJobAdBtn, screen._details->_unlockBtn}) {
        take->OnClicked.AddAuthored(&screen, &NewJobMenu::TakeJobListener);
    }
}

} // namespace menus
