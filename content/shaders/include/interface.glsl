// What the interface is drawn with, on the screen and in the world. A shader includes this file and says what colour
// there is, as it is shown and not multiplied with its alpha:
//
//   #include "interface.glsl"
//   #ifdef FRAGMENT
//   vec4 GetInterfaceColor() { return GetPicture(quadUv) * quadColor; }
//   #endif

#include "color.glsl"

uniform mat4 _ToClip;
uniform sampler2D _MainTex;
uniform float _IsTextureSrgb; // then it is read as light
uniform float _IsTargetSrgb;  // then light has to be written

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec4 vertexExtra;

out vec2 quadUv;
out vec4 quadColor;
out vec4 quadExtra;

void main() {
    quadUv = vertexUv;
    quadColor = vertexColor;
    quadExtra = vertexExtra;
    gl_Position = _ToClip * vec4(vertexPosition, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 quadUv;
in vec4 quadColor;
in vec4 quadExtra;

layout(location = 0) out vec4 pixel;

vec4 GetPicture(vec2 uv) {
    vec4 picture = texture(_MainTex, uv);
    return _IsTextureSrgb > 0.5 ? vec4(ToShown(picture.rgb), picture.a) : picture;
}

vec4 GetInterfaceColor();

void main() {
    vec4 color = GetInterfaceColor();
    pixel = vec4((_IsTargetSrgb > 0.5 ? ToLight(color.rgb) : color.rgb) * color.a, color.a);
}
#endif
