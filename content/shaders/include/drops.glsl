// Rain on a pane. Needs frame.glsl. Drops are given as how their surface leans in xy, and in z how much of the pixel they
// cover; `since` is the seconds of a storm that fell since the place was wiped.

uniform sampler2D _BehindGlass; // the picture without glass, at half the size, with distances in alpha

vec3 GetChances(vec2 cell) {
    vec3 sum = vec3(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)), dot(cell, vec2(419.2, 371.9)));
    return fract(sin(sum) * 43758.5453);
}

// One in each cell of `size` metres; it comes and dries.
vec3 GetStandingDrop(vec2 place, float size, float since, float seed) {
    vec2 cell = place / size + seed;
    vec3 chance = GetChances(floor(cell));
    float radius = 0.14 + 0.28 * chance.z * chance.z;
    vec2 away = fract(cell) - 0.5 - (chance.xy - 0.5) * (0.9 - 2.0 * radius);
    away.y *= 0.86;
    float life = fract(timeAndExposure.x * 0.11 + chance.x * 7.0);
    float grown = smoothstep(0.0, 0.12, life) * smoothstep(1.0, 0.8, life);
    grown *= smoothstep(chance.y * 2.4, chance.y * 2.4 + 0.25, since);
    radius = max(radius * grown, 1e-3);
    float edge = max((fwidth(cell.x) + fwidth(cell.y)) / radius, 0.06);
    return vec3(away / radius, clamp((1.0 - length(away) / radius) / edge, 0.0, 1.0) * step(0.02, grown));
}

// Heavy ones run down, stop and go, and leave a wet way behind.
vec3 GetRunningDrop(vec2 place, float since) {
    const vec2 size = vec2(0.085, 0.34);
    vec2 cell = place / size;
    float shift = fract(sin(floor(cell.x) * 91.7) * 4375.85);
    cell.y += timeAndExposure.x * (0.22 + 0.25 * shift) + shift * 9.0;
    vec3 chance = GetChances(floor(cell));
    vec2 inside = fract(cell);
    float phase = fract(timeAndExposure.x * 0.3 + chance.z);
    float head = 0.5 - 0.32 * (phase < 0.8 ? phase / 0.8 * 2.0 - 1.0 : 1.0 - (phase - 0.8) * 10.0);
    float column = 0.5 + (chance.x - 0.5) * 0.5 + 0.09 * sin(place.y * 38.0 + chance.y * 6.0);
    vec2 away = (inside - vec2(column, head)) * size;
    away.y *= away.y > 0.0 ? 0.62 : 1.0; // pointed above
    float grown = step(0.2, chance.z) * smoothstep(0.5, 1.3, since);
    float radius = max(0.0105 * (0.7 + 0.6 * chance.y) * grown, 1e-4);
    float cover = clamp((1.0 - length(away) / radius) * 6.0, 0.0, 1.0) * step(0.2, grown);
    float trail = smoothstep(0.0055, 0.001, abs(away.x)) * step(head, inside.y) * (1.0 - inside.y) * step(0.2, grown);
    return cover > 0.0 ? vec3(away / radius, cover) : vec3(away.x * 90.0, 0.0, trail * 0.55);
}

vec3 GetDrop(vec2 place, float since) {
    vec3 drop = GetRunningDrop(place, since);
    drop = drop.z > 0.05 ? drop : GetStandingDrop(place, 0.060, since * 0.7, 0.0);
    drop = drop.z > 0.05 ? drop : GetStandingDrop(place, 0.027, since * 1.3, 31.7);
    return drop.z > 0.05 ? drop : GetStandingDrop(place, 0.013, since * 3.0, 77.1);
}

// What is seen there, unless it stands before the glass.
vec3 LookThrough(vec2 screen, vec2 bend, float depth) {
    vec4 found = textureLod(_BehindGlass, clamp(screen + bend, 0.002, 0.998), 0.0);
    return found.a < depth ? textureLod(_BehindGlass, screen, 0.0).rgb : found.rgb;
}

// What the wet pane shows of the world behind it; its alpha is how much it hides of the pane itself.
vec4 GetWetView(vec2 place, float since, vec3 offset) {
    vec3 drop = GetDrop(place, since);
    vec2 screen = gl_FragCoord.xy * pictureSize.zw;
    float depth = dot(offset, cameraForward.xyz);
    float size = min(1.5 / depth, 1.0); // from afar all is smaller
    drop.z *= smoothstep(0.045, 0.015, fwidth(place.x) + fwidth(place.y));
    // Through a drop one sees far round, upside down.
    vec2 lens = drop.xy * (0.35 + 0.65 * dot(drop.xy, drop.xy));
    vec3 through = LookThrough(screen, -lens * size * vec2(0.10, 0.24), depth);
    through *= 1.0 - 0.45 * smoothstep(0.55, 1.0, length(drop.xy)) * step(0.0, drop.y);
    through += ambientSky.rgb * 0.5 * smoothstep(0.30, 0.12, length(drop.xy - vec2(-0.35, 0.42)));
    // Between them a film runs down and blurs.
    float film = smoothstep(0.0, 2.5, since);
    vec2 waves = vec2(textureLod(_NoiseTex, place * vec2(3.1, 1.3) + vec2(0.0, timeAndExposure.x * 0.21), 0.0).r,
                      textureLod(_NoiseTex, place * vec2(2.3, 1.1) + vec2(0.5, timeAndExposure.x * 0.17), 0.0).r) - 0.5;
    vec3 behind = LookThrough(screen, waves * size * (0.005 + 0.021 * film), depth);
    behind = mix(behind, ambientSky.rgb * 0.6, 0.1 * film);
    return vec4(mix(behind, through, drop.z), max(drop.z, 0.9 * film));
}
