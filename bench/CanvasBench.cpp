// A screen of 200 widgets: 25 cards in a list, each with 4 pictures in a row, 2 texts and a button.

#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace canvas_bench {

// Builds a screen and times whole frames of the world while nothing changes, while a finger moves,
// with closed screens behind it, and while a card changes its height. The frame of an empty world
// is there to compare with. BuildScreen clears the world, sets the window size and steps once, so
// the first layout is over before the timing starts. The world is shared, so each benchmark clears
// it again at its end.
static SceneObject& AddWidget(SceneObject& parent, Vector2 size) {
    SceneObject& widget = parent.AddChild("Widget");
    widget.AddComponent<RectTransform>().Place({0, 1}, {}, size);
    widget.AddComponent<Graphic>();
    return widget;
}

// A card counts as eight widgets: itself, four pictures, two texts and the button, so 25 cards
// make 200. What comes back is the list, not the canvas: through it callers reach the cards by
// index and the group that hides the screen.
static SceneObject& AddScreen() {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    SceneObject& list = canvas.AddChild("List");
    list.AddComponent<RectTransform>().Stretch();
    list.AddComponent<CanvasGroup>();
    list.AddComponent<LinearLayout>().spacing = 4;
    for (int i = 0; i < 25; ++i) {
        SceneObject& card = AddWidget(list, {800, 38});
        card.AddComponent<CanvasGroup>();
        LinearLayout& row = card.AddComponent<LinearLayout>();
        row.isVertical = false;
        for (int j = 0; j < 4; ++j) {
            AddWidget(card, {100, 38});
        }
        card.AddChild("City").AddComponent<Label>().SetText("Thiruvananthapuram " + std::to_string(i));
        card.AddChild("Pay").AddComponent<Label>().SetText("12,500");
        AddWidget(card, {100, 38}).AddComponent<Button>();
    }
    return list;
}

static SceneObject& BuildScreen() {
    World::Clear();
    Window::SetSize(1920, 1080);
    SceneObject& list = AddScreen();
    World::Step();
    return list;
}

static void EmptyFrame(benchmark::State& state) {
    World::Clear();
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}
BENCHMARK(EmptyFrame)->Name("a frame of an empty world");

static void CleanFrame(benchmark::State& state) {
    BuildScreen();
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}
BENCHMARK(CleanFrame)->Name("a frame with 200 widgets, nothing changes");

static void FrameWithMovingFinger(benchmark::State& state) {
    BuildScreen();
    // The touch has to begin before it can move; the step after it keeps the beginning out of the
    // timing.
    Input::InjectTouch(0, TouchPhase::Began, {400, 500});
    World::Step();
    float x = 400;
    for (auto _ : state) {
        // Changes between 400 and 500, so the finger is somewhere else in each frame.
        x = 900 - x;
        Input::InjectTouch(0, TouchPhase::Moved, {x, 500});
        World::Step();
    }
    World::Clear();
}
BENCHMARK(FrameWithMovingFinger)->Name("a frame with 200 widgets and a finger moving over them");

// Closed screens stay active and are only hidden.
static void FrameWithHiddenScreens(benchmark::State& state) {
    BuildScreen();
    for (int i = 0; i < 30; ++i) {
        // Has to follow BuildScreen, which clears the world. The group hides the list with
        // everything in it, 200 widgets for each screen.
        AddScreen().GetComponent<CanvasGroup>()->Show(false);
    }
    Input::InjectTouch(0, TouchPhase::Began, {400, 500});
    World::Step();
    float x = 400;
    for (auto _ : state) {
        // This is 800 + range - x: with 0 the finger rests at 400, with 100 it changes between 500
        // and 400.
        x = 400 + state.range(0) - x + 400;
        Input::InjectTouch(0, TouchPhase::Moved, {x, 500});
        World::Step();
    }
    World::Clear();
}
BENCHMARK(FrameWithHiddenScreens)->Name("the same and 30 hidden screens, finger resting or moving")->Arg(0)->Arg(100);

static void FrameWithResizedCard(benchmark::State& state) {
    // The children of the list are the cards, so child 0 is the first one, and those below it have
    // to move when it grows.
    RectTransform& card = *BuildScreen().GetChild(0).GetComponent<RectTransform>();
    float height = 38;
    for (auto _ : state) {
        // Changes between 42 and 38, so no frame finds the height of the last one.
        height = 80 - height;
        card.SetSize({800, height});
        World::Step();
    }
    World::Clear();
}
BENCHMARK(FrameWithResizedCard)->Name("a frame in which a card grows and all 200 are laid out again");

} // namespace canvas_bench
