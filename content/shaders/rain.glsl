// Drops that fall before the camera, in a box that goes with it: one that leaves it comes in on its other side, where
// nobody looks. Each quad shows a few of them, drawn as long as they fall while a picture is exposed.

#include "airlight.glsl"
#include "wet.glsl"

uniform float _Amount;  // 0..1
uniform vec4 _Velocity; // of the camera
uniform vec4 _Fall;     // metres a second
uniform float _Reach;   // metres

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition; // within reach
layout(location = 2) in vec2 vertexUv;       // corner
layout(location = 3) in vec4 vertexColor;    // chances

out vec2 corner;
flat out vec4 light;
flat out vec2 chances;

void main() {
    vec3 fall = _Fall.xyz * vec3(1.0, 0.85 + 0.3 * vertexColor.r, 1.0);
    float wide = vertexColor.b > 0.5 ? 2.4 : 1.0; // half of them fall farther away, where lamps light them
    float reach = wide * _Reach;
    vec3 box = reach * vec3(0.8, 0.6, 0.8); // half of it: holds what is within reach in the widest view, wherever it looks
    vec3 middle = 0.5 * reach * cameraForward.xyz;
    vec3 place = vertexPosition * box / _Reach + fall * timeAndExposure.x;
    vec3 offset = mod(place - cameraPosition.xyz - middle + box, 2.0 * box) - box + middle;
#ifdef SNOW
    offset.xz += 0.3 * sin(timeAndExposure.x * vec2(1.1, 0.9) + vertexColor.rb * 40.0);
#endif
    float distance = length(offset);
    float shown = step(vertexColor.g, _Amount) * smoothstep(0.7, 2.0, distance) * smoothstep(reach, 0.6 * reach, distance);
#ifdef SNOW
    vec3 along = vec3(0.0, -0.9, 0.0);
#else
    vec3 along = (fall - _Velocity.xyz) * 0.11;
#endif
    bool isInside = IsInside(offset - 0.5 * along) || IsInside(offset + 0.5 * along);
    shown = isInside || GetOpenness(offset + 0.5 * along) < 0.5 ? 0.0 : shown;
    vec3 side = NormalizeOr(cross(along, offset), vec3(1.0, 0.0, 0.0)) * (0.022 + 0.021 * distance);
    offset += along * (vertexUv.y - 0.5) + side * (vertexUv.x * 2.0 - 1.0);
    corner = vertexUv;
    chances = vertexColor.rb;
    light = vec4(GetAirLight(offset, 3.2), shown * (0.55 + 0.3 * vertexColor.b));
#ifdef SNOW
    light.rgb = 1.5 * light.rgb + 0.04; // white, and lit by whatever shines
#endif
    gl_Position = shown > 0.0 ? offsetToClip * vec4(offset, 1.0) : vec4(0.0, 0.0, -2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 corner;
flat in vec4 light;
flat in vec2 chances;
layout(location = 0) out vec4 pixel;

void main() {
    // Three drops side by side, each at a height of its own.
    float place = corner.x * 3.0;
    float chance = fract(sin(floor(place) * 12.99 + chances.x * 547.6 + chances.y * 91.3) * 43758.5453);
    float texel = fwidth(place);
    float across = abs(fract(place) - 0.25 - 0.5 * chance);
    float thin = clamp(1.0 - across / max(0.035, texel), 0.0, 1.0) * min(1.0, 0.07 / texel + 0.12);
    float other = fract(chance * 57.3);
    float length = 2.6 + 3.0 * fract(chance * 91.7);
    float along = corner.y * length - other * (length - 1.0);
#ifdef SNOW
    vec2 flake = vec2(fract(place) - 0.25 - 0.5 * chance, (corner.y - other) * 3.0);
    float alpha = light.a * 1.6 * smoothstep(0.06, 0.004, dot(flake, flake));
#else
    float alpha = light.a * thin * (0.55 + other) * smoothstep(0.0, 0.35, along) * smoothstep(1.0, 0.8, along);
#endif
    pixel = vec4(light.rgb * alpha, alpha);
}
#endif
