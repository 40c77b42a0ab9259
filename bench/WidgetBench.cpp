// A menu of 200 widgets of the game that nobody touches, each with all that the theme puts into it.

#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "game/ui/Icons.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace widget_bench {

// Forty rows with a card, a button, a bar, pips and a colour bar.
static Canvas& BuildMenu() {
    [[maybe_unused]] static const bool isRegistered = [] {
        ui::RegisterIcons();
        return true;
    }();
    World::Clear();
    Window::SetSize(1920, 1080);
    SceneObject& screen = SceneObject::Create("Menu");
    Canvas& canvas = screen.AddComponent<Canvas>();
    GridLayout& grid = screen.AddChild("Grid").AddComponent<GridLayout>();
    grid.GetComponent<RectTransform>()->Stretch();
    grid.cellSize = {360, 100};
    for (int i = 0; i < 40; ++i) {
        SceneObject& cell = ui::AddRow(grid.GetObject(), 4.0f).GetObject();
        ui::AddText(ui::GetCardContent(ui::AddCardButton(cell, {60, 80})), "Bus");
        ui::AddButton(cell, "Buy");
        ui::AddAnimatedBar(cell).UpdateFillAmount(0.5f, 0.1f);
        ui::AddLevelPips(cell, 10.0f).Initialize(5, 2);
        ui::AddConditionBar(cell).UpdateNormalizedUpgradeLevel(0.5f);
    }
    World::StepFor(1.5); // until the bars have arrived
    return canvas;
}

static void IdleMenu(benchmark::State& state) {
    BuildMenu();
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}
BENCHMARK(IdleMenu)->Name("a frame with 200 idle widgets of the theme")->Unit(benchmark::kMicrosecond);

static void PaintedMenu(benchmark::State& state) {
    const Canvas& canvas = BuildMenu();
    for (auto _ : state) {
        World::Step();
        benchmark::DoNotOptimize(CanvasRenderer::Paint(canvas).mesh.vertices.data());
    }
    World::Clear();
}
BENCHMARK(PaintedMenu)->Name("the same, and what is drawn of it")->Unit(benchmark::kMicrosecond);

} // namespace widget_bench
