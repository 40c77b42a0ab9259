// Lines for developers. Their meshes have no width: it is the same number of pixels at any distance.

#define MOVES_VERTICES
#include "surface.glsl"

#ifdef VERTEX
void MoveVertex(inout vec3 offset, Vertex vertex) {
    const float radius = 0.8; // pixels
    vec3 outwards = vec3(dot(instanceRow0.xyz, vertex.normal), dot(instanceRow1.xyz, vertex.normal),
                         dot(instanceRow2.xyz, vertex.normal));
    float pixel = 2.0 * dot(offset, cameraForward.xyz) * length(clipToDirection[1].xyz) * pictureSize.w;
    offset += outwards * (radius * max(pixel, 0.0));
}
#endif

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.emission = surface.color;
    surface.color = vec3(0.0);
}
#endif
