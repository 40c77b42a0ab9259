// The light of street lamps on a road, as far as no real light reaches. The alpha of a corner says how much falls there.

#include "surface.glsl"

uniform float _Night;
uniform vec4 _LampFocus; // w is how far from there lamps have real light
uniform float _LampFade;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    const vec3 lamp = vec3(1.0, 0.69, 0.35);
    const vec3 asphalt = vec3(0.064, 0.066, 0.073);
    const float brightest = 4.0;
    const float thin = 0.02; // it adds light and hides next to nothing
    float away = distance(surface.position, _LampFocus.xyz);
    float share = clamp((away - _LampFocus.w) / _LampFade + 1.0, 0.0, 1.0) * _Night;
    surface.color = vec3(0.0);
    surface.alpha = thin;
    surface.emission = lamp * asphalt * (surface.vertexColor.a * brightest * share / thin);
}
#endif
