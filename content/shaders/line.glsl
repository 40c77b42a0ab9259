// Lines for developers. Their meshes have no width: it is the same number of pixels at any distance.

#define MOVES_VERTICES
#include "surface.glsl"

#ifdef VERTEX
void MoveVertex(inout vec3 offset, Vertex vertex) {
    const float radius = 0.8; // pixels
    float pixel = 2.0 * dot(offset, cameraForward.xyz) * length(clipToDirection[1].xyz) * pictureSize.w;
    offset += Turn(vertex.normal) * (radius * max(pixel, 0.0));
}
#endif

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.emission = surface.color;
    surface.color = vec3(0.0);
}
#endif
