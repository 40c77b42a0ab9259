// A guide that shows through whatever stands before it, as the bus that is to halt there: from near by, and only while
// its object's user value is 1.

#define MOVES_VERTICES
#include "surface.glsl"

const float nearer = 0.05; // to the eye: so it covers the same part of the picture

#ifdef VERTEX
void MoveVertex(inout vec3 offset, Vertex vertex) {
    offset *= instanceBits.y == 1u ? nearer : 0.0;
}
#endif

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.emission = surface.color;
    surface.color = vec3(0.0);
    surface.alpha *= 0.8 * (1.0 - smoothstep(30.0, 40.0, length(surface.offset) / nearer)); // metres
}
#endif
