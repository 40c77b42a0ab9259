// Mountains beyond the land, that one only sees from afar: what they are like differs from one part of the country to the
// next.

uniform vec4 _FarMountains; // see FarMountains in Roadsides.h

// How high they reach all around, 0..1: broad masses, their summits, and the teeth between these.
float GetSkyline(float turn) {
    vec3 octaves = vec3(textureLod(_NoiseTex, vec2(turn * 0.5, 0.13), 3.0).r, textureLod(_NoiseTex, vec2(turn * 1.5, 0.47), 2.0).r,
                        textureLod(_NoiseTex, vec2(turn * 4.0, 0.81), 1.0).r);
    vec3 peaks = 1.0 - abs(2.0 * octaves - 1.0);
    float height = dot(mix(octaves, peaks, _FarMountains.y), vec3(0.52, 0.32, 0.16));
    return mix(height, 0.35 * height + 0.5 * smoothstep(0.46, 0.54, height), _FarMountains.w);
}

// Spurs and gullies run down from the skyline, and light falls on them from one side.
vec3 AddFarMountains(vec3 color, vec3 view, float turn) {
    if (_FarMountains.x <= 0.0 || view.y > _FarMountains.x || view.y < -0.01) { // 0: there are none
        return color;
    }
    float up = view.y / _FarMountains.x, skyline = GetSkyline(turn);
    if (up > skyline) {
        return color;
    }
    float below = skyline - up;
    vec2 flank = vec2(turn * 11.0, view.y * 4.0);
    float fine = textureLod(_NoiseTex, flank, 0.0).r;
    float relief = textureLod(_NoiseTex, flank + vec2(0.014, 0.006), 0.0).r - fine;
    float crest = (GetSkyline(turn + 0.0035) - skyline) * 9.0 * exp(-7.0 * below);
    float lit = clamp(0.66 + crest + 7.0 * relief, 0.12, 1.2);
    vec3 haze = GetHorizonColor(view);
    vec3 rock = mix(skyMiddle.rgb * 0.42, haze, 0.45) * (0.80 + 0.25 * lit);
    vec3 snow = ambientSky.rgb * 0.55 + cloudLight.rgb * (0.62 * lit);
    float isWhite = smoothstep(-0.06, 0.06, up - skyline * (1.0 - _FarMountains.z) + 0.35 * (fine - 0.5)) * step(0.01, _FarMountains.z);
    vec3 far = mix(mix(rock, snow, isWhite), haze, 0.25 + 0.45 * exp(-7.0 * up));
    return mix(color, far, smoothstep(0.0, 0.02, below));
}
