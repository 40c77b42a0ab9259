// The light that comes from the sky: what is seen above, what fog fades into, and what glass and paint reflect.

#include "frame.glsl"

uniform samplerCube _ReflectionCube;

// The horizon is warm below the sun and cool on the other side. `along` is how far a direction goes the sun's way, -1..1.
vec3 GetHorizon(float along) {
    float side = 0.5 + 0.5 * along;
    side *= side;
    return mix(skyHorizon.rgb, skySunward.rgb, side * side);
}

uniform vec4 _SunGlow; // along the horizon, close around the sun, how focused that is (0..1), and 1 less that
#pragma default(_SunGlow, 0.26, 0.42, 0.951, 0.049)

// How much dust adds of the light below the sun; `low` is 1 at the horizon, `thin` falls more slowly above it.
float GetSunGlow(float towardsSun, float low, float thin) {
    float near = towardsSun * towardsSun;
    float focused = _SunGlow.w / (1.0 - _SunGlow.z * towardsSun);
    return _SunGlow.x * near * near * low + _SunGlow.y * focused * focused * towardsSun * thin;
}

vec3 GetSkyColor(vec3 direction) {
    float thin = exp(-2.7 * max(direction.y, 0.0));
    float low = thin * thin;
    low *= low;
    float along = dot(direction.xz, sunPlace.xz);
    float glow = GetSunGlow(max(along + direction.y * sunPlace.y, 0.0), low, thin);
    vec3 color = skyZenith.rgb + (skyMiddle.rgb - skyZenith.rgb) * thin + (GetHorizon(along) - skyMiddle.rgb) * low;
    return color + skySunward.rgb * glow;
}

// The same just above the horizon, where heights make no difference.
vec3 GetHorizonColor(vec3 direction) {
    float along = dot(direction.xz, sunPlace.xz);
    float side = 0.5 + 0.5 * along;
    side *= side;
    return hazeAway.rgb + hazeSunward.rgb * (side * side) + hazeGlow.rgb * GetSunGlow(max(along, 0.0), 1.0, 1.0);
}

// How much of fair weather's heaps shows: towers and a closed cover hide them.
float GetHeapShare() { return (1.0 - sunPlace.w) * smoothstep(0.85, 0.4, weather.y); }

// Rough surfaces (0..1) mirror a blurred sky.
vec3 GetReflection(vec3 direction, float roughness) {
#ifdef REFLECTION_CUBE
    return textureLod(_ReflectionCube, direction, roughness * (reflectionValues.y - 1.0)).rgb * reflectionValues.x;
#else
    vec3 ground = ambientGround.rgb * 0.35;
    float aboveGround = smoothstep(-0.02 - roughness, 0.02 + roughness, direction.y);
    vec3 upwards = vec3(direction.x, abs(direction.y), direction.z);
    return mix(ground, GetSkyColor(upwards), aboveGround) * reflectionValues.x;
#endif
}
