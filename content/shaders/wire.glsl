// Cables and ropes. Thinner than a pixel they get paler, where others would break up into dashes.

#define MOVES_VERTICES
#include "surface.glsl"

uniform float _Radius; // metres, of the mesh

// Metres from the middle at which a cable of three sides still covers a whole pixel.
float GetLeastRadius(vec3 offset) {
    return 1.9 * dot(offset, cameraForward.xyz) * length(clipToDirection[1].xyz) * pictureSize.w;
}

void MoveVertex(inout vec3 offset, Vertex vertex) {
    offset += vertex.normal * max(GetLeastRadius(offset) - _Radius, 0.0);
}

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.alpha *= clamp(_Radius / max(GetLeastRadius(surface.offset), 1e-5), 0.0, 1.0);
}
#endif
