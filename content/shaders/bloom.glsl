// What shines over its surroundings: the brightest light at a quarter of the picture's size, and then blurred, first one
// way and then the other.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform vec4 _Step; // to the next reading, in shares of the picture; w is 1 for the first pass, which chooses
                    // what is brighter than z

layout(location = 0) out vec4 pixel;

vec3 GetGlare(vec2 place) {
    vec3 light = min(textureLod(_Light, place, 0.0).rgb * timeAndExposure.y, vec3(8.0));
    float brightness = max(light.r, max(light.g, light.b));
    return light * smoothstep(_Step.z, 2.0 * _Step.z, brightness);
}

void main() {
    vec3 sum = vec3(0.0);
    if (_Step.w > 0.5) {
        for (int i = 0; i < 4; ++i) {
            sum += 0.25 * GetGlare(uv + _Step.xy * (vec2(i & 1, i >> 1) * 2.0 - 1.0));
        }
    } else {
        for (int i = -3; i <= 3; ++i) {
            sum += textureLod(_Light, uv + _Step.xy * (2.0 * float(i)), 0.0).rgb * exp(-0.2 * float(i * i)) * 0.2586;
        }
    }
    pixel = vec4(sum, 1.0);
}
#endif
