// Plain things: a colour, a picture, a gloss.
// Keywords: CUTOUT for pictures with holes.

#include "surface.glsl"

uniform sampler2D _MainTex;
#pragma default(_MainTex, white)
uniform vec4 _MainTex_ST; // scale and offset of the picture
#pragma default(_MainTex_ST, 1, 1, 0, 0)
uniform vec4 _Color;
#pragma default(_Color, 1, 1, 1, 1)
uniform vec4 _EmissionColor;
#pragma default(_EmissionColor, 0, 0, 0, 0)
uniform float _Smoothness;
uniform float _Reflectivity;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec4 picture = texture(_MainTex, surface.uv * _MainTex_ST.xy + _MainTex_ST.zw);
    surface.color *= picture.rgb * ToLight(_Color.rgb);
    surface.alpha *= picture.a * _Color.a;
    surface.smoothness = _Smoothness;
    surface.reflectivity = _Reflectivity;
    surface.emission = ToLight(_EmissionColor.rgb);
}
#endif
