/*
 * Checks where layouts put their children and how sizes travel up and down a tree of them. The
 * tests build lists of cards on the Screen's canvas, let a World::Step or Canvas::RebuildLayout do
 * the work, and compare corners and sizes. The lists lie at the canvas origin, so Describe() can
 * print world corners and have them read as places within the list. A layout reads the wishes of
 * its children and then writes their rectangles, which is why several tests change something
 * afterwards and lay out again.
 */
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

// Counts how often it was told of a new size.
class SizeListener : public Component {
    COMPONENT(SizeListener, Component)

public:
    // Tests set this back to 0 to leave out the calls of the first layout.
    int count = 0;
    Vector2 size;

private:
    // Called by the engine and not by the tests. The size is read during the call, so it must be
    // up to date by then.
    void WhenRectChanged() {
        ++count;
        size = GetComponent<RectTransform>()->GetSize();
    }
};

COMPONENT_CODE(SizeListener)

class LayoutTests : public Screen {
protected:
    // Its bottom left corner lies at 0, 0.
    SceneObject& AddList(Vector2 size) {
        SceneObject& list = canvas->AddChild("List");
        list.AddComponent<RectTransform>().Place({0, 0}, {}, size);
        return list;
    }

    // The size is what the card asks for; a layout may give it another one. The place is left to
    // the layout.
    static SceneObject& AddCard(SceneObject& list, Vector2 size) {
        SceneObject& card = list.AddChild("Card");
        card.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, size);
        return card;
    }

    // "0,90 100x10; ..." for all children: bottom left corner and size.
    static std::string Describe(const SceneObject& list) {
        std::string text;
        for (const SceneObject* child : list.GetChildren()) {
            const RectTransform& rect = *child->GetComponent<RectTransform>();
            const Vector3 corner = rect.GetWorldCorners()[0];
            const auto print = [&text](float value, const char* after) {
                // Rounded to whole units, so that small float errors don't upset the comparison of
                // strings.
                text += std::to_string(RoundToInt(value)) + after;
            };
            text += text.empty() ? "" : "; ";
            print(corner.x, ",");
            print(corner.y, " ");
            print(rect.GetSize().x, "x");
            print(rect.GetSize().y, "");
        }
        return text;
    }
};

} // namespace

TEST_F(LayoutTests, RowsAndColumns) {
    struct Case {
        const char* what;
        std::function<void(LinearLayout&)> set;
        const char* places;
    };

    // A list of 200 x 100 with cards of 50 x 20 and 30 x 30.
    const Case cases[] = {
        {"a column from the top", [](LinearLayout& l) { l.spacing = 10; }, "0,80 50x20; 0,40 30x30"},
        {"a row in the middle",
         [](LinearLayout& l) {
             // The cards take 50 + 30 = 80 of 200, so the row starts at (200 - 80) / 2 = 60.
             // Upwards each is centred by itself: (100 - 20) / 2 = 40 and (100 - 30) / 2 = 35.
             l.isVertical = false;
             l.alignment = ChildAlignment::MiddleCenter;
         },
         "60,40 50x20; 110,35 30x30"},
        {"children as wide as the column",
         [](LinearLayout& l) {
             // Left, bottom, right, top. The width is 200 - 10 - 20 = 170, and the first card lies
             // at 100 - 15 - 20 = 65.
             l.padding = {10, 5, 20, 15};
             l.expandsWidth = true;
         },
         "10,65 170x20; 10,35 170x30"},
        {"a row that shares what is left",
         [](LinearLayout& l) {
             // 200 - 80 = 120 are left over, 60 for each card: 50 + 60 = 110 and 30 + 60 = 90.
             l.isVertical = false;
             l.expandsWidth = true;
         },
         "0,80 110x20; 110,70 90x30"},
        {"spread out, in their own sizes",
         [](LinearLayout& l) {
             l.isVertical = false;
             l.expandsWidth = true;
             // The shares stay 110 and 90 wide, but the cards keep their sizes and sit at the
             // lower right of their share: 110 - 50 = 60 and 200 - 30 = 170.
             l.controlsWidth = false;
             l.controlsHeight = false;
             l.alignment = ChildAlignment::LowerRight;
         },
         "60,0 50x20; 170,0 30x30"},
        {"reversed", [](LinearLayout& l) { l.isReversed = true; }, "0,50 50x20; 0,70 30x30"},
    };
    // Each case gets a list of its own. The earlier ones stay on the canvas, but Describe() looks
    // only at the children of the list it is given.
    for (const Case& c : cases) {
        SceneObject& list = AddList({200, 100});
        AddCard(list, {50, 20});
        AddCard(list, {30, 30});
        LinearLayout& layout = list.AddComponent<LinearLayout>();
        c.set(layout);
        World::Step();
        EXPECT_EQ(Describe(list), c.places) << c.what;
    }
}

TEST_F(LayoutTests, ElementsSayWhatTheyWant) {
    SceneObject& list = AddList({300, 100});
    LinearLayout& layout = list.AddComponent<LinearLayout>();
    layout.isVertical = false;
    LayoutElement& first = AddCard(list, {50, 50}).AddComponent<LayoutElement>();
    LayoutElement& second = AddCard(list, {50, 50}).AddComponent<LayoutElement>();
    // -1 leaves that direction open: the height still comes from the card itself.
    first.smallestSize = {40, -1};
    first.preferredSize = {100, -1};
    second.flexibleSize = {1, -1};
    World::Step();
    EXPECT_EQ(Describe(list), "0,50 100x50; 100,50 200x50") << "what is left goes to the flexible one";

    // The two want 100 + 50 = 150, which is 30 more than there is. The first gives them up and
    // stays above its smallest size of 40. The second falls back to its own 50, so the 200 it was
    // given before must not be taken for its wish.
    list.GetComponent<RectTransform>()->SetSizeDelta({120, 100});
    World::Step();
    EXPECT_EQ(Describe(list), "0,50 70x50; 70,50 50x50") << "too little room: what can shrink does";

    // The layout neither moves the ignored card nor leaves room for it, so the flexible one gets
    // all 120.
    first.isIgnored = true; // simply written, and seen all the same
    World::Step();
    EXPECT_EQ(Describe(list), "0,50 70x50; 0,50 120x50");

    // It may have a layout of its own, as a bubble beside a button.
    first.GetObject().AddComponent<LinearLayout>().padding.x = 15;
    SceneObject& inside = AddCard(first.GetObject(), {10, 10});
    World::Step();
    // The parent passes over the ignored card, yet the layout within that card still has to run.
    // The difference of the corners is its left padding.
    EXPECT_EQ(inside.GetComponent<RectTransform>()->GetWorldCorners()[0].x -
                  first.GetComponent<RectTransform>()->GetWorldCorners()[0].x,
              15.0f);
}

TEST_F(LayoutTests, GridsTakeAsManyColumnsAsFit) {
    SceneObject& list = AddList({500, 600});
    GridLayout& grid = list.AddComponent<GridLayout>();
    grid.cellSize = {230, 276};
    grid.spacing = {20, 10};
    // Between the paddings lie 500 - 10 - 10 = 480 units, exactly two cells and a gap: 230 + 20 +
    // 230. The rows lie at 600 - 276 = 324 and 324 - 10 - 276 = 38.
    grid.padding = {10, 0, 10, 0};
    for (int i = 0; i < 3; ++i) {
        AddCard(list, {10, 10});
    }
    World::Step();
    EXPECT_EQ(Describe(list), "10,324 230x276; 260,324 230x276; 10,38 230x276");
    // The third row now ends up at 38 - 286 = -248, below the list: a grid doesn't squeeze its
    // cells to fit.
    grid.columns = 1;
    World::Step();
    EXPECT_EQ(Describe(list), "10,324 230x276; 10,38 230x276; 10,-248 230x276");
}

TEST_F(LayoutTests, ListsGrowWithWhatCounts) {
    SceneObject& outer = AddList({400, 10});
    outer.AddComponent<LinearLayout>().spacing = 5;
    // Only the outer list has a fitter. The inner one passes the height of its cards on through
    // its own layout.
    outer.AddComponent<SizeFitter>();
    SceneObject& inner = outer.AddChild("Inner");
    inner.AddComponent<RectTransform>();
    inner.AddComponent<LinearLayout>();
    AddCard(outer, {100, 50});
    SceneObject& first = AddCard(inner, {100, 30});
    SceneObject& second = AddCard(inner, {100, 40});
    const auto getHeight = [&] { return outer.GetComponent<RectTransform>()->GetSize().y; };

    Canvas::RebuildLayout(outer); // at once
    EXPECT_EQ(getHeight(), 30 + 40 + 5 + 50);
    // No step follows before the rebuild, so the card is still among the children when it must no
    // longer count.
    second.Destroy();
    Canvas::RebuildLayout(outer);
    EXPECT_EQ(getHeight(), 30 + 5 + 50) << "doomed objects don't count, although they are still there";
    World::Step();
    // A size set from outside is a new wish of the card, although a layout holds it.
    first.GetComponent<RectTransform>()->SetSize({100, 60});
    World::Step();
    EXPECT_EQ(getHeight(), 60 + 5 + 50);
    // An inactive child takes its spacing with it: 50 is left, not 55.
    inner.SetActive(false);
    World::Step();
    EXPECT_EQ(getHeight(), 50);
    inner.SetActive(true);
    World::Step();
    EXPECT_EQ(getHeight(), 60 + 5 + 50);
}

TEST_F(LayoutTests, ListsGrowWithTheirTexts) {
    SceneObject& list = AddList({300, 10});
    // The text is given the full 300 units, and its height depends on where it breaks at that
    // width, so widths have to be settled before heights.
    list.AddComponent<LinearLayout>().expandsWidth = true;
    list.AddComponent<SizeFitter>();
    Label& label = list.AddChild("Text").AddComponent<Label>();
    label.SetText("Short");
    World::Step();
    const float oneLine = list.GetComponent<RectTransform>()->GetSize().y;
    EXPECT_GT(oneLine, 20);
    label.SetText("A text that is far too long for a single line of this list");
    World::Step();
    EXPECT_GT(list.GetComponent<RectTransform>()->GetSize().y, 2 * oneLine);
    EXPECT_EQ(label.GetComponent<RectTransform>()->GetSize().x, 300);
}

TEST_F(LayoutTests, NewSizesAreToldOnce) {
    SceneObject& panel = canvas->AddChild("Panel");
    panel.AddComponent<RectTransform>().Stretch();
    SizeListener& listener = panel.AddComponent<SizeListener>();
    World::Step();
    listener.count = 0;

    Window::SetSize(3840, 1080);
    // The second step would show a listener that is told again without a change.
    World::Step();
    World::Step();
    EXPECT_EQ(listener.count, 1);
    // Compares the shape rather than the units, as the canvas may scale with the window. The
    // stretched panel has the shape of the window.
    EXPECT_NEAR(listener.size.x / listener.size.y, 3840.0f / 1080.0f, 0.001f);
    panel.GetComponent<RectTransform>()->SetAnchoredPosition({5, 5});
    World::Step();
    EXPECT_EQ(listener.count, 1) << "only its place changed";
}

} // namespace engine
