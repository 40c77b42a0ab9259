/*
 * Turns a plan into pixels, one column at a time. The constructor sorts the shapes into bins of
 * neighbouring columns; PaintColumn then raises two lines of ridges and the hills, lays the shapes
 * of its bin over them and packs three layers into four bytes. The land is a ring, so places are
 * wrapped at landWidth throughout. PaintColumn writes only its own column's bytes and otherwise
 * reads, so columns can be painted in any order or at once. The plan is held by reference and has
 * to outlive the raster.
 */
#include "game/sky/land/HorizonLandRaster.h"

#include "game/sky/land/LandNoise.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Clamp;
using engine::Clamp01;
using engine::Vector2;
using Noise = LandNoise;

static constexpr int binShift = 5; // 32 columns
// landWidth has to be a multiple of 32, or the last columns would ask for a bin past the end.
static constexpr int binCount = landWidth >> binShift;

// The exponents used here are fractions, for which std::pow gives NaN on a negative base, so
// callers keep the base at zero or above.
static float ToPower(float base, double exponent) {
    return static_cast<float>(std::pow(static_cast<double>(base), exponent));
}

static float GetFraction(float x) { return x - std::floor(x); }

struct HorizonLandRaster::Column {
    int x;
    std::array<std::array<float, landHeight>, 3> cover{};
    std::array<std::array<float, landHeight>, 3> shade{};

    // A shape that hides more than half of a place gives it its shade.
    void Put(int layer, int y, float covered, float shaded) {
        if (y < 0 || y >= landHeight || covered <= 0) {
            return;
        }
        const auto l = static_cast<std::size_t>(layer), row = static_cast<std::size_t>(y);
        // Overlapping shapes don't add up: 0.4 and 0.3 stay 0.4.
        cover[l][row] = std::max(cover[l][row], covered);
        if (covered > 0.5f) {
            shade[l][row] = shaded;
        }
    }
};

HorizonLandRaster::HorizonLandRaster(const HorizonLandPlan& plan) : _plan(plan), _bins(binCount) {
    for (std::size_t i = 0; i < plan.prims.size(); ++i) {
        // A shape may begin left of the land: -5 falls into bin -1, which wraps to the last one.
        // Going through the shapes by index keeps each bin in the plan's order, on which the
        // shades depend.
        const int first = engine::FloorToInt(plan.prims[i].minX) >> binShift;
        // At most one full round, or the ground, which reaches just past landWidth, would be
        // entered twice in the first bin.
        const int last = std::min(engine::FloorToInt(plan.prims[i].maxX) >> binShift, first + binCount - 1);
        for (int bin = first; bin <= last; ++bin) {
            _bins[static_cast<std::size_t>(Noise::Wrap(bin, binCount))].push_back(static_cast<int>(i));
        }
    }
}

void HorizonLandRaster::PaintColumn(int x, std::span<std::byte> pixels) const {
    // Rounding keeps the materials apart: nature ends at 168 (0.66), walls run from 173 to 213 and
    // roofs start at 215.
    const auto toByte = [](float value) { return static_cast<std::byte>(std::nearbyint(Clamp01(value) * 255.0f)); };
    Column column{.x = x};
    // Both lines of ridges share layer 0, so the nearer one has to come second to take over the
    // shade. Hills come before the shapes for the same reason, as a city lies in their layer.
    FillHeight(column, 0, 0, 0.72f, 0.45f);
    FillHeight(column, 0, 1, 0.5f, 1.0f);
    FillHeight(column, 1, 2, 0.55f, 1.2f);
    for (const int index : _bins[static_cast<std::size_t>(x >> binShift)]) {
        FillPrim(column, _plan.prims[static_cast<std::size_t>(index)]);
    }
    for (std::size_t y = 0; y < landHeight; ++y) {
        // The same limit as in Put, so a layer chosen for its cover has had its shade set.
        const std::size_t front = column.cover[2][y] > 0.5f ? 2 : column.cover[1][y] > 0.5f ? 1 : 0;
        const std::size_t pixel = (y * landWidth + static_cast<std::size_t>(x)) * 4;
        for (std::size_t layer = 0; layer < 3; ++layer) {
            pixels[pixel + layer] = toByte(column.cover[layer][y]);
        }
        pixels[pixel + 3] = toByte(column.shade[front][y]);
    }
}

void HorizonLandRaster::FillPrim(Column& column, const Prim& prim) const {
    const float middle = static_cast<float>(column.x) + 0.5f;
    // Moves the column by whole widths to the copy nearest the shape. For a shape around landWidth
    // + 10, column 5 is tested at landWidth + 5.5.
    const float turn = landWidth * std::nearbyint((0.5f * (prim.minX + prim.maxX) - middle) / landWidth);
    if (middle + turn < prim.minX || middle + turn > prim.maxX) {
        return;
    }
    const int last = std::min(engine::CeilToInt(prim.maxY), landHeight - 1);
    for (int y = std::max(engine::FloorToInt(prim.minY), 0); y <= last; ++y) {
        const Vector2 pixel{static_cast<float>(column.x) + turn, static_cast<float>(y)};
        // Crowns, ellipses and conifers replace this with a shade of their own, which is why they
        // are planned with 0.
        float shade = prim.s;
        const float cover = GetCoverage(prim, pixel + Vector2{0.5f, 0.5f}, pixel, shade);
        // Built shapes already carry a shade from Wall or Roofing; squeezing them through Nat
        // would turn them into nature.
        column.Put(prim.layer, y, cover, prim.manMade ? shade : HorizonLandPlan::Nat(shade));
    }
}

// A line of ridges, lit from one side.
void HorizonLandRaster::FillHeight(Column& column, int layer, int line, float baseShade, float relief) const {
    const auto x = static_cast<float>(column.x);
    const float slope = (GetHeight(line, x + 1) - GetHeight(line, x - 1)) / 2;
    // Ground that rises to the right gets a lower shade: a slope of 0.5 gives -0.45 * 0.16 =
    // -0.072.
    const float tilt = Clamp(-0.9f * slope, -1.0f, 1.0f) * 0.16f;
    const float side = slope + 0.0001f > 0 ? 1.0f : slope + 0.0001f < 0 ? -1.0f : 0.0f;
    std::array<float, 4> tops{};
    for (std::size_t i = 0; i < tops.size(); ++i) {
        // Four samples across the pixel soften steep edges. If all of them are 10.3, row 9 is
        // covered fully and row 10 by 0.3.
        tops[i] = GetHeight(line, x + 0.125f + 0.25f * static_cast<float>(i));
    }
    const float height = GetHeight(line, x);
    const int last = std::min(engine::CeilToInt(std::ranges::max(tops)), landHeight - 1);
    for (int y = 0; y <= last; ++y) {
        float cover = 0;
        for (const float top : tops) {
            cover += 0.25f * Clamp01(top - static_cast<float>(y));
        }
        const float below = height - static_cast<float>(y);
        // The rock pattern slants with the slope and is stretched downwards: a cell of 7 is 20
        // pixels deep.
        const float rock = Noise::Noise2(x + side * 0.8f * below, 0.35f * below, 7, _plan.seed + 71) - 0.5f;
        const float shade = baseShade + relief * (tilt + 0.22f * rock - 0.08f * Clamp01(below / 50));
        column.Put(layer, y, cover, HorizonLandPlan::Nat(shade));
    }
}

float HorizonLandRaster::GetHeight(int line, float x) const {
    struct Region {
        float far, middle, shift;
    };
    // A positive shift lowers the limits of the masks, so the hills get more ridges with fewer
    // gaps than the plains.
    constexpr Region regions[] = {{0.55f, 0.6f, -0.12f}, {1, 1, 0}, {1.45f, 1.3f, 0.15f}};
    const Region& region = regions[_plan.region];
    // The fraction joins both ends, so FillHeight may ask for x - 1 at column 0.
    const float u = GetFraction(x / landWidth);
    const int seed = _plan.seed;
    if (line == 0) {
        const float mask = Noise::Smooth(0.35f - region.shift, 0.62f - region.shift, Noise::Noise(u, 4, seed + 11));
        return (38 * Noise::Ridge(u, 7, seed + 1) + 26 + 14 * Noise::Ridge(u, 19, seed + 2) +
                5 * Noise::Ridge(u, 53, seed + 3) + 2 * Noise::Noise(u, 160, seed + 4)) *
               region.far * mask;
    }
    if (line == 1) {
        const float mask = Noise::Smooth(0.4f - region.shift, 0.66f - region.shift, Noise::Noise(u, 6, seed + 23));
        return (26 * Noise::Ridge(u, 11, seed + 5) + 14 + 10 * Noise::Ridge(u, 31, seed + 6) +
                4 * Noise::Ridge(u, 83, seed + 7) + 1.5f * Noise::Noise(u, 240, seed + 8)) *
               region.middle * mask;
    }
    return GetHillHeight(u);
}

float HorizonLandRaster::GetHillHeight(float u) const {
    float highest = 0, roughness = 1;
    for (std::size_t i = 0; i < _plan.hills.size(); ++i) {
        const Hill& hill = _plan.hills[i];
        float way = landWidth * u - hill.x;
        way -= landWidth * std::nearbyint(way / landWidth);
        // At t = 1 or -1 lies the nominal foot. With half = 200 and skew = 0.25 it is about 267
        // pixels to the right but 160 to the left.
        const float t = way / hill.half * (way >= 0 ? 1 - hill.skew : 1 + hill.skew);
        const float height = GetHillShape(hill, t, static_cast<int>(i));
        // The highest hill wins, as adding them up would make towers where they overlap.
        if (height > highest) {
            highest = height;
            roughness = hill.type == 3 ? 2.5f : 1.0f;
        }
    }
    const float rocks = Noise::Noise(u, 700, _plan.seed + 31) - 0.5f + Noise::Noise(u, 190, _plan.seed + 32) - 0.5f;
    // Without a hill the height stays 0; the rocks alone would strew bumps over flat land.
    return highest <= 0 ? 0 : std::max(highest + roughness * 3 * rocks, 0.0f);
}

float HorizonLandRaster::GetHillShape(const Hill& hill, float t, int index) const {
    const auto peak = [&hill](float way, float steepness) {
        // This never falls to zero: with steepness 9, about 14 % of the height is left at t = 1.
        return hill.height / ToPower(steepness * way * way + 1, 0.85);
    };
    switch (hill.type) {
    case 0:
        return hill.height * ToPower(std::max(1 - t * t, 0.0f), 0.75);
    case 1:
        return peak(t, 9);
    case 2: {
        const float a = std::fabs(t);
        // The 0.15 part is a low apron that ends only at |t| = 1.4.
        return (1 - 0.04f * a) * hill.height * (0.15f * Clamp01(1.4f - a) + 0.85f * Noise::Smooth(1, 0.72f, a));
    }
    case 3: {
        float highest = 0;
        // Four overlapping domes make the rocks. Steps of 17 give each hill hash numbers of its
        // own.
        for (int i = 17 * index; i < 17 * index + 4; ++i) {
            const float middle = 1.2f * (Noise::Hash01(i, _plan.seed + 101) - 0.5f);
            const float c = (t - middle) / (0.35f + 0.35f * Noise::Hash01(i, _plan.seed + 102));
            const float share = 0.55f + 0.45f * Noise::Hash01(i, _plan.seed + 103);
            highest = std::max(highest, hill.height * share * ToPower(std::max(1 - c * c, 0.0f), 0.6));
        }
        return highest;
    }
    default:
        return std::max(peak(t + 0.3f, 22), 0.82f * peak(t - 0.32f, 22));
    }
}

float HorizonLandRaster::GetCoverage(const Prim& p, Vector2 place, Vector2 pixel, float& shade) const {
    const Vector2 a{p.ax, p.ay};
    const Vector2 way = place - a;
    switch (p.type) {
    case PrimType::Capsule: { // from a to b, with a radius
        const Vector2 length = Vector2{p.bx, p.by} - a;
        // The nearest point between the ends; the lower limit prevents a division by zero when
        // they coincide.
        const float t = Clamp01((way.x * length.x + way.y * length.y) / std::max(length.SquareLength(), 0.00001f));
        // The edge is one pixel wide: full cover at r - 0.5, half at r, none at r + 0.5. A wire
        // with r = 0.3 reaches 0.8 at best.
        return Clamp01(p.r - (way - length * t).Length() + 0.5f);
    }
    case PrimType::Crown: // around a, with bulges
        shade = Clamp(way.y / p.r, -1.0f, 1.0f) * 0.2f + 0.36f +
                0.14f * (Noise::Noise2(pixel.x, pixel.y, 9, _plan.seed + 61) - 0.5f);
        // Five bulges, between 0.76 and 1 times r, turned by the tree's place so that neighbours
        // differ.
        return Clamp01(p.r * (0.88f + 0.12f * std::sin(p.ax + 5 * std::atan2(way.y, way.x))) - way.Length() + 0.5f);
    case PrimType::Ellipse: { // around a; b is half its width and height
        const Vector2 e{way.x / p.bx, way.y / p.by};
        shade = Clamp(e.y, -1.0f, 1.0f) * 0.2f + 0.36f +
                0.14f * (Noise::Noise2(pixel.x, pixel.y, 5, _plan.seed + 91) - 0.5f);
        // Not the true distance to the edge, but scaled by the shorter half axis to give a soft
        // rim.
        return Clamp01((1 - e.Length()) * std::min(p.bx, p.by) + 0.5f);
    }
    case PrimType::Rect: { // from a to b; r is how far apart its windows are
        const float left = std::floor(p.ax), bottom = std::floor(p.ay);
        if (place.x < left || place.x >= std::ceil(p.bx) + 1 || place.y < bottom || place.y >= std::ceil(p.by)) {
            return 0;
        }
        const bool isWall =
            p.r > 0 && place.x > left + 1 && place.x < std::ceil(p.bx) && place.y > bottom + 1.5f && place.y < p.by - 1;
        // With r = 3, windows lie in columns 1, 4, 7 and rows 2, 5, 8 from the corner. An r
        // between 0 and 1 would divide by zero here.
        if (isWall && static_cast<int>(place.x - left) % static_cast<int>(p.r) == 1 &&
            static_cast<int>(place.y - bottom) % 3 == 2) {
            shade = HorizonLandPlan::Wall(0.1f);
        }
        return 1;
    }
    case PrimType::Conifer: { // at a.x, as high as a.y; b is its width and its tiers, r its lean
        if (place.y < 0.1f * p.ay) {
            return 0;
        }
        // The tier runs from 0 to 1 down each tier and then jumps back, which makes the jagged
        // outline. With six tiers, t = 0.75 gives 0.5, so the width is cut to 0.81.
        const float t = Clamp01((place.y - 0.1f * p.ay) / (0.9f * p.ay)), tier = GetFraction((1 - t) * p.by);
        const float width = (0.62f + 0.38f * tier) * p.bx * ToPower(1 - t, 0.9) + 0.4f;
        const float middle = p.ax + 2 * t * p.r;
        shade = 0.1f * (middle - place.x) / std::max(width, 1.0f) + 0.26f + 0.08f * tier;
        return Clamp01(width - std::fabs(place.x - middle) + 0.5f);
    }
    case PrimType::Roof: { // from a.x to b.x on top of a.y; b.y is its height
        if (place.x < p.ax || place.x > p.bx || place.y < p.ay - 0.5f) {
            return 0;
        }
        const float half = (p.bx - p.ax) / 2;
        // A gable: the full height at the middle, nothing at the ends. The roof has to be wider
        // than zero, as half is a divisor.
        return Clamp01(p.ay + p.by * (1 - std::fabs(way.x - half) / half) - place.y + 0.5f);
    }
    }
    return 0;
}

} // namespace sky
