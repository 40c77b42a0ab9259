// Open land: soil, grass where it grows, and woods seen from afar. Red and green of a vertex say how much of each.

#include "surface.glsl"

uniform sampler2DArray _Surfaces;
uniform float _Soil; // numbers of surfaces
uniform float _Turf;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec2 place = surface.position.xz;
    float coarse = texture(_NoiseTex, place * 0.008).r;
    float middle = texture(_NoiseTex, place * 0.043).r;
    float fine = texture(_NoiseTex, place * 0.27).r;
    vec2 cover = sqrt(surface.vertexColor.rg);

    vec3 soil = texture(_Surfaces, vec3(place * 0.25, _Soil)).rgb;
    vec3 turf = texture(_Surfaces, vec3(place * 0.25, _Turf)).rgb;
    float grass = smoothstep(0.40, 0.60, cover.r + (middle - 0.5) * 0.9 + (fine - 0.5) * 0.35);
    vec3 color = mix(soil, turf, grass) * (0.72 + 0.56 * coarse);
    vec3 woods = vec3(0.030, 0.052, 0.016) * (0.6 + 0.9 * fine);
    surface.color = mix(color, woods, smoothstep(0.45, 0.6, cover.g + (middle - 0.5) * 0.7));
}
#endif
