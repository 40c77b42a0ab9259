// The looks of solid things: place, light, shadow, reflections and fog are done here. A material says what its surface
// is like:
//
//   #include "surface.glsl"
//   uniform vec4 _Color;
//   #ifdef FRAGMENT
//   void DescribeSurface(inout Surface surface) {
//       surface.color *= ToLight(_Color.rgb);
//   }
//   #endif
//
// Before the include a shader may
//   #define CUTOUT            what has an alpha below a half is a hole, also in its shadow
//   #define MOVES_VERTICES    and write, outside of #ifdef FRAGMENT, void MoveVertex(inout vec3 offset, Vertex vertex)
//   #define POSES_VERTICES    and write, for VERTEX, void PoseVertex(inout vec3 position, inout vec3 normal), which
//                             bends limbs and turns wheels in the object's own space. It may read everything of vertex
//                             and instance: four numbers of the instance fit into its tint, bones into vertex colours.
// What a shader doesn't ask for costs nothing.
//
// Materials with the keyword PEEPHOLE have a hole with soft edges, through which a place behind them is seen. Who stands
// there may have such a material, too: it has the hole only on this side of a wall.

#include "finenoise.glsl"
#include "instance.glsl"
#include "light.glsl"

struct Vertex {
    vec3 position; // in the object's own space
    vec3 normal;
    vec2 uv;
    vec4 color; // as it is shown
    vec4 tint;  // of the instance, as it was given
};

struct Surface {
    // Given.
    vec3 position;       // in the world: for patterns, as it gets coarse far from the middle
    vec3 offset;         // from the camera: exact everywhere
    vec3 objectPosition; // in the object's own space
    vec3 objectNormal;
    vec3 objectScale;
    vec2 uv;
    vec4 vertexColor; // rgb is light
    vec4 tint;        // of the instance, as it was given
    vec3 view;        // from the camera to here, of length 1
    uint renderingLayers;
    uint userValue; // what the object has to tell its shaders

    // To be described. All start as a dull surface in the colour of vertex and instance.
    vec3 color; // share of the light that is thrown back
    float alpha;
    vec3 normal;
    float occlusion;    // 1 is open to the sky
    float smoothness;   // 0..1, how small the sun's highlight is
    float glint;        // how much of that highlight shows; 1 but for panes, which would hide who sits behind them
    float reflectivity; // share of the sky that is mirrored when seen straight on: paint 0.04, glass 0.1, chrome 0.7
    float translucency; // light that shines through, as in leaves
    vec3 emission;
    float water; // 0..1, on the ground: there it mirrors also what stands around
    vec3 lean;   // how waves tilt what is mirrored, and only that
};

#ifdef VERTEX

out vec3 fragmentOffset;
out vec3 fragmentNormal;
out vec3 fragmentObjectPosition;
out vec3 fragmentObjectNormal;
out vec2 fragmentUv;
out vec4 fragmentColor;
flat out vec3 fragmentScale;
flat out vec4 fragmentTint;
flat out uvec3 fragmentBits;
#ifndef SHADOW_PASS
out float fragmentSunlit; // what clouds let through

// They are so much larger than what is drawn that its corners are enough. At night they shade nothing.
float GetSunBelowClouds(vec2 place) {
#if defined(LAMPS) && !defined(SUN_SHADOWS)
    return 1.0;
#else
    float cloud = textureLod(_CoarseNoiseTex, place / 800.0 + cloudShade.zw, 0.0).r;
    return 1.0 - cloudShade.x * smoothstep(cloudShade.y, cloudShade.y + 0.12, cloud);
#endif
}
#endif

#ifdef MOVES_VERTICES
void MoveVertex(inout vec3 offset, Vertex vertex);
#endif
#ifdef POSES_VERTICES
void PoseVertex(inout vec3 position, inout vec3 normal);
#endif

void main() {
    vec3 posedPosition = vertexPosition;
    vec3 posedNormal = vertexNormal;
#ifdef POSES_VERTICES
    PoseVertex(posedPosition, posedNormal);
#endif
    vec3 offset = ToOffset(posedPosition);
    vec3 x = vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x);
    vec3 y = vec3(instanceRow0.y, instanceRow1.y, instanceRow2.y);
    vec3 z = vec3(instanceRow0.z, instanceRow1.z, instanceRow2.z);
#ifdef MOVES_VERTICES
    MoveVertex(offset, Vertex(vertexPosition, vertexNormal, vertexUv, vertexColor, instanceTint));
#endif
    // Right for every scale, also for 0 on one axis.
    vec3 yz = cross(y, z);
    vec3 normal = posedNormal.x * yz + posedNormal.y * cross(z, x) + posedNormal.z * cross(x, y);
    fragmentNormal = dot(x, yz) < 0.0 ? -normal : normal;
    fragmentOffset = offset;
    fragmentObjectPosition = vertexPosition;
    fragmentObjectNormal = posedNormal;
    fragmentUv = vertexUv;
    fragmentColor = vec4(ToLight(vertexColor.rgb), vertexColor.a);
    fragmentScale = vec3(length(x), length(y), length(z));
    fragmentTint = instanceTint;
    fragmentBits = instanceBits;
#ifndef SHADOW_PASS
    fragmentSunlit = GetSunBelowClouds(offset.xz + cameraPosition.xz);
#endif
    gl_Position = offsetToClip * vec4(offset, 1.0);
}

#endif
#ifdef FRAGMENT

in vec3 fragmentOffset;
in vec3 fragmentNormal;
in vec3 fragmentObjectPosition;
in vec3 fragmentObjectNormal;
in vec2 fragmentUv;
in vec4 fragmentColor;
flat in vec3 fragmentScale;
flat in vec4 fragmentTint;
flat in uvec3 fragmentBits;

#ifdef SHADOW_PASS
const float fragmentSunlit = 1.0;
#else
in float fragmentSunlit;

layout(location = 0) out vec4 pixel;
#endif

void DescribeSurface(inout Surface surface);

uniform vec4 _Peephole; // the place in the world, and how many metres around it are seen; 0 while there is no hole

// 0..1, how open it is where one looks along `view`.
float GetPeephole(vec3 view) {
    vec3 place = _Peephole.xyz - cameraPosition.xyz;
    float away = dot(place, view);
    float aside = length(place - away * view); // from it to the line of sight
    return _Peephole.w > 0.0 && away > 0.0 ? 1.0 - smoothstep(0.6 * _Peephole.w, _Peephole.w, aside) : 0.0;
}

#ifdef PEEPHOLE
uniform vec4 _PeepholeWall; // the way through it, and how many metres before the place it is

bool IsInPeephole(Surface surface) {
    vec3 place = _Peephole.xyz - cameraPosition.xyz;
    bool isBefore = dot(surface.offset - place, _PeepholeWall.xyz) < -_PeepholeWall.w;
    return isBefore && GetFineNoise() < GetPeephole(surface.view);
}
#endif

Surface BeginSurface() {
    Surface surface;
    surface.position = fragmentOffset + cameraPosition.xyz;
    surface.offset = fragmentOffset;
    surface.objectPosition = fragmentObjectPosition;
    surface.objectNormal = fragmentObjectNormal;
    surface.objectScale = fragmentScale;
    surface.uv = fragmentUv;
    surface.vertexColor = fragmentColor;
    surface.tint = fragmentTint;
    surface.view = normalize(fragmentOffset);
    surface.renderingLayers = fragmentBits.x;
    surface.userValue = fragmentBits.y;
    surface.color = fragmentColor.rgb * ToLight(fragmentTint.rgb);
    surface.alpha = fragmentTint.a;
    surface.normal = NormalizeOr(fragmentNormal, vec3(0.0, 1.0, 0.0)) * (gl_FrontFacing ? 1.0 : -1.0);
    surface.occlusion = 1.0;
    surface.smoothness = 0.0;
    surface.glint = 1.0;
    surface.reflectivity = 0.0;
    surface.translucency = 0.0;
    surface.emission = vec3(0.0);
    surface.water = 0.0;
    surface.lean = vec3(0.0);
    return surface;
}

float GetMirroredShare(Surface surface) {
    float grazing = 1.0 - max(-dot(surface.view, surface.normal), 0.0);
    float squared = grazing * grazing;
    return mix(surface.reflectivity, 1.0, squared * squared * grazing * surface.smoothness);
}

vec3 LightSurface(Surface surface, out float mirrored) {
    mirrored = 0.0;
    float sunShare = (fragmentBits.z & 1u) == 0u ? GetSunShare(surface.offset, surface.normal) : 1.0;
    sunShare *= fragmentSunlit;
    float wrap = 0.6 * surface.translucency;
    vec3 light = GetAmbient(surface.normal) * surface.occlusion;
    light += sunLight.rgb * (GetSunFacing(surface.normal, wrap) * sunShare);
    light += GetLampLight(surface.offset, surface.normal);
    if (surface.translucency > 0.0) {
        float throughIt = max(dot(surface.view, sunDirection.xyz), 0.0);
        light += sunLight.rgb * (surface.translucency * (0.15 + 0.85 * throughIt * throughIt * throughIt) * sunShare);
    }
    vec3 color = surface.color * light;
    if (surface.reflectivity > 0.0) {
        mirrored = GetMirroredShare(surface);
        vec3 reflected = reflect(surface.view, surface.normal + surface.lean);
        color = mix(color, GetReflection(reflected, 1.0 - surface.smoothness) * surface.occlusion, mirrored);
    }
    if (surface.smoothness > 0.0) {
        vec3 halfway = normalize(sunDirection.xyz - surface.view);
        float sharpness = exp2(1.0 + 9.0 * surface.smoothness);
        float highlight = pow(max(dot(surface.normal, halfway), 0.0), sharpness) * (sharpness + 8.0) / 25.0;
        color += sunLight.rgb * (highlight * sunDirection.w * surface.glint * (0.04 + surface.reflectivity) * sunShare);
    }
    return color + surface.emission;
}

void main() {
#ifdef SHADOW_PASS
#ifdef CUTOUT
    Surface surface = BeginSurface();
    DescribeSurface(surface);
    if (surface.alpha < 0.5) {
        discard;
    }
#endif
#else
    Surface surface = BeginSurface();
    DescribeSurface(surface);
#ifdef CUTOUT
    if (surface.alpha < 0.5) {
        discard;
    }
    surface.alpha = 1.0;
#endif
#ifdef PEEPHOLE
    if (IsInPeephole(surface)) {
        discard;
    }
#endif
    float mirrored;
    pixel = vec4(ApplyFog(LightSurface(surface, mirrored), surface.offset) * surface.alpha, surface.alpha);
#ifdef WET
    pixel.a += surface.water * mirrored; // for mirror.glsl
#endif
#endif
}

#endif
