// Distance fades into the sky behind it, so that hills melt into the horizon.

#include "sky.glsl"

uniform float _Mist; // how much thicker it is in the hills

vec3 ApplyFog(vec3 color, vec3 offset) {
    float distance = length(offset);
    float thickness = fogShape.x * (1.0 + _Mist) / (1.0 + max(offset.y + cameraPosition.y, 0.0) * fogShape.y);
    float lost = 1.0 - exp(-max(distance - fogShape.z, 0.0) * thickness);
    vec3 view = offset / max(distance, 1e-4);
    float beforeClouds = weather.y * clamp(10.0 * view.y, 0.0, 1.0); // they are darker than the horizon below them
    return mix(color, GetHorizonColor(view) * (1.0 - 0.5 * beforeClouds), lost);
}
