// People: posed by clips that are baked into a texture, and dressed by a row of the table of looks.
//
// A vertex's colour holds two bones, the second one's share, and what it is made of with how open it lies to the sky.
// An instance's tint holds two places in the baked clips, 0..1 of all frames, and the share of the second one; its user
// value is the number of its look.

#define POSES_VERTICES
#include "surface.glsl"

uniform sampler2D _BoneTex; // three texels a bone, one row a frame
uniform vec4 _AnimInfo;     // frames, clips, bones
uniform sampler2D _Looks;   // one column for each kind of stuff; alpha is its pattern
uniform sampler2DArray _Faces;
uniform float _SeenThrough; // metres: whoever stands nearer before the lens than this dissolves

const int skin = 0, face = 1, hair = 2, shirt = 3, top = 4, bottom = 5, skirt = 6, cloth = 7, shoes = 8, bag = 9, trim = 10,
          white = 11, headwear = 12, stick = 13, collar = 14, gold = 15;

#ifdef VERTEX
void AddBone(float bone, float row, float share, inout vec4 x, inout vec4 y, inout vec4 z) {
    vec2 texel = 1.0 / vec2(textureSize(_BoneTex, 0));
    vec2 place = vec2(bone * 3.0 + 0.5, row + 0.5) * texel; // between two frames the texture blends by itself
    x += share * textureLod(_BoneTex, place, 0.0);
    y += share * textureLod(_BoneTex, place + vec2(texel.x, 0.0), 0.0);
    z += share * textureLod(_BoneTex, place + vec2(2.0 * texel.x, 0.0), 0.0);
}

void PoseVertex(inout vec3 position, inout vec3 normal) {
    vec3 bones = vec3(floor(vertexColor.rg * 255.0 + 0.5), vertexColor.b);
    vec4 x = vec4(0.0), y = vec4(0.0), z = vec4(0.0);
    vec2 rows = instanceTint.xy * _AnimInfo.x;
    float second = instanceTint.z;
    AddBone(bones.x, rows.x, (1.0 - bones.z) * (1.0 - second), x, y, z);
    if (bones.z > 0.0) {
        AddBone(bones.y, rows.x, bones.z * (1.0 - second), x, y, z);
    }
    if (second > 0.0) {
        AddBone(bones.x, rows.y, (1.0 - bones.z) * second, x, y, z);
        AddBone(bones.y, rows.y, bones.z * second, x, y, z);
    }
    vec4 place = vec4(position, 1.0);
    position = vec3(dot(x, place), dot(y, place), dot(z, place));
    normal = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
}
#endif

#ifdef FRAGMENT

// 1 on a line of this width, with soft edges.
float Line(float distance, float width) {
    float pixel = fwidth(distance) + 1e-5;
    return clamp((width - abs(distance)) / pixel + 0.5, 0.0, 1.0) * min(1.0, 2.0 * width / pixel);
}

vec3 Weave(vec3 color, vec3 second, float pattern, vec2 place) {
    if (pattern < 0.5) {
        return color;
    }
    if (pattern < 1.5) { // stripes
        return mix(color, second, 0.75 * Line(abs(fract(place.x / 0.024) - 0.5) * 0.024, 0.0030));
    }
    if (pattern < 2.5) { // checks
        float lines = Line((fract(place.x / 0.045) - 0.5) * 0.045, 0.007) + Line((fract(place.y / 0.045) - 0.5) * 0.045, 0.007);
        return mix(color, second, 0.42 * lines);
    }
    if (pattern < 3.5) { // dots, set off
        vec2 cell = place / 0.042;
        cell.x += 0.5 * floor(mod(cell.y, 2.0));
        return mix(color, second, Line(length(fract(cell) - 0.5) * 0.042, 0.0075));
    }
    // broad bands
    return mix(color, second, step(0.5, fract(place.y / 0.13)));
}

// Bends the normal as if the surface were this much higher, in metres.
vec3 Emboss(vec3 normal, vec3 position, float height) {
    vec3 right = dFdx(position), up = dFdy(position);
    vec3 across = cross(up, normal), along = cross(normal, right);
    float area = dot(right, across);
    vec3 slope = sign(area) * (dFdx(height) * across + dFdy(height) * along);
    return NormalizeOr(abs(area) * normal - slope, normal);
}

void DescribeSurface(inout Surface surface) {
#ifndef SHADOW_PASS
    if (length(surface.offset) < _SeenThrough * (0.5 + 0.5 * GetFineNoise())) {
        discard;
    }
    float stored = surface.vertexColor.a * 255.0;
    int part = int((stored + 0.5) / 16.0);
    float open = clamp((stored - float(part) * 16.0) / 15.0, 0.0, 1.0);
    int look = int(surface.userValue);
    vec4 dye = texelFetch(_Looks, ivec2(part, look), 0);
    vec3 color = dye.rgb;
    vec2 uv = surface.uv;
    surface.alpha = 1.0;
    surface.translucency = 0.10;
    bool isFabric = (part >= shirt && part <= cloth) || part == collar;
    float ahead = step(0.0, surface.objectPosition.z);
    bool isFoot = part == white && surface.objectPosition.y < 0.09 && abs(surface.objectPosition.z) < 0.3 && dye.a * 255.0 > 0.5;
    if (isFoot) { // sandals: a sole, a strap over the toes and one behind
        float z = surface.objectPosition.z;
        bool isStrap = surface.objectPosition.y < 0.014 || (z > 0.055 && z < 0.10) || (z > -0.02 && z < 0.0);
        part = isStrap ? shoes : skin;
        color = texelFetch(_Looks, ivec2(part, look), 0).rgb;
    }
    // Where clothes are open at the neck.
    vec2 throat = vec2(uv.x, uv.y - 1.475);
    bool isOpen = ahead > 0.5 && ((part == shirt && throat.y > -0.085 && abs(throat.x) < 0.50 * (throat.y + 0.085)) ||
                                  (part == top && length(throat * vec2(0.9, 0.75)) < 0.058));
    if (isOpen) {
        part = skin;
        isFabric = false;
        color = texelFetch(_Looks, ivec2(skin, look), 0).rgb * 0.92;
    }
    if (part == face) {
        float layer = floor(uv.y * 0.5);
        vec4 paint = texture(_Faces, vec3(uv.x, uv.y - 2.0 * layer - 0.25, layer), -1.0); // eyes stay clear
        color = texelFetch(_Looks, ivec2(skin, look), 0).rgb;
        vec3 lips = color * vec3(0.95, 0.42, 0.42) + vec3(0.03, 0.0, 0.0);
        color = mix(color, lips, paint.a);
        color = mix(color, texelFetch(_Looks, ivec2(hair, look), 0).rgb, paint.b);
        color = mix(color, vec3(0.50, 0.47, 0.43), paint.g);
        color *= paint.r;
    }
    if (part == skin || part == face) {
        surface.translucency = 0.22;
        surface.smoothness = 0.25;
    }
    if (part == hair) {
        float strands = texture(_NoiseTex, vec2(uv.x * 7.0, uv.y * 0.6)).r;
        color *= 0.7 + 0.7 * strands;
        surface.smoothness = 0.35;
    }
    if (isFabric) {
        vec3 second = texelFetch(_Looks, ivec2(trim, look), 0).rgb;
        float pattern = floor(dye.a * 255.0 + 0.5);
        if (part == cloth) { // across 0..1, along in metres
            color = Weave(color, second, pattern, vec2(uv.x * 0.24, uv.y));
            float border = 0.5 - abs(uv.x - 0.5);
            color = mix(color, second, Line(border - 0.05, 0.05));
        } else {
            color = Weave(color, second, pattern, uv);
        }
        if (part == skirt) {
            color = mix(color, second, Line(uv.y - 0.075, 0.030) + Line(uv.y - 0.125, 0.005));
            float pleats = 0.5 + 0.5 * sin(uv.x * 190.0);
            color *= 1.0 - 0.30 * pleats * (1.0 - smoothstep(0.05, 0.10, abs(uv.x)));
        }
        if (part == shirt) {
            color *= 1.0 - 0.22 * ahead * Line(abs(uv.x) - 0.015, 0.0012);
            float button = length(vec2(uv.x, (fract(uv.y / 0.085) - 0.5) * 0.085));
            color = mix(color, vec3(0.75), 0.8 * ahead * Line(button, 0.0045));
            vec2 pocket = abs(vec2(uv.x + 0.078, uv.y - 1.255)) - vec2(0.042, 0.048);
            color *= 1.0 - 0.20 * ahead * Line(max(pocket.x, pocket.y), 0.0013);
        }
        // Folds: long soft ones that follow the limb.
        vec2 foldPlace = part == cloth ? vec2(uv.x * 0.45, uv.y * 0.35) : vec2(uv.x * 1.5 + uv.y * 0.35, uv.y * 0.55);
        float folds = textureLod(_NoiseTex, foldPlace + float(look) * 0.37, 2.0).r;
        color *= 0.86 + 0.28 * folds;
        surface.normal = Emboss(surface.normal, surface.offset, 0.020 * folds);
    }
    if (part == headwear) {
        float wraps = abs(fract(uv.y / 0.030 + abs(surface.objectPosition.x) * 9.0) - 0.5);
        color *= 1.0 - 0.28 * step(0.5, dye.a * 255.0) * smoothstep(0.30, 0.5, wraps);
    }
    if (part == shoes || part == bag || part == stick || part == gold) {
        surface.smoothness = 0.5;
        surface.reflectivity = 0.03;
    }
    surface.color = color * mix(0.72, 1.0, open);
    surface.occlusion = open;
#endif
}

#endif
