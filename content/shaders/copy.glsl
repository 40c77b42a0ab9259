// One texture into another, as it is.

#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex;

layout(location = 0) out vec4 pixel;

void main() { pixel = textureLod(_MainTex, uv, 0.0); }
#endif
