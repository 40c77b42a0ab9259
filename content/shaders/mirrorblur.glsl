// Wet asphalt isn't smooth: what it mirrors runs down in streaks. Puddles are.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform sampler2D _Mirror; // see mirror.glsl
uniform float _ReflLod;    // 0 is the sharpest
#pragma default(_ReflLod, 1)

layout(location = 0) out vec4 pixel;

// 0 on a film of water, 1 in a puddle: which mirrors more. wet.glsl says how much.
float GetPuddle(float share) {
    vec3 view = normalize((clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz);
    float grazing = 1.0 + min(view.y, 0.0);
    return smoothstep(0.4, 0.8, share / (0.09 + 0.6 * grazing * grazing * grazing));
}

void main() {
    vec4 middle = textureLod(_Mirror, uv, 0.0);
    if (middle.a == 0.0) {
        pixel = vec4(0.0);
        return;
    }
    float share = textureLod(_Light, uv, 0.0).a - 1.0;
    float reach = mix(4.0, 0.6, GetPuddle(share)) * (0.5 + 0.5 * _ReflLod) * pictureSize.w;
    vec4 sum = vec4(middle.rgb, 1.0);
    for (int i = 1; i <= 4; ++i) {
        float weight = exp(-0.12 * float(i * i));
        float away = float(i) * reach;
        vec4 above = textureLod(_Mirror, uv + vec2(0.0, away), 0.0);
        vec4 below = textureLod(_Mirror, uv - vec2(0.0, away), 0.0);
        sum += (above + below) * weight; // where there is no ground, all is 0
    }
    pixel = vec4(sum.rgb / sum.a * share, 0.0);
}
#endif
