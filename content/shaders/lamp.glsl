// The glass of a lamp. Keyword _EMISSION: it is lit.

#include "surface.glsl"

uniform vec4 _Color;
#pragma default(_Color, 0.9, 0.9, 0.88, 1)
uniform vec4 _EmissionColor;
#pragma default(_EmissionColor, 1, 1, 1, 1)
uniform float _EmissionStrength;
#pragma default(_EmissionStrength, 6)

uniform float _Level;
#pragma default(_Level, 1)

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.color = ToLight(_Color.rgb);
    surface.smoothness = 0.95;
    surface.reflectivity = 0.08;
#ifdef _EMISSION
    surface.emission = ToLight(_EmissionColor.rgb) * (_EmissionStrength * _Level);
#endif
}
#endif
