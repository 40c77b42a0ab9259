// Wet asphalt isn't smooth: what it mirrors runs down in streaks.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform sampler2D _Mirror; // see mirror.glsl

layout(location = 0) out vec4 pixel;

void main() {
    vec4 middle = textureLod(_Mirror, uv, 0.0);
    if (middle.a == 0.0) {
        pixel = vec4(0.0);
        return;
    }
    vec4 sum = vec4(middle.rgb, 1.0);
    for (int i = 1; i <= 4; ++i) {
        float weight = exp(-0.12 * float(i * i));
        float away = float(i) * 4.0 * pictureSize.w;
        vec4 above = textureLod(_Mirror, uv + vec2(0.0, away), 0.0);
        vec4 below = textureLod(_Mirror, uv - vec2(0.0, away), 0.0);
        sum += (above + below) * weight; // where there is no ground, all is 0
    }
    float share = textureLod(_Light, uv, 0.0).a - 1.0;
    pixel = vec4(sum.rgb / sum.a * share, 0.0);
}
#endif
