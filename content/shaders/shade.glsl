// The soft dark patch under a vehicle.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec2 inwards = 1.0 - abs(surface.uv * 2.0 - 1.0);
    vec2 soft = smoothstep(vec2(0.0), 1.6 / surface.objectScale.xz, inwards); // 0.8 m on each side
    surface.color = vec3(0.0);
    surface.alpha = 0.72 * soft.x * soft.y;
}
#endif
