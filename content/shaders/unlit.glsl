// Things that shine by themselves, or show a picture as it is.

#include "surface.glsl"

uniform sampler2D _MainTex;
#pragma default(_MainTex, white)
uniform vec4 _MainTex_ST; // scale and offset of the picture
#pragma default(_MainTex_ST, 1, 1, 0, 0)
uniform vec4 _Color;
#pragma default(_Color, 1, 1, 1, 1)
uniform float _FadesWithin; // metres from the camera, times the object's scale
#pragma default(_FadesWithin, 0.01)

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    vec4 picture = texture(_MainTex, surface.uv * _MainTex_ST.xy + _MainTex_ST.zw);
    surface.emission = surface.color * picture.rgb * ToLight(_Color.rgb);
    surface.color = vec3(0.0);
    float whole = _FadesWithin * surface.objectScale.x;
    surface.alpha *= picture.a * _Color.a * smoothstep(0.3 * whole, whole, length(surface.offset));
}
#endif
