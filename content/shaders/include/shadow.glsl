// The sun's shadow: 1 in full light, 0 in full shade.

#include "frame.glsl"

uniform highp sampler2DShadow _SunShadow;

float GetSunShare(vec3 offset, vec3 normal) {
#ifdef SUN_SHADOWS
    // Moved off the surface, or it would shade itself where the light grazes it.
    vec4 clip = offsetToShadow * vec4(offset + normal * 0.1, 1.0);
    float border = max(abs(clip.x), abs(clip.y));
    vec3 place = clip.xyz * 0.5 + 0.5;
    if (border >= 1.0 || place.z >= 1.0) {
        return 1.0;
    }
    vec2 beside = vec2(-0.9, -0.3) * shadowValues.x * shadowValues.z;
    float share = 0.0;
    for (int readings = int(shadowValues.w); readings > 0; --readings) {
        share += texture(_SunShadow, place + vec3(beside, 0.0));
        beside = vec2(-beside.y, beside.x);
    }
    share /= max(shadowValues.w, 1.0); // 0 where a camera has no shadows
    float reach = 1.0 - smoothstep(0.85, 1.0, border);
    return 1.0 - (1.0 - share) * shadowValues.y * reach;
#else
    return 1.0;
#endif
}
