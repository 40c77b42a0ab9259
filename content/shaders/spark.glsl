// A spark: light of its own, added to what is behind it. Alpha of the tint says how strong it is.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    float away = length(surface.uv * 2.0 - 1.0);
    float light = max(1.0 - away, 0.0);
    light *= light * (1.0 + 3.0 * smoothstep(0.35, 0.0, away)); // white hot in the middle
    surface.alpha = 0.004;
    surface.emission = ToLight(surface.tint.rgb) * (light * surface.tint.a / surface.alpha);
    surface.color = vec3(0.0);
}
#endif
