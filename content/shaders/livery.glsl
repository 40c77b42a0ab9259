// Lacquered metal of a bus: a pattern and names in the company's colours. Dirt gathers low down. The corners' `uv` are metres
// round the bus, from its middle towards the middle of front or back, and metres above the road.

#include "surface.glsl"
#include "dirt.glsl"
#include "liveryplace.glsl"
#include "dents.glsl"

uniform vec4 _Color;
#pragma default(_Color, 1, 1, 1, 1)
uniform sampler2D _PatternMap; // of liverypattern.glsl
#pragma default(_PatternMap, black)
uniform vec4 _PatternColorR;
uniform vec4 _PatternColorG;
uniform vec4 _PatternColorB;
uniform vec4 _Axles;   // rear one, one divided by the way to the front one, and metres that half the bus is shorter than drawn
uniform vec4 _Windows; // lower edge, one divided by their height, and metres that they are lower than drawn

uniform sampler2D _TextMap; // distance fields, in four rows
#pragma default(_TextMap, black)
uniform vec4 _TextRects[10]; // middle and size of each text, on the right and then on the left
uniform vec4 _TextColor;
uniform vec4 _TextEdge; // so that it can be read on any paint

uniform float _Gleam; // metres round the bus, where a light runs over new paint
#pragma default(_Gleam, 99)
uniform float _Roundness; // how far panels lean for each metre of height; the sun would hide the names on them

#ifdef FRAGMENT
#include "wetpaint.glsl"

// As one sees it: a little dust doesn't drown dark paint.
vec3 Cover(vec3 paint, vec3 dirt, float share) {
    vec3 seen = mix(sqrt(paint), sqrt(ToLight(dirt)), share);
    return seen * seen;
}

void AddDirt(inout Surface surface) {
    float mud = GetDirtLevel(surface.userValue, 0u);
    float dust = GetDirtLevel(surface.userValue, 1u);
    vec3 place = surface.objectPosition;
    vec2 side = vec2(place.z + place.x, place.y);
    float patches = texture(_NoiseTex, side * vec2(0.23, 0.31)).r;
    bool isStreaked = HasRainStreaks(surface.userValue);
    float specks = texture(_NoiseTex, isStreaked ? DrawOut(1.4 * side) : side * vec2(1.7, 1.1)).r;
    float height = place.y + 0.9 * (patches - 0.5) + 0.5 * (specks - 0.5);
    float mudCover = mud * (1.0 - smoothstep(0.35, 0.6 + 1.1 * mud, height)) * (0.75 + 0.25 * specks);
    float dustCover = dust * (0.3 + 0.5 * patches) * mix(1.0, 0.55, smoothstep(0.4, 2.8, place.y));
    dustCover *= isStreaked ? 0.25 + 0.9 * smoothstep(0.0, 0.16, abs(specks - 0.5)) : 1.0; // less where water ran
    surface.color = Cover(Cover(surface.color, dustColor, dustCover), mudColor, mudCover);
    float cover = max(mudCover, dustCover);
    surface.smoothness = mix(surface.smoothness, 0.25, cover);
    surface.reflectivity *= 1.0 - 0.85 * cover;
}

// Stretched between the axles and behind the windows, so that what lies round wheels and edges stays there.
vec3 GetPaint(vec2 place) {
    vec2 share = clamp((place - vec2(_Axles.x, _Windows.x)) * vec2(_Axles.y, _Windows.y), 0.0, 1.0);
    vec2 drawn = place + vec2((2.0 * share.x - 1.0) * _Axles.z, share.y * _Windows.z);
    vec4 pattern = texture(_PatternMap, drawn / drawnSize + vec2(0.5, 0.0));
    vec3 paint = ToLight(_Color.rgb) * max(1.0 - pattern.r - pattern.g - pattern.b, 0.0);
    paint += ToLight(_PatternColorR.rgb) * pattern.r + ToLight(_PatternColorG.rgb) * pattern.g +
             ToLight(_PatternColorB.rgb) * pattern.b;
    return paint * pattern.a;
}

// From back to front on the right side, the other way on the left.
void AddTexts(inout vec3 paint, vec2 place, bool isRight) {
    vec2 reading = vec2(isRight ? 1.0 : -1.0, 1.0);
    const float rows[5] = float[](3.0, 1.0, 2.0, 2.0, 0.0);
    vec3 found = vec3(0.0, 0.0, -1.0);
    float height = 1.0;
    for (int i = 0; i < 5; ++i) {
        vec4 rect = isRight ? _TextRects[i] : _TextRects[i + 5];
        vec2 at = (place - rect.xy) * reading / rect.zw;
        if (max(abs(at.x), abs(at.y)) < 0.5) {
            found = vec3(at + 0.5, rows[i]);
            height = rect.w;
        }
    }
    float pixelSize = max(length(fwidth(place)) * 0.7, 1e-4);
    float coarseness = log2(pixelSize * 128.0 / height); // a row has 128 pixels
    float field = textureLod(_TextMap, vec2(found.x, (found.y + found.z) * 0.25), coarseness).r;
    if (found.z < 0.0) {
        return;
    }
    bool isNotice = found.z < 0.5; // a board of its own
    float legible = clamp(2.0 - 14.0 * pixelSize / height, 0.0, 1.0); // small letters would only be noise from afar
    float away = (field - 0.5) * 0.16 * height; // metres inwards from the letters' edges
    vec3 ground = isNotice ? ToLight(vec3(0.91, 0.64, 0.15)) : ToLight(_TextEdge.rgb);
    vec3 ink = isNotice ? ToLight(vec3(0.07, 0.09, 0.14)) : ToLight(_TextColor.rgb);
    bool isName = found.z > 2.5; // it lies on the pattern
    float edge = isName ? min(0.035, 0.065 * height) : min(0.012, 0.028 * height);
    float border = clamp((away + edge) / pixelSize + 0.5, 0.0, 1.0) * step(0.01, field);
    paint = mix(paint, ground, isNotice ? 1.0 : border * legible);
    paint = mix(paint, ink, clamp(away / pixelSize + 0.5, 0.0, 1.0) * legible);
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.uv;
    vec3 paint = GetPaint(place);
    AddTexts(paint, place, surface.objectPosition.x + surface.objectNormal.x > 0.0); // flaps hang at an origin of their own
    surface.color *= place.y > roofPlace ? ToLight(vec3(0.957, 0.949, 0.925)) : paint;
    // What round panels mirror runs along them in lines.
    float upright = place.y < roofPlace ? 1.0 - abs(surface.normal.y) : 0.0;
    surface.normal = normalize(surface.normal + vec3(0.0, _Roundness * (place.y - 0.72) * upright, 0.0));
    surface.occlusion = 0.55 + 0.45 * smoothstep(0.2, 1.3, surface.objectPosition.y);
    surface.smoothness = 0.92;
    surface.reflectivity = 0.06;
    if (_Dented > 0.5) {
        DentPaint(surface);
    }
    if (surface.userValue != 0u) {
        AddDirt(surface);
    }
    WetPaint(surface, place);
    float away = (place.x + 0.6 * place.y - _Gleam) * 1.5;
    surface.emission = vec3(1.0, 0.93, 0.80) * (0.55 * exp(-away * away) + 0.9 * exp(-away * away * 30.0));
}
#endif
