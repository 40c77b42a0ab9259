// What rain does to the ground, and where it doesn't come. Needs frame.glsl.

uniform mat4 _WorldToInside; // of the player's bus
uniform vec4 _Inside;        // its half size; 0 without a bus

bool IsInside(vec3 offset) {
    return all(lessThan(abs((_WorldToInside * vec4(offset + cameraPosition.xyz, 1.0)).xyz), _Inside.xyz));
}

uniform float _RoofCount;
// Two for each of the nearest: its middle and half its width; cosine and sine of its turn, and half its length.
uniform vec4 _Roofs[8];

// 1 in the open, 0 below a roof.
float GetOpenness(vec3 offset) {
    float open = 1.0;
    for (int i = 0; i < int(_RoofCount); ++i) {
        vec4 roof = _Roofs[2 * i];
        vec4 turn = _Roofs[2 * i + 1];
        vec3 away = offset + (cameraPosition.xyz - roof.xyz);
        vec2 inside = vec2(turn.x * away.x - turn.y * away.z, turn.y * away.x + turn.x * away.z);
        vec2 beyond = abs(inside) - vec2(roof.w, turn.z);
        open = min(open, max(smoothstep(-0.7, 0.1, max(beyond.x, beyond.y)), step(0.0, away.y)));
    }
    return open;
}

// 0 on a film of water, 1 in a puddle; `low` lifts what lies deeper, as ruts and gutters. Far away they blend.
float GetPuddle(vec2 place, float low, float distance) {
    float depth = 0.62 * textureLod(_NoiseTex, place * 0.047, 0.0).r + 0.38 * textureLod(_NoiseTex, place * 0.17, 0.0).r + low;
    float border = 0.76 - 0.3 * weather.x;
    float soft = 0.07 + 0.0012 * distance;
    return mix(smoothstep(border, border + soft, depth), 0.35, smoothstep(20.0, 90.0, distance) * 0.6);
}

// Share of the sky that the ground mirrors, from a film of water to a puddle.
float GetWaterMirror(vec3 view, vec3 normal, float puddle) {
    float grazing = 1.0 - max(-dot(view, normal), 0.0);
    return (0.09 + 0.6 * grazing * grazing * grazing) * mix(0.4, 1.0, puddle);
}
