// Averages a picture along one direction.

#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform vec4 offsets; // from one reading to the next

layout(location = 0) out vec4 pixel;

void main() {
    vec4 sum = 0.4 * textureLod(_MainTex, uv, 0.0);
    for (int i = 1; i <= 3; ++i) {
        float weight = 0.4 - 0.1 * float(i);
        sum += 0.5 * weight * (textureLod(_MainTex, uv + float(i) * offsets.xy, 0.0) + textureLod(_MainTex, uv - float(i) * offsets.xy, 0.0));
    }
    pixel = sum;
}
#endif
