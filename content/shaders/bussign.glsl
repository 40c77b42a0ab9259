// The sign of a bus: rows of small lamps behind a black pane, and a text that runs along them. From afar, where lamps can't
// be told apart, the letters are smooth. All lengths are heights of the sign.

#include "surface.glsl"

uniform sampler2D _MainTex; // a distance field, with the text in its middle
#pragma default(_MainTex, black)
uniform vec4 _Color;
uniform vec4 _Text; // left end, width, way to the next copy
#pragma default(_Text, 0, 1, 1, 0)

#ifdef FRAGMENT
const float lampRows = 30.0;

float GetField(vec2 place) {
    vec2 size = vec2(textureSize(_MainTex, 0));
    float along = mod(place.x - _Text.x, _Text.z);
    if (along > _Text.y) {
        return 0.0;
    }
    return textureLod(_MainTex, vec2((along - 0.5 * _Text.y) * size.y / size.x + 0.5, place.y), 0.0).r;
}

void DescribeSurface(inout Surface surface) {
    float aspect = surface.objectNormal.z > 0.0 ? 1.50 / 0.235 : 1.18 / 0.145; // outside and inside
    vec2 place = vec2(surface.uv.x * aspect, surface.uv.y * 4.0); // the lowest of four boards
    float pixel = max(length(fwidth(place)) * 0.7, 1e-4);
    float away = (GetField(place) - 0.5) * 0.2; // inwards from the letters' edges
    float smoothLetters = clamp(away / pixel + 0.5, 0.0, 1.0);
    vec2 lamp = (floor(place * lampRows) + 0.5) / lampRows;
    float isLit = step(0.5, GetField(lamp));
    float disc = clamp((0.42 / lampRows - length(place - lamp)) / pixel + 0.5, 0.0, 1.0);
    float light = mix(isLit * disc * 1.5, smoothLetters, smoothstep(0.25, 0.6, pixel * lampRows));
    surface.color = vec3(0.004) + 0.012 * disc;
    surface.smoothness = 0.9;
    surface.glint = 0.1;
    surface.reflectivity = 0.02;
    surface.emission = ToLight(_Color.rgb) * light * 1.6;
}
#endif
