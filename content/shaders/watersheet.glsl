// Water that a wheel throws aside: a thin wall, thick at its foot and torn into fingers above. It tears further as it
// fades.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec2 place = surface.uv;
    float across = (place.x - 0.5) / (0.28 + 0.22 * place.y); // it opens like a fan
    float seed = 57.3 * surface.objectScale.x / surface.objectScale.y; // stays while it grows: no two look alike
    float along = 0.5 * surface.objectScale.x * across;
    float fingers = texture(_NoiseTex, vec2(0.45 * along + seed, 0.3 * seed)).r;
    float drops = texture(_NoiseTex, vec2(1.6 * along, 0.9 * place.y) + seed).r;
    float top = (0.25 + 1.1 * fingers) * sqrt(max(1.0 - across * across, 0.0));
    float height = place.y / max(top, 0.05);
    float torn = clamp(height * height + 0.7 * (0.8 - surface.alpha), 0.0, 1.0);
    float foot = smoothstep(0.0, 0.35, place.y + 0.4 * (drops - 0.5));
    surface.alpha *= smoothstep(1.0, 0.2, height) * foot * mix(0.5 + 0.5 * fingers, smoothstep(0.35, 0.65, drops), torn);
    surface.normal = vec3(0.0, 1.0, 0.0);
    surface.translucency = 0.6;
}
#endif
