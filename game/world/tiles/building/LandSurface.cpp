#include "game/world/tiles/building/TileSurfaces.h"

#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "game/world/builders/GroundBuilder.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Color;
using engine::FractalNoise;
using engine::Vector2;

static float Rise(float from, float to, float value) { return engine::SmoothStep(0, 1, (value - from) / (to - from)); }

// See GroundPlan::cover. The same at all edges, or the seams would show.
static Color GetCover(const TilePlan& plan, Vector2 place) {
    if (plan.IsTrodden(place)) {
        return {0, 0, 0, 1};
    }
    const float away = std::max(0.0f, plan.GetRoughClearance(place));
    const float density = plan.GetDensity(place);
    const float inside = Rise(0, 70, tileReach - std::max(std::fabs(place.x), std::fabs(place.y)));
    const float patches = engine::Lerp(0.45f, FractalNoise(place * 0.045f, 4, 21), inside);
    const float grass = 0.5f + (patches - 0.36f) * 2.4f - 0.45f * density - 0.35f * (1 - Rise(0, 2.5f, away));
    const float farmed = engine::Lerp(0.5f, FractalNoise(place * 0.007f + Vector2{3, 8}, 3, 12), inside);
    const float verge = plan.reliefs.empty() ? 22.0f : 5.0f; // tea grows up to the road
    const float fields = Rise(verge, verge * 1.8f, away) * (1 - plan.description.woods) *
                         (1 - Rise(0.0f, 0.15f, density)) * Rise(0.40f, 0.50f, farmed);
    // They end before the tile does, but not along a line.
    const float edge = 0.3f * (1 - Rise(0, 250, tileReach - std::max(std::fabs(place.x), std::fabs(place.y))));
    const float high = 0.26f * Rise(12, 60, plan.GetGroundHeight(place)); // mountains are wooded
    const float woods =
        !plan.roads.empty()
            ? plan.description.woods * 0.62f * inside * Rise(0.5f, 7, away)
            : engine::Clamp01((FractalNoise(place * 0.006f, 4, 33) - 0.42f + high - edge) * 5) * Rise(110, 260, away);
    const float soil = 1 - plan.GetSand(place);
    return {engine::Clamp01(grass) * soil, woods * soil, fields * soil, soil};
}

engine::MeshData BuildLand(const TilePlan& plan, Vector2 low, float size, float cell, float skirt) {
    GroundPlan ground;
    ground.low = low;
    ground.high = low + Vector2{size, size};
    ground.cellSize = cell;
    ground.skirt = skirt;
    ground.height = [&](float x, float z) { return plan.GetGroundHeight({x, z}); };
    if (plan.GetRoughClearance(low + Vector2{size, size} * 0.5f) < size) {
        ground.clearance = [&](float x, float z) {
            return plan.IsUnderBridge({x, z}) ? 1.0f : plan.GetClearance({x, z}) + 0.25f;
        };
    }
    ground.cover = [&](float x, float z) { return GetCover(plan, {x, z}); };
    return BuildGround(ground);
}

} // namespace world
