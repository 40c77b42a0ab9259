// Panes that are looked through, from both sides. Drawn after all solid things.

#include "surface.glsl"

uniform vec4 _Color; // its alpha is what the pane holds back
#pragma default(_Color, 0.09, 0.12, 0.13, 0.34)

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    float grazing = 1.0 - abs(dot(surface.view, surface.normal));
    float mirrored = mix(0.06, 1.0, pow(grazing, 5.0));
    surface.color = ToLight(_Color.rgb);
    surface.alpha = mirrored + (1.0 - mirrored) * _Color.a;
    surface.smoothness = 1.0;
    surface.reflectivity = 0.06 / mix(0.06, 1.0, _Color.a); // what is mirrored doesn't fade with the alpha
}
#endif
