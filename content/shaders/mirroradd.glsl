// Adds what wet ground mirrors. The picture's own alpha says how much of it, as sharply as the ground was drawn.
// Keyword BY_MIRROR: the mirror says so itself, for targets that keep something else in their alpha.

#include "frame.glsl"

#ifdef VERTEX
out vec2 uv;

// Covers what lies below the horizon.
void main() {
    float horizon = clamp(-cameraForward.y / max(clipToDirection[1].y, 1e-3) + 0.02, -1.0, 1.0);
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? -2.0 - horizon : horizon);
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 uv;

uniform sampler2D _Mirror;

layout(location = 0) out vec4 pixel;

void main() {
    vec4 mirrored = textureLod(_Mirror, uv, 0.0);
#ifdef BY_MIRROR
    mirrored.rgb *= mirrored.a;
#endif
    pixel = vec4(mirrored.rgb, 0.0);
}
#endif
