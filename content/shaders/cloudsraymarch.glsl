// Clouds as volumes, marched through at a part of the picture's size. Red, green and blue are how much light they send
// to the eye from the east, the west and above, alpha is what they hide: sky.glsl lights them like painted ones.

#include "finenoise.glsl"
#include "sky.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform vec4 _SW_CloudPassParams;   // where in its first step each march begins, 0..1
uniform vec4 _SW_CloudParams;       // coverage, density, kind, height above the ground
uniform sampler2DArray _CloudShape; // see CloudVolume.h
uniform sampler2DArray _CloudDetail;
uniform sampler2DArray _CloudLit;

layout(location = 0) out vec4 pixel;

// CloudVolume.cpp has the same.
const float size = 12800.0; // metres, after which the clouds repeat
const float cell = 50.0;
const float layers = 24.0;
const float reach = 800.0;

const float knobs = 64.0;
const float knobSize = size / 16.0; // after which the small knobs repeat
const float knobDepth = 130.0;      // how deep the creases between them are
const float knobMean = 0.62;

// Textures hold layers in pairs.
float Read(sampler2DArray volume, vec2 place, float layer) {
    float low = floor(layer);
    vec2 pair = textureLod(volume, vec3(place, low), 0.0).rg;
    return mix(pair.r, pair.g, layer - low);
}

// How deep in a cloud a place is, in metres; below 0 outside.
float GetDepth(vec3 place) {
    return (Read(_CloudShape, place.xz / size, max(place.y / cell - 0.5, 0.0)) - 0.5) * (2.0 * reach);
}

float GetKnob(vec3 place) {
    place /= knobSize;
    return Read(_CloudDetail, place.xz, fract(place.y) * knobs);
}

vec3 GetLight(vec3 place) {
    float layer = max(place.y / cell - 0.5, 0.0), low = floor(layer);
    vec3 below = textureLod(_CloudLit, vec3(place.xz / size, low), 0.0).rgb;
    return mix(below, textureLod(_CloudLit, vec3(place.xz / size, low + 1.0), 0.0).rgb, layer - low);
}

struct March {
    vec3 start;
    vec3 ray;
    float way; // from where on along the ray, and up to where
    float end;
    float chance; // 0..1
    float grown;  // metres that each heap gains on all sides
};

struct Seen {
    vec3 place; // what hides most
    float cover;
};

// On through clear air, in long steps, up to where knobs may be; gives back the depth there.
float CrossClearAir(inout March march) {
    const float nearKnobs = 60.0;
    for (int i = 0; i < 32; ++i) {
        float depth = GetDepth(march.start + march.ray * march.way) + march.grown;
        if (depth > -nearKnobs || march.way > march.end) {
            return depth;
        }
        march.way += max(-0.9 * (depth + 0.5 * nearKnobs), 0.012 * march.way);
    }
    return -reach;
}

Seen Go(March march) {
    const float leastClear = 0.05; // where the march ends; what is left counts as none, or the moon would shine through
    Seen seen = Seen(march.start, 0.0);
    float clear = 1.0, most = 0.0;
    for (int i = 0; i < 32 && clear > leastClear && march.way < march.end; ++i) {
        float depth = CrossClearAir(march);
        vec3 place = march.start + march.ray * march.way;
        float inside = depth + (GetKnob(place) - knobMean) * knobDepth;
        float stride = max(-0.8 * inside, 30.0 + 0.012 * march.way) * (0.8 + 0.4 * march.chance);
        float hidden = clear * (1.0 - exp(-clamp(inside * 0.016, 0.0, 1.0) * stride * 0.035));
        seen.place = hidden > most ? place : seen.place;
        most = max(hidden, most);
        clear -= hidden;
        march.way += stride;
    }
    seen.cover = min((1.0 - clear) / (1.0 - leastClear), 1.0);
    return seen;
}

// Knobs shade the creases behind them.
float GetRelief(vec3 place) {
    vec3 sunWay = normalize(vec3(sunPlace.x, max(sunPlace.y, 0.1), sunPlace.z));
    float knob = GetKnob(place);
    return clamp(0.75 + 0.9 * (knob - knobMean) + 1.6 * (knob - GetKnob(place + sunWay * 45.0)), 0.2, 1.25);
}

void main() {
    vec3 view = normalize((clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz);
    if (view.y < 0.01 || GetHeapShare() < 0.02) {
        pixel = vec4(0.0);
        return;
    }
    float bottom = max(_SW_CloudParams.w, 600.0) - 300.0;
    float rise = view.y + 0.028; // the earth is round: clouds come down to the horizon
    // Neighbours begin elsewhere, so that steps don't show as bands.
    float chance = fract(GetFineNoise() + _SW_CloudPassParams.x);
    float way = bottom / rise;
    vec3 start = vec3(cameraPosition.x - cloudWind.x * size, -bottom, cameraPosition.z - cloudWind.y * size);
    float first = way + chance * (30.0 + 0.008 * way), end = way + cell * layers / rise;
    float grown = 300.0 * (_SW_CloudParams.x - 0.5);
    Seen seen = Go(March(start, vec3(view.x, rise, view.z), first, end, chance, grown));
    vec3 light = GetLight(seen.place) * GetRelief(seen.place);
    pixel = vec4(light, 1.0) * (seen.cover * smoothstep(0.01, 0.05, view.y));
}
#endif
