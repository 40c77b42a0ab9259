// Open land: soil, grass where it grows, fields, and woods seen from afar. Red, blue and green of a vertex say how much of
// each, and alpha how little of it is beach. A material says what there is of the rest: FIELDS, TEA on their slopes, and
// ROCK.

#define MOVES_VERTICES
#include "land.glsl"
#include "surface.glsl"
#include "wet.glsl"
#include "snow.glsl"

uniform sampler2DArray _Surfaces;
uniform float _Soil; // numbers of surfaces
uniform float _Turf;

#ifdef VERTEX

// The colours of the land change so slowly that its corners are enough.
out vec3 soilLook;
out vec4 turfLook;
out vec3 cropLook;
out float treeShade; // where the sun's own shadows have ended
#ifdef FIELDS
out vec4 harvestLook;
#endif

uniform sampler2DArray _TreeShades; // a tile on each layer: see TreeShade.cpp
uniform float _HasTreeShades;

float GetTreeShade(vec2 place) {
    const float tileSize = 1024.0, tilesEachWay = 8.0;
    if (_HasTreeShades == 0.0) {
        return 0.0;
    }
    vec2 tiles = place / tileSize + 0.5;
    vec2 tile = mod(floor(tiles), tilesEachWay);
    return textureLod(_TreeShades, vec3(fract(tiles), tile.x + tilesEachWay * tile.y), 0.0).r;
}

void MoveVertex(inout vec3 offset, Vertex vertex) {
    vec2 place = offset.xz + cameraPosition.xz;
    soilLook = GetLandColor(place, soilColor).rgb;
    turfLook = GetLandColor(place, turfColor);
    cropLook = GetLandColor(place, cropColor).rgb;
    treeShade = 1.0 - 0.5 * GetTreeShade(place) * smoothstep(40.0, 80.0, length(offset));
#ifdef FIELDS
    harvestLook = GetLandColor(place, harvestColor);
#endif
}

#endif
#ifdef FRAGMENT

in vec3 soilLook;
in vec4 turfLook;
in vec3 cropLook;
in float treeShade;

#ifdef FIELDS
in vec4 harvestLook;

// Plots with low banks between them: young rice, ripe grain, mustard, and some that are ploughed. The crop that the
// country is known for stands on its share of them.
vec3 GetField(vec2 place, float fine, vec3 soil, float blades) {
    vec2 turned = mat2(0.93, 0.37, -0.37, 0.93) * place / vec2(46.0, 27.0);
    vec2 plot = floor(turned);
    vec2 inside = fract(turned);
    float crop = fract(sin(dot(plot, vec2(12.99, 78.23))) * 43758.5);
    vec3 color = crop < 0.45   ? vec3(0.112, 0.182, 0.040)
                 : crop < 0.65 ? vec3(0.300, 0.250, 0.070)
                 : crop < 0.78 ? vec3(0.380, 0.310, 0.030)
                               : vec3(0.190, 0.115, 0.062);
    color = mix(color * cropLook, harvestLook.rgb, step(fract(crop * 7.3), harvestLook.a));
    float leafy = clamp(2.0 - 2.0 * color.r / color.g, 0.0, 1.0); // and darker than what is ripe
    color = mix(color, color.g * vec3(0.28, 0.38, 0.10), leafy);
    float rows = sin(inside.y * 27.0 * 5.2);
    float pixel = fwidth(inside.y * 27.0);
    float near = 1.0 - smoothstep(0.15, 0.6, pixel); // there one sees leaves, and earth between the rows
    color *= 0.85 + 0.3 * fine + 0.16 * rows * near;
    color = mix(color, soil, 0.55 * near * smoothstep(0.25, -0.75, rows + 1.2 * (fine - 0.5)));
    color *= mix(1.0, blades, near);
    vec2 toEdge = min(inside, 1.0 - inside) * vec2(46.0, 27.0);
    float bank = 1.0 - smoothstep(0.35, 0.7 + pixel, min(toEdge.x, toEdge.y));
    return mix(color, vec3(0.130, 0.122, 0.050) * cropLook, bank);
}

#ifdef TEA
// On slopes they follow the height: rows of tea with paths between them.
vec3 GetTerraces(vec3 place, float slope, float fine) {
    float height = place.y + 0.25 * texture(_NoiseTex, place.xz * 0.013).r;
    float row = height / 0.38;
    float pixel = fwidth(row);
    float bush = smoothstep(0.08, 0.35, abs(fract(row) - 0.5) * 2.0);
    vec3 tea = mix(vec3(0.060, 0.085, 0.022), vec3(0.105, 0.205, 0.030) * (0.75 + 0.5 * fine), mix(bush, 0.8, smoothstep(0.3, 1.0, pixel)));
    return tea * cropLook;
}
#endif

#endif

#ifdef ROCK
// Where it is too steep for anything to grow: beds of rock, seen from the side. Each juts out over the one below it, is
// broken here and there, and wears what rain has washed down.
vec3 GetRock(vec3 place, vec3 soil) {
    vec2 side = vec2((place.x - place.z) * 0.7, place.y);
    float warp = texture(_NoiseTex, side * 0.017).r;
    float rough = texture(_NoiseTex, side * vec2(0.09, 0.21)).r;
    float height = place.y * 0.55 + 2.6 * warp + 0.5 * rough;
    float bed = floor(height), up = height - bed;
    float pixel = fwidth(place.y) * 0.55;
    float near = 1.0 - smoothstep(0.1, 0.35, pixel); // from afar one sees thick beds only
    float ledge = mix(0.86, 0.50 + 0.62 * sqrt(up) - 0.16 * up * up, near);
    float thickness = 0.80 + 0.40 * texture(_NoiseTex, vec2(side.x * 0.004, bed * 0.37)).r;
    float broken = texture(_NoiseTex, vec2(side.x * 0.12 + bed * 0.41, bed * 0.23 + 0.02 * place.y)).r;
    float joint = 1.0 - 0.30 * near * smoothstep(0.035, 0.0, abs(broken - 0.5)) * smoothstep(0.0, 0.4, up);
    float washed = texture(_NoiseTex, side * vec2(0.061, 0.009)).r;
    vec3 grain = ReadColor(_Surfaces, vec3(side * 0.3, _Soil)).rgb;
    vec3 color = mix(vec3(0.235, 0.205, 0.175), soil * 0.8, 0.25 + 0.3 * washed);
    return color * ((0.55 + 1.3 * grain.g) * (0.75 + 0.5 * rough) * (0.65 + 0.7 * washed) * ledge * thickness * joint);
}

#endif

// Dark and smooth where waves have run up.
vec3 GetSand(vec3 place, float middle, float fine) {
    float dry = smoothstep(0.25, 0.75, place.y + 0.5 * (middle - 0.5));
    return mix(vec3(0.235, 0.175, 0.110), vec3(0.560, 0.455, 0.300), dry) * (0.8 + 0.4 * fine);
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.position.xz;
    float coarse = texture(_NoiseTex, place * 0.008).r;
    float middle = texture(_NoiseTex, place * 0.043).r;
    float fine = texture(_NoiseTex, place * 0.27).r;
    vec3 cover = sqrt(surface.vertexColor.rgb);

    vec3 soil = ReadColor(_Surfaces, vec3(place * 0.25, _Soil)).rgb * soilLook;
    vec3 turf = ReadColor(_Surfaces, vec3(place * 0.25, _Turf)).rgb * turfLook.rgb;
    float grass = smoothstep(0.28, 0.72, cover.r + (turfLook.a - 0.5) + (middle - 0.5) * 0.9 + (fine - 0.5) * 0.35);
    float bleached = 0.12 + 0.42 * smoothstep(0.35, 0.65, middle);
    turf = mix(turf, turf.g * vec3(1.02, 0.90, 0.40), bleached) * (0.72 + 0.56 * fine);
    vec3 color = mix(soil, turf, grass);
#ifdef FIELDS
    float slope = 1.0 - surface.normal.y;
    float farmed = smoothstep(0.47, 0.53, cover.b + (middle - 0.5) * 0.5);
    float blades = clamp(turf.g / (0.16 * turfLook.g), 0.45, 1.15);
#ifdef TEA
    vec3 crops = slope > 0.03 ? GetTerraces(surface.position, slope, fine) : GetField(place, fine, soil, blades);
#else
    vec3 crops = GetField(place, fine, soil, blades);
    farmed *= smoothstep(0.010, 0.004, slope); // the banks of a lake are left to grass
#endif
    vec3 byNight = mix(vec3(1.0), vec3(0.30, 0.42, 0.50), moonPlace.w); // ripe ones would glow by moonlight
    color = mix(color, crops * byNight, farmed);
#endif
    color *= (0.72 + 0.56 * coarse) * treeShade;
    float wooded = smoothstep(0.45, 0.6, cover.g + (middle - 0.5) * 0.7);
    vec3 woods = vec3(0.030, 0.052, 0.016) * (0.6 + 0.9 * fine) * (0.55 + 0.9 * middle);
    color = mix(color, woods, wooded);
#ifdef ROCK
    // Trees hold on to all but the steepest flanks, between which the rock shows.
    float level = surface.normal.y + (middle - 0.5) * 0.16 + wooded * (0.24 + (coarse - 0.5) * 0.5);
    color = mix(color, GetRock(surface.position, soil), smoothstep(0.86, 0.74, level));
#endif
    if (surface.vertexColor.a < 1.0) {
        float beach = smoothstep(0.4, 0.6, 1.0 - surface.vertexColor.a + 0.4 * (middle - 0.5));
        color = mix(color, GetSand(surface.position, middle, fine), beach);
    }
    surface.color = color;
#ifdef WET
    float coverage = GetPuddlePattern(_PuddleStyleTerrain, place, vec2(0.0), 64.0).x * (1.0 - 0.8 * grass);
    Water water = GetWater(surface.position, surface.offset, surface.normal, coverage);
    surface.color *= mix(1.0, mix(0.62, 0.45, water.puddle), water.film);
    const float muddy = 0.3; // what such puddles mirror of what clear ones do
    surface.smoothness = muddy * water.puddle;
    surface.reflectivity = muddy * water.puddle * GetWaterMirror(surface.view, surface.normal, water.puddle);
    surface.water = water.puddle * (1.0 - 0.85 * grass); // blades break up what is mirrored
    LaySnow(surface, water.snow);
#endif
}

#endif
