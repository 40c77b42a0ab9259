// The sky behind all: its colour, the sun and drifting clouds.

#include "sky.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
layout(location = 0) out vec4 pixel;

float GetCloudDepth(vec2 place) {
    return texture(_NoiseTex, place * 0.11).r * 0.55 + texture(_NoiseTex, place * 0.31).r * 0.28 +
           texture(_NoiseTex, place * 0.83).r * 0.17;
}

vec3 AddClouds(vec3 color, vec3 view, float towardsSun) {
    vec2 place = view.xz / (view.y + 0.12) + fogAndClouds.w * vec2(0.004, 0.002);
    float depth = GetCloudDepth(place);
    float depthTowardsSun = GetCloudDepth(place + sunDirection.xz * 0.05);
    float border = 0.78 - 0.6 * fogAndClouds.z;
    float cover = smoothstep(border, border + 0.22, depth);
    vec3 shaded = ambientSky.rgb * 0.9 + skyHorizon.rgb * 0.35;
    vec3 lit = sunLight.rgb * 0.33 + skyHorizon.rgb * 0.3;
    vec3 cloud = mix(shaded, lit, clamp(0.55 + (depth - depthTowardsSun) * 5.0, 0.0, 1.0));
    cloud += sunLight.rgb * 0.25 * pow(towardsSun, 12.0) * (1.0 - cover); // bright edges before the sun
    return mix(color, cloud, cover * 0.9 * smoothstep(0.01, 0.22, view.y));
}

// A closed cover. It is lit from above: the side of a mass that turns away from the light is the dark one.
vec3 AddCover(vec3 color, vec3 view) {
    vec2 place = view.xz / (view.y + 0.22) + fogAndClouds.w * vec2(0.010, 0.004);
    vec2 bend = vec2(texture(_NoiseTex, place * 0.09).r, texture(_NoiseTex, place * 0.09 + 0.37).r) - 0.5;
    float big = texture(_NoiseTex, place * 0.085 + bend * 0.10).r;
    float small = texture(_NoiseTex, place * 0.27 + bend * 0.34).r;
    float fine = texture(_NoiseTex, place * 0.81 + bend * 0.7).r;
    float belly = smoothstep(0.34, 0.64, big * 0.50 + small * 0.32 + fine * 0.18);
    float above = texture(_NoiseTex, (place + view.xz * 0.16) * 0.27 + bend * 0.34).r;
    vec3 cloud = mix(skyHorizon.rgb * 0.92, skyZenith.rgb * 0.55, clamp(belly * 0.9 + 0.12 + (small - above) * 0.9, 0.0, 1.0));
    return mix(color, cloud, weather.y * smoothstep(0.0, 0.34, view.y));
}

void main() {
    vec3 view = normalize((clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz);
    float towardsSun = max(dot(view, sunDirection.xyz), 0.0);
    vec3 color = GetSkyColor(view);
    color += sunLight.rgb * (smoothstep(0.99985, 0.99993, towardsSun) * 30.0 + 0.25 * pow(towardsSun, 400.0));
    if (view.y > 0.01 && fogAndClouds.z > 0.0) {
        color = AddClouds(color, view, towardsSun);
    }
#ifdef OVERCAST
    if (view.y > 0.0) {
        color = AddCover(color, view);
    }
#endif
    pixel = vec4(color, 1.0);
}
#endif
