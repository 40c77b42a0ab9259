// A bar that is filled from the left up to _FillAmount. Its colour goes from low over middle to high along the way.

#include "canvas.glsl"

uniform float _FillAmount;
uniform vec4 _LowColor;
#pragma default(_LowColor, 0.941, 0.306, 0.345, 1)
uniform vec4 _MiddleColor;
#pragma default(_MiddleColor, 1, 0.706, 0.133, 1)
uniform vec4 _HighColor;
#pragma default(_HighColor, 0.184, 0.745, 0.455, 1)
uniform vec4 _EmptyColor;
#pragma default(_EmptyColor, 0.827, 0.792, 0.733, 1)

#ifdef FRAGMENT
void main() {
    vec4 shown = GetCanvasColor();
    float place = clamp(uv.x, 0.0, 1.0);
    vec3 full = place < 0.5 ? mix(_LowColor.rgb, _MiddleColor.rgb, place * 2.0)
                            : mix(_MiddleColor.rgb, _HighColor.rgb, place * 2.0 - 1.0);
    float pixel = max(fwidth(uv.x), 1e-5);
    float isFull = clamp((_FillAmount - uv.x) / pixel + 0.5, 0.0, 1.0);
    ShowColor(vec4(shown.rgb * mix(_EmptyColor.rgb, full, isFull), shown.a));
}
#endif
