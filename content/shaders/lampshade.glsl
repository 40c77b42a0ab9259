// Takes the light of headlamps from what lies behind something. Only the best quality draws it, so that the shaders of
// surfaces know nothing of it: to ask there, too, would take a twentieth of each picture at night.

#include "light.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light; // the picture so far
uniform sampler2D _Depth;
uniform highp sampler2DShadow _LampShadow; // see LampShadow.h
uniform mat4 _OffsetToLamp;
uniform float _Night; // by day nobody sees a shadow of lamps

layout(location = 0) out vec4 pixel;

vec3 GetOffset() {
    float z = textureLod(_Depth, uv, 0.0).r * 2.0 - 1.0, near = cameraForward.w, far = cameraPosition.w;
    float depth = 2.0 * near * far / (far + near - z * (far - near));
    return (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz * depth;
}

float GetShade(vec3 offset) {
    vec4 clip = _OffsetToLamp * vec4(offset, 1.0);
    vec3 place = clip.xyz / max(clip.w, 0.01);
    float isSeen = step(max(abs(place.x), abs(place.y)), 0.99) * step(0.0, clip.w);
    return isSeen * (1.0 - texture(_LampShadow, min(place * 0.5 + 0.5, 1.0)));
}

void main() {
    pixel = textureLod(_Light, uv, 0.0);
#ifdef LAMPS
    vec3 offset = GetOffset();
    vec3 normal = NormalizeOr(cross(dFdx(offset), dFdy(offset)), vec3(0.0, 1.0, 0.0));
    normal *= dot(normal, offset) > 0.0 ? -1.0 : 1.0;
    vec3 all = GetAmbient(normal) + sunLight.rgb * GetSunFacing(normal, 0.0) + GetLampLight(offset, normal);
    vec3 lost = GetNearLamps(offset, normal) * (GetShade(offset) * _Night);
    float share = dot(lost, vec3(1.0)) / max(dot(all, vec3(1.0)), 1e-4);
    // No surface throws back more than falls on it: the rest is its own glow, as of a lamp or a lit window.
    pixel.rgb -= share > 0.0 ? min(pixel.rgb * min(share, 1.0), lost) : vec3(0.0);
#endif
}
#endif
