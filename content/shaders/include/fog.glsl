// Distance fades into the sky behind it, so that hills melt into the horizon.

#include "sky.glsl"

vec3 ApplyFog(vec3 color, vec3 offset) {
    float distance = length(offset);
    float thickness = fogAndClouds.x * exp(-max(offset.y + cameraPosition.y, 0.0) * fogAndClouds.y);
    float lost = 1.0 - exp(-distance * thickness);
    vec3 towardsHorizon = normalize(vec3(offset.x, 0.02 * distance, offset.z));
    return mix(color, GetSkyColor(towardsHorizon), lost);
}
