// The shadow pass of everything that is solid all through.

#include "frame.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 4) in vec4 instanceRow0;
layout(location = 5) in vec4 instanceRow1;
layout(location = 6) in vec4 instanceRow2;

void main() {
    vec4 place = vec4(vertexPosition, 1.0);
    gl_Position = offsetToClip * vec4(dot(instanceRow0, place), dot(instanceRow1, place), dot(instanceRow2, place), 1.0);
}
#endif

#ifdef FRAGMENT
void main() {}
#endif
