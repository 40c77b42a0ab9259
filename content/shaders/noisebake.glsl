// The noise from which puddles are made, baked once: red has it, and green the same shifted by noiseShift, so that two
// readings become one. Blue and alpha are for the rings of drops: in each cell the distance from where one falls, and
// when it does. See puddles.glsl.

#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform float _BakePeriod; // cells from side to side

layout(location = 0) out vec4 pixel;

float GetChance(vec2 cell) {
    vec2 wrapped = cell - floor(cell / _BakePeriod) * _BakePeriod;
    vec2 q = fract(wrapped * vec2(123.34, 456.21));
    q += dot(q, q + 45.32);
    return fract(q.x * q.y);
}

float GetNoise(vec2 place) {
    vec2 cell = floor(place);
    vec2 share = place - cell;
    share *= share * (3.0 - 2.0 * share);
    float below = mix(GetChance(cell), GetChance(cell + vec2(1.0, 0.0)), share.x);
    float above = mix(GetChance(cell + vec2(0.0, 1.0)), GetChance(cell + vec2(1.0)), share.x);
    return mix(below, above, share.y);
}

// 0 where the drop falls, 1 where its ring ends.
float GetRingDistance(vec2 place) {
    const float widest = 0.32; // of a cell
    vec2 cell = floor(place);
    vec2 middle = cell + widest + (1.0 - 2.0 * widest) * vec2(GetChance(cell + 7.0), GetChance(cell + 13.0));
    return min(distance(place, middle) / widest, 1.0);
}

void main() {
    const float noiseShift = 35.8;
    vec2 place = uv * _BakePeriod;
    pixel = vec4(GetNoise(place), GetNoise(place + noiseShift), GetRingDistance(place), GetChance(floor(place)));
}
#endif
