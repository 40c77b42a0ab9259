// Rain on the paint of vehicles: drops that stand, and water that runs down between them. Needs surface.glsl.

// Where to read noise that is drawn out downwards, as water runs: it repeats itself nowhere that one sees.
vec2 DrawOut(vec2 place) { return vec2(0.37 * place.x, 0.045 * place.y + 0.07 * place.x); }

#ifdef WET
uniform sampler2D _BakedNoiseTex; // see noisebake.glsl
uniform vec4 _VehicleRainFade;    // metres from the eye: drops fade from the first to the second, runnels to the third
uniform float _VehicleBeadsDisabled;
uniform float _WFX_VehicleWeather; // 0 keeps it dry
uniform float _TierDetailScale;    // of the water that runs down
#pragma default(_TierDetailScale, 1)

// `place` is in metres, upwards in y.
void WetPaint(inout Surface surface, vec2 place) {
    float distance = length(surface.offset);
    float wet = weather.x * surface.smoothness * _WFX_VehicleWeather;
    // Runnels follow the lines along which drawn out noise has one height: no two are alike, nor as far apart.
    vec2 running = DrawOut(place) + vec2(0.0, 0.016 * timeAndExposure.x);
    float across = clamp(25.0 * (texture(_NoiseTex, running).r - 0.5), -1.0, 1.0);
    float runnel = across * (1.0 - across * across);       // it rises on one side and falls on the other
    vec2 found = texture(_BakedNoiseTex, place * 0.9).ba;  // a cell is 2 cm wide
    float drop = found.x / max(1.7 * found.y - 0.7, 0.01); // in some of them one stands, no two alike
    float drops = (1.0 - _VehicleBeadsDisabled) * smoothstep(_VehicleRainFade.y, _VehicleRainFade.x, distance);
    float lean = _TierDetailScale * runnel * smoothstep(_VehicleRainFade.z, 0.5 * _VehicleRainFade.z, distance);
#ifndef WFX_LITE
    lean += 1.1 * drops * (smoothstep(1.0, 0.7, drop) - 1.6 * smoothstep(0.7, 0.2, drop));
#endif
    surface.normal = normalize(surface.normal + vec3(0.0, 0.5 * wet * lean, 0.0));
    surface.color *= 1.0 - 0.22 * wet;
    surface.reflectivity = mix(surface.reflectivity, 0.11, wet);
    surface.smoothness = mix(surface.smoothness, 1.0, 0.6 * wet);
}
#else
void WetPaint(inout Surface surface, vec2 place) {}
#endif
