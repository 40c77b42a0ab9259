// How high a tile lies, and how far it is to what is paved.

#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "game/world/tiles/TilePlan.h"

#include <algorithm>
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

float TilePlan::GetRoadHeight(Vector2 place) const {
    if (roads.empty()) {
        return 0.0f;
    }
    float height = description.hills * FadeToEdge(place, 12, 220) *
                   (2 * FractalNoise({place.x * 0.0034f + 7, place.y * 0.0034f + 3}, 1, 5) - 0.6f);
    for (const PlannedCrossing& crossing : crossings) { // level, as wide triangles lie on it
        const Vector2 middle = GetRoad(crossing.roads[0]).curve.At(crossing.at[0]).place;
        height *= Rise(20, 190, engine::Distance(place, middle));
    }
    return height;
}

float TilePlan::GetGroundHeight(Vector2 place) const {
    const bool isLand = roads.empty();
    const float away = std::max(0.0f, GetRoughClearance(place));
    const float density = GetDensity(place);
    const float inTown = description.townReach == 0 ? 0.0f : Rise(0, 0.1f, density);
    const float bumps = (FractalNoise({place.x * 0.02f + 50, place.y * 0.02f + 50}, 3) - 0.5f) * 4.0f *
                        Rise(14, 70, away) * (1 - density);
    const float peaks = description.peaks *
                        std::pow(FractalNoise({place.x * 0.005f + 9, place.y * 0.005f + 4}, 4, 7), 1.6f) *
                        Rise(110, 420, away);
    return GetRoadHeight(place) + engine::Lerp(-0.04f, 0.12f, inTown) +
           (bumps + peaks) * FadeToEdge(place, 4, isLand ? 300.0f : 120.0f);
}

} // namespace world
