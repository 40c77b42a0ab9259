// The interface as a player uses it: fingers on the glass, in the scene that has every part of it.

#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/Controls.h"
#include "game/ui/MoreShade.h"
#include "game/ui/Theme.h"
#include "game/ui/buttons/CanvasScreenIdButton.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "tests/game/ui/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Plays the "gallery" scene through injected touches and checks what comes of them: label texts,
// control states, world corners and the painted mesh. Each test gets a scene loaded afresh at 1280
// x 720, and the destructor clears the world behind it. Controls are looked up by object name, by
// type or by their text, and touched at the middle of their corners. Input is only injected, so
// the world has to be stepped before a result is read, and longer where something moves.
class Gallery : public testing::Test {
protected:
    Gallery() {
        Window::SetSize(1280, 720);
        Scenes::Load("gallery");
        World::Step();
        World::Step();
    }

    ~Gallery() override { World::Clear(); }

    // Corners 0 and 2 lie opposite each other, so their average is the centre: (100, 200) and
    // (300, 260) give (200, 230). The result is used as a finger position as it is, so world
    // corners and touches have to share one coordinate system.
    static Vector2 GetMiddle(const Component& control) {
        const auto corners = control.GetComponent<RectTransform>()->GetWorldCorners();
        return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }

    // The position is read once, before the steps, so a control that is still moving has to be
    // given time first. Two steps are enough for plain reactions; tests that wait for movement add
    // StepFor.
    static void Tap(const Component& control) {
        Input::InjectTap(GetMiddle(control));
        World::Step();
        World::Step();
    }

    // The name has to belong to an object that carries the Button itself, as the result is
    // dereferenced at once.
    static Button& FindButton(std::string_view name) { return *Scenes::FindObject(name)->GetComponent<Button>(); }

    static std::string GetAllTexts() {
        std::string texts;
        // The line break after each text keeps a searched phrase from matching across the end of
        // one label and the start of the next.
        for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
            texts += label->GetLayout().plainText + "\n";
        }
        return texts;
    }
};

} // namespace

TEST_F(Gallery, ReactsToTaps) {
    // Pins the starting count, so that the 27 below can only come from the tap.
    EXPECT_THAT(GetAllTexts(), testing::HasSubstr("26 of 40 seats sold"));
    Tap(FindButton("Sell a seat"));
    EXPECT_THAT(GetAllTexts(), testing::HasSubstr("27 of 40 seats sold"));

    // One tap has to leave it off, which takes a toggle that starts on.
    Toggle& vibration = *Scenes::FindFirst<Toggle>();
    Tap(vibration);
    EXPECT_FALSE(vibration.IsOn());

    Dropdown& language = *Scenes::FindFirst<Dropdown>();
    Tap(language);
    // The entries of the open list are labels too, so the language is found by its text and tapped
    // there. The loop ends with that tap, because the tap steps the world and closes the list
    // whose labels are being walked through.
    for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
        if (label->GetText() == "தமிழ்") {
            Tap(*label);
            break;
        }
    }
    EXPECT_EQ(language.GetValue(), 2);
    EXPECT_FALSE(language.IsOpen());
}

// A held button sinks with what stands on it, and comes back.
TEST_F(Gallery, ButtonsSinkUnderAFinger) {
    Button& button = FindButton("Sell a seat");
    const Label& text = *button.GetComponentInChildren<Label>();
    const Vector2 before = GetMiddle(text);
    // No Ended phase follows yet, so the finger stays down through the next 0.3 seconds.
    Input::InjectTouch(0, TouchPhase::Began, GetMiddle(button));
    World::StepFor(0.3);
    // Y grows upwards, so sinking makes it smaller: a text at 400 has to be below 397. The text is
    // measured and not the button, which shows that the contents move along.
    EXPECT_LT(GetMiddle(text).y, before.y - 3.0f);
    Input::InjectTouch(0, TouchPhase::Ended, GetMiddle(button));
    World::StepFor(0.3);
    EXPECT_NEAR(GetMiddle(text).y, before.y, 0.01f);
}

// On every page nothing stands over the edge of the screen or of the window it is in, in any shape of screen.
TEST_F(Gallery, FitsEveryScreen) {
    // Expects the page to be open already; its name only labels the failures.
    const auto check = [](std::string_view page) {
        // These are 16:9, 20:9 and 4:3. Each size gets half a second to settle before the corners
        // are read.
        for (const Vector2 size : {Vector2{1280, 720}, Vector2{2400, 1080}, Vector2{1024, 768}}) {
            Window::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
            World::StepFor(0.5);
            for (const Ref<Selectable>& control : Scenes::FindAll<Selectable>()) {
                if (control->GetComponentInParents<ScrollView>()) {
                    continue; // it can be scrolled to
                }
                const auto corners = control->GetComponent<RectTransform>()->GetWorldCorners();
                // There is no tolerance here: at a width of 1024, a right corner at 1024.5 fails.
                EXPECT_GE(corners[0].x, 0.0f) << page << ", " << control->Describe() << " at " << size.x;
                EXPECT_LE(corners[2].x, size.x) << page << ", " << control->Describe() << " at " << size.x;
            }
        }
    };
    // Each check ends at 1024 x 768, so every page after the first is opened at that size. The tap
    // still lands, since the button's corners are read anew each time.
    for (const char* page : {"Theme", "Showroom", "Figures", "Motions", "Offers", "Lists"}) {
        Tap(FindButton(page));
        check(page);
    }
    // This one is a scene of its own, so it is loaded instead of being opened with a button.
    Scenes::Load("rewards");
    check("Rewards");
    Window::SetSize(1280, 720);
}

// A list fades out only where there is more of it.
TEST_F(Gallery, ListsShowThatThereIsMore) {
    Tap(FindButton("Lists"));
    World::StepFor(0.5);
    const Ref<ui::MoreShade> shade = Scenes::FindFirst<ui::MoreShade>();
    ScrollView& view = *shade->GetComponent<ScrollView>();
    // Each entry holds the scroll position and the expected opacity of the upper and the lower
    // shade. Position 1 is the top, with more only below; 0 is the bottom, with more only above.
    // The first entry names the tuple type, which lets the others be bare braces.
    for (const auto& [place, above, below] : {std::tuple(1.0f, 0.0f, 1.0f), {0.5f, 1.0f, 1.0f}, {0.0f, 1.0f, 0.0f}}) {
        view.SetNormalizedPosition({0, place});
        World::Step();
        EXPECT_NEAR(shade->above->GetColor().a, above, 0.01f) << place;
        EXPECT_NEAR(shade->below->GetColor().a, below, 0.01f) << place;
    }
}

// Cards and rows are made by copying a sample: a copy has to look the same, down to the last field.
TEST_F(Gallery, CopiesLookLikeTheOriginal) {
    Canvas& original = *Scenes::FindFirst<Canvas>();
    Canvas& copy = *Instantiate(original.GetObject()).GetComponent<Canvas>();
    World::Step();
    // Copied and not referenced, so the comparison doesn't depend on what the second Paint does
    // with the first result.
    const std::vector<CanvasVertex> expected = CanvasRenderer::Paint(original).mesh.vertices;
    const std::vector<CanvasVertex>& found = CanvasRenderer::Paint(copy).mesh.vertices;
    // Has to stop the test on a mismatch, as the loop below indexes both lists by the size of one.
    ASSERT_EQ(found.size(), expected.size());
    for (std::size_t i = 0; i < found.size(); ++i) {
        ASSERT_NEAR(Distance(found[i].position, expected[i].position), 0.0f, 0.01f) << i;
        ASSERT_EQ(found[i].color, expected[i].color) << i;
    }
}

// Whole screens of boxes, texts and icons are one draw.
TEST_F(Gallery, IsDrawnAtOnce) {
    const Ref<Canvas> canvas = Scenes::FindFirst<Canvas>();
    EXPECT_EQ(CanvasRenderer::Paint(*canvas).mesh.batches.size(), 1u);
}

TEST_F(Gallery, LetsThePlayerChooseABus) {
    Tap(FindButton("Showroom"));
    World::StepFor(1.0);
    EXPECT_TRUE(player::Sees("Hornbill"));
    Tap(*player::Find("Kite"));
    World::StepFor(1.0);
    // Each card adds 0 or 1, so a sum of 1 also proves that choosing Kite left no other card
    // selected.
    int selected = 0;
    for (const Ref<ui::CardButton>& card : Scenes::FindObject("Carousel")->GetComponentsInChildren<ui::CardButton>()) {
        selected += card->IsSelected();
    }
    EXPECT_EQ(selected, 1);
    EXPECT_TRUE(FindButton("Buy").IsInteractable());

    // Moves on by the carousel's own button this time, to show that Buy follows the selection
    // however it was changed.
    Tap(*Scenes::FindObject("Carousel")->GetComponent<ui::CardButtonsSelector>()->_nextButton);
    World::StepFor(1.0);
    EXPECT_FALSE(FindButton("Buy").IsInteractable()); // the next one is locked
}

// The yard comes with its page and goes with it.
TEST_F(Gallery, PinsStandOverTheYard) {
    Tap(FindButton("Yard"));
    World::StepFor(0.1);
    // Stops the test if the yard hasn't come, because the post is dereferenced below.
    ASSERT_TRUE(Scenes::FindObject("Fuel post"));
    Tap(FindButton("Fuel"));
    const auto post = Scenes::FindObject("Fuel post")->GetComponentInChildren<ui::CanvasScreenIdButtonHighlighter>();
    EXPECT_TRUE(post->IsSelected());
    Tap(FindButton("Theme"));
    World::StepFor(0.1);
    EXPECT_FALSE(Scenes::FindObject("Fuel post"));
    // Shows that only the yard went: a scene emptied altogether would pass the check above but not
    // this one.
    EXPECT_TRUE(Scenes::FindObject("Backdrop"));
}
