// Houses, pavements, poles, parked vehicles: everything that is made of the surfaces of a town. The alpha of a vertex is
// the number of its surface; the alpha of the surface's picture says how dull it is.

#include "surface.glsl"
#include "townsurface.glsl"
#include "wet.glsl"
#include "snow.glsl"

uniform float _Turf; // number of a surface

uniform float _Night;       // 0 by day, 1 when all lamps are lit
uniform float _NightLitCut; // 0..1, the share of windows that are dark

// Of lit windows; see game/weatherfx/lab/NightGlow.h.
uniform float _EmissionEnabled;
#pragma default(_EmissionEnabled, 1)
uniform float _WindowIntensity;
#pragma default(_WindowIntensity, 1.45)
uniform float _WindowTierScale;
#pragma default(_WindowTierScale, 1)
uniform float _WindowSoftness; // 0 has hard edges
#pragma default(_WindowSoftness, 1)
uniform float _LitFraction; // below 0 it goes by the hour
#pragma default(_LitFraction, -1)

#ifdef FRAGMENT

// Shops are lit, and some of the windows: near houses by floors, far ones one by one.
vec3 GetLamplight(Surface surface, float layer, vec4 picture) {
    float farUpper = _LitSurfaces.z + 1.0;
    float farGround = farUpper + 1.0;
    if (layer == _LitSurfaces.w) {
        return surface.vertexColor.rgb * vec3(5.0, 4.1, 2.6);
    }
    if (layer == farGround) { // only what lies between its white pillars
        return picture.rgb * vec3(1.05, 0.80, 0.50) * step(picture.g, 0.45);
    }
    if (layer >= _LitSurfaces.y && layer <= _LitSurfaces.z) {
        return picture.rgb * vec3(1.05, 0.92, 0.68);
    }
    if (layer == farUpper || (layer >= _LitSurfaces.x && layer < _LitSurfaces.y)) {
        vec2 window = layer == farUpper ? floor(surface.uv) : vec2(floor(surface.objectPosition.y / 3.2), 0.0);
        float chance = fract(sin(dot(surface.tint.rgb, vec3(127.1, 311.7, 74.7)) * 43.7 + dot(window, vec2(1.7, 5.3))) * 437.5);
        float isLit = step(_LitFraction < 0.0 ? _NightLitCut : 1.0 - _LitFraction, chance) * _EmissionEnabled;
        float pane = mix(step(0.5, 1.0 - picture.a), 1.0 - picture.a, _WindowSoftness);
        return (isLit * pane * _WindowTierScale * _WindowIntensity / 1.45) * (0.6 + 3.0 * picture.rgb) * vec3(0.50, 0.29, 0.10);
    }
    return layer > _LitSurfaces.w ? picture.rgb * 0.35 : vec3(0.0); // signs
}

void DescribeSurface(inout Surface surface) {
    float layer = GetLayer(surface);
    vec4 picture = GetTownPicture(surface.uv, layer);
    surface.color *= picture.rgb;
    float gloss = 1.0 - picture.a;
    surface.smoothness = 0.9 * gloss;
    surface.reflectivity = 0.14 * gloss * gloss;
#ifdef LAMPS
    surface.emission = GetLamplight(surface, layer, picture) * _Night;
#endif
#ifdef WET
    float flatness = smoothstep(0.7, 0.98, surface.normal.y); // of pavements and roofs
    if (flatness == 0.0 || IsInside(surface.offset)) {
        return;
    }
    float coverage = 0.7 * GetPuddlePattern(_PuddleStyleTerrain, surface.position.xz, vec2(0.0), 64.0).x;
    Water water = GetWater(surface.position, surface.offset, surface.normal, coverage);
    float wetness = flatness * water.film;
    surface.color *= 1.0 - 0.4 * wetness;
    wetness *= smoothstep(0.96, 0.99, surface.normal.y); // water runs off a hill's ledges, which mirror nothing
    surface.smoothness = mix(surface.smoothness, 0.8, wetness);
    surface.reflectivity += 0.7 * wetness * GetWaterMirror(surface.view, surface.normal, water.puddle);
    surface.water = (layer == _Turf ? 0.06 : 0.4) * wetness; // blades break up what is mirrored
    LaySnow(surface, flatness * water.snow);
#endif
}

#endif
