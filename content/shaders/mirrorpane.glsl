// The pane of an outer mirror: what is behind the bus, the other way round. Without a view it mirrors the sky.

#include "surface.glsl"

uniform sampler2D _MainTex;
#pragma default(_MainTex, black)
uniform float _HasView;

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.color = vec3(0.02);
    surface.alpha = 1.0;
    if (_HasView > 0.0) {
        surface.emission = texture(_MainTex, vec2(1.0 - surface.uv.x, surface.uv.y)).rgb * vec3(0.90, 0.95, 1.0);
        return;
    }
    surface.smoothness = 1.0;
    surface.reflectivity = 0.6;
}
#endif
