// How much of the sky's light is kept from a place by what stands around it. Red is that, green its distance from the
// eye in metres.

#include "finenoise.glsl"
#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform vec4 _ZelMobileSSAOParams; // strength, radius in metres, how far away it is seen, 1 shows it alone
uniform vec4 _ZelMobileSSAOTexel;
uniform sampler2D _ZelMobileSSAOTex;
uniform sampler2D _Depth;

layout(location = 0) out vec4 pixel;

#if defined(COMPOSITE)

void main() {
    float lost = textureLod(_ZelMobileSSAOTex, uv, 0.0).r;
    pixel = _ZelMobileSSAOParams.w > 0.5 ? vec4(vec3(1.0 - lost), 1.0) : vec4(0.0, 0.0, 0.0, lost);
}

#elif defined(BLUR)

// Not across edges.
void main() {
    vec2 middle = textureLod(_ZelMobileSSAOTex, uv, 0.0).rg;
    vec2 sum = vec2(0.0);
    for (int i = 0; i < 9; ++i) {
        vec2 near = textureLod(_ZelMobileSSAOTex, uv + vec2(i % 3 - 1, i / 3 - 1) * _ZelMobileSSAOTexel.xy, 0.0).rg;
        sum += vec2(near.r, 1.0) * step(abs(near.g - middle.g), 0.04 * middle.g + 0.05);
    }
    pixel = vec4(sum.x / max(sum.y, 1.0), middle.g, 0.0, 1.0);
}

#else

// Metres along the camera's view.
float GetDepth(vec2 place) {
    float z = textureLod(_Depth, place, 0.0).r * 2.0 - 1.0;
    float near = cameraForward.w, far = cameraPosition.w;
    return 2.0 * near * far / (far + near - z * (far - near));
}

vec3 GetOffset(vec2 place) {
    return (clipToDirection * vec4(place * 2.0 - 1.0, 1.0, 0.0)).xyz * GetDepth(place);
}

void main() {
    float depth = GetDepth(uv);
    if (depth > _ZelMobileSSAOParams.z) {
        pixel = vec4(0.0, depth, 0.0, 1.0);
        return;
    }
    vec3 here = GetOffset(uv);
    vec3 right = GetOffset(uv + vec2(_ZelMobileSSAOTexel.x, 0.0)) - here;
    vec3 left = here - GetOffset(uv - vec2(_ZelMobileSSAOTexel.x, 0.0));
    vec3 up = GetOffset(uv + vec2(0.0, _ZelMobileSSAOTexel.y)) - here;
    vec3 down = here - GetOffset(uv - vec2(0.0, _ZelMobileSSAOTexel.y));
    vec3 normal = NormalizeOr(cross(dot(up, up) < dot(down, down) ? up : down, dot(right, right) < dot(left, left) ? right : left),
                              -here);
    normal *= dot(normal, here) > 0.0 ? -1.0 : 1.0;
    float turn = 6.2831853 * GetFineNoise();
    float scale = _ZelMobileSSAOParams.y / (depth * length(clipToDirection[1].xyz) * 2.0);
    vec2 reach = min(scale, 0.2) * vec2(_ZelMobileSSAOTexel.w / _ZelMobileSSAOTexel.z, 1.0);
    float hidden = 0.0;
    for (int i = 0; i < 8; ++i) {
        float angle = turn + 2.3999632 * float(i);
        vec2 place = uv + vec2(cos(angle), sin(angle)) * reach * sqrt((float(i) + 0.5) / 8.0);
        vec3 towards = GetOffset(place) - here;
        float distance = length(towards) + 1e-4;
        float rise = max(dot(normal, towards) / distance - 0.12, 0.0);
        hidden += rise * smoothstep(2.0 * _ZelMobileSSAOParams.y, _ZelMobileSSAOParams.y, distance);
    }
    float fade = 1.0 - smoothstep(0.5, 1.0, depth / _ZelMobileSSAOParams.z);
    pixel = vec4(min(hidden / 8.0 * 1.8, 0.75) * _ZelMobileSSAOParams.x * fade, depth, 0.0, 1.0);
}

#endif
#endif
