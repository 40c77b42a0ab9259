// A soft spot of drops, steam or foam, as bright as what is around it. Large ones are torn, and go before they would hide
// the view. An alpha above 1 is thick smoke, with soft edges alone.

#include "airlight.glsl"
#include "instance.glsl"

#ifdef VERTEX
out vec2 corner; // -1..1
out vec3 light;
flat out vec4 look; // alpha, how torn it is, and where in the noise

void main() {
    vec3 offset = ToOffset(vertexPosition);
    float width = length(vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x));
    float height = length(vec3(instanceRow0.y, instanceRow1.y, instanceRow2.y));
    float near = width / length(vec3(instanceRow0.w, instanceRow1.w, instanceRow2.w));
    corner = 2.0 * vertexUv - 1.0;
    light = ApplyFog(ToLight(instanceTint.rgb) * GetAirLight(offset, 1.0), offset);
    float seed = 57.3 * height / width; // stays while it grows: no two look alike
    look = vec4(instanceTint.a * smoothstep(0.45, 0.12, near), smoothstep(0.2, 0.6, width), seed, 0.61 * seed);
    gl_Position = offsetToClip * vec4(offset, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 corner;
in vec3 light;
flat in vec4 look;

layout(location = 0) out vec4 pixel;

void main() {
    float inside = max(1.0 - dot(corner, corner), 0.0);
    float torn = textureLod(_NoiseTex, corner * 0.14 + look.zw, 0.0).r;
    float alpha = min(look.x * inside * inside * mix(1.0, smoothstep(0.15, 0.75, torn), look.y), 1.0) * GetRoom(0.5);
    pixel = vec4(light * alpha, alpha);
}
#endif
