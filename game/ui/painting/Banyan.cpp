// A banyan tree in the evening, and the lanterns that hang from it and from the shop's awning.

#include "engine/core/Random.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/painting/Motifs.h"

#include <cmath>

using namespace engine;
using namespace ui::motifs;

namespace ui {

// Works from back to front: shadow on the ground, distant foliage, air roots, trunk with its
// grain, then the near foliage, which hides the ends of the branches. The tree comes out the same
// on each call, as its random numbers start from the fixed 11; an extra draw anywhere changes
// whatever is drawn after it.
Painting PaintBanyan() {
    constexpr int width = 1240;
    constexpr int height = 900;
    Painting painting(width, height);
    Random random(11);
    const Color bark = Hex(0x5A3A3E);
    const Color evening = Hex(0xFF9E5C);
    painting.Fill(Oval({620, 46}, {480, 16}), {.top = Hex(0x14102C).WithAlpha(0.6f), .blur = 13});
    const auto leaves = [&](Vector2 middle, Vector2 radii, int count, bool isBehind) {
        // A dark, blurred mass under the leaves, so that gaps between them do not show the
        // background.
        painting.Fill(Oval(middle, radii * 0.86f), {.top = isBehind ? Hex(0x1F4646) : Hex(0x24564A),
                                                    .bottom = isBehind ? Hex(0x1A3340) : Hex(0x1C3E40),
                                                    .blur = 12});
        for (int i = 0; i < count; ++i) {
            const float angle = random.Range(0.0f, 360.0f);
            // The root spreads the leaves evenly over the oval. Without it they would crowd in the
            // middle; with it about a quarter of them fall within half the radius, which is a
            // quarter of the area.
            const float out = std::sqrt(random.Range(0.0f, 1.0f));
            const Vector2 place = middle + Vector2{At(angle, out).x * radii.x, At(angle, out).y * radii.y};
            // Lit from the low sun at the right, and from above
            const float lit =
                Clamp01(0.42f + 0.42f * (place.x - middle.x) / radii.x * 0.55f + 0.5f * (place.y - middle.y) / radii.y);
            // lit is 0.42 in the middle of a clump, about 0.65 at its right edge and 0.92 at its
            // top; at the very bottom it would fall below 0 and is clamped.
            Color color = Mix(Hex(0x1E4A44), Hex(0x5FA552), lit);
            // Squaring lit keeps the evening colour to the bright leaves: in front it makes up at
            // most 0.29 at a lit of 0.9, but 0.03 at 0.3.
            color = Mix(color, evening, lit * lit * (isBehind ? 0.12f : 0.36f) * random.Range(0.3f, 1.0f));
            if (isBehind) {
                color = Mix(color, Hex(0x2B3A5C), 0.35f);
            }
            const float size = random.Range(9.0f, 17.0f);
            painting.Fill(Oval(place, {size * 0.62f, size}, random.Range(-75.0f, 75.0f)),
                          {.top = Lighter(color, 0.1f), .bottom = Darker(color, 0.16f)});
        }
    };
    for (const Vector2 place :
         {Vector2{250, 640}, Vector2{470, 750}, Vector2{760, 760}, Vector2{1000, 650}, Vector2{620, 640}}) {
        leaves(place, {210, 120}, 260, true);
    }
    // Roots from the air; branches and trunk are one piece
    for (int i = 0; i < 26; ++i) {
        const float x = random.Range(210.0f, 1040.0f);
        const float top = random.Range(500.0f, 620.0f);
        painting.Fill(Stroke({{x, top},
                              {x + random.Range(-8.0f, 8.0f), top - 90},
                              {x + random.Range(-12.0f, 12.0f), top - random.Range(120.0f, 240.0f)}},
                             {5, 3.4f, 1.5f}),
                      {.top = Darker(bark, 0.1f), .bottom = Lighter(bark, 0.1f)});
    }
    const Outline tree = Smooth(
        {{380, 16},   {478, 46},   {540, 104}, {564, 210}, {552, 316}, {500, 414}, {402, 500}, {290, 552}, {130, 582},
         {130, 596},  {300, 588},  {424, 544}, {520, 470}, {554, 452}, {540, 540}, {428, 702}, {448, 712}, {572, 590},
         {618, 486},  {666, 590},  {798, 712}, {818, 702}, {706, 540}, {692, 452}, {726, 470}, {822, 544}, {946, 588},
         {1116, 596}, {1116, 582}, {956, 552}, {846, 500}, {746, 414}, {694, 316}, {682, 210}, {706, 104}, {768, 46},
         {866, 16},   {738, 26},   {676, 62},  {650, 16},  {584, 16},  {566, 58},  {500, 24}});
    painting.Shadow(tree, {4, -10}, 12, 0.3f);
    painting.Fill(
        tree, {.top = Lighter(bark, 0.1f), .bottom = Darker(bark, 0.3f), .light = 0.26f, .shade = 0.42f, .reach = 20});
    painting.Within(tree);
    for (int i = 0; i < 46; ++i) { // its grain runs up and out
        const float x = random.Range(520.0f, 726.0f);
        const float y = random.Range(30.0f, 380.0f);
        // Negative left of 620 and positive right of it, from -16 to about 17, so the strokes
        // spread outwards at the foot, where the trunk widens.
        const float lean = (x - 620.0f) * 0.16f;
        painting.Fill(
            Stroke({{x + lean, y}, {x, y + 45}, {x + lean * 0.4f, y + random.Range(70.0f, 130.0f)}}, {1, 5, 1}),
            {.top = (i % 3 == 0 ? evening.WithAlpha(0.2f) : Darker(bark, 0.7f).WithAlpha(0.34f)), .blur = 1.5f});
    }
    // Lifted before the near foliage, which reaches far beyond the trunk and would be cut to it.
    painting.Within({});
    for (const Vector2 place : {Vector2{180, 650}, Vector2{360, 730}, Vector2{560, 800}, Vector2{760, 790},
                                Vector2{930, 720}, Vector2{1080, 640}, Vector2{620, 700}}) {
        leaves(place, {150, 86}, 260, false);
    }
    return painting;
}

// Lit and unlit lanterns share size and outlines and differ in colours and glow, so one can
// replace the other in place.
Painting PaintLantern(bool isLit) {
    Painting painting(200, 280);
    const Color frame = isLit ? Hex(0xD98E16) : Hex(0x59607F);
    painting.Fill(Stroke({{100, 278}, {100, 226}}, {3.5f, 3.5f}), {.top = isLit ? Hex(0x8A5A1A) : Hex(0x4A4F6C)});
    const Outline body = Smooth({{58, 222},
                                 {142, 222},
                                 {142, 222},
                                 {184, 166},
                                 {184, 114},
                                 {142, 62},
                                 {142, 62},
                                 {58, 62},
                                 {58, 62},
                                 {16, 114},
                                 {16, 166},
                                 {58, 222}});
    // Painted under the body in the same shape; of the blur just the part beyond the edge stays
    // visible, as a halo.
    if (isLit) {
        painting.Fill(body, {.top = Hex(0xFFB422).WithAlpha(0.5f), .blur = 14});
    }
    painting.Fill(body, {.top = isLit ? Hex(0xFFCB58) : Hex(0x6A7296),
                         .bottom = isLit ? Hex(0xFF9430) : Hex(0x454C6E),
                         .light = isLit ? 0.3f : 0.14f,
                         .shade = isLit ? 0.26f : 0.3f,
                         .reach = 16});
    // Clipped to the body, because the blurred light would otherwise spill over its edge.
    if (isLit) {
        painting.Within(body);
        painting.Fill(Oval({100, 134}, {66, 66}), {.top = Hex(0xFFF6C8).WithAlpha(0.9f), .blur = 26});
        painting.Within({});
    }
    for (const Outline& rib :
         {Stroke({{58, 222}, {34, 142}, {58, 62}}, {3, 3}), Stroke({{142, 222}, {166, 142}, {142, 62}}, {3, 3})}) {
        painting.Fill(rib, {.top = frame.WithAlpha(0.65f)});
    }
    // The caps span 216 to 231 and 54 to 69, and so cover the ends of the ribs at 222 and 62 and
    // that of the cord at 226.
    for (const float y : {216.0f, 54.0f}) {
        painting.Fill(Box({48, y}, {152, y + 15}, 7),
                      {.top = Lighter(frame, 0.4f), .bottom = frame, .light = 0.4f, .shade = 0.3f, .reach = 4});
    }
    for (int i = 0; i < 5; ++i) { // tassels
        const float x = 60.0f + 20.0f * static_cast<float>(i);
        const Color color = isLit ? (i % 2 == 0 ? Hex(0xF04E58) : Hex(0xFFC93C)) : Hex(0x59607F);
        // The lower ends lie at 34, 26, 18, 26 and 34, which makes the middle tassel the longest.
        painting.Fill(Stroke({{x, 54}, {x, 18 + std::abs(static_cast<float>(i) - 2.0f) * 8}}, {8, 11}),
                      {.top = color, .bottom = Darker(color, 0.2f), .light = 0.3f, .shade = 0.2f, .reach = 3});
    }
    return painting;
}
} // namespace ui
