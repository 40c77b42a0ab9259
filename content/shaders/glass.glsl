// Panes that are looked through, from both sides. Drawn after all solid things. Rain gathers on a windscreen until it is
// wiped.

#include "surface.glsl"
#include "dirt.glsl"

uniform vec4 _Color; // its alpha is what the pane holds back
#pragma default(_Color, 0.09, 0.12, 0.13, 0.34)

uniform float _Metallic; // share that it mirrors of what glass usually does
#pragma default(_Metallic, 1)
uniform float _Smoothness;
#pragma default(_Smoothness, 1)

uniform float _CrackStrength; // 0..1
uniform vec4 _CrackPlace;     // where it was hit, in the pane's own space

uniform vec4 _Wipers; // of a windscreen, across and up: the hinges of both arms, and their height
#pragma default(_Wipers, 0, 0, -1, 0)

#ifdef FRAGMENT
const float innerReach = 0.25, outerReach = 0.93; // of a blade, in metres
const float upright = -0.21, atRest = 1.36;       // its angles at both ends

// Angle and distance from the hinge of an arm.
vec2 GetTurnAndReach(vec2 place, int arm) {
    vec2 away = place - vec2(arm == 0 ? _Wipers.x : _Wipers.y, _Wipers.z);
    return vec2(atan(away.x, away.y), length(away));
}

#include "glassmirror.glsl"

#ifdef WET
#include "drops.glsl"

uniform vec4 _RainPlane;    // of a windscreen: its lowest corner, and 1 over its size
uniform float _ProjectTile; // of windows along the sides: metres after which drops repeat

void AddRain(inout Surface surface) {
    vec3 position = surface.objectPosition;
    vec2 side = abs(surface.objectNormal.x) > 0.5 ? position.zy : position.xy;
    vec2 place = _ProjectTile > 0.0 ? side / _ProjectTile : (position.xy - _RainPlane.xy) * _RainPlane.zw;
    vec4 wet = GetWetView(place, surface.offset);
    float alpha = mix(surface.alpha, 1.0, wet.a);
    float dry = surface.alpha * (1.0 - wet.a) / alpha;
    surface.color *= dry;
    surface.smoothness *= dry;
    surface.reflectivity *= dry;
    surface.emission = wet.rgb * (wet.a / alpha);
    surface.alpha = alpha;
}
#endif

// 1 in the middle of what the wipers reach, and -1 at the rim of it, where they leave what they gather.
float GetSweep(vec2 place) {
    const float rim = 0.025; // metres
    float sweep = 0.0;
    for (int arm = 0; arm < 2; ++arm) {
        vec2 blade = GetTurnAndReach(place, arm);
        float isWithin = step(upright, blade.x) * step(blade.x, atRest) * step(innerReach, blade.y);
        sweep = max(sweep, isWithin * (1.0 - smoothstep(outerReach, outerReach + 0.01, blade.y)));
        sweep -= isWithin * step(outerReach, blade.y) * step(blade.y, outerReach + rim) * step(sweep, 0.0);
    }
    return sweep;
}

// Returns how much of the view it takes.
float AddDust(inout Surface surface) {
    vec3 place = surface.objectPosition;
    vec2 side = vec2(place.z + place.x + 9.0 * surface.tint.r, place.y); // panes of one shape differ in their tint
    float patches = texture(_NoiseTex, side * vec2(0.31, 0.4)).r;
    float specks = texture(_NoiseTex, side * vec2(3.1, 2.3)).r;
    float cover = GetDirtLevel(surface.userValue, 2u) * (0.22 + 0.5 * patches * patches + 0.3 * smoothstep(0.62, 0.8, specks));
    float mud = GetDirtLevel(surface.userValue, 0u);
    cover += 0.5 * mud * (1.0 - smoothstep(0.9, 1.3 + 0.9 * mud, place.y + 0.7 * (specks - 0.5)));
    if (_Wipers.z > 0.0 && surface.objectNormal.z > 0.5) {
        float sweep = GetSweep(place.xy);
        float clear = GetDirtLevel(surface.userValue, 3u);
        cover *= sweep > 0.0 ? 1.0 - 0.93 * clear * sweep : 1.0 - 0.9 * clear * sweep;
    }
    return min(cover, 0.9);
}

float GetChance(float number) { return fract(sin(number * 12.9898 + 4.1) * 43758.5453); }

// A star of cracks around the place of the hit, joined by arcs.
void CrackPane(inout Surface surface) {
    const float spokes = 11.0;
    vec3 away = surface.objectPosition - _CrackPlace.xyz;
    vec2 place = vec2(abs(surface.objectNormal.x) > 0.5 ? away.z : away.x, away.y);
    float reach = length(place);
    float bend = textureLod(_NoiseTex, place * 0.9 + _CrackPlace.xz, 0.0).r - 0.5;
    float turn = (atan(place.y, place.x) / 6.2831853 + 0.5 + 0.06 * bend) * spokes;
    float spoke = floor(turn);
    float aside = abs(fract(turn) - 0.5 - 0.5 * (GetChance(spoke) - 0.5)) * reach * 6.2831853 / spokes;
    float line = smoothstep(0.007, 0.002, aside) * step(reach, 0.35 + 0.9 * GetChance(spoke + 20.0));
    float ring = abs(fract((reach + 0.05 * GetChance(spoke + 40.0) + 0.05 * bend) * 6.0) - 0.5) / 6.0;
    line = max(line, smoothstep(0.006, 0.002, ring) * step(reach, 0.12 + 0.4 * GetChance(spoke + 60.0)));
    line = max(line, 0.8 * smoothstep(0.07, 0.02, reach)) * _CrackStrength;
    surface.color = mix(surface.color, vec3(0.62, 0.68, 0.70), line);
    surface.alpha = mix(surface.alpha, 0.85, line);
    surface.smoothness = mix(surface.smoothness, 0.3, line);
}

void DescribeSurface(inout Surface surface) {
    float grazing = 1.0 - abs(dot(surface.view, surface.normal));
    float mirrored = _Metallic * mix(0.06, 1.0, pow(grazing, 5.0));
    surface.color = ToLight(_Color.rgb);
    surface.alpha = mirrored + (1.0 - mirrored) * _Color.a;
    surface.smoothness = _Smoothness;
    surface.glint = 0.2;
    surface.reflectivity = 0.06 * _Metallic / mix(0.06, 1.0, _Color.a); // what is mirrored doesn't fade with the alpha
    if (surface.userValue != 0u) {
        float cover = AddDust(surface);
        surface.color = mix(surface.color, ToLight(dustColor), cover / max(surface.alpha + cover, 0.01));
        surface.alpha = mix(surface.alpha, 1.0, cover);
        surface.smoothness = mix(surface.smoothness, 0.2, cover);
        surface.reflectivity *= 1.0 - cover;
    }
    if (_CrackStrength > 0.0) {
        CrackPane(surface);
    }
    MirrorPicture(surface);
#ifdef WET
    if (_RainStrength > 0.0) {
        AddRain(surface);
    }
#endif
}
#endif
