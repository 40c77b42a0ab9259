// Makes a finished picture brighter, richer, harder, or of another colour.

#include "fullscreen.glsl"
#include "target.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform vec4 _Grading; // exposure, saturation, contrast: 1 changes nothing
uniform vec4 _ColorFilter;
uniform vec4 _Lift; // added to what is dark
uniform vec4 _Gain; // by how much what is bright grows

layout(location = 0) out vec4 pixel;

void main() {
    vec4 seen = textureLod(_MainTex, uv, 0.0);
    vec3 color = ToShown(ToLight(seen.rgb) * _Grading.x * _ColorFilter.rgb);
    color += color * _Gain.rgb + (1.0 - color) * _Lift.rgb;
    color = (color - 0.45) * _Grading.z + 0.45;
    color = mix(vec3(dot(color, vec3(0.30, 0.59, 0.11))), color, _Grading.y);
    pixel = vec4(ToTarget(clamp(color, 0.0, 1.0)), seen.a);
}
#endif
