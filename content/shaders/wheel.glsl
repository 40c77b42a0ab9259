// The wheels of a bus: surfaces of a town, under the mud that they throw up.

#include "surface.glsl"
#include "dirt.glsl"

uniform sampler2DArray _Surfaces;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec4 picture = ReadColor(_Surfaces, vec3(surface.uv, floor(surface.vertexColor.a * 255.0 + 0.5)));
    surface.color *= picture.rgb;
    float gloss = 1.0 - picture.a;
    float patches = texture(_NoiseTex, surface.objectPosition.yz * 0.9).r;
    float clods = texture(_NoiseTex, surface.objectPosition.yz * 3.1 + surface.objectPosition.x).r;
    float mud = GetDirtLevel(surface.userValue, 0u) * smoothstep(0.40, 0.62, 0.6 * patches + 0.4 * clods);
    float dust = GetDirtLevel(surface.userValue, 1u) * (0.10 + 0.25 * clods); // rubber shows through
    surface.color = mix(surface.color, ToLight(dustColor), dust);
    surface.color = mix(surface.color, ToLight(mudColor) * (0.5 + 0.9 * clods), 0.8 * mud);
    gloss *= 1.0 - max(mud, dust);
    surface.smoothness = 0.9 * gloss;
    surface.reflectivity = 0.14 * gloss * gloss;
}
#endif
