// What canvases are drawn with: boxes with round corners, signs from the glyph atlas, and pictures. A material for images
// with a look of their own changes the colour that comes out:
//
//   #include "canvas.glsl"
//   #ifdef FRAGMENT
//   void main() { ShowColor(Dim(GetCanvasColor())); }
//   #endif

#include "finenoise.glsl"
#include "interface.glsl"
#include "signs.glsl"

// engine/ui/CanvasMesh.h says what a corner holds.
#ifdef VERTEX
layout(location = 0) in vec4 cornerPlaceAndUv;
layout(location = 1) in vec4 cornerEdge;
layout(location = 2) in vec2 cornerFill;
layout(location = 7) in vec4 cornerColor;

out vec2 uv;
out vec4 edge;
flat out vec2 fill;
out vec4 color;

void main() {
    uv = cornerPlaceAndUv.zw;
    edge = cornerEdge;
    fill = cornerFill;
    color = cornerColor;
    gl_Position = _ToClip * vec4(cornerPlaceAndUv.xy, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 uv;
in vec4 edge;      // beyond the middle of the nearest corner; its radius; softness
flat in vec2 fill; // thickness of a border, and what it is filled with
in vec4 color;

const float signFill = 1.0;
const float pictureFill = 2.0;

// How much of a pixel lies inside of a box.
float GetBoxCover() {
    float away = length(max(edge.xy, 0.0)) + min(max(edge.x, edge.y), 0.0) - edge.z;
    if (fill.x > 0.0) {
        away = abs(away + 0.5 * fill.x) - 0.5 * fill.x;
    }
    float pixel = max(length(vec2(dFdx(edge.x), dFdy(edge.x))), length(vec2(dFdx(edge.y), dFdy(edge.y))));
    float cover = clamp(0.5 - away / max(2.0 * edge.w, max(pixel, 1e-5)), 0.0, 1.0);
    return edge.w > 0.0 ? cover * cover * (3.0 - 2.0 * cover) : cover;
}

vec4 GetCanvasColor() {
    vec4 shown = color;
    if (fill.y == signFill) {
        shown.a *= GetSignCover(uv);
        return shown;
    }
#ifndef WITHOUT_PICTURES // a graphics card made of software looks at them even where there are none
    if (fill.y == pictureFill) {
        shown *= GetPicture(uv);
    } else
#endif
    {
        // Fine noise hides the steps of 8 bits in long gradients.
        shown.rgb += (GetFineNoise() - 0.5) / 255.0;
    }
    shown.a *= GetBoxCover();
    return shown;
}
#endif
