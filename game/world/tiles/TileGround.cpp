// How high a tile lies, and how far it is to what is paved.

#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "game/world/tiles/TilePlan.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace world {

using engine::FractalNoise;
using engine::Vector2;

namespace {

float Rise(float from, float to, float value) { return engine::SmoothStep(0, 1, (value - from) / (to - from)); }

// 0 up to `level` metres from the nearest edge of the tile, 1 from `reach` on.
float FadeToEdge(Vector2 place, float level, float reach) {
    return Rise(level, reach, tileReach - std::max(std::fabs(place.x), std::fabs(place.y)));
}

// A table mountain: scree up to its wall of rock, and a flat top.
float CutFlat(float peak, float height) {
    constexpr float scree = 0.4f; // of the height
    if (height == 0) {
        return peak;
    }
    const float share = peak / height;
    return height * (scree * std::min(share, 1.0f) + (1 - scree) * Rise(0.88f, 1.12f, share));
}

// What lies in the corner between two arms, outside of the arc behind its footpath.
float CutCorner(float along, float across, float radius) {
    return radius - footpathBack - std::sqrt(along * along + across * across);
}

float GetClearanceOfRoad(const TilePlan& plan, int index, Vector2 place) {
    const TileCurve& curve = plan.GetRoad(index).curve;
    const TileCurve::Place seen = curve.Find(place);
    const float inside = engine::Clamp(seen.distance, 0.0f, curve.GetLength());
    const bool isPaved = plan.IsInTown(index, inside - 4) && plan.IsInTown(index, inside + 4);
    const float edge = plan.GetEdge(index, inside, seen.across < 0 ? -1.0f : 1.0f);
    const float beyond = std::fabs(seen.distance - inside);
    return std::max(std::fabs(seen.across) - edge - (isPaved ? footpathBack : -0.15f),
                    beyond > 0.5f ? beyond : -engine::infinity);
}

float GetClearanceOfCrossing(const TilePlan& plan, const PlannedCrossing& crossing, Vector2 place) {
    const CurvePoint middle = plan.GetRoad(crossing.roads[0]).curve.At(crossing.at[0]);
    const float along = std::fabs(Dot(place - middle.place, middle.forward));
    const float across = std::fabs(Dot(place - middle.place, middle.right));
    const bool isInside = along < crossing.reach && across < crossing.reach;
    return isInside ? CutCorner(crossing.reach - along, crossing.reach - across, crossingCorner) : engine::infinity;
}

float GetClearanceOfMouth(const TilePlan& plan, const PlannedMouth& mouth, Vector2 place) {
    const CurvePoint middle = plan.GetRoad(mouth.trunk).curve.At(mouth.at);
    const float along = mouth.halfWidth + mouthCorner - std::fabs(Dot(place - middle.place, middle.forward));
    const float out = mouth.side * Dot(place - middle.place, middle.right);
    const float depth = trunkSection.GetEdge() + mouthCorner - out;
    return along > 0 && depth > 0 && out > 0 ? CutCorner(along, depth, mouthCorner) : engine::infinity;
}

} // namespace

float TilePlan::GetClearance(Vector2 place) const {
    float clearance = 1000.0f;
    for (int i = 0; i < static_cast<int>(roads.size()); ++i) {
        clearance = std::min(clearance, GetClearanceOfRoad(*this, i, place));
    }
    for (const PlannedCrossing& crossing : crossings) {
        clearance = std::min(clearance, GetClearanceOfCrossing(*this, crossing, place));
    }
    for (const PlannedMouth& mouth : mouths) {
        clearance = std::min(clearance, GetClearanceOfMouth(*this, mouth, place));
    }
    return clearance;
}

float TilePlan::GetRoughClearance(Vector2 place) const {
    constexpr float last = static_cast<float>(clearanceRows) - 1.001f;
    const float x = engine::Clamp((place.x + tileReach) / clearanceStep, 0.0f, last);
    const float z = engine::Clamp((place.y + tileReach) / clearanceStep, 0.0f, last);
    const auto column = static_cast<std::size_t>(x), row = static_cast<std::size_t>(z);
    const float* low = &clearances[row * clearanceRows + column];
    const float* high = low + clearanceRows;
    const float right = x - static_cast<float>(column), up = z - static_cast<float>(row);
    return engine::Lerp(engine::Lerp(low[0], low[1], right), engine::Lerp(high[0], high[1], right), up);
}

float TilePlan::GetDensity(Vector2 place) const {
    const float reach = description.townReach;
    return reach == 0 ? 0.0f : 1 - Rise(reach * 0.72f, reach * 1.12f, place.Length());
}

// Smoother than between rows of four, so that no wheel finds them.
static float GetRelief(const std::vector<float>& reliefs, Vector2 place) {
    constexpr int size = static_cast<int>(clearanceRows);
    const float x = (place.x + tileReach) / clearanceStep, z = (place.y + tileReach) / clearanceStep;
    const int column = engine::FloorToInt(x), row = engine::FloorToInt(z);
    const auto weigh = [](float t) {
        const float s = 1 - t;
        return std::array{s * s * s / 6, (3 * t * t * t - 6 * t * t + 4) / 6, (3 * s * s * s - 6 * s * s + 4) / 6,
                          t * t * t / 6};
    };
    const std::array across = weigh(x - static_cast<float>(column)), up = weigh(z - static_cast<float>(row));
    float sum = 0;
    for (int j = 0; j < 4; ++j) {
        const int line = std::clamp(row + j - 1, 0, size - 1) * size;
        for (int i = 0; i < 4; ++i) {
            const auto at = static_cast<std::size_t>(line + std::clamp(column + i - 1, 0, size - 1));
            sum += up[static_cast<std::size_t>(j)] * across[static_cast<std::size_t>(i)] * reliefs[at];
        }
    }
    return sum;
}

float TilePlan::GetShoreDistance(Vector2 place) const {
    float nearest = 10000.0f;
    for (const TileWater& water : description.waters) {
        float away = 10000.0f;
        for (std::size_t i = 0; i + 1 < water.line.size(); ++i) {
            const Vector2 way = water.line[i + 1] - water.line[i];
            const float share = engine::Clamp01(Dot(place - water.line[i], way) / way.SquareLength());
            away = std::min(away, engine::Distance(place, water.line[i] + way * share));
        }
        const float wobble = (engine::SmoothNoise(place * 0.013f, 8) - 0.5f) * std::min(30.0f, water.reach * 0.35f);
        nearest = std::min(nearest, away - water.reach + wobble);
    }
    return nearest;
}

float TilePlan::GetSand(Vector2 place) const {
    constexpr float widest = 26.0f; // metres
    const bool isAtSea = !description.waters.empty() && description.waters.front().isSalty;
    return isAtSea ? Rise(widest, widest * 0.6f, GetShoreDistance(place)) : 0.0f;
}

float TilePlan::GetSteepness(Vector2 place) const {
    constexpr float reach = 5.0f;
    const float x = GetGroundHeight(place + Vector2{reach, 0}) - GetGroundHeight(place - Vector2{reach, 0});
    const float z = GetGroundHeight(place + Vector2{0, reach}) - GetGroundHeight(place - Vector2{0, reach});
    return std::sqrt(x * x + z * z) / (2 * reach);
}

float TilePlan::GetRoadHeight(Vector2 place) const {
    if (roads.empty()) {
        return 0.0f;
    }
    const float relief = reliefs.empty() ? 0.0f : GetRelief(reliefs, place) * FadeToEdge(place, 10, 120);
    float height = description.hills * FadeToEdge(place, 12, 220) *
                   (2 * FractalNoise({place.x * 0.0034f + 7, place.y * 0.0034f + 3}, 1, 5) - 0.6f);
    for (const PlannedCrossing& crossing : crossings) { // level, as wide triangles lie on it
        const Vector2 middle = GetRoad(crossing.roads[0]).curve.At(crossing.at[0]).place;
        height *= Rise(20, 190, engine::Distance(place, middle));
    }
    return height + relief;
}

float TilePlan::GetGroundHeight(Vector2 place) const {
    const bool isLand = roads.empty();
    const float away = std::max(0.0f, GetRoughClearance(place));
    const float density = GetDensity(place);
    const float inTown = description.townReach == 0 ? 0.0f : Rise(0, 0.1f, density);
    const float bumps = (FractalNoise({place.x * 0.02f + 50, place.y * 0.02f + 50}, 3) - 0.5f) * 4.0f *
                        Rise(14, 70, away) * (1 - density);
    const float toEdge = isLand ? FadeToEdge(place, 20, 300) : FadeToEdge(place, 4, 120);
    const float peak =
        description.peaks * std::pow(FractalNoise(place / description.range + Vector2{9, 4}, 4, 7), 1.6f);
    const float peaks = CutFlat(peak * Rise(110, 420, away) * toEdge, description.tables);
    const float cliff =
        cliffs.empty() ? 0.0f : GetRelief(cliffs, place) * Rise(0.8f, 6.5f, away) * FadeToEdge(place, 30, 120);
    const float height = GetRoadHeight(place) + cliff + engine::Lerp(-0.04f, 0.12f, inTown) + bumps * toEdge + peaks;
    if (description.waters.empty()) {
        return height;
    }
    constexpr float deepest = 3.0f;
    const TileWater& water = description.waters.front();
    const float bed = water.level + std::max(water.slope * GetShoreDistance(place), -deepest);
    if (bed >= height) {
        return height;
    }
    const float fade = isLand ? FadeToEdge(place, 33, 64) : FadeToEdge(place, 4, 30);
    const float beside = away > 9 || IsUnderBridge(place) ? 1.0f : Rise(0.8f, 9, away); // a bank carries the road
    return engine::Lerp(height, bed, fade * beside);
}

float TilePlan::GetGroundCell(Vector2 place) const {
    constexpr float widest = 32.0f, atEdges = 8.0f; // metres; at the edges all tiles are alike
    if (roads.empty()) {
        return widest;
    }
    const auto toMiddle = [](float at) { return (std::floor(at / groundSquare) + 0.5f) * groundSquare; };
    const Vector2 middle{toMiddle(place.x), toMiddle(place.y)};
    if (std::max(std::fabs(middle.x), std::fabs(middle.y)) > tileReach - groundSquare) {
        return atEdges;
    }
    const float away = GetRoughClearance(middle) - groundSquare * 0.7f;
    const float finest = reliefs.empty() ? 8.0f : 4.0f;
    return away < 20 ? finest : away < 110 ? 2 * finest : 4 * finest;
}

} // namespace world
