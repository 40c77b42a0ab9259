// Rain where a lamp lights the air: without it one sees hardly any at night. Needs frame.glsl.

uniform float _RippleStrength; // how heavily it rains, 0..1
uniform vec4 _Fall;            // of drops, in metres a second

#ifdef VERTEX
// How far wind takes drops to the right on each metre that they fall.
float GetFallAside(vec3 right) { return dot(_Fall.xyz, right) / max(-_Fall.y, 1.0); }
#endif

#ifdef FRAGMENT
// How much brighter the air is there; 1 when it is dry. `place` is in metres, upwards in y.
float GetFalling(vec2 place, float aside) {
    float across = 2.1 * (place.x + aside * place.y);
    float drops = texture(_NoiseTex, vec2(across, 0.09 * place.y + 0.9 * timeAndExposure.x)).r;
    return mix(1.0, 1.2 + 7.5 * smoothstep(0.5, 0.85, drops), _RippleStrength);
}
#endif
