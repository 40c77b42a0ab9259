// Toggles, scroll helpers, and buttons that open screens.

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/Layout.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/ui/buttons/CanvasScreenIDToggler.h"
#include "game/ui/buttons/CanvasScreenIdButton.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/widgets/LayoutHelpers.h"
#include "game/ui/widgets/ScrollViewExtension.h"
#include "game/ui/widgets/Texts.h"
#include "game/ui/widgets/Toggles.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

// Every test starts with a 1920 by 1080 window and an empty canvas, and all it adds hangs below
// that canvas or lies in the same world. The destructor undoes both, and the size it sets, 1280 by
// 720, is the one that later fixtures find.
class Widgets : public testing::Test {
protected:
    Widgets() {
        Window::SetSize(1920, 1080);
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
    }

    ~Widgets() override {
        // ViewsScrollToTheirItems holds time at 0 and doesn't release it itself, so without this
        // line the tests that follow would run in a world that stands still.
        Time::SetScale(1.0f);
        Window::SetSize(1280, 720);
        World::Clear();
    }

    template <class T>
    T& Add(const char* name = "Widget") {
        return canvas->AddChild(name).AddComponent<T>();
    }

    // A view of 400 units with `count` cards of 200 side by side.
    ScrollView& AddView(int count) {
        ScrollView& view = Add<ScrollView>("View");
        view.GetComponent<RectTransform>()->SetSize({400, 200});
        view.isHorizontal = true;
        view.isVertical = false;
        LinearLayout& row = view.GetObject().AddChild("Row").AddComponent<LinearLayout>();
        row.isVertical = false;
        // The row becomes as wide as its cards: five give 1000 units, more than the view of 400,
        // while a single one gives 200 and fits.
        SizeFitter& fitter = row.GetObject().AddComponent<SizeFitter>();
        fitter.fitsWidth = true;
        view.content = row.GetComponent<RectTransform>();
        for (int i = 0; i < count; ++i) {
            row.GetObject().AddChild("Card").AddComponent<RectTransform>().SetSize({200, 200});
        }
        return view;
    }

    // Cards are found by the order in which AddView made them, so card i begins 200 * i units from
    // the left end of the row.
    static Ref<RectTransform> GetCard(const ScrollView& view, int index) {
        return view.content->GetObject().GetChild(index).GetComponent<RectTransform>();
    }

    SceneObject* canvas;
};

} // namespace

TEST_F(Widgets, TintsFollowTheFinger) {
    // In the momentary mode the tint lasts as long as the finger is down. In the other one it
    // outlasts the first two taps, and the release of the third brings white back. While the
    // finger is down the lamp is tinted in both modes, even during that third tap.
    for (const bool isMomentary : {true, false}) {
        SceneObject& object = Add<Image>("Lamp").GetObject();
        // The object sleeps while the fields are set, so that the toggle wakes up with its final
        // mode and reset index.
        object.SetActive(false);
        ToggleColor& toggle = object.AddComponent<ToggleColor>();
        toggle._usePointerEvents = isMomentary;
        toggle._resetIndex = 2;
        object.SetActive(true);
        const auto isTinted = [&] { return object.GetComponent<Image>()->GetColor() != Color::White(); };
        World::Step();
        std::vector<bool> tints;
        for (int i = 0; i < 3; ++i) {
            Input::InjectTouch(0, TouchPhase::Began, player::GetMiddle(toggle));
            // A step between Began and Ended lets the toggle show its pressed state before the
            // finger is gone.
            World::Step();
            EXPECT_TRUE(isTinted());
            Input::InjectTouch(0, TouchPhase::Ended, player::GetMiddle(toggle));
            World::Step();
            tints.push_back(isTinted());
        }
        EXPECT_EQ(tints,
                  isMomentary ? std::vector<bool>({false, false, false}) : std::vector<bool>({true, true, false}));
        object.DestroyNow();
        player::Wait(); // or the next one would take its taps for those of this one
    }
}

TEST_F(Widgets, ViewsScrollToTheirItems) {
    ScrollView& view = AddView(5); // 600 of 1000 units are hidden
    // A card is brought to the middle of the view. Card 2 has its middle at 500, and half a view
    // less is 300 of the 600 hidden units, so 0.5. Card 3 gives 700 - 200 = 500. Cards 0 and 4
    // would give -100 and 700, which are held to the ends, 0 and 1.
    for (const auto& [card, position] :
         {std::pair(0, 0.0f), std::pair(2, 0.5f), std::pair(3, 500.0f / 600), std::pair(4, 1.0f)}) {
        EXPECT_NEAR(ScrollViewExtension::CalculateFocusedScrollPosition(&view, GetCard(view, card)).x, position,
                    0.001f);
    }
    // This row is narrower than its view, so there is no hidden width to divide by, and the
    // position has to come back as it was.
    ScrollView& small = AddView(1);
    const Vector2 before = small.GetNormalizedPosition();
    EXPECT_EQ(ScrollViewExtension::CalculateFocusedScrollPosition(&small, GetCard(small, 0)), before);

    view.SetNormalizedPosition({0, 1});
    Time::SetScale(0.0f); // also while the world is held
    view.StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(&view, GetCard(view, 4), 2.0f));
    // The move goes from 0 to 1 and is over within 0.55 s. After 0.25 s it has already done three
    // quarters of the way, so it is fast at first and slows down towards the card.
    World::StepFor(0.25);
    EXPECT_TRUE(ScrollViewExtension::IsFocusing());
    EXPECT_NEAR(view.GetNormalizedPosition().x, 0.75f, 0.05f);
    World::StepFor(0.3);
    EXPECT_FALSE(ScrollViewExtension::IsFocusing());
    EXPECT_FLOAT_EQ(view.GetNormalizedPosition().x, 1.0f);

    view.StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(&view, GetCard(view, 0), 2.0f));
    // IsFocusing takes no view, so its answer is shared by all of them. A routine that is cut off
    // halfway must still clear it, or every later question would be answered with yes.
    view.GetObject().SetActive(false); // ends it on its way
    EXPECT_FALSE(ScrollViewExtension::IsFocusing());
}

TEST_F(Widgets, PagesSnapToTheNearest) {
    Scrollbar& bar = Add<Scrollbar>("Bar");
    SwipeMenuNew& menu = Add<SwipeMenuNew>("Pages");
    menu._Scrollbar = &bar.GetObject();
    for (int i = 0; i < 3; ++i) {
        menu.GetObject().AddChild("Page").AddComponent<RectTransform>();
    }
    // Three pages have their stops at 0, 0.5 and 1. The bar is moved to 0.3 under a resting
    // finger, which is 0.2 from the middle stop and 0.3 from the first, so after the release it
    // settles on the middle one. That page ends at full size and its neighbour at 0.8.
    Input::InjectTouch(0, TouchPhase::Began, {5, 5});
    bar.SetValue(0.3f);
    World::Step();
    Input::InjectTouch(0, TouchPhase::Ended, {5, 5});
    World::StepFor(2.0);
    EXPECT_NEAR(bar.GetValue(), 0.5f, 0.001f);
    EXPECT_NEAR(menu.GetObject().GetChild(1).GetLocalScale().x, 1.0f, 0.001f);
    EXPECT_NEAR(menu.GetObject().GetChild(2).GetLocalScale().x, 0.8f, 0.001f);
}

TEST_F(Widgets, ALineThatIsLongerThanItsPlaceRunsToItsEnd) {
    Label& line = AddLine(*canvas, "Night Bus to Madurai and all the way back", 30.0f, colors::ink);
    const RunningText& running = RunningText::Add(line, 200.0f);
    const RectTransform& text = *line.GetComponent<RectTransform>();
    // Where the right end of the text lies, counted from the left edge of its place. For a text of
    // 500 units the run ends at x = 200 - 500 = -300, where this gives 200.
    const auto getEnd = [&] { return text.GetAnchoredPosition().x + line.GetPreferredSize().x; };
    player::Wait(0.5 * running.rest);
    EXPECT_EQ(text.GetAnchoredPosition().x, 0.0f);
    // With the half rest before, this makes one and a half rests and the whole run. The text sets
    // off after one rest, so it is looked at half a rest after it has arrived.
    player::Wait(running.rest + (line.GetPreferredSize().x - 200.0f) / running.speed);
    EXPECT_NEAR(getEnd(), 200.0f, 1.0f);
    // The new text fits into 200 units, so the label must return to its start and not keep the
    // shift of the long one.
    line.SetText("Short");
    player::Wait(2.0 * running.rest);
    EXPECT_EQ(text.GetAnchoredPosition().x, 0.0f);
}

TEST_F(Widgets, CellsFollowTheWidth) {
    GridLayout& grid = Add<GridLayout>();
    grid.padding = {10, 0, 10, 0};
    grid.spacing = {20, 20};
    grid.GetComponent<RectTransform>()->SetSize({500, 900});
    grid.GetObject().AddComponent<ResponsiveGridLayout>();
    // Two columns share the width: 500 less 20 of padding and 20 between them leaves 460, so 230
    // each, and the height is 1.2 times that, 276. The size is right as soon as the component is
    // added, while a later change of width takes a step.
    EXPECT_EQ(grid.cellSize, (Vector2{230, 276}));
    // Here the same sum gives (180 - 40) / 2 = 70, and 84 for the height, so the lower limit of
    // 100 holds for both.
    grid.GetComponent<RectTransform>()->SetSize({180, 900});
    World::Step();
    EXPECT_EQ(grid.cellSize, (Vector2{100, 100})); // not smaller than this
}

TEST_F(Widgets, ButtonsStandOverThingsInTheWorld) {
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    SceneObject& city = SceneObject::Create("City");
    // Straight ahead of a camera that was never moved or turned, so the pin belongs in the middle
    // of the window: 960 and 540 of 1920 by 1080.
    city.SetPosition({0, 0, 10});
    AttachToWorldButton& pin = Add<AttachToWorldButton>("Pin");
    int clicks = 0;
    pin._buttons = {&pin.GetObject().AddComponent<Button>()};
    pin.Initialize(&city, &camera, {}, [&clicks] { ++clicks; });
    World::Step();
    EXPECT_NEAR(pin.GetObject().GetPosition().x, 960.0f, 0.5f);
    EXPECT_NEAR(pin.GetObject().GetPosition().y, 540.0f, 0.5f);
    pin._buttons[0]->Click();
    EXPECT_EQ(clicks, 1);
    // The pin outlives what it points at. It must notice that and stay where it was last.
    city.DestroyNow();
    World::Step();
    EXPECT_NEAR(pin.GetObject().GetPosition().x, 960.0f, 0.5f);
}

TEST_F(Widgets, OnlyGoodLinksAreOpened) {
    // Good links are only judged, since Open would really hand them over. Blanks and line ends
    // around a link do no harm.
    for (const char* link : {"https://example.org/terms", "http://example.org", "mailto:help@example.org", "market:x",
                             " https://example.org\n"}) {
        EXPECT_TRUE(foundation::SafeUrl::IsWellFormed(link)) << link;
    }
    // Refused are links without a scheme, with one that isn't allowed, with nothing behind it,
    // without a host, or with a blank inside. Open has to return false for them.
    for (const char* link :
         {"", "example.org", "https://", "https:///x", "file:///etc/passwd", "mailto:", "http://a b"}) {
        EXPECT_FALSE(foundation::SafeUrl::Open(link)) << link;
    }
}

// --- Screens ---

namespace {

constexpr ScreenName home{"Widgets home"};
constexpr ScreenName offers{"Widgets offers"};

Ref<CanvasScreenControllerSO> GetController() {
    // The initializer of a local static runs once in the process, so the screens are registered a
    // single time however often the controller is asked for.
    [[maybe_unused]] static const bool isRegistered = [] {
        const auto build = [](SceneObject& root) { root.AddComponent<CanvasScreen>(); };
        RegisterScreens(
            {.name = "Widgets", .defaultScreen = home, .popUp = home, .screens = {{home, build}, {offers, build}}});
        return true;
    }();
    return GetScreenController("Widgets");
}

} // namespace

TEST_F(Widgets, TabsOpenTheirScreens) {
    const Ref<CanvasScreenControllerSO> controller = GetController();
    // The controller is found by name and isn't made by this test, so it may still hold opened
    // screens and their data.
    controller->Reset();
    AddScreenHolders(*canvas, "Widgets");

    SceneObject& panel = Add<CanvasGroup>("Panel").GetObject();
    panel.SetActive(false);
    CanvasScreenIDToggler& toggler = panel.AddComponent<CanvasScreenIDToggler>();
    // When the offers screen opens, the toggler tells the component beside it, and _open = false
    // makes that one hide its group: alpha goes to 0 and it takes no more input.
    toggler._togglerType = TogglerType::ScreenOpen;
    toggler._screenController = controller;
    toggler._screens = {offers};
    auto& hiding = panel.AddComponent<CanvasScreenIDToggler_CanvasGroup>();
    hiding._screen = {panel.GetComponent<CanvasGroup>()};
    hiding._open = false;
    panel.SetActive(true);

    std::string selected;
    // Makes a tab that is set up while inactive and writes into `selected` with each change: its
    // letter when it becomes selected, a dash when it no longer is.
    const auto addTab = [&](ScreenName screen, char name, std::string data) -> Button& {
        SceneObject& object = Add<Button>().GetObject();
        object.SetActive(false);
        CanvasScreenIdButton& tab = object.AddComponent<CanvasScreenIdButton>();
        tab.canvasScreenController = controller;
        tab.screenId = screen;
        tab.customDataType = CustomDataType::Int;
        tab.customData = std::move(data);
        object.SetActive(true);
        tab._onSelectedChanged.Add([&selected, name](bool isOn) { selected += isOn ? name : '-'; });
        return *object.GetComponent<Button>();
    };
    Button& toOffers = addTab(offers, 'o', "12");
    Button& toHome = addTab(home, 'h', "12 apples");

    toOffers.Click();
    // The second click on a tab that is already selected must not report a change, or the string
    // at the end would have another letter.
    toOffers.Click();
    World::StepFor(1.0);
    EXPECT_TRUE(controller->IsScreenOpened(offers));
    EXPECT_EQ(controller->TryGetCustomScreenData<std::int32_t>(offers), 12);
    EXPECT_EQ(panel.GetComponent<CanvasGroup>()->alpha, 0.0f);
    EXPECT_FALSE(panel.GetComponent<CanvasGroup>()->interactable);

    toHome.Click(); // its data is no number: nothing opens
    World::StepFor(1.0);
    EXPECT_FALSE(controller->IsScreenOpened(home));
    // One 'o' for two clicks, then a dash and an 'h'. The home tab is thus marked as selected even
    // though its screen didn't open.
    EXPECT_EQ(selected, "o-h");
}
