// Lacquered metal of a bus: its livery is one picture. Dirt gathers low down.

#include "surface.glsl"
#include "dirt.glsl"

uniform sampler2D _MainTex;
#pragma default(_MainTex, white)
uniform vec4 _Color;
#pragma default(_Color, 1, 1, 1, 1)

#ifdef FRAGMENT
void AddDirt(inout Surface surface) {
    float mud = GetDirtLevel(surface.userValue, 0u);
    float dust = GetDirtLevel(surface.userValue, 1u);
    vec3 place = surface.objectPosition;
    vec2 side = vec2(place.z + place.x, place.y);
    float patches = texture(_NoiseTex, side * vec2(0.23, 0.31)).r;
    float specks = texture(_NoiseTex, side * vec2(1.7, 1.1)).r;
    float height = place.y + 0.9 * (patches - 0.5) + 0.5 * (specks - 0.5);
    float mudCover = mud * (1.0 - smoothstep(0.35, 0.6 + 1.1 * mud, height)) * (0.75 + 0.25 * specks);
    float dustCover = dust * (0.3 + 0.5 * patches) * mix(1.0, 0.55, smoothstep(0.4, 2.8, place.y));
    surface.color = mix(surface.color, ToLight(dustColor), dustCover);
    surface.color = mix(surface.color, ToLight(mudColor), mudCover);
    float cover = max(mudCover, dustCover);
    surface.smoothness = mix(surface.smoothness, 0.25, cover);
    surface.reflectivity *= 1.0 - 0.85 * cover;
}

void DescribeSurface(inout Surface surface) {
    surface.color *= texture(_MainTex, surface.uv).rgb * ToLight(_Color.rgb);
    surface.occlusion = 0.55 + 0.45 * smoothstep(0.2, 1.3, surface.objectPosition.y);
    surface.smoothness = 0.92;
    surface.reflectivity = 0.045;
    if (surface.userValue != 0u) {
        AddDirt(surface);
    }
}
#endif
