// The cone of a headlamp in the night air, or of a lighthouse. Fog shows more of it.
// Its corners lie at uv: to the side -1..1, along 0..1. Its tint is length, radius at both ends, and how bright it is.

#include "frame.glsl"
#include "instance.glsl"

#ifdef VERTEX
out vec2 place;
out float away; // metres from the lamp
flat out float shown;

void main() {
    vec3 lamp = vec3(instanceRow0.w, instanceRow1.w, instanceRow2.w);
    vec3 ahead = NormalizeOr(vec3(instanceRow0.z, 0.0, instanceRow2.z), vec3(0.0, 0.0, 1.0));
    vec3 offset = lamp + ahead * (vertexUv.y * instanceTint.x);
    vec3 side = NormalizeOr(cross(ahead, lamp + ahead * (0.5 * instanceTint.x)), vec3(0.0, 1.0, 0.0));
    float distance = length(lamp);
    float fromBeside = length(cross(ahead, lamp / max(distance, 0.1)));
    float reach = max(260.0, 5.0 * instanceTint.x);
    place = vertexUv;
    away = vertexUv.y * instanceTint.x;
    float air = max(0.08 + 70.0 * min(fogShape.x, 0.02), 0.0035 * instanceTint.x); // clear air shows hardly any short one
    shown = instanceTint.w * smoothstep(3.0, 9.0, distance) * smoothstep(reach, 0.6 * reach, distance) * (0.2 + 0.8 * fromBeside) * air;
    gl_Position = offsetToClip * vec4(offset + side * (vertexUv.x * mix(instanceTint.y, instanceTint.z, vertexUv.y)), 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
in float away;
flat in float shown;
layout(location = 0) out vec4 pixel;

void main() {
    float across = 1.0 - place.x * place.x;
    float along = (1.0 - place.y) * smoothstep(0.0, 1.8, away); // else its end would lie as an edge on the bus
    pixel = vec4(vec3(1.0, 0.94, 0.82) * (0.20 * shown * across * across * along * along), 0.0);
}
#endif
