// Screens that open and close, with 200 widgets on each.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "game/ui/Icons.h"
#include "game/ui/Theme.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/screens/ScreenTable.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

using namespace engine;
using namespace ui;

namespace screen_bench {

// Opens two screens of equal content in turn and times the slowest frame of each opening, with the
// next screen either still loaded or unloaded just before; a third benchmark times frames in which
// nothing changes. Prepare sets up a fresh world with both screens preloaded and has to come
// first, as it also yields the controller. MakeFrame is the common measure: it steps the world and
// paints each canvas into vertices.
constexpr ScreenName left{"Left"};
constexpr ScreenName right{"Right"};

// 25 rows with 8 widgets each: card, tile, icon, two texts, amount, button and its text.
static void Build(SceneObject& root) {
    const ScreenFrame frame = AddScreenFrame(root.AddComponent<CanvasScreen>(), "Jobs");
    SceneObject& rows = AddList(frame.content, "List").GetObject();
    for (int i = 0; i < 25; ++i) {
        const ListRow row = AddListRow(rows, Icon::Route, "Chennai – Madurai", "462 km · 38 passengers");
        AddText(row.end, "8,450", TextKind::Number);
        AddButton(row.end, "Take");
    }
}

// The order matters: the screens are registered before their controller is looked up by the same
// name, and the canvas has its holders before anything is loaded into them. The second of steps at
// the end gives both loads time to finish.
static CanvasScreenControllerSO& Prepare() {
    World::Clear();
    RegisterIcons();
    Window::SetSize(1920, 1080);
    RegisterScreens(
        {.name = "Bench", .defaultScreen = left, .popUp = right, .screens = {{left, &Build}, {right, &Build}}});
    CanvasScreenControllerSO& controller = *GetScreenController("Bench");
    controller.enableDebugLogs = false;
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    AddScreenHolders(canvas, "Bench");
    controller.PreloadScreenAsync(left);
    controller.PreloadScreenAsync(right);
    World::StepFor(1.0);
    return controller;
}

// What a frame costs, up to the vertices that are handed to the graphics card.
static double MakeFrame() {
    const auto begin = std::chrono::steady_clock::now();
    World::Step();
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        // Using the vertices keeps the compiler from dropping the painting, whose result nobody
        // else reads.
        benchmark::DoNotOptimize(CanvasRenderer::Paint(*canvas).mesh.vertices.data());
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// Takes the call that opens a screen and the 21 frames after it, and keeps the longest. The call
// is added to the first frame, since a player would wait for both together: 2 ms for the call and
// 3 ms for that frame count as 5, even if a later frame takes 4.
static void Open(benchmark::State& state, bool isUnloadedFirst) {
    CanvasScreenControllerSO& controller = Prepare();
    controller.UpdateScreen(left, ScreenParameter::OpenExclusive());
    World::StepFor(1.0);
    MakeFrame(); // draws letters and icons for the first time, which is measured elsewhere
    ScreenName next = right;
    double worstOfAll = 0.0; // seconds
    for (auto _ : state) {
        if (isUnloadedFirst) {
            // Unloading and its step come before the clock starts, so only loading and opening are
            // measured.
            controller.UnloadScreen(next);
            World::Step();
        }
        const auto begin = std::chrono::steady_clock::now();
        controller.UpdateScreen(next, ScreenParameter::OpenExclusive());
        double worst = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() + MakeFrame();
        for (int frame = 0; frame < 20; ++frame) {
            worst = std::max(worst, MakeFrame());
        }
        // The reported time is thus the mean of the worst frames, while worstOfAll keeps the
        // single slowest of the run.
        state.SetIterationTime(worst);
        worstOfAll = std::max(worstOfAll, worst);
        // Left was opened before the loop and next began as right, so each pass opens the screen
        // that isn't showing.
        next = next.text == left.text ? right : left;
    }
    // In seconds, unlike the benchmark's time, which is shown in microseconds.
    state.counters["worst"] = worstOfAll;
    World::Clear();
}

static void OpenLoaded(benchmark::State& state) { Open(state, false); }
// Manual time makes the library use what SetIterationTime was given instead of its own clock. The
// 200 passes open each screen 100 times.
BENCHMARK(OpenLoaded)
    ->Name("the worst frame while a loaded screen opens")
    ->UseManualTime()
    ->Iterations(200)
    ->Unit(benchmark::kMicrosecond);

static void OpenUnloaded(benchmark::State& state) { Open(state, true); }
BENCHMARK(OpenUnloaded)
    ->Name("the worst frame while a screen is loaded and opens")
    ->UseManualTime()
    ->Iterations(200)
    ->Unit(benchmark::kMicrosecond);

// The screen opens and settles for a second before the loop. MakeFrame's own result is ignored
// here, as the library's clock times the whole pass.
static void Idle(benchmark::State& state) {
    CanvasScreenControllerSO& controller = Prepare();
    controller.UpdateScreen(left);
    World::StepFor(1.0);
    for (auto _ : state) {
        MakeFrame();
    }
    World::Clear();
}
BENCHMARK(Idle)->Name("a frame of an open screen that nobody touches")->Unit(benchmark::kMicrosecond);

} // namespace screen_bench
