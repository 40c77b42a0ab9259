// What honours a success: a medal with its ribbon.

#include "game/ui/painting/Festive.h"
#include "game/ui/painting/Motifs.h"

#include <cmath>

using namespace engine;
using namespace ui::motifs;

namespace ui {

Painting PaintMedal() {
    constexpr int size = 460;
    Painting painting(size, size);
    const Vector2 middle{size / 2.0f, size / 2.0f};
    Outline petals;
    for (int i = 0; i < 180; ++i) {
        const float angle = 2.0f * static_cast<float>(i);
        petals.push_back(middle + At(angle, 196.0f + At(16 * angle, 13.0f).y));
    }
    painting.Shadow(petals, {0, -12}, 14, 0.45f);
    painting.Fill(petals, {.top = Hex(0xFFE08A), .bottom = Hex(0xD08012), .light = 0.45f, .shade = 0.35f, .reach = 9});
    for (int i = 0; i < 16; ++i) {
        painting.Fill(Oval(middle + At(22.5f * static_cast<float>(i), 186), {6, 6}),
                      {.top = Hex(0xFFF6D8), .bottom = Hex(0xE8A82E)});
    }
    painting.Fill(Oval(middle, {170, 170}), {.top = Hex(0xB4700F), .bottom = Hex(0xFFE9A0)});
    painting.Fill(Oval(middle, {163, 163}),
                  {.top = Hex(0xF4606A), .bottom = Hex(0xB8243C), .light = 0.25f, .shade = 0.35f, .reach = 14});
    for (int i = 0; i < 24; ++i) {
        painting.Fill(Oval(middle + At(15.0f * static_cast<float>(i), 143), {4, 9}, 15.0f * static_cast<float>(i)),
                      {.top = Hex(0xFFD772)});
    }
    painting.Fill(Oval(middle, {124, 124}), {.top = Hex(0xFFE9A0), .bottom = Hex(0xC98A12)});
    painting.Fill(Oval(middle, {116, 116}),
                  {.top = Hex(0x3B4A86), .bottom = Hex(0x1A2242), .light = 0.12f, .shade = 0.3f, .reach = 16});
    painting.Within(Oval(middle, {116, 116}));
    painting.Fill(Oval(middle + Vector2{-20, 96}, {120, 70}, -14),
                  {.top = Color::White().WithAlpha(0.2f), .bottom = Color::White().WithAlpha(0.02f)});
    painting.Within({});
    return painting;
}

Painting PaintRibbon() {
    Painting painting(760, 190);
    const Color silk = Hex(0xE8384F);
    for (const float side : {-1.0f, 1.0f}) {
        const auto at = [side](float x, float y) { return Vector2{380 + side * x, y}; };
        const Outline tail = {at(250, 34), at(376, 20), at(338, 70), at(374, 122), at(250, 128)};
        painting.Shadow(tail, {0, -6}, 7, 0.35f);
        painting.Fill(
            tail,
            {.top = Darker(silk, 0.14f), .bottom = Darker(silk, 0.3f), .light = 0.14f, .shade = 0.25f, .reach = 9});
        painting.Fill({at(250, 34), at(300, 34), at(250, 62)}, {.top = Darker(silk, 0.62f)});
    }
    const Outline front = Smooth({{76, 62},
                                  {76, 62},
                                  {230, 44},
                                  {380, 38},
                                  {530, 44},
                                  {684, 62},
                                  {684, 62},
                                  {684, 164},
                                  {684, 164},
                                  {530, 146},
                                  {380, 140},
                                  {230, 146},
                                  {76, 164},
                                  {76, 164}});
    painting.Shadow(front, {0, -9}, 9, 0.4f);
    painting.Fill(
        front,
        {.top = Lighter(silk, 0.1f), .bottom = Darker(silk, 0.08f), .light = 0.26f, .shade = 0.26f, .reach = 12});
    painting.Within(front);
    for (const float y : {52.0f, 130.0f}) {
        painting.Fill(Stroke({{70, y + 22}, {230, y + 4}, {380, y - 2}, {530, y + 4}, {690, y + 22}}, {4.5f, 4.5f}),
                      {.top = Hex(0xFFD35A)});
    }
    painting.Within({});
    return painting;
}

} // namespace ui
