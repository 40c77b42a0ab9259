// Leaves, blades and bark. The alpha of a vertex is the number of its picture. Leaves let the sun through and sway in the
// wind; bark, which comes first among the pictures, does neither.
//
// Many layers of them lie behind each other, most of it holes. So light and fog are worked out for corners, and a pixel
// only reads its picture and whether it lies in the shade.
//
// Leaves of crowns and grass are cards that turn to the viewer, see LeafCards.h.

#define CUTOUT
#define MOVES_VERTICES
#include "instance.glsl"
#include "light.glsl"

uniform sampler2DArray _Leaves;
uniform float _FirstLeaf;     // the number of the first picture that isn't bark
uniform float _LastOfCrowns;  // from there to this one they make up crowns of trees
uniform float _FirstFarPlant; // from there on whole plants, see FarPlant.h
uniform float _ClearReach;    // metres from the camera to what it follows

#ifdef VERTEX

out vec2 picturePlace;
flat out float pictureNumber;
#ifndef SHADOW_PASS
out vec3 shadedLight;
out vec3 sunnyLight; // what the sun adds
out vec3 fogLight; // thicker at the foot of far plants
out vec3 shadowPlace;
#endif

// Another number for each leaf, 0..1. All corners of one have the same normal.
float GetLot() { return fract(dot(vertexNormal, vec3(91.7, 57.3, 73.9))); }

// Leaves on the far side of a crown are hidden by those on the near side, and drawing them would take as long.
bool IsHidden(float number, vec3 outside) {
    if (number < _FirstLeaf || number > _LastOfCrowns) {
        return false;
    }
    vec3 crown = vec3(instanceRow0.w, instanceRow1.w + 5.0 * instanceRow1.y, instanceRow2.w);
    float distance = length(crown);
    return distance > 9.0 && dot(outside, crown) > 0.3 * length(outside) * distance;
}

#ifndef SHADOW_PASS
// Leaves before a vehicle that the camera follows would hide the road: one by one they get small. 0..1 of their size.
float GetClearance(vec3 offset) {
    vec4 seen = offsetToClip * vec4(offset, 1.0);
    float distance = length(offset);
    float aside = smoothstep(0.3, 0.6, abs(seen.x) / max(seen.w, 0.1)); // there they are in nobody's way
    aside *= smoothstep(2.5, 5.0, distance);                            // but for those around the camera itself
    float low = step(vertexPosition.y, 1.8);
    float last = _ClearReach * mix(0.70, 0.95, GetLot());
    return max(max(aside, low), smoothstep(0.9 * last, last, distance));
}
#endif

// Where a level of detail gives way to the next, its leaves vanish one by one.
bool IsGone(float number) {
    float share = float(instanceBits.z >> 8u) / 255.0;
    return (instanceBits.z & 2u) != 0u && number >= _FirstLeaf && number < _FirstFarPlant && GetLot() < share;
}

// How far a card reaches from where it grows, in metres. The place in its picture is left.
float TakeReach(inout vec2 uv) {
    float reach = floor(uv.x) * 0.01 * length(vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x));
    uv = fract(uv);
    return reach;
}

// Those at the rim lean back a little, so that the crown looks round.
void TurnLeaf(inout vec3 offset, inout vec3 outside, inout vec2 uv) {
    float reach = TakeReach(uv);
#ifdef SHADOW_PASS
    vec3 towardsViewer = sunDirection.xyz;
#else
    vec3 towardsViewer = -normalize(offset);
    reach *= GetClearance(offset);
#endif
    vec3 facing = normalize(0.5 * outside + towardsViewer);
    vec3 right = normalize(cross(vec3(outside.z, outside.x, -outside.y), facing)); // another way for each
    vec2 side = sign(uv - 0.5);
    vec3 corner = right * side.x + cross(facing, right) * side.y;
    offset += corner * reach;
    outside += 0.4 * corner; // lit as a round tuft
}

// It turns about its stalks, and leans back from those who look down on it.
void TurnTuft(inout vec3 offset, inout vec2 uv) {
    float up = vertexUv.y;
    float reach = TakeReach(uv);
    uv.y = up;
#ifdef SHADOW_PASS
    vec3 away = -sunDirection.xyz;
#else
    vec3 away = normalize(offset);
#endif
    vec2 back = normalize(away.xz + 9.0 * vertexNormal.xz * (1.0 - 0.5 * abs(away.y)) + vec2(1e-4, 0.0));
    offset.xz += vec2(back.y, -back.x) * (reach * (2.0 * uv.x - 1.0)) + back * (up * reach * away.y * away.y);
}

// A card that faces the camera, or the sun while it casts its shadow. From there the plant's own side is shown.
void TurnFarPlant(inout vec3 offset, inout vec3 outside, inout vec2 uv) {
    vec3 x = vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x), z = vec3(instanceRow0.z, instanceRow1.z, instanceRow2.z);
    float side = vertexNormal.x * 16.0;
    vec3 middle = offset - x * side;
#ifdef SHADOW_PASS
    vec2 away = -sunDirection.xz;
#else
    vec2 away = middle.xz;
#endif
    away = normalize(away + vec2(1e-4, 0.0));
    vec3 right = vec3(away.y, 0.0, -away.x);
    offset = middle + right * (side * length(x));
#ifndef SHADOW_PASS
    // Trunks get thinner than a pixel, and crowns would float: they sink towards the ground.
    offset.y -= 2.6 * instanceRow1.y * smoothstep(200.0, 550.0, length(middle.xz));
#endif
    float eighths = atan(-dot(x.xz, away), -dot(z.xz, away)) * (4.0 / 3.14159265) - vertexNormal.z * 8.0;
    float view = mod(floor(eighths + 0.5), 8.0);
    uv.x = (view > 3.5 ? 0.25 - uv.x : uv.x) + 0.25 * mod(view, 4.0);
    outside = right * sign(side) * 0.8 + vec3(0.0, mix(-0.2, 1.1, vertexNormal.y), 0.0) - vec3(away.x, 0.0, away.y) * 0.9;
}

void main() {
    float number = floor(vertexColor.a * 255.0 + 0.5);
    float leaf = step(_FirstLeaf, number);
    vec3 outside = Turn(vertexNormal);
    vec2 uv = vertexUv;
    vec3 offset = ToOffset(vertexPosition);
    bool isHidden = IsHidden(number, outside);
    if (number >= _FirstFarPlant) {
        TurnFarPlant(offset, outside, uv);
    } else if (leaf > 0.0 && uv.x > 1.0 && uv.y > 1.0) {
        TurnLeaf(offset, outside, uv);
    } else if (leaf > 0.0 && uv.x > 1.0) {
        TurnTuft(offset, uv);
    }
    picturePlace = uv;
    pictureNumber = number;
#ifndef SHADOW_PASS
    if (isHidden || IsGone(number)) {
        gl_Position = vec4(0.0); // all corners in one point: nothing is left to draw
        return;
    }
#endif
    float time = timeAndExposure.x;
    float reach = leaf * min(0.012 * vertexPosition.y, 0.08);
    vec3 position = offset + cameraPosition.xyz;
    vec2 phase = position.xz * 0.35 + position.y * 0.2;
    float strength = 0.8 + 1.6 * treeWind.w;
    offset.xz += reach * strength * vec2(sin(time * 1.7 + phase.x), sin(time * 1.3 + phase.y));
    // Trunks bend with their crowns, and each gust runs over the land.
    float height = min(vertexPosition.y * instanceRow1.y, 14.0);
    float gust = 0.65 + 0.35 * sin(time * 1.1 - 0.06 * dot(position.xz, treeWind.xz));
    offset.xz += 0.006 * height * height * treeWind.w * gust * treeWind.xz;
    gl_Position = offsetToClip * vec4(offset, 1.0);
#ifndef SHADOW_PASS
    // A crown is lit as a whole: the normals that the tree gave hold for both sides of a leaf.
    vec3 normal = NormalizeOr(outside, vec3(0.0, 1.0, 0.0));
    vec3 view = normalize(offset);
    float translucency = 0.45 * leaf;
    float throughIt = max(dot(view, sunDirection.xyz), 0.0);
    float sun = GetSunFacing(normal, 0.6 * translucency) + translucency * (0.15 + 0.85 * throughIt * throughIt * throughIt);
    vec3 fog = ApplyFog(vec3(0.0), offset);
    vec3 color = ToLight(vertexColor.rgb) * ToLight(instanceTint.rgb) * (ApplyFog(vec3(1.0), offset) - fog);
    // Where no lamp shines. Far plants have their colours in their pictures.
    vec3 unlit = number < _FirstFarPlant ? DullByNight(color) : color * mix(vec3(1.0), vec3(0.45, 0.85, 0.90), moonPlace.w);
    shadedLight = unlit * GetAmbient(normal) + color * GetLampLight(offset, normal);
    sunnyLight = unlit * sunLight.rgb * sun * (number < _FirstFarPlant ? 1.0 : 0.72); // others shade it, too
    if (leaf > 0.0 && number <= _LastOfCrowns) {
        shadedLight += 0.35 * sunnyLight; // through the gaps above
        sunnyLight *= 0.65;
    } else if (leaf > 0.0 && number < _FirstFarPlant) {
        shadedLight += 0.15 * sunnyLight; // from the sunny ground around: grass below trees would look burnt
        sunnyLight *= 0.85;
    }
    fogLight = fog;
    vec4 clip = offsetToShadow * vec4(offset + normal * 0.1, 1.0);
    bool isShaded = number < _FirstFarPlant && (instanceBits.z & 1u) == 0u && shadowValues.y > 0.0 &&
                    max(abs(clip.x), abs(clip.y)) < 1.0;
    shadowPlace = isShaded ? clip.xyz * 0.5 + 0.5 : vec3(0.5, 0.5, -1.0);
#endif
}

#endif
#ifdef FRAGMENT

in vec2 picturePlace;
flat in float pictureNumber;
#ifndef SHADOW_PASS
in vec3 shadedLight;
in vec3 sunnyLight;
in vec3 fogLight;
in vec3 shadowPlace;
layout(location = 0) out vec4 pixel;
#endif

void main() {
    vec4 picture = ReadColor(_Leaves, vec3(picturePlace, pictureNumber));
    if (picture.a < 0.5) {
        discard;
    }
#ifndef SHADOW_PASS
    vec3 light = shadedLight + sunnyLight;
#ifdef SUN_SHADOWS
    light -= sunnyLight * (shadowValues.y * (1.0 - texture(_SunShadow, shadowPlace)));
#endif
    pixel = vec4(picture.rgb * light + fogLight, 1.0);
#endif
}

#endif
