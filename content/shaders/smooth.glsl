// Takes the steps off edges, by averaging along them.

#include "frame.glsl"
#include "fullscreen.glsl"
#include "target.glsl"

#ifdef FRAGMENT
uniform sampler2D _Shown;

layout(location = 0) out vec4 pixel;

float GetBrightness(vec2 place) { return dot(texture(_Shown, place).rgb, vec3(0.299, 0.587, 0.114)); }

void main() {
    vec2 texel = pictureSize.zw;
    vec4 middle = texture(_Shown, uv);
    float center = dot(middle.rgb, vec3(0.299, 0.587, 0.114));
    // Between the pixels, so that each reading is already an average of four.
    float bottomLeft = GetBrightness(uv + vec2(-0.5, -0.5) * texel);
    float bottomRight = GetBrightness(uv + vec2(0.5, -0.5) * texel);
    float topLeft = GetBrightness(uv + vec2(-0.5, 0.5) * texel);
    float topRight = GetBrightness(uv + vec2(0.5, 0.5) * texel);
    float darkest = min(center, min(min(bottomLeft, bottomRight), min(topLeft, topRight)));
    float brightest = max(center, max(max(bottomLeft, bottomRight), max(topLeft, topRight)));
    if (brightest - darkest < max(0.04, brightest * 0.08)) {
        pixel = vec4(ToTarget(middle.rgb), middle.a);
        return;
    }
    vec2 along = vec2(bottomLeft + bottomRight - topLeft - topRight, topRight + bottomRight - topLeft - bottomLeft);
    float flatness = max((bottomLeft + bottomRight + topLeft + topRight) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + flatness), -6.0, 6.0) * texel;
    vec4 near = 0.5 * (texture(_Shown, uv - along / 6.0) + texture(_Shown, uv + along / 6.0));
    vec4 wide = 0.5 * near + 0.25 * (texture(_Shown, uv - along * 0.5) + texture(_Shown, uv + along * 0.5));
    float wideBrightness = dot(wide.rgb, vec3(0.299, 0.587, 0.114));
    vec4 smoothed = wideBrightness < darkest || wideBrightness > brightest ? near : wide;
    pixel = vec4(ToTarget(smoothed.rgb), smoothed.a);
}
#endif
