// Pictures and plain rectangles of the interface.

#include "interface.glsl"

#ifdef VERTEX
layout(location = 0) in vec4 corner; // place and uv
layout(location = 7) in vec4 cornerColor;

out vec2 uv;
out vec4 color;

void main() {
    uv = corner.zw;
    color = cornerColor;
    gl_Position = _ToClip * vec4(corner.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 uv;
in vec4 color;

void main() { ShowColor(GetPicture(uv) * color); }
#endif
