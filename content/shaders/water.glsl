// Rivers, lakes and the sea. Red of a vertex says how deep it is, green whether it is salty.

#include "surface.glsl"

#ifdef FRAGMENT

vec2 GetRipples(vec2 place, float scale, vec2 drift) {
    vec2 at = place * scale + drift * timeAndExposure.x;
    float here = texture(_NoiseTex, at).r;
    return vec2(here - texture(_NoiseTex, at + vec2(0.012, 0.0)).r, here - texture(_NoiseTex, at + vec2(0.0, 0.012)).r);
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.position.xz;
    float distance = length(surface.offset);
    float salty = surface.vertexColor.g;
    vec2 ripples = GetRipples(place, 0.031, vec2(0.006, 0.004)) * 1.5 + GetRipples(place, 0.13, vec2(-0.014, 0.02)) / (1.0 + distance * 0.012);
    ripples *= 0.9 / (1.0 + 0.006 * distance); // or far waves would mirror the ground
    surface.normal = normalize(vec3(ripples.x, 1.0, ripples.y));
    float depth = sqrt(surface.vertexColor.r);
    vec3 shallow = mix(vec3(0.115, 0.105, 0.060), vec3(0.120, 0.260, 0.230), salty);
    vec3 deep = mix(vec3(0.030, 0.052, 0.042), vec3(0.010, 0.085, 0.125), salty);
    surface.color = mix(shallow, deep, smoothstep(0.1, 0.9, depth));
    float wave = texture(_NoiseTex, place * vec2(0.021) + timeAndExposure.x * vec2(0.004, 0.0)).r;
    float surf = smoothstep(0.035, 0.0, abs(depth - 0.16 - 0.22 * wave)) * salty;
    surface.color = mix(surface.color, vec3(0.72), surf * smoothstep(0.35, 0.6, texture(_NoiseTex, place * 0.11).r));
    surface.smoothness = 0.92;
    surface.reflectivity = 0.05;
    surface.glint = 0.6;
}

#endif
