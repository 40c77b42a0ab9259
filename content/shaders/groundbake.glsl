// What rain finds on the ground, from the noise of noisebake.glsl: red is how low it lies, green how well it holds a film
// of water. Each wet surface would have to read that noise six times. See puddles.glsl.

#include "frame.glsl"
#include "fullscreen.glsl"
#include "puddles.glsl"

#ifdef FRAGMENT
layout(location = 0) out vec4 pixel;

void main() {
    vec2 place = uv / _BakedNoiseInvPeriod;
    float low = GetNoiseOfThree(place + 1.7 * (GetTwoNoises(place + 11.3) - 0.5));
    pixel = vec4(low, GetNoiseOfTwo(place), 0.0, 1.0);
}
#endif
