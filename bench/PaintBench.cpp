// What a screen of 200 widgets, half of them texts, costs before it is drawn.

#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Times CanvasRenderer::Paint alone, as the world is not stepped between the passes: with nothing
// changed, with the screen hidden, and with another opacity each time. BuildScreen steps the world
// once, so the layout is done before the first painting. The group sits on the canvas object
// itself and so covers all the cards.
Canvas& BuildScreen() {
    World::Clear();
    Window::SetSize(1920, 1080);
    SceneObject& screen = SceneObject::Create("Canvas");
    Canvas& canvas = screen.AddComponent<Canvas>();
    screen.AddComponent<CanvasGroup>();
    for (int i = 0; i < 100; ++i) {
        SceneObject& card = screen.AddChild("Card");
        // Ten columns and ten rows: card 37 is at 1330, 315. The last one ends at 1890, 1040, so
        // all fit into the window.
        card.AddComponent<RectTransform>().Place(
            {0, 0}, {static_cast<float>(i % 10) * 190, static_cast<float>(i / 10) * 105}, {180, 95});
        card.AddComponent<Image>().box = {.radius = 16.0f, .border = 2.0f, .shadowSize = 8.0f};
        SceneObject& text = card.AddChild("Text");
        text.AddComponent<RectTransform>().Stretch(10, 10, 10, 10);
        Label& label = text.AddComponent<Label>();
        label.SetColor(Color::Black());
        // Latin and Devanagari in one text, so that both scripts are in the cost.
        label.SetText("Bus " + std::to_string(i) + " अड्डा");
    }
    World::Step();
    return canvas;
}

void NothingChanged(benchmark::State& state) {
    const Canvas& canvas = BuildScreen();
    for (auto _ : state) {
        benchmark::DoNotOptimize(CanvasRenderer::Paint(canvas).number);
    }
    World::Clear();
}
BENCHMARK(NothingChanged)->Name("200 widgets painted, nothing changed");

void AllHidden(benchmark::State& state) {
    const Canvas& canvas = BuildScreen();
    canvas.GetComponent<CanvasGroup>()->Show(false);
    for (auto _ : state) {
        benchmark::DoNotOptimize(CanvasRenderer::Paint(canvas).number);
    }
    World::Clear();
}
BENCHMARK(AllHidden)->Name("200 widgets of a hidden screen");

void AllFade(benchmark::State& state) {
    const Canvas& canvas = BuildScreen();
    CanvasGroup& group = *canvas.GetComponent<CanvasGroup>();
    for (auto _ : state) {
        // From 1 it goes to 0.5 and back to 1: the opacity differs in each pass but never gets to
        // 0, where there would be nothing to paint.
        group.alpha = 1.5f - group.alpha;
        benchmark::DoNotOptimize(CanvasRenderer::Paint(canvas).number);
    }
    World::Clear();
}
BENCHMARK(AllFade)->Name("200 widgets painted while all fade");

} // namespace
