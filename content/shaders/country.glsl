// The map of the country: a relief that is painted where the company may work, and white paper elsewhere.

#include "surface.glsl"
#include "countrystates.glsl"

uniform sampler2D _Land; // slope along x and z, woods, distance from the coast
uniform float _Chosen;   // the state that is highlighted; 0 for none

#ifdef FRAGMENT

float Hash(vec2 cell) { return fract(sin(dot(cell, vec2(12.99, 78.23))) * 43758.5); }

// A quilt of plots with low banks.
vec3 GetFields(vec2 place, float fine, out float bank) {
    vec2 warped = place + 0.5 * vec2(sin(place.y * 0.9), sin(place.x * 0.7));
    vec2 turned = mat2(0.93, 0.37, -0.37, 0.93) * warped / vec2(2.3, 1.45);
    turned.x += 0.5 * step(0.5, Hash(vec2(floor(turned.y), 3.0)));
    vec2 plot = floor(turned);
    vec2 inside = fract(turned);
    float crop = Hash(plot);
    vec3 color = crop < 0.36   ? vec3(0.100, 0.192, 0.046)
                 : crop < 0.62 ? vec3(0.168, 0.242, 0.064)
                 : crop < 0.78 ? vec3(0.300, 0.250, 0.095)
                 : crop < 0.88 ? vec3(0.380, 0.285, 0.080)
                               : vec3(0.245, 0.145, 0.082);
    vec2 toEdge = min(inside, 1.0 - inside) * vec2(2.3, 1.45);
    float pixel = fwidth(place.x) + fwidth(place.y);
    bank = (1.0 - smoothstep(0.05, 0.11 + 0.5 * pixel, min(toEdge.x, toEdge.y))) * (1.0 - smoothstep(0.2, 0.7, pixel));
    return color * (0.88 + 0.24 * fine);
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.objectPosition.xz;
    vec2 drawn = place / _Unit;
    vec2 uv = ToMap(place);
    vec4 land = texture(_Land, uv);
    vec4 ways = texture(_Ways, uv);
    float broad = texture(_NoiseTex, drawn * 0.013).r;
    float middle = texture(_NoiseTex, drawn * 0.071).r;
    float fine = texture(_NoiseTex, drawn * 0.41).r;

    float shore = land.a + (middle - 0.5) * 0.5;
    float road = ways.r * 4.0; // as far as CountryLand.cpp measures them
    float river = ways.g * ways.g * 9.0;
    float border = ways.b * borderReach;
    float pixel = 0.7 * (fwidth(drawn.x) + fwidth(drawn.y));
    float painted = smoothstep(0.40, 0.60, GetPainted(place) + 0.5 * (middle - 0.5) + 0.16 * (fine - 0.5));

    vec3 slope = vec3(land.r, 0.0, land.g);
    slope.y = sqrt(max(1.0 - dot(slope, slope), 0.05));
    float height = surface.objectPosition.y;

    // Painted: fields, pasture, woods, bare hills, sand along the sea.
    float bank;
    vec3 fields = GetFields(drawn, fine, bank);
    vec3 pasture = mix(vec3(0.200, 0.250, 0.075), vec3(0.330, 0.260, 0.125), smoothstep(0.35, 0.65, broad));
    float green = smoothstep(7.0, 1.0, river) + smoothstep(0.55, 0.30, broad);
    fields *= mix(vec3(1.12, 0.96, 0.80), vec3(0.62, 0.95, 0.72), clamp(green, 0.0, 1.0));
    vec3 color = mix(fields, vec3(0.150, 0.190, 0.050), 0.6 * bank);
    color = mix(color, pasture * (0.85 + 0.3 * fine), smoothstep(0.50, 0.66, broad + 0.35 * (middle - 0.5)) * 0.8);
    color = mix(color, vec3(0.095, 0.175, 0.040) * (0.75 + 0.5 * fine), smoothstep(0.30, 0.50, land.b + 0.3 * (middle - 0.5)));
    float dry = surface.vertexColor.g;
    color = mix(color, vec3(0.520, 0.385, 0.215) * (0.9 + 0.2 * fine), smoothstep(0.22, 0.75, dry + 0.25 * (middle - 0.5)) * 0.92);
    color = mix(color, vec3(0.850, 0.880, 0.920), smoothstep(10.0, 13.0, height + 3.0 * (middle - 0.5)));
    color = mix(color, vec3(0.360, 0.290, 0.200), smoothstep(0.80, 0.62, slope.y) * 0.5);
    color = mix(color, vec3(0.720, 0.590, 0.390), smoothstep(0.9, 0.35, shore));
    float water = smoothstep(0.30 + pixel, 0.16, river);
    color = mix(color, vec3(0.085, 0.300, 0.330), water);
    float casing = smoothstep(0.50 + pixel, 0.44, road);
    float lane = smoothstep(0.33 + pixel, 0.28, road);
    color = mix(color, vec3(0.230, 0.190, 0.130), casing * 0.75);
    color = mix(color, vec3(0.860, 0.800, 0.680), lane);

    // Paper: only relief, waters and roads, faintly.
    vec3 paper = vec3(0.530, 0.475, 0.390) * (0.95 + 0.10 * fine) * (0.93 + 0.14 * broad);
    float level = height / 0.9;
    float contour = 1.0 - smoothstep(0.0, 1.3, abs(fract(level + 0.5) - 0.5) / max(fwidth(level), 1e-4));
    paper *= 1.0 - 0.10 * contour * smoothstep(0.6, 1.4, height);
    paper = mix(paper, vec3(0.330, 0.420, 0.430), water * 0.6);
    paper = mix(paper, vec3(0.700, 0.650, 0.560), casing * 0.9);
    paper *= 1.0 - 0.16 * smoothstep(0.16 + pixel, 0.08, border);
    surface.color = mix(paper, color, painted);
    vec2 states = GetStates(uv);
    float inside = states.x == _Chosen ? border : states.y == _Chosen ? -border : -borderReach;
    if (_Chosen > 0.0 && inside > -2.0) {
        surface.color = mix(surface.color, surface.color * vec3(1.22, 1.12, 0.86), smoothstep(0.0, 0.6, inside));
        surface.color = mix(surface.color, vec3(0.98, 0.42, 0.030), 0.60 * exp(-max(inside, 0.0) * 0.6) * step(0.0, inside));
        surface.color = mix(surface.color, vec3(0.95, 0.34, 0.010), smoothstep(0.40 + pixel, 0.30, abs(inside)));
    }

    // The sea: light over sand, deep further out. Lines run along the coast as on an engraved map.
    float depth = smoothstep(0.0, 13.0, -shore);
    vec3 sea = mix(vec3(0.120, 0.330, 0.330), vec3(0.018, 0.095, 0.165), pow(depth, 0.6));
    sea *= 0.92 + 0.16 * broad;
    float out_ = max(-shore, 0.0);
    float lines = sqrt(out_ + 0.02) * 1.55 - 0.035 * timeAndExposure.x;
    float ring = abs(fract(lines) - 0.5) * 2.0;
    float thin = fwidth(lines) * 2.0;
    sea = mix(sea, vec3(0.42, 0.62, 0.60), smoothstep(0.93 - thin, 0.98, ring) * 0.42 * smoothstep(8.0, 0.3, out_));
    float surf = smoothstep(0.30, 0.05, abs(shore + 0.10));
    sea = mix(sea, vec3(0.74, 0.74, 0.66), surf);
    float wet = smoothstep(pixel, -pixel, shore);
    surface.color = mix(surface.color * mix(vec3(0.50, 0.55, 0.70), vec3(1.0), surface.vertexColor.r), sea, wet);
    // Clouds pass above, unseen.
    vec2 drift = drawn * 0.0026 + vec2(0.004, 0.0015) * timeAndExposure.x;
    float cloud = texture(_NoiseTex, drift).r + 0.35 * texture(_NoiseTex, drift * 3.1).r;
    surface.color *= mix(vec3(1.0), vec3(0.80, 0.83, 0.88), smoothstep(0.62, 1.02, cloud));

    // Where the map ends, a ring of clouds hides that there is nothing beyond.
    vec2 away = (uv - vec2(0.50, 0.36)) / vec2(0.42, 0.40);
    float haze = texture(_NoiseTex, drawn * 0.0045).r + 0.5 * texture(_NoiseTex, drawn * 0.019).r - 0.75;
    float beyond = pow(dot(away * away, away * away), 0.25) + 0.45 * haze;
    float mist = smoothstep(0.92, 1.22, beyond);
    surface.color = mix(surface.color, mix(vec3(0.46, 0.54, 0.60), vec3(0.86), smoothstep(-0.35, 0.30, haze)), mist);
    surface.normal = normalize(mix(slope, vec3(0.0, 1.0, 0.0), max(wet, mist)));
}

#endif
