#pragma once
// RoadWaterSampler: how much water lies at a place of a road, for those who splash through it. content/shaders/include/
// puddles.glsl draws the same puddles: whoever changes a pattern changes both.

#include "engine/maths/Vector.h"
#include "engine/render/Material.h"

namespace weatherfx {

// Patterns of puddles. PerMaterial: each surface has its own.
GAME_ENUM(PuddleStyle, int, PerMaterial = -1, Patchy, DefinedPools, Streaks, WheelRuts, EdgeGutters, UniformSheet,
          Veins, Drizzle, Mottled, Voronoi, CenterChannel, Marbled, Speckle, HeavyFlood, RutsAndPatchy)

struct WaterSample {
    float coverage = 0.0f;  // 0..1, how much of a puddle is there
    float depth = 0.0f;     // 0..1
    float waterMask = 0.0f; // 0..1, where water stands
    float dampCover = 0.0f; // 0..0.82, of the film between puddles
};

class RoadWaterSampler {
public:
    // `uv` goes across the road from one edge to the other, `mPerUv` is the road's width in metres.
    static WaterSample Sample(engine::Vector2 worldXZ, engine::Vector2 uv, float mPerUv, const engine::Material* mat,
                              float normalY);
    // Of ground that is no road.
    static WaterSample SampleWorldOnly(engine::Vector2 worldXZ, const engine::Material* mat, float normalY);

    static float GetGlobalWetness(); // 0..1
};

} // namespace weatherfx
