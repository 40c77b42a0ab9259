// Asphalt with its lines. Uv is (metres right of the centre line, metres along it); the alpha of a vertex is the number
// of what is painted on the stretch, in the order of RoadPaint.

#include "land.glsl"
#include "surface.glsl"
#include "wet.glsl"
#include "snow.glsl"

uniform sampler2DArray _Surfaces;
uniform float _Asphalt; // numbers of surfaces
uniform float _Soil;

#ifdef FRAGMENT

const int bare = 0;
const int dashed = 1;
const int solid = 2;
const int crossing = 3;
const int stopLeft = 4;
const int stopRight = 5;
const int hump = 6;
const int stopAll = 7; // across both lanes of a carriageway
const int arrows = 8;  // outer lane straight on or out, inner lane straight on or in; along is from the arrow's tail
const int openEdge = 9; // broken where vehicles leave and join
const int yardEdge = 10; // with a yard beyond it
const int yard = 11;     // along is from the middle of the yard; its bays are painted

const float laneWidth = 3.5;

// How much of a pixel lies within `reach` of 0; thin lines fade far away instead of flickering.
float Cover(float offset, float reach, float pixel) {
    return clamp((reach - abs(offset)) / pixel + 0.5, 0.0, 1.0) * min(1.0, 2.0 * reach / pixel);
}

// Stripes of half the period each.
float CoverStripes(float place, float period, float pixel) {
    float offset = abs(fract(place / period) - 0.5) * period;
    float sharp = clamp((period * 0.25 - offset) / pixel + 0.5, 0.0, 1.0);
    return mix(sharp, 0.5, smoothstep(0.3, 0.8, pixel / period));
}

float CoverBox(vec2 place, vec2 low, vec2 high, vec2 pixel) {
    vec2 inside = clamp((place - low) / pixel + 0.5, 0.0, 1.0) * clamp((high - place) / pixel + 0.5, 0.0, 1.0);
    return inside.x * inside.y;
}

float GetArrow(vec2 place, vec2 pixel) {
    float outwards = place.x < 0.0 ? -1.0 : 1.0;
    vec2 p = vec2(place.x * outwards - 0.5 * laneWidth, place.y);
    float shaft = CoverBox(p, vec2(-0.08, 0.2), vec2(0.08, 3.3), pixel);
    float head = CoverBox(p, vec2(-0.3, 3.3), vec2(0.3, 4.8), pixel) *
                 clamp(((4.8 - p.y) * 0.2 - abs(p.x)) / pixel.x + 0.5, 0.0, 1.0);
    float branch = CoverBox(p, vec2(0.0, 1.3), vec2(0.55, 1.75), pixel);
    float tip = CoverBox(p, vec2(0.55, 0.8), vec2(1.1, 2.3), pixel) *
                clamp(((1.1 - p.x) * 1.35 - abs(p.y - 1.52)) / pixel.y + 0.5, 0.0, 1.0);
    return max(max(shaft, head), max(branch, tip));
}

float GetPaint(int kind, vec2 place, vec2 pixel) {
    if (kind == bare) {
        return 0.0;
    }
    if (kind == crossing) {
        return CoverStripes(place.x, 1.0, pixel.x);
    }
    if (kind == hump) {
        return CoverStripes(place.x + place.y, 1.2, pixel.x + pixel.y);
    }
    float edge = Cover(abs(place.x) - laneWidth, 0.06, pixel.x);
    float center = Cover(place.x, 0.06, pixel.x);
    if (kind == openEdge && place.x > 0.0) {
        edge *= clamp((0.75 - abs(fract(place.y / 3.0) - 0.5) * 3.0) / pixel.y + 0.5, 0.0, 1.0);
    }
    if (kind == arrows) {
        return max(max(edge, center), GetArrow(place, pixel));
    }
    if (kind == yard) {
        float lane = place.x < 21.0 ? 17.0 : 25.0;
        vec2 bay = vec2(abs(place.x - lane), abs(abs(place.y) - 8.0));
        vec2 border = abs(bay - vec2(1.7, 7.4));
        return max(Cover(border.x, 0.06, pixel.x) * step(bay.y, 7.46), Cover(border.y, 0.06, pixel.y) * step(bay.x, 1.76));
    }
    if (kind == stopAll) {
        return Cover(place.x, laneWidth - 0.05, pixel.x);
    }
    if (kind == dashed || kind == openEdge) {
        float dash = abs(fract(place.y / 9.0) - 0.5) * 9.0; // 3 m on, 6 m off
        center *= clamp((1.5 - dash) / pixel.y + 0.5, 0.0, 1.0);
    }
    float side = kind == stopLeft ? -1.0 : kind == stopRight ? 1.0 : 0.0;
    float stop = side == 0.0 ? 0.0 : Cover(place.x * side - 0.5 * laneWidth, 0.5 * laneWidth - 0.1, pixel.x);
    return max(max(edge, center), stop);
}

// How much vehicles drive there: x by their wheels, y below their engines.
vec2 GetYardWear(vec2 place) {
    float along = place.y > 500.0 ? place.y - 1000.0 : place.y; // see AsphaltSurface
    float aside = abs(place.x - (place.x < 21.0 ? 17.0 : 25.0));
    float inLane = 1.0 - smoothstep(30.0, 52.0, abs(along));
    return inLane * vec2(exp(-pow((aside - 0.95) * 1.7, 2.0)), exp(-pow(aside * 1.5, 2.0)));
}

// Yards are poured in squares, with tar between them and oil where vehicles halt.
vec3 GetSlabs(vec2 place, vec2 pixel, vec3 asphalt, float coarse) {
    const float size = 4.6;
    vec2 square = place / size;
    vec2 toJoint = (fract(square) - 0.5) * size;
    float joint = max(Cover(abs(toJoint.x) - 0.5 * size, 0.035, pixel.x), Cover(abs(toJoint.y) - 0.5 * size, 0.035, pixel.y));
    float tone = 0.86 + 0.28 * fract(sin(dot(floor(square), vec2(12.99, 78.23))) * 43758.5);
    vec2 wear = GetYardWear(place);
    float drops = textureLod(_CoarseNoiseTex, place * vec2(0.21, 0.13), 0.0).r;
    float oil = max(0.6 * smoothstep(0.56, 0.72, textureLod(_CoarseNoiseTex, place * 0.057, 0.0).r),
                    wear.y * smoothstep(0.42, 0.62, drops));
    vec3 concrete = mix(asphalt, vec3(0.265, 0.247, 0.218) * (0.75 + 0.5 * coarse), 0.65) * tone;
    return concrete * (1.0 - 0.55 * oil) * (1.0 - 0.3 * wear.x) * (1.0 - 0.5 * joint);
}

#if defined(DAMP) && !defined(WET)
uniform float _WFX_Film; // how wet the road is, 0..1

// What water costs least: a dark road that shines below the sky and below street lamps. `low` is where more of it stands.
void LayFilm(inout Surface surface, vec3 washed, float low) {
    float film = _WFX_Film * (0.7 + 0.3 * low);
    float grazing = 1.0 + min(surface.view.y, 0.0);
    surface.color = mix(surface.color, 0.30 * washed, film);
    surface.smoothness = 0.8 * film;
    surface.reflectivity = mix(surface.reflectivity, (0.05 + 0.6 * grazing * grazing * grazing) * mix(0.22, 1.3, low), film);
#ifdef LAMPS
    surface.emission = GetStreetShine(surface.offset, surface.view) * (film * mix(0.7, 1.0, low));
#endif
}
#endif

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.uv;
    vec2 pixel = max(fwidth(place), vec2(1e-4));
    float across = abs(place.x);
    float coarse = texture(_NoiseTex, surface.position.xz * 0.021).r;
    float fine = texture(_NoiseTex, surface.position.xz * 0.19).r;

    vec3 asphalt = ReadColor(_Surfaces, vec3(surface.position.xz * 0.25, _Asphalt)).rgb;
    float stone = asphalt.g;
    float tracks = exp(-pow((abs(across - 0.5 * laneWidth) - 0.95) * 2.4, 2.0));
    asphalt *= (0.74 + 0.5 * coarse) * (1.0 - 0.16 * tracks);
    vec2 slab = floor(vec2(place.x / laneWidth, place.y / 6.5)) * vec2(0.317, 0.171); // some were laid anew
    float repaired = step(0.63, textureLod(_CoarseNoiseTex, slab, 0.0).r);
    int kind = int(surface.vertexColor.a * 255.0 + 0.5);
    asphalt = kind == yard ? GetSlabs(place, pixel, asphalt, coarse) : asphalt * (1.0 - 0.2 * repaired);
    vec4 soil = GetLandColor(surface.position.xz, soilColor);
    asphalt *= mix(vec3(0.78), vec3(1.26, 1.22, 1.14), soil.a);

    float wear = 0.45 + 0.5 * smoothstep(0.28, 0.55, fine) - 0.2 * tracks;
    float paint = GetPaint(int(surface.vertexColor.a * 255.0 + 0.5), place, pixel) * wear;
    vec3 color = mix(asphalt, vec3(0.62, 0.60, 0.55), paint);

    vec3 dust = ReadColor(_Surfaces, vec3(surface.position.xz * 0.25, _Soil)).rgb * soil.rgb;
    float dusty = smoothstep(0.0, 1.0, (across - laneWidth - 0.35) * 0.7 + (fine + coarse - 1.0) * 1.3);
    if (kind == yard || (kind >= openEdge && place.x > 0.0)) {
        vec2 wear = kind == yard ? GetYardWear(place) : vec2(1.0);
        float swept = max(wear.x, 0.7 * wear.y); // driven on
        dusty = mix(0.75, 0.16, swept) * smoothstep(mix(0.55, 0.9, swept), 1.3, fine + coarse);
    }
    surface.color = mix(color, dust * 0.8, 0.75 * dusty);
    surface.smoothness = 0.35 * (1.0 - dusty);
    surface.reflectivity = 0.012 * (1.0 - dusty);
#ifdef WET
    const float patternWidth = 8.75; // of two lanes, into which wheel tracks fit
    vec2 onRoad = vec2(place.x / (2.0 * laneWidth) + 0.5, place.y / (2.0 * laneWidth));
    float coverage = GetPuddlePattern(_PuddleStyleRoad, surface.position.xz, onRoad, patternWidth).x;
    Water water = GetWater(surface.position, surface.offset, surface.normal, coverage);
    surface.color = mix(surface.color, color, 0.6 * water.film); // rain washes the dust off
    surface.color *= mix(1.0, mix(0.50, 0.34, water.puddle), water.film);
    surface.smoothness = mix(surface.smoothness, mix(0.8, 1.0, water.puddle), water.film);
    surface.reflectivity = mix(surface.reflectivity, GetWaterMirror(surface.view, surface.normal, water.puddle), water.film);
    float grain = clamp(1.0 - 24.0 * (stone - 0.097), 0.3, 1.9); // light stones stand out of a film of water
    surface.water = water.film * mix(grain, 1.0, water.puddle);
#ifndef WFX_ROAD_LITE
    surface.lean = GetWaves(surface.view, surface.position.xz, length(surface.offset), water.puddle);
    surface.water *= clamp(1.0 + 5.0 * dot(surface.lean, surface.view), 0.5, 3.0);
#endif
    LaySnow(surface, 0.8 * water.snow); // wheels keep it thin
#elif defined(DAMP)
    LayFilm(surface, color, smoothstep(0.50, 0.75, coarse + 0.25 * fine));
#endif
}

#endif
