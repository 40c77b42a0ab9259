// A box marked on the ground: a line along its edge, and slanted stripes within. The object's scale is its size in metres;
// its user value says how much it shines by itself, from 0 to 255.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    const float line = 0.14;   // metres
    const float period = 1.2;  // of the stripes
    vec2 place = (surface.uv - 0.5) * surface.objectScale.xz;
    vec2 toEdge = 0.5 * surface.objectScale.xz - abs(place);
    float pixel = max(fwidth(place.x) + fwidth(place.y), 1e-4);
    float edge = clamp((line - min(toEdge.x, toEdge.y)) / pixel + 0.5, 0.0, 1.0);
    float stripe = abs(fract((place.x + place.y) / period) - 0.5) * period;
    float within = mix(clamp((0.25 * period - stripe) / pixel + 0.5, 0.0, 1.0), 0.5, smoothstep(0.3, 0.8, pixel / period));
    float glow = float(surface.userValue) / 255.0;
    surface.alpha *= max(edge, 0.22 * within + 0.10);
    surface.emission = surface.color * (1.6 * glow);
    surface.color *= 1.0 - glow;
}
#endif
