// Marched clouds of this picture, mixed with those of the last one where they are the same: so few steps are enough.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _SW_CloudCurrent;
uniform sampler2D _SW_CloudHistory;
uniform mat4 _SW_PrevViewProjDir; // from a direction to where it was in the last picture
uniform vec4 _SW_CloudTemporal;   // share of this one, 1 with a last one, how far that may be off

layout(location = 0) out vec4 pixel;

void main() {
    vec4 now = textureLod(_SW_CloudCurrent, uv, 0.0);
    vec3 view = (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz;
    vec4 clip = _SW_PrevViewProjDir * vec4(view, 0.0);
    vec2 place = clip.xy / clip.w * 0.5 + 0.5;
    bool isSeen = clip.w > 0.0 && all(lessThan(abs(place - 0.5), vec2(0.5))) && _SW_CloudTemporal.y > 0.5;
    vec2 texel = 1.0 / vec2(textureSize(_SW_CloudCurrent, 0));
    vec4 mean = now, squares = now * now;
    for (int i = 0; i < 4; ++i) {
        vec2 aside = vec2(i < 2 ? float(i * 2 - 1) : 0.0, i < 2 ? 0.0 : float(i * 2 - 5)) * texel;
        vec4 near = textureLod(_SW_CloudCurrent, uv + aside, 0.0);
        mean += near;
        squares += near * near;
    }
    mean *= 0.2;
    vec4 spread = sqrt(max(squares * 0.2 - mean * mean, 0.0)) * _SW_CloudTemporal.z + 0.004;
    vec4 before = clamp(textureLod(_SW_CloudHistory, place, 0.0), mean - spread, mean + spread);
    pixel = isSeen ? mix(before, now, _SW_CloudTemporal.x) : mean; // grainy without others
}
#endif
