// Where water stands on roads and soil. Needs frame.glsl. game/weatherfx/wet/RoadWaterSampler.cpp counts the same
// puddles: whoever changes a pattern changes both.

uniform sampler2D _BakedNoiseTex; // see noisebake.glsl
uniform vec4 _BakedNoiseOffset;   // another one in each ride
uniform float _BakedNoiseInvPeriod;
uniform sampler2D _BakedGroundTex; // see groundbake.glsl
uniform float _PuddleAmount;
uniform float _BaseWetness;
uniform float _Wetness; // of things that aren't as wet as the ground; below 0 they are
#pragma default(_Wetness, -1)
uniform float _PuddleStyleRoad; // see puddlestyles.glsl
uniform float _PuddleStyleTerrain;

// Of a surface.
uniform float _PuddleScale;
#pragma default(_PuddleScale, 0.08)
uniform float _PuddleEdge;
#pragma default(_PuddleEdge, 4)
uniform float _PuddleSlope; // steeper ones hold none
#pragma default(_PuddleSlope, 0.985)

vec2 GetTwoNoises(vec2 place) {
    return textureLod(_BakedNoiseTex, place * _BakedNoiseInvPeriod + _BakedNoiseOffset.xy, 0.0).rg;
}

float GetNoise(vec2 place) { return GetTwoNoises(place).r; }

// Whole numbers, so that these repeat as the noise does.
float GetNoiseOfTwo(vec2 place) { return 0.6 * GetNoise(place) + 0.4 * GetNoise(2.0 * place); }

float GetNoiseOfThree(vec2 place) {
    return 0.55 * GetNoise(place) + 0.3 * GetNoise(2.0 * place) + 0.15 * GetNoise(4.0 * place);
}

float Smooth(float value) { return smoothstep(0.0, 1.0, value); }

float GetWetness() { return _Wetness < 0.0 ? weather.x : _Wetness; }

float GetPuddleWetness() { return clamp(GetWetness() * _PuddleAmount, 0.0, 1.0); }

// Coverage and depth, 0..1.
vec2 FillPuddle(float low) {
    float threshold = 1.0 - 0.65 * GetPuddleWetness();
    float above = low - threshold;
    return vec2(Smooth(above * _PuddleEdge), clamp(above / max(1.0 - threshold, 0.001), 0.0, 1.0));
}

// How low the ground lies, and how well it holds a film of water, both 0..1.
vec2 GetGround(vec2 place) {
    return textureLod(_BakedGroundTex, 0.6 * _PuddleScale * _BakedNoiseInvPeriod * place, 0.0).rg;
}

vec2 GetPatches(vec2 place) { return FillPuddle(GetGround(place).r); }

// The film between puddles, 0..0.82.
float GetDampCover(vec2 place) {
    float wetness = GetWetness();
    float film = _BaseWetness * Smooth(4.0 * wetness);
    float patches = Smooth(3.0 * (GetGround(place).g + 1.8 * wetness - 0.9));
    return min(max(Smooth(wetness / 0.05) * patches, film), 0.82);
}

#ifdef PUDDLE_STYLES
#include "puddlestyles.glsl"
#else
// `across` goes from 0 to 1 over a road of `width` metres.
vec2 GetPuddlePattern(float style, vec2 place, vec2 across, float width) { return GetPatches(place); }
#endif
