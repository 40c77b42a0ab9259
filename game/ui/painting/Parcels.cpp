#include "game/ui/painting/Festive.h"

#include "game/ui/painting/Motifs.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

namespace {

// 0 dots, 1 stripes, 2 flowers.
void PaintPattern(Painting& painting, const Outline& face, int pattern, Color ink) {
    painting.Within(face);
    for (int row = 0; row < 8; ++row) {
        for (int i = 0; i < 11; ++i) {
            const Vector2 place{14.0f + 24.0f * static_cast<float>(i) + (row % 2 == 0 ? 0.0f : 12.0f),
                                20.0f + 24.0f * static_cast<float>(row)};
            if (pattern == 0) {
                painting.Fill(Oval(place, {4.4f, 4.4f}), {.top = ink});
            } else if (pattern == 1 && row == 0) {
                painting.Fill(Box({place.x, 0}, {place.x + 8, 288}), {.top = ink});
            } else if (pattern == 2 && i % 2 == 0) {
                for (int petal = 0; petal < 5; ++petal) {
                    painting.Fill(Oval(place + At(72.0f * static_cast<float>(petal), 5.5f), {3.6f, 3.6f}),
                                  {.top = ink});
                }
            }
        }
    }
    painting.Within({});
}

void PaintOpenTop(Painting& painting, Color paper) {
    painting.Fill({{22, 150}, {176, 150}, {226, 168}, {76, 172}},
                  {.top = Darker(paper, 0.75f), .bottom = Darker(paper, 0.6f)});
    for (const Outline& flap : {Outline{{22, 150}, {76, 172}, {44, 196}, {-6, 172}},
                                Outline{{176, 150}, {226, 168}, {252, 190}, {206, 176}}}) {
        painting.Fill(
            flap,
            {.top = Lighter(paper, 0.3f), .bottom = Lighter(paper, 0.1f), .light = 0.2f, .shade = 0.25f, .reach = 6});
    }
}

void PaintBand(Painting& painting, const Outline& face, Color ribbon, float darker) {
    painting.Fill(face, {.top = Lighter(Darker(ribbon, darker), 0.16f),
                         .bottom = Darker(ribbon, darker + 0.1f),
                         .light = 0.3f,
                         .shade = 0.3f,
                         .reach = 4});
}

void PaintLid(Painting& painting, Color paper, Color ribbon) {
    const Outline lid = {{12, 142}, {184, 142}, {184, 188}, {12, 188}};
    const Outline lidSide = {{184, 142}, {236, 164}, {236, 206}, {184, 188}};
    const Outline top = {{12, 188}, {184, 188}, {236, 206}, {72, 210}};
    painting.Shadow(lid, {0, -7}, 7, 0.35f);
    painting.Fill(lid, {.top = Lighter(paper, 0.2f), .bottom = paper, .light = 0.3f, .shade = 0.2f, .reach = 7});
    painting.Fill(
        lidSide,
        {.top = Darker(paper, 0.14f), .bottom = Darker(paper, 0.3f), .light = 0.1f, .shade = 0.2f, .reach = 6});
    painting.Fill(
        top,
        {.top = Lighter(paper, 0.42f), .bottom = Lighter(paper, 0.28f), .light = 0.2f, .shade = 0.08f, .reach = 5});
    PaintBand(painting, {{84, 142}, {114, 142}, {114, 188}, {84, 188}}, ribbon, 0.0f);
    PaintBand(painting, {{202, 150}, {217, 156}, {217, 200}, {202, 194}}, ribbon, 0.26f);
    painting.Fill({{84, 188}, {114, 188}, {168, 208}, {142, 209}},
                  {.top = Lighter(ribbon, 0.3f), .bottom = Lighter(ribbon, 0.1f)});
    painting.Fill({{28, 194}, {202, 194}, {217, 200}, {46, 200}},
                  {.top = Lighter(ribbon, 0.3f), .bottom = Lighter(ribbon, 0.1f)});
}

void PaintBow(Painting& painting, Color ribbon) {
    const Vector2 knot{124, 206};
    for (const float turn : {-1.0f, 1.0f}) {
        painting.Fill(Stroke({knot, knot + Vector2{turn * 26, -16}, knot + Vector2{turn * 50, -22}}, {12, 18, 20}),
                      {.top = Darker(ribbon, 0.12f), .light = 0.3f, .shade = 0.3f, .reach = 4});
        const Outline loop = Smooth({knot, knot + Vector2{turn * 22, 38}, knot + Vector2{turn * 58, 58},
                                     knot + Vector2{turn * 74, 34}, knot + Vector2{turn * 50, 8}});
        painting.Shadow(loop, {2, -6}, 6, 0.3f);
        painting.Fill(loop,
                      {.top = Lighter(ribbon, 0.2f), .bottom = ribbon, .light = 0.35f, .shade = 0.35f, .reach = 9});
        painting.Fill(
            Smooth({knot + Vector2{turn * 12, 8}, knot + Vector2{turn * 32, 34}, knot + Vector2{turn * 55, 42},
                    knot + Vector2{turn * 58, 28}, knot + Vector2{turn * 38, 13}}),
            {.top = Darker(ribbon, 0.36f), .bottom = Darker(ribbon, 0.22f)});
    }
    painting.Fill(
        Oval(knot + Vector2{0, 6}, {17, 15}),
        {.top = Lighter(ribbon, 0.3f), .bottom = Darker(ribbon, 0.06f), .light = 0.4f, .shade = 0.4f, .reach = 6});
}

} // namespace

Painting PaintParcel(const ParcelLook& look, bool isOpen) {
    Painting painting(256, 288);
    const Color paper = Hex(look.paper);
    const Color ribbon = Hex(look.ribbon);
    painting.Fill(Oval({132, 24}, {112, 15}), {.top = Hex(0x2A1836).WithAlpha(0.5f), .blur = 9});
    const Outline front = {{22, 22}, {176, 16}, {176, 150}, {22, 150}};
    const Outline side = {{176, 16}, {226, 42}, {226, 168}, {176, 150}};
    painting.Fill(
        front,
        {.top = Lighter(paper, 0.06f), .bottom = Darker(paper, 0.1f), .light = 0.2f, .shade = 0.2f, .reach = 10});
    PaintPattern(painting, front, look.pattern, Lighter(paper, 0.45f).WithAlpha(0.75f));
    painting.Fill(
        side, {.top = Darker(paper, 0.24f), .bottom = Darker(paper, 0.36f), .light = 0.1f, .shade = 0.2f, .reach = 8});
    if (isOpen) {
        PaintOpenTop(painting, paper);
        return painting;
    }
    PaintBand(painting, {{84, 20}, {114, 19}, {114, 150}, {84, 150}}, ribbon, 0.0f);
    PaintBand(painting, {{194, 25}, {209, 33}, {209, 160}, {194, 155}}, ribbon, 0.26f);
    PaintLid(painting, paper, ribbon);
    PaintBow(painting, ribbon);
    return painting;
}

Painting PaintTable(int width, int height) {
    Painting painting(width, height);
    const auto w = static_cast<float>(width);
    const auto h = static_cast<float>(height);
    PaintWood(painting, {{20, h - 44}, {w - 20, h - 44}, {w - 46, h - 4}, {46, h - 4}}, Hex(0xC98A50), false);
    const Outline front = Box({8, 10}, {w - 8, h - 40}, 12);
    painting.Fill(front, {.top = Hex(0x159A94), .bottom = Hex(0x0C5A62), .light = 0.25f, .shade = 0.3f, .reach = 12});
    painting.Fill(Box({22, 22}, {w - 22, h - 54}, 9), {.top = Hex(0xFFD04A), .bottom = Hex(0xE8921A)});
    painting.Fill(Box({27, 27}, {w - 27, h - 59}, 7),
                  {.top = Hex(0x12807E), .bottom = Hex(0x0D6068), .shade = 0.22f, .reach = 10});
    painting.Within(Box({27, 27}, {w - 27, h - 59}, 7));
    PaintLotuses(painting, w);
    painting.Within({});
    painting.Shadow(Box({20, h - 48}, {w - 20, h - 40}), {0, -6}, 6, 0.4f);
    PaintWood(painting, Box({4, h - 52}, {w - 4, h - 34}, 6), Hex(0xB06A34), false);
    painting.Grain(0.05f, 3.0f);
    return painting;
}

Painting PaintRays(int size) {
    Painting painting(size, size);
    const float radius = static_cast<float>(size) / 2.0f;
    const Vector2 middle{radius, radius};
    for (int i = 0; i < 14; ++i) {
        const float at = 360.0f / 14.0f * static_cast<float>(i);
        painting.Fill(Slice(middle, 0, radius * 1.1f, at - 6.5f, at + 6.5f), {.top = Hex(0xFFE7A0).WithAlpha(0.62f)});
    }
    painting.Fill(Oval(middle, {radius * 0.5f, radius * 0.5f}),
                  {.top = Hex(0xFFEFC0).WithAlpha(0.5f), .blur = radius * 0.2f});
    painting.Fade(middle, radius);
    return painting;
}

} // namespace ui
