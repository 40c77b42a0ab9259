// The sky behind all: its colour, sun, moon and stars, clouds that drift, and the land at the horizon.

#include "sky.glsl"
#include "heaps.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
layout(location = 0) out vec4 pixel;

uniform sampler2D _TowerTex; // the same for those of storms
uniform sampler2D _VeilTex;  // high and thin: flocks, streaks
uniform sampler2D _StarTex;
uniform float _Mist; // see fog.glsl
uniform sampler2D _LandTex; // far ridges, hills, what stands before them, and what it is made of
uniform float _CloudMode; // see QualityTier.h
#pragma default(_CloudMode, 1)

uniform vec4 _SunDisc; // cosines of where its rim ends and begins, how bright it is, how much of it clouds let through
#pragma default(_SunDisc, 0.9997, 0.99985, 2.4, 1)
uniform vec4 _SunDiscHue;
#pragma default(_SunDiscHue, 1, 0.9, 0.75, 0)
uniform vec4 _MoonDiscHue;
#pragma default(_MoonDiscHue, 1, 0.94, 0.82, 0)
uniform vec4 _CloudAmbient; // what clouds get of the light of the sky
#pragma default(_CloudAmbient, 1, 1, 1, 0)
uniform vec4 _NightLights; // the moon's radius, in radians; how bright stars and the milky way are
#pragma default(_NightLights, 0.019, 1.9, 1, 0)
uniform vec4 _LandLook; // its colour, and how high it reaches
#pragma default(_LandLook, 0.2, 0.27, 0.15, 0.105)

#ifdef STARS
uniform mat4 _StarRotation; // from where they are seen to where they stand

// One piece of sky on each side of a cube, so that nothing is drawn out overhead. The milky way lies over it as a belt.
vec3 GetStars(vec3 view) {
    vec3 place = mat3(_StarRotation) * view;
    vec3 size = abs(place);
    bool isUp = size.y > max(size.x, size.z), isAside = size.x > size.z;
    vec3 side = isUp ? vec3(place.xz, place.y) : isAside ? vec3(place.yz, place.x) : place.xyz;
    vec2 onSide = side.xy / abs(side.z);
    onSide *= 1.22 - 0.22 * onSide * onSide; // as large at its corners as in its middle
    vec2 piece = vec2(0.31, 0.17) * sign(side.z) + (isUp ? 0.5 : isAside ? 0.2 : 0.0);
    vec4 stars = textureLod(_StarTex, onSide * 0.75 + piece, 0.0);
    float twinkle = 0.8 + 0.2 * sin(timeAndExposure.x * 5.0 + dot(view, vec3(900.0, 700.0, 500.0)));
    float across = dot(place, vec3(0.553, 0.352, -0.755));
    float band = max(1.0 - 11.0 * across * across, 0.0);
    vec2 inner = smoothstep(1.0, 0.7, abs(onSide)); // the dust of two sides doesn't fit together
    float dust = mix(0.45, stars.a, inner.x * inner.y);
    vec3 belt = vec3(0.040, 0.042, 0.056) * (band * band * (0.15 + 1.1 * dust * dust));
    vec3 light = stars.rgb * stars.rgb * (_NightLights.y * twinkle) + belt * _NightLights.z;
    return light * (_HasClouds * smoothstep(0.02, 0.22, view.y));
}

vec3 GetMoon(vec3 view) {
    vec2 place = vec2(dot(view.xz, vec2(moonPlace.z, -moonPlace.x)), (view.y - moonPlace.y) * 1.03) / _NightLights.x;
    float squared = dot(place, place);
    float depth = sqrt(max(1.0 - squared, 0.0));
    float lit = smoothstep(-0.04, 0.16, dot(vec3(place, depth), moonShape.xyz)) + 0.012; // the rest by light of the earth
    float disc = clamp((1.0 - squared) * 7.0, 0.0, 1.0) * lit;
    float halo = (0.11 / (1.0 + 0.05 * squared) + 0.020 / (1.0 + 0.002 * squared)) * moonShape.w;
    float isUp = smoothstep(-0.02, 0.03, moonPlace.y) * smoothstep(0.0, 0.5, dot(view.xz, moonPlace.xz));
    return _MoonDiscHue.rgb * ((disc * 0.95 + halo) * isUp);
}
#endif

// From which side the light falls on a cloud that stands in this direction.
struct LightSides {
    float right;
    float left;
    float above;
    float front;
    float behind;
};

LightSides GetLightSides(vec2 ahead) {
    float across = dot(sunPlace.xz, vec2(ahead.y, -ahead.x));
    float along = dot(sunPlace.xz, ahead);
    return LightSides(max(across, 0.0), max(-across, 0.0), max(sunPlace.y, 0.0) + 0.10, max(-along, 0.0), max(along, 0.0));
}

#ifdef STRIKE
uniform sampler2D _BoltTex;

// What lies between the flash and the eye stands dark before it.
vec3 GetFlashInside(vec4 lit, vec3 view) {
    float aside = dot(view.xz, vec2(strike.z, -strike.x)) + 0.05 * (lit.r - lit.g);
    float up = view.y - strike.y;
    float near = exp(-9.0 * aside * aside - 14.0 * up * up);
    float inside = mix(lit.g, lit.r, smoothstep(0.12, -0.12, aside)) + 0.7 * max(lit.a - lit.b - 0.2, 0.0);
    return vec3(0.62, 0.74, 1.0) * (strike.w * near * inside * (0.08 + 0.80 * inside));
}

vec3 GetBolt(vec3 view) {
    const float span = 1.6; // see BoltShape.h
    vec2 place = vec2(dot(view.xz, vec2(strike.z, -strike.x)) / span + 0.5, view.y / (0.5 * span));
    vec2 border = 0.5 / vec2(textureSize(_BoltTex, 0)); // black
    float bolt = textureLod(_BoltTex, clamp(place, border, 1.0 - border), 0.0).r * step(0.0, dot(view.xz, strike.xz));
    return vec3(0.72, 0.80, 1.0) * (bolt * bolt * strike.w * 9.0);
}
#endif

vec3 LayRing(vec3 color, vec3 air, vec3 view, vec4 lit, LightSides sun, float towardsSun, float haze, float dark) {
    float mean = (lit.r + lit.g + lit.b) * 0.333;
    float thin = mean * mean / (lit.a + 0.02); // heads and edges let the light through
    float shine = lit.r * sun.right + lit.g * sun.left + lit.b * sun.above + mean * 1.2 * sun.front +
                  thin * sun.behind * (0.55 + 1.3 * towardsSun * towardsSun);
    shine *= (0.62 + 0.55 * shine) * (1.0 - dark); // heavy clouds shade their own feet
    vec3 cloud = cloudLight.rgb * (0.90 * shine) + skyZenith.rgb * (0.16 * lit.a);
    cloud += ambientSky.rgb * _CloudAmbient.rgb * (0.11 * lit.a + 0.26 * lit.b);
#ifdef STRIKE
    cloud += GetFlashInside(lit, view);
#endif
    return color * (1.0 - lit.a) + mix(cloud, air * lit.a, haze);
}

vec3 AddHighClouds(vec3 color, vec3 view, float towardsSun) {
    vec2 place = view.xz / (view.y + 0.10) * 0.16 - 3.0 * cloudWind.xy + clouds.z;
    vec2 veil = texture(_VeilTex, place).rg;
    float cover = (veil.r * clouds.x + veil.g * clouds.y) * (1.0 - sunPlace.w);
    float ahead = texture(_VeilTex, place + sunPlace.xz * 0.006).r;
    float lit = clamp(0.75 + 1.1 * (veil.r - ahead), 0.25, 1.2);
    vec3 cloud = cloudLight.rgb * (lit * (0.55 + 0.45 * towardsSun * towardsSun));
    cloud += ambientSky.rgb * _CloudAmbient.rgb * 0.30;
    return mix(color, cloud, clamp(cover, 0.0, 1.0) * smoothstep(0.03, 0.20, view.y));
}

#ifdef OVERCAST
// A closed cover with dark bellies. While it is still open, light stands under its edge. Without clouds it is plain grey.
vec3 AddCover(vec3 color, vec3 view) {
    if (_CloudMode < 0.5) {
        return mix(color, mix(skyHorizon.rgb * 0.80, skyMiddle.rgb * 0.42, 0.4), weather.y);
    }
    vec2 place = view.xz / (view.y + 0.20);
    float bend = texture(_NoiseTex, place * 0.09 - 3.0 * cloudWind.xy).r - 0.5;
    float big = texture(_NoiseTex, place * 0.085 - 3.0 * cloudWind.xy + bend * 0.10).r;
    float small = texture(_NoiseTex, place * 0.27 - 9.0 * cloudWind.xy + bend * 0.22).r;
    float fine = texture(_NoiseTex, place * 0.81 - 27.0 * cloudWind.xy + bend * 0.45).r;
    float heap = big * 0.50 + small * 0.32 + fine * 0.18;
    float belly = smoothstep(0.34, 0.64, heap);
    vec3 cloud = mix(skyHorizon.rgb * 0.80, skyMiddle.rgb * 0.42, clamp(belly * 0.85 + (small - fine) * 0.5, 0.0, 1.0));
#ifdef STRIKE
    cloud += vec3(0.62, 0.74, 1.0) * (strike.w * 0.10 * belly);
#endif
    float open = 1.0 - weather.y;
    float edge = smoothstep(0.62 * open, 0.62 * open + 0.22, view.y + 0.5 * (heap - 0.5) * open);
    return mix(color, cloud, edge * smoothstep(0.0, 0.5, weather.y));
}

vec4 GetTowers(float turn, float height) {
    if (_CloudMode < 0.5) {
        return vec4(0.0);
    }
    float grown = 0.18 + 0.42 * sunPlace.w;
    vec4 tower = textureLod(_TowerTex, vec2(0.5 * turn - cloudWind.x - cloudWind.y, clamp(height / grown, 0.0, 0.998)), 0.0);
    float closed = smoothstep(0.5, 1.0, weather.y);
    float storm = closed * closed * closed * closed;
    float feet = mix(1.0, smoothstep(0.02, 0.40, height), storm); // its rain hides them
    return tower * (_HasClouds * smoothstep(0.0, 0.25, sunPlace.w) * (1.0 - 0.6 * closed) * feet);
}
#endif

#ifdef STARS
uniform float _NightLitCut; // 0..1, the share of windows that are dark

// Lit windows of far houses are pixels of one shade of their own: see HorizonLandRaster.cpp.
vec3 GetFarWindows(vec2 place) {
    const float window = 177.0 / 255.0;
    ivec2 texel = ivec2(fract(place.x) * 4096.0, place.y * 128.0);
    float isWindow = step(abs(texelFetch(_LandTex, texel, 0).a - window), 0.001);
    float chance = fract(sin(dot(vec2(texel), vec2(12.9898, 78.233))) * 43758.5453);
    return vec3(1.0, 0.56, 0.20) * (isWindow * step(_NightLitCut, chance) * (0.1 + 0.3 * chance) * moonPlace.w);
}
#endif

#include "farmountains.glsl"

// Shades up to two thirds are nature, the others walls and roofs. It sinks as one looks from higher up: its houses stand
// behind the ground, and nobody sees their feet.
vec3 AddLand(vec3 color, vec3 view, float turn) {
    const float away = 1200.0, driver = 6.0; // metres
    float sunk = max(cameraPosition.y - driver, 0.0) / away;
    vec2 place = vec2(turn * 0.5, clamp((view.y + sunk) / _LandLook.w, 0.004, 0.996));
    vec4 land = textureLod(_LandTex, place, 0.0);
    land.rgb *= step(view.y + sunk, _LandLook.w) * (1.0 - clamp(_Mist, 0.0, 1.0)); // or it would float above the valleys
    vec3 haze = GetHorizonColor(view);
    float isBuilt = step(0.67, land.a);
    float shade = mix(land.a * 1.5, 0.15 + fract((land.a - 0.68) / 0.165), isBuilt);
    vec3 paint = mix(_LandLook.rgb, vec3(0.52, 0.46, 0.40), isBuilt);
    vec3 ground = paint * (ambientEquator.rgb * 0.9 + sunLight.rgb * 0.30) * shade;
    float below = smoothstep(0.0, -0.03, view.y);
    color = mix(color, mix(mix(ground, skyMiddle.rgb * 0.32, 0.6), haze, 0.70), land.r); // the farther, the bluer
    color = mix(color, mix(mix(ground, skyMiddle.rgb * 0.26, 0.4), haze, 0.56), land.g);
    color = mix(color, mix(ground * 0.8, haze, 0.5 + 0.5 * below), land.b);
#ifdef STARS
    color += GetFarWindows(place) * max(land.g, land.b);
#endif
    return color;
}

// Those that shade the land (GetSunBelowClouds), seen from below: the way leads on under them. What frays their edges
// drifts against them.
#ifdef JOURNEY
float GetPassingCloud(vec2 place) {
    vec2 small = place * 4.0 - 6.0 * cloudShade.zw;
    float frayed = texture(_NoiseTex, small).r + 0.5 * texture(_NoiseTex, small * 3.7).r;
    return texture(_CoarseNoiseTex, place).r + 0.24 * (frayed - 0.75);
}

vec3 AddPassingClouds(vec3 color, vec3 air, vec3 view, float shown, float towardsSun) {
    const float height = 420.0, repeat = 800.0; // metres
    vec2 place = (cameraPosition.xz + view.xz * (height / (max(view.y, 0.0) + 0.05))) / repeat + cloudShade.zw;
    float here = GetPassingCloud(place) - cloudShade.y;
    float towardsLight = GetPassingCloud(place + sunPlace.xz * 0.03) - cloudShade.y;
    float cover = smoothstep(-0.01, 0.09, here) * shown * smoothstep(0.0, 0.12, view.y);
    float lit = clamp(0.90 + 3.0 * (here - towardsLight) - 4.0 * max(here, 0.0), 0.2, 1.1); // thick ones are dark below
    vec3 cloud = cloudLight.rgb * (lit * (0.75 + 0.45 * towardsSun * towardsSun));
    cloud += ambientSky.rgb * _CloudAmbient.rgb * 0.35;
    return mix(color, mix(cloud, air, 0.75 * exp(-9.0 * view.y)), cover);
}
#endif

// Heaps of fair weather. Fog hides them before the sky behind them.
vec3 AddHeaps(vec3 color, vec3 air, vec3 view, float turn, LightSides sun, float towardsSun) {
    if (_CloudMode < 0.5) {
        return color;
    }
    float shown = GetHeapShare() * exp(-12.0 * fogShape.w / max(view.y, 0.05));
#ifdef JOURNEY
    return AddPassingClouds(color, air, view, shown, towardsSun);
#endif
    vec4 heap = GetHeaps(turn, view.y, uv) * shown;
#ifdef VOLUMETRIC
    if (_SW_CloudsExternal > 0.5) {
        sun = LightSides(max(sunPlace.x, 0.0), max(-sunPlace.x, 0.0), sun.above, abs(sunPlace.z), sun.behind);
        float haze = exp(-6.5 * view.y); // far rows pale, or they would seem to stand on each other
        float rim = heap.a * (1.0 - heap.a) * (1.0 - haze); // light breaks through at their edges
        float near = towardsSun * towardsSun;
        color = LayRing(color, air, view, heap, sun, towardsSun, 0.85 * haze, 0.0);
        return color + cloudLight.rgb * (1.1 * rim * near * near * near);
    }
#endif
    return LayRing(color, air, view, heap, sun, towardsSun, 0.75 * exp(-9.0 * view.y), 0.0);
}

#ifdef STARS
uniform vec4 _TownLight[2]; // over the ends of a way: towards it along the ground, how bright, how narrow

// Haze over a far town takes the colour of its lamps.
vec3 GetTownLight(vec3 view, vec2 ahead) {
    float sum = 0.0;
    for (int i = 0; i < 2; ++i) {
        float aside = 1.0 - dot(ahead, _TownLight[i].xy);
        float dome = exp(-aside * _TownLight[i].w - max(view.y, 0.0) * (9.0 + 30.0 * aside));
        sum += _TownLight[i].z * (0.030 * dome + 0.085 * dome * dome * dome * dome);
    }
    return vec3(1.0, 0.52, 0.20) * (sum * moonPlace.w);
}
#endif

void main() {
    vec3 view = normalize((clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz);
    vec2 ahead = view.xz * inversesqrt(dot(view.xz, view.xz) + 1e-5);
    float towardsSun = max(dot(view, sunPlace.xyz), 0.0);
    float turn = GetTurn(view);
    vec3 air = GetSkyColor(view);
#ifdef STARS
    air += GetTownLight(view, ahead);
    vec3 color = air + (GetStars(view) + GetMoon(view)) * (moonPlace.w * (1.0 - weather.y) * (1.0 - sunPlace.w));
#else
    float glow = smoothstep(0.985, 1.0, towardsSun);
    glow = 0.4 * glow * glow * glow + _SunDisc.z * smoothstep(_SunDisc.x, _SunDisc.y, towardsSun);
    float bright = max(cloudLight.r, max(cloudLight.g, cloudLight.b));
    vec3 color = air + _SunDiscHue.rgb * (bright * glow * _SunDisc.w);
#endif
    LightSides sun = GetLightSides(ahead);
    float haze = exp(-9.0 * view.y);
    color = AddHighClouds(color, view, towardsSun);
#ifdef OVERCAST
    color = AddCover(color, view);
    color = LayRing(color, air, view, GetTowers(turn, view.y), sun, towardsSun, 0.50 * haze, 0.85 * smoothstep(0.34, 0.03, view.y));
#endif
#ifdef STRIKE
    color += GetBolt(view);
#endif
    color = AddHeaps(color, air, view, turn, sun, towardsSun);
    color = AddLand(AddFarMountains(color, view, turn), view, turn);
    float seen = exp(-fogShape.w / max(view.y, 0.03));
    pixel = vec4(mix(GetHorizonColor(view), color, seen), 1.0);
}
#endif
