// What stands on wet ground and is mirrored there, less the sky that the ground shows already: looks for it in the
// picture itself.

#include "sky.glsl"
#include "fullscreen.glsl"
#include "search.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;       // alpha is 1 and the share of what is mirrored

layout(location = 0) out vec4 pixel; // alpha: 0 but on wet ground; there 1 and how far away is what it mirrors

void main() {
    if (textureLod(_Light, uv, 0.0).a < 1.01) {
        pixel = vec4(0.0);
        return;
    }
    float depth = textureLod(_BehindGlass, uv, 0.0).a;
    vec3 offset = (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz * depth;
    vec3 view = normalize(offset);
    vec3 direction = vec3(view.x, abs(view.y) + 0.002, view.z);
    Found found = FindInPicture(offset, direction, 0.25 + 0.012 * depth);
    vec3 light = min(found.light, vec3(1.2 / timeAndExposure.y)); // mirrorblur.glsl adds what lamps have above that
    // Below a vehicle no sky is mirrored, though the picture doesn't show what is there instead.
    float below = found.share > 0.0 ? 0.0 : smoothstep(1.2, 0.5, found.hiddenFrom * direction.y);
    vec3 instead = light * found.share - GetReflection(direction, 0.1) * max(found.share, 0.9 * below);
    pixel = vec4(instead, 1.0 + found.distance);
}
#endif
