// Texts in the world: paint on a sign, or the lamps of a display.

#define MOVES_VERTICES
#include "signs.glsl"
#include "surface.glsl"

uniform float _Glow;
uniform vec4 _ClipRect; // left, bottom, right, top in the world; shows nothing outside of it
#pragma default(_ClipRect, -1e9, -1e9, 1e9, 1e9)
uniform float _MaskSoftnessX; // metres inside of it over which the text fades
uniform float _MaskSoftnessY;

// A little nearer to the camera than the board behind it, which changes nothing of what is seen.
void MoveVertex(inout vec3 offset, Vertex vertex) { offset *= 0.998; }

#ifdef FRAGMENT
float GetClipShare(vec2 place) {
    vec2 inside = min(place - _ClipRect.xy, _ClipRect.zw - place);
    vec2 share = clamp(inside / max(vec2(_MaskSoftnessX, _MaskSoftnessY), 1e-4), 0.0, 1.0);
    return share.x * share.y;
}

void DescribeSurface(inout Surface surface) {
    surface.alpha *= surface.vertexColor.a * GetSignCover(surface.uv) * GetClipShare(surface.position.xy);
    surface.emission = surface.color * _Glow;
    surface.color *= 1.0 - _Glow;
}
#endif
