// Glass mirrors what the picture shows, where that is known, instead of the plain sky. Needs surface.glsl.

#include "search.glsl"

#ifdef WFX_SSR_ON
uniform float _SSRFromResult; // 0 for panes that one looks out of
#pragma default(_SSRFromResult, 1)

void MirrorPicture(inout Surface surface) {
    if (_SSRFromResult == 0.0) {
        return; // without it, all of the windscreen would be searched for in vain
    }
    vec3 direction = reflect(surface.view, surface.normal);
    Found found = FindInPicture(surface.offset, direction, 0.4);
    vec3 instead = found.light - GetReflection(direction, 1.0 - surface.smoothness);
    surface.emission += instead * (found.share * _SSRFromResult * GetMirroredShare(surface));
}
#else
void MirrorPicture(inout Surface surface) {}
#endif
