/*
 * Fills a page with three windows: a list that buttons scroll to a given row, tip cards that are
 * swiped sideways, and a small set of screens behind tabs. The last one has its own screen
 * controller, found by the name in counterScreens. BuildListsPage registers it before the windows
 * are built, because the tabs and the note fetch it while they are being made. FirstScreen then
 * opens the timetable when the scene starts.
 */
#include "engine/ui/Canvas.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/ui/MoreShade.h"
#include "game/ui/Table.h"
#include "game/ui/buttons/CanvasScreenIDToggler.h"
#include "game/ui/buttons/CanvasScreenIdButton.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/widgets/LayoutHelpers.h"
#include "game/ui/widgets/ScrollViewExtension.h"
#include "game/ui/widgets/Toggles.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

// AddCities makes one row for each entry in this order, so an index here is also the index of a
// row. The list must not be empty, or the buttons would ask for rows that do not exist.
const std::vector<std::string> cities = {"Bengaluru",   "Chennai", "Coimbatore", "Erode", "Hosur",
                                         "Kochi",       "Madurai", "Mysuru",     "Salem", "Thanjavur",
                                         "Tirunelveli", "Vellore", "Vijayawada"};

// Scrolls to rows of the list.
class CityList : public Component {
    COMPONENT(CityList, Component)

public:
    Ref<ScrollView> view;
    FIELDS(view)

    void ShowFirst() { Show(0); }
    // With 13 cities this is row 6, Madurai, with six rows on either side.
    void ShowMiddle() { Show(static_cast<int>(cities.size()) / 2); }
    void ShowLast() { Show(static_cast<int>(cities.size()) - 1); }

private:
    void Show(int row) {
        // Ends a scroll that is still under way; otherwise two routines would pull the same view
        // to different rows.
        StopAllRoutines();
        StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(
            view, view->content->GetObject().GetChild(row).GetComponent<RectTransform>(), 2.0f));
    }
};

COMPONENT_CODE(CityList)

void AddCities(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Cities", 1.0f);
    LinearLayout& list = AddList(window, "Rows");
    // AddList returns the layout that holds the rows. Its parent is the view that scrolls, and
    // that is what needs the room in the window.
    SceneObject& view = *list.GetObject().GetParent();
    LayoutElement& room = view.AddComponent<LayoutElement>();
    // Without a preferred height the view takes what the window has left instead of growing with
    // its rows, so there is something to scroll and the buttons below keep their place.
    room.preferredSize = {0, 0};
    room.flexibleSize.y = 1;
    for (const std::string& city : cities) {
        AddListRow(list.GetObject(), Icon::Pin, city, {}, colors::berry);
    }
    CityList& focus = window.AddComponent<CityList>();
    focus.view = view.GetComponent<ScrollView>();
    LinearLayout& buttons = AddRow(window, smallGap);
    buttons.expandsWidth = true;
    // The braces need pairs of one type, which works because the three methods have the same
    // signature.
    for (const auto& [icon, show] :
         {std::pair(Icon::Up, &CityList::ShowFirst), std::pair(Icon::Minus, &CityList::ShowMiddle),
          std::pair(Icon::Down, &CityList::ShowLast)}) {
        AddIconButton(buttons.GetObject(), icon, ButtonKind::Info, 72.0f).OnClicked.AddAuthored(&focus, show);
    }
}

// --- Pages that snap ---

struct Tip {
    Icon icon;
    Color color;
    std::string text;
};

const std::vector<Tip> tips = {{Icon::Fuel, colors::berry, "Fill up before the hills: stations are rare up there."},
                               {Icon::People, colors::leaf, "Passengers like it when you brake softly."},
                               {Icon::Rain, colors::sky, "On wet roads, leave twice the distance."},
                               {Icon::Sleep, colors::lightNight, "A tired driver earns nothing. Stop and rest."}};

Scrollbar& AddBar(SceneObject& parent) {
    Image& track = parent.AddChild("Bar").AddComponent<Image>();
    track.GetComponent<RectTransform>()->SetSize({400, 16});
    track.box.radius = 8.0f;
    track.SetColor(colors::track);
    Image& handle = track.GetObject().AddChild("Handle").AddComponent<Image>();
    // Pointers pass through the handle to the track, whose object carries the Scrollbar.
    handle.takesPointers = false;
    handle.GetComponent<RectTransform>()->Stretch();
    handle.box.radius = 8.0f;
    handle.SetColor(colors::sky);
    Scrollbar& bar = track.GetObject().AddComponent<Scrollbar>();
    bar.isVertical = false;
    bar.handle = handle.GetComponent<RectTransform>();
    return bar;
}

void AddTips(SceneObject& windows) {
    constexpr Vector2 viewSize{420, 480};
    constexpr float pageWidth = 300.0f;
    SceneObject& window = AddGalleryWindow(windows, "Tips", 1.0f);
    AddSpace(window);
    LinearLayout& middle = AddRow(window);
    middle.alignment = ChildAlignment::MiddleCenter;

    SceneObject& view = middle.GetObject().AddChild("View");
    view.AddComponent<Graphic>();
    view.AddComponent<Mask>();
    view.GetComponent<RectTransform>()->SetSize(viewSize);
    LinearLayout& pages = AddRow(view, 0.0f);
    // The padding of (420 - 300) / 2 = 60 lets the first and the last tip stand in the middle of
    // the view. Four pages and both paddings make 1320, which leaves 1320 - 420 = 900 to scroll,
    // three steps of one page each. A spacing between the pages would upset these steps.
    pages.padding = {(viewSize.x - pageWidth) / 2, 20, (viewSize.x - pageWidth) / 2, 20};
    // The row has to be as wide as its pages together, since it becomes the content that scrolls.
    pages.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    for (const Tip& tip : tips) {
        Image& page = AddPanel(pages.GetObject(), "Tip", PanelKind::Card);
        page.GetComponent<RectTransform>()->SetSize({pageWidth, viewSize.y - 40});
        LayoutElement& element = page.GetObject().AddComponent<LayoutElement>();
        // Smallest and preferred size are equal, so the layout cannot squeeze a page below the
        // width that the steps rely on. The 40 taken off the height are the row's padding of 20
        // above and below.
        element.smallestSize = element.preferredSize = {pageWidth, viewSize.y - 40};
        LinearLayout& column = page.GetObject().AddComponent<LinearLayout>();
        column.expandsWidth = true;
        column.spacing = gap;
        column.padding = {28, 40, 28, 48};
        AddIcon(page.GetObject(), tip.icon, 150.0f, tip.color).keepsAspect = true;
        CenterText(AddText(page.GetObject(), tip.text));
    }
    ScrollView& scroll = view.AddComponent<ScrollView>();
    scroll.isHorizontal = true;
    scroll.isVertical = false;
    scroll.isElastic = false;
    scroll.content = pages.GetComponent<RectTransform>();
    // Fixed to the left edge at offset 0, so the first tip is the one in view at the start.
    scroll.content->SetPivot({0, 0.5f}).SetAnchors({0, 0.5f}, {0, 0.5f}).SetAnchoredPosition({0, 0});
    AddMoreShade(view, *scroll.content, true);
    Scrollbar& bar = AddBar(window);
    // Both links are needed: SwipeMenuNew is given just the bar's object, and this line is what
    // ties that bar to the view.
    scroll.horizontalBar = &bar;
    pages.GetObject().AddComponent<SwipeMenuNew>()._Scrollbar = &bar.GetObject();
    AddSpace(window);
}

// --- Screens behind tabs ---

constexpr ScreenName timetable{"Times"};
// The text of a ScreenName serves as the caption of its tab too, see AddScreenButton.
constexpr ScreenName prices{"Prices"};

void BuildList(SceneObject& root, const std::vector<std::pair<std::string, std::string>>& lines) {
    root.AddComponent<CanvasScreen>();
    LinearLayout& column = AddColumn(root, smallGap);
    column.GetComponent<RectTransform>()->Stretch();
    column.expandsWidth = true;
    for (const auto& [name, value] : lines) {
        // AddSetting returns the row with a space after the name, so the value ends up at the
        // right edge.
        AddText(AddSetting(column.GetObject(), name), value, TextKind::Title);
    }
}

void BuildTimetable(SceneObject& root) {
    root.AddComponent<CanvasScreen>();
    LinearLayout& column = AddColumn(root, 0.0f);
    column.GetComponent<RectTransform>()->Stretch();
    column.expandsWidth = true;
    // Three columns, so each row below gives three texts in the order place, time, seats.
    const Table table = AddTable(column.GetObject(), "Timetable",
                                 {{"To"}, {"Leaves", 0.0f}, {"Seats", 0.0f, HorizontalAlignment::Right}});
    AddTableRow(table, {"Salem", "10:45", "14"});
    AddTableRow(table, {"Madurai", "11:20", "3"});
    AddTableRow(table, {"Thiruvananthapuram", "13:00", "27"});
    AddTableRow(table, {"Mysuru", "15:35", "40"});
    AddTableRow(table, {"Hyderabad", "16:10", "22"});
    AddTableRow(table, {"Bengaluru", "18:05", "31"});
    AddTableRow(table, {"Chennai", "19:30", "8"});
}

void BuildPrices(SceneObject& root) {
    BuildList(root, {{"Seat", "<sprite name=Cash> 340"},
                     {"Window seat", "<sprite name=Cash> 380"},
                     {"Sleeper", "<sprite name=Cash> 620"},
                     {"Child", "<sprite name=Cash> 170"}});
}

// The name is the key by which the tabs, the note, the holders and FirstScreen get the controller.
// The pop-up has to be in the list of screens as well, since .popUp merely names it.
const ScreenTable counterScreens = {
    .name = "Ticket office",
    .defaultScreen = timetable,
    .popUp = screens::popUp,
    .screens = {{timetable, &BuildTimetable}, {prices, &BuildPrices}, {screens::popUp, &PopUpController::Build}}};

// Leaves the first screen to the start of the scene instead of opening it while the window is
// being built. AddCounterWindow adds it after the holders, so there is a place for the screen to
// appear in.
class FirstScreen : public Component {
    COMPONENT(FirstScreen, Component)

private:
    void WhenStarted() { GetScreenController(counterScreens.name)->UpdateScreen(timetable); }
};

COMPONENT_CODE(FirstScreen)

void AddScreenButton(SceneObject& row, ScreenName screen) {
    Button& button = AddButton(row, std::string(screen.text), ButtonKind::Quiet);
    LayoutElement& element = *button.GetComponent<LayoutElement>();
    // With no width of their own and equal flexible parts, the tabs stay equally wide whatever
    // their captions.
    element.smallestSize.x = element.preferredSize.x = 0.0f;
    element.flexibleSize.x = 1.0f;
    CanvasScreenIdButton& tab = button.GetObject().AddComponent<CanvasScreenIdButton>();
    // Fetched once, here and now, which is why the screens must be registered before this runs.
    tab.canvasScreenController = GetScreenController(counterScreens.name);
    tab.screenId = screen;

    Image& line = button.GetObject().AddChild("Selected").AddComponent<Image>();
    line.takesPointers = false;
    // Keeps the line out of the button's own layout; otherwise that would move it from its place
    // 14 above the lower edge.
    line.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    line.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 14}, {96, 6});
    line.box.radius = 3.0f;
    line.SetColor(colors::sun);
    CanvasGroup& group = line.GetObject().AddComponent<CanvasGroup>();
    // Hidden by hand first, as the timetable opens only later; from then on ShowWithScreens ties
    // the group to its screen.
    group.Show(false);
    ShowWithScreens(group, tab.canvasScreenController, {screen});
}

// A line that shows only with the prices.
void AddNote(SceneObject& window) {
    Label& note = AddText(window, "Children under five travel free.", TextKind::Small, colors::softInk);
    CanvasGroup& group = note.GetObject().AddComponent<CanvasGroup>();
    group.Show(false);
    ShowWithScreens(group, GetScreenController(counterScreens.name), {prices});
}

// A shade over everything but the third window.
SceneObject& AddSpotlight(SceneObject& page) {
    // A child of the page and not of the row of windows, whose layout would otherwise treat it as
    // a fourth window.
    SceneObject& spot = page.AddChild("Spotlight");
    spot.AddComponent<Mask>();
    // The hole is 8 larger than the window at the right, bottom and top: 48 - 8 = 40 for the
    // margins and 140 - 8 = 132 below the top bar. It has to follow changes in AddGalleryWindows,
    // and the two thirds hold for three windows of equal share.
    spot.GetComponent<RectTransform>()->SetAnchors({2.0f / 3, 0}, {1, 1}).SetOffsets({-8, 40}, {-40, -132});
    InvertMask& shade = spot.AddChild("Shade").AddComponent<InvertMask>();
    // Far larger than the page, so the shade reaches past the screen's edges on each side of the
    // hole.
    shade.GetComponent<RectTransform>()->SetSize({8000, 8000});
    shade.SetColor(Shade(colors::night, 0.5f).WithAlpha(0.8f));
    spot.SetActive(false);
    return spot;
}

void AddCounterWindow(SceneObject& windows, SceneObject& page) {
    SceneObject& window = AddGalleryWindow(windows, "At the counter", 1.0f);
    LinearLayout& tabs = AddRow(window, smallGap);
    AddScreenButton(tabs.GetObject(), timetable);
    AddScreenButton(tabs.GetObject(), prices);
    SceneObject& place = window.AddChild("Screens");
    LayoutElement& room = place.AddComponent<LayoutElement>();
    // The screens get the height that is left over, so a longer or shorter screen does not move
    // the note and the button below.
    room.smallestSize.y = room.preferredSize.y = 0.0f;
    room.flexibleSize.y = 1.0f;
    AddScreenHolders(place, counterScreens.name);
    place.AddComponent<FirstScreen>();
    AddNote(window);
    Button& guide = AddButton(window, "Show me this", ButtonKind::Info, Icon::Eye);
    // The button stands inside the window that the shade leaves free, so it stays in sight for
    // switching the shade off again.
    guide.GetObject().AddComponent<ToggleGameObjectsButton>().gameObjects = {&AddSpotlight(page)};
}

} // namespace

void BuildListsPage(SceneObject& page) {
    // The gallery may be built more than once in a run while the controller is still there, so the
    // screens are registered only if it is not found.
    if (!GetScreenController(counterScreens.name)) {
        RegisterScreens(counterScreens);
    }
    SceneObject& windows = AddGalleryWindows(page, galleryMargin);
    AddCities(windows);
    AddTips(windows);
    AddCounterWindow(windows, page);
}

} // namespace devtools
