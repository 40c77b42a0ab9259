// Distance fades into the sky behind it, so that hills melt into the horizon.

#include "sky.glsl"

vec3 ApplyFog(vec3 color, vec3 position) {
    vec3 view = position - cameraPosition.xyz;
    float distance = length(view);
    float thickness = fogAndClouds.x * exp(-max(position.y, 0.0) * fogAndClouds.y);
    float lost = 1.0 - exp(-distance * thickness);
    vec3 towardsHorizon = normalize(vec3(view.x, 0.02 * distance, view.z));
    return mix(color, GetSkyColor(towardsHorizon), lost);
}
