// The shapes of the horizon's land. Draws stand in variables of their own, as arguments have no order.

#include "game/sky/land/HorizonLandPlan.h"
#include "game/sky/land/LandNoise.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Clamp01;
using engine::Vector2;

// The stem reaches 0.15 of the height while the needles start at 0.1, so no gap shows between
// them. The number of tiers may be a fraction, which only cuts the lowest one short.
void HorizonLandPlan::Conifer(float x, float height) {
    Add(PrimType::Capsule, x, 0, x, 0.15f * height, 0.6f, 0.25f);
    const float width = Rand(0.17f, 0.24f) * height, tiers = Rand(5, 8), lean = Rand(-0.6f, 0.6f);
    Add(PrimType::Conifer, x, height, width, tiers, lean, 0);
}

void HorizonLandPlan::RainTree(float x, float trunk, float spread) {
    Add(PrimType::Capsule, x, 0, x, 0.55f * trunk, 0.9f, 0.24f);
    const int branches = NextInt(3, 5);
    for (int i = 0; i < branches; ++i) {
        // Spreads the branches evenly to both sides: three of them get -2/3, 0 and 2/3.
        const float side = (static_cast<float>(i) + 0.5f) / static_cast<float>(branches) * 2 - 1;
        Add(PrimType::Capsule, x, 0.55f * trunk, x + side * 0.6f * spread, trunk, 0.6f, 0.24f);
    }
    const int blobs = NextInt(5, 9);
    for (int i = 0; i < blobs; ++i) {
        const float f = Rand(0.2f, 0.8f), up = Rand(1, 3.5f), rx = Rand(4, 7), ry = Rand(2.2f, 3.6f);
        // Each blob keeps to its own slot across the spread, so the canopy has no large holes:
        // with five blobs, the third at f = 0.5 sits right above the trunk.
        const float middle = x - spread + 2 * spread * (f + static_cast<float>(i)) / static_cast<float>(blobs);
        const float q = std::fabs(middle - x) / spread;
        // Blobs sink by up to almost 3 pixels towards the rim, which gives the canopy its flat
        // arch. They come after the branches and so hide their ends.
        Add(PrimType::Ellipse, middle, trunk + up - 3 * q * q, rx, ry, 0, 0);
    }
}

void HorizonLandPlan::BroadTree(float x, float density) {
    // Two noises, coarse and fine, make neighbouring trees rise and fall together. Only the
    // crown's size is drawn.
    const float p = LandNoise::Noise(x / landWidth, 90, seed + 43), q = LandNoise::Noise(x / landWidth, 300, seed + 44);
    const float crown = (0.6f + 0.4f * density) * Rand(4, 9);
    // With density 1, both noises at 0.5 and a crown of 6, the stem is 18.5 - 1.8 = 16.7. In thin
    // woods the lower limit takes over and keeps the crown's middle above the ground.
    const float stem = std::max(density * (13 * p + 9 + 6 * q) - 0.3f * crown, 0.5f * crown + 2);
    // Fills the space from the ground to the crown's middle, so that a dense wood looks closed
    // instead of standing on bare stems.
    Add(PrimType::Rect, x - 0.7f * crown, 0, x + 0.7f * crown, stem, 0, 0.3f);
    Add(PrimType::Crown, x, stem, 0, 0, crown, 0);
}

void HorizonLandPlan::Palm(float x, float height) {
    // The curve is a share of the lean, so an upright palm is also a straight one.
    const float lean = Rand(-3, 3), curve = lean * Rand(-0.4f, 0.4f);
    Vector2 top{x, 2};
    for (int i = 1; i <= 8; ++i) {
        const float t = static_cast<float>(i) / 8;
        // Each piece starts where the last one ended. After the loop, top is the end of the trunk,
        // from which the fronds grow.
        const Vector2 next{x + lean * t + curve * t * t, 2 + t * height};
        Add(PrimType::Capsule, top.x, top.y, next.x, next.y, 0.7f - 0.25f * t, 0.28f);
        top = next;
    }
    const int fronds = NextInt(10, 15);
    for (int i = 0; i < fronds; ++i) {
        const float f = Rand(0.1f, 0.9f), length = Rand(5, 8);
        // The fan runs from 0.35 below the horizontal on the right to 0.35 below it on the left,
        // as 3.8415926 - 0.35 is pi + 0.35. One slot for each frond keeps them from bunching up.
        Frond(top, (f + static_cast<float>(i)) / static_cast<float>(fronds) * 3.8415926f - 0.35f, length);
    }
}

void HorizonLandPlan::Frond(Vector2 top, float angle, float length) {
    const float up = std::sin(angle);
    const float reach = length * (0.8f + 0.3f * (0.5f + 0.5f * up));
    // Level fronds droop most. With length 6 and angle 0 the reach is 5.7 and the tip ends 5.7
    // lower than the top; one that points straight up loses only 0.35 of its reach.
    const float droop = reach * (1 - 0.65f * Clamp01(up));
    const float shade = 0.34f + 0.18f * Clamp01(up);
    Vector2 from = top;
    for (int i = 1; i <= 6; ++i) {
        const float out = static_cast<float>(i) / 6;
        // The droop grows with the square of the way out, so a frond leaves the trunk in its own
        // direction and bends down towards the tip.
        const Vector2 to{top.x + reach * std::cos(angle) * out, top.y + reach * up * out - droop * out * out};
        Add(PrimType::Capsule, from.x, from.y, to.x, to.y, 0.9f - 0.5f * out, shade + 0.06f * (1 - out));
        from = to;
    }
}

// Returns how much room it takes, with the gap behind it.
float HorizonLandPlan::House(float x) {
    const bool isTall = Chance(0.3f);
    const float width = isTall ? Rand(11, 19) : Rand(8, 16);
    const float top = (isTall ? Rand(12, 16) : Rand(5.5f, 9.5f)) + 1.5f;
    // The 3 puts windows into tall houses; 0 leaves the low ones without.
    AddBuilt(PrimType::Rect, 2, x, 1.5f, x + width, top, isTall ? 3 : 0, Wall(Rand(0.5f, 1)));
    // Tall houses always get a flat top with a rim. Of the low ones, 55 % go on to a pitched roof.
    // Chance isn't asked for tall houses, so they use up one number less.
    if (isTall || !Chance(0.55f)) {
        AddBuilt(PrimType::Rect, 2, x - 0.5f, top, x + width + 0.5f, top + 1.2f, 0, Wall(Rand(0.35f, 0.6f)));
    } else {
        const float rise = Rand(3, 5);
        AddBuilt(PrimType::Roof, 2, x - 1, top, x + width + 1, rise, 0, Roofing(Rand(0.35f, 0.85f)));
    }
    return width + Rand(1, 10);
}

void HorizonLandPlan::Village(float from, float width) {
    // House returns at least 9, so the loop ends; the last house may stand out beyond the width.
    for (float x = from; x < from + width;) {
        if (Chance(0.2f)) {
            const float t = Rand(3, 5);
            // A tree in front of the next house, planned with Add so that it gets the shades of
            // nature, not those of walls.
            Add(PrimType::Rect, x + 0.3f * t, 1, x + 1.1f * t, 5, 0, 0.3f);
            Add(PrimType::Crown, x + 0.7f * t, Rand(6, 9), 0, 0, t, 0);
            x += 1.6f * t;
        }
        x += House(x);
    }
    // The tank and the tower come after the houses, so their shades win where they overlap.
    if (Chance(0.6f)) {
        const float x = from + Rand(0.15f, 0.85f) * width;
        WaterTank(x, Rand(24, 34));
    }
    if (Chance(0.25f)) {
        const float x = from + Rand(0.2f, 0.8f) * width;
        Gopuram(x, Rand(15, 21));
    }
}

void HorizonLandPlan::WaterTank(float x, float height) {
    // All widths follow the height. At 30, q is 1.5: the tank is 13.5 wide and 7.5 high, and its
    // roof ends at 39.75.
    const float q = height / 20;
    AddBuilt(PrimType::Capsule, 2, x - 3.2f * q, 1, x - 2 * q, height, 0.55f, Wall(0.5f));
    AddBuilt(PrimType::Capsule, 2, x + 3.2f * q, 1, x + 2 * q, height, 0.55f, Wall(0.5f));
    AddBuilt(PrimType::Capsule, 2, x - 2.8f * q, 0.45f * height, x + 2.8f * q, 0.45f * height, 0.4f, Wall(0.5f));
    AddBuilt(PrimType::Rect, 2, x - 4.5f * q, height, x + 4.5f * q, height + 5 * q, 0, Wall(0.8f));
    AddBuilt(PrimType::Roof, 2, x - 4.5f * q, height + 5 * q, x + 4.5f * q, 1.5f * q, 0, Wall(0.65f));
}

// A temple's tower: each storey is narrower than the one below.
void HorizonLandPlan::Gopuram(float x, float baseWidth) {
    float half = baseWidth / 2, y = 7.5f;
    AddBuilt(PrimType::Rect, 2, x - half, 1.5f, x + half, y, 0, Wall(0.8f));
    for (int i = 0; i < 5; ++i, y += 3) {
        // Five steps of 0.075 leave a quarter of the base's width. From 20 the top storey is 5
        // wide, and the roof starts at 22.5. More than six storeys would turn the width negative.
        half -= 0.075f * baseWidth;
        AddBuilt(PrimType::Rect, 2, x - half, y, x + half, y + 3, 0, Wall(i % 2 == 0 ? 0.95f : 0.7f));
    }
    AddBuilt(PrimType::Roof, 2, x - half - 0.5f, y, x + half + 0.5f, 3, 0, Roofing(0.7f));
}

// Returns where wires are to hang, in the order on which PylonLine relies to join each end to the
// same one of the next pylon.
HorizonLandPlan::Arms HorizonLandPlan::Pylon(float x, float height) {
    const float foot = 0.16f * height, top = 0.035f * height;
    const auto line = [&](float ax, float ay, float bx, float by, float r) {
        AddBuilt(PrimType::Capsule, 2, x + ax, ay, x + bx, by, r, Wall(0.28f));
    };
    line(-foot, 1, -top, height, 0.45f);
    line(foot, 1, top, height, 0.45f);
    for (int i = 0; i < 5; ++i) {
        const float low = static_cast<float>(i) / 5, high = static_cast<float>(i + 1) / 5;
        // Takes the width of the legs at both ends of a panel, so the crossed struts meet them. At
        // height 50 the lowest panel narrows from 8 to 6.75 on either side.
        const float w0 = foot + (top - foot) * low, w1 = foot + (top - foot) * high;
        const float y0 = 1 + (height - 1) * low, y1 = 1 + (height - 1) * high;
        line(-w0, y0, w1, y1, 0.3f);
        line(w0, y0, -w1, y1, 0.3f);
    }
    const float arm = 0.28f * height, armHeight = 0.72f * height;
    line(-arm, armHeight, arm, armHeight, 0.4f);
    // A second, shorter arm that carries no wires: only the ends of the lower one and the tip are
    // returned.
    line(-0.2f * height, 0.88f * height, 0.2f * height, 0.88f * height, 0.4f);
    line(-top, height, 0, 1.06f * height, 0.35f);
    line(top, height, 0, 1.06f * height, 0.35f);
    return {Vector2{x - arm, armHeight}, Vector2{x + arm, armHeight}, Vector2{x, 1.06f * height}};
}

void HorizonLandPlan::Wire(Vector2 a, Vector2 b, float sagPerLength) {
    const Vector2 way = b - a;
    // t * (1 - t) is at most 1/4, so the 4 makes sagPerLength the share by which the middle hangs
    // down: 200 pixels at 0.05 sag by 10. The ends stay exactly at a and b.
    const float sag = 4 * way.Length() * sagPerLength;
    Vector2 from = a;
    for (int i = 1; i <= 12; ++i) {
        const float t = static_cast<float>(i) / 12;
        const Vector2 to = a + way * t - Vector2{0, sag * t * (1 - t)};
        AddBuilt(PrimType::Capsule, 2, from.x, from.y, to.x, to.y, 0.3f, Wall(0.2f));
        from = to;
    }
}

// They get smaller to one side: the line leads away.
void HorizonLandPlan::PylonLine(float from, float length) {
    const float spacing = Rand(150, 260), p = Rand(0.85f, 1.15f), q = Rand(0.5f, 0.85f);
    const bool isFlipped = Chance(0.5f);
    const float first = isFlipped ? q : p, last = isFlipped ? p : q;
    // At least two pylons, as count - 1 is a divisor below. A length of 1000 with a spacing of 200
    // gives six.
    const int count = std::max(static_cast<int>(length / spacing) + 1, 2);
    Arms before{};
    float x = from;
    for (int i = 0; i < count; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(count - 1);
        const Arms arms = Pylon(x, (first + (last - first) * share) * 54);
        // The first pylon has none before it to be joined to. The wire between the tips, k == 2,
        // hangs less than the others.
        for (std::size_t k = 0; k < arms.size() && i > 0; ++k) {
            Wire(before[k], arms[k], k == 2 ? 0.035f : 0.05f);
        }
        before = arms;
        // Gaps shrink or grow along with the height: if the last pylon is half as high as the
        // first, the gaps near it approach half the spacing.
        x += spacing * (1 + (last / first - 1) * share);
    }
}

void HorizonLandPlan::City(float middle) {
    const int count = NextInt(12, 24);
    const float span = Rand(110, 220);
    for (int i = 0; i < count; ++i) {
        const float aside = Rand(-1, 1), width = Rand(8, 18), tall = Rand(40, 100), shade = Rand(0.45f, 0.9f);
        // Houses get lower towards the rim: one of 80 keeps its height in the middle but falls to
        // 44 at aside = -1 or 1.
        const float x = middle + 0.5f * span * aside, height = tall * (1 - 0.45f * std::fabs(aside));
        // Layer 1 puts the city behind trees and villages, whatever the order in which they were
        // planned.
        AddBuilt(PrimType::Rect, 1, x, 0, x + width, height, 3, Wall(shade));
        if (Chance(0.3f)) {
            AddBuilt(PrimType::Rect, 1, x + 0.2f * width, height, x + 0.8f * width, height + Rand(2, 5), 0, Wall(0.5f));
        }
        if (Chance(0.25f)) {
            const float mast = x + 0.5f * width;
            AddBuilt(PrimType::Capsule, 1, mast, height, mast, height + Rand(5, 12), 0.35f, Wall(0.3f));
        }
    }
}

} // namespace sky
