// Water on a pane. Needs frame.glsl.

#include "search.glsl"

uniform sampler2D _HeightMap;   // what rain has left on the pane: see accumulate.glsl
uniform float _RainStrength;    // 0 on a dry one

#ifdef _GRAB_GLASS
uniform sampler2D _WindshieldGrabTexture; // see game/weatherfx/lab/WindshieldGrabFeature.h
uniform sampler2D _GrabBlurTexture_0;

vec3 LookThrough(vec2 screen, vec2 bend, float depth) { return textureLod(_WindshieldGrabTexture, clamp(screen + bend, 0.002, 0.998), 0.0).rgb; }

vec3 LookThroughFilm(vec2 screen, vec2 bend, float depth) { return textureLod(_GrabBlurTexture_0, clamp(screen + bend, 0.002, 0.998), 0.0).rgb; }
#else
// What is seen there, unless it stands before the glass.
vec3 LookThrough(vec2 screen, vec2 bend, float depth) {
    vec4 found = textureLod(_BehindGlass, clamp(screen + bend, 0.002, 0.998), 0.0);
    return found.a < depth ? textureLod(_BehindGlass, screen, 0.0).rgb : found.rgb;
}

vec3 LookThroughFilm(vec2 screen, vec2 bend, float depth) { return LookThrough(screen, bend, depth); }
#endif

// What the wet pane shows of the world behind it; its alpha is how much it hides of the pane itself. `place` is that in
// the pane's texture.
vec4 GetWetView(vec2 place, vec3 offset) {
    vec4 water = texture(_HeightMap, place);
    vec2 screen = gl_FragCoord.xy * pictureSize.zw;
    float depth = dot(offset, cameraForward.xyz);
    float size = min(1.5 / depth, 1.0); // from afar all is smaller
    float cover = smoothstep(0.15, 0.5, water.z);
    vec2 away = water.xy / max(water.z, 0.4); // from the middle of the drop
    // Through a drop one sees far round, upside down.
    vec2 lens = away * (0.35 + 0.65 * dot(away, away));
    vec3 through = LookThrough(screen, -lens * size * vec2(0.10, 0.24), depth);
    through *= 1.0 - 0.45 * smoothstep(0.55, 1.0, length(away)) * step(0.0, away.y);
    through += ambientSky.rgb * 0.5 * smoothstep(0.30, 0.12, length(away - vec2(-0.35, 0.42)));
    // Between them a film runs down and blurs.
    float film = water.w;
    const float smoothness = 3.0; // a coarse level of the noise: fine waves would tear all edges
    vec2 waves = vec2(textureLod(_NoiseTex, place * vec2(7.4, 1.5) + vec2(0.0, timeAndExposure.x * 0.21), smoothness).r,
                      textureLod(_NoiseTex, place * vec2(5.5, 1.3) + vec2(0.5, timeAndExposure.x * 0.17), smoothness).r) - 0.5;
#ifdef _SIMPLE_GLASS
    waves = vec2(0.0);
#endif
    vec3 behind = LookThroughFilm(screen, waves * size * (0.002 + 0.006 * film), depth);
    behind = mix(behind, ambientSky.rgb * 0.6, 0.1 * film);
    return vec4(mix(behind, through, cover), max(cover, 0.9 * film) * _RainStrength);
}
