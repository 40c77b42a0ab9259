// Houses and trees on the map of the country: their own colours where the company may work, paper elsewhere. Trees, whose
// corners have an alpha of 0, only grow on painted land. What has no place on the map, as a bus, is always painted: its
// tint says so.

#define POSES_VERTICES
#include "surface.glsl"
#include "countrystates.glsl"

#ifdef VERTEX
void PoseVertex(inout vec3 position, inout vec3 normal) {
    if (vertexColor.a == 0.0 && GetPainted(position.xz) < 0.55) {
        position.y = -9.0; // below the sea
    }
}
#endif

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    if (surface.uv.x > 9.0) { // walls have windows, as long as one can see them
        vec2 pane = abs(fract(surface.uv) - 0.5);
        float pixel = fwidth(surface.uv.x) + fwidth(surface.uv.y);
        float window = smoothstep(0.20 + pixel, 0.20 - pixel, pane.x) * smoothstep(0.24 + pixel, 0.24 - pixel, pane.y);
        surface.color = mix(surface.color, surface.color * vec3(0.24, 0.28, 0.36), window * (1.0 - smoothstep(0.25, 0.7, pixel)));
    }
    float painted = surface.tint.a < 0.5 ? 1.0 : smoothstep(0.4, 0.6, GetPainted(surface.objectPosition.xz));
    surface.translucency = 0.35 * (1.0 - painted); // paper
    surface.color = mix(vec3(0.640, 0.580, 0.490), surface.color, painted);
    surface.alpha = 1.0;
}
#endif
