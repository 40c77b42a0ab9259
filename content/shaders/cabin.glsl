// What a bus is lined and furnished with: surfaces of a town in a room. Daylight comes through its windows, so that it is
// bright at their height, and dim on the floor, under the ceiling and between the seats.

#include "surface.glsl"
#include "townsurface.glsl"

uniform float _Night;
uniform vec4 _Cabin;     // heights of floor, sill, lintel and ceiling
uniform vec4 _CabinEnds; // back, front, half the width
uniform vec4 _Curtains;  // their colour, where it was changed
#pragma default(_Curtains, 0, 0, 0, 0)
uniform int _Weave; // of the seats: SeatWeave of BusAssembly.h

#ifdef FRAGMENT
float GetOpenness(vec3 place, vec3 normal) {
    float height = (place.y - _Cabin.x) / (_Cabin.z - _Cabin.x);
    float fromWall = max(_CabinEnds.z - abs(place.x), 0.0);
    float open = mix(0.46, 1.05, smoothstep(-0.05, 0.8, height)) * mix(1.0, 0.84, smoothstep(0.95, 1.25, height));
    open *= mix(0.70, 1.0, smoothstep(0.0, 0.45, fromWall + 0.8 * max(height, 0.0)));
    open *= 1.0 - 0.35 * smoothstep(0.35, 0.62, abs(place.x)) * smoothstep(0.30, 0.0, height); // among the legs of the seats
    open += 0.20 * smoothstep(2.8, 0.2, _CabinEnds.y - place.z) * smoothstep(0.1, 0.6, height); // the windscreen
    return open * (0.82 + 0.18 * max(normal.y, abs(normal.x)));
}

void WeaveSeat(inout Surface surface) {
    vec3 place = surface.objectPosition;
    float across = place.x + 0.37 * place.z;
    float along = place.y + 0.81 * place.z;
    surface.smoothness = 0.25;
    if (_Weave == 1) { // leather, quilted in bands
        float seam = abs(fract(across / 0.085) - 0.5) * 0.085;
        surface.color *= mix(0.55, 1.0, smoothstep(0.0, 0.010, 0.0425 - seam));
        surface.smoothness = 0.62;
        surface.reflectivity = 0.05;
    } else if (_Weave == 2) { // checks
        vec2 bands = step(0.5, fract(vec2(across, along) / 0.11));
        surface.color *= 0.35 + 0.5 * (bands.x + bands.y);
        vec2 thread = abs(fract(vec2(across, along) / 0.11 + 0.25) - 0.5) * 0.11;
        surface.color = mix(surface.color, vec3(0.75, 0.66, 0.45), 0.8 * step(min(thread.x, thread.y), 0.004));
    } else if (_Weave == 3) { // velvet shines where it turns away
        float facing = abs(dot(surface.normal, surface.view));
        surface.color *= 0.72 + 1.1 * pow(1.0 - facing, 2.0);
        surface.smoothness = 0.1;
    }
}

void DescribeSurface(inout Surface surface) {
    float layer = GetLayer(surface);
    vec4 picture = GetTownPicture(surface.uv, layer);
    vec3 place = surface.objectPosition;
    float gloss = 1.0 - picture.a;
    surface.occlusion = GetOpenness(place, surface.objectNormal);
    if (layer == _LitSurfaces.w) {
        surface.emission = surface.color * mix(0.5, 1.6, max(_Night, min(roomSize.w, 1.0)));
        return;
    }
    if (layer == 0.0) { // cloth, leather and soft plastic
        float fold = texture(_NoiseTex, surface.uv * 1.3 + place.zx * 0.2).r;
        surface.color *= 0.80 + 0.40 * fold;
        float isCurtain = step(_CabinEnds.z - 0.11, abs(place.x)) * step(_Cabin.y, place.y) * step(place.y, _Cabin.z);
        surface.color = mix(surface.color, ToLight(_Curtains.rgb) * (0.80 + 0.40 * fold), isCurtain * _Curtains.a);
        surface.translucency = 0.55 * isCurtain;
        surface.occlusion = mix(surface.occlusion, 1.0, isCurtain);
        WeaveSeat(surface);
        return;
    }
    surface.color *= picture.rgb;
    if (layer == _LitSurfaces.w + 1.0) { // boards of the bus, written in light
        surface.emission = surface.color * surface.color * mix(0.25, 0.9, _Night);
    }
    surface.smoothness = 0.75 * gloss;
    surface.reflectivity = 0.10 * gloss * gloss;
}
#endif
