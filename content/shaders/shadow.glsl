// The shadow pass of everything that is solid all through.

#include "frame.glsl"
#include "instance.glsl"

#ifdef VERTEX
void main() { gl_Position = offsetToClip * vec4(ToOffset(vertexPosition), 1.0); }
#endif

#ifdef FRAGMENT
void main() {}
#endif
