// Leaves, blades and bark. The alpha of a vertex is the number of its picture. Leaves let the sun through and sway in the
// wind; bark, which comes first among the pictures, does neither.

#define CUTOUT
#define MOVES_VERTICES
#include "surface.glsl"

uniform sampler2DArray _Leaves;
uniform float _FirstLeaf;    // the number of the first picture that isn't bark
uniform float _LastOfCrowns; // from there to this one they make up crowns of trees

float IsLeaf(float vertexAlpha) { return step(_FirstLeaf - 0.5, vertexAlpha * 255.0); }

#if defined(VERTEX) && !defined(SHADOW_PASS)
// Leaves on the far side of a crown are hidden by those on the near side, and drawing them would take as long.
bool IsHidden(Vertex vertex) {
    if (IsLeaf(vertex.color.a) < 0.5 || vertex.color.a * 255.0 > _LastOfCrowns + 0.5) {
        return false;
    }
    vec3 outside = vec3(dot(instanceRow0.xyz, vertex.normal), dot(instanceRow1.xyz, vertex.normal),
                        dot(instanceRow2.xyz, vertex.normal));
    vec3 crown = vec3(instanceRow0.w, instanceRow1.w + 5.0 * instanceRow1.y, instanceRow2.w);
    float distance = length(crown);
    return distance > 9.0 && dot(outside, crown) > 0.3 * length(outside) * distance;
}
#endif

void MoveVertex(inout vec3 offset, Vertex vertex) {
#if defined(VERTEX) && !defined(SHADOW_PASS)
    if (IsHidden(vertex)) {
        offset = vec3(0.0); // all corners in one point: nothing is left to draw
        return;
    }
#endif
    float time = timeAndExposure.x;
    float reach = IsLeaf(vertex.color.a) * min(0.012 * vertex.position.y, 0.08);
    vec3 position = offset + cameraPosition.xyz;
    vec2 phase = position.xz * 0.35 + position.y * 0.2;
    offset.xz += reach * vec2(sin(time * 1.7 + phase.x), sin(time * 1.3 + phase.y));
}

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    float layer = floor(surface.vertexColor.a * 255.0 + 0.5);
    vec4 picture = texture(_Leaves, vec3(surface.uv, layer));
    surface.alpha = picture.a;
#ifndef SHADOW_PASS
    float leaf = IsLeaf(surface.vertexColor.a);
    surface.color *= picture.rgb;
    surface.translucency = 0.45 * leaf;
    // A crown is lit as a whole: the normals that the tree gave hold for both sides of a leaf.
    surface.normal = mix(surface.normal, normalize(fragmentNormal), leaf);
#endif
}
#endif
