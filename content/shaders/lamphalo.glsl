// The shine around a lamp. It looks at the camera, and stands a little before its lamp.
// Its corners lie at uv: to the right and up, 0..1. Its tint is the light, and its width in metres.

#include "frame.glsl"
#include "instance.glsl"

#ifdef VERTEX
out vec2 place;
flat out vec3 light;

void main() {
    const float pull = 0.35; // metres towards the camera
    vec3 lamp = vec3(instanceRow0.w, instanceRow1.w, instanceRow2.w);
    vec3 away = NormalizeOr(lamp, vec3(0.0, 0.0, 1.0));
    vec3 right = NormalizeOr(vec3(away.z, 0.0, -away.x), vec3(1.0, 0.0, 0.0));
    place = vertexUv * 2.0 - 1.0;
    light = instanceTint.rgb;
    float size = 0.5 * instanceTint.a;
    gl_Position = offsetToClip * vec4(lamp - away * pull + (right * place.x + cross(away, right) * place.y) * size, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
flat in vec3 light;
layout(location = 0) out vec4 pixel;

void main() {
    float inside = max(1.0 - dot(place, place), 0.0);
    pixel = vec4(light * (0.35 * inside * inside + 0.9 * pow(inside, 12.0)), 0.0);
}
#endif
