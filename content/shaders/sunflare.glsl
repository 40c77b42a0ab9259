// The low sun in a lens: a shine around it, and its ghosts on the line through the middle of the picture.

#include "frame.glsl"

uniform sampler2D _Depth;
uniform vec4 _Sun; // where it is in the picture, 0..1; width by height, how strong it is

#ifdef VERTEX
out vec2 uv;
flat out float shown; // 0..1, how much of the sun nothing hides

void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
    shown = 0.0;
    for (int i = 0; i < 9; ++i) {
        vec2 place = _Sun.xy + vec2(float(i % 3) - 1.0, float(i / 3) - 1.0) * vec2(0.006, 0.006 * _Sun.z);
        shown += step(0.99999, textureLod(_Depth, place, 0.0).r) / 9.0;
    }
}
#endif

#ifdef FRAGMENT
in vec2 uv;
flat in float shown;

layout(location = 0) out vec4 pixel;

// A soft disc with a brighter rim.
float GetGhost(vec2 place, float along, float radius) {
    vec2 middle = mix(_Sun.xy, vec2(1.0) - _Sun.xy, along);
    float away = length((place - middle) * vec2(_Sun.z, 1.0)) / radius;
    return (0.5 + 0.5 * away * away) * smoothstep(1.0, 0.82, away);
}

void main() {
    vec2 away = (uv - _Sun.xy) * vec2(_Sun.z, 1.0);
    float shine = exp(-7.0 * length(away));
    float streak = exp(-90.0 * abs(away.y) - 2.5 * abs(away.x));
    vec3 light = sunLight.rgb / max(max(sunLight.r, sunLight.g), max(sunLight.b, 1e-3)) * (0.22 * shine + 0.10 * streak);
    light += vec3(0.030, 0.045, 0.020) * GetGhost(uv, 0.62, 0.055) + vec3(0.040, 0.025, 0.012) * GetGhost(uv, 0.78, 0.11);
    light += vec3(0.012, 0.028, 0.040) * GetGhost(uv, 1.12, 0.17) + vec3(0.035, 0.018, 0.030) * GetGhost(uv, 0.35, 0.03);
    pixel = vec4(light * (_Sun.w * shown), 0.0);
}
#endif
