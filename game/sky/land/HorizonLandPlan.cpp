/*
 * Turns a seed into hills and a list of shapes through one chain of drawn numbers. The constructor
 * does it all in a fixed order: region, hills, trees, palms, settlements. Each draw moves the
 * shared state on, so a draw added or dropped changes what is planned after it. Shapes are stored
 * by Push, and their order counts: within a layer the raster lets later ones take over the shade.
 */
#include "game/sky/land/HorizonLandPlan.h"

#include "game/sky/land/LandNoise.h"

#include <algorithm>
#include <cmath>

namespace sky {

// The product is made odd and the added number is even, so the state starts out odd. It must not
// be zero, or Step would give zero for good.
HorizonLandPlan::HorizonLandPlan(int seed, bool hasPalms)
    : seed(seed), _random((static_cast<std::uint32_t>(seed) * 0x83B58237u | 1u) + 0x054BB3B4u) {
    // Draw reads the state before stepping it, so without this the region would hang on the barely
    // mixed seed.
    Step();
    const float u = Rand(0, 1);
    region = u < 0.4f ? 0 : u < 0.75f ? 1 : 2;
    PlanHills();
    PlanTrees();
    // PlanPalms draws too: without palms, a seed keeps its hills and trees but takes its
    // settlements from other numbers.
    if (hasPalms) {
        PlanPalms();
    }
    PlanSettlements();
}

void HorizonLandPlan::Step() {
    _random ^= _random << 13;
    _random ^= _random >> 17;
    _random ^= _random << 5;
}

float HorizonLandPlan::Draw() {
    // The upper 23 bits fit a float exactly, so the result runs from 0 up to, but not including,
    // 1.
    const float drawn = static_cast<float>(_random >> 9) / 8388608.0f;
    Step();
    return drawn;
}

// The upper half of the product is the offset, so high itself never comes: NextInt(2, 4) gives 2
// or 3.
int HorizonLandPlan::NextInt(int low, int high) {
    const std::uint64_t scaled = static_cast<std::uint64_t>(_random) * static_cast<std::uint64_t>(high - low);
    Step();
    return low + static_cast<int>(scaled >> 32);
}

void HorizonLandPlan::PlanHills() {
    struct Shape {
        float chances[3]; // up to which number it is chosen, by region
        float height[2];
        float half[2];
    };
    constexpr Shape shapes[] = {{{0.55f, 0.3f, 0.15f}, {28, 50}, {170, 320}},
                                {{0.55f, 0.5f, 0.45f}, {55, 80}, {260, 380}},
                                {{0.55f, 0.65f, 0.6f}, {26, 44}, {220, 420}},
                                {{1.0f, 0.85f, 0.75f}, {22, 40}, {120, 220}},
                                {{1.0f, 1.0f, 1.0f}, {55, 76}, {300, 420}}};
    const int count = region == 0 ? NextInt(2, 4) : region == 1 ? NextInt(4, 7) : NextInt(5, 8);
    for (int i = 0; i < count; ++i) {
        const float u = Rand(0, 1);
        int type = 0;
        // In the plains 0.5 stops at type 0 and 0.7 goes on to type 3: the equal limits between
        // them leave no room for types 1 and 2.
        while (type < 4 && u >= shapes[type].chances[region]) {
            ++type;
        }
        const Shape& shape = shapes[type];
        const float height = Rand(shape.height[0], shape.height[1]) * (region == 0 ? 0.75f : 1.0f);
        const float half = Rand(shape.half[0], shape.half[1]);
        // A slot for each hill spreads them out: with four hills and 0.5 from Rand, the second
        // stands at 1.5 / 4 of the width.
        const float x = (Rand(0.1f, 0.9f) + static_cast<float>(i)) / static_cast<float>(count) * landWidth;
        hills.push_back({x, height, half, Rand(-0.25f, 0.25f), type});
    }
}

int HorizonLandPlan::GetZone(float u) const {
    const float n = LandNoise::Noise(u, 9, seed + 81);
    return n < 0.34f || n >= 0.7f ? 0 : n < 0.52f ? 1 : 2;
}

float HorizonLandPlan::PlantTree(float x) {
    const float u = x / landWidth;
    const float woods = 0.7f * LandNoise::Noise(u, 17, seed + 41) + 0.3f * LandNoise::Noise(u, 53, seed + 42);
    const float density = engine::SmoothStep(0, 1, (woods - 0.3f) * 4);
    const int zone = GetZone(u);
    if (zone == 2 && density > 0.05f) {
        Conifer(x, (0.6f + 0.55f * density) * Rand(16, 34));
        return Rand(3, 7);
    }
    if (zone == 1 && density > 0.05f) {
        const float trunk = Rand(10, 17), spread = Rand(10, 17);
        RainTree(x, trunk, spread);
        return Rand(16, 30);
    }
    if (density > 0.02f) {
        BroadTree(x, density);
    }
    return Rand(2.5f, 6);
}

void HorizonLandPlan::PlanTrees() {
    Add(PrimType::Rect, 0, 0, landWidth, 3, 0, 0.55f); // the ground itself
    for (float x = 0; x < landWidth;) {
        x += PlantTree(x);
    }
}

// Little higher than other trees, or they would stand there as giants.
void HorizonLandPlan::PlanPalms() {
    for (float x = Rand(0, 200); x < landWidth;) {
        const float n = LandNoise::Noise(x / landWidth, 23, seed + 51);
        if (GetZone(x / landWidth) == 2) {
            x += Rand(30, 100);
        } else if (n > 0.38f) {
            // With n = 0.5 and 0.8 drawn, this gives 5 + 3 = 8 palms.
            for (int count = static_cast<int>(n * Rand(0, 1) * 14) + 3; count > 0; --count) {
                Palm(x, Rand(14, 22));
                x += Rand(5, 18);
            }
            x += Rand(50, 220);
        } else {
            if (n > 0 && Chance(0.3f)) {
                Palm(x, Rand(15, 22));
            }
            x += Rand(30, 100);
        }
    }
}

void HorizonLandPlan::PlanSettlements() {
    for (int count = NextInt(0, 3) + (region == 0 ? 2 : region == 1 ? 1 : 0); count > 0; --count) {
        const float x = Rand(0, landWidth);
        Village(x, Rand(180, 560));
    }
    int lines = region == 0 ? NextInt(1, 3) : region == 1 ? NextInt(0, 2) : 0;
    lines += region != 0 && Chance(region == 1 ? 0.5f : 0.4f) ? 1 : 0;
    for (; lines > 0; --lines) {
        const float x = Rand(0, landWidth);
        PylonLine(x, Rand(700, 2000));
    }
    if (Chance(region == 2 ? 0.05f : 0.12f)) {
        City(Rand(0, landWidth));
    }
}

// The raster skips pixels outside these bounds, so they leave room for soft edges and a conifer's
// lean. They may pass the ends of the land, as the raster wraps them.
void HorizonLandPlan::Push(Prim p) {
    const auto setBounds = [&p](float minX, float maxX, float minY, float maxY) {
        p.minX = minX;
        p.maxX = maxX;
        p.minY = minY;
        p.maxY = maxY;
    };
    switch (p.type) {
    case PrimType::Capsule:
        setBounds(std::min(p.ax, p.bx) - p.r - 1, std::max(p.ax, p.bx) + p.r + 1, std::min(p.ay, p.by) - p.r - 1,
                  std::max(p.ay, p.by) + p.r + 1);
        break;
    case PrimType::Crown:
        setBounds(p.ax - p.r - 1, p.ax + p.r + 1, p.ay - p.r - 1, p.ay + p.r + 1);
        break;
    case PrimType::Ellipse:
        setBounds(p.ax - p.bx - 1, p.ax + p.bx + 1, p.ay - p.by - 1, p.ay + p.by + 1);
        break;
    case PrimType::Rect:
        setBounds(std::floor(p.ax), std::ceil(p.bx) + 1, p.ay, p.by);
        break;
    case PrimType::Conifer:
        setBounds(p.ax - p.bx - 3, p.ax + p.bx + 3, 0.1f * p.ay - 1, p.ay + 1);
        break;
    case PrimType::Roof:
        setBounds(p.ax - 1, p.bx + 1, p.ay - 1, p.ay + p.by + 1);
        break;
    }
    prims.push_back(p);
}

} // namespace sky
