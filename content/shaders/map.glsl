// What lies on a map: flat colours that neither light nor weather changes.

#include "fog.glsl"
#define ApplyFog(color, offset) (color)
#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.emission = surface.color;
    surface.color = vec3(0.0);
}
#endif
