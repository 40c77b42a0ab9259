// A ring of all hues round a square with the shades of the chosen one; small rings mark what is chosen.

#include "canvas.glsl"

uniform vec4 _HSV;
uniform float _AspectRatio;
#pragma default(_AspectRatio, 1)
uniform float _HueCircleInner; // radius; the outer one is a half
uniform float _SVSquareSize;   // half a side

#ifdef FRAGMENT
const float turn = 6.2831853;

vec3 FromHsv(vec3 hsv) {
    vec3 hue = clamp(abs(fract(hsv.x + vec3(1.0, 2.0 / 3.0, 1.0 / 3.0)) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    return hsv.z * mix(vec3(1.0), hue, hsv.y);
}

void main() {
    vec2 place = (vec2(uv.x, uv.y) - 0.5) * (_AspectRatio > 1.0 ? vec2(_AspectRatio, 1.0) : vec2(1.0, 1.0 / _AspectRatio));
    float pixel = max(fwidth(place.x), 1e-5);
    float far = length(place);
    float middle = 0.5 * (0.5 + _HueCircleInner);
    float ring = clamp((0.5 * (0.5 - _HueCircleInner) - 0.004 - abs(far - middle)) / pixel + 0.5, 0.0, 1.0);
    const float radius = 0.03;
    float beyond = length(max(abs(place) - _SVSquareSize + radius, 0.0)) - radius;
    float square = clamp(0.5 - beyond / pixel, 0.0, 1.0);
    vec2 shade = clamp(place / (2.0 * _SVSquareSize) + 0.5, 0.0, 1.0);
    vec3 shown = ring > 0.0 ? FromHsv(vec3(atan(place.y, place.x) / turn, 0.92, 1.0)) : FromHsv(vec3(_HSV.x, shade));
    float cover = max(ring, square);

    vec2 hueKnob = middle * vec2(cos(_HSV.x * turn), sin(_HSV.x * turn));
    vec2 shadeKnob = (_HSV.yz * 2.0 - 1.0) * _SVSquareSize;
    float away = min(abs(length(place - hueKnob) - 0.052), abs(length(place - shadeKnob) - 0.046)) - 0.008;
    float soft = 0.35 * clamp(1.0 - away / 0.018, 0.0, 1.0); // its shadow
    shown = mix(shown, vec3(0.0), soft * cover);
    cover = max(cover, soft);
    float knob = clamp(0.5 - away / pixel, 0.0, 1.0);
    ShowColor(vec4(mix(shown, vec3(1.0), knob), max(cover, knob)) * vec4(1.0, 1.0, 1.0, color.a));
}
#endif
