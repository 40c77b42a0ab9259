// Water that a wheel throws: it leaves the tyre in one jet, opens like a fan, and is torn into ever thinner drops.

#include "airlight.glsl"
#include "instance.glsl"

#ifdef VERTEX
out vec2 place; // to the right -1..1, away from the wheel 0..1
out vec3 light;
flat out vec4 look; // alpha, where in the noise, and how far it bends down

void main() {
    vec3 offset = ToOffset(vertexPosition);
    float width = length(vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x));
    float height = length(vec3(instanceRow0.y, instanceRow1.y, instanceRow2.y));
    place = vec2(2.0 * vertexUv.x - 1.0, vertexUv.y);
    light = ApplyFog(ToLight(instanceTint.rgb) * GetAirLight(offset, 1.0), offset);
    float seed = 57.3 * width / height; // stays while it grows: no two look alike
    float near = length(vec3(instanceRow0.w, instanceRow1.w, instanceRow2.w));
    look = vec4(instanceTint.a * smoothstep(1.5, 5.0, near), seed, 0.61 * seed, 0.7 * instanceRow1.x / width);
    gl_Position = offsetToClip * vec4(offset, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
in vec3 light;
flat in vec4 look;

layout(location = 0) out vec4 pixel;

void main() {
    float up = place.y;
    float across = (place.x + look.w * up * up) / (0.16 + 0.6 * up);
    float inside = max(1.0 - across * across, 0.0);
    float streaks = textureLod(_NoiseTex, vec2(0.16 * across, 0.1 * up) + look.yz, 0.0).r;
    float thin = 1.0 - up;
    float torn = smoothstep(0.4 * up, 0.9, streaks); // ever thinner drops with air between them
    float alpha = look.x * inside * thin * smoothstep(0.0, 0.1, up) * mix(torn, 0.4, 0.45 * thin) * GetRoom(0.3);
    pixel = vec4(light * alpha, alpha);
}
#endif
