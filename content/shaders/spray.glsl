// A soft spot of drops, steam or foam, as bright as what is around it. Large ones are torn, and go before they would hide
// the view. An alpha above 1 is thick smoke, with soft edges alone.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec2 place = surface.uv * 2.0 - 1.0;
    float round = 1.0 - smoothstep(0.25, 1.0, length(place));
    float size = surface.objectScale.x;
    vec3 position = surface.position;
    bool isFlat = abs(surface.normal.y) > 0.999; // on the road
    float torn = texture(_NoiseTex, (isFlat ? position.xz : vec2(position.x + position.z, position.y)) * 0.28).r;
    round *= mix(1.0, smoothstep(0.15, 0.75, torn), smoothstep(0.2, 0.6, size));
    surface.alpha = min(surface.alpha * round * smoothstep(0.45, 0.12, size / length(surface.offset)), 1.0);
    surface.normal = vec3(0.0, 1.0, 0.0);
    surface.translucency = 0.6;
}
#endif
