// A mirror on the screen: what a camera behind the bus saw, the other way round.

#include "canvas.glsl"
#include "film.glsl"

uniform float _Exposure;

#ifdef FRAGMENT
void main() {
    vec3 light = texture(_MainTex, vec2(1.0 - uv.x, uv.y)).rgb;
    ShowColor(vec4(color.rgb * ToShown(ToFilm(light * _Exposure)), color.a * GetBoxCover()));
}
#endif
