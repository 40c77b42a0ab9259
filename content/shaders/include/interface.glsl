// What the interface is drawn with, on the screen and in the world. A shader includes this file and writes both stages:
//
//   #include "interface.glsl"
//   #ifdef VERTEX
//   layout(location = 0) in vec4 corner;       // the first four floats of a corner
//   layout(location = 7) in vec4 cornerColor;
//   void main() { ...; gl_Position = _ToClip * vec4(corner.xy, 0.0, 1.0); }
//   #endif
//   #ifdef FRAGMENT
//   void main() { ShowColor(GetPicture(uv) * color); }
//   #endif

#include "target.glsl"

uniform mat4 _ToClip;
uniform sampler2D _MainTex;
uniform float _IsTextureSrgb; // then it is read as light

#ifdef FRAGMENT
layout(location = 0) out vec4 pixel;

vec4 GetPicture(vec2 uv) {
    vec4 picture = texture(_MainTex, uv);
    return _IsTextureSrgb > 0.5 ? vec4(ToShown(picture.rgb), picture.a) : picture;
}

// A colour as it is shown, not multiplied with its alpha.
void ShowColor(vec4 color) {
    pixel = vec4(ToTarget(color.rgb) * color.a, color.a);
}
#endif
