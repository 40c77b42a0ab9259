// Drops on the camera's lens: so near that they are out of focus, and show the picture upside down.

#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex; // the picture without them, at half the size
uniform float _SW_LensRain; // 0..1
uniform float _SW_LensRainTime;
uniform float _SW_LensAspect;
uniform float _SW_LensStrength;

layout(location = 0) out vec4 pixel;

vec3 GetChances(vec2 cell) {
    vec3 sum = vec3(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)), dot(cell, vec2(419.2, 371.9)));
    return fract(sin(sum) * 43758.5453);
}

// How its surface leans, and how much of the pixel it covers. It lands, slides a little, and dries.
vec3 GetDrop(vec2 place, float size, float seed) {
    vec2 cell = place / size + seed;
    vec3 chance = GetChances(floor(cell));
    float life = fract(_SW_LensRainTime * (0.06 + 0.05 * chance.x) + chance.y);
    vec3 now = GetChances(floor(cell) + floor(_SW_LensRainTime * (0.06 + 0.05 * chance.x) + chance.y) * 17.0);
    float radius = (0.10 + 0.22 * now.z * now.z) * smoothstep(0.0, 0.03, life) * smoothstep(1.0, 0.55, life);
    radius *= step(now.y, 0.55 * _SW_LensRain);
    vec2 away = fract(cell) - vec2(0.5 + 0.3 * (now.x - 0.5), 0.62 - 0.24 * life * now.z);
    away.x *= 1.0 + 0.25 * sin(6.0 * away.y + 9.0 * now.x);
    away /= max(radius, 1e-3);
    return vec3(away, smoothstep(1.0, 0.62, length(away)) * step(1e-3, radius));
}

void main() {
    vec2 place = uv * vec2(_SW_LensAspect, 1.0);
    vec3 drop = GetDrop(place, 0.34, 0.0);
    vec3 small = GetDrop(place, 0.13, 31.7);
    drop = small.z > drop.z ? small : drop;
    vec2 bend = drop.xy * (0.25 + 0.75 * dot(drop.xy, drop.xy)) * vec2(0.045 / _SW_LensAspect, 0.07) * _SW_LensStrength;
    vec3 seen = textureLod(_MainTex, clamp(uv - bend, 0.002, 0.998), 0.0).rgb;
    seen *= 1.0 + _SW_LensStrength * (0.10 * smoothstep(0.7, 0.0, length(drop.xy - vec2(-0.2, 0.4))) - 0.16 * dot(drop.xy, drop.xy));
    pixel = vec4(seen * drop.z, drop.z);
}
#endif
