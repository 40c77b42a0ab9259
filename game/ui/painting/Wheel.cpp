#include "game/ui/painting/Festive.h"

#include "game/ui/painting/Motifs.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

Painting PaintWheel(int pieces, int best) {
    constexpr float radius = wheelRadius;
    constexpr int size = 2 * static_cast<int>(radius) + 8;
    Painting painting(size, size);
    const Vector2 middle{size / 2.0f, size / 2.0f};
    const Color colors[] = {Hex(0xD93A4C), Hex(0xFFF3DC), Hex(0x138F8A), Hex(0xFFE2A6)};
    const float angle = 360.0f / static_cast<float>(pieces);
    for (int i = 0; i < pieces; ++i) {
        const float at = angle * static_cast<float>(i);
        const Color color = i == best ? Hex(0xFFB422) : colors[i % 4];
        const Outline slice = Slice(middle, 0, radius, at - angle / 2, at + angle / 2);
        painting.Fill(slice, {.top = color, .light = 0.14f, .shade = 0.14f, .reach = 16});
        painting.Within(slice);
        if (i == best) { // rays
            for (float ray = -angle / 2; ray < angle / 2; ray += angle / 5) {
                painting.Fill(Slice(middle, 0, radius, at + ray, at + ray + angle / 10),
                              {.top = Hex(0xFFE08A).WithAlpha(0.75f)});
            }
        }
        painting.Fill(Slice(middle, radius - 70, radius, at - angle / 2, at + angle / 2),
                      {.top = Darker(color, 0.5f).WithAlpha(0.14f), .blur = 18});
        // A leaf pattern towards the hub
        const bool isPale = i % 2 == 1 && i != best;
        const Color ink = (isPale ? Hex(0xD98E16) : Hex(0xFFF3DC)).WithAlpha(isPale ? 0.55f : 0.4f);
        for (const float side : {-0.24f, 0.0f, 0.24f}) {
            painting.Fill(
                Oval(middle + At(at + side * angle, side == 0.0f ? 146.0f : 128.0f), {6.0f, 15.0f}, at + side * angle),
                {.top = ink});
        }
        painting.Within({});
        for (float dot = -angle / 2 + angle / 14; dot < angle / 2; dot += angle / 7) {
            painting.Fill(Oval(middle + At(at + dot, radius - 15), {3.6f, 3.6f}),
                          {.top = isPale ? Hex(0xD93A4C) : Hex(0xFFF3DC)});
        }
    }
    for (int i = 0; i < pieces; ++i) { // brass between them
        const float at = angle * (static_cast<float>(i) + 0.5f);
        const Outline line = Stroke({middle + At(at, 60), middle + At(at, radius)}, {6, 6});
        painting.Shadow(line, {1, -2}, 4, 0.35f);
        painting.Fill(line, {.top = Hex(0xFFE08A), .bottom = Hex(0xE0A02A)});
    }
    painting.Grain(0.05f, 3.0f);
    return painting;
}

Painting PaintWheelFrame() {
    constexpr int size = 920;
    Painting painting(size, size);
    const Vector2 middle{size / 2.0f, size / 2.0f};
    const Outline ring = Slice(middle, wheelRadius - 4, wheelRadius + 56, 0, 360);
    painting.Fill(Slice(middle, wheelRadius - 4, wheelRadius + 60, 0, 360),
                  {.top = Hex(0xF6C453), .bottom = Hex(0xB4700F), .light = 0.4f, .shade = 0.3f, .reach = 5});
    painting.Fill(Slice(middle, wheelRadius + 4, wheelRadius + 50, 0, 360),
                  {.top = Hex(0xA8243A), .bottom = Hex(0x6E1430), .light = 0.2f, .shade = 0.4f, .reach = 9});
    painting.Fill(Slice(middle, wheelRadius - 4, wheelRadius + 2, 0, 360),
                  {.top = Hex(0xFFDD7A), .bottom = Hex(0xC98A12)});
    for (int i = 0; i < 48; ++i) { // beads between the lamps
        if (i % 3 != 0) {
            painting.Fill(Oval(middle + At(7.5f * static_cast<float>(i), wheelRadius + 27), {4.5f, 4.5f}),
                          {.top = Hex(0xFFD772), .bottom = Hex(0xD08A10)});
        } else {
            painting.Fill(Oval(middle + At(7.5f * static_cast<float>(i), wheelRadius + 27), {17, 17}),
                          {.top = Hex(0x5A1028), .bottom = Hex(0x8C2038)});
        }
    }
    // What lies inside is in its shade
    painting.Within(Oval(middle, {wheelRadius, wheelRadius}));
    painting.Fill(Slice(middle + Vector2{6, -14}, wheelRadius - 6, wheelRadius + 40, 0, 360),
                  {.top = Hex(0x2A1020).WithAlpha(0.5f), .blur = 14});
    painting.Within({});
    return painting;
}

Painting PaintWheelStand() {
    constexpr int width = 900;
    constexpr int height = 640;
    Painting painting(width, height);
    const Color wood = Hex(0x9A5A2C);
    painting.Fill(Oval({450, 40}, {420, 32}), {.top = Hex(0x2A1836).WithAlpha(0.55f), .blur = 16});
    for (const float side : {-1.0f, 1.0f}) {
        const Outline leg = {
            {450 + side * 40, 620}, {450 + side * 92, 620}, {450 + side * 372, 44}, {450 + side * 306, 44}};
        PaintWood(painting, leg, wood, true);
        painting.Within(leg);
        for (float y = 90; y < 600; y += 110) { // painted bands
            painting.Fill(Box({0, y}, {width, y + 34}),
                          {.top = Hex(0xD93A4C).WithAlpha(0.9f), .bottom = Hex(0xB82A40).WithAlpha(0.9f)});
            painting.Fill(Box({0, y + 34}, {width, y + 42}), {.top = Hex(0xFFC93C)});
            painting.Fill(Box({0, y - 8}, {width, y}), {.top = Hex(0xFFC93C)});
        }
        painting.Within({});
    }
    PaintWood(painting, Box({150, 92}, {750, 136}, 8), Hex(0xB06A34), false);
    return painting;
}

Painting PaintPointer() {
    Painting painting(132, 168);
    const Outline drop =
        Smooth({{66, 10}, {66, 10}, {94, 70}, {112, 112}, {98, 148}, {66, 160}, {34, 148}, {20, 112}, {38, 70}});
    painting.Shadow(drop, {4, -8}, 8, 0.45f);
    painting.Fill(drop, {.top = Hex(0xFFE08A), .bottom = Hex(0xD98E16), .light = 0.5f, .shade = 0.35f, .reach = 8});
    painting.Fill(Moved(drop, {66 - 66 * 0.72f, 30}, 0.72f),
                  {.top = Hex(0xF04E58), .bottom = Hex(0xB8243C), .light = 0.3f, .shade = 0.4f, .reach = 9});
    painting.Fill(Oval({66, 118}, {15, 15}),
                  {.top = Hex(0xFFF6E0), .bottom = Hex(0xE8B84A), .light = 0.4f, .shade = 0.3f, .reach = 4});
    return painting;
}

} // namespace ui
