// Lacquered metal of a bus: its livery is one picture. Dirt gathers low down.

#include "surface.glsl"

uniform sampler2D _MainTex;
#pragma default(_MainTex, white)
uniform vec4 _Color;
#pragma default(_Color, 1, 1, 1, 1)

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.color *= texture(_MainTex, surface.uv).rgb * ToLight(_Color.rgb);
    surface.occlusion = 0.55 + 0.45 * smoothstep(0.2, 1.3, surface.objectPosition.y);
    surface.smoothness = 0.92;
    surface.reflectivity = 0.045;
}
#endif
