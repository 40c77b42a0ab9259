// All patterns of puddles, in the order of PuddleStyle. Only for looking at them: one after the other they take too long
// for a ride, which has patches.

vec2 GetChancesOfCell(vec2 cell) {
    vec2 q = fract(cell * vec2(123.34, 456.21));
    q += dot(q, q + 45.32);
    return fract(vec2(q.x * q.y, q.x + q.y));
}

float GetCellDistance(vec2 place) {
    float nearest = 9.0;
    for (int i = 0; i < 9; ++i) {
        vec2 cell = floor(place) + vec2(i % 3 - 1, i / 3 - 1);
        nearest = min(nearest, distance(cell + GetChancesOfCell(cell), place));
    }
    return nearest;
}

vec2 GetRuts(vec2 place, float across, float grown, float gate) {
    const float lane = 4.375, left = 1.3375, right = 3.0375; // metres
    float number = floor(across / lane);
    float inLane = across - number * lane;
    float seed = (2.0 * number + step(0.5 * lane, inLane)) * 7.31;
    float away = min(abs(inLane - left), abs(inLane - right));
    float frayed = abs(away + 0.09 * (GetNoiseOfTwo(1.7 * place) - 0.5) + 0.04 * (GetNoiseOfTwo(5.5 * place) - 0.5));
    float width = (0.45 * GetNoiseOfTwo(vec2(0.05, 0.22) * place) + 0.55) * 2.5;
    float share = clamp(frayed / max(width, 0.05), 0.0, 1.0);
    float water = (0.45 * GetNoiseOfTwo(vec2(0.03, 0.1) * place + seed) + 0.55) * pow(1.0 - share, 1.4);
    float patches = 0.45 * GetNoiseOfTwo(0.14 * place) + 0.55;
    float rim = (1.0 - smoothstep(0.6, 1.8, share)) * 0.26 * grown;
    vec2 filled = clamp(patches * grown * vec2(water, water * water), 0.0, 1.0);
    return gate * vec2(max(filled.x, rim), filled.y);
}

vec2 GetGutters(vec2 place, float across, float width, float grown, float gate) {
    float away = min(min(across, width - across) - 0.3, abs(across - 0.5 * width) - 2.7);
    float frayed = away + 0.12 * (GetNoiseOfTwo(1.9 * place) - 0.5) + 0.04 * (GetNoiseOfTwo(6.0 * place) - 0.5);
    float filled = grown * (0.65 * GetNoiseOfTwo(vec2(0.06, 0.2) * place) + 0.35);
    float share = clamp(frayed / max((1.6 * filled + 0.35) * 2.4, 0.05), 0.0, 1.0);
    float water = (0.55 * filled + 0.45) * pow(1.0 - share, 1.3);
    float rim = (1.0 - smoothstep(0.55, 1.9, share)) * 0.26;
    return gate * vec2(max(water, rim), min(water * water, 1.0));
}

vec2 GetPuddlePattern(float style, vec2 place, vec2 uv, float width) {
    float wetness = GetPuddleWetness();
    float grown = 0.65 * wetness + 0.35;
    float gate = Smooth(wetness / 0.06);
    vec2 scaled = _PuddleScale * place;
    bool hasLanes = width < 32.0;
    switch (int(style + 0.5)) {
    case 1: {
        float noise = 0.6 * GetNoise(0.85 * scaled) + 0.4 * GetNoise(1.7 * scaled);
        float depth = clamp((0.14 * wetness + noise - 0.6) / 0.2, 0.0, 1.0);
        return vec2(min(Smooth(depth / 0.6), 0.95), depth);
    }
    case 2: {
        float lines = 0.6 * GetNoise(vec2(34.0 * uv.x, 0.5)) + 0.4 * GetNoise(vec2(71.0 * uv.x, 3.5));
        return FillPuddle(0.38 * GetNoiseOfTwo(0.11 * place) + 0.62 * lines);
    }
    case 3:
        return hasLanes ? GetRuts(place, uv.x * width, grown, gate) : GetPatches(place);
    case 4:
        return hasLanes ? GetGutters(place, uv.x * width, width, grown, gate) : GetPatches(place);
    case 5:
        return clamp(wetness * 0.82 * 1.25, 0.0, 1.0) * vec2(1.0, 0.5);
    case 6: {
        float vein = 0.06 * wetness + 1.0 - abs(2.0 * GetNoise(1.3 * scaled) - 1.0);
        return vec2(smoothstep(0.8, 0.96, vein), clamp((vein - 0.8) / 0.16, 0.0, 1.0));
    }
    case 7: {
        float threshold = 1.0 - 0.45 * wetness;
        float above = GetNoise(4.0 * scaled) - threshold;
        return vec2(Smooth(1.6 * _PuddleEdge * above), clamp(above / max(1.0 - threshold, 0.001), 0.0, 1.0));
    }
    case 8: {
        float noise = 0.7 * GetNoise(0.5 * scaled) + 0.3 * GetNoise(scaled);
        return vec2(clamp((0.75 * wetness + 0.45) * smoothstep(0.25, 0.85, noise), 0.0, 1.0));
    }
    case 9: {
        float away = GetCellDistance(0.7 * scaled);
        float radius = 0.25 * wetness + 0.5;
        return vec2(1.0 - smoothstep(0.15, radius, away), clamp((radius - away) / radius, 0.0, 1.0));
    }
    case 10: {
        float channel = 1.0 - Smooth(min(abs(uv.x - 0.5) / 0.16, 1.0));
        float noise = GetNoise(vec2(2.0, 0.5) * uv);
        return gate * clamp(channel * grown * vec2(0.4 * noise + 0.6, channel), 0.0, 1.0);
    }
    case 11: {
        vec2 bent = 2.0 * vec2(GetNoise(scaled + vec2(1.7, 9.2)), GetNoise(scaled + vec2(8.3, 2.8))) - 1.0;
        return FillPuddle(GetNoise(scaled + 1.6 * bent));
    }
    case 12: {
        float water = clamp((0.65 * wetness + 0.5) * smoothstep(0.5, 0.7, GetNoise(6.0 * scaled)), 0.0, 1.0);
        return water * vec2(1.0, 0.7);
    }
    case 13: {
        float noise = 0.6 * GetNoise(scaled) + 0.4 * GetNoise(2.0 * scaled);
        return vec2(clamp(0.35 * wetness + 0.65 - smoothstep(0.58, 0.72, noise), 0.0, 1.0));
    }
    case 14: {
        vec2 ruts = hasLanes ? GetRuts(place, uv.x * width, grown, gate) : vec2(0.0);
        return max(ruts, FillPuddle(GetNoiseOfThree(scaled)));
    }
    default:
        return GetPatches(place);
    }
}
