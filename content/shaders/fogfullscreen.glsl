// Fog over all that is solid, from its distance and height.

#include "sky.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Depth;
uniform vec4 _FsFogParams;     // density, thinning with height, the height of its ground, where it starts
uniform vec4 _FsFogColorBlend; // its own colour, and how much it has of it

layout(location = 0) out vec4 pixel;

void main() {
    float z = textureLod(_Depth, uv, 0.0).r * 2.0 - 1.0;
    float near = cameraForward.w;
    float far = cameraPosition.w;
    vec3 direction = (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz;
    vec3 offset = direction * (2.0 * near * far / (far + near - z * (far - near)));
    float distance = length(offset);
    float height = max(offset.y + cameraPosition.y - _FsFogParams.z, 0.0);
    float thickness = _FsFogParams.x / (1.0 + height * _FsFogParams.y);
    float lost = (1.0 - exp(-max(distance - _FsFogParams.w, 0.0) * thickness)) * step(z, 0.99999);
    pixel = vec4(GetHorizonColor(offset / max(distance, 1e-4)) * lost, lost);
}
#endif
