// The road's vehicles: paint, lamps, wheels and people in one material. The low four bits of a vertex's alpha say what it
// is made of. The instance brings the rest:
//   tint x, y   two paints, each as the number 0xRRGGBB
//   tint z      how far the wheels have rolled, in radians; each whole turn opens the door by 1/255
//   tint w      four springs of 6 bits, front left first
//   user value  8 bits of lamps, 8 bits of steering, 16 bits that make it differ from its like

#define POSES_VERTICES
#include "surface.glsl"

uniform sampler2D _MainTex;
uniform vec4 _FrontHub;   // x, y, z of the front wheel on the right, z of the rear ones
uniform vec4 _Driver;     // the middle of his chest
uniform vec4 _Gaps;       // ends of the doors, along z
uniform vec4 _GapHeights; // from where to where they reach
uniform float _Night;

const uint paint = 0u, secondPaint = 1u, trim = 2u, chrome = 3u, cloth = 4u, shirt = 5u, headLamp = 6u, tailLamp = 7u, leftSignal = 8u,
           rightSignal = 9u, darkGlass = 10u, tyre = 11u, rim = 12u, art = 13u, lacquer = 14u, canvas = 15u;
const uint isLeaf = 16u, isSprung = 32u, isSteered = 64u, isPerson = 128u;

// Bits of the instance's lamps.
const uint headLamps = 1u, tailLamps = 2u, brakeLamps = 4u, leftSignals = 8u, rightSignals = 16u, isEmpty = 32u, reverseLamps = 64u, highBeams = 128u;

vec3 ToPaint(float number) {
    uint bits = uint(number + 0.5);
    return ToLight(vec3(bits >> 16u & 255u, bits >> 8u & 255u, bits & 255u) / 255.0);
}

#include "door.glsl"

#ifdef VERTEX
void PoseVertex(inout vec3 place, inout vec3 normal) {
    uint part = uint(vertexColor.a * 255.0 + 0.5);
    if ((part & isPerson) != 0u && (instanceBits.y & isEmpty) != 0u) {
        place = vec3(0.0);
        return;
    }
    bool isFront = abs(place.z - _FrontHub.z) < abs(place.z - _FrontHub.w);
    if ((part & isSteered) != 0u) {
        float angle = (float(instanceBits.y >> 8u & 255u) - 128.0) / 128.0 * 0.7;
        float s = sin(angle);
        float c = cos(angle);
        vec2 hub = vec2(sign(place.x) * _FrontHub.x, _FrontHub.z);
        vec2 from = place.xz - hub;
        place.xz = hub + vec2(c * from.x + s * from.y, c * from.y - s * from.x);
        normal.xz = vec2(c * normal.x + s * normal.z, c * normal.z - s * normal.x);
    }
    if ((part & isLeaf) != 0u) {
        TurnLeaf(place, normal);
    }
    if ((part & isSprung) != 0u) {
        uint wheel = (isFront ? 0u : 2u) + (place.x > 0.0 && !(isFront && _FrontHub.x == 0.0) ? 1u : 0u);
        place.y += (float(uint(instanceTint.w + 0.5) >> (6u * wheel) & 63u) - 32.0) / 32.0 * 0.12;
    }
}
#endif

#ifdef FRAGMENT
// A dark line where two panels meet, as thin as it is at any distance.
float GetGap(float away) {
    float pixel = max(fwidth(away), 1e-5);
    return clamp(0.5 - (abs(away) - 0.004) / pixel, 0.0, 1.0) * min(1.0, 0.008 / pixel);
}

float Hash(uint seed) { return fract(sin(float(seed & 4095u) * 12.9898) * 43758.5453); }

vec3 GetShirt(uint seed) {
    const vec3 shirts[8] = vec3[8](vec3(0.90, 0.88, 0.84), vec3(0.35, 0.52, 0.72), vec3(0.72, 0.22, 0.18), vec3(0.93, 0.72, 0.24),
                                   vec3(0.30, 0.48, 0.36), vec3(0.78, 0.78, 0.72), vec3(0.48, 0.30, 0.50), vec3(0.86, 0.52, 0.34));
    return ToLight(shirts[seed & 7u]);
}

// A lens before a bright bowl. `level` is how bright it is lit.
void DescribeLamp(inout Surface surface, vec3 glass, vec3 light, float level) {
    float from = length(surface.uv);
    float bowl = smoothstep(0.80, 0.66, from);
    float ribs = 0.88 + 0.12 * smoothstep(-0.3, 0.3, sin(surface.uv.x * 22.0));
    surface.color = glass * mix(0.30, 0.55 + 0.6 * from * from, bowl) * ribs;
    surface.smoothness = 0.95;
    surface.reflectivity = 0.14;
    surface.emission = light * (level * (0.12 + 0.88 * smoothstep(1.0, 0.1, from)));
}

// The four digits on a number plate, black on white; white beside them. Places in the picture are those of VehicleArt.h.
vec3 GetPlateNumber(vec2 place, uint seed) {
    const vec2 plates = vec2(0.0, 0.27), size = vec2(0.25, 0.14), digits = vec2(0.54, 0.0), digitSize = vec2(0.046, 0.14);
    const float from = 0.56, to = 0.96, low = 0.12, high = 0.88;
    vec2 on = vec2(place.x - (place.x < 0.26 ? plates.x : plates.y), place.y) / size;
    vec2 across = dFdx(place), up = dFdy(place);
    if (on.x < from || on.x >= to || on.y < low || on.y > high || place.x > digits.x) {
        return vec3(1.0);
    }
    float column = (on.x - from) / (to - from) * 4.0;
    uint number = 1000u + seed % 9000u;
    uint digit = column < 1.0 ? number / 1000u : column < 2.0 ? number / 100u : column < 3.0 ? number / 10u : number;
    const float inner = 0.7; // of the digit's place in the picture, so that they stand close together
    vec2 within = vec2(0.5 + inner * (fract(column) - 0.5), (on.y - low) / (high - low));
    vec2 scale = digitSize / size / vec2((to - from) / 4.0 / inner, high - low);
    return textureGrad(_MainTex, digits + (vec2(float(digit % 10u), 0.0) + within) * digitSize, across * scale, up * scale).rgb;
}

// Of the lamps below the roof of what carries passengers. They burn with its headlamps, and more of them at a stop.
float GetCabinLight(uint lamps, float rolled) {
    float driving = _Door.x != 0.0 && (lamps & (headLamps | isEmpty)) == headLamps ? 0.6 : 0.0;
    return _Night * max(driving, GetDoorOpening(rolled));
}

void DescribeSurface(inout Surface surface) {
    uint part = uint(surface.vertexColor.a * 255.0 + 0.5) & 15u;
    uint lamps = surface.userValue & 255u;
    uint seed = surface.userValue >> 16u;
    vec3 own = surface.vertexColor.rgb;
    vec3 place = surface.objectPosition;
    surface.alpha = 1.0;
    surface.color = own;
    bool isInside = !gl_FrontFacing;
    if (part == paint || part == secondPaint || part == lacquer) {
        surface.color = part == lacquer ? own : own * ToPaint(part == paint ? surface.tint.x : surface.tint.y);
        vec4 away = abs(place.z - _Gaps);
        float gap = GetGap(min(min(away.x, away.y), min(away.z, away.w))) * step(_GapHeights.x, place.y) * step(place.y, _GapHeights.y);
        float side = step(0.5, abs(surface.objectNormal.x));
        surface.color *= 1.0 - 0.8 * gap * side;
        float noise = texture(_NoiseTex, place.zy * 0.35 + float(seed & 63u) * 0.13).r;
        float dust = smoothstep(0.95, 0.15, place.y) * (0.25 + 0.75 * noise) * (0.10 + 0.6 * Hash(seed) * Hash(seed + 7u));
        surface.color = mix(surface.color, vec3(0.23, 0.17, 0.11), dust * 0.55);
        surface.occlusion = 0.55 + 0.45 * smoothstep(0.15, 0.9, place.y);
        surface.smoothness = 0.92 * (1.0 - dust);
        surface.reflectivity = 0.05 * (1.0 - dust);
    } else if (part == chrome) {
        surface.smoothness = 0.85;
        surface.reflectivity = 0.45;
        surface.color *= 0.6;
    } else if (part == shirt) {
        surface.color = GetShirt(seed);
    } else if (part == headLamp) {
        DescribeLamp(surface, vec3(0.62, 0.66, 0.68), vec3(1.0, 0.86, 0.62), (lamps & highBeams) != 0u ? 20.0 : (lamps & headLamps) != 0u ? 9.0 : 0.0);
    } else if (part == tailLamp && (lamps & reverseLamps) != 0u && surface.uv.y < -0.2) {
        DescribeLamp(surface, vec3(0.6), vec3(1.0, 0.95, 0.85), 3.0);
    } else if (part == tailLamp) {
        DescribeLamp(surface, vec3(0.42, 0.015, 0.01), vec3(1.0, 0.018, 0.008), (lamps & brakeLamps) != 0u ? 4.5 : (lamps & tailLamps) != 0u ? 0.8 : 0.0);
    } else if (part == leftSignal || part == rightSignal) {
        DescribeLamp(surface, vec3(0.72, 0.24, 0.02), vec3(1.0, 0.26, 0.01), (lamps & (part == leftSignal ? leftSignals : rightSignals)) != 0u ? 4.5 : 0.0);
    } else if (part == darkGlass) { // from afar: what glass and cabin look like together
        float driver = (lamps & isEmpty) == 0u ? smoothstep(0.52, 0.43, distance(place, _Driver.xyz)) : 0.0;
        surface.color = mix(vec3(0.018, 0.022, 0.024), 0.45 * GetShirt(seed), driver);
        surface.smoothness = 0.95;
        surface.reflectivity = 0.065;
        float rows = 0.75 + 0.25 * sin(place.z * 6.6);
        surface.emission = vec3(0.30, 0.24, 0.15) * GetCabinLight(lamps, surface.tint.z) * rows * smoothstep(1.4, 2.4, place.y);
    } else if (part == tyre) {
        surface.occlusion = 0.7;
        surface.color = mix(own, vec3(0.10, 0.08, 0.06), 0.10);
    } else if (part == rim) {
        // The rim doesn't turn; its pattern does.
        float radius = length(surface.uv);
        float angle = atan(surface.uv.y, surface.uv.x) + surface.tint.z;
        float holes = smoothstep(-0.05, 0.30, cos(angle * 8.0)) * smoothstep(0.14, 0.10, abs(radius - 0.66));
        float cap = smoothstep(0.30, 0.27, radius);
        float bolts = smoothstep(0.75, 0.9, cos(angle * 5.0)) * smoothstep(0.05, 0.03, abs(radius - 0.40));
        if (radius > 1.02 || isInside) { // far away, the tyre is part of the disc
            surface.color = vec3(0.012);
            surface.occlusion = 0.5;
            return;
        }
        surface.color = 0.75 * own * (1.0 - 0.88 * holes) * (1.0 - 0.45 * bolts) * mix(0.85, 1.0, cap) * (1.0 - 0.5 * smoothstep(0.90, 0.97, radius));
        surface.smoothness = 0.7;
        surface.reflectivity = 0.10 * (1.0 - holes);
        surface.occlusion = 0.8;
    } else if (part == canvas) { // canvas over hoops, with a seam at each
        float along = fract(place.z / 0.37 + 0.2);
        float hoop = sin(along * 6.2832);
        float noise = texture(_NoiseTex, place.zx * 0.6 + place.y * 0.4 + float(seed & 31u) * 0.21).r;
        surface.color = ToPaint(surface.tint.y) * (0.60 + 0.24 * noise) * (1.0 - 0.25 * smoothstep(0.035, 0.015, abs(along - 0.5)));
        surface.normal = normalize(surface.normal + vec3(0.0, 0.10 * hoop, 0.0));
        surface.smoothness = 0.25;
        surface.reflectivity = 0.01;
    } else if (part == art) {
        vec4 picture = texture(_MainTex, surface.uv);
        surface.color = mix(ToPaint(surface.tint.x), picture.rgb, picture.a) * GetPlateNumber(surface.uv, seed);
        surface.smoothness = 0.6;
        surface.reflectivity = 0.03;
    } else if (part == trim) {
        surface.smoothness = 0.5;
        surface.reflectivity = 0.03;
    }
    if (isInside) { // the lining of doors and roof, or the dark back of a wheel
        surface.color = part == tyre || part == rim ? vec3(0.012) : vec3(0.16, 0.15, 0.14);
        surface.smoothness = 0.0;
        surface.reflectivity = 0.0;
        surface.occlusion = 0.5;
        surface.emission = vec3(0.0);
    }
    if (isInside || part == cloth || part == shirt) {
        float fromLamps = 0.25 + 0.75 * smoothstep(0.6, 2.6, place.y);
        surface.emission += surface.color * vec3(1.0, 0.90, 0.70) * (GetCabinLight(lamps, surface.tint.z) * fromLamps);
    }
}
#endif
