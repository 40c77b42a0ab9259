// What rain does to the ground, and where it doesn't come. Needs frame.glsl.

uniform mat4 _SW_CabinWorldToLocal; // of the player's bus
uniform vec4 _SW_CabinHalf;        // its half size; 0 without a bus

bool IsInside(vec3 offset) {
    return all(lessThan(abs((_SW_CabinWorldToLocal * vec4(offset + cameraPosition.xyz, 1.0)).xyz), _SW_CabinHalf.xyz));
}

uniform float _RoofCount;
// Two for each of the nearest: its middle and half its width; cosine and sine of its turn, and half its length.
uniform vec4 _Roofs[8];

// 1 in the open, 0 below a roof.
float GetOpenness(vec3 offset) {
    float open = 1.0;
    int i = 0;
    do { // asks at its end, as in light.glsl
        vec4 roof = _Roofs[2 * i];
        vec4 turn = _Roofs[2 * i + 1];
        vec3 away = offset + (cameraPosition.xyz - roof.xyz);
        vec2 inside = vec2(turn.x * away.x - turn.y * away.z, turn.y * away.x + turn.x * away.z);
        vec2 beyond = abs(inside) - vec2(roof.w, turn.z);
        open = min(open, max(smoothstep(-0.7, 0.1, max(beyond.x, beyond.y)), step(0.0, away.y)));
    } while (++i < int(_RoofCount));
    return _RoofCount > 0.0 ? open : 1.0;
}

#include "puddles.glsl"

uniform float _WFX_PuddleFadeNear; // metres from the eye
uniform float _WFX_PuddleFadeFar;
uniform float _WFX_PuddleFarAlpha; // what is left of a puddle there
uniform float _WFX_ReflMaxWeight;  // most that a puddle mirrors

uniform float _SnowAmount; // 0..1

// What the weather has done to the ground: all 0..1.
struct Water {
    float film;
    float puddle;
    float snow; // last of all where water stands
};

// `coverage` is that of the puddle's pattern; slopes hold none.
Water GetWater(vec3 position, vec3 offset, vec3 normal, float coverage) {
    float level = smoothstep(_PuddleSlope, mix(_PuddleSlope, 1.0, 0.75), normal.y);
    float fade = smoothstep(_WFX_PuddleFadeNear, _WFX_PuddleFadeFar, length(offset));
    float open = GetOpenness(offset);
    float snow = clamp(1.6 * _SnowAmount - 0.6 * coverage, 0.0, 1.0) * smoothstep(0.55, 0.9, normal.y);
    float puddle = coverage * level * mix(1.0, _WFX_PuddleFarAlpha, fade);
    return Water(open * GetDampCover(position.xz) / 0.82, open * puddle, open * snow);
}

uniform float _RippleStrength;
uniform float _RippleFadeFar; // metres from the eye
uniform float _RainRippleR;   // 0 without rings
uniform float _RainIntensity; // how strong those of drops are
#pragma default(_RainIntensity, 1)
uniform float _RippleScale; // the larger, the nearer drop to drop
#pragma default(_RippleScale, 2.125)
uniform float _ModTime; // seconds in which ten drops fall on each place
#pragma default(_ModTime, 8)
uniform float _RippleColTaps; // fours of rings by wheels
#pragma default(_RippleColTaps, 3)
uniform float _RippleColWidth; // of such a ring
#pragma default(_RippleColWidth, 0.24)
uniform float _RippleColStrength;
#pragma default(_RippleColStrength, 0.21)

uniform float _ColRippleCount;
uniform vec4 _ColRipples[12]; // x and z, when it began, and how deep the puddle is
uniform vec4 _ColWake;        // a vehicle that ploughs through one: its place, and where it goes
uniform float _ColWakeSpeed;  // 0..1

// How wheels lean the water at a place.
vec2 GetWheelWaves(vec2 place) {
    const float life = 1.5, speed = 1.1; // seconds, metres a second
    vec2 lean = vec2(0.0);
    int i = 0;
    do { // without any ring the first one is flat
        vec2 away = place - _ColRipples[i].xy;
        float age = timeAndExposure.x - _ColRipples[i].z;
        float reach = length(away) + 0.01;
        float behind = (reach - age * speed - 0.25) * (0.24 / _RippleColWidth);
        float ring = sin(behind * 16.0) * exp(-behind * behind * 14.0) * clamp(1.0 - age / life, 0.0, 1.0);
        lean += away / reach * (ring * _ColRipples[i].w);
    } while (++i < int(min(_ColRippleCount, 4.0 * _RippleColTaps)));
    vec2 away = place - _ColWake.xy;
    float ahead = dot(away, _ColWake.zw);
    float side = abs(dot(away, vec2(-_ColWake.w, _ColWake.z)));
    float wave = sin((side + 0.35 * ahead) * 7.0) * exp(-abs(side + 0.35 * ahead - 1.6) * 1.8) * smoothstep(-9.0, 0.0, ahead) * step(ahead, 5.0);
    return lean + vec2(-_ColWake.w, _ColWake.z) * (0.7 * wave * _ColWakeSpeed);
}

#ifdef FRAGMENT
// Drops make rings, whose sides lean outwards: so the near and the far one mirror different things.
vec3 GetDropWaves(vec3 view, vec2 place) {
    float size = 0.7225 / _RippleScale; // metres from drop to drop
    vec2 drop = textureLod(_BakedNoiseTex, place / size * _BakedNoiseInvPeriod, 0.0).ba; // how far away, and when
    float age = fract(timeAndExposure.x * (10.0 / _ModTime) + drop.y);
    float ring = smoothstep(0.16, 0.0, abs(drop.x - age)) * (1.0 - age) * step(drop.x, 0.99);
    float pixel = max(fwidth(drop.x), 1e-4);
    float side = clamp(1.5 * dFdy(drop.x) / pixel, -1.0, 1.0) * smoothstep(0.5, 0.12, pixel); // 0 when too small to see
    return vec3(view.x, 0.0, view.z) * (0.35 * ring * side);
}

// How drops and wheels lean the water of a puddle.
vec3 GetWaves(vec3 view, vec2 place, float distance, float puddle) {
    float rain = _RippleStrength * _RainIntensity * smoothstep(_RippleFadeFar, 0.3 * _RippleFadeFar, distance);
    vec2 stirred = GetWheelWaves(place) * (0.76 * _RippleColStrength);
    return (GetDropWaves(view, place) * rain + vec3(stirred.x, 0.0, stirred.y)) * (puddle * _RainRippleR);
}
#endif

// Share of the sky that the ground mirrors, from a film of water to a puddle.
float GetWaterMirror(vec3 view, vec3 normal, float puddle) {
    float grazing = 1.0 - max(-dot(view, normal), 0.0);
    return min((0.09 + 0.6 * grazing * grazing * grazing) * mix(0.28, 1.0, puddle), _WFX_ReflMaxWeight);
}
