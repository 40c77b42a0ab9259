// A panel that is written down anew in each frame.

#include "engine/ui/Button.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/ImmediateGui.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

class ImmediateGuiTest : public Screen {
protected:
    // Nobody adds a Canvas here: it comes with the ImmediateGui. Its order of 1 puts the panel
    // before the canvas of the Screen.
    ImmediateGuiTest() {
        SceneObject& object = SceneObject::Create("Panel");
        gui = &object.AddComponent<ImmediateGui>();
        object.GetComponent<Canvas>()->order = 1;
        gui->SetScale(2); // pixels a unit
    }

    ImmediateGui* gui = nullptr;
};

TEST_F(ImmediateGuiTest, AnswersTapsWhereItShowsSomethingAndLeavesTheOthersAlone) {
    int behind = 0, pressed = 0;
    AddPatch(*canvas, "Behind", {960, 540}, {1920, 1080}).AddComponent<Button>().OnClicked.Add([&] { ++behind; });
    // The function runs anew whenever the panel is drawn, and Button() answers within that run
    // whether it was tapped.
    gui->OnDraw.Add([&](ImmediateGui& drawn) {
        drawn.Fill({100, 50, 200, 100}, Color::Black());
        pressed += drawn.Button({120, 60, 40, 20}) ? 1 : 0;
    });
    // The panel must have been drawn once before there is something to tap.
    World::Step();
    // The panel counts y downwards from the top in units, a tap counts upwards in pixels: 121, 61
    // becomes 242, 958. The button spans 120 to 160 across, the panel 100 to 300.
    Tap({2 * 121, 1080 - 2 * 61});
    EXPECT_EQ(pressed, 1);
    Tap({2 * 161, 1080 - 2 * 61});
    EXPECT_EQ(pressed, 1) << "on the panel, beside the button";
    EXPECT_EQ(behind, 0);
    Tap({2 * 301, 1080 - 2 * 61});
    EXPECT_EQ(behind, 1);
    gui->SetEnabled(false);
    Tap({2 * 121, 1080 - 2 * 61});
    EXPECT_EQ(behind, 2);
}

TEST_F(ImmediateGuiTest, ScrollsItsRowsAndHearsOnlyThoseThatShow) {
    float scroll = 0;
    std::vector<int> pressed;
    gui->OnDraw.Add([&](ImmediateGui& drawn) {
        drawn.Fill({0, 0, 200, 200}, Color::Black());
        drawn.BeginScroll({0, 100, 200, 100}, 1000, scroll);
        for (int i = 0; i < 20; ++i) {
            // Rows are placed in the scrolled content, not on the panel: row 1 starts at 50 and
            // shows at 100 + 50 - scroll = 150.
            const GuiRect row{0, 50.0f * static_cast<float>(i), 200, 50};
            drawn.Text(row, "Row " + std::to_string(i), {});
            if (drawn.Button(row)) {
                pressed.push_back(i);
            }
        }
        drawn.EndScroll();
    });
    World::Step();
    EXPECT_TRUE(gui->Find("Row 1"));
    EXPECT_FALSE(gui->Find("Row 2")) << "below the view";
    const auto tapAt = [](float y) { Tap({100, 1080 - 2 * y}); };
    tapAt(160);
    tapAt(210); // of row 2, if it went on there
    EXPECT_EQ(pressed, (std::vector{1}));

    // The finger goes up by 200 pixels, which is 100 units. After that, 160 on the panel is 60 +
    // 100 = 160 in the content, and so in row 3 (150 to 200).
    Touch(0, TouchPhase::Began, {100, 1080 - 2 * 150});
    Touch(0, TouchPhase::Moved, {100, 1080 - 2 * 50});
    Touch(0, TouchPhase::Ended, {100, 1080 - 2 * 50});
    EXPECT_EQ(scroll, 100);
    tapAt(160);
    EXPECT_EQ(pressed, (std::vector{1, 3})) << "a drag presses nothing";

    Input::InjectMouseMove({100, 1080 - 2 * 150});
    // Far more than there is to scroll; it stops at 1000 of content less 100 of view.
    Input::InjectWheel(-100);
    World::Step();
    World::Step();
    EXPECT_EQ(scroll, 900) << "the end";
}

TEST_F(ImmediateGuiTest, PaintsItselfOnlyWhenItLooksDifferent) {
    std::string text = "60 FPS";
    gui->OnDraw.Add([&](ImmediateGui& drawn) {
        drawn.Fill({0, 0, 100, 30}, Color::Black());
        drawn.Text({0, 0, 100, 30}, text, {.horizontal = HorizontalAlignment::Right});
        drawn.Text({0, 30, 40, 30}, "Far too long for this", {});
    });
    const auto paint = [&] {
        World::Step();
        World::Step();
        return CanvasRenderer::Paint(*gui->GetComponent<Canvas>()).number;
    };
    const std::uint64_t first = paint();
    EXPECT_EQ(paint(), first);
    // The drawing function holds a reference to this string, so the next frame shows the new text.
    text = "59 FPS";
    EXPECT_NE(paint(), first);
    // Aligned to the right, the text must end at the right edge of its box, 0 + 100.
    EXPECT_NEAR(gui->Find("59 FPS")->GetRight(), 100, 0.01f);
    EXPECT_LE(gui->Find("Far")->width, 40.01f) << "ends in dots";
}

} // namespace engine
