// What rain leaves on a pane: xy say how water leans there, z how much a drop covers, w is the film between drops. Behind
// a drop that runs its way stays wet for a while. What a blade has passed is dry.

#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex; // as it was
uniform sampler2D _Drops;   // see droplets.glsl
uniform sampler2D _Wipers;  // 1 where a blade has just passed; after a second a third of it is left
uniform float _Wiping;      // 0 without wipers
uniform float _Threshold;   // what was wiped since the last time
uniform float _FilmRate;    // how fast the film comes back
uniform float _Decay; // what is left of a trail
uniform float _Film;  // what comes to the film, or dries

layout(location = 0) out vec4 pixel;

void main() {
    vec4 before = textureLod(_MainTex, uv, 0.0);
    vec4 drop = textureLod(_Drops, uv, 0.0);
    vec4 trail = vec4(before.xyz * _Decay, clamp(before.w + _Film, 0.0, 1.0));
    float wiped = _Wiping * textureLod(_Wipers, uv, 0.0).r;
    if (wiped > _Threshold) {
        trail = vec4(0.0, 0.0, 0.0, clamp(-log(wiped) * _FilmRate, 0.0, 1.0));
    }
    pixel = drop.z > trail.z ? vec4(drop.xyz, trail.w) : trail;
}
#endif
