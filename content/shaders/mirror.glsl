// What stands on wet ground and is mirrored there, less the sky that the ground shows already: looks for it in the
// picture itself.

#include "sky.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;       // alpha is 1 and the share of what is mirrored
uniform sampler2D _BehindGlass; // the same picture at half the size, with distances in alpha

layout(location = 0) out vec4 pixel; // alpha: 1 on wet ground

vec2 ToPicture(vec4 clip) { return clip.xy / clip.w * 0.5 + 0.5; }

// Unfiltered, which takes half the time.
vec4 GetBehind(vec2 place) { return texelFetch(_BehindGlass, ivec2(place * 0.5 * pictureSize.xy), 0); }

void main() {
    if (textureLod(_Light, uv, 0.0).a < 1.01) {
        pixel = vec4(0.0);
        return;
    }
    float depth = textureLod(_BehindGlass, uv, 0.0).a;
    vec3 offset = (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz * depth;
    vec3 view = normalize(offset);
    vec3 direction = vec3(view.x, abs(view.y) + 0.002, view.z);
    pixel = vec4(0.0, 0.0, 0.0, 1.0);

    // Places along the way are sums: no matrix for each step.
    vec4 start = offsetToClip * vec4(offset, 1.0);
    vec4 along = offsetToClip * vec4(direction, 0.0);
    float before = 0.0;
    float way = 0.25 + 0.012 * depth;
    for (int i = 0; i < 12; ++i) {
        vec4 clip = start + along * way;
        vec2 place = ToPicture(clip);
        if (clip.w <= 0.0 || place.y > 1.0 || abs(place.x - 0.5) > 0.5) {
            return;
        }
        float behind = clip.w - GetBehind(place).a;
        if (behind > 0.0 && behind < (way - before) * 1.5 + 0.4) {
            for (int j = 0; j < 3; ++j) {
                float middle = 0.5 * (before + way);
                clip = start + along * middle;
                place = ToPicture(clip);
                if (clip.w > GetBehind(place).a) {
                    way = middle;
                } else {
                    before = middle;
                }
            }
            vec2 border = clamp((1.0 - abs(place * 2.0 - 1.0)) * 5.0, 0.0, 1.0);
            vec3 found = min(GetBehind(place).rgb, vec3(24.0));
            pixel.rgb = (found - GetReflection(direction, 0.1)) * (border.x * border.y);
            return;
        }
        before = way;
        way *= 1.55;
    }
}
#endif
