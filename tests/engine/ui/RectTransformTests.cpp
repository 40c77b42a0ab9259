/*
 * Checks where UI rectangles end up on the fixture's canvas, from anchors, pivot, size and
 * position to screen pixels. Each test builds its objects under the canvas and compares corners or
 * positions with numbers worked out by hand. Where the window changes, a frame is stepped before
 * the corners are read again.
 */
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

void ExpectRect(const RectTransform& rect, Vector2 min, Vector2 max) {
    // Corner 0 is the bottom left and corner 2 the top right, so two opposite corners fix an
    // upright rectangle.
    const std::array<Vector3, 4> corners = rect.GetWorldCorners();
    EXPECT_NEAR(corners[0].x, min.x, 0.01f);
    EXPECT_NEAR(corners[0].y, min.y, 0.01f);
    EXPECT_NEAR(corners[2].x, max.x, 0.01f);
    EXPECT_NEAR(corners[2].y, max.y, 0.01f);
}

} // namespace

TEST_F(Screen, RectanglesLieByTheirAnchors) {
    struct Case {
        Vector2 anchorMin, anchorMax, pivot, position, delta, min, max;
    };

    // The pivot is placed relative to the anchors. In the second row they meet at (960, 1080), 96
    // down gives 984, and a pivot at the top middle of 600 x 80 spans 660 to 1260 and 904 to 984.
    // With anchors apart the delta is added to their span: 1920 - 40 = 1880 wide in the third row.
    const Case cases[] = {
        {{0, 0}, {0, 0}, {0, 0}, {10, 20}, {30, 40}, {10, 20}, {40, 60}},
        {{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {0, -96}, {600, 80}, {660, 904}, {1260, 984}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-40, -20}, {20, 10}, {1900, 1070}},
        {{0, 0.5f}, {1, 0.5f}, {0.25f, 0}, {5, 0}, {0, 100}, {5, 540}, {1925, 640}},
    };
    for (const Case& c : cases) {
        RectTransform& rect = canvas->AddChild("Rect").AddComponent<RectTransform>();
        rect.SetPivot(c.pivot).SetAnchors(c.anchorMin, c.anchorMax);
        rect.SetSizeDelta(c.delta);
        rect.SetAnchoredPosition(c.position);
        ExpectRect(rect, c.min, c.max);
    }
}

TEST_F(Screen, StretchedRectanglesFollowTheScreenAndItsScale) {
    RectTransform& panel = canvas->AddChild("Panel").AddComponent<RectTransform>().Stretch(20, 20, 20, 120);
    RectTransform& horn = panel.GetObject().AddChild("Horn").AddComponent<RectTransform>();
    // The panel's right edge is at 1900 and its bottom at 20. Place uses the corner as anchor and
    // pivot, so the horn ends at 1900 - 10 = 1890.
    horn.Place({1, 0}, {-10, 10}, {100, 100});
    ExpectRect(horn, {1790, 30}, {1890, 130});

    Window::SetSize(960, 540); // the same shape with half the pixels
    World::Step();
    ExpectRect(horn, {895, 15}, {945, 65});

    Window::SetSize(1920, 1920); // higher than it was made for: nothing is larger, as the width has no room for that
    World::Step();
    ExpectRect(horn, {1790, 30}, {1890, 130});
}

TEST_F(Screen, PoseAndRectangleAreOne) {
    RectTransform& panel =
        canvas->AddChild("Panel").AddComponent<RectTransform>().Place({0, 0}, {100, 100}, {400, 200});
    RectTransform& knob = panel.GetObject().AddChild("Knob").AddComponent<RectTransform>().Place({1, 1}, {}, {50, 50});
    EXPECT_EQ(knob.GetObject().GetPosition(), Vector3(500, 300, 0));

    // The panel's corner is at (400, 200) in its own space, so the offset becomes (-10, -10). At a
    // width of 500 the corner moves to 600 on the screen, and the knob to 590.
    knob.GetObject().SetLocalPosition({390, 190, 0}); // as a tween of the object does
    EXPECT_EQ(knob.GetAnchoredPosition(), Vector2(-10, -10));
    panel.SetSizeDelta({500, 200});
    EXPECT_EQ(knob.GetObject().GetPosition(), Vector3(590, 290, 0)); // still hangs in the corner, where it was moved to

    panel.GetObject().SetLocalScale({2, 2, 0});
    panel.GetObject().SetLocalEulerAngles({0, 0, 90}); // counter-clockwise about its bottom left
    Vector2 local;
    // The point is (-20, 60) from the pivot. Turned back by 90 degrees that is (60, 20), and
    // halved by the scale (30, 10). The z scale of 0 must not spoil this.
    ASSERT_TRUE(panel.ScreenToLocal({100 - 20, 100 + 60}, local));
    EXPECT_NEAR(local.x, 30, 0.001f);
    EXPECT_NEAR(local.y, 10, 0.001f);
    EXPECT_FALSE(panel.ContainsScreenPoint({120, 160}));
}

TEST_F(Screen, NewParents) {
    RectTransform& left = canvas->AddChild("Left").AddComponent<RectTransform>().Place({0, 0}, {}, {800, 600});
    RectTransform& right = canvas->AddChild("Right").AddComponent<RectTransform>().Place({1, 0}, {}, {200, 300});
    RectTransform& card = left.GetObject().AddChild("Card").AddComponent<RectTransform>().Stretch(10, 10, 10, 10);

    // The copy keeps its margins of 10 and not its size: its new parent spans 1720 to 1920, so it
    // spans 1730 to 1910.
    SceneObject& copy = Instantiate(card.GetObject(), &right.GetObject());
    ExpectRect(*copy.GetComponent<RectTransform>(), {1730, 10}, {1910, 290});

    card.GetObject().SetParent(&right.GetObject()); // what is seen stays
    ExpectRect(card, {10, 10}, {790, 590});
    // With false the local layout is kept instead of the place on the screen, so the margins apply
    // to the left panel again.
    copy.SetParent(&left.GetObject(), false);
    ExpectRect(*copy.GetComponent<RectTransform>(), {10, 10}, {790, 590});

    SceneObject& coin = Instantiate(card.GetObject(), {500, 400, 0}, Quaternion::Identity(), &left.GetObject());
    EXPECT_EQ(coin.GetPosition(), Vector3(500, 400, 0));
}

} // namespace engine
