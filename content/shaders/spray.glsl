// A soft spot of drops, steam or foam, as bright as what is around it.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec2 place = surface.uv * 2.0 - 1.0;
    float round = 1.0 - smoothstep(0.25, 1.0, length(place));
    surface.alpha *= round;
    surface.normal = vec3(0.0, 1.0, 0.0);
    surface.translucency = 0.6;
}
#endif
