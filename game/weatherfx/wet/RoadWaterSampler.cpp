#include "game/weatherfx/wet/RoadWaterSampler.h"

#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "game/weatherfx/wet/PuddleNoise.h"

#include <algorithm>
#include <cmath>

using engine::Clamp01;
using engine::Material;
using engine::ShaderGlobals;
using engine::Vector2;

namespace weatherfx {

namespace {

// How a surface shapes its puddles.
struct MatKnobs {
    float noiseScale = 0.08f;
    float edge = 4.0f;
    float style = 0.0f;
    float slope = 0.985f; // steeper ones hold none

    static MatKnobs For(const Material* material) {
        MatKnobs knobs;
        const auto read = [material](const char* name, float& knob) {
            if (material && material->values.Has(name)) {
                knob = material->values.GetFloat(name);
            }
        };
        read("_PuddleScale", knobs.noiseScale);
        read("_PuddleEdge", knobs.edge);
        read("_PuddleStyle", knobs.style);
        read("_PuddleSlope", knobs.slope);
        return knobs;
    }
};

struct Puddle {
    float coverage;
    float depth;
};

constexpr float widestRoad = 32.0f; // metres; a wider surface has no lanes

float Smooth(float value) { return engine::SmoothStep(0.0f, 1.0f, value); }

float Smooth(float from, float to, float value) { return Smooth((value - from) / (to - from)); }

// One place, and all that the patterns ask for there.
class PuddlePattern {
public:
    PuddlePattern(Vector2 place, Vector2 uv, float width, const MatKnobs& knobs)
        : _place(place), _uv(uv), _width(width), _edge(knobs.edge), _scaled(place * knobs.noiseScale) {
        const engine::ShaderValues& globals = ShaderGlobals::Get();
        _wetness = Clamp01(globals.GetFloat("_Wetness") * globals.GetFloat("_PuddleAmount"));
        _grown = 0.65f * _wetness + 0.35f;
        _threshold = 1.0f - 0.65f * _wetness;
        _gate = Smooth(_wetness / 0.06f);
    }

    Puddle Get(PuddleStyle style) const {
        const bool hasLanes = _width < widestRoad;
        switch (style) {
        case PuddleStyle::DefinedPools: {
            const float noise = 0.6f * _noise.Get(_scaled * 0.85f) + 0.4f * _noise.Get(_scaled * 1.7f);
            const float depth = Clamp01((0.14f * _wetness + noise - 0.6f) / 0.2f);
            return {std::min(Smooth(depth / 0.6f), 0.95f), depth};
        }
        case PuddleStyle::Streaks: {
            const float lines = 0.6f * _noise.Get({34.0f * _uv.x, 0.5f}) + 0.4f * _noise.Get({71.0f * _uv.x, 3.5f});
            return Fill(0.38f * _noise.GetTwo(_place * 0.11f) + 0.62f * lines);
        }
        case PuddleStyle::WheelRuts:
            return hasLanes ? GetRuts() : GetPatches();
        case PuddleStyle::EdgeGutters:
            return hasLanes ? GetGutters() : GetPatches();
        case PuddleStyle::UniformSheet: {
            const float sheet = Clamp01(_wetness * 0.82f * 1.25f);
            return {sheet, 0.5f * sheet};
        }
        case PuddleStyle::Veins: {
            const float vein = 0.06f * _wetness + _noise.GetRidges(_scaled * 1.3f);
            return {Smooth(0.8f, 0.96f, vein), Clamp01((vein - 0.8f) / 0.16f)};
        }
        case PuddleStyle::Drizzle: {
            const float threshold = 1.0f - 0.45f * _wetness;
            const float above = _noise.Get(_scaled * 4.0f) - threshold;
            return {Smooth(1.6f * _edge * above), Clamp01(above / std::max(1.0f - threshold, 0.001f))};
        }
        case PuddleStyle::Mottled: {
            const float noise = 0.7f * _noise.Get(_scaled * 0.5f) + 0.3f * _noise.Get(_scaled);
            const float water = Clamp01((0.75f * _wetness + 0.45f) * Smooth(0.25f, 0.85f, noise));
            return {water, water};
        }
        case PuddleStyle::Voronoi: {
            const float away = PuddleNoise::GetCellDistance(_scaled * 0.7f);
            const float radius = 0.25f * _wetness + 0.5f;
            return {Clamp01(1.0f - Smooth(0.15f, radius, away)), Clamp01((radius - away) / radius)};
        }
        case PuddleStyle::CenterChannel: {
            const float channel = 1.0f - Smooth(std::min(std::fabs(_uv.x - 0.5f) / 0.16f, 1.0f));
            const float noise = _noise.Get({2.0f * _uv.x, 0.5f * _uv.y});
            return {_gate * Clamp01(channel * _grown * (0.4f * noise + 0.6f)),
                    _gate * Clamp01(channel * channel * _grown)};
        }
        case PuddleStyle::Marbled:
            return Fill(_noise.GetMarble(_scaled, 1.6f));
        case PuddleStyle::Speckle: {
            const float water = Clamp01((0.65f * _wetness + 0.5f) * Smooth(0.5f, 0.7f, _noise.Get(_scaled * 6.0f)));
            return {water, 0.7f * water};
        }
        case PuddleStyle::HeavyFlood: {
            const float noise = 0.6f * _noise.Get(_scaled) + 0.4f * _noise.Get(_scaled * 2.0f);
            const float water = Clamp01(0.35f * _wetness + 0.65f - Smooth(0.58f, 0.72f, noise));
            return {water, water};
        }
        case PuddleStyle::RutsAndPatchy: {
            const Puddle ruts = hasLanes ? GetRuts() : Puddle{0.0f, 0.0f};
            const Puddle patches = Fill(_noise.GetThree(_scaled));
            return {std::max(ruts.coverage, patches.coverage), std::max(ruts.depth, patches.depth)};
        }
        default:
            return GetPatches();
        }
    }

    float GetDampCover() const {
        const engine::ShaderValues& globals = ShaderGlobals::Get();
        const float wetness = Clamp01(globals.GetFloat("_Wetness"));
        const float film = globals.GetFloat("_BaseWetness") * Smooth(4.0f * wetness);
        const float patches = Smooth(3.0f * (_noise.GetTwo(_scaled * 0.6f) + 1.8f * wetness - 0.9f));
        return std::min(std::max(Smooth(wetness / 0.05f) * patches, film), 0.82f);
    }

private:
    // Water stands where the ground lies low; more rain reaches higher.
    Puddle Fill(float low) const {
        const float above = low - _threshold;
        return {Smooth(above * _edge), Clamp01(above / std::max(1.0f - _threshold, 0.001f))};
    }

    Puddle GetPatches() const {
        const Vector2 place = _scaled * 0.6f;
        const Vector2 bend{_noise.Get(place + Vector2{11.3f, 11.3f}) - 0.5f,
                           _noise.Get(place + Vector2{47.1f, 47.1f}) - 0.5f};
        return Fill(_noise.GetThree(place + bend * 1.7f));
    }

    // Two tracks in each lane, where wheels have worn the road.
    Puddle GetRuts() const {
        constexpr float lane = 4.375f, left = 1.3375f, right = 3.0375f; // metres
        const float lanes = _uv.x * _width / lane;
        const float number = std::floor(lanes);
        const float across = (lanes - number) * lane;
        const float seed = (2.0f * number + (across > 0.5f * lane ? 1.0f : 0.0f)) * 7.31f;
        const float away = std::min(std::fabs(across - left), std::fabs(across - right));
        const float frayed = std::fabs(away + 0.09f * (_noise.GetTwo(_place * 1.7f) - 0.5f) +
                                       0.04f * (_noise.GetTwo(_place * 5.5f) - 0.5f));
        const float width = (0.45f * _noise.GetTwo({0.05f * _place.x, 0.22f * _place.y}) + 0.55f) * 2.5f;
        const float share = Clamp01(frayed / std::max(width, 0.05f));
        const float along = _noise.GetTwo({0.03f * _place.x + seed, 0.1f * _place.y + seed});
        const float water = (0.45f * along + 0.55f) * std::pow(1.0f - share, 1.4f);
        const float patches = 0.45f * _noise.GetTwo(_place * 0.14f) + 0.55f;
        const float rim = (1.0f - Smooth(0.6f, 1.8f, share)) * 0.26f * _grown;
        return {_gate * std::max(Clamp01(patches * water * _grown), rim),
                _gate * Clamp01(patches * water * water * _grown)};
    }

    // Along both edges and the middle of the road.
    Puddle GetGutters() const {
        const float across = _uv.x * _width;
        const float away = std::min(std::min(across, _width - across) - 0.3f, std::fabs(across - 0.5f * _width) - 2.7f);
        const float frayed =
            away + 0.12f * (_noise.GetTwo(_place * 1.9f) - 0.5f) + 0.04f * (_noise.GetTwo(_place * 6.0f) - 0.5f);
        const float along = _noise.GetTwo({0.06f * _place.x, 0.2f * _place.y});
        const float grown = _grown * (0.65f * along + 0.35f);
        const float share = Clamp01(frayed / std::max((1.6f * grown + 0.35f) * 2.4f, 0.05f));
        const float water = (0.55f * grown + 0.45f) * std::pow(1.0f - share, 1.3f);
        const float rim = (1.0f - Smooth(0.55f, 1.9f, share)) * 0.26f;
        return {_gate * std::max(water, rim), _gate * std::min(water * water, 1.0f)};
    }

    PuddleNoise _noise;
    Vector2 _place, _uv;
    float _width;
    float _edge;
    Vector2 _scaled;
    float _wetness = 0.0f, _grown = 0.0f, _threshold = 0.0f, _gate = 0.0f;
};

} // namespace

WaterSample RoadWaterSampler::Sample(Vector2 worldXZ, Vector2 uv, float mPerUv, const Material* mat, float normalY) {
    const MatKnobs knobs = MatKnobs::For(mat);
    const float forAll = ShaderGlobals::Get().GetFloat("_PuddleStyleRoad");
    const float style = forAll >= 0.0f ? forAll : knobs.style;
    const PuddlePattern pattern(worldXZ, uv, mPerUv, knobs);
    const Puddle puddle = pattern.Get(static_cast<PuddleStyle>(engine::TruncateToInt(style + 0.5)));
    const float level = Smooth(knobs.slope, knobs.slope + (1.0f - knobs.slope) * 0.75f, Clamp01(normalY));
    const float coverage = level * puddle.coverage;
    return {coverage, puddle.depth, Smooth(0.3f, 0.65f, coverage), pattern.GetDampCover()};
}

WaterSample RoadWaterSampler::SampleWorldOnly(Vector2 worldXZ, const Material* mat, float normalY) {
    return Sample(worldXZ, Vector2::Zero(), 2.0f * widestRoad, mat, normalY);
}

float RoadWaterSampler::GetGlobalWetness() { return ShaderGlobals::Get().GetFloat("_Wetness"); }

} // namespace weatherfx
