// A bird far up: dark against the sky. The tint has the phase of its wings in radians, and how much it beats them.

#define POSES_VERTICES
#include "surface.glsl"

#ifdef VERTEX
void PoseVertex(inout vec3 position, inout vec3 normal) {
    const float wing = 0.09; // from there on outwards
    float out1 = max(abs(position.x) - wing, 0.0);
    float out2 = max(abs(position.x) - 0.45, 0.0);
    float beat = sin(instanceTint.x) * instanceTint.y;
    position.y += out1 * (0.4 + 0.55 * beat) + out2 * (-0.15 + 0.5 * sin(instanceTint.x - 0.9) * instanceTint.y);
    position.x *= 1.0 - 0.12 * abs(beat) * step(0.0, out1);
}
#endif

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    surface.color = vec3(0.035, 0.030, 0.028);
    surface.normal = vec3(0.0, -1.0, 0.0);
}
#endif
