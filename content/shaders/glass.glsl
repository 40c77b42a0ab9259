// Panes that are looked through, from both sides. Drawn after all solid things.

#include "surface.glsl"
#include "dirt.glsl"

uniform vec4 _Color; // its alpha is what the pane holds back
#pragma default(_Color, 0.09, 0.12, 0.13, 0.34)

uniform vec4 _Wipers; // of a windscreen, across and up: the hinges of both arms, and their height
#pragma default(_Wipers, 0, 0, -1, 0)

#ifdef FRAGMENT
// 1 in the middle of what the wipers reach, and -1 at the rim of it, where they leave what they gather.
float GetSweep(vec2 place) {
    const float inner = 0.25, outer = 0.93, rim = 0.025; // metres
    float sweep = 0.0;
    for (int arm = 0; arm < 2; ++arm) {
        vec2 away = place - vec2(arm == 0 ? _Wipers.x : _Wipers.y, _Wipers.z);
        float reach = length(away);
        float angle = atan(away.x, away.y);
        float isWithin = step(-0.21, angle) * step(angle, 1.36) * step(inner, reach);
        sweep = max(sweep, isWithin * (1.0 - smoothstep(outer, outer + 0.01, reach)));
        sweep -= isWithin * step(outer, reach) * step(reach, outer + rim) * step(sweep, 0.0);
    }
    return sweep;
}

// Returns how much of the view it takes.
float AddDust(inout Surface surface) {
    vec3 place = surface.objectPosition;
    vec2 side = vec2(place.z + place.x, place.y);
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

void DescribeSurface(inout Surface surface) {
    float grazing = 1.0 - abs(dot(surface.view, surface.normal));
    float mirrored = mix(0.06, 1.0, pow(grazing, 5.0));
    surface.color = ToLight(_Color.rgb);
    surface.alpha = mirrored + (1.0 - mirrored) * _Color.a;
    surface.smoothness = 1.0;
    surface.glint = 0.2;
    surface.reflectivity = 0.06 / mix(0.06, 1.0, _Color.a); // what is mirrored doesn't fade with the alpha
    if (surface.userValue != 0u) {
        float cover = AddDust(surface);
        surface.color = mix(surface.color, ToLight(dustColor), cover / max(surface.alpha + cover, 0.01));
        surface.alpha = mix(surface.alpha, 1.0, cover);
        surface.smoothness = mix(surface.smoothness, 0.2, cover);
        surface.reflectivity *= 1.0 - cover;
    }
}
#endif
