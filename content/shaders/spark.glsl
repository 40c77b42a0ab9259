// A spark: light of its own, added to what is behind it. Alpha of the tint says how strong it is.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    float light = max(1.0 - length(surface.uv * 2.0 - 1.0), 0.0);
    light *= light;
    light = light * light + 0.06 * light; // white hot in the middle, and a halo of its colour
    surface.alpha = 0.004;
    surface.emission = ToLight(surface.tint.rgb) * (light * surface.tint.a / surface.alpha);
    surface.color = vec3(0.0);
}
#endif
