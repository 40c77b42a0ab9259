// The company's hall: its light is painted on, so that the mirror image below the floor has it, too. The alpha of a
// vertex says what it is made of. `_Power` lets the lamps go on.

#include "surface.glsl"

uniform sampler2D _MainTex; // of signs and windows
#pragma default(_MainTex, white)
uniform float _Power;
#pragma default(_Power, 1)
uniform vec4 _Accent; // the company's colour, on the walls

#ifdef FRAGMENT
const int wall = 0, tiles = 1, steel = 2, tube = 3, sign = 4, window = 5, rollUp = 6;

// Lamps on the beams light the wall in pools.
float GetPool(float along, float height) {
    float middle = (floor(along / 5.2) + 0.5) * 5.2;
    float away = abs(along - middle);
    float fall = max(6.6 - height, 0.0);
    float width = 0.35 + 0.42 * fall;
    return exp(-away * away / (width * width)) * smoothstep(0.0, 0.5, fall) / (0.55 + 0.30 * fall);
}

void DescribeSurface(inout Surface surface) {
    int part = int(surface.vertexColor.a * 255.0 + 0.5);
    vec3 own = surface.vertexColor.rgb;
    vec3 place = surface.objectPosition;
    float height = place.y;
    float along = abs(surface.objectNormal.z) > 0.5 ? place.x : place.z;
    float rough = texture(_NoiseTex, vec2(along, height) * 0.13).r;
    float fine = texture(_NoiseTex, vec2(along, height) * vec2(0.9, 0.7)).r;
    surface.alpha = 1.0;
    surface.color = vec3(0.0);
    vec3 ambient = mix(vec3(0.17, 0.15, 0.15), vec3(0.14, 0.20, 0.34), smoothstep(0.0, 7.0, height));
    vec3 lamp = vec3(1.0, 0.64, 0.31) * (2.9 * GetPool(along, height) * _Power);
    if (part == wall) {
        vec3 lime = mix(own, ToLight(_Accent.rgb), 0.35);
        lime *= 0.80 + 0.32 * rough + 0.10 * fine;
        surface.emission = lime * (ambient + lamp);
    } else if (part == tiles) {
        vec2 tile = vec2(along / 0.42, height / 0.21);
        tile.x += mod(floor(tile.y), 2.0) * 0.5;
        vec2 edge = min(fract(tile), 1.0 - fract(tile)) * vec2(0.42, 0.21);
        float pixel = max(fwidth(along) + fwidth(height), 1e-4);
        float joint = clamp((min(edge.x, edge.y) - 0.006) / pixel + 0.5, 0.0, 1.0);
        float shade = fract(sin(dot(floor(tile), vec2(12.99, 78.23))) * 43758.5);
        vec3 glaze = ToLight(_Accent.rgb) * (0.62 + 0.30 * shade);
        surface.emission = mix(vec3(0.05), glaze, mix(1.0, joint, clamp(0.02 / pixel, 0.0, 1.0))) * (ambient * 1.2 + lamp * 1.3);
        surface.smoothness = 0.9;
        surface.reflectivity = 0.05;
    } else if (part == steel) {
        surface.emission = own * (ambient * 0.9 + 0.10 * vec3(1.0, 0.74, 0.42) * _Power);
        surface.smoothness = 0.6;
        surface.reflectivity = 0.03;
    } else if (part == tube) {
        surface.emission = own * mix(0.06, 9.0, _Power);
    } else if (part == sign) {
        vec4 picture = texture(_MainTex, surface.uv);
        surface.alpha = picture.a;
        surface.emission = picture.rgb * mix(0.10, 4.2, _Power);
    } else if (part == window) {
        surface.emission = texture(_MainTex, surface.uv).rgb * 2.2;
    } else if (part == rollUp) {
        float slat = fract(height / 0.11);
        surface.emission = own * (0.62 + 0.5 * smoothstep(0.0, 0.5, slat) * smoothstep(1.0, 0.75, slat)) * (ambient + lamp);
    }
}
#endif
