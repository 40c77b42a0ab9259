// The instruments before the driver: a painted panel, on which needles, figures and lamps live.

#include "surface.glsl"

uniform sampler2D _MainTex; // three times as wide as high; its alpha is what is lit from behind
uniform vec4 _Shares;       // of their scales: speed, revolutions, fuel, air
uniform vec4 _Figures;      // speed in km/h, gear (1 forward, -1 reverse), 1 while the ignition is on
uniform float _Night;
uniform int _Lamps;         // one bit for each, from the left

#ifdef FRAGMENT
// Soft edge of a shape, by the distance from it.
float Fill(float away, float pixel) { return clamp(0.5 - away / pixel, 0.0, 1.0); }

float GetBar(vec2 place, vec2 from, vec2 to, float width, float pixel) {
    vec2 along = to - from;
    float share = clamp(dot(place - from, along) / dot(along, along), 0.0, 1.0);
    return Fill(length(place - from - along * share) - width, pixel);
}

float GetNeedle(vec2 place, vec2 hub, float radius, float share, float pixel) {
    float angle = radians(210.0 - 240.0 * clamp(share, 0.0, 1.0));
    vec2 direction = vec2(cos(angle), sin(angle));
    return GetBar(place, hub - direction * radius * 0.16, hub + direction * radius, radius * 0.030, pixel);
}

// Seven bars, as bits from the top clockwise, and the middle.
float GetFigure(vec2 place, int figure, float pixel) {
    const int bars[10] = int[10](63, 6, 91, 79, 102, 109, 125, 7, 127, 111);
    int lit = bars[figure];
    const vec2 ends[8] = vec2[8](vec2(-1, 2), vec2(1, 2), vec2(1, 0), vec2(1, -2), vec2(-1, -2), vec2(-1, 0), vec2(-1, 2), vec2(1, 0));
    float sum = 0.0;
    for (int i = 0; i < 7; ++i) {
        vec2 from = i == 6 ? vec2(-1, 0) : ends[i];
        vec2 to = i == 6 ? vec2(1, 0) : ends[i + 1];
        vec2 gap = normalize(to - from) * 0.26;
        float bar = GetBar(place, from + gap, to - gap, 0.17, pixel);
        sum = max(sum, bar * ((lit >> i & 1) != 0 ? 1.0 : 0.07));
    }
    return sum;
}

void DescribeSurface(inout Surface surface) {
    vec2 place = vec2((surface.uv.x - 0.5) * 3.0, surface.uv.y - 0.5);
    float pixel = max(fwidth(place.y), 0.001) * 1.3;
    vec4 paint = texture(_MainTex, surface.uv);
    surface.color = paint.rgb * 0.8;
    surface.smoothness = 0.9;
    surface.glint = 0.15;
    surface.reflectivity = 0.012;
    surface.alpha = 1.0;
    float isOn = _Figures.z;
    vec3 light = paint.rgb * (paint.a * mix(0.10, 0.55, _Night));

    // Warning lamps lie in one row; what is painted there shines in its own colour.
    float cell = (place.x + 0.322) / 0.092;
    if (abs(place.y - 0.37) < 0.055 && cell > 0.0 && cell < 7.0) {
        bool isLit = (_Lamps >> int(cell) & 1) != 0;
        light = paint.rgb * (isLit ? 2.4 * paint.a : 0.0);
        surface.color *= isLit ? 1.0 : 0.30;
    }
    // The arrows of the indicators stand above, where one sees them out of the corner of an eye.
    if (abs(abs(place.x) - 0.40) < 0.07 && place.y > 0.30) {
        bool isLit = (_Lamps >> (place.x < 0.0 ? 7 : 8) & 1) != 0;
        light = paint.rgb * (isLit ? 3.2 * paint.a : 0.0);
        surface.color *= isLit ? 1.0 : 0.30;
    }

    float needle = GetNeedle(place, vec2(-1.0, -0.02), 0.34, _Shares.x, pixel);
    needle = max(needle, GetNeedle(place, vec2(1.0, -0.02), 0.34, _Shares.y, pixel));
    needle = max(needle, GetNeedle(place, vec2(-0.42, 0.02), 0.135, _Shares.z, pixel));
    needle = max(needle, GetNeedle(place, vec2(0.42, 0.02), 0.135, _Shares.w, pixel));
    const vec3 red = vec3(1.0, 0.13, 0.03);
    surface.color = mix(surface.color, red, needle);
    light = mix(light, red * mix(0.25, 1.1, _Night), needle);
    float hubs = min(min(length(place - vec2(-1.0, -0.02)), length(place - vec2(1.0, -0.02))) - 0.035,
                     min(length(place - vec2(-0.42, 0.02)), length(place - vec2(0.42, 0.02))) - 0.018);
    float hub = Fill(hubs, pixel);
    surface.color = mix(surface.color, vec3(0.02), hub);
    light *= 1.0 - hub;

    // Speed and gear.
    int speed = int(_Figures.x + 0.5);
    float shown = 0.0;
    vec2 digit = (place - vec2(0.0, 0.18)) / 0.040;
    int places = speed > 99 ? 3 : speed > 9 ? 2 : 1;
    for (int i = 0; i < 3; ++i) {
        int figure = i == 0 ? speed % 10 : i == 1 ? speed / 10 % 10 : speed / 100;
        if (i < places) {
            shown = max(shown, GetFigure(digit - vec2(3.0 - 3.1 * float(i), 0.0), figure, pixel / 0.040));
        }
    }
    vec2 letter = (place - vec2(0.0, -0.05)) / 0.030;
    float gear = _Figures.y > 0.0 ? max(GetBar(letter, vec2(-0.8, -1.5), vec2(-0.8, 1.5), 0.24, pixel / 0.030),
                                        Fill(abs(length(vec2(max(letter.x + 0.4, 0.0) * 1.15, letter.y)) - 1.5) - 0.24, pixel / 0.030) * step(-0.8, letter.x))
                                  : max(max(GetBar(letter, vec2(-0.8, -1.5), vec2(-0.8, 1.5), 0.24, pixel / 0.030), GetBar(letter, vec2(-0.1, 0.0), vec2(0.8, -1.5), 0.24, pixel / 0.030)),
                                        Fill(abs(length(vec2(max(letter.x + 0.2, 0.0), letter.y - 0.75)) - 0.75) - 0.24, pixel / 0.030) * step(-0.8, letter.x));
    light += vec3(0.42, 1.0, 0.72) * (isOn * (shown + gear) * mix(1.1, 0.75, _Night));
    surface.emission = light * isOn;
}
#endif
