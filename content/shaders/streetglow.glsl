// How a street lamp glows in the air: a halo round its head, and a cone of light down to the ground. Fog shows more of both.
// All corners are where the head is, and told apart by their uv: to the right -1..1, up 0..1.

#include "frame.glsl"
#include "instance.glsl"
#include "falling.glsl"

uniform float _GlowIntensity;
#pragma default(_GlowIntensity, 4.5)
uniform float _GlowTierScale;
#pragma default(_GlowTierScale, 1)

#ifdef VERTEX
out vec2 place; // metres to the right of the head and above it
flat out float shown;
flat out vec2 falling; // how much of the rain is seen as streaks, and how they lean

void main() {
    const float above = 1.6, below = 6.4, aside = 2.6;
    vec3 offset = ToOffset(vertexPosition);
    float distance = length(offset);
    vec3 right = NormalizeOr(vec3(offset.z, 0.0, -offset.x), vec3(1.0, 0.0, 0.0));
    place = vec2(vertexUv.x * aside, mix(-below, above, vertexUv.y));
    float streaky = smoothstep(7.0, 16.0, distance) * smoothstep(150.0, 50.0, distance); // closer, single drops are drawn
    falling = vec2(streaky, GetFallAside(right));
    shown = smoothstep(420.0, 250.0, distance) * smoothstep(1.5, 6.0, distance) * (0.55 + 60.0 * min(fogShape.x, 0.02));
    shown *= _GlowTierScale * _GlowIntensity / 4.5;
    gl_Position = offsetToClip * vec4(offset + right * place.x + vec3(0.0, place.y, 0.0), 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 place;
flat in float shown;
flat in vec2 falling;
layout(location = 0) out vec4 pixel;

void main() {
    float away = dot(place, place);
    float halo = 0.30 * exp(-1.9 * away) + 0.9 * exp(-22.0 * away);
    float down = max(-place.y, 0.0);
    float wide = 0.25 + 0.36 * down;
    float across = place.x / wide;
    float cone = 0.060 * exp(-2.2 * across * across) * smoothstep(0.0, 0.5, down) * smoothstep(6.4, 1.0, down);
    float rain = mix(1.0, GetFalling(place, falling.y), falling.x);
    pixel = vec4(vec3(1.0, 0.69, 0.36) * ((halo * (0.9 + 0.1 * rain) + cone * rain) * shown), 0.0);
}
#endif
