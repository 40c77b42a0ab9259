// From light to what a screen shows.

#include "frame.glsl"
#include "fullscreen.glsl"
#include "target.glsl"
#include "film.glsl"
#include "finenoise.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform sampler2D _Glare;
uniform vec4 _PostEffects; // bloom, film grain, vignette
uniform float _GrayScale; // 1 takes all colours out

layout(location = 0) out vec4 pixel;

void main() {
    vec4 light = texelFetch(_Light, ivec2(gl_FragCoord.xy), 0);
    vec3 seen = light.rgb * timeAndExposure.y;
    if (_PostEffects.x > 0.0) {
        seen += _PostEffects.x * textureLod(_Glare, uv, 0.0).rgb;
    }
    vec3 shown = ToShown(ToFilm(seen));
    shown = mix(shown, vec3(dot(shown, vec3(0.30, 0.59, 0.11))), _GrayScale);
    // Fine noise hides the steps of 8 bits in the sky.
    float noise = GetFineNoise();
    shown += (noise - 0.5) / 255.0;
    if (_PostEffects.y + _PostEffects.z > 0.0) {
        float grain = fract(noise * 61.7 + fract(timeAndExposure.x) * 37.3) - 0.5;
        vec2 away = uv * 2.0 - 1.0;
        shown = shown * (1.0 - _PostEffects.z * 0.5 * dot(away, away)) + _PostEffects.y * 0.1 * grain;
    }
    pixel = vec4(ToTarget(max(shown, 0.0)), light.a);
}
#endif
