// Houses, pavements, poles, parked vehicles: everything that is made of the surfaces of a town. The alpha of a vertex is
// the number of its surface; the alpha of the surface's picture says how dull it is.

#include "surface.glsl"

uniform sampler2DArray _Surfaces;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    float layer = floor(surface.vertexColor.a * 255.0 + 0.5);
    vec4 picture = texture(_Surfaces, vec3(surface.uv, layer));
    surface.color *= picture.rgb;
    float gloss = 1.0 - picture.a;
    surface.smoothness = 0.9 * gloss;
    surface.reflectivity = 0.14 * gloss * gloss;
}
#endif
