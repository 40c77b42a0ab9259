// The light that comes from the sky: what is seen above, what fog fades into, and what glass and paint reflect.

#include "frame.glsl"

uniform samplerCube _ReflectionCube;

vec3 GetSkyColor(vec3 direction) {
    float height = max(direction.y, 0.0);
    float towardsSun = max(dot(direction, sunDirection.xyz), 0.0);
    float near = towardsSun * towardsSun;
    float nearer = near * near * near * near;
    vec3 color = mix(skyHorizon.rgb, skyZenith.rgb, 1.0 - exp(-height * 3.6));
    return color + sunLight.rgb * (0.05 * near * exp(-height * 6.0) + 0.07 * nearer * nearer * exp(-height * 2.0));
}

// The same just above the horizon, where heights make no difference.
vec3 GetHorizonColor(vec3 direction) {
    float towardsSun = max(dot(direction.xz, sunDirection.xz), 0.0);
    float near = towardsSun * towardsSun;
    float nearer = near * near * near * near;
    return mix(skyHorizon.rgb, skyZenith.rgb, 0.07) + sunLight.rgb * (0.044 * near + 0.067 * nearer * nearer);
}

// Rough surfaces (0..1) mirror a blurred sky.
vec3 GetReflection(vec3 direction, float roughness) {
    if (reflectionValues.y > 0.0) {
        return textureLod(_ReflectionCube, direction, roughness * (reflectionValues.y - 1.0)).rgb * reflectionValues.x;
    }
    vec3 ground = ambientGround.rgb * 0.35;
    float aboveGround = smoothstep(-0.02 - roughness, 0.02 + roughness, direction.y);
    vec3 upwards = vec3(direction.x, abs(direction.y), direction.z);
    return mix(ground, GetSkyColor(upwards), aboveGround) * reflectionValues.x;
}
