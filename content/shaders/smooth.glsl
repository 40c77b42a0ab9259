// Takes the steps off edges, by averaging along them. A picture that is shown larger is sharpened, too.

#include "frame.glsl"
#include "fullscreen.glsl"
#include "target.glsl"

#ifdef FRAGMENT
uniform sampler2D _Shown;
uniform float _Sharpness; // 0 for a picture that is shown as large as it is

layout(location = 0) out vec4 pixel;

float GetBrightness(vec4 color) { return dot(color.rgb, vec3(0.299, 0.587, 0.114)); }

// Most places lie in no edge: a loop ends there after its first round. Both branches of an if would take their time
// where there is no graphics card.
void main() {
    vec2 texel = pictureSize.zw;
    vec4 middle = texture(_Shown, uv);
    float center = GetBrightness(middle);
    // Between the pixels, so that each reading is already an average of four.
    vec2 first = 0.5 * texel, second = vec2(first.x, -first.y);
    float darkest = center, brightest = center;
    vec3 around = middle.rgb;
    int rounds = int(min(pictureSize.x, 2.0)); // 2: a constant would let the compiler write both rounds out
    for (int round = 0; round < rounds; ++round) {
        vec4 a = texture(_Shown, uv + first), b = texture(_Shown, uv - first);
        vec4 c = texture(_Shown, uv + second), d = texture(_Shown, uv - second);
        if (round == 1) { // along the edge
            vec4 near = 0.5 * (a + b);
            vec4 wide = 0.5 * near + 0.25 * (c + d);
            float wideBrightness = GetBrightness(wide);
            middle = wideBrightness < darkest || wideBrightness > brightest ? near : wide;
            around = mix(middle.rgb, around, 0.4); // or the steps would come back
            break;
        }
        around = 0.25 * (a + b + c + d).rgb;
        float topRight = GetBrightness(a), bottomLeft = GetBrightness(b);
        float bottomRight = GetBrightness(c), topLeft = GetBrightness(d);
        darkest = min(center, min(min(bottomLeft, bottomRight), min(topLeft, topRight)));
        brightest = max(center, max(max(bottomLeft, bottomRight), max(topLeft, topRight)));
        if (brightest - darkest < max(0.04, brightest * 0.08)) {
            break;
        }
        vec2 along = vec2(bottomLeft + bottomRight - topLeft - topRight, topRight + bottomRight - topLeft - bottomLeft);
        float flatness = max((bottomLeft + bottomRight + topLeft + topRight) * 0.03, 0.008);
        along = clamp(along / (min(abs(along.x), abs(along.y)) + flatness), -6.0, 6.0) * texel;
        first = along / 6.0;
        second = along * 0.5;
    }
    middle.rgb += _Sharpness * clamp(middle.rgb - around, -0.1, 0.1); // or edges would glow
    pixel = vec4(ToTarget(middle.rgb), middle.a);
}
#endif
