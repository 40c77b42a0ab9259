// What lies behind glass, at half the size, with its distance in alpha: a drop mustn't bend what is in front of it.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform sampler2D _Depth;

layout(location = 0) out vec4 pixel;

void main() {
    float z = textureLod(_Depth, uv, 0.0).r * 2.0 - 1.0;
    float near = cameraForward.w;
    float far = cameraPosition.w;
    pixel = vec4(textureLod(_Light, uv, 0.0).rgb, 2.0 * near * far / (far + near - z * (far - near)));
}
#endif
