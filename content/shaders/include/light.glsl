// How much light falls on a place.

#include "fog.glsl"
#include "shadow.glsl"

vec3 GetAmbient(vec3 normal) {
    vec3 poles = normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb;
    return mix(ambientEquator.rgb, poles, abs(normal.y));
}

// `wrap` lets light round the edge, as on leaves.
float GetSunFacing(vec3 normal, float wrap) {
    return max((dot(normal, sunDirection.xyz) + wrap) / (1.0 + wrap), 0.0);
}

// From the lamps near the camera. By day they are left out: even an empty loop takes its time.
vec3 GetLampLight(vec3 offset, vec3 normal) {
    vec3 sum = vec3(0.0);
#ifdef LAMPS
    for (int i = 0; i < lampCount.x; ++i) {
        vec3 way = lampOffsets[i].xyz - offset;
        float squared = dot(way, way);
        float reach = max(1.0 - squared * lampOffsets[i].w, 0.0);
        vec3 direction = way * inversesqrt(max(squared, 1e-4));
        float edge = lampLights[i].w;
        float cone = edge < -1.0 ? 1.0 : smoothstep(edge, 1.0, dot(-direction, lampDirections[i].xyz));
        sum += lampLights[i].rgb * (max(dot(normal, direction), 0.0) * reach * reach * cone * cone / (1.0 + 0.25 * squared));
    }
#endif
    return sum;
}
