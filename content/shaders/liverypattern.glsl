// Paints a pattern of BusLivery.h: which share of each place has the pattern's colour (red), its light tone (green) and its
// dark one (blue); the rest is the body's. Alpha is how clean the paint is.
//
// From left to right lie metres round one side of a bus of 12 m, from the middle of its back to the middle of its front,
// upwards metres above the road. livery.glsl fits this to longer and higher buses.

#include "fullscreen.glsl"

uniform int _Pattern;
uniform float _PixelsAcross; // of the picture

#ifdef FRAGMENT
layout(location = 0) out vec4 pixel;

#include "liveryplace.glsl"

const float rearAxle = -2.9;
const float lintel = drawnLintel;
const float turn = 6.2831853;

const vec3 body = vec3(0.0);
const vec3 skin = vec3(1.0, 0.0, 0.0);
const vec3 pale = vec3(0.0, 1.0, 0.0);
const vec3 deep = vec3(0.0, 0.0, 1.0);

// 1 where `away` from an edge is below 0.
float Cover(float away) { return clamp(0.5 - away * _PixelsAcross / (1.16 * drawnSize.x), 0.0, 1.0); }
float Stripe(float away, float from, float to) { return Cover(from - away) * Cover(away - to); }

// `t` is 0 at the back and 1 at the front.
vec3 PaintWave(float t, float y) {
    float share = 1.0 - t;
    float rise = smoothstep(0.0, 1.0, (share - 0.35) / 0.65) * smoothstep(0.0, 1.0, share * 1.6);
    float wave = 0.78 + 1.75 * rise + 0.12 * sin(share * 7.0);
    vec3 color = mix(body, pale, Stripe(y - wave, 0.07, 0.13));
    color = mix(color, skin, Cover(y - wave));
    color = mix(color, deep, Cover(y - 0.56));
    return mix(color, skin, Stripe(y, lintel + 0.12, lintel + 0.30));
}

// Silk that is thrown over the back and runs out towards the front.
vec3 PaintRibbon(float t, float y) {
    float top = drawnSize.y;
    float edge = mix(top + 0.9, 0.62, smoothstep(-0.06, 0.44, t)) + 0.10 * sin(t * 5.0);
    float second = mix(top - 0.4, 0.50, smoothstep(-0.12, 0.38, t)) + 0.08 * sin(t * 6.0 + 0.5);
    float third = mix(top - 1.7, 0.36, smoothstep(-0.14, 0.32, t));
    vec3 color = mix(body, skin, Stripe(y - edge, 0.16, 0.20) + Stripe(y - edge, 0.30, 0.32));
    color = mix(color, mix(skin, pale, 0.35 * smoothstep(edge - 0.5, edge, y)), Cover(y - edge));
    color = mix(color, pale, Stripe(y - second, 0.0, 0.035));
    color = mix(color, mix(deep, skin, 0.55 * smoothstep(second - 1.2, second, y)), Cover(y - second));
    color = mix(color, pale, Stripe(y - third, 0.0, 0.02));
    return mix(color, deep, Cover(y - third));
}

// The sun rises behind the rear wheel.
vec3 PaintRays(float x, float y) {
    vec2 away = vec2(x - rearAxle, y - 0.35);
    float far = length(away);
    float angle = atan(away.y, away.x);
    float rays = abs(fract(angle / turn * 17.0) - 0.5) * 2.0; // 0 in the middle of a ray
    float width = far * turn / 17.0 * 0.5;
    float reach = 6.4 - 1.9 * smoothstep(0.2, 1.3, angle) + 2.2 * smoothstep(1.6, 2.6, angle);
    float ray = Cover((rays - mix(0.55, 0.18, smoothstep(1.0, reach, far))) * width) * Cover(far - reach);
    vec3 color = mix(body, mix(skin, deep, 0.35 * smoothstep(5.0, 1.0, far)), ray);
    color = mix(color, body, Cover(far - 1.36));
    color = mix(color, skin, Cover(far - 1.26));
    color = mix(color, pale, Stripe(far, 1.02, 1.08));
    return mix(color, deep, Cover(y - 0.44));
}

// Feathers that lie over each other like tiles, and grow sparse towards the front.
vec3 PaintFeathers(float t, float y) {
    const float size = 0.58;
    const float edge = size * 0.5;
    float x = t * drawnLength;
    float limit = 0.60 - 0.13 * (y - 1.0) + 0.04 * sin(y * 3.0);
    vec3 color = body;
    for (int row = 11; row >= -1; --row) { // from above, so that lower ones lie on top
        float shift = (row & 1) == 0 ? 0.0 : 0.5;
        float column = floor(x / size + shift);
        vec2 middle = vec2((column + 0.5 - shift) * size, float(row) * size * 0.5 + 0.30);
        float grown = clamp((limit - middle.x / drawnLength) * 3.2, 0.0, 1.0);
        if (grown <= 0.0) {
            continue;
        }
        vec2 from = vec2(x, y) - middle;
        float far = length(from / vec2(1.0, 1.12)) / (edge * mix(0.35, 1.0, grown));
        vec3 feather = mix(skin, deep, smoothstep(0.0, 0.7, far * 0.6 + 0.25 * (1.0 - grown)));
        feather = mix(feather, pale, Stripe((far - 0.93) * edge, 0.0, 0.02));
        feather = mix(feather, pale, Cover((far - 0.50) * edge));
        feather = mix(feather, deep, Cover((far - 0.38) * edge));
        feather = mix(feather, skin, Cover(length(from - vec2(0.0, 0.02)) - 0.16 * edge));
        color = mix(color, feather, Cover((far - 1.0) * edge));
    }
    return mix(color, deep, Cover(y - 0.42));
}

// The border of a sari: temples, threads and small flowers.
vec3 PaintBorder(float x, float y) {
    const float band = 0.66;
    const float gap = 0.30;
    float across = abs(fract(x / gap) - 0.5) * gap;
    float temple = (y - band) - (0.34 - across * 2.3);
    vec3 color = mix(body, skin, Cover(temple * 0.4) * Cover(band - y));
    color = mix(color, pale, Cover((temple + 0.16) * 0.4) * Cover(band - y));
    // The band itself, with diamonds between threads.
    color = mix(color, skin, Cover(y - band));
    float diamond = abs(fract(x / 0.24) - 0.5) * 0.24 + abs(y - 0.55) - 0.07;
    color = mix(color, pale, Cover(diamond));
    color = mix(color, deep, Cover(diamond + 0.035));
    color = mix(color, pale, Stripe(y, 0.645, 0.662) + Stripe(y, 0.44, 0.457));
    color = mix(color, deep, Cover(y - 0.42));
    // The same hangs above the windows.
    float high = lintel + 0.36;
    color = mix(color, skin, Cover(((high - y) - (0.20 - across * 1.35)) * 0.5) * Cover(y - high));
    color = mix(color, skin, Cover(high - y));
    color = mix(color, pale, Stripe(y, high + 0.03, high + 0.05));
    // Flowers, strewn towards the back.
    vec2 cell = vec2(x / 0.62, (y - 1.02) / 0.34);
    cell.x += mod(floor(cell.y), 2.0) * 0.5;
    vec2 from = (fract(cell) - 0.5) * vec2(0.62, 0.34);
    float petals = length(from) - 0.050 * (1.0 + 0.35 * cos(atan(from.y, from.x) * 5.0));
    float strewn = step(1.02, y) * Cover(y - 2.04) * step(x, rearAxle + 0.9);
    color = mix(color, skin, Cover(petals) * strewn);
    return mix(color, pale, Cover(length(from) - 0.018) * strewn);
}

// Hills at dusk, one behind the other.
vec3 PaintHills(float x, float y) {
    vec3 color = body;
    for (int i = 0; i < 4; ++i) {
        float k = float(i);
        float shift = x * (0.55 + 0.17 * k) + k * 2.1;
        float rise = 0.5 - 0.65 * x / drawnLength;
        float ridge = 2.35 - 0.52 * k + 0.42 * sin(shift) + 0.20 * sin(shift * 2.3 + k) + 0.07 * sin(shift * 6.1) -
                      1.5 * (1.0 - rise) * (1.0 - 0.28 * k);
        vec3 tone = mix(mix(body, skin, min(0.30 + 0.28 * k, 1.0)), deep, 0.25 * max(k - 1.0, 0.0));
        color = mix(color, mix(tone, mix(body, tone, 0.6), 0.5 * smoothstep(0.2, 1.1, ridge - y)), Cover((y - ridge) * 0.8));
    }
    return color;
}

float GetFlower(vec2 from, float radius, float petals) { // metres to its edge
    return length(from) - radius * (1.0 + 0.28 * cos(atan(from.y, from.x) * petals));
}

// Marigolds in loops along the windows, with a rosette and a tassel where they are tied up.
vec3 PaintGarland(vec3 color, float x, float y, float height, float sag) {
    const float loop = 1.5;
    const float bead = 0.085;
    for (int i = -1; i <= 1; ++i) {
        float at = (floor(x / bead) + 0.5 + float(i)) * bead;
        float share = fract(at / loop);
        float away = length(vec2(x - at, y - height + 4.0 * sag * share * (1.0 - share))) - 0.052;
        bool isOdd = mod(floor(at / bead), 2.0) > 0.5;
        color = mix(color, isOdd ? skin : pale, Cover(away));
    }
    vec2 tied = vec2((fract(x / loop + 0.5) - 0.5) * loop, y - height);
    color = mix(color, pale, Cover(abs(tied.x) - 0.018) * Cover(tied.y) * Cover(-tied.y - 0.5 * sag - 0.16));
    color = mix(color, skin, Cover(GetFlower(tied, 0.115, 9.0)));
    color = mix(color, pale, Cover(GetFlower(tied, 0.066, 9.0)));
    return mix(color, deep, Cover(length(tied) - 0.028));
}

vec3 PaintFestival(float x, float y) {
    vec3 color = mix(body, deep, Cover(y - 0.62));
    float diamond = abs(fract(x / 0.3) - 0.5) * 0.3 + abs(y - 0.72) - 0.075;
    color = mix(color, skin, Stripe(y, 0.62, 0.82));
    color = mix(color, pale, Cover(diamond));
    color = mix(color, deep, Cover(diamond + 0.04));
    color = mix(color, pale, Stripe(y, 0.82, 0.845));
    // A rangoli over the rear wheel.
    vec2 from = vec2(x - rearAxle, y - 0.35);
    for (int ring = 4; ring >= 0; --ring) {
        float radius = 1.02 + 0.2 * float(ring);
        vec3 tone = ring % 2 == 0 ? skin : pale;
        float petals = length(from) - radius - 0.07 * abs(cos(atan(from.y, from.x) * 12.0));
        color = mix(color, ring == 0 ? deep : tone, Cover(petals));
    }
    color = PaintGarland(color, x, y, 1.98, 0.30);
    return PaintGarland(color, x + 0.75, y, lintel + 0.42, 0.12);
}

// Lotuses on a vine, as painters of trucks draw them.
vec3 PaintLotus(float x, float y) {
    const float gap = 2.1;
    float vine = 1.30 + 0.20 * sin(x * turn / gap);
    vec3 color = mix(body, deep, Stripe(y - vine, -0.022, 0.022));
    float leafAt = (fract(x / 0.42) - 0.5) * 0.42;
    float side = mod(floor(x / 0.42), 2.0) * 2.0 - 1.0;
    vec2 leaf = vec2(leafAt, (y - vine) * side - 0.10);
    color = mix(color, deep, Cover((length(leaf * vec2(0.55, 1.0)) - 0.062)));
    vec2 from = vec2((fract(x / gap) - 0.5) * gap, y - 1.30 + 0.16);
    for (int row = 0; row < 2; ++row) { // the outer petals first
        for (int i = 0; i < 7; ++i) {
            float angle = (float(i) - 3.0) * (row == 0 ? 0.46 : 0.34);
            vec2 axis = vec2(sin(angle), cos(angle));
            vec2 petal = vec2(dot(from, vec2(axis.y, -axis.x)), dot(from, axis) - (row == 0 ? 0.30 : 0.22));
            float away = length(petal * vec2(2.9, 1.0)) - (row == 0 ? 0.27 : 0.20);
            color = mix(color, pale, Cover(away * 0.5));
            color = mix(color, mix(skin, pale, smoothstep(0.12, -0.3, petal.y)), Cover((away + 0.035) * 0.5));
        }
    }
    // Scallops above the windows and a border below.
    float arc = length(vec2((fract(x / 0.36) - 0.5) * 0.36, y - lintel - 0.46)) - 0.17;
    color = mix(color, skin, Cover(lintel + 0.46 - y) + Cover(arc) * Cover(y - lintel - 0.46));
    color = mix(color, pale, Stripe(arc, -0.02, 0.01) * Cover(y - lintel - 0.46));
    color = mix(color, skin, Cover(y - 0.58));
    float dots = length(vec2((fract(x / 0.16) - 0.5) * 0.16, y - 0.50)) - 0.030;
    return mix(mix(color, pale, Stripe(y, 0.58, 0.60)), pale, Cover(dots));
}

float GetLineDistance(vec2 place, vec2 from, vec2 to) {
    vec2 way = to - from;
    return length(place - from - way * clamp(dot(place - from, way) / dot(way, way), 0.0, 1.0));
}

// The map of a company's lines, with its stops.
vec3 PaintRoutes(vec2 place) {
    const vec2 stops[18] = vec2[](vec2(-7.5, 1.0), vec2(-4.6, 1.0), vec2(-3.8, 1.8), vec2(-0.6, 1.8), vec2(0.2, 1.0), vec2(7.5, 1.0),
                                  vec2(-7.5, 1.8), vec2(-5.4, 1.8), vec2(-4.4, 0.8), vec2(1.6, 0.8), vec2(2.6, 1.8), vec2(7.5, 1.8),
                                  vec2(-7.5, 3.25), vec2(-2.9, 3.25), vec2(-1.4, 1.4), vec2(3.4, 1.4), vec2(4.4, 0.4), vec2(7.5, 0.4));
    vec3 color = mix(body, deep, Cover(place.y - 0.42));
    vec3 lines[3] = vec3[](skin, pale, deep);
    for (int line = 0; line < 3; ++line) {
        for (int i = 0; i < 5; ++i) {
            float away = GetLineDistance(place, stops[line * 6 + i], stops[line * 6 + i + 1]) - 0.055;
            color = mix(color, body, Cover(away - 0.03));
            color = mix(color, lines[line], Cover(away));
        }
    }
    for (int i = 0; i < 18; ++i) {
        for (int side = 0; side < 2; ++side) { // at each bend, and between two
            vec2 stop = side == 0 || i % 6 == 5 ? stops[i] : 0.5 * (stops[i] + stops[i + 1]);
            float away = length(place - stop) - 0.10;
            color = mix(color, lines[i / 6], Cover(away));
            color = mix(color, body, Cover(away + 0.04));
        }
    }
    return color;
}

vec3 Paint(vec2 place) {
    float t = place.x / drawnLength + 0.5;
    switch (_Pattern) {
    case 1: return PaintRibbon(t, place.y);
    case 2: return PaintRays(place.x, place.y);
    case 3: return PaintFeathers(t, place.y);
    case 4: return PaintBorder(place.x, place.y);
    case 5: return PaintHills(place.x, place.y);
    case 6: return PaintFestival(place.x, place.y);
    case 7: return PaintLotus(place.x, place.y);
    case 8: return PaintRoutes(place);
    default: return PaintWave(t, place.y);
    }
}

void main() {
    vec2 place = vec2(uv.x - 0.5, uv.y) * drawnSize;
    float seams = 1.0;
    for (int i = -2; i <= 2; ++i) { // between the panels below the windows
        seams = min(seams, abs(place.x - 2.15 * float(i) - 0.2));
    }
    float clean = 1.0 - 0.4 * Cover(seams - 0.004) * Cover(place.y - 1.15);
    pixel = vec4(Paint(place), clean);
}
#endif
