// Rivers, lakes and the sea. Alpha of a vertex says how deep it is, a quarter being the shore; green whether it is salty.

#include "surface.glsl"

#ifdef FRAGMENT

vec2 GetRipples(vec2 place, float scale, vec2 drift) {
    vec2 at = place * scale + drift * timeAndExposure.x;
    float here = texture(_NoiseTex, at).r;
    return vec2(here - texture(_NoiseTex, at + vec2(0.012, 0.0)).r, here - texture(_NoiseTex, at + vec2(0.0, 0.012)).r);
}

// Crests roll towards the shore, sharp in front, and run out on the sand.
float GetSurf(vec2 place, float depth) {
    float swell = texture(_NoiseTex, place * 0.021).r;
    float behind = fract(depth * 5.0 + 1.4 * swell + timeAndExposure.x * 0.07);
    float crest = smoothstep(0.35, 0.0, behind) * smoothstep(0.7, 0.3, depth);
    float edge = smoothstep(0.06, 0.0, depth);
    float torn = smoothstep(0.35, 0.6, texture(_NoiseTex, place * 0.11 + timeAndExposure.x * 0.01).r);
    return max(edge, crest * torn);
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.position.xz;
    float distance = length(surface.offset);
    float salty = surface.vertexColor.g;
    vec2 ripples = GetRipples(place, 0.031, vec2(0.006, 0.004)) * 1.5 + GetRipples(place, 0.13, vec2(-0.014, 0.02)) / (1.0 + distance * 0.012);
    float depth = max(0.0, (surface.vertexColor.a - 0.25) / 0.75);
    ripples *= 0.9 / (1.0 + 0.006 * distance); // or far waves would mirror the ground
    ripples *= mix(smoothstep(-0.1, 0.5, depth), 1.0, salty); // a river is calm at its banks
    surface.normal = normalize(vec3(ripples.x, 1.0, ripples.y));
    vec3 shallow = mix(vec3(0.052, 0.062, 0.026), vec3(0.130, 0.330, 0.290), salty);
    vec3 deep = mix(vec3(0.030, 0.052, 0.042), vec3(0.010, 0.085, 0.125), salty);
    surface.color = mix(shallow, deep, smoothstep(0.1, 0.9, depth));
    if (salty > 0.0 && depth < 0.7) {
        surface.color = mix(surface.color, vec3(0.75), GetSurf(place, depth));
    }
    surface.smoothness = 0.92;
    surface.reflectivity = 0.05;
    surface.glint = 0.6;
    // The plane goes on behind the shore, and a beach lies hardly higher: waves run out there.
    float runOut = 0.03 * texture(_NoiseTex, place * 0.04 + timeAndExposure.x * 0.01).r;
    if (salty > 0.0 && surface.vertexColor.a < 0.25 - runOut) {
        discard;
    }
}

#endif
