// Clouds as volumes, marched through at a part of the picture's size. rgb is their light, alpha what they hide.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform vec4 _SW_CloudPassParams; // where in its first step each march begins, 0..1
uniform vec4 _SW_CloudParams;     // coverage, density, kind, height above the ground

layout(location = 0) out vec4 pixel;

const float thickness = 1500.0; // metres

// How dense the air is with drops: flat below, heaped above, and frayed.
float GetDensity(vec3 place, float share) {
    vec2 drift = cloudWind.xy * 90000.0;
    vec2 flat1 = place.xz + drift;
    float big = textureLod(_NoiseTex, flat1 * 0.000050, 0.0).r;
    float heaps = textureLod(_NoiseTex, flat1 * 0.00021 + 0.37, 0.0).r;
    float cover = 0.62 * big + 0.38 * heaps - mix(0.66, 0.30, _SW_CloudParams.x);
    float top = smoothstep(0.0, 0.22, cover); // thick ones reach higher
    float body = smoothstep(0.0, 0.06, share) * smoothstep(0.25 + 0.75 * top, 0.15 + 0.35 * top, share);
    float fray = textureLod(_NoiseTex, flat1 * 0.0011 + place.y * vec2(0.00093, 0.00057), 0.0).r * 0.6 +
                 textureLod(_NoiseTex, flat1.yx * 0.0031 - place.y * vec2(0.0023, 0.0017), 0.0).r * 0.4;
    return clamp(cover * 4.5 * body - (0.25 + 0.75 * share) * fray * (1.0 - 0.4 * top), 0.0, 1.0);
}

void main() {
    vec3 view = normalize((clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz);
    if (view.y < 0.02) {
        pixel = vec4(0.0);
        return;
    }
    const int steps = 28;
    float bottom = max(_SW_CloudParams.w, 600.0);
    float rise = view.y + 0.035; // the earth is round: clouds come down to the horizon
    float from = bottom / rise;
    float stride = thickness / rise / float(steps);
    float towardsSun = max(dot(view, sunPlace.xyz), 0.0);
    float forward = 0.7 + 1.6 * pow(towardsSun, 8.0);
    vec3 light = sunPlace.y > -0.08 ? cloudLight.rgb : cloudLight.rgb * 0.6;
    vec3 sunWay = normalize(vec3(sunPlace.x, max(sunPlace.y, 0.12), sunPlace.z));
    // Neighbours begin elsewhere, so that steps don't show as bands.
    float first = fract(_SW_CloudPassParams.x + 52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    float clear = 1.0;
    float far = 0.0;
    vec3 sum = vec3(0.0);
    for (int i = 0; i < steps; ++i) {
        float way = from + (float(i) + first) * stride;
        float share = (way * rise - bottom) / thickness;
        vec3 place = view * way;
        float density = GetDensity(place, share);
        if (density > 0.0 && clear > 0.02) {
            float shade = 0.0;
            for (int j = 1; j <= 3; ++j) {
                float ahead = 90.0 * float(j * j);
                shade += GetDensity(place + sunWay * ahead, share + sunWay.y * ahead / thickness) * ahead;
            }
            float lit = exp(-shade * 0.0045) + 0.12 * exp(-shade * 0.0008);
            vec3 color = light * (lit * forward) + ambientSky.rgb * (0.20 + 0.45 * share) + skyMiddle.rgb * 0.10;
            float hidden = 1.0 - exp(-density * stride * 0.011);
            sum += color * (hidden * clear);
            far += way * hidden * clear;
            clear *= 1.0 - hidden;
        }
    }
    float alpha = 1.0 - clear;
    float haze = exp(-far / max(alpha, 0.01) * 0.000045); // far ones fade into the air
    pixel = vec4(sum, alpha) * (haze * smoothstep(0.02, 0.10, view.y));
}
#endif
