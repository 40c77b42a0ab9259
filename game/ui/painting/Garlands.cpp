#include "game/ui/painting/Festive.h"

#include "game/ui/painting/Motifs.h"
#include "game/ui/painting/PaintedImage.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

static void PaintMarigold(Painting& painting, Vector2 middle, float radius, Color color) {
    painting.Shadow(Oval(middle, {radius, radius}), {radius * 0.1f, -radius * 0.3f}, radius * 0.35f, 0.3f);
    for (int ring = 0; ring < 3; ++ring) {
        const float size = radius * (1.0f - 0.3f * static_cast<float>(ring));
        const int petals = 11 - 2 * ring;
        const Color tone =
            Mix(Mix(color, Hex(0xC2300A), 0.3f), Mix(color, Hex(0xFFE060), 0.4f), 0.5f * static_cast<float>(ring));
        for (int i = 0; i < petals; ++i) {
            const float angle =
                360.0f * static_cast<float>(i) / static_cast<float>(petals) + 17.0f * static_cast<float>(ring);
            painting.Fill(Oval(middle + At(angle, size * 0.68f), {size * 0.34f, size * 0.36f}, angle),
                          {.top = tone,
                           .bottom = Mix(tone, Hex(0xC2300A), 0.2f),
                           .light = 0.14f,
                           .shade = 0.2f,
                           .reach = size * 0.12f});
        }
    }
    painting.Fill(Oval(middle, {radius * 0.2f, radius * 0.2f}),
                  {.top = Lighter(color, 0.35f), .bottom = color, .shade = 0.3f, .reach = 2});
}

static void PaintMangoLeaf(Painting& painting, Vector2 stem, float length, float degrees) {
    const Outline leaf =
        Smooth({stem, stem + Vector2{length * 0.16f, -length * 0.35f}, stem + Vector2{length * 0.1f, -length * 0.75f},
                stem + Vector2{0, -length}, stem + Vector2{0, -length}, stem + Vector2{-length * 0.1f, -length * 0.75f},
                stem + Vector2{-length * 0.16f, -length * 0.35f}});
    painting.Shadow(Turned(leaf, stem, degrees), {3, -6}, 6, 0.25f);
    painting.Fill(
        Turned(leaf, stem, degrees),
        {.top = Hex(0x2C8F4A), .bottom = Hex(0x5CB85A), .light = 0.25f, .shade = 0.3f, .reach = length * 0.08f});
    painting.Fill(Turned(Stroke({stem, stem + Vector2{0, -length * 0.9f}}, {2.5f, 1.0f}), stem, degrees),
                  {.top = Hex(0xA8DE8C).WithAlpha(0.7f)});
}

Painting PaintGarland(int width) {
    constexpr int height = 210;
    Painting painting(width, height);
    const int swags = std::max(1, width / 330);
    const float length = static_cast<float>(width) / static_cast<float>(swags);
    const Color colors[] = {Hex(0xFF9A1F), Hex(0xFFC62E), Hex(0xF2701C)};
    for (int i = 0; i <= swags; ++i) {
        const Vector2 nail{static_cast<float>(i) * length, height - 4.0f};
        for (const float turn : {-24.0f, 24.0f, 0.0f}) {
            PaintMangoLeaf(painting, nail, 96.0f, turn);
        }
    }
    int flower = 0;
    for (int i = 0; i < swags; ++i) {
        const float start = static_cast<float>(i) * length;
        constexpr int flowers = 13;
        for (int f = 0; f <= flowers; ++f) {
            const float t = static_cast<float>(f) / flowers;
            const float sag = 4.0f * t * (1.0f - t) * 96.0f;
            PaintMarigold(painting, {start + t * length, height - 18.0f - sag}, 17.0f, colors[flower++ % 3]);
        }
    }
    for (int i = 0; i <= swags; ++i) { // tassels
        for (int f = 0; f < 5; ++f) {
            PaintMarigold(painting, {static_cast<float>(i) * length, height - 20.0f - 27.0f * static_cast<float>(f)},
                          f == 4 ? 21.0f : 16.0f, colors[(f + i % swags) % 3]);
        }
    }
    return painting;
}

Painting PaintPetal(bool isRed) {
    Painting painting(48, 48);
    const Color color = isRed ? Hex(0xE8384F) : Hex(0xFFA51F);
    painting.Fill(Smooth({{24, 4}, {40, 22}, {34, 42}, {24, 38}, {14, 42}, {8, 22}}),
                  {.top = Lighter(color, 0.25f), .bottom = color, .light = 0.3f, .shade = 0.3f, .reach = 6});
    return painting;
}

void AddGarland(SceneObject& root) {
    constexpr float width = 1320.0f;
    SceneObject& garland = root.AddChild("Garland");
    garland.AddComponent<RectTransform>().Place({0.5f, 1}, {0, 12}, {2 * width, 210});
    for (const float side : {-1.0f, 1.0f}) {
        AddPainted(garland, "Marigolds", [] { return PaintGarland(static_cast<int>(width)); }, {width, 210})
            .GetComponent<RectTransform>()
            ->Place({0.5f, 1}, {side * width / 2, 0}, {width, 210});
    }
}

} // namespace ui
